import type { Id } from '@/common/types'
import { sent } from '@/common/utils/answers'
import { tip } from '@/common/utils/tip'
import { leaveState } from '@/components/verdict/leave-state'
import type { Page } from '@/platform/screen'
import type { LeaveFamily } from './family'

export interface Verdict {
  /** 1 agrees, 2 refuses, 3 withdraws. */
  status: 1 | 2 | 3
  reject?: string
  /** 1: agreed on condition of a report. */
  reportFlag?: 0 | 1
  reportModelId?: Id
  reportTitle?: string
}

/** Decides on a request, or takes it back; whoever has left by then reads how it ended. */
export async function settle({ calls }: Pick<LeaveFamily, 'calls'>, page: Page, id: Id, verdict: Verdict) {
  await sent(calls.SelLeaveCommitRevoke({ data: { id: [id], ...verdict }, message: '提交中' }))
  if (page.closed) void tip.success(leaveState(verdict.status).text)
}
