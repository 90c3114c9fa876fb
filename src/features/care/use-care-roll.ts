import { computed, reactive, ref } from 'vue'
import { api } from '@/common/api/api'
import type { Id } from '@/common/types'
import { dayText } from '@/common/utils/date-tools'
import { readTime } from '@/common/utils/dates'
import { dataOf, Missing, sent } from '@/common/utils/answers'
import { tip } from '@/common/utils/tip'
import { useOnce } from '@/components/use-once'
import { useRecord } from '@/components/use-record'
import { useUnsent } from '@/components/use-unsent'
import { is } from './care'
import { useNow } from './use-now'

/** By their marks. */
export const rollWords = ['到课', '请假', '缺课', '退课']

export interface CareRollStudent {
  studentId: Id
  userName: string
  className: string
  telephone: string
  /** Not 0: their name stands out. */
  dormFlag: Id
  /** Empty for somebody whom nobody has marked. */
  status: Id | null
}

interface CareRollCall {
  trusteeshipName: string
  title?: string | null
  courseTime: string
  weekTime?: string | null
  /** 0 not signed in, 1 signed in, else as somebody's substitute. */
  status: Id
  statusTime?: string | null
  countNum?: number | null
  actualArrivePeople?: number | null
  leavePeople?: number | null
  didNotPeople?: number | null
  withdrawalPeople?: number | null
  /** 1: the roll has been sent. */
  type: Id
  studentList?: CareRollStudent[] | null
}

/** A lesson: its teacher signs in, and notes who is there. */
export function useCareRoll(id: string | undefined) {
  const now = useNow()
  /** What was tapped and not sent yet. */
  const tapped = ref<Record<string, number>>({})
  const lesson = useRecord(() =>
    dataOf(api.selPostRegistration<CareRollCall>({ data: { id }, message: '查询中' })),
  )
  const isToday = computed(() => {
    const day = readTime(lesson.data?.courseTime)
    return day !== undefined && dayText(day) === dayText(now.value)
  })
  const heldOf = ({ status }: CareRollStudent) => (status === null || status === '' ? status : Number(status))
  const markOf = (row: CareRollStudent) => tapped.value[row.studentId] ?? heldOf(row)

  const students = () => lesson.data?.studentList ?? []
  const isChanged = (row: CareRollStudent) => markOf(row) !== heldOf(row)
  useUnsent(() =>
    students()
      .filter(isChanged)
      .map(row => [row.studentId, markOf(row)]),
  )

  async function load() {
    if (await lesson.load()) tapped.value = {}
  }

  function mark({ studentId }: CareRollStudent, status: number) {
    if (isToday.value) tapped.value[studentId] = status
  }

  const signing = useOnce(async () => {
    if (!is(lesson.data?.status, 0) || !isToday.value) return tip.error('未到或已过签到日期')
    await sent(api.postClock({ data: { id }, message: '查询中' }))
    await refresh()
  })

  /**
   * Somebody may have come to the course, asked for leave or been marked on another phone since the roll was
   * read. What was tapped for them here goes, so that the user sees how they stand, and the action ends.
   */
  async function refresh(): Promise<void> {
    const seen = new Map(students().map(({ studentId, status }) => [studentId, status]))
    await lesson.now()
    const changed = students().filter(
      ({ studentId, status }) => seen.get(studentId) !== status && tapped.value[studentId] !== Number(status),
    )
    for (const { studentId } of changed) delete tapped.value[studentId]
    const names = changed.map(({ userName }) => userName).join('、')
    if (names) throw new Missing(`${names}的点名有变化，请核对后再提交`, 'refused', tip.showNoneMessage)
  }

  const sending = useOnce(async () => {
    await refresh()
    const studentList = JSON.stringify(
      students().map(row => ({ studentId: row.studentId, status: markOf(row) })),
    )
    await sent(api.postRegistration({ data: { id, studentList }, message: '点名中' }))
    await load()
  })

  return reactive({ lesson, now, isToday, markOf, mark, load, signIn: signing.run, sending })
}
