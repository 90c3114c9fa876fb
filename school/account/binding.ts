/*
 * Ties children to accounts through the directory's list of guardians, which every operation here
 * reads or changes in place. A phone first asks what it will meet: an unknown child, a free one,
 * or one that is taken, together with the telephone whose code is then needed. Binding checks all
 * of it again, so it doesn't depend on that question having been asked.
 */
import type { Fields } from '../office/fields'
import type { Office } from '../office/office'
import { refuse, type Operations } from '../office/operation'
import type { Account, Guardian, Student } from '../records/types'
import type { TextCodes } from './text-codes'

/** What the check before a binding may find. */
const found = { taken: 20005, free: 20006, unknown: 20007 }
const unknownChild = '未找到该学生，请核对班级和姓名'

/** Children bound to accounts: each makes its account a parent. */
export class Binding {
  constructor(
    private readonly office: Office,
    private readonly codes: TextCodes,
  ) {}

  /**
   * The name must match exactly once the blanks around it are gone. Without a class nothing is
   * searched; of two children with the same name in a class the first is found.
   */
  #student(fields: Fields): Student | undefined {
    const place = { schoolId: fields.number('school_id'), classId: fields.number('class_id') }
    if (place.classId === undefined) return undefined
    const name = fields.text('user_name').trim()
    return this.office.directory.studentsIn(place).find(({ userName }) => userName === name)
  }

  /** Whose code lets others bind the child too; the asking account itself, if it has the child already. */
  #holder(student: Student, account: Account): Account | undefined {
    const holders = this.office.directory.guardians
      .filter(guardian => guardian.student === student)
      .map(guardian => guardian.account)
    // The asking account goes before the first guardian. If A bound the child and then B, B gets B
    // back, and `bindUser` can tell a repeated binding by that alone.
    return holders.find(holder => holder === account) ?? holders[0]
  }

  #own(account: Account, fields: Fields): Guardian {
    const studentId = fields.number('student_id')
    const own = this.office.directory.guardians.find(
      guardian => guardian.account === account && guardian.student.studentId === studentId,
    )
    return own ?? refuse('该孩子没有绑定在当前账号')
  }

  readonly operations: Operations = {
    'api-user/bindUserverification': ({ fields, account }) => {
      const student = this.#student(fields)
      if (!student) return { code: found.unknown, msg: unknownChild }
      const holder = this.#holder(student, account)
      return holder ? { code: found.taken, telephone: holder.telephone } : { code: found.free }
    },
    'api-user/bindUser': ({ fields, account }) => {
      const student = this.#student(fields) ?? refuse(unknownChild)
      const relation = fields.text('relationship') || refuse('请选择关系')
      const holder = this.#holder(student, account)
      // Comes before the code is redeemed, so a repeated binding is refused without touching it. A
      // free child has no holder and needs no code.
      if (holder === account) refuse('已被当前账号绑定，不能重复绑定')
      // The number comes from the school's records, whatever number the phone names.
      if (holder) this.codes.redeem(holder.telephone, fields.text('verification_code'))
      this.office.directory.guardians.push({ account, student, relation })
    },
    'api-user/bindStu': ({ account }) =>
      this.office.directory
        .childrenOf(account)
        .map(({ studentId, userName, classId }) => ({ studentId, userName, classId })),
    'api-user/setRelationship': ({ fields, account }) => {
      // The child is looked up before the relation is read: a child of another account is refused
      // first.
      this.#own(account, fields).relation = fields.text('relationship') || refuse('请选择关系')
    },
    'api-user/removeBindStu': ({ fields, account }) => {
      const { guardians } = this.office.directory
      // `#own` refuses when there is no such binding, so the index is never -1, which would take
      // out the last guardian of the list.
      guardians.splice(guardians.indexOf(this.#own(account, fields)), 1)
    },
  }
}
