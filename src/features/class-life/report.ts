import type { Id } from '@/common/types'
import type { CommentKind } from './points'

/** How a class did in one subject over a period. */
export interface ClassReport {
  bonusScore?: number | string
  minusScore?: number | string
  fineStudent?: { studentName: string; studentImg?: string; lastWeekFineStudent?: string }
  fineGroup?: { groupName: string; lastWeekFineGroup?: string }
  fineSingle?: { assessmentName: string; assessmentImg: string; lastWeekFineAssessmentName?: string }
  fineAdvance?: { studentName: string; studentImg?: string; title?: string }
  /** `type` 1 is no praise. */
  fineStringComment?: { type: number; title: string }
}

/** One comment that was given. */
export interface GivenComment {
  assessmentImg?: string
  assessmentType: CommentKind
  score: number | string
  assessmentName: string
  createTime: string
  teacherName: string
  userName: string
}

export interface RankingKind {
  className: string
  /** 1 students, 2 groups, 3 comments, 4 progress, 5 students who have got no comment yet. */
  classCode: Id
}

/** A row of any ranking: each has its own fields. */
export interface Ranked {
  isIndex?: number | string
  avatar?: string
  userName?: string
  groupName?: string
  score?: number | string
  advanceNum?: number | string
  identityId?: Id
  classId?: Id
  assessmentImg?: string
  assessmentName?: string
  num?: number
  personalScoreList?: { userName: string; num: number }[] | null
}
