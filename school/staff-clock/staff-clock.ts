import dayjs from 'dayjs'
import type { Office } from '../office/office'
import { type Call, type Operations, refuse } from '../office/operation'
import type { LeaveRecords } from '../records/leave'
import type { Identity, StaffMember } from '../records/types'
import { ClockBook, type ClockGroup, judged } from './book'
import { type ClockDay, ClockDays, type Occasion, type SlotRecord, verdictOf } from './days'
import { seedGroups } from './first-groups'
import { slotAt, slots, slotsOf } from './slots'
import { addressAt } from './town'

const wordsOfHalf = { 1: '上午', 2: '下午' }
/** Whoever leaves so many minutes after the end has worked longer. */
const overtime = 60

/** How the staff clock in, and what each of them reads about it. */
export class StaffClock {
  readonly book: ClockBook
  readonly days: ClockDays

  constructor(
    private readonly office: Office,
    leave: LeaveRecords,
  ) {
    this.book = new ClockBook(office, leave)
    this.days = new ClockDays(office, this.book, leave)
    seedGroups(this.book, office)
  }

  readonly operations: Operations = {
    // Here the school also knows the town: elsewhere a service for maps does.
    'map/address': ({ fields }) =>
      addressAt({ longitude: fields.number('longitude') ?? 0, latitude: fields.number('latitude') ?? 0 }),

    'api-teacher/clock/Commit/selClockCommit': ({ identity }) => {
      const member = this.#member(identity)
      const today = this.office.today()
      const group = this.book.groupOf(member.id, today)
      if (!group) return undefined
      const day = this.days.of(member, today)
      const open = this.#openSlot(day)
      return {
        title: group.title,
        ...shiftOf(group),
        ...Object.fromEntries(slots.map(slot => [`${slot}Type`, slot === open ? 1 : 0])),
        todayType: day?.slots.some(({ state }) => state !== 'leave') ? 1 : 0,
        chuchai: this.book.worksElsewhere(member, today) || undefined,
        locationList: group.locationList,
        deviation: group.deviation,
        clockCommit: day && commitOf(day.slots),
      }
    },

    'api-teacher/clock/Commit/addClockCommit': ({ fields, identity }) => {
      const member = this.#member(identity)
      const today = this.office.today()
      const day = this.days.of(member, today)
      const slot = this.#openSlot(day)
      if (!day || !slot) return refuse('现在没有需要打的卡，请下拉刷新')
      const longitude = fields.number('thisLongitude')
      const latitude = fields.number('thisLatitude')
      const location = fields.text('locationList')
      if (longitude === undefined || latitude === undefined || !location)
        return refuse('打卡地址异常，请稍后重试')
      const time = this.office.time().slice(11, 16)
      const punch = { time, location, longitude, latitude }
      const worksElsewhere = this.book.worksElsewhere(member, today)
      this.book.write(member, today, slot, judged(day.group, slot, punch, worksElsewhere))
    },

    'api-teacher/clock/Commit/getTeacherStat': call => {
      const { fields, identity } = call
      const member = this.#member(identity)
      const viewed = this.book.groups(identity.schoolId).filter(({ viewers }) => viewers.includes(member.id))
      const days = daysAsked(call)
      return {
        visibleType: viewed.length ? 1 : 0,
        storeList: viewed.map(({ id, title }) => ({ id, title })),
        data: fields.number('type') === 1 ? this.#records(member, days) : this.#counts(member, days),
      }
    },

    'api-teacher/clock/Commit/getTeacherStatDetails': call => {
      const entries = this.#entries(this.#member(call.identity), daysAsked(call))
      return entries.map((times, index) => ({ id: index + 1, data: times.map(toTime => ({ toTime })) }))
    },

    'api-teacher/clock/Commit/getTeamInformation': call => {
      const { fields, identity } = call
      const group = this.book.group(fields.number('id'))
      if (!group?.viewers.includes(this.#member(identity).id)) return refuse('没有查看该考勤组的权限')
      const days = daysAsked(call)
      // Some have left the group since: their days there still count.
      const counts = this.office.directory.staff.map(member => this.#counts(member, days, group))
      const sum = (of: (count: (typeof counts)[number]) => number) =>
        counts.reduce((total, count) => total + of(count), 0)
      return {
        normalCount: counts.filter(({ normalCount }) => normalCount).length,
        beLateCount: sum(({ beLateCount }) => beLateCount),
        fieldPersonnelCount: sum(({ fieldPersonnelCount }) => fieldPersonnelCount),
        overtimeCount: sum(({ overtimeCount }) => overtimeCount),
      }
    },
  }

  #member(identity: Identity): StaffMember {
    const member = identity.identity === 1 ? this.office.directory.staffMember(identity.id) : undefined
    return member ?? refuse('仅限教职工使用')
  }

  #openSlot(day: ClockDay | undefined) {
    const now = day && slotAt(day.group, this.office.time().slice(11, 16))
    return day?.slots.find(({ slot, state }) => slot === now && state === 'due')?.slot
  }

  #records(member: StaffMember, days: string[]) {
    return days.flatMap(date => {
      const day = this.days.of(member, date)
      return day
        ? { day: date, type: verdictOf(day), store: shiftOf(day.group), commit: commitOf(day.slots) }
        : []
    })
  }

  #counts(member: StaffMember, days: string[], group?: ClockGroup) {
    const [normal, late, field, longer, missing] = this.#entries(member, days, group).map(
      ({ length }) => length,
    )
    return {
      normalCount: normal!,
      beLateCount: late!,
      fieldPersonnelCount: field!,
      overtimeCount: longer!,
      didNotCount: missing!,
    }
  }

  /** When somebody was there, late, at work elsewhere, there for longer, and missing. */
  #entries(member: StaffMember, days: string[], group?: ClockGroup): string[][] {
    const occasions = this.days.occasions([member], days, undefined, group?.id)
    const records = [...new Set(occasions.map(({ of }) => of))]
    const punches = records.flatMap(of => of.slots.map(({ slot, punch }) => ({ of, slot, punch })))
    const there = occasions.filter(({ state }) => state === 'present' || state === 'late')
    return [
      [...new Set(there.map(({ of }) => of.day))],
      occasions.filter(({ state }) => state === 'late').map(timeOf),
      punches.filter(({ punch }) => punch?.fieldWork).map(({ of, punch }) => `${of.day} ${punch!.time}`),
      punches
        .filter(({ of, slot, punch }) => slot === 'afternoonEnd' && punch && isOvertime(of.group, punch.time))
        .map(({ of, punch }) => `${of.day} ${punch!.time}`),
      occasions.filter(({ state }) => state === 'absent').map(timeOf),
    ]
  }
}

/** "2026-09-01 08:05" of a late arrival, otherwise "2026-09-01 上午". */
export function timeOf({ of, half, punch }: Occasion): string {
  return `${of.day} ${punch?.time ?? wordsOfHalf[half]}`
}

export function shiftOf(group: ClockGroup) {
  const times = slotsOf(group).map(slot => [`${slot}Time`, group[`${slot}Time`]])
  return { numberType: group.numberType, ...Object.fromEntries(times) }
}

/** The days of a request, newest first, no more than two years. */
export function daysAsked({ fields }: Pick<Call, 'fields'>): string[] {
  const [start, end] = ['startTime', 'endTime'].map(name => dayjs(fields.text(name)))
  if (!start!.isValid() || !end!.isValid()) refuse('请选择时间')
  const count = Math.min(end!.diff(start, 'day') + 1, 731)
  return Array.from({ length: Math.max(count, 0) }, (_, ago) =>
    end!.subtract(ago, 'day').format('YYYY-MM-DD'),
  )
}

function isOvertime({ afternoonEndTime = '' }: ClockGroup, time: string): boolean {
  return dayjs(`2000-01-01 ${time}`).diff(`2000-01-01 ${afternoonEndTime}`, 'minute') >= overtime
}

/** A day's punches by the names of their slots; nothing when there are none. */
function commitOf(records: SlotRecord[]) {
  const fields = records.flatMap(({ slot, punch }) =>
    punch
      ? [
          [`${slot}Type`, punch.late ? 2 : 1],
          [`${slot}Time`, punch.time],
          [`${slot}Location`, punch.location],
          [`${slot}Longitude`, punch.longitude],
          [`${slot}Latitude`, punch.latitude],
        ]
      : [],
  )
  return fields.length ? Object.fromEntries(fields) : undefined
}
