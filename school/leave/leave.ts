import type { Office } from '../office/office'
import { refuse, type Operations } from '../office/operation'
import { type LeaveRecords, shownContents } from '../records/leave'
import type { Identity, Student } from '../records/types'
import { LeaveBook, named } from './book'
import { seedLeaves } from './first-leaves'
import { formMaker, studentForms } from './forms'

/** Leave of students, and the forms that the school defines for it. */
export class Leave extends LeaveBook {
  constructor(office: Office, records: LeaveRecords) {
    super(office, 'student', records.student, studentForms(formMaker(office)))
    seedLeaves(this, office)
  }

  /** A parent files for the own child, a teacher for the students of the own class or grade. */
  #studentOf(identity: Identity, studentId: number | undefined): Student {
    const { directory } = this.office
    if (identity.identity === 2) {
      if (studentId !== undefined && studentId !== identity.id) refuse('只能为自己的孩子请假')
      return directory.student(identity.id) ?? refuse('学生不存在')
    }
    const student = directory.student(studentId) ?? refuse('请从班级点名中选择学生')
    const mayFile = directory.addressableClasses(identity).some(({ classId }) => classId === student.classId)
    return mayFile ? student : refuse('只能为本班学生请假')
  }

  readonly operations: Operations = {
    ...this.lists('api-leave/Commit/'),

    'api-leave/Model/SelLeaveType': ({ fields, account }) =>
      account &&
      this.models
        .filter(({ kind }) => kind === (fields.number('type') === 2 ? 'report' : 'leave'))
        .map(({ id, title, image }) => ({ id, title, image })),

    'api-leave/Model/SelLeaveCommitModel': ({ fields, identity }) => {
      const model = this.model(fields.number('type'))
      const studentId = fields.number('studentId')
      // An approver looks at report forms without a student.
      const student = identity.identity === 1 && !studentId ? undefined : this.#studentOf(identity, studentId)
      const { one, cc } = student ? this.flow(model, identity, student) : { one: [], cc: [] }
      return {
        id: model.id,
        leaveContentBeanList: shownContents(model),
        approver: named(one),
        listCc: named(cc),
      }
    },

    'api-leave/Commit/AddLeaveCommit': call => {
      const { fields, identity } = call
      const nesting = fields.number('nesting') ?? 1
      const studentId = fields.number('student_id')
      const sent = this.sent(call)
      // A report that somebody owes counts, wherever it was filled in.
      const reportOf = fields.has('leaveId')
        ? this.reported(fields.number('leaveId'), identity)
        : this.owedReports(identity).findLast(
            ({ reportModelId, student }) =>
              reportModelId === sent.form.id && student?.studentId === (studentId ?? identity.id),
          )
      // A form within a request comes before it: only the request says whom both are about.
      const unnamed = nesting > 1 && studentId === undefined
      return this.file({
        by: identity,
        student: reportOf?.student ?? (unnamed ? undefined : this.#studentOf(identity, studentId)),
        ...sent,
        nesting,
        reportOf,
      }).id
    },
  }
}
