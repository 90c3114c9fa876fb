import { dice, type GateRecords, type Passage } from './gate'
import { decisionOn, type LeaveCommit, type LeaveRecords } from './leave'
import type { Student } from './types'

/** 1 the morning, 2 the afternoon. */
export type HalfDay = 1 | 2

/**
 * Whether a child was there. `leave`: it was not, and that had been agreed. `due`: lessons have not begun, and
 * it may still come. `free`: nobody has to come.
 */
export type RollState = 'present' | 'late' | 'absent' | 'leave' | 'due' | 'free'

export interface RollEntry {
  state: RollState
  /** "07:42"; none when nobody saw the child come. */
  arrival?: string
  temperature?: string
  departure?: string
  /** An agreed leave of this half day, also of a child that was there for a part of it. */
  leave?: LeaveCommit
}

export const lessons = {
  1: { begin: '07:52', firstBreak: '08:40', end: '11:50' },
  2: { begin: '14:00', firstBreak: '14:40', end: '16:20' },
} as const

interface Mark {
  state: 'present' | 'late' | 'absent' | 'leave' | 'due'
  /** What was known when it was made. */
  arrival?: string
  leave?: LeaveCommit
}

/**
 * Who was at school, on each half of each day: as the gate and the classroom's device saw it, as an agreed
 * leave says it, and as a teacher set it by hand. A teacher's word holds against all that was known when it was
 * given; what is heard later counts again.
 */
export class RollRecords {
  readonly #marks = new Map<string, Mark>()

  constructor(
    private readonly clock: { time(): string },
    private readonly gate: GateRecords,
    private readonly leave: LeaveRecords,
  ) {}

  of(student: Student, day: string, half: HalfDay): RollEntry {
    const mark = this.#markOf(student, day, half)
    if (!mark && !this.gate.isSchoolDay(day)) return { state: 'free' }

    const { begin, firstBreak, end } = lessons[half]
    const seen = this.#seen(student, day, half)
    const leave = this.#leaveOf(student, day, half)
    /** Whoever leaves between two lessons was there before. */
    const later = leave && leave.startTime >= `${day} ${firstBreak}` ? leave : undefined

    const back = mark?.state === 'leave' && mark.leave?.returned
    const isOver = back && back < `${day} ${end}`
    const told = mark?.arrival === seen.arrival && !isOver ? mark : undefined
    if (told?.state === 'leave') return { state: 'leave', leave: told.leave }
    if (told && told.state !== 'absent' && (told.leave === leave || later))
      return { ...seen, state: told.state, leave: later }
    const isMissing = told?.state === 'absent'
    if (isMissing && told.leave === leave) return { state: 'absent' }
    // Whoever is missing in class gets leave for being away, whatever the gate has seen.
    if (seen.arrival && !isMissing) {
      const isLate = seen.arrival > begin && (!leave || leave === later)
      return { ...seen, state: isLate ? 'late' : 'present', leave }
    }
    // Until it begins, whoever doesn't come is missing like anybody else.
    if (leave && (leave !== later || leave.startTime <= this.clock.time())) return { state: 'leave', leave }
    return { state: this.hasBegun(day, half) ? 'absent' : 'due', leave }
  }

  /** What becomes of a child after its lessons, at "17:30" for example. */
  after(student: Student, day: string, time: string): 'present' | 'absent' | 'leave' {
    const { state, leave } = this.of(student, day, 2)
    if (state === 'absent' || state === 'leave') return state
    const away = this.leave.ofStudent(student.studentId, `${day} ${time}`)
    const overruled = away !== leave && away === this.#markOf(student, day, 2)?.leave
    return away && !overruled ? 'leave' : 'present'
  }

  /** The family has asked for leave, and nobody has decided yet: it doesn't wait for that. */
  isAskedAway({ studentId }: Student, day: string, half: HalfDay): boolean {
    const when = `${day} ${lessons[half].firstBreak}`
    const asked = this.leave.askedFor(studentId, when, when)
    return asked !== undefined && decisionOn(asked) === 0
  }

  hasBegun(day: string, half: HalfDay): boolean {
    return `${day} ${lessons[half].begin}` < this.clock.time()
  }

  mark(student: Student, day: string, half: HalfDay, state: 'present' | 'late' | 'absent'): void {
    this.#mark(student, day, half, { state, leave: this.#leaveOf(student, day, half) })
  }

  /** The child is away with this leave, whatever hours somebody has written down for it. */
  excuse(student: Student, day: string, half: HalfDay, leave: LeaveCommit): void {
    this.#mark(student, day, half, { state: 'leave', leave })
  }

  #mark(student: Student, day: string, half: HalfDay, told: Omit<Mark, 'arrival'>): void {
    const mark: Mark = { ...told }
    // Kept first: what the classroom's device has seen depends on it.
    this.#marks.set(keyOf(student, day, half), mark)
    mark.arrival = this.#seen(student, day, half).arrival
  }

  #markOf(student: Student, day: string, half: HalfDay): Mark | undefined {
    const own = this.#marks.get(keyOf(student, day, half))
    if (own || half === 1) return own
    const morning = this.#marks.get(keyOf(student, day, 1))
    if (!morning || morning.state === 'absent') return undefined
    // A teacher who finds a child away does not know for how long.
    if (morning.state === 'leave') return { state: 'leave', leave: morning.leave }
    // Whoever was there all morning in spite of a leave does not go home for it after lunch.
    const stays = !morning.leave || morning.leave.startTime < `${day} ${lessons[1].firstBreak}`
    const isBack = stays && !this.isAskedAway(student, day, half)
    return isBack ? { state: this.hasBegun(day, half) ? 'present' : 'due', leave: morning.leave } : undefined
  }

  #leaveOf({ studentId }: Student, day: string, half: HalfDay): LeaveCommit | undefined {
    const { begin, end } = lessons[half]
    return this.leave.ofStudent(studentId, `${day} ${begin}`, `${day} ${end}`)
  }

  #seen(student: Student, day: string, half: HalfDay): Omit<RollEntry, 'state' | 'leave'> {
    const passages = this.gate.passages(student, day)
    const noon = `${day} 13:00`
    const ofHalf = passages.filter(({ time }) => time > noon === (half === 2))
    const came = ofHalf.find(({ way }) => way === 'in')
    const left = ofHalf.findLast(({ way }) => way === 'out')
    const stayed = half === 2 && !came && passages.length > 0
    return {
      ...(stayed ? this.#afterLunch(student, day) : came && arrivalOf(came)),
      departure: left?.time.slice(11, 16),
    }
  }

  /** Whoever stays for lunch signs in at the classroom's device, but nobody who is known to be away. */
  #afterLunch(student: Student, day: string): Omit<RollEntry, 'state'> {
    if (isAway(this.#marks.get(keyOf(student, day, 2)) ?? this.of(student, day, 1))) return {}
    const some = dice(`${student.personCode} ${day} after lunch`)
    const habit = some(30) ? `13:${36 + some(24)}` : `14:0${1 + some(8)}`
    const time = this.gate.comes(student, `${day} ${habit}`)
    if (!time || time > this.clock.time()) return {}
    return { arrival: time.slice(11, 16), temperature: (36.2 + some(6) / 10).toFixed(1) }
  }
}

/** Until somebody has reported the child back. */
export const isAway = ({ state, leave }: Pick<RollEntry, 'state' | 'leave'>) =>
  state === 'absent' || (state === 'leave' && !leave?.returned)

const keyOf = ({ studentId }: Student, day: string, half: HalfDay) => `${studentId} ${day} ${half}`

const arrivalOf = ({ time, temperature }: Passage) => ({
  arrival: time.slice(11, 16),
  temperature: temperature.replace('℃', ''),
})
