import { ref } from 'vue'
import { dayText } from './date-tools'

/**
 * Calendar days as texts, "2024-03-04": they compare, travel and show as they are. They are days of the
 * phone's own calendar, never moved by a time zone. A text that names no day counts as today.
 */

export type Span = 'day' | 'week' | 'month'

/** First and last day, both within. */
export interface DayRange {
  start: string
  end: string
}

export const weekdays = ['日', '一', '二', '三', '四', '五', '六'] as const
/** As chips and charts show a week: from Monday on. */
export const weekFromMonday = ['周一', '周二', '周三', '周四', '周五', '周六', '周日']

const moment =
  /^\s*(\d{4})(?:[-/.年](\d{1,2})(?:[-/.月](\d{1,2}))?|(\d\d)(\d\d))(?:日?[ T]+(\d{1,2}):(\d{1,2})(?::(\d{1,2}))?)?/

/** Reads what people and services write: "2024-03-4", "2024/3/4 8:05", "20240304", a month as its first day. */
export function readTime(text: string | undefined): Date | undefined {
  const found = moment.exec(text ?? '')
  if (!found) return undefined
  const [, year, m, d, mm, dd, hour = 0, minute = 0, second = 0] = found
  const month = Number(m ?? mm)
  const day = Number(d ?? dd ?? 1)
  const time = new Date(Number(year), month - 1, day, Number(hour), Number(minute), Number(second))
  // 31 February would quietly become a day in March.
  return time.getMonth() === month - 1 && time.getDate() === day ? time : undefined
}

const thisHour = () => new Date().setMinutes(0, 0, 0)
/** That the app knows of. */
const hour = ref(thisHour())

/** Whatever is shown or computed with it, or with `today`, goes on by itself when a new hour or day has begun. */
export function now(): Date {
  void hour.value
  return new Date()
}

export function today(): string {
  return dayText(now())
}

/** For the app's start, which sees to it that somebody looks at the clock now and then. */
export function lookAtClock(): void {
  hour.value = thisHour()
}

/** Any readable date as "2024-03-04". */
export function dayOf(text: string | undefined): string {
  return dayText(readTime(text) ?? new Date())
}

/** "2024-03" */
export function monthOf(text: string | undefined): string {
  return dayOf(text).slice(0, 7)
}

/** "一" for a Monday. */
export function weekdayOf(day: string): string {
  return weekdays[parts(day)[3]]!
}

export function daysInMonth(year: number, month: number): number {
  return new Date(year, month, 0).getDate()
}

export function addDays(day: string, count: number): string {
  const [year, month, date] = parts(day)
  return dayText(new Date(year, month - 1, date + count))
}

/** The same day of another month, or that month's last day where it is shorter. */
export function addMonths(day: string, count: number): string {
  const [year, month, date] = parts(day)
  const first = new Date(year, month - 1 + count, 1)
  const length = daysInMonth(first.getFullYear(), first.getMonth() + 1)
  return dayText(new Date(first.getFullYear(), first.getMonth(), Math.min(date, length)))
}

/** The next day, week or month (−1: the one before), for the arrows beside a period. */
export function step(span: Span, day: string, count: number): string {
  return span === 'month' ? addMonths(day, count) : addDays(day, span === 'week' ? 7 * count : count)
}

/** The day, the week (Monday to Sunday) or the month that holds a day. */
export function rangeOf(span: Span, day: string): DayRange {
  const [year, month, , weekday] = parts(day)
  if (span === 'month') {
    return { start: dayText(new Date(year, month - 1, 1)), end: dayText(new Date(year, month, 0)) }
  }
  if (span === 'day') return { start: dayOf(day), end: dayOf(day) }
  const monday = addDays(day, -((weekday + 6) % 7))
  return { start: monday, end: addDays(monday, 6) }
}

export function daysOf({ start, end }: DayRange): string[] {
  const days: string[] = []
  for (let day = dayOf(start); day <= dayOf(end); day = addDays(day, 1)) days.push(day)
  return days
}

/** The whole weeks that a month touches, as a calendar draws them; `firstWeekday` 0 is Sunday. */
export function weeksOf(month: string, firstWeekday = 1): string[][] {
  const { start, end } = rangeOf('month', month)
  const before = (parts(start)[3] - firstWeekday + 7) % 7
  const weeks: string[][] = []
  for (let first = addDays(start, -before); first <= end; first = addDays(first, 7)) {
    weeks.push(daysOf({ start: first, end: addDays(first, 6) }))
  }
  return weeks
}

/** Year, month (1 to 12), day and weekday (0: Sunday). */
function parts(text: string): [year: number, month: number, day: number, weekday: number] {
  const time = readTime(text) ?? new Date()
  return [time.getFullYear(), time.getMonth() + 1, time.getDate(), time.getDay()]
}
