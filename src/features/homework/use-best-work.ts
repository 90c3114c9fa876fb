import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { api } from '@/common/api/api'
import { listOf, succeeded } from '@/common/api/base-request'
import type { AttachmentItem, Id } from '@/common/types'
import { tip } from '@/common/utils/tip'
import { told } from '@/common/utils/answers'
import { useUploads } from '@/components/uploads/use-uploads'
import { useOnce } from '@/components/use-once'
import { useUnsent } from '@/components/use-unsent'
import { useWritten } from '@/components/use-written'
import { toast } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import { holdTaps } from '@/platform/taps'
import { wordsOf } from './evaluation'
import type { GradedRecordState } from './use-graded-record'

export interface BestStudent {
  studentId: Id
  studentName: string
  studentStuNo?: string | null
}

const excellent = 4

/** The best works of a homework, which the class circle gets to see. */
export function useBestWork(id: string | undefined, graded: GradedRecordState) {
  const page = usePage()
  const candidates = shallowRef<BestStudent[]>([])
  const students = shallowRef<BestStudent[]>([])
  const files = ref<AttachmentItem[]>([])
  const comment = ref('')
  const editing = ref(false)
  const best = computed(() =>
    graded.students.filter(({ homeworkStatus }) => Number(homeworkStatus) === excellent),
  )
  /** Something was shared before. */
  const existed = computed(() => Boolean(graded.record.data?.circleDetail || best.value.length))
  const uploads = useUploads(files, 2)
  const hasContent = computed(() =>
    Boolean(comment.value.trim() || students.value.length || files.value.length),
  )

  const unsent = useUnsent(() => [
    students.value.map(({ studentId }) => studentId),
    files.value.map(file => file.id),
    comment.value,
  ])
  const kept = useWritten(() =>
    unsent.changed() ? { students: students.value, files: files.value, comment: comment.value } : undefined,
  )
  if (kept) {
    students.value = kept.students
    files.value = kept.files
    comment.value = kept.comment
    editing.value = true
  }

  watch(
    () => graded.record.data,
    data => {
      void loadCandidates()
      // Marking somebody loads the record anew: what is being written here stays.
      if (!data || unsent.changed()) return
      const { title, circleDetail } = data
      students.value = best.value.map(({ studentId, studentName, stuNo }) => ({
        studentId,
        studentName,
        studentStuNo: stuNo,
      }))
      files.value = circleDetail?.attachmentList ?? []
      comment.value = wordsOf(circleDetail, title)
      editing.value ||= !existed.value
      unsent.settle()
    },
  )

  async function loadCandidates(): Promise<void> {
    const answer = await told(
      api.bestStu<BestStudent[] | null>({ data: { id }, message: '加载中' }),
      tip.error,
    )
    if (answer) candidates.value = listOf(answer) ?? []
  }

  const share = useOnce(async () => {
    if (!hasContent.value) return toast('请先添加内容')
    if (!students.value.length) return toast('请添加优秀学生')
    const data = {
      id,
      content: comment.value.trim() ? comment.value : undefined,
      ids: students.value.map(({ studentId }) => studentId),
      file_ids: files.value.length ? files.value.map(file => file.id) : undefined,
    }
    const answer = await api.homeworkShare({ data, message: '加载中' })
    if (!succeeded(answer)) return tip.error(answer.msg)
    editing.value = false
    unsent.settle()
    await graded.load()
  }, uploads.busy)

  function remove({ studentId }: BestStudent): void {
    students.value = students.value.filter(one => one.studentId !== studentId)
    holdTaps()
  }

  /** The stored file stays: the circle may still show it. */
  function removePicture({ id }: AttachmentItem): void {
    files.value = files.value.filter(file => file.id !== id)
    holdTaps()
  }

  return reactive({
    candidates,
    students,
    files,
    comment,
    editing,
    existed,
    hasContent,
    share,
    addPictures: uploads.add,
    removePicture,
    remove,
    preview: (file: AttachmentItem) =>
      page.open('/pages/common_pages/previewMedias', {
        files: files.value,
        currentIndex: files.value.indexOf(file),
        fileUrlKey: 'fileUrl',
      }),
  })
}

export type BestWork = ReturnType<typeof useBestWork>
