import dayjs from 'dayjs'
import { isAmong } from '../office/audience'
import type { Office } from '../office/office'
import { refuse, refuseReader, type Call, type Operations } from '../office/operation'
import { covers, type LeaveCommit, type LeaveRecords, said, shownContents } from '../records/leave'
import type { Identity } from '../records/types'
import { decidersOf, detailPages, named, type LeaveBook } from './book'

export interface Verdict {
  status: 1 | 2
  reject?: string
  /** Asks for a report on return: the id of its form, or just any. */
  report?: number | true
}

/** What becomes of a request: who may read it, decide on it and withdraw it, and the report that may follow. */
export class LeaveDecisions {
  readonly operations: Operations

  constructor(
    private readonly office: Office,
    leave: LeaveBook,
    staffLeave: LeaveBook,
    private readonly records: LeaveRecords,
  ) {
    // Nobody decides about a child that has left the school.
    office.directory.onFarewell(student => {
      const own = leave.commits.filter(commit => commit.student === student)
      for (const commit of own) if (decidersOf(commit).length) this.#takeBack(commit)
    })
    this.operations = {
      ...this.#operationsOf(leave, 'api-leave/Commit/', (commit, reader) => ({
        ...rowFor(reader, leave, commit),
        ...flowOf(commit),
        schoolWxmpLeaveResultList: leave.answers(commit),
      })),
      ...this.#operationsOf(staffLeave, 'api-teacher/leave/Commit/', (commit, reader) => ({
        dataBean: {
          ...rowFor(reader, staffLeave, commit),
          schoolWxmpTeacherLeaveResultList: staffLeave.answers(commit),
        },
        one: asked(commit.one, commit.status === 1 && commit.approveName),
        two: asked(commit.two, commit.status2 === 1 && commit.approveName2),
        cc: named(commit.cc),
        bnt: isAmong(decidersOf(commit), reader) ? 1 : null,
      })),
      'api-teacher/leave/Commit/selAllClass': ({ identity }) =>
        office.directory.grades
          .filter(({ schoolId }) => schoolId === identity.schoolId)
          .map(({ gradeId, gradeNum, gradeName }) => ({ id: gradeId, gradeNum, gradeName })),
    }
  }

  /** Decides the level whose turn it is; whoever comes second reads who was first. */
  decide(book: LeaveBook, commit: LeaveCommit, by: Identity, verdict: Verdict): void {
    mayDecide(commit, by, verdict)
    const { status, reject = '', report } = verdict
    const first = commit.status === 0
    const level = first
      ? { status, approveName: by.userName }
      : { status2: status, approveName2: by.userName }
    Object.assign(commit, level, { approveTime: this.office.time(), reject: status === 2 ? reject : '' })
    this.#settle(commit)

    if (status === 1 && first && commit.two.length) return book.putBefore(commit, commit.two)
    if (status === 1 && report) askForReport(book, commit, report)
    this.#answerApplicant(commit)
    if (status === 1) this.#sendCopies(commit)
  }

  /** Only what nobody has decided yet can be taken back, and only by those whose request it is. */
  withdraw(book: LeaveBook, commit: LeaveCommit, by: Identity): void {
    mayWithdraw(book, commit, by)
    this.#takeBack(commit)
  }

  #takeBack(commit: LeaveCommit): void {
    commit.status = 3
    this.#settle(commit)
  }

  /** Nobody has to act on it as it stood until now. */
  #settle(commit: LeaveCommit): void {
    if (commit.modelType === 2) this.#follow(commit)
    this.office.messages.settle(pageOf(commit, '&isTeacher=1'))
  }

  /** Whoever has reported a child back early is on no leave any more, whether or not a report was asked for. */
  #follow({ status, model, results, partOf, student }: LeaveCommit): void {
    for (const leave of partOf) leave.reportType = status
    const back = said(model, results, ({ type }) => type === 2)
    if (status !== 1 || !back) return
    // Nobody comes for less than an hour: a leave that was about to begin is over as well.
    const soon = dayjs(back).add(1, 'hour').format('YYYY-MM-DD HH:mm')
    const known = this.records.student.filter(leave => leave.student === student && covers(leave, back, soon))
    for (const leave of [...partOf, ...known]) if (back < leave.endTime) leave.returned = back
  }

  #read(commit: LeaveCommit, person: Identity): void {
    for (const view of ['', '&isTeacher=1', '&isTeacher=2']) {
      this.office.messages.markRead(person, { openPage: pageOf(commit, view) })
    }
  }

  /** A student's leave concerns the parents, whoever filed it. */
  #answerApplicant(commit: LeaveCommit): void {
    const { applicant, student, fixedFormwork, userName, reject, reportFlag, reportTitle } = commit
    const refused = commit.status === 2 || commit.status2 === 2
    const owed = reportFlag ? `，请提交${reportTitle}` : ''
    this.office.messages.send({
      to: [
        ...(applicant.identity === 1 ? [applicant] : []),
        ...(student ? this.office.directory.parentsOf(student) : []),
      ],
      title: refused ? '申请被驳回' : '申请已同意',
      body: `${userName}的${fixedFormwork}${refused ? `被驳回：${reject}` : `已同意${owed}`}`,
      // A report is read, and filed again, from its leave.
      openPage: pageOf(commit.partOf[0] ?? commit),
    })
  }

  #sendCopies(commit: LeaveCommit): void {
    const { className, userName, fixedFormwork } = commit
    const body = `${className} ${userName}的${fixedFormwork}已同意`
    this.office.messages.send({
      to: commit.cc,
      title: '请假抄送',
      body,
      openPage: pageOf(commit, '&isTeacher=2'),
    })
  }

  #operationsOf(
    book: LeaveBook,
    prefix: string,
    answer: (commit: LeaveCommit, reader: Identity) => unknown,
  ): Operations {
    /** The attendance of a class leads to its leaves. */
    const watches = ({ student }: LeaveCommit, reader: Identity): boolean =>
      this.office.directory.classesWatchedBy(reader).some(({ classId }) => classId === student?.classId)
    /** Whose request it is, who decides on it, who gets a copy; the same for all that belongs to it. */
    const concerns = (commit: LeaveCommit, reader: Identity): boolean =>
      book.isOwn(commit, reader) ||
      watches(commit, reader) ||
      isAmong([...commit.one, ...commit.two, ...commit.cc], reader) ||
      commit.partOf.some(whole => concerns(whole, reader))
    const read = (call: Call): LeaveCommit => {
      const { fields, identity } = call
      const commit = book.commit(fields.number('id')) ?? refuse('申请不存在')
      if (!concerns(commit, identity)) refuseReader(call, one => concerns(commit, one), '申请不存在')
      this.#read(commit, identity)
      return commit
    }

    return {
      [`${prefix}SelLeaveCommitOne`]: call => answer(read(call), call.identity),
      [`${prefix}SelLeaveCommitAndModel`]: call => {
        const commit = read(call)
        const model = book.model(commit.reportModelId ?? refuse('该请假无需提交报备'))
        const contents = shownContents(model)
        return {
          reportModel: {
            id: model.id,
            leaveContentBeanList: contents,
            teacherLeaveContentBeanList: contents,
          },
          leaveCommit: { ...rowFor(call.identity, book, commit), ...flowOf(commit) },
        }
      },
      [`${prefix}SelLeaveCommitRevoke`]: ({ fields, identity }) => {
        const ids = new Set(fields.list('id'))
        const commits = [...ids].map(id => book.commit(id) ?? refuse('申请不存在'))
        const status = fields.number('status')
        // All of them or none: a refusal must not leave half of them done.
        if (status === 3) {
          for (const commit of commits) mayWithdraw(book, commit, identity)
          for (const commit of commits) this.withdraw(book, commit, identity)
          return
        }
        if (status !== 1 && status !== 2) return refuse('审批状态有误')
        const report = fields.number('reportFlag') === 1 && (fields.number('reportModelId') ?? true)
        const verdict = { status, reject: fields.text('reject'), report: report || undefined } as const
        for (const commit of commits) mayDecide(commit, identity, verdict)
        for (const commit of commits) this.decide(book, commit, identity, verdict)
      },
      [`${prefix}SelNewReportNum`]: ({ fields, identity }) => {
        const owed = book.owedReports(identity)
        if (fields.number('type') === 1) return owed.length
        return owed.map(({ id, reportId, approveTime }) => {
          const report = book.commit(reportId)
          return {
            id,
            reportId,
            approveTime: report?.approveTime || approveTime,
            reportReject: report?.reject,
          }
        })
      },
    }
  }
}

/** Says whose it is: only they take it back, or file its report. */
const rowFor = (reader: Identity, book: LeaveBook, commit: LeaveCommit) => ({
  ...book.row(commit),
  isOwn: Number(book.isOwn(commit, reader)),
})

const flowOf = ({ one, cc }: LeaveCommit) => ({ listTeacher: named(one), listCc: named(cc) })

/** The people of one level; `approve` marks the one who has agreed. */
function asked(people: Identity[], agreed: string | false) {
  return named(people).map(person => ({ ...person, approve: Number(person.teacherName === agreed) }))
}

function pageOf({ family, id }: LeaveCommit, view = ''): string {
  return `${detailPages[family]}?id=${id}${view}`
}

/** Only leaves are followed by reports, and only where the school has a form for them. */
function askForReport(book: LeaveBook, commit: LeaveCommit, wanted: number | true): void {
  const forms = book.models.filter(({ kind }) => kind === 'report')
  const form = forms.find(({ id }) => id === wanted) ?? forms[0]
  if (commit.modelType !== 1 || !form) return
  Object.assign(commit, { reportFlag: 1, reportModelId: form.id, reportTitle: form.title })
}

function mayDecide(commit: LeaveCommit, by: Identity, { status, reject = '' }: Verdict): void {
  if (!isAmong(decidersOf(commit), by)) refuse(whyNot(commit, by))
  if (status === 2 && !reject.trim()) refuse('请填写驳回理由')
}

function mayWithdraw(book: LeaveBook, commit: LeaveCommit, by: Identity): void {
  if (!book.isOwn(commit, by)) refuse('只能撤销自己的申请')
  if (commit.status !== 0) refuse(commit.status === 3 ? '该申请已撤销' : '该申请已审批，不能撤销')
}

function whyNot({ status, one, two, approveName, approveName2 }: LeaveCommit, by: Identity): string {
  if (!isAmong([...one, ...two], by)) return '您没有审批该申请的权限'
  if (status === 3) return '该申请已撤销'
  if (!approveName) return '还没有轮到您审批'
  return `该申请已由${approveName2 || approveName}审批`
}
