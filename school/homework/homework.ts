import type { Office } from '../office/office'
import { paged, refuse, refuseReader, type Call, type Operations } from '../office/operation'
import type { Homework, HomeworkPart, HomeworkRecords, ReleaseType } from '../records/homework'
import type { Identity, SchoolClass, Student } from '../records/types'
import { HomeworkBook } from './book'
import { seedHomework } from './first-homework'
import type { HomeworkTemplates } from './templates'

/** A class as the publishing page sends it back, with the children that are meant. */
interface SentClass {
  classId?: number
  studentNameAndIdList?: { studentId?: number }[]
}

const releaseTypes: ReleaseType[] = [0, 1, 2, 3, 4]
const withdrawn = '作业不存在或已被撤回'

/** Homework as teachers set it and find it again. */
export class HomeworkSetting extends HomeworkBook {
  constructor(
    office: Office,
    records: HomeworkRecords,
    private readonly templates: HomeworkTemplates,
  ) {
    super(office, records)
    seedHomework(this, records, office)
  }

  #publish(call: Call): number {
    const { fields, identity } = call
    const taskName = fields.text('taskName').trim() || refuse('请输入作业名称')
    const releaseType =
      releaseTypes.find(type => type === fields.number('releaseType')) ?? refuse('提交类型有误')
    const now = this.office.time()
    const endTime = fields.text('endTime')
    if (!(endTime > now)) refuse('截止时间不能小于当前时间')
    const autoSend = fields.text('autoSend').slice(0, 16)
    if (autoSend && `${autoSend}:00` <= now) refuse('定时发布时间不能小于当前时间')
    if (autoSend > endTime) refuse('定时发布时间不能大于截止时间')
    const homework = this.give({
      ...this.#recipients(call),
      author: identity,
      course: fields.text('course'),
      taskName,
      content: fields.text('content'),
      releaseType,
      files: this.office.attachments.handedIn(call, fields.list('fileUseIds')),
      excellentNum: fields.number('excellentNum') ?? 3,
      endTime,
      autoSend,
      reminds: fields.text('autoCal') === '0',
    })
    return homework.id
  }

  #recipients({ fields, identity }: Call): { to: SchoolClass[]; students: Student[] } {
    const sent = fields.json<SentClass[]>('taskList')
    if (!Array.isArray(sent) || !sent.length) refuse('请选择范围')
    const taught = this.office.directory.classesTaughtBy(identity)
    const picked = new Set(fields.list('usersId').map(Number))
    const to = sent.map(
      ({ classId }) => taught.find(one => one.classId === classId) ?? refuse('只能给自己任教的班级布置作业'),
    )
    const students = sent.flatMap(({ classId, studentNameAndIdList = [] }) => {
      const named = new Set(studentNameAndIdList.map(({ studentId }) => studentId))
      return this.office.directory
        .studentsIn({ classId })
        .filter(({ studentId }) => named.has(studentId) && (!picked.size || picked.has(studentId)))
    })
    return students.length ? { to, students } : refuse('请选择范围')
  }

  /** One row a class, newest first. */
  #rows(call: Call) {
    const { fields, identity } = call
    const [classId, gradeNum] = [fields.number('classId'), fields.number('gradeNum')]
    const seen = new Set(this.office.directory.classesSeenBy(identity).map(one => one.classId))
    const isWanted = ({ class: one }: HomeworkPart) =>
      seen.has(one.classId) &&
      (classId === undefined || one.classId === classId) &&
      (gradeNum === undefined || one.gradeNum === gradeNum)
    const all = this.records.homework.flatMap(homework =>
      // What still waits for its time is its author's alone.
      homework.released || isBy(homework, identity)
        ? homework.parts.filter(isWanted).map(part => ({ homework, part }))
        : [],
    )
    const { records, total } = paged(all, call)
    return { rows: records.map(one => this.#toRow(one)), total }
  }

  #toRow({ homework, part }: { homework: Homework; part: HomeworkPart }) {
    const { id, course, taskName, releaseType, releaseTime, endTime, autoSend, released } = homework
    const works = this.records.worksOf(homework, part)
    return {
      id,
      onlyTaskId: part.id,
      course,
      grade: 3,
      className: part.class.gradeName + part.class.className,
      taskName,
      releaseType,
      releaseTime,
      endTime: endTime.slice(0, 16),
      autoSend,
      releaseStatus: released ? 1 : 0,
      submitPeopleNum: works.filter(({ status }) => status > 0 && status < 5).length,
      allPeople: works.length,
    }
  }

  #find({ fields, identity }: Call): Homework {
    const homework = this.records.find(fields.number('id')) ?? refuse(withdrawn)
    const mayRead = isBy(homework, identity) || homework.parts.some(part => this.sees(identity, part))
    return mayRead ? homework : refuse('这不是您班级的作业')
  }

  readonly operations: Operations = {
    'api-homework/getSubjectOptionSynchronized': ({ identity }) => {
      const { directory } = this.office
      const posts = identity.identity === 1 ? (directory.staffMember(identity.id)?.posts ?? []) : []
      const names = posts.flatMap(({ subjectId }) => directory.subject(subjectId)?.subjectName ?? [])
      return [...new Set(names)].map(className => ({ className }))
    },
    // The button in the middle of the tab bar asks before it opens the camera.
    'api-homework/getTeacherBeltStudent': ({ identity }) => {
      const classes = this.office.directory.classesTaughtBy(identity)
      if (!classes.length) refuse('您还没有任教的班级')
      return classes.map(({ classId, gradeNum, gradeName, className }) => ({
        classId,
        gradeNum,
        gradeName,
        className,
        studentList: this.office.directory
          .studentsIn({ classId })
          .map(({ studentId, userName }) => ({ studentId, userName })),
      }))
    },
    'api-homework/createStudentTask': call => this.#publish(call),
    'api-homework/getOptionClass': ({ identity }) => {
      const { directory } = this.office
      const classes = directory
        .classesSeenBy(identity)
        .map(({ classId, gradeNum, gradeName, className }) => ({ classId, gradeNum, gradeName, className }))
      // Who leads a grade or the school reads a whole grade at once.
      const leads = (directory.mayAddress(identity) ?? 2) < 2
      const grades = new Map(classes.map(({ gradeNum, gradeName }) => [gradeNum, gradeName]))
      const wide = [...grades].map(([gradeNum, gradeName]) => ({
        classId: '',
        gradeNum,
        gradeName,
        className: '',
      }))
      return leads ? [...classes, ...wide] : classes
    },
    'api-homework/getTeacherReleaseTaskPage': call => this.#rows(call),
    'api-homework/getTaskDescStore': call => {
      const homework = this.#find(call)
      const { id, course, taskName, content, releaseType, files, autoSend, releaseTime, endTime } = homework
      const works = this.records.worksOf(homework)
      const mayWithdraw = isBy(homework, call.identity) && !works.some(({ sentUp }) => sentUp)
      return {
        id,
        course,
        taskName,
        content,
        releaseType,
        autoSend,
        releaseTime,
        endTime: endTime.slice(0, 16),
        enclosureList: files,
        sendTo: works.map(({ student }) => student.userName).join(','),
        isSuperior: mayWithdraw ? 0 : 1,
      }
    },
    'api-homework/updateWithdrawTask': call => {
      const homework = this.#find(call)
      if (!isBy(homework, call.identity)) refuse('只有布置作业的老师可以撤回')
      if (this.records.worksOf(homework).some(({ sentUp }) => sentUp)) refuse('优秀作业已提交上级，不能撤回')
      this.withdraw(homework)
    },
    'api-homework/getExpediting': call => {
      const homework = this.#find(call)
      const parts = homework.parts.filter(part => this.sees(call.identity, part))
      const isLate = parts.some(part =>
        this.records.worksOf(homework, part).some(({ status }) => status === 0 || status === 5),
      )
      if (!isLate) refuse('没有需要催交的同学')
      for (const part of parts) this.remind(homework, part)
    },
    'api-homework/getTaskDescShare': call => {
      const { fields, identity } = call
      const homework = this.records.find(fields.number('id')) ?? refuse(withdrawn)
      const concerns = (one: Identity) =>
        homework.parts.filter(part =>
          one.identity === 1
            ? this.sees(one, part)
            : this.records.worksOf(homework, part).some(({ student }) => student.studentId === one.id),
        )
      const parts = concerns(identity)
      if (!parts.length) refuseReader(call, one => concerns(one).length > 0, '这不是您班级的作业')
      this.office.messages.markRead(identity, { openPage: this.missingPageOf(homework) })
      return {
        taskName: homework.taskName,
        endTime: homework.endTime.slice(0, 16),
        createUser: homework.author.userName,
        notSubmitStudentList: parts
          .flatMap(part => this.records.worksOf(homework, part))
          .filter(({ status }) => status === 0 || status === 5)
          .map(({ id, student: { studentId, userName } }) => ({ id, studentId, studentName: userName })),
      }
    },
    'api-homework/selectCreateModel': ({ fields, identity }) =>
      this.templates.list(identity, fields.number('releaseType')),
    'api-homework/getModelDesc': call => this.templates.open(call),
  }
}

function isBy({ author }: Homework, { userId, id, identity }: Identity): boolean {
  return identity === 1 && author.userId === userId && author.id === id
}
