/*
 * Takes in the answers to a form, keeps drafts, sends answers back and shows them to those who may
 * read them. Operations and the direct handIn meet in #commit, which checks the values and
 * replaces the recipient's commit. Both commit and draft hang on the recipient inside the term, so
 * parents who answer for the same child share them. A commit that is sent back stays in place with
 * status 1 until a new one takes over.
 */
import type { Office } from '../office/office'
import { Answer as Reply, refuse, type Call, type Operations } from '../office/operation'
import type { TermBook } from './book'
import { answerSeparator } from './encoding'
import { type Answer, type Commit, questionTypes, solitaire, type Term, type TermRecipient } from './term'

/** How people fill a form, keep what is not finished, and get it back. */
export class FormAnswers {
  constructor(
    private readonly office: Office,
    private readonly book: TermBook,
  ) {}

  /** As the app would: who answers, and a value for each question in order. Refuses like the operation. */
  handIn(term: Term, recipient: TermRecipient, values: Answer['value'][]): void {
    // Values are matched to questions by position; a question beyond the end of the list gets
    // null.
    const contents = term.contents.map(({ number }, index) => ({ number, value: values[index] ?? null }))
    this.#commit(term, recipient, contents)
  }

  /**
   * All checks come before the first assignment, so a refused form leaves the former commit and
   * the draft untouched.
   */
  #commit(term: Term, recipient: TermRecipient, contents: Answer[]): void {
    this.book.refuseClosed(term)
    for (const { number, type, required } of term.contents) {
      // Ids are compared as numbers because answers may bring them as text. A missing answer and a
      // null both become an empty text, which a required question refuses.
      const value = contents.find(one => Number(one.number) === number)?.value ?? ''
      if (required && !String(value).trim()) refuse('请填写好带星的选项')
      const pieces = String(value).split(answerSeparator)
      // Each piece may hold digits only, so a minus sign or a decimal point within one is refused.
      // Optional questions are not held to this.
      if (required && type === questionTypes.number && pieces.some(piece => /\D/.test(piece)))
        refuse('数字题只能填写数字')
    }
    // A new object instead of a changed one: status 0 and an empty reason also end an earlier
    // rejection.
    recipient.commit = {
      // Whoever has seen the former answers names them by their id.
      id: this.office.nextId(),
      contents: contents.map(({ number, value }) => ({ number: Number(number), value: value ?? null })),
      createTime: this.office.time(),
      status: 0,
      reason: '',
      readStatus: 0,
    }
    recipient.draft = recipient.draftFiles = undefined
    // Takes the form's reminders back from everyone who reads for this recipient, not just from
    // the one who answered.
    this.book.settle(term, recipient)
  }

  #handIn(call: Call): void {
    const term = this.book.find(call.fields.number('termId'))
    const recipient = this.book.answerer(term, call)
    if (term.type === solitaire) refuse('接龙不需要填写')
    const contents = call.fields.json<Answer[]>('contents')
    if (!Array.isArray(contents) || !contents.length) refuse('请填写后再提交')
    // Whoever has had the form open while it was changed has answered other questions.
    const answered = term.readAs.get(call.account.telephone) ?? term.contents
    // readAs holds the questions as this account has read them, by telephone; without such a
    // record the present ones count as read. The comparison is by JSON text, so any change to a
    // question, even in wording, refuses the hand-in.
    if (JSON.stringify(answered) !== JSON.stringify(term.contents)) refuse('填表项已更新，请核对后再提交')
    // The other parent may have sent the picture.
    const before = this.#filesBefore(term, recipient)
    // The files are checked while the former commit and draft are still there to tell which ones
    // were sent before; #commit replaces both.
    const files = this.book.filesIn(term, contents)
    this.office.attachments.handedIn(call, files, id => before.includes(id))
    this.#commit(term, recipient, contents)
  }

  /** Those that another parent has sent for the same child. */
  #filesBefore(term: Term, { commit, draftFiles = [] }: TermRecipient): number[] {
    return [...this.book.filesIn(term, commit?.contents ?? []), ...draftFiles]
  }

  #keepDraft(call: Call): void {
    const term = this.book.find(call.fields.number('termId'))
    const recipient = this.book.answerer(term, call)
    const before = this.#filesBefore(term, recipient)
    const draft = call.fields.json<TermRecipient['draft']>('objects')
    if (!Array.isArray(draft)) refuse('没有可保存的内容')
    recipient.draft = draft
    // Only files already known for this recipient or sent by this account are noted. Since
    // #filesBefore later accepts whatever stands here, an unfiltered list would let a draft bring
    // in files of others.
    recipient.draftFiles = draft
      .flatMap(question => question?.valueList ?? [])
      .flatMap(({ submitData }) => (Array.isArray(submitData) ? submitData : []))
      .map((file?: { id?: unknown }) => Number(file?.id))
      .filter(id => before.includes(id) || this.office.attachments.isFrom(call.account, id))
  }

  /** Each reads his own answers, the publisher everybody's. */
  #readable(call: Call, id = call.fields.number('commitId')) {
    const found = this.book.commit(id)
    const { term, recipient } = found
    // Looks through all identities of the account, so a parent can read a child's answers while
    // another identity is the present one.
    const isOwn = call.account.identities().some(one => this.book.recipient(term, one) === recipient)
    const mayRead = isOwn || this.book.isBy(term, call.identity)
    return mayRead ? { ...found, isOwn } : refuse('您没有权限查看这份答卷')
  }

  #sendBack({ fields, identity }: Call): void {
    // Each hand-in gets a new id, so an id from before the latest one finds no commit and is
    // refused: nobody sends back answers that he has not seen.
    const { term, recipient, commit } = this.book.commit(fields.number('commitId'))
    if (!this.book.isBy(term, identity)) refuse('只能驳回自己发布的任务')
    this.book.refuseClosed(term)
    if (commit.status === 1) refuse('这份答卷已经驳回')
    const reason = fields.text('reason').trim()
    Object.assign(commit, { status: 1, reason })
    // The form returns to the to-do lists with the reason. The stored reason may be empty; only
    // the message falls back to a standard text.
    this.book.remind(term, [recipient], '信息收集被驳回', reason || '请重新填写')
  }

  /** The answers with the files that they name. */
  withFiles(term: Term, { contents, createTime }: Commit) {
    // filesIn is asked for one answer at a time, so each gets just its own files, and none where
    // the question takes no files.
    return contents.map(answer => ({
      ...answer,
      createTime,
      attachment: this.office.attachments.items(this.book.filesIn(term, [answer])),
    }))
  }

  readonly operations: Operations = {
    'api-infoGather/commit/addCommit': call => this.#handIn(call),
    'api-infoGather/commit/reject': call => {
      this.#sendBack(call)
      return new Reply(null, 1, '已驳回')
    },
    'api-infoGather/commit/contents': call => {
      const { term, commit } = this.#readable(call)
      return this.withFiles(term, commit)
    },
    'api-infoGather/commit/commitInfo': call => {
      const { commit } = this.#readable(call)
      return { id: commit.id, status: commit.status, reason: commit.reason }
    },
    'api-infoGather/commit/update': call => {
      const { commit, isOwn } = this.#readable(call, call.fields.number('id'))
      // Only a reader other than the answering side marks the answers as read. This operation
      // takes the commit's id from the field id, not commitId.
      if (!isOwn) commit.readStatus = 1
    },
    'api-infoGather/commit/addCacheCommit': call => this.#keepDraft(call),
    'api-infoGather/commit/selCacheCommit': call => {
      // Goes by the present identity alone and gives null both for somebody who is no recipient
      // and for one without a draft.
      const term = this.book.find(call.fields.number('id'))
      return { objects: this.book.recipient(term, call.identity)?.draft ?? null }
    },
  }
}
