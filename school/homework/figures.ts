import dayjs from 'dayjs'
import type { Ground } from '../office/ground'
import type { Fields } from '../office/operation'
import type { Entry, EntryStatus } from './ledger'

/** 0 not handed in, 1 handed in, 2 handed in late. */
export function stateOf(status: EntryStatus): 0 | 1 | 2 {
  if (status === 6) return 2
  return status === 0 || status === 5 ? 0 : 1
}

/** What teachers and families read about a child: one count for both. */
export function figuresOf(entries: Entry[]) {
  const times = (state: 0 | 1 | 2) => entries.filter(({ status }) => stateOf(status) === state).length
  return {
    lacking: times(0),
    submitted: times(1),
    late: times(2),
    points: entries.reduce((sum, { level }) => sum + (level?.levelScore ?? 0), 0),
  }
}

/** First and last day, both within. */
export interface Days {
  start: string
  end: string
}

/** 1 today, 2 this week, 3 this month, 4 this semester, else the days that were sent, or all. */
export function daysOf(ground: Ground, isType: number | undefined, fields: Fields): Days {
  const today = dayjs(ground.now())
  const days = (start: dayjs.Dayjs, end: dayjs.Dayjs) => ({
    start: start.format('YYYY-MM-DD'),
    end: end.format('YYYY-MM-DD'),
  })
  const monday = today.subtract((today.day() + 6) % 7, 'day')
  const [semester] = ground.semesters()
  const spans = [
    undefined,
    days(today, today),
    days(monday, monday.add(6, 'day')),
    days(today.startOf('month'), today.endOf('month')),
    semester && { start: semester.startTime, end: semester.endTime },
  ]
  return spans[isType ?? 0] ?? { start: fields.text('startTime'), end: fields.text('endTime') || '9' }
}

/** In the order of their first rows. */
export function grouped<T, K>(rows: T[], key: (row: T) => K): Map<K, T[]> {
  const groups = new Map<K, T[]>()
  for (const row of rows) groups.set(key(row), [...(groups.get(key(row)) ?? []), row])
  return groups
}
