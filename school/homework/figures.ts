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
