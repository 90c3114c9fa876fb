import { dice, type GateRecords } from './gate'
import type { LeaveCommit, LeaveRecords } from './leave'
import type { Student } from './types'

/** 1 the morning, 2 the afternoon. */
export type HalfDay = 1 | 2

/** `due`: lessons have not begun, and the child may still come. `free`: nobody has to come. */
export type RollState = 'present' | 'late' | 'absent' | 'leave' | 'due' | 'free'

export interface RollEntry {
  state: RollState
  /** "07:42"; none when nobody saw the child come. */
  arrival?: string
  temperature?: string
  departure?: string
  /** The agreed leave that the child is on. */
  leave?: LeaveCommit
}

export const lessons = { 1: { begin: '07:52', end: '11:50' }, 2: { begin: '14:00', end: '16:20' } } as const

interface Mark {
  state: 'present' | 'late' | 'absent'
  /** The leave that was known when it was made: a later one counts again. */
  despite?: LeaveCommit
}

/**
 * Who was at school, on each half of each day: as the gate and the classroom's device saw it, as an agreed
 * leave says it, and as a teacher set it by hand.
 */
export class RollRecords {
  readonly #marks = new Map<string, Mark>()

  constructor(
    private readonly clock: { today(): string; time(): string },
    private readonly gate: GateRecords,
    private readonly leave: LeaveRecords,
  ) {}

  of(student: Student, day: string, half: HalfDay): RollEntry {
    const mark = this.#marks.get(keyOf(student, day, half))
    if (!mark && !this.gate.isSchoolDay(day)) return { state: 'free' }

    const leave = this.#leaveOf(student, day, half)
    const marked = mark?.despite === leave ? mark?.state : undefined
    if (marked === 'absent') return { state: marked }
    if (leave && !marked) return { state: 'leave', leave }

    const { begin } = lessons[half]
    const seen = half === 1 ? this.#morning(student, day) : this.#afternoon(student, day)
    if (marked) return { ...seen, state: marked }
    if (seen.arrival) return { ...seen, state: seen.arrival > begin ? 'late' : 'present' }
    return { state: `${day} ${begin}` < this.clock.time() ? 'absent' : 'due' }
  }

  /** What a teacher says holds until it is said anew, or until a leave is agreed on. */
  mark(student: Student, day: string, half: HalfDay, state: Mark['state']): void {
    const despite = this.#leaveOf(student, day, half)
    this.#marks.set(keyOf(student, day, half), { state, despite })
  }

  #leaveOf({ studentId }: Student, day: string, half: HalfDay): LeaveCommit | undefined {
    const { begin, end } = lessons[half]
    return this.leave.ofStudent(studentId, `${day} ${begin}`, `${day} ${end}`)
  }

  #morning(student: Student, day: string): Omit<RollEntry, 'state'> {
    const [first, next] = this.gate.passages(student, day)
    const home = next && next.time < `${day} 13:00` ? next : undefined
    return {
      arrival: first?.time.slice(11, 16),
      temperature: first && degrees(first.temperature),
      departure: home?.time.slice(11, 16),
    }
  }

  /** Whoever stays for lunch signs in at the classroom's device. */
  #afternoon(student: Student, day: string): Omit<RollEntry, 'state'> {
    const passages = this.gate.passages(student, day)
    if (!passages.length) return {}
    const back = passages.find(({ way, time }) => way === 'in' && time > `${day} 13:00`)
    const some = dice(`${student.personCode} ${day} after lunch`)
    const signed = some(30) ? `${day} 13:${36 + some(24)}` : `${day} 14:0${1 + some(8)}`
    const arrival = back?.time ?? signed
    if (arrival > this.clock.time()) return {}
    const home = passages.find(({ way, time }) => way === 'out' && time > `${day} 13:00`)
    return {
      arrival: arrival.slice(11, 16),
      temperature: back ? degrees(back.temperature) : (36.2 + some(6) / 10).toFixed(1),
      departure: home?.time.slice(11, 16),
    }
  }
}

const keyOf = ({ studentId }: Student, day: string, half: HalfDay) => `${studentId} ${day} ${half}`
const degrees = (temperature: string) => temperature.replace('℃', '')
