import type { Id } from '@/common/types'
import { addDays } from '@/common/utils/dates'
import { present } from '@/common/utils/date-tools'

/** Moments are "2026-09-01 08:00", as texts they compare as they are. */

export const frequencies = ['每天', '自定义'] as const
export const [daily, chosenDays] = [0, 1]
export const windowChips = ['24小时', '48小时', '72小时', '一周内']
/** What each of them stands for, in days. */
export const windowDays = [1, 2, 3, 7]

export const clockOf = (moment: string) => moment.slice(11, 16)
const dayOf = (moment: string) => moment.slice(0, 10)

/** Why a picked moment, "2026-09-01 08:00:00:00", can't be the publish time. */
export function problemOfStart(picked: string, deadline: string, now = present()): string | undefined {
  // The present minute has begun, and counts as now.
  if (now.slice(0, 16) > picked) return '发布时间不能小于当前时间'
  if (picked > deadline) return '发布时间不能大于截止时间'
}

export function problemOfDeadline(picked: string): string | undefined {
  return present() > picked ? '截止时间不能小于当前时间' : undefined
}

/** `false` for a window that has ended: nothing there can be set or said. */
export function problemOfWindowStart(
  clock: string,
  end: string | null,
  now = present(),
): string | false | undefined {
  if (!end || dayOf(end) > dayOf(now)) return undefined
  if (dayOf(end) < dayOf(now)) return false
  return clock > clockOf(end) ? '开始时间不能大于结束时间' : undefined
}

export function problemOfWindowEnd(
  end: string,
  startClock: string | null,
  now = present(),
): string | undefined {
  const isToday = dayOf(end) === dayOf(now)
  const isLater = isToday ? clockOf(end) > (startClock ?? '') : end > now
  return isLater ? undefined : '结束时间不能少于开始时间'
}

/** Whole days from today, at the time at which the task comes out. */
export function endAfter(days: number, publishTime: string | null, now = present()): string {
  return `${addDays(dayOf(now), days)} ${clockOf(publishTime ?? now)}`
}

/** The ticked chips as the days on which a task repeats: "1,3" for Monday and Wednesday, a single one as a number. */
export function loopDayOf(ticked: readonly number[]): Id | null {
  const days = [...ticked].sort((a, b) => a - b).map(chip => chip + 1)
  return days.length > 1 ? days.join(',') : (days[0] ?? null)
}

/** The chips of stored days; nothing for every day. */
export function chipsOf(loopDay: Id | null | undefined): number[] | undefined {
  const days = String(loopDay ?? '')
    .split(',')
    .filter(Boolean)
    .map(Number)
  return days.some(Boolean) ? days.map(day => day - 1) : undefined
}
