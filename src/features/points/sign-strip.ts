import { addDays } from '@/common/utils/dates'

export interface SignCell {
  /** "2024-03-04" */
  day: string
  lit: boolean
  today: boolean
}

const length = 7

/** The seven days on the way to the bonus, of which today is one. The streak counts today once it is signed. */
export function signStrip(streak: number, signed: boolean, today: string): SignCell[] {
  const lit = signed ? ((Math.max(streak, 1) - 1) % length) + 1 : streak % length
  const place = signed ? lit : lit + 1
  return Array.from({ length }, (_, index) => ({
    day: addDays(today, index + 1 - place),
    lit: index < lit,
    today: index + 1 === place,
  }))
}
