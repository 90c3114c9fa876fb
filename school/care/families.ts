/*
 * Answers what families ask about after-school care: a table of handlers keyed by request path,
 * which read the call's fields, find the child or order among those of the signed-in account, and
 * then read or change the care book. A course paid in advance goes through wxPreOrder, whose order
 * waits in status 1 until the payment service reports it paid; other courses are joined directly
 * through register2. Leaving splits in the same way into refund and refund2, both resting on the
 * checks in #leaving. The book is shared state that holds prices in fen, while the amounts sent to
 * families are in yuan.
 */
import type { Office } from '../office/office'
import { type Call, type Operations, refuse } from '../office/operation'
import type { Student } from '../records/types'
import {
  type CareBook,
  type CareCourse,
  type CareLesson,
  type Registration,
  type RollMark,
  weekdayNames,
  weekdaysOf,
} from './book'
import { firstCare } from './first-care'

/**
 * A price of 2500 goes out as 25. Amounts that come back from the client are compared after this
 * conversion, so both sides have to be in yuan.
 */
const yuan = (fen: number) => fen / 100

/** After-school care as families use it: choosing, paying, following and leaving courses. */
export class CareForFamilies {
  constructor(
    private readonly office: Office,
    private readonly book: CareBook,
  ) {
    // The handlers find courses because the book is filled here. firstCare adds without looking at
    // what is there, so a second instance over the same book would enter the whole term again.
    firstCare(book)
  }

  /**
   * The handlers are arrow functions, so they keep this instance as their this even when they are
   * taken out of the table and called alone.
   */
  readonly operations: Operations = {
    'trusteeship-stu/getStu': call =>
      this.#children(call).map(({ studentId, userName, schoolId, gradeNum }) => ({
        userId: studentId,
        studentId,
        userName,
        schoolId,
        gradeNum,
      })),

    'trusteeship-stu/trusteeshipList': call => {
      const { fields } = call
      // May be undefined. The list is then chosen by grade alone, and the state of each course is
      // asked for without a child.
      const student = this.#meant(call)
      // A kind or status that is left out comes as undefined and switches its filter off. A
      // missing gradeNum counts as grade 0, which no plan in first-care lists, so what remains is
      // the courses the child is registered for.
      const kind = fields.number('trusteeshipType')
      const status = fields.number('status')
      // A child that comes into another grade stays where it is registered.
      const concerns = (course: CareCourse) =>
        course.grades.includes(fields.number('gradeNum') ?? 0) ||
        (student && this.book.isRegistered(student, course))
      return this.book.courses
        .filter(({ schoolId }) => schoolId === fields.number('schoolId'))
        .filter(concerns)
        .filter(course => kind === undefined || course.kind === kind)
        .filter(course => status === undefined || this.book.stateFor(course, student) === status)
        .map(course => this.#courseRow(course, student))
    },
    'trusteeship-stu/trusteeshipCourseDetail': call => {
      const student = this.#child(call)
      const course = this.book.course(call.fields.number('id'))
      const { introduce, notice, lessons } = course
      return {
        ...this.#courseRow(course, student),
        introduce,
        notice,
        trusteeshipDetailList: lessons.map(({ title, day }) => ({ courseName: title, courseTime: day })),
      }
    },

    'trusteeship-stu/registered': call => {
      const student = this.#child(call)
      // A course stays in the timetable through the day of its last lesson: one that ends today
      // passes the comparison, one that ended yesterday does not. The lesson read by at(-1) must
      // exist, so a course without lessons would throw here. A kind with no courses gives null
      // instead of an empty table.
      const table = (kind: number) => {
        const courses = this.book.registrations
          .filter(one => one.student === student && one.status === 2 && one.course.kind === kind)
          .map(({ course }) => course)
          .filter(({ lessons }) => lessons.at(-1)!.day >= this.office.today())
        return courses.length ? { trusteeshipType: kind, weekData: weekOf(courses) } : null
      }
      return { JCresult: table(1), SZresult: table(2) }
    },
    'trusteeship-stu/myCourse': call => {
      // Presence, mark 0, is counted apart for the two kinds of course, but leave (1) and absence
      // (2) are counted across both. With three evenings attended, one club attended and one club
      // missed, the answer is 3, 1, 0 and 1.
      const rows = this.#attended(call)
      return {
        baseNum: rows.filter(({ kind, mark }) => kind === 1 && mark === 0).length,
        qualityNum: rows.filter(({ kind, mark }) => kind === 2 && mark === 0).length,
        leaveNum: rows.filter(({ mark }) => mark === 1).length,
        lackNum: rows.filter(({ mark }) => mark === 2).length,
      }
    },
    'trusteeship-stu/countDetail': call => {
      const rows = this.#attended(call)
      // The same four groups as in myCourse, so the lengths of these lists match its numbers for
      // the same child and days.
      const some = (fits: (row: (typeof rows)[number]) => boolean) =>
        rows.filter(fits).map(({ signTime, trusteeshipName }) => ({ signTime, trusteeshipName }))
      return {
        base: some(({ kind, mark }) => kind === 1 && mark === 0),
        quality: some(({ kind, mark }) => kind === 2 && mark === 0),
        leave: some(({ mark }) => mark === 1),
        lack: some(({ mark }) => mark === 2),
      }
    },

    'trusteeship-stu/register': call => {
      const student = this.#child(call)
      const course = this.book.course(call.fields.number('id'))
      // A child already registered skips admit and still gets the preview, so the page can be
      // opened again after joining.
      if (!this.book.isRegistered(student, course)) this.book.admit(course, student)
      return this.#preview(course, student)
    },
    'trusteeship-stu/register2': call => {
      const course = this.book.course(call.fields.number('id'))
      // Without this check a course that has to be paid first could be joined here with no payment
      // at all.
      if (course.prepaid) refuse('该课程需要先支付')
      this.book.register(course, this.#child(call))
    },
    'trusteeship-stu/wxPreOrder': call => {
      const { fields } = call
      const course = this.book.course(fields.number('id'))
      if (!course.prepaid) refuse('该课程在课程完结后缴费')
      const number = fields.text('outTradeNo')
      // A number means that the family returns to an order it has already made. The search covers
      // its own orders and refuses an unknown number. Without a number, known stays undefined and
      // a new order is made below.
      const known = number ? this.#order(call, ({ outTradeNo }) => outTradeNo === number) : undefined
      if (known && known.status !== 1) refuse('订单已失效，请重新报名')
      // An order that is taken up again names its own child, so studentId is needed for a new one
      // only.
      const student = known?.student ?? this.#child(call)
      // A place is held only for somebody who agrees to its price.
      if (fields.number('money') !== this.#preview(course, student).payMoney)
        refuse('金额已变化，请核对后再支付')
      // Registering comes after the refusals above, so a rejected amount leaves no order behind. A
      // known order is used again and not registered a second time.
      const order = known ?? this.book.register(course, student)
      const { outTradeNo: orderNo } = order
      // This amount stays in fen, unlike the money field checked above, which arrives in yuan.
      const amount = this.book.costOf(order)
      const subject = `${course.name} ${order.student.userName}`
      // Called back by the payment side, it moves the order from 1 to 2 by changing the object
      // itself. The void keeps the assigned 2 from becoming the return value.
      const paid = () => void (order.status = 2)
      return { orderNo, ...this.office.payments.present({ orderNo, amount, subject, paid }) }
    },
    'trusteeship-stu/queryOrder': call =>
      this.office.payments.result(
        this.#order(call, one => one.outTradeNo === call.fields.text('orderNo')).outTradeNo,
      ),

    'trusteeship-stu/myOrder': call => {
      // Choice 3 gathers the statuses 3 and 4, and choice 4 stands for status 5. A missing or
      // other choice finds no entry and lets every order through.
      const wanted = { 1: [1], 2: [2], 3: [3, 4], 4: [5] }[call.fields.number('status') ?? 0]
      // The filter comes after the rows are built because #orderRow may change the status: an
      // order in status 4 for a course paid afterwards is listed under choice 2. The plain status
      // field in a row is the state of the course, not of the order.
      return this.#orders(call)
        .map(order => ({ ...this.#orderRow(order), ...this.#courseOf(order) }))
        .filter(({ orderStatus }) => !wanted || wanted.includes(orderStatus))
    },
    'trusteeship-stu/orderDetail': call => {
      const order = this.#order(call, ({ id }) => id === call.fields.number('id'))
      // The bill here covers the lessons this order was charged for, where the preview before
      // joining uses the lessons still to come. isStatus is 0 only while payment is pending.
      return {
        trusteeship: this.#courseRow(order.course, order.student),
        isStatus: order.status === 1 ? 0 : 1,
        ...billOf(order.course, this.book.charged(order)),
        orderData: this.#orderRow(order),
      }
    },
    'trusteeship-stu/cancelOrder': call => {
      const order = this.#order(call, ({ id }) => id === call.fields.number('id'))
      // Cancelling is for orders still waiting for payment. A paid one has to go through refund,
      // which returns the money as well.
      if (order.status !== 1) refuse(order.status === 2 ? '订单已支付，可以申请退课' : '订单已失效')
      this.book.end(order, 3)
    },

    'trusteeship-stu/refundCourse': call => {
      const student = this.#child(call)
      // A course with no lessons left is dropped from the choice, as #leaving would refuse every
      // date for it.
      return this.book.registrations
        .filter(one => one.student === student && one.status === 2)
        .filter(({ course }) => this.book.lessonsLeft(course).length)
        .map(({ id, course }) => ({ id, trusteeshipName: course.name, typeFlag: typeFlagOf(course) }))
    },
    'trusteeship-stu/refundAmount': call => {
      const { order, from } = this.#leaving(call)
      // The client sends this figure back as money when it asks for the refund.
      return yuan(this.book.refundOf(order, from))
    },
    'trusteeship-stu/refund': call => {
      const { order, from } = this.#leaving(call)
      if (!order.course.prepaid) refuse('该课程在课程完结后缴费，无需退款')
      // The amount is worked out afresh and must equal what the family saw: 6000 fen has to arrive
      // as 60. If it has changed since, the family must look again before anything is returned.
      const amount = this.book.refundOf(order, from)
      if (call.fields.number('money') !== yuan(amount)) refuse('退款金额已变化，请重新选择退课时间')
      // The first two characters of the order number are replaced by TK, so one order leads to one
      // refund number.
      const outRefundNo = `TK${order.outTradeNo.slice(2)}`
      // The money goes first: if the payment side throws, the registration is not yet marked as
      // left.
      this.office.payments.refund(order.outTradeNo, amount)
      this.book.dropOut(order, from, amount, outRefundNo)
      return { outRefundNo }
    },
    'trusteeship-stu/refund2': call => {
      const { order, from } = this.#leaving(call)
      if (order.course.prepaid) refuse('该课程需要退款')
      // Nothing was paid in advance, so the amount is 0 and no refund number is passed.
      // refundRecord shows the money fields only where there is such a number.
      this.book.dropOut(order, from, 0)
    },
    // The payment service's own answer is passed on as it came.
    'trusteeship-stu/queryRefund': call => {
      const outRefundNo = call.fields.text('outRefundNo')
      // The result is not used. The call is there to refuse a refund number that belongs to none
      // of the family's orders.
      this.#order(call, ({ dropOut }) => dropOut?.outRefundNo === outRefundNo)
      return JSON.stringify({ out_refund_no: outRefundNo, status: 'SUCCESS' })
    },
    'trusteeship-stu/refundRecord': call =>
      this.#orders(call)
        .flatMap(order => (order.dropOut ? [{ ...order, dropOut: order.dropOut }] : []))
        .sort((a, b) => b.dropOut.createTime.localeCompare(a.dropOut.createTime))
        .map(({ course, outTradeNo, dropOut: { createTime, amount, outRefundNo } }) => ({
          trusteeshipType: course.kind,
          trusteeshipName: course.name,
          typeFlag: typeFlagOf(course),
          createTime,
          ...(outRefundNo && {
            outTradeNo,
            outRefundNo,
            money: yuan(amount),
            refundStatus: 'SUCCESS',
            successTime: createTime,
          }),
        })),
  }

  /**
   * #child, #meant and #orders all start from this list, which is what keeps a family to its own
   * children and their orders.
   */
  #children({ account }: Call): Student[] {
    return this.office.directory.childrenOf(account)
  }

  #child(call: Call): Student {
    // A missing id matches no child and is refused like somebody else's.
    const id = call.fields.number('studentId')
    const child = this.#children(call).find(({ studentId }) => studentId === id)
    return child ?? refuse('只能查看和报名自己的孩子')
  }

  /** The list names the child only for some filters; most families have but one in a grade. */
  #meant(call: Call): Student | undefined {
    // A child named outright must belong to the family, while a child guessed from the grade may
    // turn out undefined without a refusal.
    if (call.fields.has('studentId')) return this.#child(call)
    const { fields } = call
    const inGrade = this.#children(call).filter(
      ({ schoolId, gradeNum }) =>
        schoolId === fields.number('schoolId') && gradeNum === fields.number('gradeNum'),
    )
    // With two children in the grade no guess is made, and the rows are built as if no child were
    // known, with isStatus 0.
    return inGrade.length === 1 ? inGrade[0] : undefined
  }

  /** Newest first. */
  #orders(call: Call): Registration[] {
    const children = this.#children(call)
    // Filtering makes a new array, so the sort leaves the book's own order alone. Children are
    // matched by identity: the directory and the book must share the same Student objects. Orders
    // of the same second are ranked by the higher id.
    return this.book.registrations
      .filter(({ student }) => children.includes(student))
      .sort((a, b) => b.createTime.localeCompare(a.createTime) || b.id - a.id)
  }

  #order(call: Call, fits: (order: Registration) => boolean): Registration {
    // An order of another family gets the same answer as one that does not exist.
    return this.#orders(call).find(fits) ?? refuse('订单不存在')
  }

  /**
   * Needs a course with at least one lesson, because the first one gives attendTime. The money is
   * the price of a single lesson; totals come from billOf or costOf.
   */
  #courseRow(course: CareCourse, student?: Student) {
    return {
      id: course.id,
      trusteeshipName: course.name,
      trusteeshipType: course.kind,
      status: this.book.stateFor(course, student),
      typeFlag: typeFlagOf(course),
      money: yuan(course.price),
      image: course.image,
      startTime: course.opens,
      endTime: course.closes,
      attendTime: course.lessons[0]!.day,
      suitGrade: course.grades.join(','),
      classNum: course.lessons.length,
      allNum: course.lessons.length,
      limitNum: course.places,
      addr: course.addr,
      weekDate: weekdaysOf(course),
      weekTime: ` ${course.hours}`,
      startClass: course.room,
      isStatus: student && this.book.isRegistered(student, course) ? 1 : 0,
      isDel: 0,
    }
  }

  /**
   * Takes the course's row but replaces its price per lesson by the cost of this order.
   */
  #courseOf(order: Registration) {
    const { trusteeshipName, trusteeshipType, image, status } = this.#courseRow(order.course, order.student)
    return { trusteeshipName, trusteeshipType, image, status, money: yuan(this.book.costOf(order)) }
  }

  #orderRow({ id, course, status, createTime, outTradeNo, student }: Registration) {
    const { studentId, userName } = student
    // Where nothing was paid, nothing has gone back: the order is completed.
    const orderStatus = status === 4 && !course.prepaid ? 2 : status
    return { id, orderStatus, createTime, outTradeNo, studentId, userName }
  }

  #preview(course: CareCourse, student: Student) {
    return {
      trusteeship: this.#courseRow(course, student),
      isStatus: this.book.isRegistered(student, course) ? 1 : 0,
      ...billOf(course, this.book.lessonsLeft(course)),
    }
  }

  /** What the teachers noted about a child, newest first; of the present term where no days are named. */
  #attended(call: Call) {
    const { fields } = call
    const student = this.#child(call)
    // An empty text falls back to the default just like a missing one, hence || and not ??.
    const from = fields.text('startTime') || this.office.semesters()[0]!.startTime
    const to = fields.text('endTime') || this.office.today()
    const rows: { kind: 1 | 2; mark: RollMark; signTime: string; trusteeshipName: string }[] = []
    for (const lesson of this.book.lessons) {
      const { course, day, rollTime, marks } = lesson
      // Both end days count. The days are compared as text, which works because year, month and
      // day are padded and stand in that order. Lessons whose roll was not sent are passed over.
      if (!rollTime || !marks.has(student) || day < from || day > to) continue
      // As the teacher reads it: somebody who had left by then was not there.
      const mark = this.book.roll(lesson).get(student)
      // A mark of 3 does get a row, but none of the counts in myCourse or lists in countDetail
      // picks it up.
      if (mark === undefined) continue
      rows.push({ kind: course.kind, mark, signTime: rollTime, trusteeshipName: course.name })
    }
    return rows.sort((a, b) => b.signTime.localeCompare(a.signTime))
  }

  /**
   * Shared by the quote and by both ways of leaving, so the same order and day pass the same
   * checks in each.
   */
  #leaving(call: Call): { order: Registration; from: string } {
    const order = this.#order(call, ({ id }) => id === call.fields.number('id'))
    const from = call.fields.text('refundDate')
    if (order.status !== 2) refuse('该课程已退课')
    // The pattern comes first because comparing as text means something only for padded dates.
    // Today itself is refused, so the earliest day to leave is tomorrow.
    if (!/^\d{4}-\d\d-\d\d$/.test(from) || from <= this.office.today()) refuse('退课时间不能小于当前时间')
    if (!this.book.lessonsLeft(order.course, from).length) refuse('课程在这天之前已结束，请重新选择退课时间')
    return { order, from }
  }
}

/**
 * Four lessons at 2500 fen make 10000, sent as 100. The lessons must be in order of day, since the
 * first and last give the period. An empty list gives an empty period and 0 to pay.
 */
const billOf = ({ price }: CareCourse, lessons: CareLesson[]) => ({
  date: lessons.length ? `${lessons[0]!.day} 至 ${lessons.at(-1)!.day}` : '',
  day: lessons.length,
  payMoney: yuan(lessons.length * price),
})

const typeFlagOf = ({ prepaid }: CareCourse) => (prepaid ? 1 : 0)

/** Two courses of a kind may share a day. */
function weekOf(courses: CareCourse[]) {
  // A course on days 2 and 4 and another on day 2 share the entry for day 2, their names and hours
  // joined in the same order so that they can be read in pairs. Days without a course get no
  // entry, and days 6 and 7 are not looked at.
  const days = [1, 2, 3, 4, 5].flatMap(day => {
    const those = courses.filter(({ weekdays }) => weekdays.includes(day))
    if (!those.length) return []
    const trusteeshipName = those.map(({ name }) => name).join('、')
    return [[weekdayNames[day], { trusteeshipName, weekTime: those.map(({ hours }) => hours).join('、') }]]
  })
  return Object.fromEntries(days) as Record<string, { trusteeshipName: string; weekTime: string }>
}
