/*
 * Keeps the form in which a teacher puts together a post of a homework's best works: students,
 * pictures and a comment. What was shared is derived from the graded record, and each newly loaded
 * record is merged into the form, so that unsent changes survive. `share` first checks the stored
 * post against the one shown, then sends the form, settles it and loads the record again, which
 * runs the merge once more.
 */
import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { api } from '@/common/api/api'
import type { AttachmentItem, Id } from '@/common/types'
import { sent } from '@/common/utils/answers'
import { useWholeList } from '@/components/paged-list/use-paged-list'
import { useUploads } from '@/components/uploads/use-uploads'
import { useOnce } from '@/components/use-once'
import { useUnsent } from '@/components/use-unsent'
import { toast } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import { wordsOf } from './evaluation'
import { mergedRows, mergedText } from './merge'
import type { GradedRecord, GradedRecordState } from './use-graded-record'

export interface BestStudent {
  studentId: Id
  studentName: string
  studentStuNo?: string | null
}

const excellent = 4
const idOf = ({ studentId }: BestStudent) => studentId

/** What the circle has been shown of a homework. */
function sharedIn({ title = '', commitDetail, circleDetail }: Partial<GradedRecord> = {}) {
  const best = (commitDetail ?? []).filter(({ homeworkStatus }) => Number(homeworkStatus) === excellent)
  return {
    students: best.map(({ studentId, studentName, stuNo }) => ({
      studentId,
      studentName,
      studentStuNo: stuNo,
    })),
    files: circleDetail?.attachmentList ?? [],
    comment: wordsOf(circleDetail, title),
  }
}

/** The best works of a homework, which the class circle gets to see. */
export function useBestWork(id: string | undefined, graded: GradedRecordState) {
  const page = usePage()
  const candidates = useWholeList<BestStudent>(() => api.bestStu({ data: { id }, message: '加载中' }), {
    key: ({ studentId }) => studentId,
  })
  const students = shallowRef<BestStudent[]>([])
  const files = ref<AttachmentItem[]>([])
  const comment = ref('')
  const editing = ref(false)
  const shared = computed(() => sharedIn(graded.record.data))
  /** Something was shared before. */
  const existed = computed(() => Boolean(graded.record.data?.circleDetail || shared.value.students.length))
  const uploads = useUploads(files, 2)
  const hasContent = computed(() =>
    Boolean(comment.value.trim() || students.value.length || files.value.length),
  )

  const unsent = useUnsent(() => [students.value.map(idOf), files.value.map(file => file.id), comment.value])

  watch(shared, (now, before) => {
    void candidates.reload()
    // Marking somebody loads the record anew, and a colleague may have shared something.
    const isWriting = unsent.changed()
    // A merge of three sides with the last record as the base: before A and B, own A and C, now A,
    // B and D gives A, D and C, since B was taken out here.
    students.value = mergedRows(idOf, now.students, before.students, students.value)
    files.value = mergedRows(({ id }) => id, now.files, before.files, files.value)
    comment.value = mergedText(now.comment, before.comment, comment.value)
    // Opens the form where nothing is shared yet, and never closes one that is open.
    editing.value ||= !existed.value
    // `isWriting` was read before the merge, which itself changes what is compared; only a form
    // without changes of its own takes the merged state as settled.
    if (!isWriting) unsent.settle()
  })

  const share = useOnce(async () => {
    if (!hasContent.value) return toast('请先添加内容')
    if (!students.value.length) return toast('请添加优秀学生')
    const data = {
      id,
      content: comment.value.trim() ? comment.value : undefined,
      ids: students.value.map(idOf),
      file_ids: files.value.length ? files.value.map(file => file.id) : undefined,
    }
    // A rejection here ends `share` before anything is sent, leaving the form open and its
    // contents unsettled.
    await graded.check(({ circleDetail }) => circleDetail)
    await sent(api.homeworkShare({ data, message: '加载中' }))
    editing.value = false
    // Comes before the reload, whose new record sets off the watcher that asks for unsent changes.
    unsent.settle()
    await graded.load()
  })

  function remove({ studentId }: BestStudent): void {
    // A new array, as a `shallowRef` does not notice changes made inside the old one.
    students.value = students.value.filter(one => one.studentId !== studentId)
  }

  /** The stored file stays: the circle may still show it. */
  function removePicture({ id }: AttachmentItem): void {
    files.value = files.value.filter(file => file.id !== id)
  }

  return reactive({
    candidates: computed(() => candidates.rows),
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
