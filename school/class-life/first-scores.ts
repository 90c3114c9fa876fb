import dayjs from 'dayjs'
import type { Office } from '../office/office'
import type { ClassLifeRecords, Grouping } from '../records/class-life'
import type { Identity, SchoolClass, Student, Subject } from '../records/types'

/** How far back teachers have given points. */
const days = 120

const groupNames = ['第一组', '第二组', '第三组', '第四组', '第五组', '第六组']

interface Lesson {
  place: SchoolClass
  subject: Subject
  teacher: Identity
  /** Class teachers see their children all day. */
  own: boolean
  students: Student[]
  grouping?: Grouping
}

/** Several months of points in every class, more of them where visitors sign in, and groups for them. */
export function seedScores(records: ClassLifeRecords, office: Office): void {
  const { directory } = office
  const next = chance()
  const praise = records.types.filter(({ assessmentType, createBy }) => assessmentType && !createBy)
  const improve = records.types.filter(({ assessmentType }) => assessmentType === 0)

  const lessons = directory.staff.flatMap(member => {
    const teacher = directory.teacher(member)
    return directory
      .classesTaughtBy(teacher)
      .flatMap(place =>
        directory
          .subjectsTaughtBy(teacher, place.classId)
          .map(subject => lessonOf(place, subject, teacher, place.classId === teacher.classId)),
      )
  })

  /** Whoever signs in as one of the known parents finds something to read each week. */
  const known = Object.values(office.people)
    .flatMap(account => account.identities())
    .flatMap(({ identity, id }) => (identity === 2 ? directory.student(id)! : []))
  const giveKnown = (time: string) => {
    for (const child of known) {
      const own = lessons.filter(({ students }) => students.includes(child))
      give({ ...own[next(own.length)]!, students: [child], grouping: undefined }, time)
    }
  }

  const now = dayjs(office.now())
  for (let back = days; back > 0; back--) {
    const date = now.subtract(back, 'day')
    if (date.day() % 6 === 0) continue
    const day = date.format('YYYY-MM-DD')
    for (let hour = 8; hour < 12; hour++) {
      for (const lesson of lessons) {
        if (hour === 10 || lesson.own) give(lesson, `${day} ${two(hour)}:${two(next(60))}:00`)
      }
    }
    giveKnown(`${day} 14:10:00`)
  }
  // Of today there are enough to scroll through, and none that is still to come.
  for (let turn = 24; turn > 0; turn--) {
    const time = now.subtract(turn * 4, 'minute')
    if (!time.isSame(now, 'day')) continue
    const text = time.format('YYYY-MM-DD HH:mm:ss')
    for (const lesson of lessons) if (turn % 12 === 0 || lesson.own) give(lesson, text)
    if (turn % 10 === 0) giveKnown(text)
  }

  function lessonOf(place: SchoolClass, subject: Subject, teacher: Identity, own: boolean): Lesson {
    const students = directory.studentsIn(place)
    const lesson = { place, subject, teacher, own, students }
    if (!own) return lesson
    const grouping = {
      id: office.nextId(),
      classId: place.classId,
      subjectId: subject.subjectId,
      groupName: '学习小组',
      groups: groupNames.map((groupDetailName, index) => ({
        id: office.nextId(),
        groupDetailName,
        students: students.filter((_, at) => at % groupNames.length === index),
      })),
    }
    records.groupings.push(grouping)
    return { ...lesson, grouping }
  }

  function give({ place, subject, teacher, students, grouping }: Lesson, time: string): void {
    const types = next(5) ? praise : improve
    const type = types[next(types.length)]!
    const given = { id: office.nextId(), time, classId: place.classId, subject, type, teacher }
    if (grouping && !next(9)) records.give({ ...given, group: grouping.groups[next(groupNames.length)]! })
    else records.give({ ...given, student: students[next(students.length)]! })
  }
}

const two = (part: number) => String(part).padStart(2, '0')

/** Whole numbers below a limit, the same ones for every school that is built. */
function chance(): (limit: number) => number {
  let state = 20_260_901
  return limit => {
    state = (state * 48_271) % 2_147_483_647
    return Math.floor((state / 2_147_483_647) * limit)
  }
}
