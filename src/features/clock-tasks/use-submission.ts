import { computed, reactive, ref } from 'vue'
import { api } from '@/common/api/api'
import type { AttachmentItem, Id } from '@/common/types'
import { attempt, dataOf, sent, silently } from '@/common/utils/answers'
import { fileTools } from '@/common/utils/file_tool'
import { surely } from '@/common/utils/surely'
import { uploadAll } from '@/components/uploads/upload-one'
import { checkPresent, useOnce } from '@/components/use-once'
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

  const askWork = async () => workOf(await dataOf(askEntry({ id: commitId! })))
  const seen = commitId ? attempt(askWork(), silently) : undefined
  /** With its files as the school has them: it may stand there though no answer came. */
  let handedIn: string | undefined
  const once = surely<string, unknown[]>(async () =>
    (await askWork()) === handedIn ? '提交成功' : undefined,
  )

  /** What stands there is replaced: the other parent may have been quicker. */
  async function mayReplace(): Promise<boolean> {
    const [before, now] = [await seen, await attempt(askWork(), silently)]
    if (!before || !now || now === before || now === handedIn) return true
    checkPresent(page)
    return ask({ title: '提示', content: '这一天刚有打卡内容提交，确定用现在的内容替换吗？' })
  }

  const submit = useOnce(async () => {
    const isWritten = kind === kinds.text || kind === kinds.number
    if (isWritten && !words.content) return toast('请输入签到内容')
    if (!isWritten && !paths.value.length) return toast('请上传文件')
    if (!(await mayReplace())) return
    const files = isWritten ? [] : await uploadAll(paths.value)
    const work = isWritten ? words : { attachmentList: files.map(({ id }) => id) }
    const answer = await sent(
      once(() => {
        handedIn = workOf({ ...words, attachmentList: files })
        return api.clockCommitDetail<string>({ data: { id: commitId, ...work }, message: '加载中' })
      }, [words, paths.value]),
    )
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

/** What tells one day's work from another. */
function workOf({ content, attachmentList }: Pick<ClockEntryItem, 'content' | 'attachmentList'>): string {
  return JSON.stringify([content ?? '', (attachmentList ?? []).map(({ fileUrl }) => fileUrl)])
}
