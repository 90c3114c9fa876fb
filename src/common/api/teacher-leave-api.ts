import { formCalls } from './form-calls'

const names = {
  '': [
    'selectStatus',
    'insertStudentLeaveRecord',
    'selectLeaveDesc',
    'updateStatusByContinue',
    'selectLeaveType',
    'updateStatus',
    'teacherlookUpstudentLeave',
    'updateApprovalDesc',
    'ApprovalDesc',
    'selectNormalLeave',
    'selectGrade',
    'selectApprovalStatus',
  ],
  'Model/': ['SelLeaveCommitModel', 'SelLeaveType'],
  'Commit/': [
    'AddLeaveCommit',
    'SelLeaveCommitList',
    'SelLeaveCommitOne',
    'SelTeacherClass',
    'SelLeaveCommitRevoke',
    'SelNewReportNum',
    'SelLeaveCommitCc',
    'SelLeaveCommitAndModel',
    'selAllClass',
  ],
} as const

type Names = typeof names

/** Leave of staff: the calls of `api` for students' leave, by the same names, and one more. */
export const teacherLeaveApi = formCalls(
  Object.fromEntries(
    Object.entries(names).flatMap(([group, operations]) =>
      operations.map(name => [name, `api-teacher/leave/${group}${name}`]),
    ),
  ) as Record<Names[keyof Names][number], string>,
)
