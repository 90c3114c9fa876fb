import type { AttachmentItem, Id } from '@/common/types'
import { dayText } from '@/common/utils/date-tools'
import { addDays } from '@/common/utils/dates'

/**
 * Forms that the school describes and the app has never seen before: what they are made of, which
 * answers they need, and how the answers are sent.
 */

export interface LeaveOption {
  id: Id
  options: string
  /** Ticked, among check boxes. */
  selected?: boolean
}

/** The form that answers a field of type 7: a request of its own. */
export interface SubFormRecord {
  nesting: number
  leaveId: Id
}

export interface LeaveContent {
  id: Id
  title: string
  /** 1 drop-down, 2 date and time, 3 text, 4 attachments, 5 check boxes, 6 radio buttons, 7 a form of its own. */
  type: number
  required?: number
  /** Fields of one group stand on one card. */
  groupId?: Id
  /** 2 marks the start of the request, 3 its end. */
  fixedFormwork?: number
  /** Type 7: the model of the form within. */
  modelKeyId?: Id
  leaveOptionsList?: LeaveOption[]
  /** The same, from the service for staff. */
  teacherLeaveOptionsList?: LeaveOption[]
  /** The answer so far; of a drop-down the position of the choice. */
  value?: string | number | AttachmentItem[] | SubFormRecord
}

export interface LeaveResult {
  contentId: Id
  result: unknown
}

export function optionsOf(content: LeaveContent): LeaveOption[] {
  return content.teacherLeaveOptionsList ?? content.leaveOptionsList ?? []
}

export function isRequired({ required }: LeaveContent): boolean {
  return Number(required) === 1
}

/** The very records of the list, in groups by a field, each group where its first record stood. */
export function groupArr<T>(list: readonly T[], key: keyof T): T[][] {
  const groups = new Map<unknown, T[]>()
  for (const item of list) {
    const group = groups.get(item[key])
    if (group) group.push(item)
    else groups.set(item[key], [item])
  }
  return [...groups.values()]
}

/** A leave ends at 18:00: on the day it starts or, where that has passed by then, on the next. */
export function defaultEnd(now = new Date()): string {
  return `${addDays(dayText(now), now.getHours() < 18 ? 0 : 1)} 18:00`
}

/** "2026-09-01 08:00" both: the texts compare as the times do. */
export function endsBeforeItStarts(contents: readonly LeaveContent[]): boolean {
  const [start, end] = [2, 3].map(
    role => contents.find(({ type, fixedFormwork }) => type === 2 && Number(fixedFormwork) === role)?.value,
  )
  return Boolean(start && end && end < start)
}

/** Position of a drop-down's choice: a required one begins with its first option. */
export function chosenIndex(content: LeaveContent): number {
  return typeof content.value === 'number' ? content.value : isRequired(content) ? 0 : -1
}

/**
 * The answers of all fields in the order of the form, or nothing when a required one is missing.
 * `startInWords`: a start that is chosen from a list goes out as its text.
 */
export function answersOf(
  contents: readonly LeaveContent[],
  startInWords = false,
): LeaveResult[] | undefined {
  const results = contents.map(content => ({
    contentId: content.id,
    result: resultOf(content, startInWords),
  }))
  const complete = contents.every(
    (content, index) => !isRequired(content) || isGiven(content, results[index]!.result),
  )
  return complete ? results : undefined
}

function resultOf(content: LeaveContent, startInWords: boolean): unknown {
  const { type, value, fixedFormwork } = content
  if (type === 1) {
    const chosen = optionsOf(content)[chosenIndex(content)]
    return (startInWords && fixedFormwork === 2 ? chosen?.options : chosen?.id) ?? null
  }
  if (type === 4) return joined(Array.isArray(value) ? value : [])
  if (type === 5) return joined(optionsOf(content).filter(({ selected }) => selected))
  return value === undefined || value === '' ? null : value
}

function joined(items: { id: Id }[]): Id | null {
  if (!items.length) return null
  return items.length === 1 ? items[0]!.id : items.map(({ id }) => id).join(',')
}

function isGiven({ type }: LeaveContent, result: unknown): boolean {
  // A drop-down without any option cannot be answered, and must not lock the form.
  return type === 1 || (typeof result === 'string' ? result.trim() !== '' : result !== null)
}
