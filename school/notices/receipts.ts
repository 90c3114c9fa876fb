/*
 * Serves the pages that show a notice, take answers to it and remind those who still owe one. The
 * operations first pass through #find, which settles whether the caller may see the notice, and
 * then work on that notice's receipts. Answers are recorded by changing receipt objects in place,
 * so whoever opens the notice next sees them counted. The notice book supplies notices and
 * receipts; the office supplies messages, attachments and the readers behind an addressee.
 */
import type { AttachmentItem } from '../office/attachments'
import type { Office } from '../office/office'
import { refuse, type Call, type Operations } from '../office/operation'
import type { NoticeBook } from './book'
import type { Notice, NoticeFamily, Receipt } from './notice'

/**
 * Codes that go out as `type` in the notice's text; a new kind of receipt needs an entry here too.
 */
const kinds = { reading: 1, confirmation: 2, signature: 3 } as const

/** What readers see of a notice, and how they answer it: each for himself, parents for their own children. */
export class NoticeReceipts {
  constructor(
    private readonly office: Office,
    private readonly notices: NoticeBook,
  ) {}

  /**
   * As refuse never returns, a caller holds a notice that exists and that this identity may read.
   */
  #find(family: NoticeFamily, { identity }: Call, id: number | undefined): Notice {
    const notice = this.notices.find(id, family) ?? refuse('通知不存在或已被删除')
    return this.notices.mayRead(notice, identity) ? notice : refuse('您不在这条通知的接收范围内')
  }

  /** Opening a notice is reading it; where nothing more is asked, that is the receipt. */
  #open(family: NoticeFamily, call: Call) {
    const { notices } = this
    const { messages, attachments } = this.office
    const notice = this.#find(family, call, call.fields.number('id'))
    const own = notices.receiptsOf(notice, call.identity)
    // The message is marked for all identities of the account, while `own` is asked for the
    // calling identity alone.
    for (const identity of call.account.identities()) {
      messages.markRead(identity, { openPage: notices.pageOf(notice) })
    }
    // Must run before the receipts are split below, so that somebody opening such a notice for the
    // first time is already among those who have read it. Other kinds wait for #submit.
    if (notice.receipt === 'reading') for (const receipt of own) receipt.given = true

    const { title, content, sendTime, publisher, receipts } = notice
    const isPublisher = notices.isBy(notice, call.identity)
    const given = receipts.filter(receipt => receipt.given)
    // `signatureOf` compares objects, so receiptsOf has to hand out the notice's own receipts and
    // not copies of them.
    return {
      own,
      given,
      missing: receipts.filter(receipt => !receipt.given),
      /** A signature is between its signer and the publisher. */
      signatureOf: (receipt: Receipt) =>
        isPublisher || own.includes(receipt) ? receipt.signature : undefined,
      text: {
        title,
        content,
        sendTime,
        type: kinds[notice.receipt],
        releaseName: publisher.userName,
        attachments: attachments.items(notice.attachments),
        issuer: isPublisher ? 1 : 0,
      },
    }
  }

  /**
   * Answering again overwrites the earlier answer. Settling names all readers of the receipt, so
   * one parent's answer for a child also covers the other parents.
   */
  #give(notice: Notice, receipt: Receipt, signature?: AttachmentItem): void {
    Object.assign(receipt, { given: true, signature })
    this.office.messages.settle(this.notices.pageOf(notice), this.office.audience.readers(receipt))
  }

  #submit(family: NoticeFamily, call: Call): void {
    const { fields, identity, account } = call
    const notice = this.#find(family, call, fields.number('id'))
    const own = this.notices.receiptsOf(notice, identity)
    // Staff answer without a name, as whichever of their identities they have chosen.
    const person = fields.number('user_id') ?? (own.length === 1 ? own[0]!.id : identity.id)
    // Looking only within `own` keeps a user_id from elsewhere from being answered for. With
    // receipts 11 and 12 and identity 12, a missing user_id picks 12, and user_id 11 picks 11.
    const receipt = own.find(({ id }) => id === person)
    if (!receipt) refuse('这条通知不需要您提交')
    if (notice.receipt !== 'signature') return this.#give(notice, receipt)
    const picture = fields.number('attachmentsId') ?? refuse('请先签名')
    // A picture uploaded by another account is refused before #give runs, which leaves the receipt
    // as it was.
    this.#give(notice, receipt, this.office.attachments.own(account, picture).item)
  }

  #remind(family: NoticeFamily, call: Call): void {
    const notice = this.#find(family, call, call.fields.number('id'))
    if (!this.notices.isBy(notice, call.identity)) refuse('只有发布人可以催交')
    // Taken from the receipts at this moment, so whoever has answered since the last reminder
    // drops out.
    const late = notice.receipts.filter(({ given }) => !given)
    if (!late.length) refuse('没有需要催交的人')
    this.notices.remind(notice, late)
  }

  readonly operations: Operations = {
    'api-notice/school/getSchoolNoticeStateList': call => {
      // With no receipt of one's own, `every` holds for the empty list and isRead is 0.
      const { text, own, given, missing, signatureOf } = this.#open('school', call)
      return {
        ...text,
        isRead: own.every(receipt => receipt.given) ? 0 : 1,
        detailBean: { attachments: own.flatMap(({ signature }) => signature ?? []) },
        isReads: given.map(receipt => ({
          userName: receipt.userName,
          attachments: [signatureOf(receipt) ?? []].flat(),
        })),
        noReads: missing.map(toName),
      }
    },
    'api-notice/class/classNoticeDetail': call => {
      // A signature is a single item here, not a list, and undefined when the reader may not see
      // it.
      const { text, own, given, missing, signatureOf } = this.#open('class', call)
      return {
        classNotice: {
          ...text,
          isReads: given.map(receipt => ({
            userName: receipt.userName,
            attachmentsStudent: signatureOf(receipt),
          })),
          noReads: missing.map(toName),
        },
        myTerm: own.map(toTerm),
      }
    },
    'api-notice/campus/getCampusBulletinDetail': call => {
      // isRead is a count in this answer: 3 given out of 10 make isRead 3 and notRead 7. In
      // `myTerm` it is a 0 or 1 flag.
      const { text, own, given, missing } = this.#open('campus', call)
      return {
        announcement: { ...text, isRead: given.length, notRead: missing.length },
        myTerm: own.map(toTerm),
      }
    },
    'api-notice/class/isRead': call => {
      // Goes through #find and not #open, so asking for the names marks nothing as read.
      const { receipts } = this.#find('class', call, call.fields.number('storeId'))
      return {
        isReadList: receipts.filter(({ given }) => given).map(toName),
        noReadList: receipts.filter(({ given }) => !given).map(toName),
      }
    },
    'api-notice/school/submitSchoolNoticeDetail': call => this.#submit('school', call),
    'api-notice/class/submitClassNoticeDetail': call => this.#submit('class', call),
    'api-notice/campus/submitAnnouncementDetail': call => this.#submit('campus', call),
    'api-notice/school/expediting': call => this.#remind('school', call),
    'api-notice/class/expediting': call => this.#remind('class', call),
    'api-notice/campus/expediting': call => this.#remind('campus', call),
  }
}

function toName({ userName }: Receipt) {
  return { userName }
}

/** 0 is given: the other way round than the word. */
function toTerm({ id, userName, given, signature }: Receipt) {
  // The signature goes out unchecked, so pass only receipts of the caller's own.
  return { userId: id, userName, isRead: given ? 0 : 1, myAttachments: signature ? [signature] : [] }
}
