import { dateTools } from '@/common/utils/date-tools'

/** Spans up to now by which a list of tasks is filtered: their names and their months. */
export const timeRanges = [
  { name: '全部', months: 0 },
  { name: '近一个月', months: 1 },
  { name: '近三个月', months: 3 },
  { name: '近六个月', months: 6 },
  { name: '近一年', months: 12 },
] as const

/** When a span of so many months begins, "2028-03-15 08:00:00"; nothing for all times. */
export function startOfRange(months: number, now: Date): string {
  if (!months) return ''
  const days = Array.from({ length: months }, (_, back) =>
    daysCounted((now.getMonth() - back + 12) % 12, now),
  )
  const start = new Date(now)
  start.setDate(start.getDate() - days.reduce((sum, count) => sum + count, 0))
  return dateTools.format(start, '-')
}

/** What a month (0 is January) counts for, as the service's lists have always counted it. */
function daysCounted(month: number, now: Date): number {
  const today = now.getDate()
  const leapDay = now.getFullYear() % 4 === 0 ? 1 : 0
  if (month === 1) return 28 + leapDay
  if (month === 0) return today < 29 ? 31 : 59 - today + leapDay
  if ([3, 5, 8, 10].includes(month)) return 30
  return today === 31 ? 30 : 31
}
