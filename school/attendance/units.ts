import { refuse } from '../office/operation'
import { type Directory, within } from '../records/directory'
import type { Identity, Place } from '../records/types'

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

/** A unit as a page names it; refuses whoever has no business there. */
export function placeAsked(
  directory: Directory,
  identity: Identity,
  type: number,
  id: number | undefined,
  days: string[],
): Place {
  const { schoolId } = identity
  const units = unitsOf(directory, identity)
  // A child may have changed its class since: the former one still has its days there.
  const had = (unit: Unit) =>
    days.some(day => directory.studentsIn(unit, day).some(({ studentId }) => studentId === id))
  if (type === 0 && units.some(had)) return { studentId: id }
  const grade = id === undefined ? undefined : { schoolId, gradeNum: id }
  const asked: Place | undefined = [undefined, directory.class(id), grade, { schoolId }][type]
  const isOwn =
    asked && units.some(unit => within(asked, unit, ['schoolId', 'gradeNum', 'classId', 'studentId']))
  return isOwn ? asked : refuse('没有查看该考勤统计的权限')
}
