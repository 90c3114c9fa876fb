import { readTime } from '@/common/utils/dates'

/** "1天2小时30分"; empty while one of the two is missing. */
export function leaveDuration(start: string, end: string): string {
  const [from, to] = [readTime(start), readTime(end)]
  if (!from || !to) return ''
  const minutes = Math.floor(Math.abs(to.getTime() - from.getTime()) / 60_000)
  return `${Math.floor(minutes / 1440)}天${Math.floor(minutes / 60) % 24}小时${minutes % 60}分`
}
