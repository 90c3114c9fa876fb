import type { AttachmentItem } from './attachments'
import type { Operations } from './operation'
import type { Identity, Place } from './records/types'
import type { School } from './school'

export type NoticeFamily = 'school' | 'campus' | 'class'
export type ReceiptKind = 'reading' | 'confirmation' | 'signature'

/** Whom a notice is for: one of the staff, or a child, for whom any of its parents answers. */
export interface Addressee {
  /** As the identities have it: the staff member's or the child's. */
  id: number
  userName: string
  /** 1 staff, 2 child. */
  identity: 1 | 2
}

/** What one addressee owes the publisher. */
export interface Receipt extends Addressee {
  given: boolean
  time?: string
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

const audiences = { school: 'staff', campus: 'everybody', class: 'families' } as const

/** School notices, campus bulletins and class notices: who publishes what to whom, and when. */
export class Notices {
  /** Newest first. */
  readonly #notices: Notice[] = []

  constructor(readonly school: School) {}

  publish({ to, family = 'class', audience = audiences[family], ...given }: NewNotice): Notice {
    const publisher = given.publisher ?? this.#leaderOf(Array.isArray(to) ? {} : to)
    const addressees = (Array.isArray(to) ? to : this.#addresseesIn(to, audience)).filter(
      ({ id, identity }) => identity !== 1 || id !== publisher.id,
    )
    const notice: Notice = {
      id: this.school.nextId(),
      family,
      publisher,
      title: given.title ?? '明天的安排',
      content: given.content ?? '请提前十分钟到校。',
      attachments: given.attachments ?? [],
      receipt: given.receipt ?? 'reading',
      sent: false,
      sendTime: given.sendTime ?? this.school.time(),
      repeat: given.repeat,
      receipts: [],
    }
    this.#notices.unshift(notice)
    const send = () => this.#send(notice, addressees)
    if (notice.sendTime > this.school.time()) this.school.at(notice.sendTime, send)
    else send()
    return notice
  }

  find(id: number | undefined, family?: NoticeFamily): Notice | undefined {
    return this.#notices.find(notice => notice.id === id && (family ?? notice.family) === notice.family)
  }

  /** What an identity owes: a teacher for himself, a parent for each child of the account that is addressed. */
  receiptsOf(notice: Notice, identity: Identity): Receipt[] {
    const own = this.school.directory.accounts
      .find(({ userId }) => userId === identity.userId)!
      .identities()
      .filter(one => one.identity === identity.identity && (one.identity === 2 || one.id === identity.id))
    return notice.receipts.filter(({ id, identity }) =>
      own.some(one => one.id === id && one.identity === identity),
    )
  }

  /** The identities that read what an addressee gets: a child's are its parents. */
  readersOf({ id, identity }: Addressee): Identity[] {
    const { directory } = this.school
    if (identity === 2) return directory.parentsOf({ studentId: id })
    const member = directory.staffMember(id)
    return member ? [directory.teacher(member)] : []
  }

  /** Rings and stays on the to-do list until `school.todos.done(notice.id, reader)`. */
  remind({ id, family, receipt, title, publisher }: Notice, addressees: Addressee[]): void {
    const { name, menuKey, todo, page } = noticeFamilies[family]
    const to = addressees.flatMap(addressee => this.readersOf(addressee))
    const openPage = `${page}?id=${id}`
    this.school.messages.send({ to, title: name, body: title, openPage, menuKey })
    for (const reader of to) this.school.todos.done(id, reader)
    if (receipt === 'reading') return
    this.school.todos.add({
      to,
      id,
      type: todo,
      pagePath: openPage,
      name: title,
      userName: publisher.userName,
    })
  }

  #send(notice: Notice, addressees: Addressee[]): void {
    notice.sent = true
    notice.receipts = addressees.map(addressee => ({ ...addressee, given: false }))
    this.remind(notice, addressees)
  }

  #leaderOf(place: Place): Identity {
    const { directory } = this.school
    const [leader] = place.classId
      ? directory.holders('classTeacher', { classId: place.classId })
      : directory.holders('head', place)
    return leader
  }

  #addresseesIn(place: Place, audience: 'everybody' | 'staff' | 'families'): Addressee[] {
    const { directory } = this.school
    const staff = audience === 'families' ? [] : directory.staffIn(place)
    const children = audience === 'staff' ? [] : directory.studentsIn(place)
    return [
      ...staff.map(({ id, userName }) => ({ id, userName, identity: 1 as const })),
      ...children.map(({ studentId, userName }) => ({ id: studentId, userName, identity: 2 as const })),
    ]
  }

  readonly operations: Operations = {}
}
