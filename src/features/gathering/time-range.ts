import { dateTools } from '@/common/utils/date-tools'
import { spanStart } from '@/common/utils/month-span'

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
  return months ? dateTools.format(now, '-').replace(/^\S+/, today => spanStart(months, today)) : ''
}
