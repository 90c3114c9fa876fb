import { api } from '@/common/api/api'
import type { Id } from '@/common/types'
import { type CommentKind, isPraise } from './points'

/** What a teacher can say with one tap. */
export interface CommentType {
  id: Id
  assessmentName: string
  assessmentType: CommentKind
  /** What one use of it counts, as the service writes it. */
  assessmentScore: number | string
  assessmentImg: string
  /** Set on the teacher's own ones: only those can be changed. */
  createBy?: Id | null
}

export interface KindTab {
  text: string
  num: 0 | 1
}

/** The other kind is a reminder while one gives it, and stands as "待改进" in lists and reports. */
export const givenKinds: readonly KindTab[] = [
  { text: '表扬', num: 1 },
  { text: '提醒', num: 0 },
]
export const keptKinds: readonly KindTab[] = [
  { text: '表扬', num: 1 },
  { text: '待改进', num: 0 },
]

/** Lists of students name them in one of these ways. */
export interface CommentedStudent {
  studentId?: Id
  identityId?: Id
  classId?: Id
  userName?: string | null
  /** What it had when it was chosen. */
  totalScore?: number | string
}

/** As the service writes it. */
export function plainScore({ assessmentScore }: CommentType): string {
  return String(assessmentScore ?? '')
}

/** "+2"; what is to be improved bears its own sign. */
export function signedScore(type: CommentType): string {
  return (isPraise(type.assessmentType) ? '+' : '') + plainScore(type)
}

export function askCommentTypes(assessmentType: 0 | 1) {
  return api.getAssessment<CommentType[]>({ data: { assessmentType }, message: '查询中' })
}

/** Each of the students gets each of the comments. */
export function commentStudents(
  students: CommentedStudent[],
  types: CommentType[],
  subjectId: Id,
  kind: 0 | 1,
) {
  const entries = students.flatMap(({ studentId, identityId, classId }) =>
    types.map(({ id, assessmentScore }) => ({
      identityId: studentId ?? identityId,
      classId,
      subjectId,
      assessmentId: id,
      assessmentType: kind,
      score: assessmentScore,
    })),
  )
  const data = { is_type: 'InteractiveClass_RollCall', personalScoreListInfo: JSON.stringify(entries) }
  return api.addPersonalScore({ data, message: '点评中' })
}
