/*
 * Counts attendance for a school, a grade, a class or a child over a span of days. A request
 * becomes attendees, one for each child and day, in #asked, where placeAsked refuses whoever may
 * not see them. The roll turns these into occasions, one for each half day that counts, and
 * #counted groups both by the same label to make the rows. The card takes a shorter way, from the
 * reader's widest unit straight to the attendees.
 */
import type { Office } from '../office/office'
import { refuse, type Call, type Operations } from '../office/operation'
import { grouped } from '../office/grouped'
import { daysOf } from '../records/gate'
import type { RollRecords } from '../records/roll'
import type { Place } from '../records/types'
import { type Attendee, countOf, dayOf, monthOf, type Occasion, occasionsOf, type Period } from './figures'
import { placeAsked, unitsOf } from './units'

/**
 * Leave is told by the leave itself and not by the state, so a child who was there for part of it
 * is found too.
 */
const states: Record<number, [text: string, isMeant: (occasion: Occasion) => boolean]> = {
  0: ['缺勤', ({ state }) => state === 'absent'],
  2: ['迟到', ({ state }) => state === 'late'],
  4: ['请假', ({ leave }) => leave !== undefined],
}

/** How many were there, late, absent and on leave: from the school down to one child, for any time. */
export class AttendanceStatistics {
  /** Which parts of the day a school tells apart: 1 none, 2 its halves, 3 self-study too. */
  readonly restTypes = new Map<number, 1 | 2 | 3>()

  constructor(
    private readonly office: Office,
    private readonly roll: RollRecords,
  ) {
    for (const { schoolId, organizeName } of office.directory.schools) {
      // 3 is not given out here; it has to be set on the map from elsewhere.
      this.restTypes.set(schoolId, organizeName.endsWith('幼儿园') ? 1 : 2)
    }
    office.cards.fill('AttendanceStatistics', identity => {
      const [unit] = unitsOf(office.directory, identity)
      if (!unit) return undefined
      const students = office.directory.studentsIn(unit)
      // To a parent the child's last four weeks, to a teacher the last day that has begun.
      const spans = unit.type === 0 ? [this.#schoolDays(20)] : this.#schoolDays(2).map(day => [day])
      // The first span with any occasion wins. Early on a Monday, while the lessons are still due,
      // Monday yields none and a teacher sees Friday.
      const known = spans
        .map(days => occasionsOf(this.roll, this.#attendees(unit, days), 3))
        .find(({ length }) => length)
      // The number of children is passed in, so that it is right even when there are no occasions
      // to count them from.
      return { CountData: [countOf(known ?? [], students.length)] }
    })
  }

  readonly operations: Operations = {
    'api-attendance/pulldownRoleSel': ({ identity }) => ({
      userBeanList: unitsOf(this.office.directory, identity),
      restType: this.restTypes.get(identity.schoolId),
    }),
    'api-attendance/getAttendanceCount': call => {
      const { fields, identity } = call
      const type = fields.number('type') ?? 0
      const attendees = this.#asked(call, rangeOf(call, 'start_time', 'end_time'))
      const occasions = occasionsOf(this.roll, attendees, fields.number('status'))
      // CountData is the unit itself and DataDetail what is one level below: grades for a school
      // (3), classes for a grade (2), children for a class (1). A child has nothing below it and
      // gets its days instead.
      return {
        type: type - 1,
        restType: this.restTypes.get(identity.schoolId),
        CountData: this.#counted(type, attendees, occasions),
        DataDetail:
          type === 0
            ? [...grouped(occasions, ({ day }) => day).values()].map(ofDay => ({
                signTime: ofDay[0]!.day,
                ...countOf(ofDay),
              }))
            : this.#counted(type - 1, attendees, occasions),
      }
    },
    'api-attendance/attendanceDetail': call => {
      const { fields } = call
      const [text, isMeant] = states[fields.number('state') ?? 0] ?? refuse('考勤状态有误')
      const attendees = this.#asked(call, rangeOf(call, 'start_time', 'end_time'))
      const found = occasionsOf(this.roll, attendees, fields.number('status')).filter(isMeant)
      // Of one child each day counts; of many, how often it was.
      const byDay = !fields.number('type')
      // With the day in the key, a morning and an afternoon of the same day share a row.
      const rows = grouped(found, ({ student, day }) =>
        byDay ? `${student.studentId} ${day}` : String(student.studentId),
      )
      return [...rows.values()].map(occasions => {
        // The dates are listed once each, while num counts half days: a child absent for one whole
        // day has one date and num 2.
        const signTime = [...new Set(occasions.map(({ day }) => day))].join(',')
        const labels = this.#labels(0, occasions[0]!)
        return {
          ...labels,
          className: `${labels.gradeName}${labels.className}`,
          signTime,
          num: byDay || occasions.length === 1 ? undefined : occasions.length,
          state: text,
        }
      })
    },
    'api-attendance/lateDetailList': call => {
      const { fields } = call
      // The field named type is the part of the day here, so the unit is given outright; the
      // defaults of #asked would read it as a class or a grade.
      const attendees = this.#asked(
        call,
        rangeOf(call, 'startTime', 'endTime'),
        0,
        fields.number('studentId'),
      )
      const late = occasionsOf(this.roll, attendees, fields.number('type')).filter(
        ({ state }) => state === 'late',
      )
      return [...grouped(late, ({ day }) => day).values()].map(occasions => ({
        userName: occasions[0]!.student.userName,
        signTime: occasions[0]!.day,
        mlateTime: lateTime(occasions.find(({ half }) => half === 1)),
        alateTime: lateTime(occasions.find(({ half }) => half === 2)),
      }))
    },
    'api-attendance/getDayClassCount': call => this.#classes(call, dayRange(call)),
    'api-attendance/selectWeekClassCount': call => this.#classes(call, rangeOf(call, 'startTime', 'endTime')),
    'api-attendance/selectMonthClassCount': call => this.#classes(call, monthOf(call.fields.text('month'))),
    'api-attendance/getDayPersonalCount': call => this.#persons(call, dayRange(call)),
    'api-attendance/getWeekPersonalCount': call => this.#persons(call, rangeOf(call, 'startTime', 'endTime')),
    'api-attendance/getMonthPersonalCount': call => this.#persons(call, monthOf(call.fields.text('month'))),
  }

  #classes(call: Call, period: Period) {
    return this.#members(call, 2, call.fields.number('gradeNum'), period)
  }

  #persons(call: Call, period: Period) {
    return this.#members(call, 1, call.fields.number('classId'), period)
  }

  #members(call: Call, type: number, id: number | undefined, period: Period) {
    const attendees = this.#asked(call, period, type, id)
    const occasions = occasionsOf(this.roll, attendees, call.fields.number('status'))
    return this.#counted(type - 1, attendees, occasions)
  }

  /** A row for each student (0), class (1), grade (2) or school (3). */
  #counted(type: number, attendees: Attendee[], occasions: Occasion[]) {
    const keyOf = (one: Attendee) => this.#labels(type, one).id
    const groups = grouped(occasions, keyOf)
    // Rows come from the attendees, so a class without occasions still gets one, with zeros.
    // Attendees repeat a child for each day, hence the set: 30 children over five days are 150
    // attendees but 30 people.
    return [...grouped(attendees, keyOf)].map(([key, members]) => ({
      ...this.#labels(type, members[0]!),
      ...countOf(groups.get(key) ?? [], new Set(members.map(({ student }) => student)).size),
    }))
  }

  #labels(type: number, { student: { studentId, userName }, place }: Attendee) {
    const { classId, gradeNum, schoolId } = place
    const { gradeName = '', className = '' } = this.office.directory.class(classId) ?? {}
    if (type === 3) return { id: schoolId, schoolId }
    if (type === 2) return { id: gradeNum, schoolId, gradeNum, gradeName }
    if (type === 1) return { id: classId, schoolId, gradeNum, gradeName, className }
    // The id is also the key #counted groups by, so it must be unique among the rows of its level.
    return { id: studentId, schoolId, classId, gradeName, className, studentId, userName }
  }

  /** Whom a page asks about, day by day. */
  #asked(
    { fields, identity }: Call,
    period: Period,
    type = fields.number('type') ?? 0,
    id = fields.number('id'),
  ): Attendee[] {
    const today = this.office.today()
    const past = daysOf(period, today)
    // Of days to come only this is known.
    const days = past.length ? past : [period.start]
    // Today is added for the check alone: a child who joined the class last week may be asked
    // about for the month before, when it was elsewhere.
    return this.#attendees(placeAsked(this.office.directory, identity, type, id, [today, ...days]), days)
  }

  #attendees(place: Place, days: string[]): Attendee[] {
    const { directory } = this.office
    // Who belongs to the place is looked up anew for each day, so a child who changed classes
    // counts in the old one until then.
    return days.flatMap(day =>
      directory
        .studentsIn(place, day)
        .map(student => ({ student, day, place: directory.placeOf(student, day) })),
    )
  }

  /** The newest first; today counts as soon as it is one. */
  #schoolDays(count: number): string[] {
    const today = this.office.today()
    // A bare date is read as UTC, so its weekday must be taken in UTC as well; local time could
    // give the day before. Sunday is 0 and Saturday 6, and both leave no remainder.
    return daysOf({ start: '', end: today }, today)
      .filter(day => new Date(day).getUTCDay() % 6)
      .slice(0, count)
  }
}

const dayRange = ({ fields }: Call): Period => {
  const day = dayOf(fields.text('signTime'))
  return { start: day, end: day }
}

/**
 * The names of the fields are passed in because the operations spell them differently, start_time
 * or startTime.
 */
const rangeOf = ({ fields }: Call, start: string, end: string): Period => ({
  start: dayOf(fields.text(start)),
  end: dayOf(fields.text(end)),
})

/**
 * Null means not late in that half. A late mark without an arrival time gets a text saying that a
 * teacher entered it.
 */
function lateTime(occasion: Occasion | undefined): string | null {
  return occasion ? (occasion.arrival ?? '老师登记') : null
}
