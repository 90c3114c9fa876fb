import type { Office } from '../office/office'
import { paged, refuse, refuseReader, type Call, type Operations } from '../office/operation'
import type { CircleRecords } from '../records/circle'
import type { HomeworkRecords, Work, WorkStatus } from '../records/homework'
import type { Identity } from '../records/types'
import type { HomeworkSetting } from './homework'

const gone = '作业不存在或已被撤回'

/** What a verdict may follow. */
const before: Partial<Record<number, WorkStatus[]>> = { 2: [1, 4], 3: [1], 4: [1, 2] }

/** What families hand in, and what teachers make of it. */
export class HomeworkReview {
  constructor(
    private readonly office: Office,
    private readonly records: HomeworkRecords,
    private readonly setting: HomeworkSetting,
    private readonly circle: CircleRecords,
  ) {}

  /** One's own child's, one's own class's, or shared in the class circle by somebody who may read it. */
  #mayRead(work: Work, identity: Identity): boolean {
    const concerns = (one: Identity) =>
      one.identity === 1 ? this.setting.sees(one, work.part) : isOwn(work, one) && work.homework.released
    return concerns(identity) || this.circle.sharersOf(work.id, identity).some(concerns)
  }

  #read(call: Call): Work {
    const { fields, identity, account } = call
    const work = this.records.work(fields.number('id')) ?? refuse(gone)
    if (!this.#mayRead(work, identity))
      refuseReader(call, one => this.#mayRead(work, one), '这不是您孩子的作业')
    if (!isOwn(work, identity)) return work
    for (const one of account.identities()) {
      this.office.messages.markRead(one, { openPage: this.setting.pageOf(work) })
    }
    // Where nothing is handed in, reading it is all there is to do.
    if (!work.homework.releaseType && isUndone(work)) this.#handIn(work)
    return work
  }

  #handIn(work: Work): void {
    Object.assign(work, { status: 1, submitTime: this.office.time(), reason: '' })
    this.setting.settle(work)
  }

  #submit(call: Call): void {
    const { fields, identity } = call
    const work = this.records.work(fields.number('id')) ?? refuse(gone)
    if (!isOwn(work, identity) || !work.homework.released) refuse('只能提交自己孩子的作业')
    if (work.status === 5) refuse('作业已截止，不能再提交')
    if (work.status === 2 || work.status === 4) refuse('老师已批阅，不能再提交')
    if (work.homework.releaseType === 3) {
      work.text = fields.text('submitContent').trim()
        ? fields.text('submitContent')
        : refuse('提交内容不能为空')
    } else {
      // The other parent may have handed in some of it.
      const kept = new Map(work.files.map(file => [file.id, file]))
      const added = fields.list('attIds').filter(id => !kept.has(Number(id)))
      for (const file of this.office.attachments.handedIn(call, added)) kept.set(file.id, file)
      const files = fields.list('attIds').flatMap(id => kept.get(Number(id)) ?? [])
      if (!files.length) refuse('提交内容不能为空')
      work.files = files
    }
    this.#handIn(work)
  }

  #judge({ fields, identity }: Call): void {
    const verdict = fields.number('homeworkStatus') ?? 0
    const reason = fields.text('reason').trim()
    if (verdict === 3 && !reason) refuse('请输入驳回理由')
    const works = fields.list('ids').map(id => this.#reviewed(Number(id), identity))
    if (works.some(({ status }) => !before[verdict]?.includes(status)))
      refuse('作业状态已变化，请刷新后再批阅')
    for (const work of works) {
      work.status = verdict as WorkStatus
      work.reason = reason
      if (fields.has('level')) work.level = fields.number('level') ?? 0
      if (fields.has('comment')) work.comment = fields.text('comment')
      this.#tell(work)
    }
  }

  #tell(work: Work): void {
    const { taskName } = work.homework
    if (work.status === 3) this.setting.ask(work)
    if (work.status === 3)
      return this.setting.tell(work, '作业被驳回', `“${taskName}”需要重新提交：${work.reason}`)
    const verdict = work.status === 4 ? '被评为优秀作业' : '老师已批阅'
    this.setting.tell(work, '作业批阅', `“${taskName}”${verdict}`)
  }

  #reviewed(id: number, identity: Identity): Work {
    const work = this.records.work(id) ?? refuse(gone)
    return this.setting.sees(identity, work.part) ? work : refuse('只能批阅自己班级的作业')
  }

  #sendUp({ fields, identity }: Call): void {
    const works = fields.list('detailNo').map(id => this.#reviewed(Number(id), identity))
    const [first] = works
    if (!first || works.some(({ status }) => status !== 4)) refuse('只能提交优秀作业')
    const { homework } = first
    const sent = this.records.worksOf(homework, first.part).filter(({ sentUp }) => sentUp)
    if (new Set([...sent, ...works]).size > homework.excellentNum)
      refuse(`最多提交${homework.excellentNum}个优秀作业`)
    for (const work of works) work.sentUp = true
    this.office.messages.send({
      to: this.office.directory.holders('head', { schoolId: identity.schoolId }),
      title: '优秀作业名单',
      body: `${identity.userName}提交了“${homework.taskName}”的优秀作业：${works.map(({ student }) => student.userName).join('、')}`,
    })
  }

  readonly operations: Operations = {
    'api-homework/getStudentTaskList': call => {
      const works = this.records
        .works(work => isOwn(work, call.identity) && work.homework.released)
        .sort((a, b) => b.homework.releaseTime.localeCompare(a.homework.releaseTime) || b.id - a.id)
      const { records, total } = paged(works, call)
      const rows = records.map(({ id, status, homework }) => ({
        id,
        course: homework.course,
        grade: 3,
        releaseType: homework.releaseType,
        taskName: homework.taskName,
        endTime: homework.endTime.slice(0, 16),
        homeWorkStatus: status,
      }))
      return { rows, total }
    },
    'api-homework/getStudentTaskDesc': call => {
      const { id, homework, student, status, files, text, level, comment, reason } = this.#read(call)
      return {
        id,
        studentName: student.userName,
        course: homework.course,
        createUser: homework.author.userName,
        taskName: homework.taskName,
        content: homework.content,
        teacheReleaseTaskList: homework.files.map(({ fileName, fileUrl }) => ({
          fileNameT: fileName,
          filePathT: fileUrl,
        })),
        endTime: homework.endTime.slice(0, 16),
        releaseType: homework.releaseType,
        homeworkStatus: status,
        enclosureList: files,
        submitContent: text,
        level,
        comment,
        reason,
      }
    },
    'api-homework/updateStudentTaskSubmit': call => this.#submit(call),
    'api-homework/upadteStudentTaskStatus': call => this.#judge(call),
    'api-homework/insertSubmitSuperior': call => this.#sendUp(call),
    'api-homework/getCountStudentTaskIsSubmit': ({ fields, identity }) => {
      const homework = this.records.find(fields.number('homeworkId')) ?? refuse(gone)
      const only = fields.number('onlyTaskId')
      const parts = homework.parts.filter(
        part => (only === undefined || part.id === only) && this.setting.sees(identity, part),
      )
      if (!parts.length) refuse('这不是您班级的作业')
      const works = parts.flatMap(part => this.records.worksOf(homework, part))
      const rows = (...wanted: WorkStatus[]) =>
        works.filter(({ status }) => wanted.includes(status)).map(toRow)
      const notSubmit = rows(0, 5)
      return {
        taskName: homework.taskName,
        excellentNum: homework.excellentNum,
        canIsSubmit: works.filter(({ sentUp }) => sentUp).length < homework.excellentNum ? 0 : 1,
        isYesSubmitList: { goodPeoples: rows(4), isYesRead: rows(2), reject: rows(3), isNoRead: rows(1) },
        isNoSubmitList: { notSubmit, isNoSubmitLength: notSubmit.length },
      }
    },
  }
}

function toRow({ id, student: { studentId, userName }, sentUp }: Work) {
  return { detailNo: id, userName, studentId, isSuperior: sentUp ? 1 : 0 }
}

function isOwn({ student }: Work, { identity, id }: Identity): boolean {
  return identity === 2 && student.studentId === id
}

function isUndone({ status }: Work): boolean {
  return status === 0 || status === 5
}
