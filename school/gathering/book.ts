import dayjs from 'dayjs'
import { isFor } from '../office/audience'
import type { Office } from '../office/office'
import { refuse, type Call } from '../office/operation'
import type { Identity } from '../records/types'
import { fileIds, takesFiles } from './encoding'
import {
  type Answer,
  type Commit,
  isAnswered,
  type NewTerm,
  solitaire,
  type Term,
  type TermRecipient,
  type TermSettings,
} from './term'

const pages = '/pages_task/informationGathering/collection'
/** Stands among the ids of classes. */
export const staffGroup = 0
const written = 'YYYY-MM-DD HH:mm:ss'

/** All forms and lists: who gets which, when it opens and closes, and what has been answered. */
export class TermBook {
  readonly terms: Term[] = []
  /** Those that stand on to-do lists. */
  readonly #asking = new Set<Term>()

  constructor(private readonly office: Office) {
    office.attachments.keepWhile(id =>
      this.terms.some(term =>
        term.recipients.some(({ commit }) => commit && this.filesIn(term, commit.contents).includes(id)),
      ),
    )
    office.directory.onFarewell(() => {
      for (const term of this.terms.filter(one => this.statusOf(one) < 2))
        term.recipients = term.recipients.filter(one => isAnswered(one) || office.audience.isHere(one))
    })
  }

  /** Sends a form or list out, or begins to repeat it. Refuses recipients that the publisher may not address. */
  publish(given: NewTerm): Term {
    const term = this.record(given)
    if (term.loop) this.#repeat(term, this.office.today())
    else this.follow(term)
    return term
  }

  /** Goes on with other settings from today; the forms that it has made stay as they are. */
  repeatAs(master: Term, settings: Partial<TermSettings>): void {
    const changed = { ...master, ...settings }
    this.#somebodyFor(changed)
    if (changed.endTime !== master.endTime) changed.windowDay = this.#windowDay(changed.startDateTime)
    Object.assign(master, changed)
    this.#makeFor(master, this.office.today())
  }

  /** Writes a form down without telling anybody. */
  record({ publisher, type = 1, ...given }: NewTerm): Term {
    const now = this.office.time()
    const startDateTime = given.startDateTime || now
    const term: Term = {
      name: '信息收集',
      description: '',
      endDateTime: dayjs(this.office.now()).add(7, 'day').format('YYYY-MM-DD 22:00:00'),
      loop: 0,
      loopDay: '0',
      toGradeNums: [],
      toClassIds: [],
      toStudentIds: [],
      contents: [],
      ...given,
      startDateTime,
      windowDay: this.#windowDay(startDateTime),
      id: this.office.nextId(),
      type,
      publisher,
      createTime: now,
      announced: false,
      recipients: [],
      readAs: new Map(),
    }
    const recipients = this.#somebodyFor(term)
    if (!term.loop) term.recipients = recipients
    this.terms.unshift(term)
    return term
  }

  /** The single people among a form's recipients whom its publisher may still address. */
  stillNamed({ publisher, toStudentIds }: Term): string[] {
    return this.office.taskRecipients.stillOffered(publisher, toStudentIds)
  }

  #somebodyFor(term: Term): TermRecipient[] {
    const recipients = this.#recipientsOf(term)
    return recipients.length ? recipients : refuse('所选范围内没有接收人')
  }

  #recipientsOf({ publisher, toGradeNums, toClassIds, toStudentIds }: Term): TermRecipient[] {
    const chosen = { gradeNums: toGradeNums, classIds: toClassIds, people: toStudentIds }
    return this.office.taskRecipients.resolve(publisher, chosen)
  }

  /** Tells the recipients when it opens, and takes it off their lists when it closes. Again after its times have changed. */
  follow(term: Term): void {
    if (this.statusOf(term) !== 1) this.#close(term)
    this.office.at(term.startDateTime, () => this.#open(term))
    this.office.at(term.endDateTime, () => this.#close(term))
    this.office.lookAtClock()
  }

  /** 0 not open yet, 1 open, 2 closed, 3 deleted, 4 stopped. */
  statusOf(term: Term): 0 | 1 | 2 | 3 | 4 {
    const now = this.office.time()
    if (term.halted) return term.halted
    if (now < term.startDateTime) return 0
    return now < endOf(term) ? 1 : 2
  }

  /** 3 deletes, 4 stops; of a master nothing new is made any more, and what is out there stays. */
  halt(term: Term, how: 3 | 4): void {
    term.halted = how
    this.office.messages.settle(this.pageOf(term))
  }

  find(id: number | undefined): Term {
    return this.terms.find(term => term.id === id) ?? refuse('任务不存在或已被删除')
  }

  /** Refuses everybody but the publisher. */
  own(id: number | undefined, identity: Identity): Term {
    const term = this.find(id)
    return this.isBy(term, identity) ? term : refuse('只能操作自己发布的任务')
  }

  isBy({ publisher }: Term, { id, identity }: Identity): boolean {
    return publisher.id === id && publisher.identity === identity
  }

  hasAnswers({ recipients }: Term): boolean {
    return recipients.some(({ commit, joined }) => commit || joined)
  }

  /** Who answers as this identity. */
  recipient({ recipients }: Term, identity: Identity): TermRecipient | undefined {
    return recipients.find(one => isFor(one, identity))
  }

  /** The caller as the answering person: one of the account's own, by default the present one. */
  answerer(term: Term, { account, identity, fields }: Call): TermRecipient {
    const id = fields.number('identityId') ?? identity.id
    const own = account.identities().filter(one => one.id === id)
    return own.flatMap(one => this.recipient(term, one) ?? [])[0] ?? refuse('您不在这个任务的接收范围内')
  }

  refuseClosed(term: Term): void {
    const why = ['该任务还未开始', undefined, '该任务已截止', '该任务已被发布者删除', '该任务已被发布者停止']
    const text = why[this.statusOf(term)]
    if (text) refuse(text)
  }

  /** The classes that have got it, and the staff as one more. */
  groupsOf({ recipients }: Term): { id: number; className: string }[] {
    const { classes } = this.office.directory
    const classIds = new Set(recipients.map(one => this.groupOf(one)))
    const groups = classes
      .filter(({ classId }) => classIds.has(classId))
      .map(({ classId, gradeName, className }) => ({ id: classId, className: gradeName + className }))
    return classIds.has(staffGroup) ? [...groups, { id: staffGroup, className: '教师' }] : groups
  }

  groupOf({ classId = staffGroup }: TermRecipient): number {
    return classId
  }

  /** Those of a class, or of the staff; everybody without a group. */
  inGroup({ recipients }: Term, groupId: number | undefined): TermRecipient[] {
    return groupId === undefined ? recipients : recipients.filter(one => this.groupOf(one) === groupId)
  }

  commit(id: number | undefined): { term: Term; recipient: TermRecipient; commit: Commit } {
    for (const term of this.terms) {
      const recipient = term.recipients.find(({ commit }) => commit?.id === id)
      if (recipient?.commit) return { term, recipient, commit: recipient.commit }
    }
    return refuse('这份答卷已有改动，请重新查看')
  }

  /** Ids of the pictures and videos that answers name. */
  filesIn({ contents }: Term, answers: Answer[]): number[] {
    const numbers = contents.filter(takesFiles).map(({ number }) => number)
    return answers.filter(({ number }) => numbers.includes(Number(number))).flatMap(fileIds)
  }

  /** The address that messages and to-do items lead to. */
  pageOf({ id, type }: Term): string {
    return `${pages}/statisticalResult?termId=${id}&type=add&listType=${type}`
  }

  /** Rings, and stands on the to-do list until it is done. */
  remind(term: Term, recipients: TermRecipient[], title?: string, reason?: string): void {
    const { id, type, name, publisher, endDateTime } = term
    const isList = type === solitaire
    const to = recipients.flatMap(one => this.office.audience.readers(one))
    const pagePath = this.pageOf(term)
    this.office.messages.send({
      to,
      title: title ?? (isList ? '接龙' : '信息收集'),
      body: reason ? `${name}：${reason}` : name,
      openPage: pagePath,
      menuKey: isList ? 'Chains' : 'InfoGather',
    })
    this.office.todos.add({
      to,
      id,
      type: isList ? 4 : 3,
      pagePath,
      name,
      endTime: endDateTime.slice(0, 16),
      reject: reason,
      reason,
      userName: publisher.userName,
    })
  }

  /** Nobody is asked any more. */
  settle(term: Term, recipient: TermRecipient): void {
    this.office.messages.settle(this.pageOf(term), this.office.audience.readers(recipient))
  }

  #open(term: Term): void {
    if (this.#asking.has(term) || this.statusOf(term) !== 1) return
    this.#asking.add(term)
    term.announced = true
    this.remind(
      term,
      term.recipients.filter(one => !isAnswered(one)),
    )
  }

  /** Until it opens again, as one does whose deadline is put off. */
  #close(term: Term): void {
    if (this.statusOf(term) === 1) return
    this.#asking.delete(term)
    this.office.messages.settle(this.pageOf(term))
  }

  /** The end of the window is given for the day on which it is set, or for the first one where that is later. */
  #windowDay(startDateTime: string): string {
    const first = startDateTime.slice(0, 10)
    const today = this.office.today()
    return first > today ? first : today
  }

  /** Makes the form of a day, if it is one of the master's, and looks again on each day after. */
  #repeat(master: Term, day: string): void {
    if (master.halted) return
    const next = dayjs(day).add(1, 'day').format('YYYY-MM-DD')
    this.office.at(`${next} 00:00:00`, () => this.#repeat(master, next))
    this.#makeFor(master, day)
  }

  #makeFor(master: Term, day: string): void {
    if (this.terms.some(term => term.master === master && term.startDateTime.startsWith(day))) return
    const weekday = String(dayjs(day).day() || 7)
    const isChosen = master.loopDay === '0' || master.loopDay.split(',').includes(weekday)
    const { start, end } = windowOf(master, day)
    const isWithin = day >= master.startDateTime.slice(0, 10) && start < endOf(master)
    if (!isChosen || !isWithin || end <= this.office.time()) return

    // Nobody is there to choose others for those who have gone.
    const toStudentIds = this.stillNamed(master)
    const recipients = this.#recipientsOf({ ...master, toStudentIds })
    if (!recipients.length) return

    const { id: _, ...settings } = master
    const term: Term = {
      ...settings,
      id: this.office.nextId(),
      createTime: this.office.time(),
      loop: 0,
      startDateTime: start,
      endDateTime: end,
      toStudentIds,
      recipients,
      readAs: new Map(),
      master,
    }
    this.terms.unshift(term)
    this.follow(term)
  }
}

/** The end of the day of publishing is what the editor proposes: a form that repeats then goes on until it is stopped. */
function endOf({ loop, createTime, endDateTime }: Term): string {
  return loop && endDateTime.slice(0, 10) <= createTime.slice(0, 10) ? '9999' : endDateTime
}

/** When the form of a day opens and closes. */
function windowOf(master: Term, day: string) {
  const { startDateTime, startTime, endTime, endLimit, windowDay } = master
  const start = `${day} ${startTime ?? startDateTime.slice(11)}`
  if (endLimit) return { start, end: dayjs(start).add(endLimit, 'day').format(written) }
  const last = endTime ?? `${windowDay} 23:59:00`
  const days = Math.max(0, dayjs(last.slice(0, 10)).diff(windowDay, 'day'))
  return { start, end: `${dayjs(day).add(days, 'day').format('YYYY-MM-DD')} ${last.slice(11)}` }
}
