import type { Period } from '@/components/periods/periods'

/** How reports name their period: a month by itself, all others by their first and last day. */
export function periodFields({ kind, start, end }: Period) {
  return kind === 'month' ? { monthTime: start.slice(0, 7) } : { startTime: start, endTime: end }
}
