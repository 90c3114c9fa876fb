import { computed, ref, shallowRef, watch } from 'vue'
import { api } from '@/common/api/api'
import type { AttachmentItem } from '@/common/types'
import { sent, told } from '@/common/utils/answers'
import { fileTools } from '@/common/utils/file_tool'
import { tip } from '@/common/utils/tip'
import { useToDoWalk } from '@/components/backlog-view/use-to-do-walk'
import { useRecorder } from '@/components/recorder/use-recorder'
import { uploadOne } from '@/components/uploads/upload-one'
import { useUploads } from '@/components/uploads/use-uploads'
import { useOnce } from '@/components/use-once'
import { useRecord } from '@/components/use-record'
import { useUnsent } from '@/components/use-unsent'
import { ask } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import { kinds } from './homework'
import { mergedRows, mergedText } from './merge'
import { checkWork, isOpen, kindOf, loadWork, stateOf, states, type StudentWork } from './work'

/** A family's own work: read, filled and handed in. */
export function useOwnWork() {
  const page = usePage<{ id: string; onlyRead: string }>()
  const { id, onlyRead } = page.parameters
  const isReadOnly = Number(onlyRead) === 1
  const walk = useToDoWalk({ refresh: !isReadOnly })
  const record = useRecord(() => loadWork(id, '加载中'))
  const files = ref<AttachmentItem[]>([])
  const submitContent = ref('')
  /** What was added here after the teacher, or the time, had closed the work. */
  const late = shallowRef<{ files: AttachmentItem[]; text: string }>()
  const kind = computed(() => record.data && kindOf(record.data))
  const editable = computed(() => Boolean(record.data && !isReadOnly && isOpen(record.data)))
  const renaming = useUploads(files)

  const recorder = useRecorder({
    async send({ file }) {
      files.value = [...files.value, await uploadOne(file, { message: '上传中' })]
    },
  })

  const unsent = useUnsent(() => [
    files.value.map(file => file.id),
    submitContent.value,
    recorder.unsent,
    late.value,
  ])

  /** Shows what was handed in. */
  function take(work?: StudentWork): void {
    files.value = work?.enclosureList ?? []
    submitContent.value = work?.submitContent ?? ''
    // A recording that waits to be sent is in nobody's hands yet, and neither is what came too late.
    if (!recorder.unsent && !late.value) unsent.settle()
  }

  watch(
    () => record.data,
    (work, before) => {
      const [own, words] = [files.value, submitContent.value]
      take(work)
      if (!editable.value) {
        const known = [before, work]
        const added = own.filter(
          ({ id }) => !known.some(one => one?.enclosureList?.some(file => file.id === id)),
        )
        const text = known.some(one => (one?.submitContent ?? '') === words) ? '' : words
        if (added.length || text) late.value = { files: added, text }
        return
      }
      // The other parent may have handed in something meanwhile.
      files.value = mergedRows(({ id }) => id, files.value, before?.enclosureList ?? [], own)
      submitContent.value = mergedText(submitContent.value, before?.submitContent ?? '', words)
    },
    { flush: 'sync' },
  )

  async function refresh(): Promise<void> {
    if (recorder.state !== 'idle') return recorder.end()
    if (unsent.changed()) {
      const content = '当前有修改的内容未提交，刷新会丢失修改的内容，是否继续刷新？'
      if (!(await ask({ title: '提示', content }))) return
      late.value = undefined
      take(record.data)
    }
    await record.load()
  }

  /** A video at a time, pictures up to nine. */
  async function add(): Promise<void> {
    const fileType = kind.value === kinds.video ? 3 : 2
    const list = await fileTools.chooseFileReturnObject(fileType)
    const uploadedList = files.value.length ? files.value : undefined
    await page.open('/pages/common_pages/upload_list', { list, fileType, uploadedList })
  }

  async function remove(file: AttachmentItem): Promise<void> {
    files.value = files.value.filter(other => other.id !== file.id)
    // What was handed in before stays with the teacher until it is handed in anew.
    if (record.data && stateOf(record.data) === states.owed)
      await told(api.delAttachment({ data: { id: file.id }, method: 'post', message: '删除中' }))
  }

  /** Nothing while there is nothing to hand in. */
  function content() {
    if (kind.value === kinds.text) {
      return submitContent.value.trim() ? { submitContent: submitContent.value } : undefined
    }
    return files.value.length ? { attIds: files.value.map(file => file.id) } : undefined
  }

  const submit = useOnce(async () => {
    await checkWork(record)
    await sent(api.updateStudentTaskSubmit({ data: { id, ...content() }, message: '加载中' }))
    void tip.success('提交成功')
    unsent.settle()
    if (await walk.finished(page.back)) return true
    await record.load()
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

  if (id) void record.load()
  page.onPullDown(refresh)

  return {
    record,
    kind,
    editable,
    files,
    submitContent,
    late,
    recorder,
    add,
    remove,
    rename: (file: AttachmentItem) => renaming.rename(file, '录音名称不能为空'),
    /** All pictures, the tapped one first. */
    preview(file: AttachmentItem) {
      const all = [...files.value, ...(late.value?.files ?? [])]
      const currentIndex = all.findIndex(other => other.id === file.id)
      return page.open('/pages/common_pages/previewMedias', {
        files: all,
        currentIndex,
        fileUrlKey: 'fileUrl',
      })
    },
    submit,
    askToSubmit,
    bar: walk.bar,
    next,
    uploadedCallBack: (all: AttachmentItem[]) => void (files.value = all),
  }
}
