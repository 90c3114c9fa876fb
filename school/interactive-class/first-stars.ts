import dayjs from 'dayjs'
import type { Office } from '../office/office'
import { dice } from '../records/gate'
import type { SchoolClass, Student } from '../records/types'
import type { Course, Group, StarEntry } from './stars'

const courseNames = ['语文', '数学', '英语', '科学', '美术']
const groupNames = ['启明星组', '向日葵组', '小火箭组', '蓝鲸组', '银杏组', '萤火虫组']

const reasons: [reason: string, score: number][] = [
  ['主动回答问题', 1],
  ['小组讨论积极', 2],
  ['作业展示优秀', 2],
  ['帮助同学', 1],
  ['课前准备充分', 1],
  ['课堂提醒，已改正', 0],
  ['随意讲话', -1],
]

export function firstCourses(office: Office, classes: SchoolClass[]): Course[] {
  return classes.flatMap(one => courseNames.map(name => ({ id: office.nextId(), name, class: one })))
}

/** The last child of a class has just come, and belongs to no group yet. */
export function firstGroups(students: Student[]): Group[] {
  const placed = students.slice(0, -1)
  return groupNames.map((groupName, at) => ({
    groupName,
    members: placed.filter((_, index) => index % groupNames.length === at),
  }))
}

/** What the lessons of a day brought; on weekdays there are two or three of these courses. */
export function starsOf(course: Course, at: number, students: Student[], day: string): StarEntry[] {
  const weekday = dayjs(day).day()
  if (weekday % 6 === 0 || (weekday + at) % 2) return []
  return students.flatMap(student => {
    const some = dice(`${student.personCode} ${course.name} ${day} stars`)
    return Array.from({ length: some(3) }, (_, index) => {
      const [reason, score] = reasons[some(reasons.length)]!
      const minute = String(5 + 12 * index + some(12)).padStart(2, '0')
      return { student, score, reason, createTime: `${day} ${String(8 + at).padStart(2, '0')}:${minute}` }
    })
  })
}
