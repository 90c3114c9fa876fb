import type { AttachmentItem, Id } from '@/common/types'
import { readJson } from '@/common/utils/read-json'
import type { LeaveContent, SubFormRecord } from '@/components/leave-form/leave-form'
import { Missing, noData } from '@/common/utils/answers'
import { type LeaveFamily, staffLeave, studentLeave, withoutNulls } from './family'
import type { FlowPerson, FlowStep } from './flow'
import type { LeaveCommit } from './requests'

/** A request as its detail page reads it, the same for students and staff. */
export interface LeaveDetail {
  commit: CommitRecord
  answers: LeaveAnswer[]
  steps: FlowStep[]
  /** Waits for an approver who may be the reader. */
  undecided: boolean
}

export interface LeaveAnswer {
  title: string
  required?: number
  /** As of the form's fields. */
  type: number
  /** In words; of a form within the request, its record as JSON text. */
  value?: string | null
  listAtt?: AttachmentItem[] | null
}

export interface CommitRecord extends LeaveCommit {
  approveName?: string
  approveName2?: string
  /** 1: a report is usual after such a leave. */
  replyType?: number
  reportTitle?: string
  /** 0: somebody else's, which the reader can't take back. */
  isOwn?: 0 | 1
}

interface StudentData extends CommitRecord {
  listTeacher?: FlowPerson[]
  listCc?: FlowPerson[]
  schoolWxmpLeaveResultList?: LeaveAnswer[]
}

interface StaffData {
  dataBean?: CommitRecord & { schoolWxmpTeacherLeaveResultList?: LeaveAnswer[] }
  one?: FlowPerson[]
  two?: FlowPerson[]
  cc?: FlowPerson[]
  /** It is the reader's turn. */
  bnt?: unknown
}

/** The form of a report that is still owed, and the leave that it is owed for. */
export interface OwedReport {
  reportModel?: ReportModel | null
  leaveCommit: CommitRecord
}

export interface ReportModel {
  id: Id
  leaveContentBeanList?: LeaveContent[] | null
  teacherLeaveContentBeanList?: LeaveContent[] | null
}

/** What sets the detail pages of students and staff apart. */
export interface DetailFamily {
  folder: LeaveFamily['folder']
  calls: LeaveFamily['calls']
  /** An approver may agree on condition of a report. */
  asksForReports: boolean
  /** Tab of the application page that lists one's requests. */
  ownTab: number
  read(data: DetailData): LeaveDetail
  /** The same where the request comes without its flow. */
  readLeave(commit: CommitRecord): LeaveDetail
}

export type DetailData = StudentData & StaffData

export const studentDetail: DetailFamily = {
  folder: studentLeave.folder,
  calls: studentLeave.calls,
  asksForReports: true,
  ownTab: 2,
  read: readStudent,
  readLeave: readStudent,
}

export const staffDetail: DetailFamily = {
  folder: staffLeave.folder,
  calls: staffLeave.calls,
  asksForReports: false,
  ownTab: 1,
  read: readStaff,
  readLeave: dataBean => readStaff({ dataBean }),
}

function readStudent(answer: StudentData): LeaveDetail {
  const data = withoutNulls(answer)
  const { listTeacher = [], listCc = [], schoolWxmpLeaveResultList: answers = [] } = data
  const status = Number(data.status)
  const known = listTeacher.length > 0 || listCc.length > 0 || status === 1
  const decider = isDecided(status) ? [{ teacherName: data.approveName ?? '' }] : listTeacher
  const steps = [level('直接审批人', decider, status), copies(listCc, status === 1)]
  return { commit: data, answers, steps: known ? steps : [], undecided: status === 0 }
}

function readStaff(data: StaffData): LeaveDetail {
  const { dataBean, one = [], two = [], cc = [], bnt } = withoutNulls(data)
  if (!dataBean) throw new Missing(noData, 'failed')
  const { approveName, approveName2, schoolWxmpTeacherLeaveResultList: answers = [] } = withoutNulls(dataBean)
  const [status, status2] = [Number(dataBean.status), Number(dataBean.status2)]
  const first = level('第一级审批', decidedBy(one, status, approveName), status)
  const second = level('第二级审批', decidedBy(two, status2, approveName2), status2)
  // The second level has nothing to say before the first has agreed.
  if (status !== 1) second.state = undefined
  if (two.length) {
    first.passed = agreed(one)
    second.passed = agreed(two)
  }
  return {
    commit: { ...dataBean, two },
    answers,
    steps: [first, second, copies(cc, (two.length ? status2 : status) === 1)].filter(
      ({ people }) => people.length,
    ),
    undecided: two.length ? status2 === 0 && Boolean(bnt) : status === 0,
  }
}

function level(label: string, people: FlowPerson[], status: number): FlowStep {
  return {
    label,
    kind: 'decide',
    people,
    state: status <= 2 ? status : undefined,
    done: isDecided(status),
    passed: status === 1,
  }
}

function copies(people: FlowPerson[], passed: boolean): FlowStep {
  return { label: '抄送人', kind: 'copy', people, passed }
}

/** Once somebody has decided at a level, the others there have nothing to do with it. */
function decidedBy(people: FlowPerson[], status: number, name = ''): FlowPerson[] {
  return isDecided(status) && people.length ? [{ teacherName: name }] : people
}

const isDecided = (status: number) => status === 1 || status === 2
const agreed = ([first]: FlowPerson[]) => Number(first?.approve) === 1

/** The form within a request that a value names; nothing when it can't be read. */
export function subFormOf({ type, value }: LeaveAnswer): SubFormRecord | undefined {
  return Number(type) === 7 ? readJson<SubFormRecord>(value ?? '') : undefined
}
