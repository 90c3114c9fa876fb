import type { Office } from '../office/office'
import { type Call, refuse } from '../office/operation'
import type { SchoolClass, Subject } from '../records/types'

export interface Lesson {
  place: SchoolClass
  subject: Subject
}

/** The class and the subject that a teacher's page is about; refuses what somebody does not teach there. */
export function lessonOf(
  { identity }: Call,
  { directory }: Office,
  classId: number | undefined,
  subjectId: number | undefined,
): Lesson {
  const place = directory.class(classId)
  const subject = directory.subjectsTaughtBy(identity, classId).find(taught => taught.subjectId === subjectId)
  return place && subject ? { place, subject } : refuse('只能点评自己任教的班级和科目')
}
