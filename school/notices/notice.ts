import type { AttachmentItem } from '../office/attachments'
import type { Addressee } from '../office/audience'
import type { Identity, Place } from '../records/types'

export type NoticeFamily = 'school' | 'campus' | 'class'
export type ReceiptKind = 'reading' | 'confirmation' | 'signature'

/** What one addressee owes the publisher. */
export interface Receipt extends Addressee {
  given: boolean
  /** The picture of a signature. */
  signature?: AttachmentItem
}

/** Sends the notice again at the same time of day. */
export interface Repeat {
  /** Days, both within: "2026-09-01". */
  start: string
  end: string
  every: 'day' | 'week' | 'month'
}

export interface Notice {
  id: number
  family: NoticeFamily
  publisher: Identity
  title: string
  content: string
  /** Ids of attachments. */
  attachments: number[]
  receipt: ReceiptKind
  /** Waits for its `sendTime` while it is not. */
  sent: boolean
  sendTime: string
  repeat?: Repeat
  /** One an addressee; nobody owes any before the notice is sent. */
  receipts: Receipt[]
}

export interface NewNotice {
  /** Everybody in a place, or these. */
  to: Place | Addressee[]
  /** Who of a place: by default staff for school notices, families for class notices, all for bulletins. */
  audience?: 'everybody' | 'staff' | 'families'
  /** A class notice without it. */
  family?: NoticeFamily
  receipt?: ReceiptKind
  /** By default who leads the place. */
  publisher?: Identity
  title?: string
  content?: string
  attachments?: number[]
  /** Later than now: the notice waits for it. */
  sendTime?: string
  repeat?: Repeat
}

/** Who of a place gets a notice unless it says so. */
export const audiences = { school: 'staff', campus: 'everybody', class: 'families' } as const

/** What a family's messages, to-do items and links say. */
export const noticeFamilies = {
  school: {
    name: '校内通知',
    menuKey: 'SchoolNotice',
    todo: 7,
    page: '/pages_notice/campusAdministration/detail',
  },
  campus: {
    name: '校园公告',
    menuKey: 'CampusAnnouncement',
    todo: 6,
    page: '/pages_notice/Campusbulletin/particulars',
  },
  class: {
    name: '班级通知',
    menuKey: 'ClassNotice',
    todo: 8,
    page: '/pages_notice/classinform/teacher/lookinform',
  },
} as const
