import type { Id } from '@/common/types'

export interface Grouping {
  id: Id
  groupName: string
}

/** What a group got as a whole; its children keep their own points. */
export interface ScoredGroup {
  id: Id
  /** Of the grouping that it belongs to. */
  groupId: Id
  groupDetailName: string
  groupDetailTos?: unknown[] | null
  groupDetailToList?: { userName: string }[] | null
  groupScoreList?: { assessmentType: number; score: number | string }[] | null
}

export interface GroupMember {
  avatar?: string | null
  userName: string
  stuNo?: Id | null
  goodScore?: number | string | null
  badScore?: number | string | null
}
