import dayjs from 'dayjs'
import { isAmong } from '../office/audience'
import type { Office } from '../office/office'
import { paged, refuse, type Call, type Operations } from '../office/operation'
import { isWithin, spanOf } from '../office/spans'
import {
  blank,
  type ContentType,
  decisionOn,
  filesIn,
  type FormContent,
  type FormModel,
  type LeaveCommit,
  type LeaveFamily,
  type LeaveResult,
  said,
} from '../records/leave'
import type { Identity, PostKind, Student } from '../records/types'

interface NewLeave {
  by: Identity
  /** Of a student leave; a parent's own child without it. */
  student?: Student
  /** The form, by its title or its record; the first leave form without it. */
  form?: string | FormModel
  /** The answers as the app sends them; without them they are made of the next three. */
  results?: LeaveResult[]
  matter?: string
  startTime?: string
  endTime?: string
  nesting?: number
  /** The agreed leave that this is the report of. */
  reportOf?: LeaveCommit
}

const modelTypes = { leave: 1, subForm: 1, report: 2, makeUp: 5 } as const
export const detailPages = {
  student: '/pages_manage/leave/leaveDetail',
  staff: '/pages_manage/teacherLeave/leaveDetail',
}
const menuKeys = { student: 'LeaveApproval', staff: 'StaffLeaveApproval' }

/** The requests of one family: how they are filed, who has to do with them, and how they are read. */
export class LeaveBook {
  constructor(
    protected readonly office: Office,
    readonly family: LeaveFamily,
    /** Newest first. */
    readonly commits: LeaveCommit[],
    readonly models: FormModel[],
  ) {
    office.attachments.keepWhile(id =>
      this.commits.some(({ model, results }) => filesIn(model, results).includes(id)),
    )
  }

  /** Files a request, and puts it before those who decide. */
  file(request: NewLeave): LeaveCommit {
    const commit = this.record(request)
    if (commit.nesting < 2) this.putBefore(commit, commit.one)
    return commit
  }

  /** What a teacher tells of a child: nobody has to decide on it any more. */
  takeDown(told: NewLeave): LeaveCommit {
    const commit = this.record(told)
    // The family finds it among its own requests, and has to read that it was the school's.
    const matter = told.results ? `${commit.matter}（${told.matter}）` : commit.matter
    const agreed = { status: 1, approveName: told.by.userName, approveTime: this.office.time() } as const
    return Object.assign(commit, agreed, { matter })
  }

  /** Files a request without a word to anybody. */
  record({ by, form, nesting = 1, reportOf, ...answers }: NewLeave): LeaveCommit {
    const student = answers.student ?? (by.identity === 2 ? this.office.directory.student(by.id) : undefined)
    const model = this.model(form)
    const results = answers.results ?? this.#written(model, answers)
    const parts = this.#partsOf(by, model, results)
    const startTime = said(model, results, ({ fixedFormwork }) => fixedFormwork === 2)
    const endTime = said(model, results, ({ fixedFormwork }) => fixedFormwork === 3)
    if (endTime && endTime < startTime) refuse('结束时间不能早于开始时间')
    const about = student ?? by
    const place = { schoolId: about.schoolId, gradeNum: about.gradeNum, classId: about.classId }
    const commit: LeaveCommit = {
      ...place,
      ...this.flow(model, by, student),
      id: this.office.nextId(),
      family: this.family,
      model,
      modelType: modelTypes[model.kind],
      fixedFormwork: model.title,
      nesting,
      applicant: by,
      student,
      className: this.office.directory.classNameOf(about.classId) || by.roleName,
      userName: about.userName,
      results,
      matter: said(model, results, ({ type }) => type === 3),
      startTime,
      endTime,
      commitTime: this.office.time().slice(0, 16),
      status: 0,
      status2: 0,
      approveName: '',
      approveName2: '',
      approveTime: '',
      reject: '',
      reportFlag: 0,
      reportModelId: null,
      reportTitle: '',
      reportId: null,
      reportType: null,
      partOf: reportOf ? [reportOf] : [],
    }
    for (const part of parts) part.partOf.push(commit)
    if (reportOf) Object.assign(reportOf, { reportId: commit.id, reportType: 0 })
    this.commits.unshift(commit)
    return commit
  }

  /** Form and answers as a page sent them. */
  protected sent(call: Call): { form: FormModel; results: LeaveResult[] } {
    const { fields, identity } = call
    const form = this.model(fields.number('modelId'))
    const results = fields.json<LeaveResult[]>('leaveResultList')
    if (!Array.isArray(results)) return refuse('表单内容有误')
    this.office.attachments.handedIn(call, filesIn(form, results))
    const isGiven = ({ id }: FormContent) =>
      results.some(({ contentId, result }) => contentId === id && !blank(result))
    if (form.contents.some(one => one.required && !isGiven(one))) refuse('请填写好带星的选项')
    const within = form.contents.filter(one => one.type === 7 && isGiven(one))
    if (this.#partsOf(identity, form, results).length < within.length) refuse('子表单不存在，请重新填写')
    return { form, results }
  }

  /** Makes the request a matter of these people: to-do list, message, push. */
  putBefore(commit: LeaveCommit, people: Identity[]): void {
    const { id, family, fixedFormwork, className, userName, matter, startTime, endTime } = commit
    const openPage = `${detailPages[family]}?id=${id}&isTeacher=1`
    const name = `${userName}的${fixedFormwork}`
    this.office.todos.add({
      id,
      type: 1,
      pagePath: openPage,
      to: people,
      name,
      content: matter,
      reason: matter,
      fixedFormwork,
      className,
      userName,
      startTime,
      endTime,
      leaveType: commit.modelType,
      status: 0,
      userFlag: family === 'staff' ? 1 : 0,
    })
    this.office.messages.send({
      to: people,
      title: '请假审批',
      body: `${className} ${name}等待您审批`,
      openPage,
      menuKey: menuKeys[family],
    })
  }

  model(form?: string | number | FormModel): FormModel {
    if (typeof form === 'object') return form
    const found = this.models.find(({ id, kind, title }) =>
      form === undefined ? kind === 'leave' : id === Number(form) || title === form,
    )
    return found ?? refuse('表单不存在')
  }

  /**
   * Who decides and who gets a copy, for one applicant. Nobody decides on their own request while others
   * can; where a school has nobody in a post, its head decides.
   */
  flow({ flow }: FormModel, by: Identity, student?: Student) {
    const { schoolId, gradeNum, classId } = student ?? by
    const people = (posts: PostKind[]) =>
      posts
        .flatMap(kind => this.office.directory.holders(kind, { schoolId, gradeNum, classId }))
        .filter(person => student || !isAmong([by], person))
    const someone = () => {
      const heads = people(['head'])
      return heads.length ? heads : [by]
    }
    const posted = people(flow.one)
    const one = posted.length || !flow.one.length ? posted : someone()
    const two = people(flow.two).filter(person => !isAmong(one, person))
    return { one, two, cc: people(flow.cc).filter(person => !isAmong([...one, ...two], person)) }
  }

  commit(id: number | string | null | undefined): LeaveCommit | undefined {
    return this.commits.find(commit => commit.id === Number(id))
  }

  /** The requests of an identity: a parent's are those of the child, whoever filed them. */
  isOwn({ applicant, student }: LeaveCommit, identity: Identity): boolean {
    if (identity.identity === 2) return student?.studentId === identity.id
    return applicant.identity === 1 && applicant.id === identity.id
  }

  /** Agreed leaves that still need a report from this identity. */
  owedReports(identity: Identity): LeaveCommit[] {
    return this.commits.filter(
      commit =>
        this.isOwn(commit, identity) && commit.reportFlag && ![0, 1].includes(commit.reportType ?? -1),
    )
  }

  /** One of them, by its id. */
  reported(id: number | undefined, identity: Identity): LeaveCommit {
    const leave = this.commit(id)
    if (!leave || !this.isOwn(leave, identity) || !leave.reportFlag) return refuse('该请假无需提交报备')
    return leave.reportType === 0 || leave.reportType === 1 ? refuse('报备已提交') : leave
  }

  /** The lists of requests: one's own, those to decide, those copied to one. */
  protected lists(prefix: string): Operations {
    return {
      [`${prefix}SelLeaveCommitList`]: call => {
        const { fields, identity } = call
        const waits = (commit: LeaveCommit) => isAmong(turnOf(commit), identity)
        if (fields.number('type') !== 2) {
          return this.#listed(call, commit => this.isOwn(commit, identity) && hasState(commit, call))
        }
        if (fields.number('status') === 0) return this.#listed(call, waits)
        return this.#listed(call, commit => {
          const { one, two, status } = commit
          const asked = isAmong(status === 1 ? [...one, ...two] : one, identity)
          return asked && !waits(commit) && hasState(commit, call)
        })
      },
      [`${prefix}SelLeaveCommitCc`]: call =>
        this.#listed(call, commit => isAmong(commit.cc, call.identity) && hasState(commit, call)),
    }
  }

  /** The newest requests that the filters of a call let through, one page of them. */
  #listed(call: Call, belongs: (commit: LeaveCommit) => boolean) {
    const { fields } = call
    const title = fields.text('title').trim()
    const gradeNum = fields.number('gradeNum')
    const classId = fields.number('classId')
    const span = spanOf(fields, this.office)
    const rows = this.commits
      .filter(belongs)
      // A form within a request, and the report of a leave, are read with what they belong to.
      .filter(({ nesting, partOf }) => nesting < 2 && !partOf.length)
      .filter(commit => classId === undefined || commit.classId === classId)
      .filter(commit => gradeNum === undefined || commit.gradeNum === gradeNum)
      .filter(commit => fields.number('leaveType') !== 1 || commit.modelType === 5)
      .filter(({ commitTime }) => isWithin(span, commitTime))
      .filter(({ userName, fixedFormwork, matter }) =>
        `${userName} ${fixedFormwork} ${matter}`.includes(title),
      )
    return paged(rows, call).records.map(commit => this.row(commit))
  }

  /** A request as lists show it. */
  row(commit: LeaveCommit) {
    const { family, model, applicant, student, results, one, two, cc, returned, partOf, ...row } = commit
    return { ...row, two: named(two), replyType: model.replyType }
  }

  /** The answers in words, as the detail pages show them. */
  answers({ model, results }: LeaveCommit) {
    return model.contents.map(content => ({
      contentId: content.id,
      title: content.title,
      required: content.required,
      type: content.type,
      value: said(model, results, one => one === content),
      listAtt: this.office.attachments.items(filesIn({ ...model, contents: [content] }, results)),
    }))
  }

  /** The forms within a request, filed before it by the same person; several children may share one. */
  #partsOf(by: Identity, model: FormModel, results: LeaveResult[]): LeaveCommit[] {
    return model.contents.flatMap(({ id, type }) => {
      const result = results.find(({ contentId }) => contentId === id)?.result
      if (type !== 7 || blank(result)) return []
      const part = this.commit((result as { leaveId?: number }).leaveId)
      return part && part.nesting > 1 && part.applicant.token === by.token ? part : []
    })
  }

  /** Plausible answers for a request made in a few words. */
  #written(model: FormModel, { matter = '家中有事', startTime, endTime }: Partial<NewLeave>): LeaveResult[] {
    const day = dayjs(this.office.now()).add(1, 'day').format('YYYY-MM-DD')
    const texts: Partial<Record<ContentType, string>> = { 2: startTime ?? `${day} 08:00`, 3: matter }
    return model.contents.map(({ id, type, required, fixedFormwork, options }) => {
      // A punch is sent in words: the list that it was chosen from moves on.
      if (type === 1 && fixedFormwork === 2)
        return { contentId: id, result: startTime ?? options[0]?.options }
      if (fixedFormwork === 3) return { contentId: id, result: endTime ?? `${day} 18:00` }
      if (type === 4 && required) return { contentId: id, result: this.#picture() }
      return { contentId: id, result: texts[type] ?? (required ? options[0]?.id : null) }
    })
  }

  #picture(): number {
    const [account] = this.office.directory.accounts
    const bytes = Buffer.from('<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 4 3"/>')
    return this.office.attachments.add(account, { name: '病历.svg', type: 'image/svg+xml', bytes }).id
  }
}

function hasState(commit: LeaveCommit, { fields }: Call): boolean {
  const status = fields.number('status')
  return status === undefined || decisionOn(commit) === status
}

/** Who decides on the request itself next. */
export function decidersOf({ status, status2, one, two }: LeaveCommit): Identity[] {
  if (status === 0) return one
  return status === 1 && status2 === 0 ? two : []
}

/** Who has something to do with it next; the one who agreed to a leave also reads its report. */
function turnOf(commit: LeaveCommit): Identity[] {
  return commit.reportType === 0 ? commit.one : decidersOf(commit)
}

/** People of a flow, as pages show them. */
export function named(people: Identity[]) {
  return people.map(({ id, userName }) => ({ teacherId: id, teacherName: userName }))
}
