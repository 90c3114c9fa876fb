import { readTime } from '@/common/utils/dates'

const two = (part: number) => String(part).padStart(2, '0')

/** How long an order still waits for its payment, until the end of its day; empty when that has passed. */
export function timeToPay(createTime: string, now: Date): string {
  const end = readTime(createTime)
  if (!end) return ''
  end.setHours(23, 59, 59, 0)
  const left = Math.floor((end.getTime() - now.getTime()) / 1000)
  if (left < 0) return ''
  const days = Math.floor(left / 86_400)
  const [hours, minutes, seconds] = [left / 3600, left / 60, left].map(Math.floor) as [number, number, number]
  return `${days ? `${days}天` : ''}${two(hours % 24)}时${two(minutes % 60)}分${two(seconds % 60)}秒`
}
