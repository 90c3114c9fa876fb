import type { Id } from '@/common/types'
import type { ScoreFeedItem } from './Barrage.vue'
import type { CommentKind } from './points'

/** What the handbook reads about a child's week, section by section. */

export interface ChildWeek {
  studentImg?: string
  studentName: string
  score: number | string
  ranking: number | string
  average: number | string
}

export interface Echelon {
  ValueList: number[]
  titleList: string[]
  text?: string
  /** The child's place in `titleList`. */
  scoreValue: number | string
}

export interface DailyPerformance {
  title?: string
  /** Monday to Sunday. */
  scoreList: number[]
  averageList: number[]
}

export interface Percentage {
  score: number | string
  subtract: number | string
  title?: string
  List?: { assessmentName: string; assessmentType: CommentKind }[]
}

export interface Pupil {
  identityId?: Id
  identityImg?: string
  identityName: string
}

export interface Scoreboard {
  /** Best first. */
  rankingList?: (Pupil & { score: number | string })[]
  PersonalScoreList?: ScoreFeedItem[]
  SameColumnNum?: number | string
  SameColumn?: { title: string; list: Pupil[] }[]
  title?: string
}

export interface Advance {
  AdvanceList?: (Pupil & { advanceNum: number | string })[]
  PersonalScoreList?: ScoreFeedItem[]
  title?: string
}
