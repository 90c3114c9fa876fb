import { store } from '@/App/store'
import { api, type Call } from '@/common/api/api'
import type { AttachmentItem, Id } from '@/common/types'
import type { Tell } from '@/common/utils/answers'
import { tip } from '@/common/utils/tip'
import type { Route } from '@/platform/screen'

/** What one person owes a notice: the reader, or a child that the reader answers for. */
export interface Term {
  userId?: Id
  userName?: string
  given: boolean
  signature?: AttachmentItem
}

/** Somebody who has answered, or has not. */
export interface Answerer {
  userName: string
  signature?: AttachmentItem
}

interface NoticeText {
  title: string
  content: string
  /** "2026-09-01 08:05:00" */
  sendTime: string
  /** 1 to read, 2 to confirm, 3 to sign. */
  type: number
  releaseName: string
  attachments?: AttachmentItem[]
  /** 1: the reader has published it. */
  issuer?: number
}

export interface OpenNotice {
  text: NoticeText
  myTerm: Term[]
  /** By name, those who have answered and those who have not; some notices only count them. */
  answerers?: [Answerer[], Answerer[]]
  counts?: [number, number]
}

/** How a notice was opened: links of the service name whose receipt it is about. */
export type NoticeLink = Partial<Record<'id' | 'msg' | 'userId', string>>

/** School notices, class notices and bulletins are read and answered in the same way; this is where they differ. */
export interface Reading {
  route: Route
  calls: Record<'load' | 'submit' | 'remind', Call>
  /** What of the link opens the notice again after a new sign-in. */
  link(link: NoticeLink): NoticeLink
  asks(link: NoticeLink): Record<string, unknown>
  /** Goes out with each receipt. */
  submits?(link: NoticeLink): Record<string, unknown>
  /** Nothing when the answer holds no notice. */
  read(data: never): OpenNotice | undefined
  colon: '：' | ':'
  /** Files come below the publisher's name. */
  filesLast?: boolean
  picturesInline?: boolean
  loadFailed: Tell
  /** Nothing else can be done on a page without its notice. */
  leavesWithoutNotice?: boolean
  submitFailed: Tell
  /** Says so when a receipt has arrived. */
  thanks?: true
  /** The walk goes on with the answer, not with the notice as it then reads. */
  goesOnAtOnce?: boolean
  /** A given confirmation can be given again. */
  confirmsAgain?: boolean
  /** The reader can also answer beside the list of those who have not. */
  answersOnBothTabs?: boolean
  /** The walk can also go on without the receipts of several children. */
  skipsChildren?: boolean
}

interface ReceiptTerm {
  userId: Id
  userName: string
  /** 0 given. */
  isRead: number
  myAttachments?: AttachmentItem[]
}

/** A receipt of which the service says nothing is still to be given. */
const isGiven = (isRead: unknown) => String(isRead) === '0'

const toTerm = ({ userId, userName, isRead, myAttachments }: ReceiptTerm): Term => ({
  userId,
  userName,
  given: isGiven(isRead),
  signature: myAttachments?.[0],
})

const isPublisher = ({ issuer }: NoticeText) => Number(issuer) === 1

const byMessage = ({ msg }: NoticeLink) => ({ msg: msg ? 1 : undefined })

interface SchoolNoticeState extends NoticeText {
  isRead: number
  detailBean?: { attachments?: AttachmentItem[] }
  isReads?: { userName: string; attachments?: AttachmentItem[] }[]
  noReads?: Answerer[]
}

export const schoolNoticeReading: Reading = {
  route: 'pages_notice/campusAdministration/detail',
  calls: {
    load: api.getSchoolNoticeStateList,
    submit: api.submitSchoolNoticeDetail,
    remind: api.expediting,
  },
  link: ({ id }) => ({ id }),
  asks: () => ({}),
  read(text: SchoolNoticeState) {
    const own = { given: isGiven(text.isRead), signature: text.detailBean?.attachments?.[0] }
    const given = text.isReads?.map(({ userName, attachments }) => ({
      userName,
      signature: attachments?.[0],
    }))
    return {
      text,
      myTerm: isPublisher(text) ? [] : [own],
      answerers: [given ?? [], text.noReads ?? []],
    }
  },
  colon: '：',
  filesLast: true,
  loadFailed: tip.error,
  leavesWithoutNotice: true,
  submitFailed: tip.error,
  thanks: true,
  goesOnAtOnce: true,
  answersOnBothTabs: true,
}

interface ClassNoticeAnswer {
  classNotice?: NoticeText & {
    isReads?: { userName: string; attachmentsStudent?: AttachmentItem }[]
    noReads?: Answerer[]
  }
  myTerm?: ReceiptTerm[] | null
}

export const classNoticeReading: Reading = {
  route: 'pages_notice/classinform/teacher/lookinform',
  calls: {
    load: api.classNoticeDetail,
    submit: api.submitClassNoticeDetail,
    remind: api.classExpediting,
  },
  link: ({ id, msg, userId }) => ({ id, msg, userId }),
  asks: link => ({ ...byMessage(link), user_id: link.userId ?? store.userInfo?.id }),
  submits: byMessage,
  read({ classNotice: text, myTerm }: ClassNoticeAnswer) {
    if (!text) return undefined
    const given = text.isReads?.map(({ userName, attachmentsStudent }) => ({
      userName,
      signature: isPublisher(text) ? attachmentsStudent : undefined,
    }))
    return { text, myTerm: (myTerm ?? []).map(toTerm), answerers: [given ?? [], text.noReads ?? []] }
  },
  colon: '：',
  picturesInline: true,
  loadFailed: tip.error,
  submitFailed: tip.showNoneMessage,
  confirmsAgain: true,
  skipsChildren: true,
}

interface Bulletin extends NoticeText {
  isRead?: number
  notRead?: number
}

export const bulletinReading: Reading = {
  route: 'pages_notice/Campusbulletin/particulars',
  calls: {
    load: api.getCampusBulletinDetail,
    submit: api.submitAnnouncementDetail,
    remind: api.campusExpediting,
  },
  link: ({ id, msg, userId }) => ({ id, msg, userId }),
  asks: link => ({ ...byMessage(link), user_id: link.userId }),
  read(data: Bulletin | { announcement: Bulletin; myTerm?: ReceiptTerm[] }) {
    // Old bulletins come bare: they can be read, and nobody answers them.
    const bare = !('announcement' in data && data.announcement)
    const text = bare ? { ...(data as Bulletin), issuer: 0 } : data.announcement
    const myTerm = bare ? [] : (data.myTerm ?? []).map(toTerm)
    return { text, myTerm, counts: [text.isRead ?? 0, text.notRead ?? 0] }
  },
  colon: ':',
  loadFailed: tip.showNoneMessage,
  leavesWithoutNotice: true,
  submitFailed: tip.error,
  thanks: true,
}
