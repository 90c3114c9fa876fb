import dayjs from 'dayjs'
import type { PointsEntry } from '../records/points'

/** Points for a day on which one looks in. */
export const everyDays = 1
export const dailySignIn = '每日签到'
/** On top, for each seven days in a row. */
export const streakBonus = { points: 5, reason: '连续签到7天奖励' }

/** How many days in a row somebody has signed in, today included once it is signed. */
export function signInsOf(entries: readonly PointsEntry[], today: string) {
  const days = new Set(
    entries.flatMap(({ reason, time }) => (reason === dailySignIn ? [time.slice(0, 10)] : [])),
  )
  const signed = days.has(today)
  const before = (count: number) => dayjs(today).subtract(count, 'day').format('YYYY-MM-DD')
  let streak = signed ? 1 : 0
  while (days.has(before(signed ? streak : streak + 1))) streak++
  return { signed, streak }
}
