import type { AttachmentItem, Id } from '@/common/types'
import { api } from '@/common/api/api'
import { dataOf } from '@/common/utils/answers'
import { checkUnchanged, type LoadedRecord } from '@/components/use-record'
import { kinds } from './homework'

/** One child's work for one homework, with what was handed in and what the teacher made of it. */
export interface StudentWork {
  id: Id
  studentName: string
  course?: string | null
  createUser?: string
  taskName: string
  content?: string
  /** What the teacher has given along. */
  teacheReleaseTaskList?: { fileNameT: string; filePathT: string }[]
  endTime: string
  releaseType: number | string
  homeworkStatus: number | string
  enclosureList?: AttachmentItem[]
  submitContent?: string
  /** Stars. */
  level?: number | null
  comment?: string | null
  /** Why it was sent back. */
  reason?: string | null
}

/** One of those whom the teacher goes through. */
export interface SubmittedRow {
  /** Of the child's work. */
  detailNo: Id
  userName: string
  studentId: Id
  /** 1: proposed to the school as excellent. */
  isSuperior?: number
}

export const states = { owed: 0, submitted: 1, read: 2, rejected: 3, excellent: 4, missed: 5 } as const

export async function loadWork(id: Id | undefined, message?: string): Promise<StudentWork> {
  const call = api.getStudentTaskDesc<StudentWork>({ data: { id }, method: 'get', message })
  return { ...(await dataOf(call)), id: id! }
}

export const newState = '作业状态已变化，请核对后再操作'

/** Before a verdict or a new version. */
export function checkWork(work: LoadedRecord<StudentWork>): Promise<void> {
  return checkUnchanged(
    work,
    ({ homeworkStatus, enclosureList, submitContent, level, comment, reason }) => {
      const files = enclosureList?.map(({ id }) => id)
      return [homeworkStatus, files, submitContent, level, comment, reason]
    },
    newState,
  )
}

export const stateOf = ({ homeworkStatus }: StudentWork) => Number(homeworkStatus)
/** Whatever is not known asks for a recording. */
export const kindOf = ({ releaseType }: StudentWork) => Math.min(Number(releaseType), kinds.sound)

/** Until the teacher has closed it, the family may hand it in again. */
export function isOpen(work: StudentWork): boolean {
  return ([states.owed, states.submitted, states.rejected] as number[]).includes(stateOf(work))
}

/** How far the work is, as its family or its teacher reads it. */
export function stateText(work: StudentWork, isOwn: boolean): string | undefined {
  switch (stateOf(work)) {
    case states.submitted:
      return isOwn && kindOf(work) !== kinds.none ? '已提交' : undefined
    case states.missed:
      return isOwn && kindOf(work) !== kinds.none ? '超时未提交' : undefined
    case states.read:
      return '已批阅'
    case states.rejected:
      return isOwn ? '被驳回' : '已驳回'
    case states.excellent:
      return isOwn ? '被评优' : '已评优'
  }
}

export const stateColours = ['#0bc99d', '#f9a54d', '#4b95f3', '#ff4d4f', '#ffb400', '#999'] as const
