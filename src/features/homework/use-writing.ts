import { computed, reactive } from 'vue'
import { api } from '@/common/api/api'
import { listOf, sent } from '@/common/utils/answers'
import type { Id } from '@/common/types'
import { today } from '@/common/utils/dates'
import { surelyAdded } from '@/common/utils/surely-added'
import { tip } from '@/common/utils/tip'
import { useOnce } from '@/components/use-once'
import { useUnsent } from '@/components/use-unsent'
import { ask } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import type { EvaluationRecord } from './evaluation'
import { type Evaluations, tabs } from './use-evaluations'

/** Homework that was set and collected without the app is written down, for the figures to be whole. */
export function useWriting(evaluations: Evaluations) {
  const page = usePage()
  let proposedDay = today()
  const form = reactive({ subjectAt: 0, day: proposedDay, title: '' })
  const subjectAt = computed(() => (evaluations.subjects.rows[form.subjectAt] ? form.subjectAt : 0))
  const subject = computed(() => evaluations.subjects.rows[subjectAt.value]?.className)
  const chosen = computed(() => evaluations.students?.[0]?.value)
  const unsent = useUnsent(() => [form.title, form.day, chosen.value], proposeDay)
  const add = surelyAdded(
    recordsLike,
    ({ id }) => id,
    (row, { taskName }) => row.taskName === taskName,
  )

  /** A day that was chosen stays for the next homework, too. */
  function proposeDay(): void {
    if (form.day === proposedDay) form.day = proposedDay = today()
  }

  const sending = useOnce(async () => {
    const { classId, className } = evaluations.shownClass
    const data = {
      date: form.day,
      class_id: classId,
      class_name: className,
      send_to: chosen.value?.map(({ studentId }) => studentId),
      course: subject.value,
      taskName: `${form.day}${form.title || `${subject.value}作业`}`,
    }
    const call = add(() => api.addHomeworkRecord<EvaluationRecord>({ data, message: '创建中' }), data)
    const { id, typeFlag } = (await sent(call)).data
    void tip.success('创建成功')
    evaluations.kind = 0
    evaluations.show(tabs.records)
    unsent.settle()
    await page.open('/pages_study/homeworkStatistics/customSubmitStatistics', { id, typeFlag })
  })

  async function create(): Promise<void> {
    if (await ask({ title: '提示', content: '确定创建当前作业吗？' })) await sending.run()
  }

  async function chooseStudents(): Promise<void> {
    const { classId } = evaluations.shownClass
    await page.open('/pages_study/homeworkStatistics/selectUser', { classId, selList: evaluations.students })
  }

  return { form, subjectAt, subject, chosen, sending, create, chooseStudents }
}

export type Writing = ReturnType<typeof useWriting>

interface Written {
  class_id?: Id
  course?: string
  date: string
  taskName: string
}

/** Of the same class, subject and day. */
function recordsLike({ class_id, course, date }: Written) {
  const data = { class_id, course, isType: 0, startTime: date, endTime: date, page: 1, pageNum: 100 }
  return listOf(api.homeworkList<EvaluationRecord[] | null>({ data }))
}
