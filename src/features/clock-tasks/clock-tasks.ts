import type { Id } from '@/common/types'

export const routes = {
  list: 'pages_clockIn/tea_clock/clockList',
  templates: 'pages_clockIn/tea_clock/addhomework',
  editor: 'pages_clockIn/tea_clock/Createfeedback',
  recipients: 'pages_clockIn/tea_clock/select_manage_new',
  task: 'pages_clockIn/stu_clock/submitCase',
  clockIn: 'pages_clockIn/stu_clock/clockIn',
} as const

/** What is asked for. */
export const kinds = { tap: 1, pictures: 2, video: 3, recording: 4, text: 5, number: 6 } as const

const kindNames = ['手动', '图片', '视频', '录音', '文字']

export function kindName(kind: number | string): string {
  return kindNames[Number(kind) - 1] ?? '数字'
}

/** How late one may clock in again. */
export const again = { never: 0, sameDay: 1, always: 2 } as const

export interface ClockCategoryItem {
  /** "全部" has none. */
  id?: Id
  title: string
}

/** One task in a list. */
export interface ClockTaskItem {
  id: Id
  title: string
  content?: string
  /** Who published it, by name and by identity. */
  userName?: string
  identityId?: Id
  createTime?: string
  className?: string
  /** Days that have run, and all of them. */
  ttDays: number
  ccDays: number
  /** 1: it has a window and figures. */
  storeType?: number
  storeStartTime?: string
  storeEndTime?: string
  /** 0 not begun, 1 under way, then over. */
  status: number
  /** Who has clocked in today and who has not. */
  ttNum?: number
  nnNum?: number
  percentage?: number
  /** Of the child, today: 0 not yet, 1 done; anything else where nothing is due. */
  studentStatus?: number
}

export interface ClockTaskDetail {
  title: string
  userName: string
  startDate: string
  endDate: string
  /** 1: nobody sees what others have handed in. */
  see: number | string
  content: string
  type: number | string
  /** When one can clock in, each day. */
  startTime: string
  endTime: string
  ttDays: number
  ccDays: number
  resubmitType?: number | string | null
  storeList?: ClockDayItem[] | null
}

export interface ClockDayItem {
  id: Id
  /** "03月05日" */
  time: string
  /** 1 today, 2 past, else still to come. */
  type: number | string
  /** 1: the child has clocked in; 0: not. */
  status?: number | string | null
  /** Children who have clocked in, and all of them. */
  ttNum?: number
  ccNum?: number
}

/** What one person has handed in on one day. */
export interface ClockEntryItem {
  id: Id
  name: string
  attachmentList?: { fileUrl: string }[] | null
  content?: string | null
}

export interface ClockLists {
  trueList?: ClockEntryItem[] | null
  offList?: ClockEntryItem[] | null
}

export const dayTypes = { today: 1, past: 2 } as const

/** Where today stands in the strip, −1 where it doesn't. Its text would not tell one year from another. */
export function todayIndex({ storeList }: ClockTaskDetail): number {
  return storeList?.findIndex(({ type }) => Number(type) === dayTypes.today) ?? -1
}

/** "07:00至21:00"; nothing for a task without hours. */
export function windowText({ startTime, endTime }: ClockTaskDetail, between = '至'): string | undefined {
  return startTime && endTime ? `${startTime}${between}${endTime}` : undefined
}
