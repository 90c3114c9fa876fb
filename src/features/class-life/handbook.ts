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

export interface PodiumPlace {
  /** 1, 2 or 3. */
  place: number
  /** What the place is called. */
  label: string
  /** Nobody stands there without it. */
  person?: { name: string; image?: string; figure: string; own: boolean }
}

/** The list is best first, the places come as they stand on the screen. */
export function podiumOf<T extends Pupil>(
  ownId: string,
  list: readonly T[] = [],
  figureOf: (pupil: T) => string,
  places: readonly [place: number, label: string][],
): PodiumPlace[] {
  return places.map(([place, label]) => {
    const pupil = list[place - 1]
    const person = pupil && {
      name: pupil.identityName,
      image: pupil.identityImg,
      figure: figureOf(pupil),
      own: String(pupil.identityId) === ownId,
    }
    return { place, label, person }
  })
}
