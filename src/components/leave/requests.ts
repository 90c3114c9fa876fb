import type { Id } from '@/common/types'

/** A request that was filed, as the lists show it. */
export interface LeaveCommit {
  id: Id
  /** What it is called: the title of its form. */
  fixedFormwork: string
  status: number
  /** Of staff: the second level's decision. */
  status2?: number
  /** 1 leave, 2 report, 5 make-up clock-in. */
  modelType: number
  commitTime: string
  matter?: string
  startTime?: string
  endTime?: string
  reject?: string
  reportFlag?: number
  reportId?: Id | null
  reportType?: number | null
  className?: string
  userName?: string
}

export const leaveStates = [
  { text: '审批中', colour: '#4b95f3' },
  { text: '已同意', colour: '#0bc99d' },
  { text: '已驳回', colour: '#f9a54d' },
  { text: '已撤销', colour: '#999' },
] as const

/** A state by its code; an unknown one still waits. */
export function leaveState(code: unknown): (typeof leaveStates)[number] {
  return leaveStates[Number(code)] ?? leaveStates[0]
}

/** The state that counts: of the second level, once it has decided. */
export function stateCode({ status, status2 }: Pick<LeaveCommit, 'status' | 'status2'>): number {
  return Number(status2) || Number(status)
}

/** What an applicant still owes for a leave that was agreed to on condition of a report. */
export function owedReport({ reportId, reportType }: LeaveCommit): string {
  if (reportId == null || Number(reportType) === 3) return '另需提交一份报备'
  return Number(reportType) === 2 ? '报备被驳回，需要重新提交' : '已提交报备'
}
