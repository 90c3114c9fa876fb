import type { Office } from '../office/office'
import { gatePictureOf } from '../office/gate-pictures'
import { refuse, type Call, type Operations } from '../office/operation'
import { cameraAt, type GateRecords, type Passage } from '../records/gate'
import type { Identity, Student } from '../records/types'
import { genderOf, isWoman, type PickUps } from './pick-ups'

/** The half days by their hours; `over` is when nobody is expected any more. */
const halves = [
  { begin: '00', end: '12', over: '12' },
  { begin: '12', end: '24', over: '18' },
] as const
type Half = (typeof halves)[number]

interface Counts {
  signedIn: number
  notSignedIn: number
}

/** When the children of a kindergarten came and went, and with whom. */
export class SignIns {
  constructor(
    private readonly office: Office,
    private readonly gate: GateRecords,
    private readonly pickUps: PickUps,
  ) {}

  #passages(student: Student, day: string, { begin, end }: Half): Passage[] {
    return this.gate
      .passages(student, day)
      .filter(({ time }) => `${day} ${begin}` <= time && time < `${day} ${end}`)
  }

  /** Whoever hasn't been there is missing `since` the half day began, or only when it is over. */
  #isMissed(day: string, half: Half, since: 'begin' | 'over'): boolean {
    return this.gate.isSchoolDay(day) && `${day} ${half[since]}` <= this.office.time()
  }

  #counts(
    student: Student,
    days: string[],
    asked: readonly Half[],
    since: 'begin' | 'over' = 'over',
  ): Counts {
    const counts = { signedIn: 0, notSignedIn: 0 }
    for (const day of days) {
      for (const half of asked) {
        if (this.#passages(student, day, half).length) counts.signedIn++
        else if (this.#isMissed(day, half, since)) counts.notSignedIn++
      }
    }
    return counts
  }

  #days({ fields }: Call): string[] {
    return this.gate.knownDays(fields.text('startTime'), fields.text('endTime'))
  }

  #children(identity: Identity): Student[] {
    const { directory } = this.office
    return directory.classesSeenBy(identity).flatMap(one => directory.studentsIn(one))
  }

  /** What the cameras took, latest first. */
  #snapshots(student: Student, passages: Passage[]) {
    return passages.toReversed().map(passage => {
      const { way, time, faceSeen } = passage
      const person = this.pickUps.with(student, passage)
      const child = student.sex === 1 ? 'boy' : 'girl'
      const relationship = person?.relationship ?? '家人'
      return {
        image: person?.image ?? '',
        relationship,
        date: time.slice(0, 10),
        time: time.slice(11, 16),
        cameraName: cameraAt(way),
        imgUrl: faceSeen
          ? gatePictureOf(`${child}-${isWoman(relationship) ? 'woman' : 'man'}`, way, time)
          : '',
      }
    })
  }

  /** One half day: who came when. */
  #halfDay(children: Student[], day: string, half: Half, latestFirst: boolean) {
    const rows = children.map(student => ({
      ...this.#row(student),
      snapTime: this.#passages(student, day, half)
        .at(half === halves[0] ? 0 : -1)
        ?.time.slice(11, 16),
    }))
    const came = rows
      .filter(({ snapTime }) => snapTime)
      .sort((a, b) => a.snapTime!.localeCompare(b.snapTime!))
    const missing = rows.filter(({ snapTime }) => !snapTime)
    return {
      signedIn: came.length,
      notCheckedIn: this.#isMissed(day, half, 'begin') ? missing.length : 0,
      listMap: [...(latestFirst ? came.reverse() : came), ...missing],
    }
  }

  #row(student: Student) {
    const provinceList = this.pickUps.of(student).map(({ relationship }) => relationship)
    return { studentId: student.studentId, studentName: student.userName, provinceList }
  }

  readonly operations: Operations = {
    'api-baby/selStatistics': call => {
      const { fields, identity } = call
      const children = this.#children(identity)
      const half = halves[Number(fields.number('status')) - 1]
      if (half)
        return this.#halfDay(children, fields.text('startTime'), half, fields.number('sortSnapTime') === 2)

      const days = this.#days(call)
      const key = fields.has('sortNotSignedIn') ? 'notSignedIn' : 'signedIn'
      const leastFirst = [fields.number('sortSignedIn'), fields.number('sortNotSignedIn')].includes(2)
      const listMap = children
        .map(student => ({ ...this.#row(student), ...this.#counts(student, days, halves) }))
        .sort((a, b) => (leastFirst ? a[key] - b[key] : b[key] - a[key]))
      return {
        signedIn: sum(listMap.map(({ signedIn }) => signedIn)),
        notCheckedIn: sum(listMap.map(({ notSignedIn }) => notSignedIn)),
        listMap,
      }
    },
    'api-baby/selStatisticsDetails': call => {
      const { fields, identity } = call
      const studentId = fields.number('studentId')
      const student =
        this.#children(identity).find(child => child.studentId === studentId) ??
        refuse('只能查看自己班级的孩子')
      const half = halves[Number(fields.number('status')) - 1]
      const asked = half ? [half] : halves
      const days = this.#days(call)
      const { signedIn, notSignedIn } = this.#counts(student, days, asked, half && 'begin')
      const passages = days.flatMap(day => asked.flatMap(one => this.#passages(student, day, one)))
      return {
        signedIn,
        notCheckedIn: notSignedIn,
        title: `${this.office.directory.classNameOf(student.classId)} 接送签到记录`,
        listMap: this.#snapshots(student, passages).map(
          ({ date, time, relationship, cameraName, imgUrl }) => ({
            data: {
              time: date,
              gender: genderOf(student),
              userName: student.userName,
              snapTime: time,
              relationship,
              cameraName,
              imgUrl,
            },
          }),
        ),
      }
    },
    'api-baby/selSnapshot': ({ account, identity, fields }) => {
      const personCode = fields.text('personCode') || identity.personCode
      const child =
        this.office.directory.childrenOf(account).find(one => one.personCode === personCode) ??
        refuse('只能查看自己孩子的接送记录')
      const day = fields.text('snapTime')
      const month = day.slice(0, 7)
      const timeDateList = this.gate.knownDays(`${month}-01`, `${month}-31`).flatMap(date => {
        const { signedIn, notSignedIn } = this.#counts(child, [date], halves)
        return signedIn || notSignedIn ? { date, status: signedIn ? 1 : 0 } : []
      })
      const signedIn = timeDateList.filter(({ status }) => status).length
      return {
        timeDateList,
        signedIn,
        notCheckedIn: timeDateList.length - signedIn,
        snapMap: this.#snapshots(child, this.gate.passages(child, day)),
      }
    },
  }
}

const sum = (numbers: number[]) => numbers.reduce((total, number) => total + number, 0)
