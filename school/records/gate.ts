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
  /** Statistics read all of them, again and again. */
  readonly #days = new Map<string, Passage[]>()

  constructor(private readonly clock: { today(): string; time(): string }) {}

  /** One that has come, and of which there still are records. */
  isSchoolDay(day: string): boolean {
    const age = (Date.parse(this.clock.today()) - Date.parse(day)) / 86_400_000
    return age >= 0 && age <= keptDays && weekdayOf(day) % 6 > 0
  }

  /** The days of a range, both ends within, that have come and are still remembered. */
  knownDays(start: string, end: string): string[] {
    const today = dayjs(this.clock.today())
    return Array.from({ length: keptDays + 1 }, (_, age) =>
      today.subtract(keptDays - age, 'day').format('YYYY-MM-DD'),
    ).filter(day => start <= day && day <= end)
  }

  /** A child's passages of a day, earliest first. */
  passages(student: Student, day: string): Passage[] {
    const now = this.clock.time()
    return this.#ofDay(student, day).filter(({ time }) => time <= now)
  }

  /** Somebody comes at another time than every day. */
  note(student: Student, passage: Passage): void {
    const day = passage.time.slice(0, 10)
    const passages = [...this.#ofDay(student, day), passage].sort((a, b) => a.time.localeCompare(b.time))
    this.#days.set(`${student.personCode} ${day}`, passages)
  }

  #ofDay(student: Student, day: string): Passage[] {
    const key = `${student.personCode} ${day}`
    const known = this.#days.get(key)
    if (known || !this.isSchoolDay(day)) return known ?? []
    const passages = passagesOf(student, day)
    this.#days.set(key, passages)
    return passages
  }
}

export const cameraAt = (way: Passage['way']) => (way === 'in' ? '南门入口摄像头' : '南门出口摄像头')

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
