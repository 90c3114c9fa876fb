import { refuse } from '../office/operation'
import { type Directory, within } from '../records/directory'
import type { Identity, Place, Student } from '../records/types'

/** What figures are asked for: 0 one student, 1 a class, 2 a grade, 3 the school. */
export interface Unit extends Place {
  type: 0 | 1 | 2 | 3
  userName: string
}

/** What the statistics offer somebody, the widest first: a class teacher who leads the grade has both. */
export function unitsOf(directory: Directory, identity: Identity): Unit[] {
  const { schoolId, gradeNum, gradeName = '', classId, className = '', id, userName } = identity
  if (identity.identity === 2) return [{ type: 0, userName, schoolId, studentId: id }]
  const wholeSchool = directory.holdsPost(identity, 'head', 'attendance')
  const units: (Unit | false)[] = [
    wholeSchool && { type: 3, userName: '全校', schoolId },
    identity.isGradeLeader === 1 && { type: 2, userName: gradeName, schoolId, gradeNum },
    classId !== undefined && { type: 1, userName: gradeName + className, schoolId, gradeNum, classId },
  ]
  return units.filter(unit => unit !== false)
}

/** The students of a unit, as a page names it, if there are any; refuses whoever has no business there. */
export function studentsOf(
  directory: Directory,
  identity: Identity,
  type: number,
  id: number | undefined,
): Student[] {
  const { schoolId } = identity
  const grade = id === undefined ? undefined : { schoolId, gradeNum: id }
  const asked: Place | undefined = [directory.student(id), directory.class(id), grade, { schoolId }][type]
  const units = unitsOf(directory, identity)
  const isOwn =
    asked && units.some(unit => within(asked, unit, ['schoolId', 'gradeNum', 'classId', 'studentId']))
  return isOwn ? directory.studentsIn(asked) : refuse('没有查看该考勤统计的权限')
}
