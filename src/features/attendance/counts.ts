import type { Id } from '@/common/types'
import type { Counter } from '@/components/CounterCard.vue'

/** What was counted about a school, a grade, a class or a student; each has the names that belong to it. */
export interface AttendanceCount {
  id?: Id
  gradeNum?: Id
  schoolId?: Id
  gradeName?: string | null
  className?: string | null
  userName?: string
  /** The day, among those of one student. */
  signTime?: string
  totalPeopleNum?: number
  shouldPeopleNum?: number
  arrivePeopleNum?: number
  leavePeopleNum?: number
  latePeopleNum?: number
  lackPeopleNum?: number
  attendanceRate?: number | string
}

/** What a counter opens is known by the state that it counts. */
export const countedStates = { leave: 4, late: 2, absent: 0 } as const

/** Three over three; the first one is what the page wants to say before all. */
export function countersOf(
  first: Counter,
  count: AttendanceCount,
  open?: (state: number) => unknown,
): Counter[] {
  const opens = (state: number) => open && (() => open(state))
  return [
    first,
    { label: '应到校(次)', figure: count.shouldPeopleNum },
    { label: '实到校(次)', figure: count.arrivePeopleNum },
    { label: '请假(次)', figure: count.leavePeopleNum, open: opens(countedStates.leave) },
    { label: '迟到(次)', figure: count.latePeopleNum, open: opens(countedStates.late) },
    { label: '缺勤(次)', figure: count.lackPeopleNum, open: opens(countedStates.absent) },
  ]
}

/** The same where a figure that did not come leaves its place blank. */
export function knownCountersOf(first: Counter, count: AttendanceCount): Counter[] {
  return countersOf(first, count).map(counter => ({ ...counter, figure: counter.figure ?? '' }))
}

/** In whole percent. Multiplied first: 29 of 50 would else be 57. */
export function rateOf({ arrivePeopleNum, shouldPeopleNum }: AttendanceCount): number {
  const rate = Math.trunc((Number(arrivePeopleNum) * 100) / Number(shouldPeopleNum))
  return Number.isFinite(rate) ? rate : 0
}

/** "三年级1班"; either part may be missing. */
export const classNameOf = ({ gradeName, className }: Pick<AttendanceCount, 'gradeName' | 'className'>) =>
  [gradeName, className].join('')
