import dayjs from 'dayjs'
import type { Ground } from './ground'
import type { Fields } from './operation'

/** First and last day, "2026-09-01", both within. */
export interface Span {
  start?: string
  end?: string
}

const dayText = (day: dayjs.Dayjs) => day.format('YYYY-MM-DD')

/** Monday to Sunday, this week or so many weeks away. */
export function weekOf(ground: Ground, away = 0): Required<Span> {
  const today = dayjs(ground.now())
  const monday = today.subtract((today.day() + 6) % 7, 'day').add(away, 'week')
  return { start: dayText(monday), end: dayText(monday.add(6, 'day')) }
}

/** A month, two days, or a chip of the page: 1 today, 2 this week, 3 this month, 4 this semester. Nothing for all time. */
export function spanOf(fields: Fields, ground: Ground, chosen = fields.text('isType')): Span {
  const [semester] = ground.semesters()
  const chips: Record<string, () => Span> = {
    1: () => ({ start: ground.today(), end: ground.today() }),
    2: () => weekOf(ground),
    3: () => monthSpan(ground.today()),
    4: () => ({ start: semester?.startTime, end: semester?.endTime }),
  }
  const chip = chips[chosen]
  if (chip) return chip()
  if (fields.text('monthTime')) return monthSpan(fields.text('monthTime'))
  return { start: fields.text('startTime') || undefined, end: fields.text('endTime') || undefined }
}

function monthSpan(day: string): Span {
  const month = dayjs(day.slice(0, 7))
  return { start: dayText(month.startOf('month')), end: dayText(month.endOf('month')) }
}

export function isWithin({ start = '', end = '9999' }: Span, time: string): boolean {
  return time.slice(0, 10) >= start && time.slice(0, 10) <= end
}
