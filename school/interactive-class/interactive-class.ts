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

  constructor(private readonly office: Office) {
    const { directory } = office
    const classes = directory.classes.filter(
      ({ schoolId }) => !directory.school(schoolId)?.organizeName.endsWith('幼儿园'),
    )
    this.courses = firstCourses(office, classes)
    for (const one of classes) this.groups.set(one, firstGroups(directory.studentsIn(one)))
  }

  /** All that was given in a course on a day; what is added here counts. */
  entriesOn(course: Course, day: string): StarEntry[] {
    const key = `${course.id} ${day}`
    const known = this.#days.get(key)
    if (known) return known
    const at = this.courses.filter(one => one.class === course.class).indexOf(course)
    const entries = starsOf(course, at, this.office.directory.studentsIn(course.class, day), day)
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
      const students = this.office.directory.studentsIn(one)
      return {
        studentRankList: rankedByStars(students, entries),
        groupRankList: this.#groups(one, students, entries),
      }
    },
    'hdkt/score/studentScoreInfo': call => {
      const { directory } = this.office
      const student = this.#student(call)
      // A child that has changed its class keeps the stars that it earned in the former one.
      const concerns = ({ class: { classId } }: Course, entries: StarEntry[]) =>
        entries.some(entry => classId === student.classId || entry.student === student)
      return this.courses
        .map(course => ({ course, entries: this.#entries(course, call) }))
        .filter(({ course, entries }) => concerns(course, entries))
        .map(({ course: { id, name, class: one }, entries }) => {
          const students = [...new Set([...directory.studentsIn(one), student])]
          const own = rankedByStars(students, entries).find(
            ({ studentId }) => studentId === student.studentId,
          )
          const group = this.#groups(one, students, entries).find(({ personalScoreList }) =>
            personalScoreList.some(({ studentId }) => studentId === student.studentId),
          )
          return {
            courseId: id,
            courseName:
              one.classId === student.classId ? name : `${name}（${directory.classNameOf(one.classId)}）`,
            data: {
              personalScore: own?.score,
              personalRank: own?.rank,
              groupScore: group?.score,
              groupRank: group?.rank,
            },
          }
        })
    },
    'hdkt/score/personalScoreList': call => this.#listed(call, this.#course(call), [this.#student(call)]),
    'hdkt/score/groupScoreList': call => {
      const student = this.#student(call)
      const course = this.#course(call)
      const group = this.groups.get(course.class)?.find(({ members }) => members.includes(student))
      return this.#listed(call, course, group?.members ?? [])
    },
  }

  #class({ fields, identity }: Call): SchoolClass {
    const id = fields.number('classId')
    const own = this.office.directory.addressableClasses(identity).find(({ classId }) => classId === id)
    return own ?? refuse('没有查看该班级的权限')
  }

  #course({ fields }: Call, one?: SchoolClass): Course {
    const course = this.courses.find(({ id }) => id === fields.number('courseId'))
    return course && (!one || course.class === one) ? course : refuse('没有找到该课程')
  }

  /** A family's own child, or one of a class that the teacher leads. */
  #student({ fields, account, identity }: Call): Student {
    const { directory } = this.office
    const student = directory.student(fields.number('studentId')) ?? refuse('没有找到该学生')
    const concerns =
      directory.childrenOf(account).includes(student) ||
      directory.addressableClasses(identity).some(({ classId }) => classId === student.classId)
    return concerns ? student : refuse('只能查看自己孩子的星数')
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

  #groups(one: SchoolClass, here: Student[], entries: StarEntry[]) {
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
  #listed(call: Call, course: Course, students: Student[]) {
    return this.#entries(course, call)
      .filter(({ student }) => students.includes(student))
      .sort((a, b) => b.createTime.localeCompare(a.createTime))
      .map(({ reason, score, createTime }) => ({ reason, score, createTime }))
  }
}

function rankedByStars(students: Student[], entries: StarEntry[]) {
  return ranked(
    students.map(student => starsFor(student, entries)),
    'score',
  )
}

function starsFor(student: Student, entries: StarEntry[]) {
  const { studentId, userName } = student
  return { studentId, userName, score: sumOf(entries.filter(entry => entry.student === student)) }
}
