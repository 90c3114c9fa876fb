import type { Id } from '@/common/types'

/** 1 praise; whatever else is to be improved. */
export type CommentKind = number

/** All that a child got by one type of comment. */
export interface ScoreGroup {
  assessmentId: Id
  assessmentImg: string
  assessmentName: string
  assessmentType: CommentKind
  score: number | string
  /** How often. */
  num: number
  /** Who gave it; read where it was only once. */
  userName?: string
}

export interface ScoreEntry {
  assessmentType: CommentKind
  score: number | string
  assessmentName: string
  userName?: string
}

export function isPraise(kind: CommentKind): boolean {
  return Number(kind) === 1
}

/** "+3", "-2": the sign says the kind, whichever way the service writes the points. */
export function signedPoints(kind: CommentKind, score: number | string): string {
  return (isPraise(kind) ? '+' : '-') + wholePoints(score)
}

/** Without sign and fraction. */
export function wholePoints(score: number | string | null | undefined): number {
  return Math.abs(Math.trunc(Number(score) || 0))
}
