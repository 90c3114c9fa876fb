import dayjs from 'dayjs'
import { isFor, type Addressee } from '../office/audience'
import type { Office } from '../office/office'
import type { Identity, Place } from '../records/types'
import {
  audiences,
  noticeFamilies,
  type NewNotice,
  type Notice,
  type NoticeFamily,
  type Receipt,
} from './notice'

type Audience = NonNullable<NewNotice['audience']>

/** All notices: who gets which, when it goes out, and who may read it. */
export class NoticeBook {
  #notices: Notice[] = []

  constructor(protected readonly office: Office) {
    office.attachments.keepWhile(id =>
      this.#notices.some(({ attachments, receipts }) => {
        return attachments.includes(id) || receipts.some(({ signature }) => signature?.id === id)
      }),
    )
    office.directory.onFarewell(() => {
      for (const notice of this.#notices)
        notice.receipts = notice.receipts.filter(one => one.given || office.audience.isHere(one))
    })
  }

  publish(given: NewNotice): Notice {
    const { notice, addressees } = this.record(given)
    // Repeated sending begins on its first day.
    const day = notice.repeat && notice.repeat.start + notice.sendTime.slice(10)
    if (day && day > notice.sendTime) notice.sendTime = day
    const send = () => this.#send(notice, addressees)
    if (notice.sendTime > this.office.time()) this.office.at(notice.sendTime, send)
    else send()
    return notice
  }

  /** Writes a notice down without telling anybody. */
  record({ to, family = 'class', audience = audiences[family], ...given }: NewNotice) {
    const publisher = given.publisher ?? this.leaderOf(Array.isArray(to) ? {} : to)
    const all = Array.isArray(to) ? to : this.everybodyIn(to, audience)
    const notice: Notice = {
      id: this.office.nextId(),
      family,
      publisher,
      title: given.title ?? '明天的安排',
      content: given.content ?? '请提前十分钟到校。',
      attachments: given.attachments ?? [],
      receipt: given.receipt ?? 'reading',
      sent: false,
      sendTime: given.sendTime ?? this.office.time(),
      repeat: given.repeat,
      receipts: [],
    }
    this.#notices.push(notice)
    return { notice, addressees: withoutPublisher(all, publisher) }
  }

  remove(notice: Notice): void {
    this.#notices = this.#notices.filter(one => one !== notice)
    this.office.messages.settle(this.pageOf(notice))
  }

  find(id: number | undefined, family?: NoticeFamily): Notice | undefined {
    return this.#notices.find(notice => notice.id === id && (family ?? notice.family) === notice.family)
  }

  isBy({ publisher }: Notice, { userId, id }: Identity): boolean {
    return publisher.userId === userId && publisher.id === id
  }

  /** Its publisher, whoever gets it, and who follows it. */
  mayRead(notice: Notice, identity: Identity): boolean {
    return (
      this.isBy(notice, identity) ||
      this.receiptsOf(notice, identity).length > 0 ||
      this.#follows(notice, identity)
    )
  }

  /**
   * What an identity owes: a teacher for himself, a parent for each child of the account that is addressed.
   * Whoever is both answers in either role: the phone rings for both, whichever is chosen.
   */
  receiptsOf(notice: Notice, identity: Identity): Receipt[] {
    const account = this.office.directory.accounts.find(({ userId }) => userId === identity.userId)
    const all = account?.identities() ?? []
    const owedBy = (role: number) =>
      notice.receipts.filter(receipt => all.some(one => one.identity === role && isFor(receipt, one)))
    const own = owedBy(identity.identity)
    return own.length ? own : owedBy(3 - identity.identity)
  }

  /** The address that messages and to-do items lead to. */
  pageOf({ family, id }: Notice): string {
    return `${noticeFamilies[family].page}?id=${id}`
  }

  /** Rings, and stays on the to-do list until it is `done` for the reader. */
  remind(notice: Notice, addressees: Addressee[]): void {
    const { id, family, receipt, title, publisher } = notice
    const { name, menuKey, todo } = noticeFamilies[family]
    const to = addressees.flatMap(addressee => this.office.audience.readers(addressee))
    const openPage = this.pageOf(notice)
    this.office.messages.send({ to, title: name, body: title, openPage, menuKey })
    if (receipt === 'reading') return
    this.office.todos.add({
      to,
      id,
      type: todo,
      pagePath: openPage,
      name: title,
      userName: publisher.userName,
    })
  }

  leaderOf(place: Place): Identity {
    const [leader] = this.office.directory.holders(place.classId ? 'classTeacher' : 'head', place)
    return leader
  }

  everybodyIn(place: Place, audience: Audience): Addressee[] {
    return [
      ...(audience === 'families' ? [] : this.office.audience.staff(place)),
      ...(audience === 'staff' ? [] : this.office.audience.children(place)),
    ]
  }

  /** Newest first, what one has published among them. */
  received(family: NoticeFamily, identity: Identity): Notice[] {
    return this.newestFirst(
      notice =>
        notice.family === family &&
        notice.sent &&
        (this.isBy(notice, identity) ||
          notice.receipts.some(receipt => isFor(receipt, identity)) ||
          this.#follows(notice, identity)),
    )
  }

  newestFirst(wanted: (notice: Notice) => boolean): Notice[] {
    return this.#notices.filter(wanted).sort((a, b) => b.sendTime.localeCompare(a.sendTime) || b.id - a.id)
  }

  /**
   * A class teacher also sees what others write to the families of the class. What a child's family got before
   * it came there stays with the former class.
   */
  #follows({ family, receipts }: Notice, { identity, classId }: Identity): boolean {
    const leads = family === 'class' && identity === 1 && classId !== undefined
    return leads && receipts.some(one => one.identity === 2 && one.classId === classId)
  }

  #send(notice: Notice, chosen: Addressee[]): void {
    if (!this.#notices.includes(notice)) return
    const addressees = chosen.filter(one => this.office.audience.isHere(one))
    notice.sent = true
    notice.receipts = addressees.map(addressee => ({ ...addressee, given: false }))
    this.remind(notice, addressees)
    const sendTime = nextTime(notice)
    if (sendTime) this.publish({ ...notice, to: addressees, sendTime })
  }
}

/** Nobody gets what he writes himself. */
export function withoutPublisher(to: Addressee[], publisher: Identity): Addressee[] {
  return to.filter(({ id, identity }) => identity !== 1 || id !== publisher.id)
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
