import dayjs from 'dayjs'
import { gatePictureOf } from './gate-pictures'
import { refuse, type Operations } from '../office/operation'
import type { Student } from '../records/types'
import type { School } from '../school'

/** Older pictures are cleared away. */
const keptDays = 60

type Way = 'in' | 'out'

interface GateRecord {
  userName: string
  snapAddr: string
  cameraName: string
  /** "2026-09-01 07:42:10" */
  snapTime: string
  temperature: string
  /** Missing when the camera saw nobody's face. */
  realTimePicVO?: { imgUrl: string }
}

/** The cameras at the school gate: who came and went, and when. */
export class Gate {
  constructor(private readonly school: School) {}

  /** What they took of a child on a day, earliest first. */
  passages(student: Student, day: string): GateRecord[] {
    const weekday = dayjs(day).day()
    const oldest = dayjs(this.school.today()).subtract(keptDays, 'day').format('YYYY-MM-DD')
    if (weekday === 0 || weekday === 6 || day < oldest) return []
    const some = dice(`${student.personCode} ${day}`)
    const passages: [Way, minute: number][] = [
      ['in', 7 * 60 + 28 + some(26)],
      ['out', 16 * 60 + 20 + some(30)],
    ]
    // On Wednesdays the children may go home for lunch.
    if (weekday === 3)
      passages.splice(1, 0, ['out', 11 * 60 + 45 + some(10)], ['in', 13 * 60 + 20 + some(15)])
    return passages
      .map(([way, minute]) => {
        const snapTime = dayjs(day).startOf('day').add(minute, 'minute').add(some(60), 'second')
        return this.#record(student, way, snapTime.format('YYYY-MM-DD HH:mm:ss'), some)
      })
      .filter(({ snapTime }) => snapTime <= this.school.time())
  }

  #record(
    { userName, sex }: Student,
    way: Way,
    snapTime: string,
    some: (sides: number) => number,
  ): GateRecord {
    const arrives = way === 'in'
    const faceSeen = some(8) > 0
    return {
      userName,
      snapAddr: arrives ? '学校南门' : '',
      cameraName: arrives ? '南门入口摄像头' : '南门出口摄像头',
      snapTime,
      temperature: `${(36.2 + some(6) / 10).toFixed(1)}℃`,
      ...(faceSeen && {
        realTimePicVO: { imgUrl: gatePictureOf(sex === 1 ? 'boy' : 'girl', way, snapTime) },
      }),
    }
  }

  readonly operations: Operations = {
    'api-atschool/getSchoolStateList': ({ account, identity, fields }) => {
      const personCode = fields.text('person_code') || identity.personCode
      const own = this.school.directory.guardians.filter(guardian => guardian.account === account)
      const child = own.find(({ student }) => student.personCode === personCode)?.student
      const day = fields.text('time')
      if (!dayjs(day).isValid()) refuse('日期不正确')
      return this.passages(child ?? refuse('只能查看自己孩子的在校情况'), day)
    },
  }
}

/** Throws that fall the same way each time the same day is looked at. */
function dice(seed: string): (sides: number) => number {
  let state = [...seed].reduce((sum, letter) => (Math.imul(sum, 31) + letter.charCodeAt(0)) >>> 0, 7)
  return sides => {
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0
    return Math.floor((state / 2 ** 32) * sides)
  }
}
