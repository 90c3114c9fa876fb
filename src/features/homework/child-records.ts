import type { Id } from '@/common/types'

/** One homework of the child, in the lists of its family. */
export interface ChildRecord {
  id: Id
  /** 1 set in the app, 2 written down by a teacher. */
  type: number | string
  title: string
  subject: string
  createTime: string
}

/** How homework was handed in, by the service's codes; whatever else comes is late. */
const states = ['未提交', '已提交', '补交'] as const

export function childState(code: unknown): (typeof states)[number] {
  return states[Number(code)] ?? '补交'
}

export const childStates = states

/** A family's periods. The service has two codes for each: 1 to 3, and 2 to 4. */
export const childPeriods = ['本周', '本月', '本学期'] as const
