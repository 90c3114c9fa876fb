import { computed, ref, watch } from 'vue'
import { api } from '@/common/api/api'
import { succeeded } from '@/common/api/base-request'
import type { AttachmentItem } from '@/common/types'
import { fileTools } from '@/common/utils/file_tool'
import { tip } from '@/common/utils/tip'
import { told } from '@/common/utils/answers'
import { useToDoWalk } from '@/components/backlog-view/use-to-do-walk'
import { useRecorder } from '@/components/recorder/use-recorder'
import { uploadOne } from '@/components/uploads/upload-one'
import { useUploads } from '@/components/uploads/use-uploads'
import { useOnce } from '@/components/use-once'
import { useRecord } from '@/components/use-record'
import { useUnsent } from '@/components/use-unsent'
import { useWritten } from '@/components/use-written'
import { ask } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import { holdTaps } from '@/platform/taps'
import { kinds } from './homework'
import { isOpen, kindOf, loadWork, stateOf, states } from './work'

/** Taken out, but still part of what was handed in before. */
interface WorkFile extends AttachmentItem {
  del?: boolean
}

/** A family's own work: read, filled and handed in. */
export function useOwnWork() {
  const page = usePage<{ id: string; onlyRead: string }>()
  const { id, onlyRead } = page.parameters
  const isReadOnly = Number(onlyRead) === 1
  const walk = useToDoWalk({ refresh: !isReadOnly })
  const record = useRecord(() => loadWork(id))
  const files = ref<WorkFile[]>([])
  const submitContent = ref('')
  const shown = computed(() => files.value.filter(({ del }) => !del))
  const kind = computed(() => record.data && kindOf(record.data))
  const editable = computed(() => Boolean(record.data && !isReadOnly && isOpen(record.data)))
  const renaming = useUploads(files)
  const entered = () => ({ files: files.value, submitContent: submitContent.value })
  /** What stood there when the work was asked for. */
  let before = entered()

  const recorder = useRecorder({
    async send({ file }) {
      files.value = [...files.value, await uploadOne(file, { message: '上传中' })]
    },
  })

  const unsent = useUnsent(
    () => editable.value && [shown.value.map(file => file.id), submitContent.value, recorder.unsent],
  )
  let kept = useWritten(() =>
    unsent.changed() ? { files: files.value, submitContent: submitContent.value } : undefined,
  )

  watch(
    () => record.data,
    work => {
      if (!work) return
      const now = entered()
      files.value = work.enclosureList ?? []
      submitContent.value = work.submitContent ?? ''
      unsent.settle()
      if (!editable.value) return
      // What was put in while the answer was on its way is newer.
      if (now.files !== before.files) files.value = now.files
      if (now.submitContent !== before.submitContent) submitContent.value = now.submitContent
      if (!kept) return
      files.value = kept.files
      submitContent.value = kept.submitContent
      kept = undefined
    },
    { flush: 'sync' },
  )

  function load(): Promise<unknown> {
    before = entered()
    return record.load()
  }

  async function refresh(): Promise<void> {
    if (recorder.state !== 'idle') return recorder.end()
    const content = '当前有修改的内容未提交，刷新会丢失修改的内容，是否继续刷新？'
    if (!unsent.changed() || (await ask({ title: '提示', content }))) await load()
  }

  /** A video at a time, pictures up to nine. */
  async function add(): Promise<void> {
    const fileType = kind.value === kinds.video ? 3 : 2
    const list = await fileTools.chooseFileReturnObject(fileType)
    const uploadedList = files.value.length ? files.value : undefined
    await page.open('/pages/common_pages/upload_list', { list, fileType, uploadedList })
  }

  async function remove(file: WorkFile): Promise<void> {
    file.del = true
    holdTaps()
    // What was handed in before stays with the teacher until it is handed in anew.
    if (!record.data || stateOf(record.data) !== states.owed) return
    const call = api.delAttachment({ data: { id: file.id }, method: 'post', message: '删除中' })
    if (await told(call)) files.value = files.value.filter(other => other.id !== file.id)
  }

  /** Nothing while there is nothing to hand in. */
  function content() {
    if (kind.value === kinds.text) {
      return submitContent.value.trim() ? { submitContent: submitContent.value } : undefined
    }
    return shown.value.length ? { attIds: shown.value.map(file => file.id) } : undefined
  }

  const submit = useOnce(async () => {
    const answer = await api.updateStudentTaskSubmit({ data: { id, ...content() }, message: '加载中' })
    if (!succeeded(answer)) return tip.error(answer.msg)
    void tip.success('提交成功')
    unsent.settle()
    if (await walk.finished(page.back)) return true
    return load()
  })

  async function askToSubmit(): Promise<void> {
    if (recorder.busy) return tip.showNoneMessage('录音还没有完成，请稍候')
    if (recorder.waiting.length) return tip.showNoneMessage('还有未发送的录音，请先发送或删除')
    if (!content()) return tip.showNoneMessage('提交内容不能为空')
    const again = record.data && stateOf(record.data) !== states.owed ? '重新' : ''
    if (await ask({ title: '提示', content: `确定${again}提交作业` })) await submit.run()
  }

  async function next(): Promise<void> {
    // Where nothing is handed in, the work was done by reading it.
    await (kind.value === kinds.none ? walk.finished() : walk.next())
  }

  if (id) void load()
  page.onPullDown(refresh)

  return {
    record,
    load,
    kind,
    editable,
    files: shown,
    submitContent,
    recorder,
    add,
    remove,
    rename: (file: AttachmentItem) => renaming.rename(file, '录音名称不能为空'),
    /** All pictures, the tapped one first. */
    preview: (file: AttachmentItem) =>
      page.open('/pages/common_pages/previewMedias', {
        files: shown.value,
        currentIndex: shown.value.findIndex(other => other.id === file.id),
        fileUrlKey: 'fileUrl',
      }),
    submit,
    askToSubmit,
    bar: walk.bar,
    next,
    uploadedCallBack: (all: WorkFile[]) => void (files.value = all),
  }
}
