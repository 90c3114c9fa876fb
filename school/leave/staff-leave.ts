/*
 * Serves the staff side of leave, with the records and forms that the constructor passes to the
 * base class. One lookup lists the models of a kind, a second gives one model's contents and the
 * people of its flow, and filing hands the answers to the base class, which returns the new entry.
 * The three handlers written here each pass the caller through `staff` first or while building
 * their result, so a non-staff identity is refused.
 */
import type { Office } from '../office/office'
import { refuse, type Operations } from '../office/operation'
import { type LeaveRecords, shownContents } from '../records/leave'
import type { Identity } from '../records/types'
import { LeaveBook, named } from './book'
import { seedLeaves } from './first-leaves'
import { formMaker, staffForms } from './forms'

/** Leave of staff, and the punches that they make up for. */
export class StaffLeave extends LeaveBook {
  constructor(office: Office, records: LeaveRecords) {
    // Built before `super`, since `this` cannot be used until the base constructor has returned.
    const forms = staffForms(formMaker(office), () => office.now())
    super(office, 'staff', records.staff, forms)
    seedLeaves(this, office)
  }

  readonly operations: Operations = {
    ...this.lists('api-teacher/leave/Commit/'),

    'api-teacher/leave/Model/SelLeaveType': ({ fields, identity }) => {
      // The punch page's menu names no type: it offers what makes up for a punch.
      const kinds = { 1: ['leave'], 2: ['report'] }[fields.number('type') ?? 0] ?? ['makeUp']
      // `staff` either refuses or returns an object, which is truthy, so the list is what comes
      // back. Type 1 gives the `leave` models, type 2 the `report` ones, and a missing or other
      // type `makeUp`.
      return (
        staff(identity) &&
        this.models
          .filter(({ kind }) => kinds.includes(kind))
          .map(({ id, title, image }) => ({ id, title, image }))
      )
    },

    'api-teacher/leave/Model/SelLeaveCommitModel': ({ fields, identity }) => {
      const model = this.model(fields.number('type'))
      const { one, two, cc } = this.flow(model, staff(identity))
      return {
        model: { id: model.id, teacherLeaveContentBeanList: shownContents(model) },
        one: named(one),
        two: named(two),
        cc: named(cc),
      }
    },

    'api-teacher/leave/Commit/AddLeaveCommit': call => {
      const { fields, identity } = call
      return this.file({
        by: staff(identity),
        ...this.sent(call),
        nesting: fields.number('nesting') ?? 1,
        reportOf: fields.has('leaveId') ? this.reported(fields.number('leaveId'), identity) : undefined,
      }).id
    },
  }
}

function staff(identity: Identity): Identity {
  return identity.identity === 1 ? identity : refuse('仅限教职工使用')
}
