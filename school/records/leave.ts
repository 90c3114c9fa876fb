import type { Identity, PostKind, Student } from './types'

/** Students and staff have forms, requests and endpoints of their own, alike but for a few names. */
export type LeaveFamily = 'student' | 'staff'

interface FormOption {
  id: number
  options: string
}

/** 1 drop-down, 2 date and time, 3 text, 4 attachments, 5 check boxes, 6 radio buttons, 7 a form of its own. */
export type ContentType = 1 | 2 | 3 | 4 | 5 | 6 | 7

export interface FormContent {
  id: number
  title: string
  type: ContentType
  required: 0 | 1
  /** Contents of one group stand on one card. */
  groupId: number
  /** 2 gives the request its start, 3 its end. */
  fixedFormwork?: 2 | 3
  /** Type 7: the model of the form within. */
  modelKeyId?: number
  options: FormOption[]
}

export interface FormModel {
  id: number
  kind: 'leave' | 'report' | 'makeUp' | 'subForm'
  title: string
  /** Address of its picture, where forms are offered side by side. */
  image: string
  contents: FormContent[]
  /** The posts that decide at each level, and those that get a copy. */
  flow: { one: PostKind[]; two: PostKind[]; cc: PostKind[] }
  /** 1: the approver is proposed to ask for a report. */
  replyType: 0 | 1
}

/** One answer as it was sent: `result` is encoded by the content's type. */
export interface LeaveResult {
  contentId: number
  result: unknown
}

/** 0 waits, 1 agreed, 2 refused, 3 withdrawn. */
export type Decision = 0 | 1 | 2 | 3

export interface LeaveCommit {
  id: number
  family: LeaveFamily
  model: FormModel
  /** 1 leave, 2 report, 5 make-up clock-in. */
  modelType: 1 | 2 | 5
  /** Title of the form, as the applicant chose it. */
  fixedFormwork: string
  /** 1 a request, 2 and more a form within one. */
  nesting: number
  applicant: Identity
  /** Whom a student leave is for. */
  student?: Student
  schoolId: number
  gradeNum?: number
  classId?: number
  className: string
  userName: string
  results: LeaveResult[]
  matter: string
  startTime: string
  endTime: string
  commitTime: string
  /** Who decides first, who decides after them, who gets a copy. */
  one: Identity[]
  two: Identity[]
  cc: Identity[]
  /** Of the first level. */
  status: Decision
  /** Of the second level; 0 where there is none. */
  status2: Decision
  approveName: string
  approveName2: string
  approveTime: string
  reject: string
  reportFlag: 0 | 1
  reportModelId: number | null
  reportTitle: string
  reportId: number | null
  reportType: Decision | null
  /** When the child is back before the end that was asked for, as an agreed report tells. */
  returned?: string
  /** The leave that a report follows; the requests that a form within them belongs to. */
  partOf: LeaveCommit[]
}

/** All requests for leave, newest first. Who wants to know who is away asks here. */
export class LeaveRecords {
  readonly student: LeaveCommit[] = []
  readonly staff: LeaveCommit[] = []

  /**
   * The agreed leave of a child that touches a day, "2026-09-01", or a moment of it, "2026-09-01 08:00";
   * with `until` any moment between the two.
   */
  ofStudent(studentId: number, when: string, until = when): LeaveCommit | undefined {
    return this.student.find(
      commit => commit.student?.studentId === studentId && isAgreed(commit) && covers(commit, when, until),
    )
  }

  /** As `ofStudent`, for what had been asked for by then: a family does not wait until somebody has agreed. */
  askedFor(studentId: number, when: string, until: string): LeaveCommit | undefined {
    return this.student.find(
      commit =>
        commit.student?.studentId === studentId &&
        decisionOn(commit) < 2 &&
        commit.commitTime <= when &&
        covers(commit, when, until),
    )
  }

  /** As `ofStudent`, for one of the staff; with `form` only a leave of this name. */
  ofStaff(staffId: number, when: string, form?: string): LeaveCommit | undefined {
    return this.staff.find(
      commit =>
        commit.applicant.id === staffId &&
        isAgreed(commit) &&
        covers(commit, when) &&
        (form === undefined || commit.fixedFormwork === form),
    )
  }

  /** The times of a day, "08:05", at which one of the staff forgot to clock in, and was believed. */
  madeUpFor(staffId: number, day: string): string[] {
    return this.staff
      .filter(({ modelType, applicant }) => modelType === 5 && applicant.id === staffId)
      .filter(commit => isAgreed(commit) && commit.startTime.startsWith(day))
      .map(({ startTime }) => startTime.slice(11, 16))
  }
}

export const endOf = ({ endTime, returned = endTime }: LeaveCommit) => returned

export function covers(commit: LeaveCommit, when: string, until = when): boolean {
  const { modelType, startTime } = commit
  const { length } = when
  return modelType === 1 && startTime.slice(0, length) <= until && endOf(commit).slice(0, length) >= when
}

/** The one that counts: once the first level has agreed, that of the second. */
export function decisionOn({ status, two, status2 }: LeaveCommit): Decision {
  return status === 1 && two.length ? status2 : status
}

const isAgreed = (commit: LeaveCommit) => decisionOn(commit) === 1

export function blank(result: unknown): boolean {
  return result === undefined || result === null || String(result).trim() === ''
}

function ids(result: unknown): number[] {
  return blank(result) ? [] : String(result).split(',').map(Number)
}

/** Ids of the attachments among the answers. */
export function filesIn({ contents }: FormModel, results: LeaveResult[]): number[] {
  const fields = contents.filter(({ type }) => type === 4).map(({ id }) => id)
  return results.filter(({ contentId }) => fields.includes(contentId)).flatMap(({ result }) => ids(result))
}

/** The answer to one of the questions, as pages show it. */
export function said(
  { contents }: FormModel,
  results: LeaveResult[],
  which: (content: FormContent) => boolean,
): string {
  const content = contents.find(which)
  const result = results.find(({ contentId }) => contentId === content?.id)?.result
  if (!content || blank(result) || content.type === 4) return ''
  const { type, options, fixedFormwork } = content
  if (type === 7) return JSON.stringify(result)
  if (type !== 1 && type !== 5 && type !== 6) return String(result)
  const chosen = options.filter(({ id }) => ids(result).includes(id)).map(({ options: text }) => text)
  // A staff form sends the start that is picked from a list by its text.
  return chosen.join('、') || (fixedFormwork === 2 ? String(result) : '')
}

/** A form as the app draws it; pages read the choices under either name. */
export function shownContents({ contents }: FormModel) {
  return contents.map(({ options, ...content }) => ({
    ...content,
    leaveOptionsList: options,
    teacherLeaveOptionsList: options,
  }))
}
