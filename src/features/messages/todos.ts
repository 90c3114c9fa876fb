/*
 * Turns a waiting item into what can be shown of it: a title and a list of labelled facts. The
 * number in `type` picks the facts: leave and homework have their own, the other types share the
 * date of publication.
 */
import type { BacklogItem } from '@/common/types'
import type { FactLine } from '@/components/FactLines.vue'
import type { FollowUp } from '@/components/verdict/leave-state'

/** What waits for somebody, with the fields that its kind has. */
export interface TodoItem extends BacklogItem, FollowUp {
  name?: string
  content?: string
  creationDate?: string
  reject?: string
  /** Of homework: 1 pictures, 2 video, 3 text, 4 sound. */
  releaseType?: number
  startTime?: string
  endTime?: string
  /** Of leave: 1 shows reason and times, 4 shows nothing. */
  leaveType?: number
  fixedFormwork?: string
  className?: string
  userName?: string
  reason?: string
  status?: number
  reportFlag?: number | boolean
  /** 1: of staff. */
  userFlag?: number
}

export const leaveType = 1
const homeworkType = 2

/**
 * Leave (1) has no entry, so a lookup by its type gives undefined.
 */
export const typeTabs: Record<number, { text: string; colour: string }> = {
  2: { text: '同步训练', colour: '#f94242' },
  3: { text: '信息收集', colour: '#0db99d' },
  4: { text: '接龙', colour: '#ff944f' },
  5: { text: '打卡', colour: '#d26714' },
  6: { text: '校园公告', colour: '#2f9bdd' },
  7: { text: '校内通知', colour: '#0083ee' },
  8: { text: '班级通知', colour: '#5a5fb9' },
}

const submissions = ['不需提交', '图片', '视频', '文字', '音频']

export function titleOf({ type, name, content }: TodoItem): string | undefined {
  return Number(type) === homeworkType ? content : name
}

export function factsOf(item: TodoItem): FactLine[] {
  const { creationDate, releaseType, endTime } = item
  const type = Number(item.type)
  // Leave of any other `leaveType` gets an empty list.
  if (type === leaveType) return Number(item.leaveType) === 1 ? leaveFacts(item) : []
  const refusal: FactLine = { name: '驳回理由', text: item.reject, look: 'refused' }
  if (type === homeworkType) {
    // `releaseType` is the position in the list: 3 gives 文字. A missing one becomes NaN and, like
    // an unknown number, falls back to 不需提交.
    const submission = submissions[Number(releaseType)] ?? submissions[0]
    return [{ name: '提交类型', text: submission }, { name: '截止时间', text: endTime }, refusal]
  }
  const published: FactLine = { name: '发布于', text: creationDate }
  // Types 6 and up get the date alone: 4 yields two lines, 7 yields one.
  return type < 6 ? [published, refusal] : [published]
}

/**
 * The refusal has a text only at status 2; a `reject` that comes with another status is held back.
 */
function leaveFacts({ reason, startTime, endTime, status, reject }: TodoItem): FactLine[] {
  return [
    { name: '请假事由', text: reason, look: 'first' },
    { name: '开始时间', text: startTime },
    { name: '结束时间', text: endTime },
    { name: '驳回理由', text: Number(status) === 2 ? reject : undefined, look: 'refused' },
  ]
}
