import type { Id } from '@/common/types'

/** One of the questions about how a child does at home. */
export interface FeedbackQuestion {
  /** In a new questionnaire the question's; in a sheet that was sent, that of its answer. */
  id: Id
  title: string
  /** 1 to 5 stars; 0 or nothing before one is given. */
  result?: number
}

export interface FeedbackSheet {
  id: Id
  createTime: string
  /** 2: the parents ask the teachers to keep an eye on the child. */
  type: number
  /** The child; only teachers read it. */
  userName?: string
}

/** From one star to five. */
export const attitude = ['加油', '中等', '及格', '良好', '优秀'] as const
