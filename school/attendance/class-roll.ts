/*
 * Lets teachers read and correct the roll of a class for one half day, and look up the leave
 * requests of a child. Reading starts from a class and a day, correcting from ids that #row puts
 * together and #signed takes apart again. On both ways #studentsOf checks the reader's right to
 * the class, for a single child by way of #studentOn. Nothing is kept here: marks go straight to
 * the roll.
 */
import { isAmong } from '../office/audience'
import type { Office } from '../office/office'
import { refuse, type Operations } from '../office/operation'
import { decisionOn, type LeaveCommit, type LeaveRecords } from '../records/leave'
import { type HalfDay, lessons, type RollEntry, type RollRecords } from '../records/roll'
import type { Identity, Student } from '../records/types'
import { dayOf } from './figures'

/**
 * A state without a code, such as absent, reaches the page as null.
 */
const stateCodes: Partial<Record<RollEntry['state'], number>> = { present: 1, late: 2, leave: 4 }
/**
 * The place in the list is the number a page sends: 0, 1 or 2. Leave is not among them, so it
 * cannot be marked by hand.
 */
const marks = ['absent', 'present', 'late'] as const

/** The roll of a class, as its teachers take it, and the leaves that belong to it. */
export class ClassRoll {
  constructor(
    private readonly office: Office,
    private readonly roll: RollRecords,
    private readonly leave: LeaveRecords,
  ) {}

  readonly operations: Operations = {
    'api-attendance/getStudentAttendance': ({ fields, identity }) => {
      const day = dayOf(fields.text('signTime'))
      const half = halfDay(fields.number('status'))
      const classId = fields.number('id')
      const students = this.#studentsOf(classId, identity, day)
      return {
        SigInData: students.map(student => this.#row(student, day, half)),
        StudentLeaveData: students.flatMap(student => {
          const { leave } = this.roll.of(student, day, half)
          const { begin, end } = lessons[half]
          // An undecided request may stand in for the leave the roll counts, whichever is found
          // first; other decided ones are passed over. The roll's own leave is the fallback.
          const request =
            this.#requests(student, `${day} ${begin}`, `${day} ${end}`).find(
              one => one === leave || decisionOn(one) === 0,
            ) ?? leave
          return request ? [{ ...leaveRow(student, request), classId }] : []
        }),
      }
    },
    'api-attendance/updateStatus': ({ fields, identity }) => {
      const half = halfDay(fields.number('status'))
      // A missing number becomes -1, which has no mark and is refused like 3.
      const state = marks[fields.number('state') ?? -1] ?? refuse('考勤状态有误')
      // All of them or none: a refusal must not leave half of them done.
      const signed = fields.list('ids').map(id => this.#signed(id, identity))
      if (!signed.length) refuse('请选择学生')
      const known = fields.list('leaveId').map(Number)
      for (const { student, day } of signed) {
        const { leave } = this.roll.of(student, day, half)
        // A leave the caller did not list stops the whole call before the first mark is made.
        if (leave && !known.includes(leave.id)) refuse(`${student.userName}已请假，请核对后再试`)
      }
      for (const { student, day } of signed) this.roll.mark(student, day, half, state)
    },
    'api-attendance/getStudentLeaveDesc': call => {
      const { fields, identity } = call
      const id = fields.number('studentId') ?? refuse('请选择学生')
      const days = fields.list('signTime').map(dayOf)
      const requests = days.flatMap(day => this.#requests(this.#studentOn(id, identity, day), day))
      // A leave from Monday to Wednesday is found on each of the three days asked about; the set
      // keeps one of it.
      return [...new Set(requests)].map(request => toRequest(request, identity))
    },
  }

  #row(student: Student, day: string, half: HalfDay) {
    const [morning, afternoon] = ([1, 2] as const).map(each => this.roll.of(student, day, each))
    const entry = half === 1 ? morning! : afternoon!
    // The signId ends in the eight digits of the day: student 1203 on 2024-03-04 gives
    // 120320240304.
    return {
      signId: student.studentId + day.replaceAll('-', ''),
      studentId: student.studentId,
      userName: student.userName,
      leaveId: entry.leave?.id ?? null,
      state1: stateCodes[entry.state] ?? null,
      morningStartTime: morning!.arrival,
      morningStartTemperature: morning!.temperature,
      morningEndTime: morning!.departure,
      afternoonStartTime: afternoon!.arrival,
      afternoonStartTemperature: afternoon!.temperature,
      afternoonEndTime: afternoon!.departure,
    }
  }

  /** Whose record of which day an id names. */
  #signed(signId: string, identity: Identity): { student: Student; day: string } {
    const [, id, year, month, date] = /^(\d+)(\d{4})(\d\d)(\d\d)$/.exec(signId) ?? []
    const day = `${year}-${month}-${date}`
    const student = this.#studentOn(Number(id), identity, day)
    return day > this.office.today() ? refuse('不能修改还没有到的日子') : { student, day }
  }

  /** A class as it was on a day. */
  #studentsOf(classId: number | undefined, identity: Identity, day: string): Student[] {
    const { directory } = this.office
    const watched = directory.classesWatchedBy(identity).some(one => one.classId === classId)
    return watched ? directory.studentsIn({ classId }, day) : refuse('没有查看该班级考勤的权限')
  }

  #studentOn(studentId: number, identity: Identity, day: string): Student {
    const { directory } = this.office
    const student = directory.studentsIn({ studentId }, day)[0] ?? refuse('学生不存在')
    // Called for its refusal alone: the right is judged by the class the child was in on that day.
    this.#studentsOf(directory.placeOf(student, day).classId, identity, day)
    return student
  }

  /** Whatever was asked for and touches the day, or the time between two moments; newest first. */
  #requests({ studentId }: Student, when: string, until = when): LeaveCommit[] {
    // Times are cut to the length of the bound before they are compared as text. Uncut, a start at
    // 2024-03-04 08:00 would sort after the day 2024-03-04 and the request would be missed.
    return this.leave.student.filter(
      ({ student, modelType, nesting, startTime, endTime }) =>
        student?.studentId === studentId &&
        modelType === 1 &&
        nesting < 2 &&
        startTime.slice(0, until.length) <= until &&
        endTime.slice(0, when.length) >= when,
    )
  }
}

function halfDay(slot: number | undefined): HalfDay {
  return slot === 1 || slot === 2 ? slot : refuse('时段有误')
}

function leaveRow({ studentId, userName }: Student, { id, fixedFormwork }: LeaveCommit) {
  return { id, studentId, userName, leave_type: fixedFormwork === '病假' ? 1 : 2 }
}

function toRequest(request: LeaveCommit, reader: Identity) {
  const status = decisionOn(request)
  // While the status is 0 the first deciders have their turn, afterwards the second ones. A reader
  // gets bnt 1 if it is their turn and nothing is decided yet.
  const deciders = request.status === 0 ? request.one : request.two
  return {
    id: request.id,
    user_name: request.userName,
    status,
    bnt: status === 0 && isAmong(deciders, reader) ? 1 : null,
    create_time: request.commitTime,
    fixed_formwork: request.fixedFormwork,
    start_time: request.startTime,
    End_time: request.endTime,
    reason: request.matter,
  }
}
