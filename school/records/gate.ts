import dayjs from 'dayjs'
import { endOf, type LeaveCommit, type LeaveRecords } from './leave'
import type { Student } from './types'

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
  /** The ways of each child on each day. Statistics read all of them, again and again. */
  readonly #habits = new Map<string, Passage[]>()
  readonly #noted = new Map<string, Passage[]>()

  constructor(
    private readonly clock: { today(): string; time(): string },
    private readonly leave: LeaveRecords,
  ) {}

  /** One that has come. */
  isSchoolDay(day: string): boolean {
    return day <= this.clock.today() && weekdayOf(day) % 6 > 0
  }

  /** The days of a range, both ends within, that have come. */
  knownDays(start: string, end: string): string[] {
    return daysOf({ start, end }, this.clock.today()).reverse()
  }

  /** A child's passages of a day, earliest first. */
  passages(student: Student, day: string): Passage[] {
    const now = this.clock.time()
    const passages: Passage[] = []
    for (const habit of this.#habitsOf(student, day)) {
      const { way } = habit
      const before = passages.at(-1) ?? { way: 'out', time: '' }
      const goes = this.#leaveAt(student, habit.time) ? undefined : habit.time
      const time = way === 'in' ? this.comes(student, habit.time) : goes
      // Whoever comes later than on other days has not gone out before.
      if (time && time <= now && time > before.time && way !== before.way) passages.push({ ...habit, time })
    }
    const noted = this.#noted.get(keyOf(student, day))
    return noted ? [...passages, ...noted].sort((a, b) => a.time.localeCompare(b.time)) : passages
  }

  /** Somebody comes at another time than every day. */
  note(student: Student, passage: Passage): void {
    const key = keyOf(student, passage.time.slice(0, 10))
    this.#noted.set(key, [...(this.#noted.get(key) ?? []), passage])
  }

  /**
   * When somebody comes who comes at this time on other days: after the leave that is known of, if there are
   * lessons left.
   */
  comes(student: Student, time: string): string | undefined {
    const [day, hour] = [time.slice(0, 10), time.slice(11)]
    const firstLesson = `${day} ${hour < '12' ? '08:39' : '14:39'}`
    const leave = this.#leaveAt(student, time, firstLesson > time ? firstLesson : time)
    if (!leave) return time
    const back = dayjs(endOf(leave)).add(5, 'minute').format('YYYY-MM-DD HH:mm:ss')
    if (back > `${day} 15:30`) return undefined
    // Nobody comes back for lunch.
    const isNoon = back > `${day} 11:00` && back < `${day} 13:20`
    return this.comes(student, isNoon ? `${day} 13:20:00` : back)
  }

  #leaveAt({ studentId }: Student, time: string, until = time): LeaveCommit | undefined {
    return this.leave.askedFor(studentId, time.slice(0, 16), until.slice(0, 16))
  }

  #habitsOf(student: Student, day: string): Passage[] {
    const key = keyOf(student, day)
    const known = this.#habits.get(key)
    if (known || !this.isSchoolDay(day)) return known ?? []
    const passages = passagesOf(student, day)
    this.#habits.set(key, passages)
    return passages
  }
}

const keyOf = ({ personCode }: Student, day: string) => `${personCode} ${day}`

/** From the last day to the first. Nobody asks for more than a term, or for days to come. */
export function daysOf({ start, end }: { start: string; end: string }, today: string): string[] {
  const days: string[] = []
  const last = end < today ? end : today
  for (let day = dayjs(last); dayText(day) >= start && days.length < 200; day = day.subtract(1, 'day')) {
    days.push(dayText(day))
  }
  return days
}

const dayText = (day: dayjs.Dayjs) => day.format('YYYY-MM-DD')

export const cameraAt = (way: Passage['way']) => (way === 'in' ? '南门入口摄像头' : '南门出口摄像头')

function passagesOf(student: Student, day: string): Passage[] {
  if (isMissing(student, day)) return []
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
function isMissing({ personCode, number }: Student, day: string): boolean {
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
