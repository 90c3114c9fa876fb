import { rowsOf } from '@/common/api/as-agreed'
import type { Id } from '@/common/types'
import { type AttendanceCount, classNameOf } from './counts'

/** Whom figures are about: 1 a class, 2 a grade, 3 the school, whatever else one student. */
export interface Unit {
  type: number
  id?: Id
}

/** One of the units that somebody may look at. */
export interface StatisticsRole {
  type: number | string
  userName: string
  classId?: Id
  gradeNum?: Id
  schoolId?: Id
  studentId?: Id
}

export interface StatisticsRoles {
  userBeanList?: StatisticsRole[] | null
  restType?: number | string
}

export interface StatisticsAnswer {
  /** What the rows are: 0 students, 1 classes, 2 grades. */
  type: number | string
  restType?: number | string
  CountData?: AttendanceCount[] | null
  DataDetail?: AttendanceCount[] | null
}

/** A whole or one of its parts, as cards of one list. */
export interface CountEntry {
  count: AttendanceCount
  isWhole: boolean
}

/** The same with its lists as they are drawn. */
export const readStatistics = ({ type, restType, CountData, DataDetail }: StatisticsAnswer) => ({
  partType: Number(type),
  restType,
  whole: rowsOf(CountData),
  parts: rowsOf(DataDetail),
})

export function unitOf({ type, classId, gradeNum, schoolId, studentId }: StatisticsRole): Unit {
  return { type: Number(type), id: { 1: classId, 2: gradeNum, 3: schoolId }[Number(type)] ?? studentId }
}

/** The unit that a counter was read on. */
export function unitOfCount(type: number, { id, gradeNum, schoolId }: AttendanceCount): Unit {
  return { type, id: { 2: gradeNum, 3: schoolId }[type] ?? id }
}

export const isStudent = ({ type }: Unit) => ![1, 2, 3].includes(type)

/** What the figures of a whole are called, by the kind of its parts. */
export function nameOfWhole(partType: number, count: AttendanceCount): string {
  return [classNameOf(count), count.gradeName, '全校'][partType] ?? ''
}

export function nameOfPart(partType: number, count: AttendanceCount): string {
  const { signTime, userName, gradeName } = count
  return (partType < 0 ? signTime : [userName, classNameOf(count), gradeName][partType]) ?? ''
}
