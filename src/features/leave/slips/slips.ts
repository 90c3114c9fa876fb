import type { Id } from '@/common/types'
import { leaveState } from '@/components/verdict/leave-state'

/** A leave slip: a fixed set of fields and one approver, beside the forms that the school defines. */
export interface LeaveSlip {
  id: Id
  studentName: string
  studentId?: Id
  /** 1 sick leave, anything else other reasons. */
  leaveType: Id
  /** 2 a night away from the dormitory, anything else a leave with times. */
  normalLeave: Id
  /** The reason. */
  title: string
  createTime: string
  leaveStartTime?: string
  leaveEndTime?: string
  teacherName?: string
  status: Id
  approvalOpinion?: string
  approvalTime?: string
  classIds?: { gradeName: string; className: string }
  isYesOrNoHeadmaster?: string
  /** "yes": the reader may decide. */
  isHeadmaster?: string
}

export interface LeaveCodeItem {
  classCode: Id
  className: string
}

export const dormitoryNote = '（当前类别默认请假到次日00:00）'
export const defaultApprover = '默认班主任'

export const typeWord = (code: unknown) => (Number(code) === 1 ? '病假' : '事假')
export const isDormitory = (code: unknown) => Number(code) === 2
export const categoryWord = (code: unknown) => (isDormitory(code) ? '宿舍请假' : '正常请假')

const told = ['title', 'leaveType', 'normalLeave', 'leaveStartTime', 'leaveEndTime'] as const

/** Whether a slip says what was sent; one for the night gets its times from the service. */
export const isAsSent = (slip: LeaveSlip, sent: Partial<LeaveSlip>) =>
  told.every(name => sent[name] === undefined || String(slip[name]) === String(sent[name]))

/** What is neither waiting nor agreed reads as refused. */
export function slipState(status: unknown): { text: string; colour: string } {
  if (Number(status) === 1) return { text: '审批中', colour: leaveState(0).colour }
  return Number(status) === 2
    ? { text: '审批通过', colour: leaveState(1).colour }
    : { text: '审批拒绝', colour: leaveState(2).colour }
}
