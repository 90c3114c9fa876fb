import dayjs from 'dayjs'
import type { AttachmentItem } from '../office/attachments'
import { childrenOf, chosenAddressees, chosenPlaces, staffKinds, staffOf } from './notice-range'
import { paged, refuse, type Call, type Operations } from '../office/operation'
import type { Identity, Place } from '../records/types'
import type { School } from '../school'
import { seedNotices } from './first-notices'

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
const receiptKinds: ReceiptKind[] = ['reading', 'confirmation', 'signature']
const repeats = ['day', 'week', 'month'] as const

/** School notices, campus bulletins and class notices: who publishes what to whom, and when. */
export class Notices {
  #notices: Notice[] = []

  constructor(readonly school: School) {
    school.attachments.keepWhile(id =>
      this.#notices.some(({ attachments, receipts }) => {
        return attachments.includes(id) || receipts.some(({ signature }) => signature?.id === id)
      }),
    )
    school.cards.fill('CampusAnnouncement', identity => ({
      content: this.#received('campus', identity)[0]?.title ?? '暂时没有新的公告',
    }))
    seedNotices(this)
  }

  publish(given: NewNotice): Notice {
    const { notice, addressees } = this.record(given)
    const send = () => this.#send(notice, addressees)
    if (notice.sendTime > this.school.time()) this.school.at(notice.sendTime, send)
    else send()
    return notice
  }

  /** Writes a notice down without telling anybody. */
  record({ to, family = 'class', audience = audiences[family], ...given }: NewNotice) {
    const publisher = given.publisher ?? this.leaderOf(Array.isArray(to) ? {} : to)
    const all = Array.isArray(to) ? to : this.everybodyIn(to, audience)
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
    this.#notices.push(notice)
    return { notice, addressees: all.filter(({ id, identity }) => identity !== 1 || id !== publisher.id) }
  }

  find(id: number | undefined, family?: NoticeFamily): Notice | undefined {
    return this.#notices.find(notice => notice.id === id && (family ?? notice.family) === notice.family)
  }

  isBy({ publisher }: Notice, { userId, id }: Identity): boolean {
    return publisher.userId === userId && publisher.id === id
  }

  /** Its publisher, whoever gets it, and the class teacher of a child who does. */
  mayRead(notice: Notice, identity: Identity): boolean {
    const followed = this.#followed(notice.family, identity)
    return (
      this.isBy(notice, identity) ||
      this.receiptsOf(notice, identity).length > 0 ||
      notice.receipts.some(({ id }) => followed.has(id))
    )
  }

  /** What an identity owes: a teacher for himself, a parent for each child of the account that is addressed. */
  receiptsOf(notice: Notice, identity: Identity): Receipt[] {
    const account = this.school.directory.accounts.find(({ userId }) => userId === identity.userId)
    const children = account?.identities().filter(one => one.identity === 2)
    const own = identity.identity === 2 ? children : [identity]
    return notice.receipts.filter(receipt => own?.some(one => isFor(receipt, one)))
  }

  /** The identities that read what an addressee gets: a child's are its parents. */
  readersOf({ id, identity }: Addressee): Identity[] {
    const { directory } = this.school
    if (identity === 2) return directory.parentsOf({ studentId: id })
    const member = directory.staffMember(id)
    return member ? [directory.teacher(member)] : []
  }

  /** The address that messages and to-do items lead to. */
  pageOf({ family, id }: Notice): string {
    return `${noticeFamilies[family].page}?id=${id}`
  }

  /** Rings, and stays on the to-do list until `school.todos.done(notice.id, reader)`. */
  remind(notice: Notice, addressees: Addressee[]): void {
    const { id, family, receipt, title, publisher } = notice
    const { name, menuKey, todo } = noticeFamilies[family]
    const to = addressees.flatMap(addressee => this.readersOf(addressee))
    const openPage = this.pageOf(notice)
    this.school.messages.send({ to, title: name, body: title, openPage, menuKey })
    if (receipt === 'reading') return
    for (const reader of to) this.school.todos.done(id, reader)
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
    if (!this.#notices.includes(notice)) return
    notice.sent = true
    notice.receipts = addressees.map(addressee => ({ ...addressee, given: false }))
    this.remind(notice, addressees)
    const sendTime = nextTime(notice)
    if (sendTime) this.publish({ ...notice, to: addressees, sendTime })
  }

  leaderOf(place: Place): Identity {
    const { directory } = this.school
    const [leader] = directory.holders(place.classId ? 'classTeacher' : 'head', place)
    return leader
  }

  everybodyIn(place: Place, audience: 'everybody' | 'staff' | 'families'): Addressee[] {
    const { directory } = this.school
    return [
      ...(audience === 'families' ? [] : staffOf(directory, place)),
      ...(audience === 'staff' ? [] : childrenOf(directory, place)),
    ]
  }

  /** Newest first, what one has published among them. */
  #received(family: NoticeFamily, identity: Identity): Notice[] {
    const followed = this.#followed(family, identity)
    return this.#newestFirst(
      notice =>
        notice.family === family &&
        notice.sent &&
        (this.isBy(notice, identity) ||
          notice.receipts.some(receipt => isFor(receipt, identity) || followed.has(receipt.id))),
    )
  }

  /** A class teacher also sees what others write to the families of the class: the children's ids. */
  #followed(family: NoticeFamily, { identity, classId }: Identity): Set<number> {
    const follows = family === 'class' && identity === 1 && classId !== undefined
    const children = follows ? this.school.directory.studentsIn({ classId }) : []
    return new Set(children.map(({ studentId }) => studentId))
  }

  #newestFirst(wanted: (notice: Notice) => boolean): Notice[] {
    return this.#notices.filter(wanted).sort((a, b) => b.sendTime.localeCompare(a.sendTime) || b.id - a.id)
  }

  #list(family: NoticeFamily, call: Call) {
    const { fields, identity } = call
    const status = fields.number('status') ?? 0
    const notices = status
      ? this.#newestFirst(
          notice => notice.family === family && notice.sent === (status === 1) && this.isBy(notice, identity),
        )
      : this.#received(family, identity)
    const page = paged(notices, call)
    return { ...page, records: page.records.map(toRow) }
  }

  #release(family: NoticeFamily, call: Call): void {
    const { fields, identity } = call
    const to = chosenAddressees(this.school.directory, family, call)
    if (!to.length) refuse('所选范围内没有接收人')
    this.school.noticeTexts.useUp(fields.number('id'), identity)
    const every = repeats[(fields.number('repeat_type') ?? 1) - 1]
    this.publish({
      to,
      family,
      publisher: identity,
      title: fields.text('title'),
      content: fields.text('content'),
      attachments: this.school.attachments.items(fields.list('attachments')).map(({ id }) => id),
      receipt: receiptKinds[(fields.number('type') ?? 1) - 1],
      sendTime: fields.flag('auto_send') ? fields.text('send_time') : undefined,
      repeat: fields.flag('is_repeat')
        ? { start: fields.text('start_time'), end: fields.text('end_time'), every }
        : undefined,
    })
  }

  #delete(family: NoticeFamily, { fields, identity }: Call): void {
    const notice = this.find(fields.number('id'), family) ?? refuse('通知不存在或已被删除')
    if (!this.isBy(notice, identity)) refuse('只能删除自己发布的通知')
    this.#notices = this.#notices.filter(one => one !== notice)
    this.school.todos.done(notice.id)
  }

  #operationsOf(family: NoticeFamily, list: string): Operations {
    return {
      [`api-notice/${family}/${list}`]: call => this.#list(family, call),
      [`api-notice/${family}/release`]: call => this.#release(family, call),
      [`api-notice/${family}/delStore`]: call => this.#delete(family, call),
    }
  }

  readonly operations: Operations = {
    ...this.#operationsOf('school', 'getSchoolNoticeList'),
    ...this.#operationsOf('campus', 'getCampusBulletinList'),
    ...this.#operationsOf('class', 'classNoticeList'),
    'api-notice/school/getTopLevel': ({ identity }) => {
      const { gradeNum, gradeName, classId, className } = identity
      const level = this.school.directory.mayAddress(identity)
      const scopes = [
        { level: 1 },
        { level: 2, name: gradeName, id: gradeNum },
        { level: 3, name: `${gradeName}${className}`, id: classId },
      ]
      return level === undefined ? { level: 4 } : scopes[level]
    },
    'api-notice/school/getTch': ({ fields, identity }) => {
      const { directory } = this.school
      const kind = staffKinds[fields.number('type') ?? 0]
      const places = chosenPlaces(directory, identity, fields.list('gradeNums'), fields.list('classIds'))
      const staff = places.flatMap(place => staffOf(directory, place, kind))
      const names = new Map(staff.map(({ id, userName }) => [id, userName]))
      return [...names].map(([teacherId, teacherName]) => ({ teacherId, teacherName }))
    },
  }
}

function isFor(addressee: Addressee, { id, identity }: Identity): boolean {
  return addressee.id === id && addressee.identity === identity
}

function toRow(notice: Notice) {
  const { id, sent, receipt, title, content, sendTime, publisher, receipts } = notice
  const given = receipts.filter(one => one.given).length
  return {
    id,
    status: sent ? 1 : 2,
    type: receiptKinds.indexOf(receipt) + 1,
    title,
    content,
    sendTime: sendTime.slice(0, 16),
    releaseName: publisher.userName,
    isRead: given,
    notRead: receipts.length - given,
  }
}

/** When a notice goes out again, if it does. */
function nextTime({ sendTime, repeat }: Notice): string | undefined {
  if (!repeat) return undefined
  const { start, end, every } = repeat
  for (let count = 0; ; count++) {
    const day = dayjs(start).add(count, every).format('YYYY-MM-DD')
    if (!(day <= end)) return undefined
    const time = day + sendTime.slice(10)
    if (time > sendTime) return time
  }
}
