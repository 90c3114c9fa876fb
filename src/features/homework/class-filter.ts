import type { Id } from '@/common/types'

/** A class, or without its id a whole grade. */
export interface ClassFilter {
  classId?: Id
  gradeNum?: Id
  gradeName?: string
  className?: string
}

/** One's own class, else the widest of one's own grade, which comes last, else the first. */
export function chosenFilter(filters: ClassFilter[], own: ClassFilter): number {
  const fits = (key: 'classId' | 'gradeNum') => (one: ClassFilter) =>
    Boolean(one[key]) && String(one[key]) === String(own[key])
  const ownClass = filters.findIndex(fits('classId'))
  return ownClass >= 0 ? ownClass : Math.max(0, filters.findLastIndex(fits('gradeNum')))
}
