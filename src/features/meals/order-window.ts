import { addDays, type DayRange, rangeOf } from '@/common/utils/dates'

/** Teachers order from today to the Sunday of the fourth week after this one. */
export function orderWindow(today: string): DayRange {
  return { start: today, end: addDays(rangeOf('week', today).end, 28) }
}
