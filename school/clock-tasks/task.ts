import type { AttachmentItem } from '../office/attachments'
import type { Identity, Place, SchoolClass, Student } from '../records/types'

/** What is asked for: 1 nothing, 2 pictures, 3 a video, 4 a recording, 5 a text, 6 a number. */
export type ClockKind = 1 | 2 | 3 | 4 | 5 | 6

/** How late one may clock in again: on the same day, or at any time. */
export type Again = 'sameDay' | 'always'

/** A time of day, "08:05", both exclusive. */
export interface ClockWindow {
  startTime: string
  endTime: string
}

export interface ClockTask {
  id: number
  publisher: Identity
  title: string
  content: string
  categoryId: number
  kind: ClockKind
  /** The families see each other's. */
  shared: boolean
  again?: Again
  window: ClockWindow
  /** Families that still owe it are reminded then: "20:00". */
  remindTime: string
  createTime: string
  students: Student[]
  /** At least one, in their order. */
  days: ClockDay[]
}

export interface ClockDay {
  id: number
  task: ClockTask
  /** "2026-09-01" */
  date: string
  /** One a child. */
  entries: ClockEntry[]
}

/** What one child does on one day. */
export interface ClockEntry {
  id: number
  day: ClockDay
  student: Student
  /** In which the child was asked. */
  class: SchoolClass
  done: boolean
  files: Pick<AttachmentItem, 'id' | 'fileUrl'>[]
  content: string
}

type Terms = Omit<ClockTask, 'id' | 'students' | 'days'>

export interface NewClockTask extends Partial<Terms> {
  to: Place | Student[]
  /** First and last day; from today on for three days without them. */
  start?: string
  end?: string
  /** 1 Monday to 7 Sunday; every day without it. */
  weekdays?: number[]
}
