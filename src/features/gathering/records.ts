import type { AttachmentItem, Id } from '@/common/types'

/** The category of lists that everybody joins; all others are forms. */
export const solitaire = 11

export const isSolitaire = (category: unknown) => Number(category) === solitaire

export const questionTypes = { text: 1, number: 2, single: 3, multiple: 4, pictures: 5, videos: 6 } as const

/** The kinds of lists, as the service numbers them. */
export const listKinds = { open: 0, answered: 1, published: 2, ofSchool: 3, ended: 4, masters: 5 } as const

/** One question of a form. */
export interface FillItem {
  /** Its place, from 1: answers name it by this. */
  number: Id
  title: string
  type: Id
  /** Answers name an option by its place, from 0. */
  options?: string[] | null
  /** 1 or 0. */
  required: Id
  /** 1: whoever answers may add further instances of the answer. */
  isAdd?: Id
  description?: string | null
  typetext?: string
}

export interface OptionTypeItem {
  id: Id
  name: string
  value: string
}

export interface CategoryItem {
  id: Id
  name: string
  deletable?: boolean | number
  createBy?: Id
  icon?: string
}

/** A form as the lists have it. */
export interface TermRow {
  id: Id
  name: string
  type: Id
  status: Id
  createByName?: string
  startDateTime: string
  endDateTime: string
  description?: string | null
  commitCount?: Id
  needCommitCount?: Id
  commit?: { id: Id }
}

/** Somebody of the viewer's own who has to answer. */
export interface MyTermEntry {
  id: Id
  userId: Id
  userName: string
  /** A form: nothing until answered. A list: 1 joined, 0 not. */
  type: Id | null
}

/** A form as `termInfo` has it. */
export interface Term {
  name: string
  description?: string | null
  status: Id
  startDateTime: string
  endDateTime: string
  createByName: string
  /** Of whom the answer is. */
  identityName?: string
  identityClassName?: string
  endLimit?: Id | null
  loop?: Id
  /** "0" for every day, or weekdays as "1,3": 1 is Monday. */
  loopDay?: string | null
  startTime?: string | null
  endTime?: string | null
  toGradeNums?: Id[] | null
  toClassIds?: Id[] | null
  toStudentIds?: string[] | null
  selectedStu?: string[] | null
  myTerm?: MyTermEntry[]
  commit?: { id: Id } | null
}

/** A list that everybody joins, as `SelChainsDetails` has it. */
export interface Chains {
  ChainsData: {
    status: Id
    title: string
    content?: string | null
    createTime: string
    endTime: string
    userName: string
  }
  ClassList?: { id: Id; className: string }[]
  myTerm?: MyTermEntry[]
  /** 1: the asker takes part. */
  noCall?: Id
  ChainsStoreData?: { userName: string }[]
  /** 1: the asker has joined. */
  type?: Id
}

export interface GatherAnswer {
  number: Id
  value: Id | null
  attachment?: AttachmentItem[]
}

/** How the places of the app call a task's state. */
export interface TermState {
  /** In lists. */
  row?: string
  /** On the page of a task. */
  head: string
  colour: string
  /** Why it can't be answered any more, or not yet. */
  closed?: string
  /** Why nobody is reminded. */
  silent?: string
}

const [green, red, grey] = ['#0bc99d', '#ff4d4f', '#999999']

export const termStates: Record<number, TermState | undefined> = {
  0: { row: '未开始', head: '未开始', colour: red, closed: '该任务还未开始', silent: '该任务未开始' },
  1: { row: '进行中', head: '收集中', colour: green },
  2: { row: '已结束', head: '已截止', colour: grey, closed: '该任务已截止', silent: '该任务已结束' },
  3: {
    row: '已删除',
    head: '已删除',
    colour: grey,
    closed: '该任务已被发布者删除',
    silent: '该任务已删除',
  },
  4: {
    row: '已停止',
    head: '已停止',
    colour: grey,
    closed: '该任务已被发布者停止',
    silent: '该任务已停止',
  },
}

export const isRunning = (status: unknown) => Number(status) === 1

export const gathering = '/pages_task/informationGathering'
