import type { Id } from '@/common/types'
import type { ScoreGroup } from './points'

/** A subject in which the child is commented on. */
export interface ScoreObject {
  /** Missing for all of them together. */
  classCode?: Id
  className: string
}

/** How a child did this week, in one subject or in all. */
export interface ScoreOverview {
  studentName: string
  studentImg?: string
  className: string
  /** Per cent of the comments that were praise. */
  percentage: number
  score: number | string
  ranking: number | string
  numberPeople: number | string
  PersonalScoreList?: ScoreGroup[]
  /** One tile for each subject: its points and its name. */
  objList?: { classCode: Id; createdBy: number | string; remarks: string }[]
}
