import { addDays } from '@/common/utils/dates'

const shortMonths = [4, 6, 9, 11]

/** By which lists of tasks are filtered, up to now. */
export const timeSpans = [
  { name: '全部', months: 0 },
  { name: '近一个月', months: 1 },
  { name: '近三个月', months: 3 },
  { name: '近六个月', months: 6 },
  { name: '近一年', months: 12 },
]

/**
 * Where a span of months begins that ends now: a day, or a moment. The days are counted by a rule of its own,
 * which parts from the calendar in February and on the last days of a month.
 */
export function spanStart(months: number, now: string): string {
  const [today, ...time] = now.split(' ') as [string, ...string[]]
  const [year, month, day] = today.split('-').map(Number) as [number, number, number]
  const february = year % 4 ? 28 : 29
  let days = 0
  for (let back = 0; back < months; back++) days += daysOf(((month - back + 11) % 12) + 1)
  return [addDays(today, -days), ...time].join(' ')

  function daysOf(one: number): number {
    if (one === 2) return february
    if (one === 1) return 31 - Math.max(0, day - february)
    return shortMonths.includes(one) || day === 31 ? 30 : 31
  }
}
