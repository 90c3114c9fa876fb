import dayjs from 'dayjs'
import type { Office } from '../office/office'
import { dice } from '../records/gate'
import type { LeaveRecords } from '../records/leave'
import type { StaffMember } from '../records/types'
import { isInside, type Point } from './range'
import { isClockOn, later, type Shift, type Slot, slotsOf } from './slots'

export interface ClockPlace extends Point {
  location: string
}

export interface ClockGroup extends Shift {
  id: number
  schoolId: number
  title: string
  /** "1,2,3,4,5" from Monday on. */
  weeks: string
  /** 1: nobody clocks in on public holidays. */
  weeksFilterate: 0 | 1
  storeType: number
  /** Metres around each place. */
  deviation: number
  teacherIds: number[]
  /** Who may see the group's figures. */
  viewers: number[]
  locationList: ClockPlace[]
}

export interface Punch extends Partial<Point> {
  /** "08:05" */
  time: string
  location: string
  late: boolean
  inside: boolean
  /** Outside, on a day of work elsewhere. */
  fieldWork: boolean
}

export type DayPunches = Partial<Record<Slot, Punch>>

/** A group as it was from one day to another: the past keeps its hours. */
interface Edition {
  group: ClockGroup
  from: string
  until?: string
}

/** Leave of this name takes somebody to work at another place. */
const elsewhere = '公出'
const holidays = ['01-01', '05-01', '05-02', '05-03', '10-01', '10-02', '10-03']
/** So far back go the punches that the school opens with. */
const historyDays = 60

/** Who has to clock in when and where, and who did. */
export class ClockBook {
  readonly #editions: Edition[] = []
  readonly #days = new Map<string, DayPunches>()
  /** Whoever has clocked in on a day ends it with the group and the hours that it began with. */
  readonly #begun = new Map<string, ClockGroup>()
  /** When somebody without a group came into one. */
  readonly #joined = new Map<number, string>()
  readonly #firstDay: string
  /** Those who look around or test clock in by themselves. */
  readonly #visitors: Set<StaffMember>

  constructor(
    private readonly office: Office,
    private readonly leave: LeaveRecords,
  ) {
    this.#firstDay = office.today()
    const accounts = new Set(Object.values(office.people))
    this.#visitors = new Set(office.directory.staff.filter(({ account }) => accounts.has(account)))
  }

  /** The newest first. */
  groups(schoolId: number): ClockGroup[] {
    return this.#editions
      .filter(({ group, until }) => !until && group.schoolId === schoolId)
      .map(({ group }) => group)
      .reverse()
  }

  group(id: number | undefined): ClockGroup | undefined {
    return this.#edition(id)?.group
  }

  groupOf(staffId: number, day: string): ClockGroup | undefined {
    const edition = this.#editions.find(
      ({ group, from, until }) =>
        from <= day && (!until || day <= until) && group.teacherIds.includes(staffId),
    )
    return this.#begun.get(`${staffId} ${day}`) ?? edition?.group
  }

  /** Counts from today on; with `from` also for the days before. */
  add(group: Omit<ClockGroup, 'id'>, from = this.office.today()): ClockGroup {
    if (from === this.office.today()) this.#welcome(group)
    const added = { ...group, id: this.office.nextId() }
    this.#editions.push({ group: added, from })
    return added
  }

  change(id: number, group: ClockGroup): void {
    const former = this.#edition(id)
    if (!former) return
    this.#welcome(group)
    this.remove(id)
    this.#editions.splice(this.#editions.indexOf(former) + 1, 0, { group, from: this.office.today() })
  }

  remove(id: number): void {
    const edition = this.#edition(id)
    if (!edition) return
    const today = this.office.today()
    for (const member of this.office.directory.staff) {
      const group = this.groupOf(member.id, today)
      if (group?.id === id && Object.keys(this.punches(member, today)).length)
        this.#begun.set(`${member.id} ${today}`, group)
    }
    edition.until = dayjs(today).subtract(1, 'day').format('YYYY-MM-DD')
  }

  #welcome({ teacherIds }: Pick<ClockGroup, 'teacherIds'>): void {
    const today = this.office.today()
    for (const id of teacherIds) if (!this.groupOf(id, today)) this.#joined.set(id, this.office.time())
  }

  /** Nobody has missed what was over when they came into a group. */
  joinedAfter({ id }: StaffMember, day: string, time: string): boolean {
    const joined = this.#joined.get(id)
    return joined !== undefined && joined.startsWith(day) && `${day} ${time}` <= joined
  }

  #edition(id: number | undefined): Edition | undefined {
    return this.#editions.find(({ group, until }) => !until && group.id === id)
  }

  punches(member: StaffMember, day: string): DayPunches {
    const key = `${member.id} ${day}`
    const known = this.#days.get(key) ?? this.#invented(member, day)
    this.#days.set(key, known)
    if (day !== this.office.today()) return known
    const now = this.office.time().slice(11, 16)
    return Object.fromEntries(Object.entries(known).filter(([, { time }]) => time <= now))
  }

  write(member: StaffMember, day: string, slot: Slot, punch: Punch): void {
    this.#days.set(`${member.id} ${day}`, { ...this.punches(member, day), [slot]: punch })
  }

  /** At a moment: not at work, or at work somewhere else. */
  away({ id }: StaffMember, when: string): 'leave' | 'elsewhere' | undefined {
    const form = this.leave.ofStaff(id, when)?.fixedFormwork
    if (!form) return undefined
    return form === elsewhere ? 'elsewhere' : 'leave'
  }

  /** At some time of a day, whatever else the rest of it holds. */
  worksElsewhere({ id }: StaffMember, day: string): boolean {
    return Boolean(this.leave.ofStaff(id, day, elsewhere))
  }

  /** What a day has been like, for those whose punches nobody makes. */
  #invented(member: StaffMember, day: string): DayPunches {
    const group = this.groupOf(member.id, day)
    const came = day < this.#firstDay || (day <= this.office.today() && !this.#visitors.has(member))
    if (!group || !came || !isWorkDay(group, day)) return {}
    const some = dice(`${member.personCode} ${day} clock`)
    if (some(45) === 0) return {}
    const punches: DayPunches = {}
    for (const slot of slotsOf(group)) {
      const due = group[`${slot}Time`] ?? ''
      const away = this.away(member, `${day} ${due}`)
      if (away === 'leave' || some(50) === 0) continue
      const late = isClockOn(slot) && some(18) === 0
      const early = isClockOn(slot) ? -2 - some(22) : some(24) ? 1 + some(35) : 65 + some(30)
      const place = away ? { location: '市教师发展中心' } : group.locationList[0]!
      const time = later(due, late ? 1 + some(18) : early)
      punches[slot] = { ...place, time, late, inside: !away, fieldWork: Boolean(away) }
    }
    return punches
  }
}

export function firstDayOfHistory(today: string): string {
  return dayjs(today).subtract(historyDays, 'day').format('YYYY-MM-DD')
}

export function isWorkDay({ weeks, weeksFilterate }: ClockGroup, day: string): boolean {
  const weekday = new Date(day).getUTCDay() || 7
  return weeks.split(',').includes(String(weekday)) && !(weeksFilterate && holidays.includes(day.slice(5)))
}

/** A punch as the group's rules see it. */
export function judged(
  { locationList, deviation, ...shift }: ClockGroup,
  slot: Slot,
  at: Point & { time: string; location: string },
  worksElsewhere: boolean,
): Punch {
  const inside = isInside(at, locationList, deviation)
  return {
    ...at,
    late: isClockOn(slot) && at.time >= (shift[`${slot}Time`] ?? ''),
    inside,
    fieldWork: !inside && worksElsewhere,
  }
}
