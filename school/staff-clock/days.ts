import type { Office } from '../office/office'
import type { LeaveRecords } from '../records/leave'
import type { StaffMember } from '../records/types'
import { type ClockBook, type ClockGroup, isWorkDay, type Punch } from './book'
import { halfOf, type Slot, slotAt, windowsOf } from './slots'

export interface SlotRecord {
  slot: Slot
  /** `due`: there is still time for it. */
  state: 'onTime' | 'late' | 'leave' | 'missed' | 'due'
  punch?: Punch
}

/** A day on which one of the staff has to clock in. */
export interface ClockDay {
  member: StaffMember
  group: ClockGroup
  day: string
  slots: SlotRecord[]
}

/** One half of such a day. */
export interface Occasion {
  of: ClockDay
  half: 1 | 2
  /** `due`: whoever has not come yet still may. */
  state: 'present' | 'late' | 'leave' | 'absent' | 'due'
  /** The late one. */
  punch?: Punch
}

/** 0 absent, 1 as it should be, 2 late, 3 on leave, 4 anything else; none as long as the day is not over. */
export type Verdict = 0 | 1 | 2 | 3 | 4

/** What became of the days: punches, those made up for afterwards, and leave. */
export class ClockDays {
  constructor(
    private readonly office: Office,
    private readonly book: ClockBook,
    private readonly leave: LeaveRecords,
  ) {}

  of(member: StaffMember, day: string): ClockDay | undefined {
    const group = this.book.groupOf(member.id, day)
    if (!group || !isWorkDay(group, day)) return undefined
    const punches = this.book.punches(member, day)
    const madeUp = this.leave.madeUpFor(member.id, day)
    const now = this.office.time()
    const slots = windowsOf(group).flatMap(({ slot, time, until }): SlotRecord | [] => {
      const forgotten = madeUp.find(moment => slotAt(group, moment) === slot)
      const punch = punches[slot] ?? (forgotten && afterwards(forgotten))
      if (punch) return { slot, punch, state: punch.late ? 'late' : 'onTime' }
      if (this.book.joinedAfter(member, day, until)) return []
      if (this.book.away(member, `${day} ${time}`) === 'leave') return { slot, state: 'leave' }
      return { slot, state: `${day} ${until}` <= now ? 'missed' : 'due' }
    })
    return { member, group, day, slots }
  }

  /** With a half of the day, 1 or 2, those alone; with a group the days in that group. */
  occasions(members: StaffMember[], days: string[], half?: number, groupId?: number): Occasion[] {
    const today = this.office.today()
    return days
      .filter(day => day <= today)
      .flatMap(day => members.flatMap(member => this.of(member, day) ?? []))
      .filter(({ group }) => groupId === undefined || group.id === groupId)
      .flatMap(halvesOf)
      .filter(occasion => !half || occasion.half === half)
  }
}

const afterwards = (time: string): Punch => ({
  time,
  location: '补卡',
  late: false,
  inside: true,
  fieldWork: false,
})

function halvesOf(of: ClockDay): Occasion[] {
  return ([1, 2] as const).flatMap(half => {
    const slots = of.slots.filter(({ slot }) => halfOf(slot) === half)
    const found = (wanted: SlotRecord['state']) => slots.find(({ state }) => state === wanted)
    const late = found('late')
    if (late) return { of, half, state: 'late', punch: late.punch }
    if (found('onTime')) return { of, half, state: 'present' }
    if (!slots.length) return []
    if (found('due')) return { of, half, state: 'due' }
    return { of, half, state: found('missed') ? 'absent' : 'leave' }
  })
}

export function verdictOf({ slots }: ClockDay): Verdict | undefined {
  const states = new Set(slots.map(({ state }) => state))
  if (states.has('late')) return 2
  if (states.has('due')) return undefined
  if (states.size === 1 && states.has('missed')) return 0
  if (states.size === 1 && states.has('leave')) return 3
  const astray = slots.some(({ punch }) => punch && !punch.inside && !punch.fieldWork)
  return states.has('missed') || astray ? 4 : 1
}
