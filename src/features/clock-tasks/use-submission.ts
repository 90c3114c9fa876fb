import { computed, reactive, ref } from 'vue'
import { api } from '@/common/api/api'
import { succeeded } from '@/common/api/base-request'
import type { AttachmentItem, Id } from '@/common/types'
import { fileTools } from '@/common/utils/file_tool'
import { tip } from '@/common/utils/tip'
import { uploadOne } from '@/components/uploads/upload-one'
import { useOnce } from '@/components/use-once'
import { dataOf } from '@/common/utils/answers'
import { useRecord } from '@/components/use-record'
import { useUnsent } from '@/components/use-unsent'
import { useWritten } from '@/components/use-written'
import { fileNameOf, localFile } from '@/platform/local-file'
import { toast } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import { holdTaps } from '@/platform/taps'
import { type ClockEntryItem, type ClockTaskDetail, kinds } from './clock-tasks'

/** One day's work: put together and handed in, or only looked at. */
export function useSubmission() {
  const page = usePage<Record<'id' | 'type' | 'commitId' | 'seeCommitId', string>>()
  const { id, type, commitId, seeCommitId } = page.parameters
  const kind = Number(type)
  const isViewing = Boolean(seeCommitId)
  /** Addresses of pictures, or of one video. */
  const paths = ref<string[]>([])
  const words = reactive({ content: '' })
  const unsent = useUnsent(() => !isViewing && [paths.value, words])
  const written = useWritten(() => (unsent.changed() ? { paths: paths.value, words } : undefined))
  if (written) {
    // Chosen files live only as long as the app runs.
    paths.value = written.paths.filter(localFile)
    Object.assign(words, written.words)
  }

  const record = useRecord(async () => {
    if (seeCommitId) fill(await askEntry())
    return dataOf(api.getModelStoreDetail<ClockTaskDetail>({ data: { id }, message: '加载中' }))
  })

  function askEntry(): Promise<ClockEntryItem> {
    return dataOf(api.selMyDetail<ClockEntryItem>({ data: { id: seeCommitId }, message: '加载中' }))
  }

  function fill(entry: ClockEntryItem): void {
    paths.value = (entry.attachmentList ?? []).map(({ fileUrl }) => fileUrl)
    words.content = entry.content ?? ''
  }

  async function choose(): Promise<void> {
    if (kind === kinds.video) paths.value = await fileTools.chooseFile(3)
    else paths.value = [...paths.value, ...(await fileTools.chooseFile(2, 9))]
  }

  /** Side by side, in the order of the answers. Where one fails, all go again with the next try. */
  async function sendAll(): Promise<Id[]> {
    const sent: Id[] = []
    const send = async (path: string) => sent.push((await uploadOne(path, { message: '上传中' })).id)
    await Promise.all(paths.value.map(send))
    return sent
  }

  const submit = useOnce(async () => {
    const isWritten = kind === kinds.text || kind === kinds.number
    if (isWritten && !words.content) return toast('请输入签到内容')
    if (!isWritten && !paths.value.length) return toast('请上传文件')
    const work = isWritten ? words : { attachmentList: await sendAll() }
    if (page.closed) return
    const data = { id: commitId, ...work }
    const answer = await api.clockCommitDetail<string>({ data, message: '加载中' })
    if (!succeeded(answer)) return tip.error(answer.msg)
    toast(answer.data)
    unsent.settle()
    page.later(1500, () => void page.back())
    return true
  })

  void record.load()

  return {
    record,
    kind,
    isViewing,
    words,
    files: computed((): AttachmentItem[] =>
      paths.value.map(path => ({ id: path, fileUrl: path, fileName: fileNameOf(path) })),
    ),
    choose,
    remove({ fileUrl }: AttachmentItem): void {
      paths.value = paths.value.filter(path => path !== fileUrl)
      holdTaps()
    },
    submit,
  }
}
