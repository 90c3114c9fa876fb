import type { Id } from '@/common/types'

/** A request for leave, as the attendance service tells it. */
export interface LeaveRequest {
  id: Id
  user_name: string
  status: number | string
  /** `null`: the reader may not decide. */
  bnt?: 1 | null
  create_time?: string
  fixed_formwork?: string
  start_time?: string
  End_time?: string
  reason?: string
}

/** By their codes. */
export const requestStates = [
  { text: '审核中', colour: '#4b95f3' },
  { text: '通过', colour: '#0bc99d' },
  { text: '驳回', colour: '#f9a54d' },
  { text: '撤销', colour: '#999999' },
]
