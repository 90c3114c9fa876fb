import type { Office } from '../office/office'
import { paged, refuse, refuseReader, type Call, type Operations } from '../office/operation'
import { grouped } from '../office/grouped'
import { isWithin, spanOf } from '../office/spans'
import type { Identity, Student } from '../records/types'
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

  #child(call: Call): Student {
    const { fields, identity } = call
    const { directory } = this.office
    const child = directory.student(fields.number('studentId') ?? identity.id) ?? refuse('没有找到这名学生')
    const concerns = (one: Identity) =>
      one.identity === 2
        ? one.id === child.studentId
        : directory.classesSeenBy(one).some(({ classId }) => classId === child.classId)
    return concerns(identity) ? child : refuseReader(call, concerns, '只能查看自己孩子的作业评价')
  }

  /** In whichever class, newest first; `isType` as in `spanOf`. */
  #records(call: Call, isType: number | undefined, subject = ''): ChildRecord[] {
    const child = this.#child(call)
    const span = spanOf(call.fields, this.office, String(isType))
    return this.ledger
      .recordsOf()
      .filter(record => isWithin(span, record.day) && (!subject || record.subject === subject))
      .flatMap(record => {
        const entry = this.ledger.entriesOf(record).find(({ student }) => student === child)
        return entry ? { ...record, entry } : []
      })
  }

  readonly operations: Operations = {
    'api-homeworkCount/selParentList': call => {
      const { fields } = call
      const type = fields.number('type')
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
      const child = this.#child(call)
      const record = this.ledger.find(call.fields.number('id')) ?? refuse('作业不存在或已被删除')
      const entry =
        this.ledger.entriesOf(record).find(({ student }) => student === child) ?? refuse('这不是您孩子的作业')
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
