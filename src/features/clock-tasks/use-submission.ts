import { computed, reactive, ref } from 'vue'
import { api } from '@/common/api/api'
import type { AttachmentItem, Id } from '@/common/types'
import { dataOf, quietly, sent } from '@/common/utils/answers'
import { fileTools } from '@/common/utils/file_tool'
import { uploadOne } from '@/components/uploads/upload-one'
import { useOnce } from '@/components/use-once'
import { useRecord } from '@/components/use-record'
import { useUnsent } from '@/components/use-unsent'
import { fileNameOf } from '@/platform/local-file'
import { ask, toast } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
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

  const record = useRecord(async () => {
    if (seeCommitId) fill(await dataOf(askEntry({ id: seeCommitId }, '加载中')))
    return dataOf(api.getModelStoreDetail<ClockTaskDetail>({ data: { id }, message: '加载中' }))
  })

  function askEntry(data: { id: Id }, message?: string) {
    return api.selMyDetail<ClockEntryItem>({ data, message })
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
    const ids: Id[] = []
    const send = async (path: string) => ids.push((await uploadOne(path, { message: '上传中' })).id)
    await Promise.all(paths.value.map(send))
    return ids
  }

  /** What stands there is replaced: the other parent may have been quicker. */
  const seen = commitId ? quietly(askEntry({ id: commitId })) : undefined
  async function mayReplace(): Promise<boolean> {
    const [before, now] = [await seen, await quietly(askEntry({ id: commitId! }))]
    if (!before || !now || JSON.stringify(before.data) === JSON.stringify(now.data)) return true
    return ask({ title: '提示', content: '这一天刚有打卡内容提交，确定用现在的内容替换吗？' })
  }

  const submit = useOnce(async () => {
    const isWritten = kind === kinds.text || kind === kinds.number
    if (isWritten && !words.content) return toast('请输入签到内容')
    if (!isWritten && !paths.value.length) return toast('请上传文件')
    if (!(await mayReplace())) return
    const work = isWritten ? words : { attachmentList: await sendAll() }
    if (page.closed) return
    const data = { id: commitId, ...work }
    const answer = await sent(api.clockCommitDetail<string>({ data, message: '加载中' }))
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
    },
    submit,
  }
}
