/*
 * Lists terms by kind, shows a single one, lets people join a 接龙 and lets publishers stop or
 * delete what they sent. `readable` decides who may see a term's details, contents and joins;
 * stopping and deleting go through `book.own`, and joining through `book.answerer`. The state
 * lives in the book's terms and recipients, which are changed in place: looking at the details
 * sets `opened`, joining sets `joined`.
 */
import type { Office } from '../office/office'
import { refuse, refuseReader, type Call, type Operations } from '../office/operation'
import type { Identity } from '../records/types'
import type { TermBook } from './book'
import { seedTerms } from './first-terms'
import { isAnswered, solitaire, type Term, type TermRecipient } from './term'

/** What waits for somebody, what they have answered and what they have published. */
export class TermLists {
  constructor(
    private readonly office: Office,
    private readonly book: TermBook,
  ) {
    // Seeding belongs to construction, so a second instance on the same book would add all the
    // first terms again.
    seedTerms(book, office)
  }

  /** By the kinds of lists, as the app numbers them. */
  #ofKind(kind: number | undefined, identity: Identity): Term[] {
    const { book } = this
    const received = (wanted: (term: Term, recipient: TermRecipient) => boolean) =>
      book.terms.filter(term => {
        const recipient = book.recipient(term, identity)
        return recipient && wanted(term, recipient)
      })
    // 3 is what the delete operations pass to `halt`, so deleted terms drop out here, while
    // stopped ones, with 4, stay listed.
    const published = (wanted: (term: Term) => boolean) =>
      book.terms.filter(term => term.halted !== 3 && wanted(term))

    // Kinds 0 and 4 share out what is unanswered: below status 2 a term waits in 0, and from 2 on
    // it moves to 4, provided it was announced. Kinds 2 and 5 divide a publisher's terms by
    // `loop`. An unknown or absent kind gives an empty list and no error.
    switch (kind) {
      case 0:
        return received((term, one) => !isAnswered(one) && book.statusOf(term) < 2)
      case 1:
        return received((_, one) => isAnswered(one))
      case 2:
        return published(term => !term.loop && book.isBy(term, identity))
      case 3:
        return published(term => !term.loop && this.#isOfSchool(term, identity))
      case 4:
        return received((term, one) => term.announced && !isAnswered(one) && book.statusOf(term) >= 2)
      case 5:
        return published(term => term.loop === 1 && book.isBy(term, identity))
      default:
        return []
    }
  }

  /** Staff may see what the head sends out. */
  #isOfSchool({ publisher }: Term, { identity, schoolId }: Identity): boolean {
    // All three must hold, so what a teacher without the head's post sends out doesn't become
    // visible to colleagues this way.
    return (
      identity === 1 && publisher.schoolId === schoolId && this.office.directory.holdsPost(publisher, 'head')
    )
  }

  /** The term, for whoever it concerns: publisher, recipients, and staff where the school has sent it. */
  readable(call: Call, id = call.fields.number('termId')): Term {
    const { account, identity } = call
    const term = this.book.find(id)
    // The chosen identity may be publisher, recipient or staff. The account's other identities are
    // then tried as recipients only; if that fails too, `refuseReader` gets this same test.
    const concerns = (one: Identity) =>
      this.book.isBy(term, one) || this.book.recipient(term, one) !== undefined || this.#isOfSchool(term, one)
    // A family answers for each of its children, whichever is chosen.
    if (concerns(identity) || account.identities().some(one => this.book.recipient(term, one))) return term
    return refuseReader(call, concerns, '您不在这个任务的接收范围内')
  }

  /** The account's own who have to answer. */
  entries(term: Term, { account }: Call) {
    // Identities that did not receive the term drop out, so the result may be empty. For what is
    // still open the two sorts differ: a 接龙 not yet joined gives 0, an unanswered form gives null.
    return account.identities().flatMap(one => {
      const recipient = this.book.recipient(term, one)
      if (!recipient) return []
      const { id, userId, userName } = one
      const joined = recipient.joined ? 1 : 0
      return {
        id,
        userId,
        userName,
        type: term.type === solitaire ? joined : isAnswered(recipient) ? 1 : null,
      }
    })
  }

  #row(term: Term, identity: Identity) {
    const { id, name, type, publisher, startDateTime, endDateTime, description, recipients } = term
    // Undefined where the identity is no recipient, as is usual for a publisher's own terms; the
    // row then has no commit to link to.
    const commit = this.book.recipient(term, identity)?.commit
    return {
      id,
      name,
      type,
      status: this.book.statusOf(term),
      createByName: publisher.userName,
      startDateTime,
      endDateTime,
      description,
      commitCount: recipients.filter(isAnswered).length,
      needCommitCount: recipients.length,
      commit: commit && { id: commit.id },
    }
  }

  #page(call: Call) {
    const { fields, identity } = call
    const category = fields.number('termType')
    const from = fields.text('startDateTime')
    // Compared as text, 9999 comes after any start time of a present year, so an absent end leaves
    // the range open. Without a start the end isn't looked at.
    const to = fields.text('endDateTime') || '9999'
    const size = fields.number('pageSize') ?? 10
    // Pages count from 1: page 3 of size 10 starts at index 20.
    const first = ((fields.number('pageNum') ?? 1) - 1) * size
    // The category only separates 接龙 from forms here: any form category brings forms of all
    // categories. `allList` compares it exactly.
    const terms = newestFirst(
      this.#ofKind(fields.number('type'), identity)
        .filter(({ type }) => category === undefined || (type === solitaire) === (category === solitaire))
        .filter(({ startDateTime }) => !from || (startDateTime >= from && startDateTime <= to)),
    )
    return {
      total: terms.length,
      rows: terms.slice(first, first + size).map(term => this.#row(term, identity)),
    }
  }

  #info(call: Call) {
    const { fields, identity, account } = call
    const term = this.readable(call)
    const id = fields.number('identityId') ?? identity.id
    // Decides whose answers may be shown: an id of the account itself, or anybody's if the
    // publisher asks. For other readers `recipient` stays undefined, even if the id is on the
    // term.
    const isOwn = account.identities().some(one => one.id === id)
    // The publisher looks at somebody's answers under that person's name.
    const recipient =
      isOwn || this.book.isBy(term, identity) ? term.recipients.find(one => one.id === id) : undefined
    // Whoever comes to answer reads for whom; the publisher's page also names the account.
    if (!recipient && !this.book.isBy(term, identity) && !fields.has('userId')) this.#refuseOther(call, term)
    // Comes after the refusal, so a request that is turned down marks nothing as opened.
    this.#opened(call, term)
    const named = this.book.stillNamed(term)
    // Without a recipient the name falls back to the caller's. The lists of targets go out as null
    // when they are empty, and `selectedStu` is the part of the named keys that starts with S.
    return {
      id: term.id,
      name: term.name,
      description: term.description,
      status: this.book.statusOf(term),
      startDateTime: term.startDateTime,
      endDateTime: term.endDateTime,
      createByName: term.publisher.userName,
      identityName: recipient?.userName ?? identity.userName,
      identityClassName: this.office.directory.classNameOf(recipient?.classId),
      endLimit: term.endLimit,
      loop: term.loop,
      loopDay: term.loopDay,
      startTime: term.startTime,
      endTime: term.endTime,
      toGradeNums: orNull(term.toGradeNums),
      toClassIds: orNull(term.toClassIds),
      toStudentIds: orNull(named),
      selectedStu: orNull(named.filter(key => key.startsWith('S'))),
      myTerm: this.entries(term, call),
      commit: recipient?.commit && { id: recipient.commit.id },
    }
  }

  /** Nobody answers under the name of another child. */
  #refuseOther(call: Call, term: Term): never {
    // Stricter than `readable`: only being a recipient counts, not publishing or being staff. It
    // never returns, and its callers rely on that to stop.
    return refuseReader(
      call,
      one => this.book.recipient(term, one) !== undefined,
      '您不在这个任务的接收范围内',
    )
  }

  /** Whoever has opened it needs no red dot for it any more. */
  #opened({ account }: Call, term: Term): void {
    // Goes through all of the account's identities, not just the chosen one: a parent with two
    // children on the term clears both by opening it once.
    for (const one of account.identities()) {
      const recipient = this.book.recipient(term, one)
      if (!recipient) continue
      recipient.opened = true
      this.office.messages.markRead(one, { openPage: this.book.pageOf(term) })
    }
  }

  #solitaire(call: Call) {
    const { fields, identity } = call
    // The id is passed along because this request calls it `id`, while `readable` looks for
    // `termId` by default.
    const term = this.readable(call, fields.number('id'))
    if (term.type !== solitaire) refuse('接龙不存在或已被删除')
    // With type 2 a publisher is treated as somebody who takes part: `noCall` becomes 1, and the
    // identity must then be among the account's own recipients.
    const isPublisher = this.book.isBy(term, identity) && fields.number('type') !== 2
    const id = fields.number('identityId') ?? identity.id
    const own = this.entries(term, call)
    if (fields.number('type') === 2 && !own.some(one => one.id === id)) this.#refuseOther(call, term)
    this.#opened(call, term)
    return {
      ChainsData: {
        id: term.id,
        status: this.book.statusOf(term),
        title: term.name,
        content: term.description,
        createTime: term.startDateTime,
        endTime: term.endDateTime,
        userName: term.publisher.userName,
      },
      ClassList: this.book.groupsOf(term),
      myTerm: own,
      noCall: isPublisher ? 0 : 1,
      ChainsStoreData: joinedOf(term.recipients).map(({ userName }) => ({ userName })),
      type: own.find(one => one.id === id)?.type ?? 0,
    }
  }

  /** Who has joined, in that order, and for the publisher also who has not. */
  #joins(call: Call) {
    const { fields, identity } = call
    const term = this.readable(call, fields.number('chainsId'))
    const people = this.book.inGroup(term, fields.number('classId'))
    // Other readers see only who has joined; for the publisher the rest follow at the end with
    // type 0.
    const others = this.book.isBy(term, identity) ? people.filter(({ joined }) => !joined) : []
    return [...joinedOf(people), ...others].map(({ userName, joined, opened }) => ({
      userName,
      type: joined ? 1 : 0,
      readType: opened ? 1 : 0,
    }))
  }

  #join(call: Call): string {
    const term = this.book.find(call.fields.number('id'))
    const recipient = this.book.answerer(term, call)
    if (term.type !== solitaire) refuse('接龙不存在或已被删除')
    this.book.refuseClosed(term)
    // Joining again would give a new number and move the person to the end of the list.
    if (recipient.joined) refuse('您已经接龙了')
    // Serves as both the mark and the place in the order: `joinedOf` sorts by it, so later ids
    // have to be larger than earlier ones and than the small numbers of the seeded joins.
    recipient.joined = this.office.nextId()
    this.book.settle(term, recipient)
    return '接龙成功'
  }

  /**
   * 3 deletes and 4 stops. A stopped term can still be deleted, but a deleted one is refused as if
   * it did not exist. `ofMaster` must agree with `loop`, so the plain operations refuse looping
   * terms and the module ones refuse all others.
   */
  #halt({ fields, identity }: Call, how: 3 | 4, ofMaster = false): void {
    const term = this.book.own(fields.number('id'), identity)
    if (term.halted === 3 || Boolean(term.loop) !== ofMaster) refuse('任务不存在或已被删除')
    this.book.halt(term, how)
  }

  readonly operations: Operations = {
    'api-infoGather/term/list': call => this.#page(call),
    'api-infoGather/term/allList': ({ fields, identity }) => {
      const category = fields.number('termType')
      // Start times are matched by prefix, so a year and month pick that month and an empty text
      // keeps everything.
      return newestFirst(this.#ofKind(2, identity))
        .filter(({ type }) => category === undefined || type === category)
        .filter(({ startDateTime }) => startDateTime.startsWith(fields.text('startDateTime')))
        .map(term => this.#row(term, identity))
    },
    'api-infoGather/term/termInfo': call => this.#info(call),
    'api-infoGather/term/contents': call => {
      const { contents, readAs } = this.readable(call)
      // Remembers, by telephone, the very contents this account was given; reading again replaces
      // them.
      readAs.set(call.account.telephone, contents)
      return contents
    },
    'api-infoGather/term/moduleContents': ({ fields, identity }) =>
      this.book.own(fields.number('termId'), identity).contents,
    'api-infoGather/term/stopTerm': call => this.#halt(call, 4),
    'api-infoGather/term': call => this.#halt(call, 3),
    'api-infoGather/term/stopModuleTerm': call => this.#halt(call, 4, true),
    'api-infoGather/term/deleteModuleTerm': call => this.#halt(call, 3, true),
    'api-infoGather/term/batchDelete': ({ fields, identity }) => {
      const ids = [...fields.list('ids'), ...fields.list('chainsIds')].map(Number)
      // Ownership of all ids is checked before the first is halted, so one refused id leaves the
      // whole batch untouched.
      const terms = ids.map(id => this.book.own(id, identity))
      for (const term of terms) this.book.halt(term, 3)
    },
    'api-chains/EditStatusChains': call => this.#halt(call, call.fields.number('status') === 3 ? 3 : 4),
    'api-chains/SelChainsDetails': call => this.#solitaire(call),
    'api-chains/store/SelChainsStore': call => this.#joins(call),
    'api-chains/store/CommitChainsDetails': call => this.#join(call),
  }
}

/**
 * The filter drops absent and zero values, which is what makes the `!` in the comparison hold, and
 * its new array keeps the sort away from the term's own recipients.
 */
function joinedOf(recipients: TermRecipient[]): TermRecipient[] {
  return recipients.filter(({ joined }) => joined).sort((a, b) => a.joined! - b.joined!)
}

function newestFirst(terms: Term[]): Term[] {
  // Sorts the given array in place. The callers pass freshly filtered lists; handing in
  // `book.terms` itself would reorder the book. Equal start times put the larger id first.
  return terms.sort((a, b) => b.startDateTime.localeCompare(a.startDateTime) || b.id - a.id)
}

function orNull<T>(list: T[]): T[] | null {
  return list.length ? list : null
}
