import { addDays } from '@/common/utils/dates'

const shortMonths = [4, 6, 9, 11]

/**
 * Where a span of months begins that ends today. The days are counted by a rule of its own, which parts
 * from the calendar in February and on the last days of a month.
 */
export function spanStart(months: number, today: string): string {
  const [year, month, day] = today.split('-').map(Number) as [number, number, number]
  const february = year % 4 ? 28 : 29
  let days = 0
  for (let back = 0; back < months; back++) days += daysOf(((month - back + 11) % 12) + 1)
  return addDays(today, -days)

  function daysOf(one: number): number {
    if (one === 2) return february
    if (one === 1) return 31 - Math.max(0, day - february)
    return shortMonths.includes(one) || day === 31 ? 30 : 31
  }
}
