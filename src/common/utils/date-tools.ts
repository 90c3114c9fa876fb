/** Dates as the service writes them: year, month and day joined by "-", a blank, hours, minutes and seconds. */

export const two = (part: number) => String(part).padStart(2, '0')

const minute = 60_000
const hour = 60 * minute
const day = 24 * hour

export const dateTools = {
  format(time: Date, separator: string): string {
    return `${dayText(time, separator)} ${[time.getHours(), time.getMinutes(), time.getSeconds()].map(two).join(':')}`
  },
}

/** This moment, "2024-03-04 08:05:00". */
export const present = () => dateTools.format(new Date(), '-')

export const timeTools = {
  /** How long ago a moment was, in words, or its date when that says more. */
  getDateBeforeNow(text: string): string {
    const time = new Date(text.replaceAll('-', '/'))
    const past = Date.now() - time.getTime()
    if (past < 0) return text
    if (past >= 360 * day) return dayText(time)
    if (past >= 7 * day) return dayText(time).slice(5)
    if (past >= day) return `${Math.trunc(past / day)}天前`
    if (past >= hour) return `${Math.trunc(past / hour)}小时前`
    if (past >= minute) return `${Math.trunc(past / minute)}分钟前`
    return '刚刚'
  },

  /** Today, as homework titles begin. */
  getFormatDate(): string {
    const today = new Date()
    return `${today.getMonth() + 1}月${today.getDate()}日`
  },
}

/** "1天02时03分04秒" until then; nothing once it is over. */
export function timeLeft(end: Date, now = new Date()): string | undefined {
  const left = end.getTime() - now.getTime()
  if (left < 0) return undefined
  const count = (unit: number, whole = Infinity) => Math.floor((left % whole) / unit)
  return `${count(day)}天${two(count(hour, day))}时${two(count(minute, hour))}分${two(count(1000, minute))}秒`
}

export function dayText(time: Date, separator = '-'): string {
  return [time.getFullYear(), two(time.getMonth() + 1), two(time.getDate())].join(separator)
}
