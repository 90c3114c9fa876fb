/*
 * Turns calls into work on the notice book. A listing is chosen by status, cut to a page and made
 * into rows; a release settles the addressees first, then the files, and ends in `publish`; a
 * deletion must get past the check of the publisher. Kinds travel as numbers that are positions in
 * the small arrays below, so their order is part of what callers rely on.
 */
import type { Addressee } from '../office/audience'
import type { Office } from '../office/office'
import { paged, refuse, type Call, type Operations } from '../office/operation'
import type { Place, PostKind } from '../records/types'
import { NoticeBook, withoutPublisher } from './book'
import { seedNotices } from './first-notices'
import type { Notice, NoticeFamily, ReceiptKind } from './notice'
import type { NoticeTexts } from './texts'

/**
 * Counted from 1 in calls and in rows: 2 is 'confirmation'.
 */
const receiptKinds: ReceiptKind[] = ['reading', 'confirmation', 'signature']
const repeats = ['day', 'week', 'month'] as const
/** Kinds of staff as school notices number them, everybody first. */
const staffKinds: (PostKind | undefined)[] = [undefined, 'gradeLeader', 'classTeacher', 'subjectTeacher']

/** School notices, campus bulletins and class notices, as people publish, list and delete them. */
export class Notices extends NoticeBook {
  constructor(
    office: Office,
    private readonly texts: NoticeTexts,
  ) {
    super(office)
    // What the identity has published itself counts too, as `received` includes it.
    office.cards.fill('CampusAnnouncement', identity => ({
      content: this.received('campus', identity)[0]?.title ?? '暂时没有新的公告',
    }))
    // Needs the list and the office that `super` has set up.
    seedNotices(this, office)
  }

  #list(family: NoticeFamily, call: Call) {
    const { fields, identity } = call
    const status = fields.number('status') ?? 0
    // Without a status, or with 0, this is what has reached the identity, its own included. 1
    // gives its own sent notices, any other number its own waiting ones.
    const notices = status
      ? this.newestFirst(
          notice => notice.family === family && notice.sent === (status === 1) && this.isBy(notice, identity),
        )
      : this.received(family, identity)
    const page = paged(notices, call)
    return { ...page, records: page.records.map(toRow) }
  }

  #release(family: NoticeFamily, call: Call): void {
    const { fields, identity } = call
    // The publisher is taken out before the check, so a range that holds nobody else is refused as
    // empty.
    const to = withoutPublisher(this.#chosen(family, call), identity)
    if (!to.length) refuse('所选范围内没有接收人')
    const attachments = this.texts.filesOf(call)
    // Comes after the refusal above, so an empty range never gets this far.
    this.texts.useUp(fields.number('id'), identity)
    // Counted from 1 like the receipt kinds: 2 is 'week', and a missing number means 'day'. It
    // matters only if `is_repeat` is set.
    const every = repeats[(fields.number('repeat_type') ?? 1) - 1]
    this.publish({
      to,
      family,
      publisher: identity,
      title: fields.text('title'),
      content: fields.text('content'),
      attachments,
      receipt: receiptKinds[(fields.number('type') ?? 1) - 1],
      sendTime: fields.flag('auto_send') ? fields.text('send_time') : undefined,
      repeat: fields.flag('is_repeat')
        ? { start: fields.text('start_time'), end: fields.text('end_time'), every }
        : undefined,
    })
  }

  /** School notices choose among kinds of staff, the others among everybody, staff and families. */
  #chosen(family: NoticeFamily, call: Call): Addressee[] {
    // One field with two meanings: 3 is class teachers for a school notice, but families for the
    // other two.
    const audience = call.fields.number('obj') ?? 1
    const among = (['everybody', 'staff', 'families'] as const)[audience - 1] ?? 'everybody'
    return this.office.audience.chosen(call, (place: Place) =>
      family === 'school'
        ? this.office.audience.staff(place, staffKinds[audience - 1])
        : this.everybodyIn(place, among),
    )
  }

  #delete(family: NoticeFamily, { fields, identity }: Call): void {
    // The family must match as well, so an id from another family counts as not found.
    const notice = this.find(fields.number('id'), family) ?? refuse('通知不存在或已被删除')
    if (!this.isBy(notice, identity)) refuse('只能删除自己发布的通知')
    // A waiting notice needs no cancelling: when its time comes, `#send` finds it gone from the
    // book and returns, which also ends its repetition.
    this.remove(notice)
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
      // 0 stands for the whole school, so only `undefined` may count as no permission. A result of
      // 1 picks the grade, which goes out as level 2.
      const level = this.office.directory.mayAddress(identity)
      const scopes = [
        { level: 1 },
        { level: 2, name: gradeName, id: gradeNum },
        { level: 3, name: `${gradeName}${className}`, id: classId },
      ]
      return level === undefined ? { level: 4 } : scopes[level]
    },
    'api-notice/school/getTch': ({ fields, identity }) => {
      const { audience } = this.office
      // Counted from 0 here, unlike `obj` in a release: class teachers are 2 here and 3 there.
      const kind = staffKinds[fields.number('type') ?? 0]
      const places = audience.places(identity, fields.list('gradeNums'), fields.list('classIds'))
      const staff = places.flatMap(place => audience.staff(place, kind))
      // Who teaches in several of the places is listed once.
      const names = new Map(staff.map(({ id, userName }) => [id, userName]))
      return [...names].map(([teacherId, teacherName]) => ({ teacherId, teacherName }))
    },
  }
}

function toRow(notice: Notice) {
  const { id, sent, receipt, title, content, sendTime, publisher, receipts } = notice
  // A waiting notice has no receipts yet, so both of its counts are 0.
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
