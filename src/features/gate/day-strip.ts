import { addDays, dayOf, daysOf } from '@/common/utils/dates'

const oneDay = 86_400_000
const step = 30
const longest = 730

/**
 * The days to pick from, oldest first: a month back from today, and as many months more as it takes
 * to hold the wanted day. A day to come or from long ago counts as today.
 */
export function dayStrip(today: string, wanted = today): { days: string[]; picked: number } {
  const past = Math.round((Date.parse(today) - Date.parse(wanted)) / oneDay)
  const age = past >= 0 && past <= longest && dayOf(wanted) === wanted ? past : 0
  const back = step * Math.max(1, Math.ceil(age / step))
  return { days: daysOf({ start: addDays(today, -back), end: today }), picked: back - age }
}
