import dayjs from 'dayjs'
import { ranked } from '../office/grouped'
import type { Office } from '../office/office'
import { type Call, type Operations, refuse } from '../office/operation'
import type { SchoolClass, Student } from '../records/types'
import { firstCourses, firstGroups, starsOf } from './first-stars'
import { type Course, type Group, type StarEntry, sumOf } from './stars'

/** Older entries are cleared away. */
const keptDays = 120

/** The stars that children earn in their lessons, alone and for their group. */
export class InteractiveClass {
  readonly courses: Course[]
  readonly groups = new Map<SchoolClass, Group[]>()
  readonly #days = new Map<string, StarEntry[]>()
  readonly #firstDay: string
  /** Who was in a class until the first day: others have no part in what was given there before. */
  readonly #firstStudents: Map<SchoolClass, Student[]>

  constructor(private readonly office: Office) {
    const { directory } = office
    const classes = directory.classes.filter(
      ({ schoolId }) => !directory.school(schoolId)?.organizeName.endsWith('幼儿园'),
    )
    this.courses = firstCourses(office, classes)
    this.#firstDay = office.today()
    this.#firstStudents = new Map(classes.map(one => [one, directory.studentsIn(one)]))
    for (const [one, students] of this.#firstStudents) this.groups.set(one, firstGroups(students))
  }

  /** All that was given in a course on a day; what is added here counts. */
  entriesOn(course: Course, day: string): StarEntry[] {
    const key = `${course.id} ${day}`
    const known = this.#days.get(key)
    if (known) return known
    const at = this.courses.filter(one => one.class === course.class).indexOf(course)
    const students =
      day > this.#firstDay
        ? this.office.directory.studentsIn(course.class)
        : this.#firstStudents.get(course.class)!
    const entries = starsOf(course, at, students, day)
    this.#days.set(key, entries)
    return entries
  }

  readonly operations: Operations = {
    'hdkt/class/getHeadTeacherClassList': ({ identity }) =>
      this.office.directory
        .addressableClasses(identity)
        .filter(one => this.groups.has(one))
        .map(({ classId, gradeName, className }) => ({ id: classId, gradeName, className })),
    'hdkt/course/list': call => {
      const one = this.#class(call)
      return this.courses
        .filter(course => course.class === one && this.#entries(course, call).length)
        .map(({ id, name }) => ({ id, name }))
    },
    'hdkt/score/classCourseScoreInfo': call => {
      const one = this.#class(call)
      const entries = this.#entries(this.#course(call, one), call)
      return {
        studentRankList: this.#students(one, entries),
        groupRankList: this.#groups(one, entries),
      }
    },
    'hdkt/score/studentScoreInfo': call => {
      const [student, one] = this.#student(call)
      return this.courses
        .filter(course => course.class === one)
        .map(course => ({ course, entries: this.#entries(course, call) }))
        .filter(({ entries }) => entries.length)
        .map(({ course, entries }) => {
          const own = this.#students(one, entries).find(({ studentId }) => studentId === student.studentId)
          const group = this.#groups(one, entries).find(({ personalScoreList }) =>
            personalScoreList.some(({ studentId }) => studentId === student.studentId),
          )
          return {
            courseId: course.id,
            courseName: course.name,
            data: {
              personalScore: own?.score,
              personalRank: own?.rank,
              groupScore: group?.score,
              groupRank: group?.rank,
            },
          }
        })
    },
    'hdkt/score/personalScoreList': call => {
      const [student, one] = this.#student(call)
      return this.#listed(call, one, [student])
    },
    'hdkt/score/groupScoreList': call => {
      const [student, one] = this.#student(call)
      const group = this.groups.get(one)?.find(({ members }) => members.includes(student))
      return this.#listed(call, one, group?.members ?? [])
    },
  }

  #class({ fields, identity }: Call): SchoolClass {
    const id = fields.number('classId')
    const own = this.office.directory.addressableClasses(identity).find(({ classId }) => classId === id)
    return own ?? refuse('没有查看该班级的权限')
  }

  #course({ fields }: Call, one: SchoolClass): Course {
    const id = fields.number('courseId')
    return this.courses.find(course => course.id === id && course.class === one) ?? refuse('没有找到该课程')
  }

  /** A family's own child, or one of a class that the teacher leads. */
  #student({ fields, account, identity }: Call): [Student, SchoolClass] {
    const { directory } = this.office
    const student = directory.student(fields.number('studentId'))
    const one = directory.class(student?.classId)
    const own = student && directory.childrenOf(account).includes(student)
    if (!student || !one || !(own || directory.addressableClasses(identity).includes(one)))
      return refuse('只能查看自己孩子的星数')
    return [student, one]
  }

  #entries(course: Course, { fields }: Pick<Call, 'fields'>): StarEntry[] {
    const now = this.office.time()
    const oldest = dayjs(now).subtract(keptDays, 'day').format('YYYY-MM-DD')
    const [start, end] = [fields.text('startTime'), fields.text('endTime')]
    const entries: StarEntry[] = []
    for (let day = dayjs(start > oldest ? start : oldest); ; day = day.add(1, 'day')) {
      const text = day.format('YYYY-MM-DD')
      if (!(text <= end && text <= now)) return entries.filter(({ createTime }) => createTime <= now)
      entries.push(...this.entriesOn(course, text))
    }
  }

  #students(one: SchoolClass, entries: StarEntry[]) {
    const students = this.office.directory.studentsIn(one)
    const stars = students.map(student => starsFor(student, entries))
    return ranked(stars, 'score')
  }

  #groups(one: SchoolClass, entries: StarEntry[]) {
    const here = this.office.directory.studentsIn(one)
    const groups = (this.groups.get(one) ?? []).map(({ groupName, members }) => {
      const personalScoreList = members
        .filter(student => here.includes(student))
        .map(student => starsFor(student, entries))
      const score = personalScoreList.reduce((sum, member) => sum + member.score, 0)
      return { groupName, score, personalScoreList }
    })
    return ranked(groups, 'score')
  }

  /** The newest first, and of a group without whose they are. */
  #listed(call: Call, one: SchoolClass, students: Student[]) {
    return this.#entries(this.#course(call, one), call)
      .filter(({ student }) => students.includes(student))
      .sort((a, b) => b.createTime.localeCompare(a.createTime))
      .map(({ reason, score, createTime }) => ({ reason, score, createTime }))
  }
}

function starsFor(student: Student, entries: StarEntry[]) {
  const { studentId, userName } = student
  return { studentId, userName, score: sumOf(entries.filter(entry => entry.student === student)) }
}
