import dayjs from 'dayjs'
import type { Office } from '../office/office'
import { refuse } from '../office/operation'
import type { RollRecords } from '../records/roll'
import type { StaffMember, Student } from '../records/types'

export interface CareCourse {
  id: number
  schoolId: number
  name: string
  /** 1 basic care, 2 quality care. */
  kind: 1 | 2
  /** Paid when a child is registered; otherwise settled after the course. */
  prepaid: boolean
  /** Of one lesson, in fen. */
  price: number
  teacher: StaffMember
  room: string
  addr: string
  /** 1 is Monday, 5 Friday: a family's week has no others. */
  weekdays: number[]
  /** "16:20-17:30" */
  hours: string
  grades: number[]
  places: number
  /** When children can be registered, "2026-09-01 08:00:00". */
  opens: string
  closes: string
  image: string
  introduce: string
  notice: string
  lessons: CareLesson[]
}

/** Present, on leave, absent, withdrawn from the course. */
export type RollMark = 0 | 1 | 2 | 3

export interface CareLesson {
  id: number
  course: CareCourse
  day: string
  title: string
  /** Who gives it: another than the course's own after an agreed exchange. */
  teacher: StaffMember
  signedIn?: string
  /** When the roll was sent. */
  rollTime?: string
  marks: Map<Student, RollMark>
}

/** 1 to be paid, 2 registered, 3 cancelled, 4 dropped out, 5 not paid in time. */
export type OrderStatus = 1 | 2 | 3 | 4 | 5

/** A child's place in a course, from the order on. */
export interface Registration {
  id: number
  course: CareCourse
  student: Student
  status: OrderStatus
  createTime: string
  outTradeNo: string
  dropOut?: DropOut
}

export interface DropOut {
  /** The first day without the child. */
  from: string
  createTime: string
  /** In fen; nothing goes back for a course that was not paid in advance. */
  amount: number
  outRefundNo?: string
}

/** 1 waits, 2 agreed, 3 withdrawn, 4 refused. */
export type ExchangeStatus = 1 | 2 | 3 | 4

/** A lesson that one teacher asks another to give. */
export interface Exchange {
  id: number
  lesson: CareLesson
  from: StaffMember
  to: StaffMember
  status: ExchangeStatus
  createTime: string
}

export const weekdayNames = ['周日', '周一', '周二', '周三', '周四', '周五', '周六']

/** What happens after school: courses and their lessons, and which child goes where. */
export class CareBook {
  readonly courses: CareCourse[] = []
  /** Oldest first. */
  readonly registrations: Registration[] = []
  readonly exchanges: Exchange[] = []

  constructor(
    readonly office: Office,
    private readonly attendance: RollRecords,
  ) {
    office.directory.onFarewell(student => this.#release(student))
  }

  course(id: number | undefined): CareCourse {
    return this.courses.find(course => course.id === id) ?? refuse('课程不存在')
  }

  get lessons(): CareLesson[] {
    return this.courses.flatMap(({ lessons }) => lessons)
  }

  /** What a child who is registered today still has before it. */
  lessonsLeft(course: CareCourse, from = this.#tomorrow()): CareLesson[] {
    return course.lessons.filter(({ day }) => day >= from)
  }

  /** Somebody who drops out keeps the place until then. */
  isRegistered(student: Student, course: CareCourse): boolean {
    return this.registrations.some(
      one => one.student === student && one.course === course && this.#isActive(one),
    )
  }

  #isActive({ status, dropOut }: Registration): boolean {
    return status === 2 || (status === 4 && dropOut!.from > this.office.today())
  }

  /** An order that waits for its payment holds its place. */
  pending(student: Student, course: CareCourse): Registration | undefined {
    return this.registrations.find(
      one => one.student === student && one.course === course && one.status === 1,
    )
  }

  taken(course: CareCourse): Registration[] {
    return this.registrations.filter(
      one => one.course === course && (one.status === 1 || this.#isActive(one)),
    )
  }

  /** 1 open, 2 registered, 3 full, 4 closed. */
  stateFor(course: CareCourse, student?: Student): 1 | 2 | 3 | 4 {
    if (student && this.isRegistered(student, course)) return 2
    const now = this.office.time()
    if (now < course.opens || now > course.closes) return 4
    const mine = student && this.pending(student, course)
    return mine || this.taken(course).length < course.places ? 1 : 3
  }

  /** Refuses a registration that can't be. */
  admit(course: CareCourse, student: Student): void {
    const fits = course.schoolId === student.schoolId && course.grades.includes(student.gradeNum)
    if (!fits) refuse('该课程不适合孩子所在的年级')
    const why = { 2: '孩子已报名该课程', 3: '名额已满，请选择其他课程', 4: '报名已截止' }
    const state = this.stateFor(course, student)
    if (state !== 1) refuse(why[state])
  }

  /** An order to be paid by midnight, or a registration that costs nothing yet. */
  register(course: CareCourse, student: Student): Registration {
    const going = this.pending(student, course)
    if (going) return going
    this.admit(course, student)
    const status = course.prepaid ? 1 : 2
    const registration = this.enter({ course, student, status, createTime: this.office.time() })
    if (course.prepaid) this.office.at(`${this.#tomorrow()} 00:00:00`, () => this.end(registration, 5))
    return registration
  }

  enter(given: Omit<Registration, 'id' | 'outTradeNo'>): Registration {
    const id = this.office.nextId()
    const outTradeNo = `TG${given.createTime.replace(/\D/g, '')}${id}`
    const registration = { ...given, id, outTradeNo }
    this.registrations.push(registration)
    return registration
  }

  /** An order that nobody will pay any more. */
  end(registration: Registration, status: 3 | 5): void {
    if (registration.status !== 1) return
    registration.status = status
    this.office.payments.close(registration.outTradeNo)
  }

  dropOut(registration: Registration, from: string, amount: number, outRefundNo?: string): void {
    registration.status = 4
    registration.dropOut = { from, createTime: this.office.time(), amount, outRefundNo }
  }

  /** A child that leaves the school frees its places, and its family gets back what is still to come. */
  #release(student: Student): void {
    for (const one of this.registrations.filter(other => other.student === student)) {
      this.end(one, 3)
      if (!this.#isActive(one)) continue
      const { amount: repaid = 0, outRefundNo } = one.dropOut ?? {}
      const amount = this.refundOf(one, this.#tomorrow())
      if (amount > repaid) this.office.payments.refund(one.outTradeNo, amount - repaid)
      this.dropOut(one, this.office.today(), amount, outRefundNo)
    }
  }

  /** The lessons that a family pays for: of a course that is settled later, only those until the child leaves. */
  charged({ course, createTime, dropOut }: Registration): CareLesson[] {
    const end = course.prepaid ? undefined : dropOut?.from
    return course.lessons.filter(({ day }) => day > createTime.slice(0, 10) && (!end || day < end))
  }

  /** What it costs, now or after the course, in fen. */
  costOf(registration: Registration): number {
    return this.charged(registration).length * registration.course.price
  }

  /** What goes back when a child leaves from a day on. */
  refundOf({ course }: Registration, from: string): number {
    return course.prepaid ? this.lessonsLeft(course, from).length * course.price : 0
  }

  /** The children of a lesson. Those who have left the course stand there as such, and until the roll is sent those on leave too. */
  roll(lesson: CareLesson): Map<Student, RollMark> {
    const roll = new Map<Student, RollMark>()
    for (const { course, student, status, createTime, dropOut } of this.registrations) {
      if (course !== lesson.course || (status !== 2 && status !== 4) || createTime.slice(0, 10) >= lesson.day)
        continue
      const wasThere = dropOut && lesson.rollTime && lesson.rollTime < dropOut.createTime
      const left = dropOut && dropOut.from <= lesson.day && !wasThere
      roll.set(student, left ? 3 : (lesson.marks.get(student) ?? this.#expectedMark(student, lesson)))
    }
    return new Map([...roll].sort(([a], [b]) => a.classId - b.classId || a.number - b.number))
  }

  #expectedMark(student: Student, { day, course }: CareLesson): RollMark {
    const expected = this.attendance.after(student, day, course.hours.slice(0, 5))
    return { present: 0, leave: 1, absent: 2 }[expected] as RollMark
  }

  #tomorrow(): string {
    return dayjs(this.office.now()).add(1, 'day').format('YYYY-MM-DD')
  }
}

export const weekTimeOf = ({ day, course }: CareLesson) => `${weekdayNames[dayjs(day).day()]} ${course.hours}`
export const weekdaysOf = ({ weekdays }: CareCourse) =>
  weekdays.length === 5 ? '周一至周五' : weekdays.map(day => weekdayNames[day]).join('、')
