/*
 * Keeps the page paths and the lookups by name that the care tests share. The lookups search the
 * school's own data, so ids need not be written into a test.
 */
import type { School } from '../../school/school'

export const pages = {
  home: 'pages_study/trusteeship/apply/index',
  course: 'pages_study/trusteeship/apply/courseDetail',
  counts: 'pages_study/trusteeship/apply/courseCount',
  order: 'pages_study/trusteeship/order/orderDetail',
  dropOut: 'pages_study/trusteeship/apply/dropOutAndLeave',
  teacher: 'pages_study/trusteeship/management/index',
  lesson: 'pages_study/trusteeship/management/classdetails',
  exchanges: 'pages_study/trusteeship/management/adjustment/adjustmentList',
  exchange: 'pages_study/trusteeship/management/adjustment/classdetails',
}

/**
 * The exclamation mark only quiets the compiler: a misspelt name gives undefined and fails at its
 * first use.
 */
export const courseOf = ({ care }: School, wanted: string) =>
  care.courses.find(({ name }) => name === wanted)!

/** What a preview of this course is opened with, for the child with this name. */
export function previewOf(school: School, course: string, studentName: string) {
  // With an unknown name the destructuring throws right here.
  const { studentId } = school.directory.students.find(({ userName }) => userName === studentName)!
  return { courseId: courseOf(school, course).id, studentId, studentName }
}
