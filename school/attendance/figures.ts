import dayjs from 'dayjs'
import type { HalfDay, RollEntry, RollRecords, RollState } from '../records/roll'
import type { Place, Student } from '../records/types'

/** 1 the morning, 2 the afternoon, 3 the whole day, 4 self-study, which closes the afternoon. */
const halfDaysOf: Record<number, HalfDay[]> = { 1: [1], 2: [2], 3: [1, 2], 4: [2] }

export interface Period {
  start: string
  end: string
}

/** One child on one day, where it belonged then. */
export interface Attendee {
  student: Student
  place: Place
  day: string
}

export interface Occasion extends RollEntry, Attendee {
  half: HalfDay
}

/** "2024-03-4" is a day too. */
export function dayOf(text: string): string {
  return dayjs(text).format('YYYY-MM-DD')
}

export function monthOf(text: string): Period {
  const day = dayjs(text)
  return { start: day.format('YYYY-MM-01'), end: day.endOf('month').format('YYYY-MM-DD') }
}

/** Each half day on which one of them has had to be at school: nobody is late for what has not begun. */
export function occasionsOf(roll: RollRecords, attendees: Attendee[], slot: number | undefined): Occasion[] {
  const halves = halfDaysOf[slot ?? 3] ?? halfDaysOf[3]!
  return attendees
    .flatMap(({ student, place, day }) =>
      halves.map(half => ({ student, place, day, half, ...roll.of(student, day, half) })),
    )
    .filter(({ state }) => state !== 'free' && state !== 'due')
    .filter(({ state, day, half }) => state !== 'leave' || roll.hasBegun(day, half))
}

/** The counters of the statistics. */
export function countOf(
  occasions: Occasion[],
  people = new Set(occasions.map(({ student }) => student)).size,
) {
  const count = (...states: RollState[]) => occasions.filter(({ state }) => states.includes(state)).length
  const arrivePeopleNum = count('present', 'late')
  return {
    totalPeopleNum: people,
    shouldPeopleNum: occasions.length,
    arrivePeopleNum,
    // Some of them were there for a part of it.
    leavePeopleNum: occasions.filter(({ leave }) => leave).length,
    latePeopleNum: count('late'),
    lackPeopleNum: count('absent'),
    attendanceRate: occasions.length ? Number(((100 * arrivePeopleNum) / occasions.length).toFixed(1)) : 0,
  }
}
