/*
 * Computes the figures of the attendance card from leave records and passages at the gate. Each
 * student is judged once for each school day as on leave, late or present, and the card counts
 * these judgements. Nothing is kept between calls.
 */
import dayjs from 'dayjs'
import { stateOf } from '../leave/leave-book'
import type { Identity, Student } from '../records/types'
import type { School } from '../school'

/**
 * Compared as text with the minutes of the arrival: 07:52 is still in time, 07:53 is late.
 */
const lessonsBegin = '07:52'

/**
 * What the card of the attendance statistics shows: to a teacher the last school day of their
 * classes, to a parent the child's last four weeks.
 */
export function attendanceCard(school: School, identity: Identity) {
  const isParent = identity.identity === 2
  const classes = school.directory.addressableClasses(identity)
  // A teacher without addressable classes falls back on the class in their own identity.
  const students = isParent
    ? school.directory.studentsIn({ studentId: identity.id })
    : (classes.length ? classes : [identity]).flatMap(({ schoolId, classId }) =>
        school.directory.studentsIn({ schoolId, classId }),
      )
  // Twenty school days are four weeks of five.
  const attendances = schoolDays(school.today(), isParent ? 20 : 1).flatMap(day =>
    students.map(student => attendance(school, student, day)),
  )
  const count = (kind: string) => attendances.filter(one => one === kind).length
  const leavePeopleNum = count('leave')
  // Who is late is present all the same: of 40 attendances with 2 on leave and 3 late, 38 count
  // and the rate is "95.0".
  const present = attendances.length - leavePeopleNum
  return {
    leavePeopleNum,
    latePeopleNum: count('late'),
    lackPeopleNum: 0,
    attendanceRate: attendances.length ? ((100 * present) / attendances.length).toFixed(1) : '0',
  }
}

function attendance(school: School, student: Student, day: string): 'leave' | 'late' | 'present' {
  // Only the dates are compared, so leave for part of a day covers the whole day.
  const isAway = school.leave.commits.some(
    commit =>
      commit.student === student &&
      commit.modelType === 1 &&
      stateOf(commit) === 1 &&
      commit.startTime.slice(0, 10) <= day &&
      commit.endTime.slice(0, 10) >= day,
  )
  if (isAway) return 'leave'
  // Only the first passage of the day is looked at; a student without one counts as present.
  const [arrival] = school.gate.passages(student, day)
  return arrival && arrival.snapTime.slice(11, 16) > lessonsBegin ? 'late' : 'present'
}

/** The newest first; today counts as soon as it is one. */
function schoolDays(today: string, count: number): string[] {
  const days: string[] = []
  for (let day = dayjs(today); days.length < count; day = day.subtract(1, 'day')) {
    // dayjs gives 0 for Sunday and 6 for Saturday, and both leave no remainder, so Monday to
    // Friday remain.
    if (day.day() % 6) days.push(day.format('YYYY-MM-DD'))
  }
  return days
}
