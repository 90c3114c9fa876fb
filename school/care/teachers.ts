/*
 * Answers what teachers ask about after-school care: their courses and lessons in a span of days,
 * the roll of one lesson, signing in and sending the roll. Ownership goes by the teacher of the
 * lesson and not of the course, so a lesson handed to a colleague moves to that colleague's lists.
 * The handlers start from #own, mostly through #lesson, and #todays adds the condition that the
 * lesson is held today. Signing in and sending the roll write to the shared lesson objects, from
 * which the families' attendance is read.
 */
import type { Office } from '../office/office'
import { type Call, type Operations, refuse } from '../office/operation'
import { isWithin, spanOf } from '../office/spans'
import type { Student } from '../records/types'
import {
  type CareBook,
  type CareCourse,
  type CareLesson,
  type RollMark,
  weekdaysOf,
  weekTimeOf,
} from './book'

/** After-school care as its teachers use it: their courses, and the roll of each lesson. */
export class CareForTeachers {
  constructor(
    private readonly office: Office,
    private readonly book: CareBook,
  ) {}

  readonly operations: Operations = {
    'api-trusteeship/selMyTrusteeshipCuntList': call => {
      const span = spanOf(call.fields, this.office)
      const kind = call.fields.number('type')
      const lessons = this.#own(call)
        .filter(({ day }) => isWithin(span, day))
        .filter(({ course }) => kind === undefined || course.kind === kind)
      // The set keeps one entry for each course, in the order in which its first lesson appears.
      const courses = [...new Set(lessons.map(({ course }) => course))]
      // alreadyCount covers the teacher's own signed-in lessons in the span, while courseNum in
      // each row covers the whole course, whatever the span and whoever gave the lesson.
      // Registrations still waiting for payment, status 1, are left out of registered.
      return {
        alreadyCount: lessons.filter(({ signedIn }) => signedIn).length,
        list: courses.map(course => ({
          ...this.#courseRow(course),
          id: course.id,
          courseNum: course.lessons.filter(({ signedIn }) => signedIn).length,
          registered: this.book.taken(course).filter(({ status }) => status !== 1).length,
        })),
      }
    },
    'api-trusteeship/selMyTrusteeshipByMonthTime': call => {
      const span = spanOf(call.fields, this.office)
      // Days are kept with their repeats, because the repeats are the count: two lessons on one
      // day give that day once, with courseNum 2.
      const days = this.#own(call).flatMap(({ day }) => (isWithin(span, day) ? [day] : []))
      return [...new Set(days)].map(time => ({
        time,
        courseNum: days.filter(day => day === time).length,
      }))
    },
    'api-trusteeship/selMyTrusteeshipByDateList': call =>
      this.#own(call)
        .filter(({ day }) => day === call.fields.text('dateTime'))
        .sort((a, b) => a.course.hours.localeCompare(b.course.hours))
        .map(lesson => ({
          ...this.#courseRow(lesson.course),
          id: lesson.id,
          courseNum: lesson.course.lessons.indexOf(lesson) + 1,
          studentNum: this.#expected(lesson).length,
        })),
    'api-trusteeship/selMyTrusteeshipDetail': call => {
      const course = this.book.course(call.fields.number('id'))
      // One lesson is enough, so a colleague who took over a single lesson may read about the
      // whole course.
      if (!this.#own(call).some(lesson => lesson.course === course)) refuse('只能查看自己的托管课程')
      return {
        trusteeshipName: course.name,
        allNum: course.lessons.length,
        suitGradeList: course.grades.map(
          gradeNum => this.office.directory.grade(course.schoolId, gradeNum)?.gradeName,
        ),
        addr: course.addr,
        limitNum: course.places,
        weekTime: this.#courseRow(course).weekTime,
        detailList: lessonRows(course),
        introduce: course.introduce,
        notice: course.notice,
      }
    },

    'api-trusteeship/selPostRegistration': call => {
      const lesson = this.#lesson(call)
      const { course, day, signedIn, rollTime, title } = lesson
      const roll = this.book.roll(lesson)
      // Until the roll is sent the marks are mere defaults, and counting them would report
      // children as present too early. Those who have left, mark 3, are counted regardless, since
      // that comes from the registration.
      const count = (mark: RollMark) => (rollTime ? marked(roll, mark).length : 0)
      // Status 0 means not signed in, 1 signed in with the course's own teacher, and 2 signed in
      // with a colleague giving the lesson.
      return {
        trusteeshipName: course.name,
        title,
        courseTime: day,
        weekTime: weekTimeOf(lesson),
        status: signedIn ? (lesson.teacher === course.teacher ? 1 : 2) : 0,
        statusTime: signedIn ?? '',
        countNum: this.#expected(lesson).length,
        actualArrivePeople: count(0),
        leavePeople: count(1),
        didNotPeople: count(2),
        withdrawalPeople: marked(roll, 3).length,
        type: rollTime ? 1 : 0,
        studentList: [...roll].map(([student, status]) => ({
          studentId: student.studentId,
          userName: student.userName,
          className: this.office.directory.classNameOf(student.classId),
          telephone: this.#telephoneOf(student),
          dormFlag: boards(student) ? 1 : 0,
          status,
        })),
      }
    },
    'api-trusteeship/selRegistrationDetail': call => {
      const lesson = this.#lesson(call)
      const roll = this.book.roll(lesson)
      const names = (mark: RollMark) => marked(roll, mark).map(({ userName }) => ({ userName }))
      // Same rule as for the counts in selPostRegistration: these names stay hidden until the roll
      // is sent, but those of children who left do not.
      const sent = (mark: RollMark) => (lesson.rollTime ? names(mark) : [])
      return {
        actualArrivePeopleList: sent(0),
        leavePeopleList: sent(1),
        didNotPeopleList: sent(2),
        withdrawalPeopleList: names(3),
      }
    },
    'api-trusteeship/postClock': call => {
      const lesson = this.#todays(call)
      // The first sign-in stands; a second one would overwrite its time.
      if (lesson.signedIn) refuse('已经签到')
      lesson.signedIn = this.office.time()
    },
    'api-trusteeship/postRegistration': call => {
      const lesson = this.#todays(call)
      const roll = this.book.roll(lesson)
      const sent = call.fields.json<{ studentId: number; status: number }[]>('studentList')
      // Checked before the loop, so a list that cannot be read changes no mark.
      if (!Array.isArray(sent)) return refuse('点名内容无法识别')
      // Goes over the roll and not over what was sent: ids that are not on the roll have no
      // effect, and children missing from the list keep their mark.
      for (const [student, mark] of roll) {
        // An id sent as text is accepted, because it is turned into a number first.
        const told = sent.find(({ studentId }) => Number(studentId) === student.studentId)?.status
        // Only the numbers 0 to 3 are taken over; a 9 or a text "1" leaves the earlier mark. It
        // has to be ??, since 0 is a real mark and || would drop it.
        lesson.marks.set(student, marks.find(one => one === told) ?? mark)
      }
      // The roll may be sent again on the same day, which replaces both the marks and this time.
      lesson.rollTime = this.office.time()
    },
  }

  #own({ identity }: Call): CareLesson[] {
    // Any identity other than 1 owns no lessons, so its id is not compared with those of staff.
    return identity.identity === 1
      ? this.book.lessons.filter(({ teacher }) => teacher.id === identity.id)
      : []
  }

  #lesson(call: Call): CareLesson {
    const id = call.fields.number('id')
    // A lesson that does not exist is answered in the same way as one of another teacher.
    return this.#own(call).find(lesson => lesson.id === id) ?? refuse('只能查看自己的托管课堂')
  }

  #todays(call: Call): CareLesson {
    const lesson = this.#lesson(call)
    // Keeps past rolls from being changed and future ones from being sent early.
    return lesson.day === this.office.today() ? lesson : refuse('只能在上课当天操作')
  }

  /**
   * Children who have left stay on the roll with mark 3 but are not waited for: of 22 on the roll
   * with two such marks, 20 are expected.
   */
  #expected(lesson: CareLesson): Student[] {
    return [...this.book.roll(lesson)].flatMap(([student, mark]) => (mark === 3 ? [] : [student]))
  }

  #courseRow(course: CareCourse) {
    const { image, kind, name, room, hours, schoolId } = course
    return {
      image,
      trusteeshipType: kind,
      trusteeshipName: name,
      startClass: room,
      weekTime: `${weekdaysOf(course)} ${hours}`,
      schoolName: this.office.directory.school(schoolId)?.organizeName,
    }
  }

  #telephoneOf(student: Student): string {
    // The first guardian listed for the child is used, and a child without one gets an empty text.
    const guardian = this.office.directory.guardians.find(one => one.student === student)
    return guardian?.account.telephone ?? ''
  }
}

/**
 * Serves postRegistration as the list of marks it accepts.
 */
const marks: readonly RollMark[] = [0, 1, 2, 3]

function marked(roll: Map<Student, RollMark>, wanted: RollMark): Student[] {
  return [...roll].flatMap(([student, mark]) => (mark === wanted ? [student] : []))
}

/** Every third child of the school sleeps there. */
const boards = ({ number }: Student) => number % 3 === 1

/** The schedule as teachers read it: the days without their year. */
export function lessonRows({ lessons }: CareCourse) {
  // Cutting five characters removes the year and its hyphen, leaving month and day.
  return lessons.map(({ id, title, day }) => ({ id, courseName: title, courseTime: day.slice(5) }))
}
