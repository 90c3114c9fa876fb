import dayjs from 'dayjs'
import type { Office } from '../office/office'
import type { GateRecords } from '../records/gate'
import type { LeaveRecords } from '../records/leave'
import type { Identity, Student } from '../records/types'

const lessonsBegin = '07:52'

/** Who was at school, who came late and who was on leave. */
export class Attendance {
  constructor(
    private readonly office: Office,
    private readonly leave: LeaveRecords,
    private readonly gate: GateRecords,
  ) {
    office.cards.fill('AttendanceStatistics', identity => ({ CountData: [this.#card(identity)] }))
  }

  /** To a teacher the last school day of their classes, to a parent the child's last four weeks. */
  #card(identity: Identity) {
    const { directory } = this.office
    const isParent = identity.identity === 2
    const classes = directory.addressableClasses(identity)
    const students = isParent
      ? directory.studentsIn({ studentId: identity.id })
      : (classes.length ? classes : [identity]).flatMap(({ schoolId, classId }) =>
          directory.studentsIn({ schoolId, classId }),
        )
    const states = schoolDays(this.office.today(), isParent ? 20 : 1).flatMap(day =>
      students.map(student => this.#stateOf(student, day)),
    )
    const count = (kind: string) => states.filter(state => state === kind).length
    const leavePeopleNum = count('leave')
    const present = states.length - leavePeopleNum
    return {
      leavePeopleNum,
      latePeopleNum: count('late'),
      lackPeopleNum: 0,
      attendanceRate: states.length ? ((100 * present) / states.length).toFixed(1) : '0',
    }
  }

  #stateOf(student: Student, day: string): 'leave' | 'late' | 'present' {
    if (this.leave.ofStudent(student.studentId, day)) return 'leave'
    const [arrival] = this.gate.passages(student, day)
    return arrival && arrival.time.slice(11, 16) > lessonsBegin ? 'late' : 'present'
  }
}

/** The newest first; today counts as soon as it is one. */
function schoolDays(today: string, count: number): string[] {
  const days: string[] = []
  for (let day = dayjs(today); days.length < count; day = day.subtract(1, 'day')) {
    if (day.day() % 6) days.push(day.format('YYYY-MM-DD'))
  }
  return days
}
