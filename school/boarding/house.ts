import type { Office } from '../office/office'
import { refuse } from '../office/operation'
import { dice } from '../records/gate'
import type { LeaveRecords } from '../records/leave'
import type { Identity, Student } from '../records/types'

export interface Floor {
  fId: number
  floor: string
  schoolId: number
}

export interface Dormitory {
  id: number
  schoolId: number
  floorId: number
  /** Without the word "宿舍". */
  dormName: string
  /** How many places it has. */
  users: number
  /** 0 while nobody looks after it. */
  managerId: number
}

/** 1 there, 2 missing, 3 on leave. */
export type SignStatus = 1 | 2 | 3

/** A boarder's day: `id` names both, so that none of them has to be kept. */
export interface BoardingDay {
  id: number
  student: Student
  signStatus: SignStatus
  /** "06:42:10"; empty when nobody saw the child. */
  snapTime: string
}

const places = 6

/** The boarding house: who sleeps where, and who was there on a day. */
export class BoardingHouse {
  readonly floors: Floor[] = []
  readonly dormitories: Dormitory[] = []
  /** Where each boarder sleeps, by the student's id. */
  readonly beds = new Map<number, Dormitory>()
  /** What somebody set by hand, by the day's id. It holds against what was known then, as in the roll. */
  readonly #corrections = new Map<number, { signStatus: SignStatus; despite: SignStatus }>()

  constructor(
    private readonly office: Office,
    private readonly leave: LeaveRecords,
  ) {
    this.#furnish(office.classes.grade3class1.schoolId)
  }

  dormitory(id: number | undefined, schoolId: number): Dormitory {
    return (
      this.dormitories.find(dormitory => dormitory.id === id && dormitory.schoolId === schoolId) ??
      refuse('宿舍不存在或已被删除')
    )
  }

  members(dormitory: Dormitory): Student[] {
    return this.office.directory.students.filter(({ studentId }) => this.beds.get(studentId) === dormitory)
  }

  boarders(students: Student[]): Student[] {
    return students.filter(({ studentId }) => this.beds.has(studentId))
  }

  /** Gives somebody a bed, and takes the one that they had. */
  place(student: Student, dormitory: Dormitory): void {
    const others = this.members(dormitory).filter(member => member !== student)
    if (others.length >= dormitory.users) refuse(`${dormitory.dormName}宿舍已住满`)
    this.beds.set(student.studentId, dormitory)
  }

  supervisors(schoolId: number): Identity[] {
    return this.office.directory.holders('dormitory', { schoolId })
  }

  day(student: Student, day: string): BoardingDay {
    const id = student.studentId * 1e8 + Number(day.replaceAll('-', ''))
    const known = this.#known(student, day)
    const correction = this.#corrections.get(id)
    const signStatus = correction?.despite === known.signStatus ? correction.signStatus : known.signStatus
    return { id, student, signStatus, snapTime: signStatus === 1 ? known.snapTime : '' }
  }

  /** Boarders are counted by the device at their door when they get up. */
  #known(student: Student, day: string): Pick<BoardingDay, 'signStatus' | 'snapTime'> {
    const some = dice(`${student.personCode} ${day} boarding`)
    const snap = `06:${String(30 + some(30)).padStart(2, '0')}:${String(some(60)).padStart(2, '0')}`
    const time = `${day} ${snap}`
    const away = this.leave.ofStudent(student.studentId, `${day} 07:00`, `${day} 08:00`)
    // Leave may also be given to a child that has got up there.
    const isHome = away && away.approveTime <= time
    const seen = some(14) > 0 && !isHome && time <= this.office.time()
    return { signStatus: away ? 3 : seen ? 1 : 2, snapTime: seen ? snap : '' }
  }

  correct(id: number, signStatus: SignStatus): void {
    const day = String(id % 1e8).replace(/^(....)(..)/, '$1-$2-')
    this.#corrections.set(id, { signStatus, despite: this.#known(this.studentOf(id), day).signStatus })
  }

  /** The student whose day this is. */
  studentOf(dayId: number): Student {
    const student = this.office.directory.student(Math.floor(dayId / 1e8))
    return student && this.beds.has(student.studentId) ? student : refuse('该学生不在宿舍名单中')
  }

  /** Two houses, one for the girls and one for the boys; every third child of the school sleeps there. */
  #furnish(schoolId: number): void {
    const { directory } = this.office
    const supervisors = this.supervisors(schoolId)
    for (const [house, sex] of [
      [1, 2],
      [2, 1],
    ] as const) {
      const boarders = directory
        .studentsIn({ schoolId })
        .filter(student => student.sex === sex && student.number % 3 === 1)
      for (let storey = 1; storey <= 3; storey++) {
        const fId = this.office.nextId()
        this.floors.push({ fId, floor: `${house}号楼${'一二三'[storey - 1]}层`, schoolId })
        for (let door = 1; door <= 3; door++) {
          const dormitory: Dormitory = {
            id: this.office.nextId(),
            schoolId,
            floorId: fId,
            dormName: `${house}-${storey}0${door}`,
            users: places,
            // The last floor is new: nobody looks after it yet.
            managerId: storey === 3 ? 0 : (supervisors[(storey + sex) % supervisors.length]?.id ?? 0),
          }
          this.dormitories.push(dormitory)
          for (const student of boarders.splice(0, places - 1)) this.beds.set(student.studentId, dormitory)
        }
      }
    }
  }
}
