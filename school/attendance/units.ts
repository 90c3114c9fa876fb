import { refuse } from '../office/operation'
import type { Directory } from '../records/directory'
import type { Identity, Place, SchoolClass, Student } from '../records/types'

/** What figures are asked for: 0 one student, 1 a class, 2 a grade, 3 the school. */
export interface Unit extends Place {
  type: 0 | 1 | 2 | 3
  userName: string
}

/** The classes whose roll an identity may read. */
export function classesWatchedBy(directory: Directory, identity: Identity): SchoolClass[] {
  return directory.holdsPost(identity, 'attendance')
    ? directory.classesIn({ schoolId: identity.schoolId })
    : directory.classesSeenBy(identity)
}

/** What the statistics offer somebody, the widest first: a class teacher who leads the grade has both. */
export function unitsOf(directory: Directory, identity: Identity): Unit[] {
  const { schoolId, gradeNum, gradeName = '', classId, className = '', id, userName } = identity
  if (identity.identity === 2) return [{ type: 0, userName, schoolId, studentId: id }]
  const wholeSchool = directory.holdsPost(identity, 'head') || directory.holdsPost(identity, 'attendance')
  const units: (Unit | false)[] = [
    wholeSchool && { type: 3, userName: '全校', schoolId },
    identity.isGradeLeader === 1 && { type: 2, userName: gradeName, schoolId, gradeNum },
    classId !== undefined && { type: 1, userName: gradeName + className, schoolId, gradeNum, classId },
  ]
  return units.filter(unit => unit !== false)
}

/** The students of a unit, as a page names it; refuses whoever has no business there. */
export function studentsOf(
  directory: Directory,
  identity: Identity,
  type: number,
  id: number | undefined,
): Student[] {
  const { schoolId } = identity
  const place = { 1: { classId: id }, 2: { gradeNum: id }, 3: {} }[type] ?? { studentId: id }
  const students = id === undefined && type !== 3 ? [] : directory.studentsIn({ schoolId, ...place })
  const units = unitsOf(directory, identity)
  const within = (student: Student) =>
    units.some(unit =>
      (['gradeNum', 'classId', 'studentId'] as const).every(
        key => unit[key] === undefined || unit[key] === student[key],
      ),
    )
  return students.length && students.every(within) ? students : refuse('没有查看该考勤统计的权限')
}
