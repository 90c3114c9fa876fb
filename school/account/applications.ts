/*
 * Takes applications for teaching posts, lets the heads of the school concerned decide them, and
 * turns an approved one into posts of a staff member. They live in one list in memory, which
 * begins with approved entries made up for the staff that already teaches. From there an
 * application waits until it is taken back or decided, and both ways pass the same check, so
 * neither can happen twice. Messages to heads and applicants carry the address of its page, by
 * which those to the heads are later marked read.
 */
import dayjs from 'dayjs'
import type { Fields } from '../office/fields'
import type { Office } from '../office/office'
import { paged, refuse, type Operations } from '../office/operation'
import type { Account, Identity, SchoolClass, StaffMember, Subject } from '../records/types'

const schedules = [
  { id: 1, name: '夏季作息' },
  { id: 2, name: '冬季作息' },
]
/**
 * Goes into messages by way of `pageOf`, which adds the id: application 7 gets this path with
 * `?id=7`. The same text finds the messages again once the matter is settled.
 */
const detail = '/pages_task/bindClassTeacher/bindClassTeacherApplyDetail'

interface TeacherApplication {
  id: number
  userId: number
  userName: string
  telephone: string
  schoolId: number
  schoolName: string
  scheduleName: string
  gradeName: string
  classId: number
  className: string
  subjectId: number
  subjectName: string
  /** 1 class teacher, 2 subject teacher. */
  applyType: 1 | 2
  applyText: string
  applyDate: string
  /** 1 when the applicant has taken it back. */
  isType: 0 | 1
  /** 0 waits, 1 approved, 2 rejected. */
  approvalType: 0 | 1 | 2
  approvalText?: string
  approvalName?: string
}

/**
 * What the applicant says freely. The rest of an application comes from the account, the class,
 * the subject and the clock.
 */
type Wish = Pick<TeacherApplication, 'userName' | 'applyType' | 'applyText' | 'scheduleName'>

/** People who want to become teachers; the head of the school decides. */
export class Applications {
  /** Newest first. */
  readonly all: TeacherApplication[] = []

  constructor(private readonly office: Office) {
    this.#recallHowTheStaffBegan()
  }

  /**
   * Class and subject are copied in by name, so an application keeps the names it was made with.
   * It always starts out waiting; the caller sends the messages, which is why the made-up
   * beginnings reach nobody.
   */
  submit(account: Account, one: SchoolClass, subject: Subject, wish: Wish): TeacherApplication {
    const application: TeacherApplication = {
      id: this.office.nextId(),
      userId: account.userId,
      telephone: account.telephone,
      schoolId: one.schoolId,
      schoolName: this.office.directory.school(one.schoolId)!.organizeName,
      gradeName: one.gradeName,
      classId: one.classId,
      className: one.className,
      subjectId: subject.subjectId,
      subjectName: subject.subjectName,
      applyDate: this.office.time(),
      isType: 0,
      approvalType: 0,
      ...wish,
    }
    // At the front, because the list is kept newest first and is paged in that order.
    this.all.unshift(application)
    return application
  }

  /** Nobody decides about themselves. */
  #approvers({ schoolId, userId }: TeacherApplication): Identity[] {
    // Heads of the application's own school only. A head who applies is left out, so with no
    // second head the list is empty and nobody can decide.
    return this.office.directory.holders('head', { schoolId }).filter(head => head.userId !== userId)
  }

  /**
   * Compares tokens of identities, not accounts: the identity in use must itself be one of the
   * approving heads.
   */
  #mayDecide(identity: Identity | undefined, application: TeacherApplication): boolean {
    return this.#approvers(application).some(({ token }) => token === identity?.token)
  }

  #find(fields: Fields): TeacherApplication {
    return this.all.find(({ id }) => id === fields.number('id')) ?? refuse('申请不存在')
  }

  /**
   * To be called before anything is changed: it refuses by throwing, and the application stays as
   * it was.
   */
  #waiting(application: TeacherApplication): void {
    if (application.isType === 1) refuse('申请已取消')
    if (application.approvalType !== 0) refuse('申请已审批')
  }

  /**
   * Takes the request off the list of every head who could have decided, not just the one who did.
   * It works only while `pageOf` gives the same text as when the message was sent.
   */
  #settled(application: TeacherApplication): void {
    const openPage = pageOf(application)
    for (const head of this.#approvers(application)) this.office.messages.markRead(head, { openPage })
  }

  #appoint(account: Account, application: TeacherApplication): Identity {
    const { directory } = this.office
    const { schoolId, classId, subjectId, userName } = application
    const { gradeNum } = directory.class(classId)!
    // Somebody who already works at this school keeps the one staff entry and gains posts; a
    // second entry is made only for another school.
    let member = directory.staff.find(one => one.account === account && one.schoolId === schoolId)
    if (!member) {
      const id = this.office.nextId()
      member = { id, account, schoolId, userName, sex: 0, personCode: `T${id}`, image: '', posts: [] }
      directory.staff.push(member)
    }
    // A class teacher gets two posts, the class and the subject in it; a subject teacher only the
    // second.
    if (application.applyType === 1) member.posts.push({ kind: 'classTeacher', gradeNum, classId })
    member.posts.push({ kind: 'subjectTeacher', gradeNum, classId, subjectId })
    return directory.teacher(member)
  }

  #decide(application: TeacherApplication, approved: boolean): void {
    const { directory, messages } = this.office
    const account = directory.accounts.find(({ userId }) => userId === application.userId)
    // Refused before anything is written, so the application of a vanished account remains
    // undecided.
    if (!account) refuse('申请人的账号已注销')
    // Approval appoints first, since the new teacher identity is the one to be told. A rejected
    // applicant is told under the first identity the account has, if there is one.
    const [applicant] = approved ? [this.#appoint(account, application)] : account.identities()
    application.approvalType = approved ? 1 : 2
    // Whoever has no identity yet has no messages either, and looks at the list.
    if (!applicant) return
    const body = `您的教师申请${approved ? '已通过' : '被驳回'}`
    messages.send({ to: applicant, title: '教师申请', body, openPage: pageOf(application) })
  }

  #recallHowTheStaffBegan(): void {
    const { directory } = this.office
    const heads = (schoolId: number) => directory.holders('head', { schoolId })[0]
    const begun = directory.staff.filter(({ posts }) => posts.some(({ classId }) => classId !== undefined))
    // Each entry is put in front of the one before, so dates must rise with the index. Of three
    // members the first applied three days ago, the last yesterday, all at nine, and the list is
    // still newest first.
    begun.forEach((member, index) => {
      const application = this.submit(member.account, ...this.#firstLesson(member))
      application.applyDate = dayjs(this.office.now())
        .subtract(begun.length - index, 'day')
        .format('YYYY-MM-DD 09:00:00')
      application.approvalType = 1
      application.approvalName = heads(member.schoolId)?.userName
    })
  }

  #firstLesson({ posts, userName }: StaffMember): [SchoolClass, Subject, Wish] {
    const own = posts.find(({ kind }) => kind === 'classTeacher')
    const lessons = posts.filter(({ kind }) => kind === 'subjectTeacher')
    // Prefers the lesson in the class the member leads, then the leading post itself, then the
    // first lesson. A leading post that names no subject falls back to the first subject of the
    // school below.
    const { classId, subjectId } = lessons.find(post => post.classId === own?.classId) ?? own ?? lessons[0]!
    const applyType = own ? 1 : 2
    const subject = this.office.directory.subject(subjectId) ?? this.office.directory.subjects[0]
    const wish = { userName, applyType, applyText: '', scheduleName: schedules[0].name } as const
    return [this.office.directory.class(classId)!, subject, wish]
  }

  readonly operations: Operations = {
    'api-Apply/SelSubjectManage': ({ account }) =>
      account &&
      this.office.directory.subjects.map(({ subjectId, subjectName }) => ({ id: subjectId, subjectName })),
    'api-Apply/SelScheduleList': () => schedules,
    'api-Apply/AddTeacherApply': ({ fields, account }) => {
      const { directory } = this.office
      const one = directory.class(fields.number('classId')) ?? refuse('请选择班级')
      const subject = directory.subject(fields.number('subjectId')) ?? refuse('请选择科目')
      // Only an application that still waits stands in the way: after a rejection or a withdrawal
      // the same one may be made again.
      const same = this.all.some(
        ({ userId, classId, subjectId, isType, approvalType }) =>
          userId === account.userId &&
          classId === one.classId &&
          subjectId === subject.subjectId &&
          isType === 0 &&
          approvalType === 0,
      )
      if (same) refuse('相同的申请正在等待审批')
      const application = this.submit(account, one, subject, {
        userName: fields.text('userName').trim() || refuse('请输入姓名'),
        applyType: fields.number('applyType') === 1 ? 1 : 2,
        applyText: fields.text('applyText'),
        scheduleName: fields.text('scheduleName'),
      })
      this.office.messages.send({
        to: this.#approvers(application),
        title: '教师申请',
        body: `${application.userName}申请成为${one.gradeName}${one.className}的${subject.subjectName}老师`,
        openPage: pageOf(application),
        menuKey: 'TeacherApply',
      })
    },
    'api-Apply/SelTeacherApply': call => {
      const { fields, account, anyIdentity } = call
      // Type 2 lists the caller's own applications, anything else those the caller may decide,
      // settled ones included.
      const own = fields.number('type') === 2
      const rows = this.all.filter(application =>
        own ? application.userId === account.userId : this.#mayDecide(anyIdentity, application),
      )
      return paged(rows, call).records
    },
    'api-Apply/SelOneTeacherApply': ({ fields, account, anyIdentity }) => {
      const application = this.#find(fields)
      const concerned = application.userId === account.userId || this.#mayDecide(anyIdentity, application)
      // A stranger gets the same words as for an id that doesn't exist.
      return concerned ? application : refuse('申请不存在')
    },
    'api-Apply/EditIsType': ({ fields, account }) => {
      const application = this.#find(fields)
      if (application.userId !== account.userId) refuse('只能取消自己的申请')
      this.#waiting(application)
      application.isType = 1
      this.#settled(application)
    },
    'api-Apply/ApprovalTeacherApply': ({ fields, identity }) => {
      const application = this.#find(fields)
      if (!this.#mayDecide(identity, application)) refuse('您没有审批权限')
      this.#waiting(application)
      // Only 1 approves; any other number, or none, rejects. The reason and the name are written
      // afterwards, so a refusal in here leaves no trace of the head on the application.
      this.#decide(application, fields.number('approvalType') === 1)
      application.approvalText = fields.text('approvalText') || undefined
      application.approvalName = identity.userName
      this.#settled(application)
    },
  }
}

const pageOf = ({ id }: TeacherApplication) => `${detail}?id=${id}`
