import type { Id } from '@/common/types'

/** What one student reached. Figures come as numbers or their texts. */
export interface Summary {
  avg?: number | string
  med?: number | string
  studentScore?: number | string
  studentRank?: string
}

export interface SubjectResult {
  subjectId: Id
  subjectName: string
  score?: number | string | null
  maxScore?: number | string | null
  rank?: string | null
  /** The teacher's remark. */
  comment?: string | null
}

export interface WholeExam {
  summary: Summary
  subjects: SubjectResult[]
}

export const levels = ['A', 'B', 'C', 'D', 'E'] as const
export type Level = (typeof levels)[number]

export interface OneSubject {
  subject: SubjectResult
  summary: Summary
  maxScore: number
  history: { createTime: string; score?: number | string | null }[]
  /** How many of the class reached each level, and which one the student did. */
  class: Partial<Record<Level | 'remark', number | string | null>>
}

export const numberOf = (figure: unknown) => Number(figure) || 0

/** How much of the full marks was reached, in percent; 0 where nobody knows them. */
export function percentOf(score: unknown, maxScore: unknown): number {
  return numberOf(maxScore) && (100 * numberOf(score)) / numberOf(maxScore)
}

export const wholePercentOf = (score: unknown, maxScore: unknown) => Math.trunc(percentOf(score, maxScore))
