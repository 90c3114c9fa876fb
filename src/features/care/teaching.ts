import type { Id } from '@/common/types'
import { readTime } from '@/common/utils/dates'

/** A course or a lesson in a teacher's lists. */
export interface TeacherCourseRow {
  /** Of the course; in the lists of a day, of the lesson. */
  id: Id
  image?: string | null
  trusteeshipType: Id
  trusteeshipName: string
  startClass?: string | null
  weekTime?: string | null
  schoolName?: string | null
  courseNum?: number | null
  registered?: number | null
  studentNum?: number | null
}

/** A lesson in a course's schedule: "MM-DD", without a year. */
export interface CareLessonRow {
  id: Id
  courseName: string
  courseTime: string
}

const halfYear = 183 * 86_400_000

/** Whether a day without year is over (−1), today (0) or to come (1): in the year that brings it nearest. */
export function lessonMark(courseTime: string, now = new Date()): -1 | 0 | 1 | undefined {
  const today = new Date(now.getFullYear(), now.getMonth(), now.getDate())
  const days = [-1, 0, 1].flatMap(more => readTime(`${now.getFullYear() + more}-${courseTime}`) ?? [])
  const nearest = days.find(day => Math.abs(day.getTime() - today.getTime()) < halfYear)
  return nearest && (Math.sign(Math.round((nearest.getTime() - today.getTime()) / 3_600_000)) as -1 | 0 | 1)
}

/** Pictures stand at half the width, whatever size they bring along. */
export function halfWidthPictures(markup?: string | null): string {
  return (markup ?? '')
    .replace(/style="text-wrap: wrap;"/gi, '')
    .replace(/<img/gi, '<img style="width:50%;height:auto"')
}

const exchangeStates: Record<number, { text: string; colour: string }> = {
  1: { text: '申请中', colour: '#2b7de0' },
  2: { text: '已同意', colour: '#0bc99d' },
  3: { text: '已撤销', colour: '#999999' },
}
const refused = { text: '已驳回', colour: '#f9a54d' }
export const exchangeState = (status: unknown) => exchangeStates[Number(status)] ?? refused

export interface ExchangeItem {
  id: Id
  trusteeshipName: string
  status: Id
  createTime: string
  trusteeshipType: Id
  startClass?: string | null
  adjustUser: string
  beAdjustUser: string
}
