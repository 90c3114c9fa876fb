/*
 * Answers questions about one child's homework from the ledger, without changing it. Every
 * operation starts from the child's own records, which are gathered and checked against the reader
 * in one place; lists and statistics then narrow them by period and subject, while the details
 * look up one id among all of them. Counts and points come from the same function the teachers'
 * figures use, so both sides read the same numbers.
 */
import type { Office } from '../office/office'
import { paged, refuse, refuseReader, type Call, type Operations } from '../office/operation'
import { grouped } from '../office/grouped'
import { isWithin, spanOf } from '../office/spans'
import type { Identity } from '../records/types'
import { toDetail } from './evaluation'
import { figuresOf, stateOf } from './figures'
import type { Entry, HomeworkLedger, LedgerRecord } from './ledger'

interface ChildRecord extends LedgerRecord {
  entry: Entry
}

/** The account of one child's homework, as the family reads it, and its teachers. */
export class ChildEvaluation {
  constructor(
    private readonly office: Office,
    private readonly ledger: HomeworkLedger,
  ) {}

  /**
   * What a child has done, newest first: all of it for the family, and for teachers what it did in their classes,
   * wherever it may be now.
   */
  #all(call: Call): ChildRecord[] {
    const { fields, identity } = call
    // Without a studentId the caller's own id is taken, which for a family is the child's id, as
    // the check below relies on.
    const studentId = fields.number('studentId') ?? identity.id
    // A record without an entry for this child drops out here, since flatMap flattens the empty
    // array away.
    const all = this.ledger.recordsOf().flatMap(record => {
      const entry = this.ledger.entriesOf(record).find(({ student }) => student.studentId === studentId)
      return entry ? { ...record, entry } : []
    })
    // Gives the readable records or false. For identity 2 an empty list still passes, because an
    // empty array is truthy: a child without homework gets an empty list, not a refusal. A teacher
    // needs at least one record from a class they see.
    const readBy = (one: Identity) => {
      if (one.identity === 2) return one.id === studentId && all
      const classes = this.office.directory.classesSeenBy(one)
      const own = all.filter(record => classes.some(({ classId }) => classId === record.class.classId))
      return own.length > 0 && own
    }
    return readBy(identity) || refuseReader(call, one => !!readBy(one), '只能查看自己孩子的作业评价')
  }

  /** `isType` as in `spanOf`. */
  #records(call: Call, isType: number | undefined, subject = ''): ChildRecord[] {
    const span = spanOf(call.fields, this.office, String(isType))
    return this.#all(call).filter(
      record => isWithin(span, record.day) && (!subject || record.subject === subject),
    )
  }

  readonly operations: Operations = {
    'api-homeworkCount/selParentList': call => {
      const { fields } = call
      const type = fields.number('type')
      // This list numbers its periods one below isType, so 1 becomes 2 and 2 becomes 3; 0 and a
      // missing type pass through unchanged.
      const records = this.#records(call, type && type + 1, fields.text('subject'))
      const wanted = records.filter(({ entry }) => stateOf(entry.status) === fields.number('status'))
      return paged(wanted, call).records.map(({ id, set, title, subject, time }) => ({
        id,
        type: set ? 1 : 2,
        title,
        subject,
        createTime: time,
      }))
    },
    'api-homeworkCount/selParentStatistics': call => {
      const { subjects } = this.office.directory
      const records = this.#records(call, call.fields.number('isType'))
      return [...grouped(records, ({ subject }) => subject)].map(([subject, own]) => {
        const figures = figuresOf(own.map(({ entry }) => entry))
        return {
          className: subject,
          classCode: subjects.find(({ subjectName }) => subjectName === subject)?.subjectId,
          notSubmitted: figures.lacking,
          submitted: figures.submitted,
          supplementary: figures.late,
          levelScore: figures.points,
        }
      })
    },
    'api-homeworkCount/selParentHomeWorkDetails': call => {
      const id = call.fields.number('id')
      // The search covers only what the reader may see, so an id for which the child has no entry
      // is refused just like one that does not exist.
      const record = this.#all(call).find(one => one.id === id) ?? refuse('作业不存在或已被删除')
      const { entry } = record
      return {
        status: stateOf(entry.status),
        title: record.title,
        levelName: entry.level?.levelName,
        comment: entry.work?.comment || undefined,
        circleDetail: toDetail(this.ledger.postOf(record)),
      }
    },
    'api-homeworkCount/statisticalList': call => {
      const records = this.#records(call, call.fields.number('isType'), call.fields.text('subject'))
      // Late work counts as handed in, since its state is 2. The score and the level counts cover
      // everything handed in within the period; only the list is paged.
      const handedIn = records.filter(({ entry }) => stateOf(entry.status) > 0)
      const given = (levelName: string) =>
        handedIn.filter(({ entry }) => entry.level?.levelName === levelName).length
      return {
        score: figuresOf(handedIn.map(({ entry }) => entry)).points,
        gatherList: this.ledger.levels
          .map(({ levelName }) => ({ levelName, num: given(levelName) }))
          .filter(({ num }) => num > 0),
        list: paged(handedIn, call).records.map(({ title, entry: { level } }) => ({
          title,
          levelName: level?.levelName,
          levelScore: level?.levelScore,
        })),
      }
    },
  }
}
