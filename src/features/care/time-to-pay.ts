import { timeLeft } from '@/common/utils/date-tools'
import { readTime } from '@/common/utils/dates'

/** How long an order still waits for its payment, until the end of its day; empty when that has passed. */
export function timeToPay(createTime: string, now: Date): string {
  const end = readTime(createTime)
  end?.setHours(23, 59, 59, 0)
  return (end && timeLeft(end, now)?.replace(/^0天/, '')) ?? ''
}
