import { grouped, ranked } from '../office/grouped'
import { type ClassLifeRecords, type Score, sumsOf, type WantedScores } from '../records/class-life'
import type { Student } from '../records/types'

/** One child among the others of its class. */
export interface Standing {
  student: Student
  /** Its points in the span that was asked for. */
  total: number
  /** 1 is the best; children with as many points share a place. */
  rank: number
}

/** A class by points, best first. What a group got counts for no single child. */
export function standingsOf(
  records: ClassLifeRecords,
  students: Student[],
  wanted: Omit<WantedScores, 'studentId' | 'groupId'>,
): Standing[] {
  const scores = grouped(records.scores(wanted), ({ student }) => student)
  const totals = students.map(student => ({ student, total: sumsOf(scores.get(student) ?? []).total }))
  return ranked(totals, 'total')
}

/** What a child got, one entry for each type of comment; the latest comes first. */
export function groupsOf(scores: Score[]) {
  return [...grouped(scores, ({ type }) => type.id).values()].map(given => {
    const [{ type, teacher }] = given as [Score, ...Score[]]
    return {
      assessmentId: type.id,
      assessmentImg: type.assessmentImg,
      assessmentName: type.assessmentName,
      assessmentType: type.assessmentType,
      score: sumsOf(given).total,
      num: given.length,
      userName: teacher.userName,
    }
  })
}
