import type { Addressee } from '../office/audience'
import type { Identity } from '../records/types'

/** Lists that everybody joins; all other categories are forms. */
export const solitaire = 11

export const questionTypes = { text: 1, number: 2, single: 3, multiple: 4, pictures: 5, videos: 6 } as const

export interface Question {
  /** Its place, from 1: answers name it by this. */
  number: number
  title: string
  type: number
  options: string[] | null
  required: 0 | 1
  /** 1: takes several answers from one person. */
  isAdd: 0 | 1
  description: string | null
}

export interface Answer {
  number: number
  value: string | number | null
}

/** What somebody has handed in for a form. */
export interface Commit {
  id: number
  contents: Answer[]
  createTime: string
  /** 0 stands, 1 sent back. */
  status: 0 | 1
  reason: string
  /** 1: the publisher has looked at it. */
  readStatus: 0 | 1
}

/** A question as the app holds it, with what has been put in. */
interface DraftQuestion {
  valueList?: { submitData?: unknown }[]
}

export interface TermRecipient extends Addressee {
  commit?: Commit
  /** What the app keeps of a form that is not handed in yet. */
  draft?: DraftQuestion[]
  /** In the draft: one parent may hand in what the other has begun. */
  draftFiles?: number[]
  /** Of a list that everybody joins: grows with each who does. */
  joined?: number
  /** Has opened it. */
  opened?: boolean
}

/** What a publisher sends, with the names under which it travels. */
export interface TermSettings {
  name: string
  description: string
  /** "2026-09-01 08:00:00" */
  startDateTime: string
  endDateTime: string
  /** 1: a master, of which a form is made on each chosen day. */
  loop: 0 | 1
  /** "0" for every day, else weekdays as "1,3": 1 is Monday. */
  loopDay: string
  /** Days for which each form of a master stays open. */
  endLimit?: number
  /** "08:00:00", when each of them opens. */
  startTime?: string
  /** "2026-09-01 18:00:00", when the first of them closes. */
  endTime?: string
  toGradeNums: number[]
  toClassIds: number[]
  /** Keys of single people. */
  toStudentIds: string[]
  contents: Question[]
}

export interface Term extends TermSettings {
  id: number
  /** Category: 11 is a list that everybody joins. */
  type: number
  publisher: Identity
  /** When it was published. */
  createTime: string
  /** The day for which a master's `endTime` is given. */
  windowDay: string
  /** 3 deleted, 4 stopped. */
  halted?: 3 | 4
  /** Has been told to its recipients. */
  announced: boolean
  /** None of a master. */
  recipients: TermRecipient[]
  /** Of which it was made. */
  master?: Term
  /** The questions as each account has last got them, by its telephone. */
  readAs: Map<string, Question[]>
}

export interface NewTerm extends Partial<TermSettings> {
  publisher: Identity
  type?: number
}

/** An answer that was sent back is owed again. */
export function isAnswered({ commit, joined }: TermRecipient): boolean {
  return commit?.status === 0 || joined !== undefined
}
