import { two } from '@/common/utils/date-tools'
import { now } from '@/common/utils/dates'

/** "上午好" */
export function greeting(hour = now().getHours()): string {
  if (hour < 12) return '上午好'
  return hour < 18 ? '下午好' : '晚上好'
}

/** "2024年03月05日" */
export function dateLine(): string {
  const day = now()
  return `${day.getFullYear()}年${two(day.getMonth() + 1)}月${two(day.getDate())}日`
}
