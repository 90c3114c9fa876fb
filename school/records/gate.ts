import dayjs from 'dayjs'
import type { Student } from './types'

/** Older records are cleared away. */
const keptDays = 60

export interface Passage {
  way: 'in' | 'out'
  /** "2026-09-01 07:42:10" */
  time: string
  temperature: string
  /** Without one there is no picture. */
  faceSeen: boolean
}

/** Who came and went through the school's gate, as its cameras saw it. */
export class GateRecords {
  constructor(private readonly clock: { today(): string; time(): string }) {}

  /** A child's passages of a day, earliest first. */
  passages(student: Student, day: string): Passage[] {
    const weekday = dayjs(day).day()
    const oldest = dayjs(this.clock.today()).subtract(keptDays, 'day').format('YYYY-MM-DD')
    if (weekday === 0 || weekday === 6 || day < oldest) return []
    const some = dice(`${student.personCode} ${day}`)
    const passages: [Passage['way'], minute: number][] = [
      ['in', 7 * 60 + 28 + some(26)],
      ['out', 16 * 60 + 20 + some(30)],
    ]
    // On Wednesdays the children may go home for lunch.
    if (weekday === 3)
      passages.splice(1, 0, ['out', 11 * 60 + 45 + some(10)], ['in', 13 * 60 + 20 + some(15)])
    return passages
      .map(([way, minute]) => {
        const time = dayjs(day).startOf('day').add(minute, 'minute').add(some(60), 'second')
        return {
          way,
          time: time.format('YYYY-MM-DD HH:mm:ss'),
          faceSeen: some(8) > 0,
          temperature: `${(36.2 + some(6) / 10).toFixed(1)}℃`,
        }
      })
      .filter(({ time }) => time <= this.clock.time())
  }
}

/** Throws that fall the same way each time the same day is looked at. */
function dice(seed: string): (sides: number) => number {
  let state = [...seed].reduce((sum, letter) => (Math.imul(sum, 31) + letter.charCodeAt(0)) >>> 0, 7)
  return sides => {
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0
    return Math.floor((state / 2 ** 32) * sides)
  }
}
