import { rowsOf } from '@/common/api/as-agreed'
import type { Id } from '@/common/types'

/** One child on one day, or one child's leave: both stand in the roll's tabs. */
export interface RollRow {
  /** Of the day's record; leaves have none. */
  signId?: Id
  studentId: Id
  userName?: string | null
  /** The leave that the child is on. */
  leaveId?: Id | null
  /** 1 arrived, 2 late, 4 on leave. */
  state1?: number | string | null
  morningStartTime?: string | null
  morningStartTemperature?: string | number | null
  morningEndTime?: string | null
  afternoonStartTime?: string | null
  afternoonStartTemperature?: string | number | null
  afternoonEndTime?: string | null
  /** A leave's: 1 sick. */
  leave_type?: number | string
}

export interface RollAnswer {
  SigInData?: RollRow[] | null
  StudentLeaveData?: RollRow[] | null
}

/** 1 the morning, 2 the afternoon. */
export type Half = 1 | 2

const namesOfHalf = {
  1: ['morningStartTime', 'morningStartTemperature', 'morningEndTime'],
  2: ['afternoonStartTime', 'afternoonStartTemperature', 'afternoonEndTime'],
} as const

const isState = (row: RollRow, ...states: number[]) => states.includes(Number(row.state1))

/** A list for each tab: all, arrived, not signed in, late, on leave. Whoever was late has also arrived. */
export function sortRoll({ SigInData, StudentLeaveData }: RollAnswer, half: Half): (readonly RollRow[])[] {
  const all = rowsOf(SigInData)
  const [arrival] = namesOfHalf[half]
  const hasArrived = (row: RollRow) => Boolean(row[arrival]) || isState(row, 1, 2)
  return [
    all,
    all.filter(hasArrived),
    all.filter(row => !hasArrived(row) && !isState(row, 4)),
    all.filter(row => isState(row, 2)),
    rowsOf(StudentLeaveData),
  ]
}

/** Arrival, temperature and departure in words. */
export function factsOf(row: RollRow, half: Half) {
  const [arrival, temperature, departure] = namesOfHalf[half].map(name => row[name])
  return [
    arrival || (isState(row, 1, 2) ? '手动校准' : undefined),
    temperature && `${temperature}℃`,
    departure,
  ] as const
}
