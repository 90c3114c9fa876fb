/*
 * Keeps leave slips in memory and serves the calls to file, read, withdraw, refile and decide
 * them. One class serves both students and staff; the family picks the prefix of the calls, the
 * pages and the approvers. A slip starts at status 1 and asks its approvers by message, and
 * closing it settles that message. Who may see or decide a slip is worked out from the applicant's
 * present place at each call and not stored with the slip. LeaveSlips joins the calls of both
 * books into one table.
 */
import dayjs from 'dayjs'
import { isAmong } from '../office/audience'
import type { Office } from '../office/office'
import { refuse, refuseReader, type Call, type Operations } from '../office/operation'
import type { LeaveFamily } from '../records/leave'
import type { Identity, Place } from '../records/types'

/** 1 waits, 2 agreed, 3 refused, 4 withdrawn, 5 came to school after all. */
type Status = 1 | 2 | 3 | 4 | 5

/**
 * The fields named after a student hold the applicant's own id and name, for staff as well.
 */
interface Slip {
  id: number
  applicant: Identity
  studentId: number
  studentName: string
  /** 1 sick, 2 other. */
  leaveType: number
  /** 1 with times, 2 for the night at the dormitory. */
  normalLeave: number
  title: string
  createTime: string
  leaveStartTime: string
  leaveEndTime: string
  status: Status
  teacherName: string
  approvalOpinion: string
  approvalTime: string
}

/**
 * Everything but the applicant may be missing; #checked fills in defaults or refuses.
 */
export interface NewSlip {
  by: Identity
  leaveType?: number
  normalLeave?: number
  title?: string
  leaveStartTime?: string
  leaveEndTime?: string
}

/**
 * Codes count from 1 in the order given, so the order of the names is part of the meaning: 病假 is 1
 * and 事假 is 2, matching leaveType.
 */
const codes = (...names: string[]) => names.map((className, index) => ({ classCode: index + 1, className }))

/** Staff without a class of their own stand together in the list of classes. */
const elsewhere = { classId: 0, gradeName: '其他', className: '教职工' }

/** Slips with a fixed set of fields and one approver, beside the forms that the school defines. */
class SlipBook {
  /** Newest first. */
  readonly slips: Slip[] = []
  readonly operations: Operations

  constructor(
    private readonly office: Office,
    private readonly family: LeaveFamily,
  ) {
    const prefix = family === 'student' ? 'api-leave/' : 'api-teacher/leave/'
    // The field #calls is initialised before this body runs, so its entries are ready to be
    // prefixed here.
    this.operations = Object.fromEntries(
      Object.entries(this.#calls).map(([name, operation]) => [prefix + name, operation]),
    )
    this.#fill()
    office.directory.onFarewell(({ studentId: id }) => {
      // A parent's identity has kind 2 and carries the id of the child, so this finds the slips
      // whichever parent filed them. Those already decided keep their status.
      const own = this.slips.filter(slip => this.#isOwn(slip, { identity: 2, id }))
      for (const slip of own) if (slip.status === 1) this.#close(slip, { status: 4 })
    })
  }

  /**
   * Unlike #record alone, this also tells the approvers; #fill uses #record so that sample slips
   * ask nobody.
   */
  file(slip: NewSlip): Slip {
    const filed = this.#record(slip)
    this.#askApprovers(filed)
    return filed
  }

  #record({ by, ...fields }: NewSlip): Slip {
    // #checked refuses by throwing before the slip is put into the list, so a bad one is never
    // stored.
    const slip: Slip = {
      id: this.office.nextId(),
      applicant: by,
      studentId: by.id,
      studentName: by.userName,
      createTime: this.office.time(),
      ...this.#checked(fields),
      status: 1,
      ...undecided,
    }
    this.slips.unshift(slip)
    return slip
  }

  /** Slips of the last weeks, so that nobody looks at empty lists. */
  #fill(): void {
    const past: [title: string, leaveType: number, status: Status, approvalOpinion?: string][] = [
      ['参加亲戚的婚礼', 2, 4],
      ['去医院复查', 1, 2],
      ['想提前出发去旅行', 2, 3, '当天有重要安排，请另选时间'],
      ['感冒发烧', 1, 2],
    ]
    // Identities of kind 2 fill the students' book, all others that of the staff.
    const applicants = Object.values(this.office.people).flatMap(account => account.identities())
    for (const by of applicants.filter(({ identity }) => (identity === 2) === (this.family === 'student'))) {
      past.forEach(([title, leaveType, status, approvalOpinion = ''], index) => {
        // Entries lie a week apart, oldest first. With four of them, index 0 is filed 28 days ago
        // for a leave 27 days ago, and index 3 is filed 7 days ago for one 6 days ago.
        const day = (offset: number) =>
          dayjs(this.office.now())
            .subtract(7 * (past.length - index) - offset, 'day')
            .format('YYYY-MM-DD')
        const times = { leaveStartTime: `${day(1)} 08:00`, leaveEndTime: `${day(1)} 17:00` }
        const slip = this.#record({ by, title, leaveType, ...times })
        // A withdrawn slip names nobody, and a place without an approver gives an empty name.
        const teacherName = status === 4 ? '' : (this.#approversOf(slip)[0]?.userName ?? '')
        const decided = { status, approvalOpinion, teacherName, approvalTime: `${day(0)} 20:05:00` }
        Object.assign(slip, { createTime: `${day(0)} 18:30:00` }, decided)
      })
    }
  }

  #checked({
    leaveType = 2,
    normalLeave = 1,
    title = '',
    leaveStartTime = '',
    leaveEndTime = '',
  }: Omit<NewSlip, 'by'>) {
    if (!title) refuse('请填写请假原因')
    const now = dayjs(this.office.now())
    // A night at the dormitory ignores the times sent: asked for at 21:40, it runs from then until
    // 00:00 of the next day.
    if (normalLeave === 2) {
      leaveStartTime = now.format('YYYY-MM-DD HH:mm')
      leaveEndTime = now.add(1, 'day').format('YYYY-MM-DD 00:00')
    }
    // Times are compared as text, which works because they run from year to minute. A missing end
    // sorts before any start and is refused too; an end equal to the start passes.
    if (!leaveStartTime || leaveEndTime < leaveStartTime) refuse('请假时间有误')
    return { leaveType, normalLeave, title, leaveStartTime, leaveEndTime }
  }

  #askApprovers(slip: Slip): void {
    this.office.messages.send({
      to: this.#approversOf(slip),
      title: '请假审批',
      body: `${slip.studentName}的假条等待您审批`,
      openPage: this.#page('teacher/leavedetails', slip),
    })
  }

  /** Nobody has to decide on it any more. */
  #close(slip: Slip, how: Partial<Slip>): void {
    // The time of closing is set last and wins over one given in how. The page must be the same
    // text as in #askApprovers, since the messages to settle are found by it.
    Object.assign(slip, how, { approvalTime: this.office.time() })
    this.office.messages.settle(this.#page('teacher/leavedetails', slip))
  }

  #page(name: string, { id }: Slip): string {
    return `/pages_manage/${this.family === 'student' ? 'leave' : 'teacherLeave'}/${name}?id=${id}`
  }

  /** The class teacher decides for a student; for staff the grade leader, and for leaders the head. */
  #approversOf({ applicant }: Slip): Identity[] {
    const { directory } = this.office
    const place = this.#placeOf(applicant)
    if (this.family === 'student') return directory.holders('classTeacher', place)
    // Nobody leads themselves: a grade leader is taken out of the list, and if no other leader is
    // left the slip goes to the head. Staff with classId 0 skip the leaders altogether.
    const others = (people: Identity[]) => people.filter(({ id }) => id !== applicant.id)
    const leaders = place.classId ? others(directory.holders('gradeLeader', place)) : []
    return leaders.length ? leaders : directory.holders('head', { schoolId: applicant.schoolId })
  }

  /**
   * Where a slip counts: a head stands outside the classes, others count under the first class
   * they teach, else under the class of their identity, else under 0. A change of class therefore
   * moves old slips along.
   */
  #placeOf(applicant: Identity): Place {
    const { directory } = this.office
    if (directory.holdsPost(applicant, 'head'))
      return { schoolId: applicant.schoolId, classId: elsewhere.classId }
    const [taught] = directory.classesTaughtBy(applicant)
    const { schoolId, gradeNum, classId } = taught ?? applicant
    return { schoolId, gradeNum, classId: classId ?? elsewhere.classId }
  }

  /** The slips of staff are for those who lead them, not for every colleague. */
  #classesSeenBy(identity: Identity) {
    const { directory } = this.office
    if (this.family === 'student') return directory.classesSeenBy(identity)
    // Only the head also gets the entry for staff without a class. Staff who are neither head nor
    // grade leader get an empty list.
    if (directory.holdsPost(identity, 'head')) return [...directory.addressableClasses(identity), elsewhere]
    return identity.isGradeLeader ? directory.addressableClasses(identity) : []
  }

  /**
   * The kind is compared along with the id, because a parent's id is that of the child and means
   * something else than a teacher's.
   */
  #isOwn({ applicant }: Slip, identity: Pick<Identity, 'identity' | 'id'>): boolean {
    return applicant.identity === identity.identity && applicant.id === identity.id
  }

  #own(call: Call): Slip {
    return this.#readable(call, (slip, identity) => this.#isOwn(slip, identity))
  }

  /** For those who see the class that the slip comes from. */
  #seen(call: Call): Slip {
    return this.#readable(call, (slip, identity) => {
      const { classId } = this.#placeOf(slip.applicant)
      const sees = this.#classesSeenBy(identity).some(one => one.classId === classId)
      // An approver may read the slip even if its class is not among those they see.
      return sees || isAmong(this.#approversOf(slip), identity)
    })
  }

  #readable(call: Call, concerns: (slip: Slip, identity: Identity) => boolean): Slip {
    const slip = this.slips.find(({ id }) => id === call.fields.number('id')) ?? refuse('假条不存在')
    // The message is the same as for an id that does not exist.
    return concerns(slip, call.identity) ? slip : refuseReader(call, one => concerns(slip, one), '假条不存在')
  }

  #row(slip: Slip, reader: Identity) {
    // The applicant's identity stays out of the answer. Both headmaster flags carry one value:
    // whether the reader is an approver, whatever the status of the slip.
    const { applicant, ...row } = slip
    const { classId } = this.#placeOf(applicant)
    const decides = isAmong(this.#approversOf(slip), reader) ? 'yes' : 'no'
    const classIds = this.office.directory.class(classId) ?? elsewhere
    return { ...row, classIds, isHeadmaster: decides, isYesOrNoHeadmaster: decides }
  }

  readonly #calls: Operations = {
    selectLeaveType: () => codes('病假', '事假'),
    selectNormalLeave: () => codes('正常请假', '宿舍请假'),
    selectApprovalStatus: () => codes('审批中', '审批通过', '审批拒绝'),

    selectStatus: ({ fields, identity }) =>
      this.slips
        .filter(slip => this.#isOwn(slip, identity) && hasStatus(slip, fields.number('status')))
        .map(slip => this.#row(slip, identity)),
    insertStudentLeaveRecord: call => {
      const { fields, identity } = call
      if ((identity.identity === 2) !== (this.family === 'student')) refuse('当前身份不能请假')
      // A studentId is optional, but if sent it must be the caller's own id; the slip is filed for
      // the caller in any case.
      const studentId = fields.number('studentId')
      if (studentId !== undefined && studentId !== identity.id) refuse('只能为自己的孩子请假')
      return this.file({ by: identity, ...sent(call) }).id
    },
    selectLeaveDesc: call => this.#row(this.#own(call), call.identity),
    updateStatus: call => {
      const slip = this.#own(call)
      // Only a waiting slip can be withdrawn, so a decision is never overwritten.
      if (slip.status !== 1) refuse('该假条已审批')
      this.#close(slip, { status: 4 })
    },
    updateStatusByContinue: call => {
      const slip = this.#own(call)
      if (slip.status !== 3) refuse('该假条不能重新申请')
      // The new fields are checked before anything is assigned, so a bad refiling leaves the
      // refused slip as it was. It keeps its id, its createTime and its place in the list, while
      // the old decision is cleared.
      Object.assign(slip, this.#checked(sent(call)), { status: 1, ...undecided })
      this.#askApprovers(slip)
      return '提交成功'
    },

    selectGrade: ({ identity }) => this.#classesSeenBy(identity),
    teacherlookUpstudentLeave: ({ fields, identity }) => {
      const classId = fields.number('classId')
      if (!this.#classesSeenBy(identity).some(one => one.classId === classId)) refuse('没有查看该班级的权限')
      // Filtered by the present place of the applicant, the same measure that #seen uses for a
      // single slip.
      return this.slips
        .filter(slip => this.#placeOf(slip.applicant).classId === classId)
        .filter(slip => hasStatus(slip, fields.number('status')))
        .map(slip => this.#row(slip, identity))
    },
    ApprovalDesc: call => this.#row(this.#seen(call), call.identity),
    updateApprovalDesc: call => {
      const { fields, identity } = call
      const slip = this.#seen(call)
      const status = fields.number('status')
      const approvalOpinion = fields.text('approvalOpinion')
      // Seeing a slip is not enough to decide on it. All checks come before #close, so a refused
      // call changes nothing.
      if (!isAmong(this.#approversOf(slip), identity)) refuse('您没有审批该假条的权限')
      // A withdrawn slip has no teacherName to show and needs its own message.
      if (slip.status !== 1) refuse(slip.status === 4 ? '该假条已撤销' : `该假条已由${slip.teacherName}审批`)
      if (status !== 2 && status !== 3) refuse('审批状态有误')
      if (status === 3 && !approvalOpinion) refuse('请输入审批意见')
      this.#close(slip, { status, approvalOpinion, teacherName: identity.userName })
      this.office.messages.send({
        to: slip.applicant,
        title: '请假审批',
        body: `${slip.studentName}的假条${status === 2 ? '已通过' : `被拒绝：${approvalOpinion}`}`,
        openPage: this.#page('patriarch/leaveDetail', slip),
      })
      return '审批成功'
    },
  }
}

export class LeaveSlips {
  readonly students: SlipBook
  readonly staff: SlipBook
  readonly operations: Operations

  constructor(office: Office) {
    this.students = new SlipBook(office, 'student')
    this.staff = new SlipBook(office, 'staff')
    // The two prefixes differ, so equal names in both books do not overwrite each other.
    this.operations = { ...this.students.operations, ...this.staff.operations }
  }
}

/**
 * Shared by new and refiled slips, so that both start without traces of a decision.
 */
const undecided = { teacherName: '', approvalOpinion: '', approvalTime: '' }

/**
 * Leaves out studentId on purpose of the type: the applicant comes from the caller's identity.
 */
function sent({ fields }: Call): Omit<NewSlip, 'by'> {
  return {
    leaveType: fields.number('leaveType'),
    normalLeave: fields.number('normalLeave'),
    title: fields.text('title'),
    leaveStartTime: fields.text('leaveStartTime'),
    leaveEndTime: fields.text('leaveEndTime'),
  }
}

/** What was withdrawn, or not needed in the end, stands among the refused. */
function hasStatus({ status }: Slip, wanted: number | undefined): boolean {
  // Statuses 3, 4 and 5 all count as 3, so a withdrawn slip is found under 3 and asking for 4
  // finds nothing. Without a wanted status every slip passes.
  return wanted === undefined || Math.min(status, 3) === wanted
}
