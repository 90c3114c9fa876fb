/*
 * Works out when staff came and went, and counts it for whole schools, grades and single members.
 * The times are drawn in #signIn from dice keyed with the person and the day, then fitted to
 * leaves and to the present time. The operations pick members, #signIns pairs them with the school
 * days asked about, and countOf sums up the states. Whoever asks passes #staff first, which checks
 * the post and narrows the staff to one school.
 */
import type { Office } from '../office/office'
import { refuse, type Call, type Operations } from '../office/operation'
import { daysOf, dice, type GateRecords } from '../records/gate'
import type { LeaveRecords } from '../records/leave'
import type { Identity, StaffMember } from '../records/types'
import { dayOf } from './figures'

/** 0 absent, 1 as it should be, 2 late, 3 left early, 4 on leave; none as long as somebody may still come. */
type SignState = 0 | 1 | 2 | 3 | 4

interface SignIn {
  member: StaffMember
  day: string
  morningStartTime?: string
  morningStartTemperature?: string
  afternoonEndTime?: string
  state1?: SignState
}

interface Group {
  gradeNum?: number
  gradeName?: string
  members: StaffMember[]
}

/**
 * Two-digit hours and minutes let these be compared as plain text.
 */
const duty = { begin: '07:40', firstLesson: '08:30', end: '16:30' }

/** When the staff came and went, as the devices at the entrance noted it. */
export class StaffDevices {
  constructor(
    private readonly office: Office,
    private readonly gate: GateRecords,
    private readonly leave: LeaveRecords,
  ) {}

  readonly operations: Operations = {
    'api-attendance/selTeacherAttendanceList': ({ fields, identity }) => {
      const day = dayOf(fields.text('sign_time'))
      // On a day without school the list is empty, as #signIns drops such days.
      return this.#staff(identity)
        .flatMap(member => this.#signIns([member], [day]))
        .map(({ member, day: _, ...signIn }) => ({ userName: member.userName, ...signIn }))
    },
    'api-attendance/getTchAttendanceList': call => {
      const days = this.#days(call)
      const rows = (type: number) =>
        this.#groups(call.identity, type).map(({ members, ...group }) => ({
          ...group,
          num: members.length,
          ...countOf(this.#signIns(members, days)),
        }))
      return { signAllTeacherAttendanceBeans: rows(1), signTeacher: rows(2), signOther: rows(3) }
    },
    'api-attendance/getTchAttendanceDetail': call => {
      const days = this.#days(call)
      return this.#members(call).map(member => ({
        personCode: member.personCode,
        userName: member.userName,
        ...countOf(this.#signIns([member], days)),
      }))
    },
    'api-attendance/getTchAttendanceDetailByPerson': call => {
      const { fields, identity } = call
      const personCode = fields.text('personCode')
      const members = personCode
        ? this.#staff(identity).filter(member => member.personCode === personCode)
        : this.#members(call)
      // 0 asks for the absent, so a missing status has to be told apart from it by undefined, not
      // by truthiness.
      const state = fields.number('status')
      return this.#signIns(members, this.#days(call))
        .filter(({ state1 }) => state1 !== undefined && (state === undefined || state1 === state))
        .map(({ member, day, state1 }) => ({ signTime: day, userName: member.userName, state1 }))
    },
  }

  #staff(identity: Identity): StaffMember[] {
    const { directory } = this.office
    if (!directory.holdsPost(identity, 'head', 'attendance')) refuse('没有查看教师考勤的权限')
    return directory.staff.filter(({ schoolId }) => schoolId === identity.schoolId)
  }

  #days({ fields }: Call): string[] {
    const [start, end] = [fields.text('start_time'), fields.text('end_time')]
    if (!start || !end) refuse('请选择时间')
    return daysOf({ start: dayOf(start), end: dayOf(end) }, this.office.today())
  }

  /** 1 all of them, 2 by grade, 3 whoever belongs to none. */
  #groups(identity: Identity, type: number | undefined): Group[] {
    const staff = this.#staff(identity)
    if (type === 1) return [{ members: staff }]
    if (type === 3) {
      // Members without any post belong here too. Somebody with posts in two grades appears in
      // both of them under type 2, so those rows can add up to more than the staff.
      const others = staff.filter(({ posts }) => !posts.some(({ gradeNum }) => gradeNum !== undefined))
      return [{ gradeName: '行政与后勤', members: others }]
    }
    return this.office.directory.grades
      .filter(({ schoolId }) => schoolId === identity.schoolId)
      .map(({ gradeNum, gradeName }) => ({
        gradeNum,
        gradeName,
        members: staff.filter(({ posts }) => posts.some(post => post.gradeNum === gradeNum)),
      }))
  }

  #members({ fields, identity }: Call): StaffMember[] {
    const gradeNum = fields.number('grade_num')
    const groups = this.#groups(identity, fields.number('type'))
    // The groups of types 1 and 3 have no gradeNum and are found just when the page sends no
    // grade_num either.
    return groups.find(group => group.gradeNum === gradeNum)?.members ?? refuse('分组不存在')
  }

  #signIns(members: StaffMember[], days: string[]): SignIn[] {
    return days
      .filter(day => this.gate.isSchoolDay(day))
      .flatMap(day => members.map(member => ({ member, day, ...this.#signIn(member, day) })))
  }

  #signIn({ id, personCode }: StaffMember, day: string): Omit<SignIn, 'member' | 'day'> {
    const now = this.office.time()
    const leaveAt = (time: string) => this.leave.ofStaff(id, `${day} ${time}`)
    const some = dice(`${personCode} ${day}`)
    const isMissing = some(40) === 0
    const arrival = some(15) ? `07:${10 + some(30)}` : `07:${41 + some(15)}`
    // A day's leave begins with the lessons, when duty has begun already.
    const leave = leaveAt(duty.firstLesson)
    // A leave replaces the arrival if it was approved by then. With an arrival at 07:25, approval
    // at 07:10 gives state 4, while approval at 07:50 leaves the arrival standing. The present
    // time plays no part, so a leave shows before the day has begun.
    if (leave && (isMissing || leave.approveTime <= `${day} ${arrival}`)) return { state1: 4 }
    // Nobody is absent before duty begins; until then the state stays open and countOf passes over
    // it.
    if (isMissing) return { state1: `${day} ${duty.begin}` < now ? 0 : undefined }

    const morningStartTemperature = (36.1 + some(7) / 10).toFixed(1)
    const departure = some(25) ? `16:${31 + some(28)}` : `15:${20 + some(35)}`
    // Somebody still on the way has no state yet, even after 07:40.
    if (`${day} ${arrival}` > now) return {}
    const left = `${day} ${departure}` < now
    // Going before 16:30 is early unless a leave covers the moment of departure.
    const early = left && departure < duty.end && !leaveAt(departure)
    // Late goes before early: arriving at 07:45 and leaving at 15:30 gives 2, and leaveEarly does
    // not count it.
    return {
      morningStartTime: arrival,
      morningStartTemperature,
      afternoonEndTime: left ? departure : undefined,
      state1: arrival > duty.begin ? 2 : early ? 3 : 1,
    }
  }
}

function countOf(signIns: SignIn[]) {
  const count = (...states: SignState[]) =>
    signIns.filter(({ state1 }) => state1 !== undefined && states.includes(state1)).length
  const arrivePeople = count(1, 2, 3)
  // Leave is part of the total but not of the arrivals, so it lowers the rate. Of ten entries with
  // seven arrived, one on leave, one absent and one still open, nine count: 700 / 9 gives 77.8.
  const awaited = signIns.filter(({ state1 }) => state1 !== undefined).length
  return {
    attendanceRate: awaited ? Number(((100 * arrivePeople) / awaited).toFixed(1)) : 0,
    shouldArrive: awaited,
    arrivePeople,
    leaveEarly: count(3),
    late: count(2),
    leave: count(4),
    notSignPeople: count(0),
  }
}
