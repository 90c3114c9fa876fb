import type { Id } from '@/common/types'
import { type DayRange, dayOf, monthOf, now, rangeOf, type Span, step, today } from '@/common/utils/dates'

/** The periods that figures are asked for. Pages hand their kind on as its place in this list. */
export const periodKinds = ['day', 'week', 'month', 'semester'] as const
export type PeriodKind = (typeof periodKinds)[number]

export const periodWords: Readonly<Record<PeriodKind, string>> = {
  day: '日',
  week: '周',
  month: '月',
  semester: '学期',
}

/** First and last day, both within; a semester's as the service writes them. */
export interface Period extends DayRange {
  kind: PeriodKind
  /** A semester's. */
  id?: Id
}

export interface Semester {
  id?: Id
  semsterRemark: string
  startTime: string
  endTime: string
}

/** Reads a kind out of an address: whatever is no day, week or month is a semester. */
export function kindAt(index: unknown): PeriodKind {
  return periodKinds.find((_, at) => String(at) === String(index)) ?? 'semester'
}

export function periodOf(kind: Span, day = today()): Period {
  return { kind, ...rangeOf(kind, day) }
}

export function semesterPeriod({ id, startTime, endTime }: Semester): Period {
  return { kind: 'semester', start: startTime, end: endTime, id }
}

/** Where a semester stands in the list, −1 if it doesn't. One without an id is known by its days. */
export function semesterIndex(semesters: readonly Semester[], period: Period | undefined): number {
  if (period?.kind !== 'semester') return -1
  return semesters.findIndex(({ id, startTime, endTime }) =>
    period.id === undefined
      ? startTime === period.start && endTime === period.end
      : String(id) === String(period.id),
  )
}

/** The next period of its kind (−1: the one before). Nobody steps from semester to semester. */
export function stepped(period: Period, count: number): Period {
  return period.kind === 'semester' ? period : periodOf(period.kind, step(period.kind, period.start, count))
}

/** "2024-03-04", "2024-03-04 至 2024-03-10", "2024-03" */
export function periodText({ kind, start, end }: Period, between = ' 至 '): string {
  if (kind === 'day') return start
  return kind === 'month' ? start.slice(0, 7) : `${start}${between}${end}`
}

/** "2024-03-4": so the attendance service writes the ends of a week. */
export function shortDay(day: string): string {
  return dayOf(day).replace(/-0(\d)$/, '-$1')
}

/** A week counts to the month of its Sunday: 27 May to 2 June is the first week of June. */
export function weeksEndingIn(month: string): Period[] {
  const { start, end } = rangeOf('month', month)
  const weeks: Period[] = []
  for (let week = periodOf('week', start); week.end <= end; week = stepped(week, 1)) weeks.push(week)
  return weeks
}

export const weekNames = ['第一周', '第二周', '第三周', '第四周', '第五周'] as const

/** Where a week stands in the month of its Sunday. */
export function placeInMonth(week: Period): number {
  return weeksEndingIn(monthOf(week.end)).findIndex(({ start }) => start === week.start)
}

/** The week of a month that holds the wanted day; without one the same as before, or the last. */
export function weekOfMonth(month: string, before: Period, wanted = ''): Period {
  const weeks = weeksEndingIn(month)
  return (
    weeks.find(({ start, end }) => start <= wanted && wanted <= end) ??
    weeks[placeInMonth(before)] ??
    weeks.at(-1)!
  )
}

export interface DaySlot {
  text: string
  /** How requests name it. */
  status: number
}

const morning: DaySlot = { text: '上午', status: 1 }
const afternoon: DaySlot = { text: '下午', status: 2 }
const wholeDay: DaySlot = { text: '全部', status: 3 }
const selfStudy: DaySlot = { text: '自习', status: 4 }

export const halfDays: readonly DaySlot[] = [morning, afternoon, wholeDay]
const withSelfStudy: readonly DaySlot[] = [morning, afternoon, selfStudy, wholeDay]

/** The parts of the day that a school tells apart, by its `restType`. */
export function daySlots(restType: unknown): readonly DaySlot[] {
  if (String(restType) === '1') return []
  return String(restType) === '2' ? halfDays : withSelfStudy
}

/** The same for a page that was only told how many there are. */
export function daySlotsByCount(count: unknown): readonly DaySlot[] {
  return [halfDays, withSelfStudy].find(({ length }) => length === Number(count)) ?? []
}

/** What a page sends for its tab. */
export function slotStatus(slots: readonly DaySlot[], index: number): number {
  return (slots[index] ?? wholeDay).status
}

/** Where a page opens: 0 is the morning, 1 the afternoon. */
export function halfDayNow(afternoonFrom = 12, hour = now().getHours()): 0 | 1 {
  return hour < afternoonFrom ? 0 : 1
}
