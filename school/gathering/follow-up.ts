/*
 * Shows how far the recipients of a term have got, gives out their answers and pictures, and
 * reminds those who are late. The plain status is open to whoever `lists.readable` lets through,
 * while the other operations go through `book.own` first. Figures are worked out afresh from the
 * recipients at each call, with people grouped by class and the staff as a group of their own.
 */
import type { Office } from '../office/office'
import { refuse, type Call, type Operations } from '../office/operation'
import type { SchoolClass } from '../records/types'
import type { FormAnswers } from './answers'
import { staffGroup, type TermBook } from './book'
import { takesFiles } from './encoding'
import type { TermLists } from './lists'
import { isAnswered, type Term, type TermRecipient } from './term'

/** Who has answered and what, class by class; and those are reminded who have not. */
export class FollowUp {
  constructor(
    private readonly office: Office,
    private readonly book: TermBook,
    private readonly lists: TermLists,
    private readonly answers: FormAnswers,
  ) {}

  /** One class with its people, or without a class the figures of all grades; `wanted` leaves out the others. */
  #status(call: Call, wanted: (recipient: TermRecipient) => boolean = () => true) {
    const term = this.lists.readable(call)
    const isOwn = this.book.isBy(term, call.identity)
    const all = this.#classesOf(term)
    // With several classes and no `classId`, no class is singled out and the reply has figures
    // only. A lone class is shown without being asked for, and an id that is not among the term's
    // classes falls back to the first. A term without classes leaves just the staff.
    const asked = call.fields.number('classId')
    // Whoever looks may lead a class that has not got it.
    const shown =
      asked === undefined && all.length > 1 ? undefined : (all.find(one => one.classId === asked) ?? all[0])
    const classes = shown ? [shown] : all
    // Each class writes the same list under its grade again; the map keeps the place of the first,
    // so grades come in the order of the classes.
    const grades = new Map(
      classes.map(one => [one.gradeNum, classes.filter(two => two.gradeNum === one.gradeNum)]),
    )
    const staff = this.book.inGroup(term, staffGroup)
    const inClasses = classes.flatMap(({ classId }) => this.book.inGroup(term, classId))
    // `wanted` thins out the names but not the figures, which count everybody in the group. The
    // staff are in the totals even when one class is shown.
    return {
      ...counts([...inClasses, ...staff]),
      noCall: isOwn ? 0 : 1,
      classMap: all.map(({ classId, gradeName, className }) => ({
        id: classId,
        className: gradeName + className,
      })),
      students: [...grades].map(([gradeNum, ofGrade]) => ({
        gradeNum,
        ...counts(ofGrade.flatMap(({ classId }) => this.book.inGroup(term, classId))),
        classes: ofGrade.map(one => {
          const people = this.book.inGroup(term, one.classId)
          return {
            ...one,
            isShowClassName: 1,
            ...counts(people),
            commit: shown && rows(people.filter(wanted), isOwn),
          }
        }),
      })),
      teachers: staff.length ? [{ ...counts(staff), teacher: rows(staff.filter(wanted), isOwn) }] : [],
    }
  }

  #classesOf(term: Term): SchoolClass[] {
    // Going through the directory gives its order and class data, and drops a group that is no
    // class, such as the staff.
    const groups = new Set(this.book.groupsOf(term).map(({ id }) => id))
    return this.office.directory.classes.filter(({ classId }) => groups.has(classId))
  }

  /** All who have answered, those of a class and the staff where one is named. */
  #answered(term: Term, classId?: number): TermRecipient[] {
    const groups = classId === undefined ? undefined : [classId, staffGroup]
    // Without a class `groups` is undefined and `?? true` lets everybody with a commit through.
    // The filter makes a new array, so `#details` can sort it without reordering the term's
    // recipients.
    return term.recipients.filter(one => one.commit && (groups?.includes(this.book.groupOf(one)) ?? true))
  }

  /** In the order in which they have answered. */
  #details({ fields, identity }: Call) {
    const term = this.book.own(fields.number('termId'), identity)
    // Times are compared as texts, which needs the year first and a fixed width. Equal times fall
    // back to the id, so the order stays the same from call to call.
    return {
      commitListMap: this.#answered(term, fields.number('classId'))
        .sort((a, b) => a.commit!.createTime.localeCompare(b.commit!.createTime) || a.id - b.id)
        .map(({ userName, commit }) => ({ userName, cimmitData: this.answers.withFiles(term, commit!) })),
    }
  }

  #pictures({ fields, identity }: Call) {
    const term = this.book.own(fields.number('termId'), identity)
    // `takesFiles` lets two types through and the test for 5 leaves one of them. Numbers are
    // collected because an answer names its question by number.
    const pictures = new Set(
      term.contents.filter(one => takesFiles(one) && one.type === 5).map(one => one.number),
    )
    return this.book.groupsOf(term).flatMap(({ id, className }) => {
      // A shallow copy with fewer recipients lets `#answered` work on one group; the real term
      // stays as it is and is the one that `filesIn` gets.
      const commit = this.#answered({ ...term, recipients: this.book.inGroup(term, id) })
        .map(({ userName, commit }) => ({
          userName,
          files: this.office.attachments
            .items(
              this.book.filesIn(
                term,
                commit!.contents.filter(({ number }) => pictures.has(number)),
              ),
            )
            .map(({ fileUrl }) => fileUrl),
        }))
        .filter(({ files }) => files.length)
      // The empty array vanishes in `flatMap`, so a class without pictures has no entry at all.
      return commit.length ? [{ className, commit }] : []
    })
  }

  #remind({ fields, identity }: Call): void {
    const term = this.book.own(fields.number('id'), identity)
    this.book.refuseClosed(term)
    const classId = fields.number('classId')
    // Without a class everybody late is wanted. With one, a form also reminds the staff, who
    // belong to no class and would otherwise be passed over; a term of type 11 keeps to the named
    // class.
    const isWanted = (one: TermRecipient) => {
      const group = this.book.groupOf(one)
      return classId === undefined || group === classId || (group === staffGroup && term.type !== 11)
    }
    const late = term.recipients.filter(one => !isAnswered(one) && isWanted(one))
    if (!late.length) refuse('没有需要提醒的人')
    this.book.remind(term, late, term.type === 11 ? '接龙提醒' : '信息收集提醒')
  }

  readonly operations: Operations = {
    'api-infoGather/commit/list': call => this.#status(call),
    'api-infoGather/commit/readListInfo': call => {
      // `#status` alone would admit any reader, so ownership is settled before it.
      this.book.own(call.fields.number('termId'), call.identity)
      const read = call.fields.number('readStatus') === 1 ? 1 : 0
      // Somebody without a commit has no `readStatus`, which equals neither 0 nor 1, so this lists
      // only people who have answered.
      return this.#status(call, ({ commit }) => commit?.readStatus === read)
    },
    'api-infoGather/commit/commitDetails': call => this.#details(call),
    'api-infoGather/commit/pics': call => this.#pictures(call),
    'api-infoGather/term/expeditingTerm': call => this.#remind(call),
    'api-chains/RemindChains': call => this.#remind(call),
  }
}

function counts(people: TermRecipient[]) {
  return { needCommit: people.length, alreadyCommit: people.filter(isAnswered).length }
}

/** Whose answer was sent back concerns no other family. */
function rows(people: TermRecipient[], isOwn: boolean) {
  // Spreading undefined adds nothing, so for somebody without a commit these keys are absent and
  // not null.
  return people.map(({ id, userName, commit }) => ({
    userName,
    identityId: id,
    ...(commit && { commitId: commit.id, readStatus: commit.readStatus }),
    ...(commit && isOwn && { status: commit.status }),
  }))
}
