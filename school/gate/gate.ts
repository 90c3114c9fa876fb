/*
 * Shows parents the camera records of their child at the school gate for one day. The operation
 * settles which child and day are meant, passages fetches the records, and toRow turns each into
 * the row that is sent.
 */
import dayjs from 'dayjs'
import type { Office } from '../office/office'
import { refuse, type Operations } from '../office/operation'
import { gatePictureOf } from '../office/gate-pictures'
import { cameraAt, type GateRecords, type Passage } from '../records/gate'
import type { Student } from '../records/types'

interface GateRow {
  userName: string
  snapAddr: string
  cameraName: string
  snapTime: string
  temperature: string
  /** Missing when the camera saw nobody's face. */
  realTimePicVO?: { imgUrl: string }
}

/** The school gate, as parents look at it. */
export class Gate {
  constructor(
    private readonly office: Office,
    private readonly records: GateRecords,
  ) {}

  /** What the cameras took of a child on a day, earliest first. */
  passages(student: Student, day: string): GateRow[] {
    return this.records.passages(student, day).map(passage => toRow(student, passage))
  }

  readonly operations: Operations = {
    'api-atschool/getSchoolStateList': ({ account, identity, fields }) => {
      const personCode = fields.text('person_code') || identity.personCode
      // The code is looked up only among the account's own children, so that of any other child
      // finds nobody and is refused below. Without a person_code the present identity's own is
      // used.
      const child = this.office.directory.childrenOf(account).find(one => one.personCode === personCode)
      const day = fields.text('time')
      if (!dayjs(day).isValid()) refuse('日期不正确')
      return this.passages(child ?? refuse('只能查看自己孩子的在校情况'), day)
    },
  }
}

/**
 * An address is given for arrivals only. Without a seen face the spread adds nothing, so the
 * picture's key is absent rather than empty.
 */
function toRow({ userName, sex }: Student, { way, time, temperature, faceSeen }: Passage): GateRow {
  const arrives = way === 'in'
  return {
    userName,
    snapAddr: arrives ? '学校南门' : '',
    cameraName: cameraAt(way),
    snapTime: time,
    temperature,
    ...(faceSeen && {
      realTimePicVO: { imgUrl: gatePictureOf(sex === 1 ? 'boy' : 'girl', way, time) },
    }),
  }
}
