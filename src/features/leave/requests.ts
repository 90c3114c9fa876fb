import type { Id } from '@/common/types'
import type { FollowUp } from '@/components/verdict/leave-state'
import type { FlowPerson } from './flow'

/** A request that was filed, as the lists show it. */
export interface LeaveCommit extends FollowUp {
  id: Id
  /** What it is called: the title of its form. */
  fixedFormwork: string
  status: number
  /** Of staff: the second level's decision; 0 also where one level is enough. */
  status2?: number | null
  /** Who decides on the second level, as far as the service says so. */
  two?: FlowPerson[] | null
  /** 1 leave, 2 report, 5 make-up clock-in. */
  modelType: number
  commitTime: string
  matter?: string
  startTime?: string
  endTime?: string
  reject?: string
  reportFlag?: number
  className?: string
  userName?: string
}

/** Besides leaves and punches that are made up for, of which there is more to say. */
export function isReport({ modelType }: LeaveCommit): boolean {
  return ![1, 5].includes(Number(modelType))
}

/** The state that counts: once the first level has agreed, that of the second, if there is one. */
export function stateCode({ status, status2, two }: LeaveCommit): number {
  const goesOn = Number(status) === 1 && (two?.length || Number(status2))
  return Number(goesOn ? status2 : status)
}

/** How far the report of a leave is; nothing while there is none, or none any more. */
function reportState({ reportId, reportType }: LeaveCommit): number | undefined {
  return reportId == null || Number(reportType) === 3 ? undefined : Number(reportType)
}

/** What an applicant still owes for a leave that was agreed to on condition of a report. */
export function owedReport(leave: LeaveCommit): string {
  const state = reportState(leave)
  if (state === undefined) return '另需提交一份报备'
  return state === 2 ? '报备被驳回，需要重新提交' : '已提交报备'
}

/** The same on the leave's own page, with the word of the button that leads on. */
export function reportLine(leave: LeaveCommit, isApplicant: boolean): { text: string; button: string } {
  const state = reportState(leave)
  if (state === undefined) return { text: '需要提交一份报备', button: isApplicant ? '立即提交' : '未提交' }
  if (state !== 2) return { text: '已提交一份报备', button: '查看报备' }
  return { text: '需要重新提交一份报备', button: isApplicant ? '查看报备' : '被驳回待重新提交' }
}
