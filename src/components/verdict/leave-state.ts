import type { Id } from '@/common/types'

/** The report that may follow a leave, as the leave's own record has it. */
export interface FollowUp {
  reportId?: Id | null
  reportType?: number | null
}

const leaveStates = [
  { text: '审批中', colour: '#4b95f3' },
  { text: '已同意', colour: '#0bc99d' },
  { text: '已驳回', colour: '#f9a54d' },
  { text: '已撤销', colour: '#999' },
] as const

/** A state by its code, for `StateTag`; an unknown one still waits. */
export function leaveState(code: unknown): (typeof leaveStates)[number] {
  return leaveStates[Number(code)] ?? leaveStates[0]
}

/** How far the report is that a leave was agreed on, as approvers read it. */
export function awaitedReport({ reportId, reportType }: FollowUp): string {
  if (reportId == null || Number(reportType) === 3) return '未提交报备'
  return Number(reportType) === 0 ? '报备已提交' : '已提交报备'
}

/** What an approver decides: the leave or, once that is agreed, the report that waits in its place. */
export function awaitedId({ id, reportId, reportType }: FollowUp & { id: Id }): Id {
  return reportId != null && reportType != null && Number(reportType) === 0 ? reportId : id
}
