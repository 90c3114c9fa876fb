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
  /** Statistics read all of them, again and again. */
  readonly #days = new Map<string, Passage[]>()

  constructor(private readonly clock: { today(): string; time(): string }) {}

  /** One that has come, and of which there still are records. */
  isSchoolDay(day: string): boolean {
    const age = (Date.parse(this.clock.today()) - Date.parse(day)) / 86_400_000
    return age >= 0 && age <= keptDays && weekdayOf(day) % 6 > 0
  }

  /** A child's passages of a day, earliest first. */
  passages(student: Student, day: string): Passage[] {
    if (!this.isSchoolDay(day)) return []
    const key = `${student.personCode} ${day}`
    const known = this.#days.get(key) ?? passagesOf(student, day)
    this.#days.set(key, known)
    const now = this.clock.time()
    return known.filter(({ time }) => time <= now)
  }
}

function passagesOf(student: Student, day: string): Passage[] {
  if (staysAway(student, day)) return []
  const some = dice(`${student.personCode} ${day}`)
  const passages: [Passage['way'], minute: number][] = [
    ['in', 7 * 60 + (some(25) ? 26 + some(26) : 53 + some(30))],
    ['out', 16 * 60 + 20 + some(30)],
  ]
  // On Wednesdays the children may go home for lunch.
  if (weekdayOf(day) === 3)
    passages.splice(1, 0, ['out', 11 * 60 + 45 + some(10)], ['in', 13 * 60 + 20 + some(15)])
  return passages.map(([way, minute]) => ({
    way,
    time: `${day} ${[Math.trunc(minute / 60), minute % 60, some(60)].map(twoDigits).join(':')}`,
    faceSeen: some(8) > 0,
    temperature: `${(36.2 + some(6) / 10).toFixed(1)}℃`,
  }))
}

/** Now and then a child doesn't come, and nobody knows why. */
function staysAway({ personCode, number }: Student, day: string): boolean {
  return number > 2 && dice(`${personCode} ${day} away`)(50) === 0
}

const weekdayOf = (day: string) => new Date(day).getUTCDay()
const twoDigits = (number: number) => String(number).padStart(2, '0')

/** Throws that fall the same way each time the same day is looked at. */
export function dice(seed: string): (sides: number) => number {
  // Seeds that differ by a letter fall far apart.
  let state = [...seed].reduce((sum, letter) => Math.imul(sum ^ letter.charCodeAt(0), 0x9e3779b1) >>> 0, 7)
  state = Math.imul(state ^ (state >>> 15), 0x85ebca6b) >>> 0
  return sides => {
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0
    return Math.floor((state / 2 ** 32) * sides)
  }
}
