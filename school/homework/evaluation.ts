/*
 * Lets teachers record homework, judge it, send reminders, export a sheet and praise the best in
 * the class circle, and gives teachers and families the class ranking. Operations on a class or
 * record first resolve it through a method that refuses callers without that class, so a new
 * operation has to start there too. Ticked children are turned into ledger entries, and changes to
 * an entry go through the ledger's mark. The ledger also remembers which post belongs to a record,
 * so that sharing again edits that post.
 */
import writeExcelFile from 'write-excel-file/node'
import type { Office } from '../office/office'
import { paged, refuse, type Call, type Operations } from '../office/operation'
import { grouped, ranked } from '../office/grouped'
import { isWithin, spanOf } from '../office/spans'
import { newPost, type CirclePost, type CircleRecords } from '../records/circle'
import { isOwed } from '../records/homework'
import type { SchoolClass } from '../records/types'
import { seedEvaluations } from './first-evaluations'
import { figuresOf, stateOf } from './figures'
import type { HomeworkSetting } from './homework'
import type { Entry, HomeworkLedger, LedgerRecord } from './ledger'

/**
 * Reminders open this address, and deleting a record settles its messages by the same address, so
 * both must get an identical string for a record.
 */
const detailPage = ({ id, subject }: LedgerRecord) =>
  `/pages_study/studentHoneWork/jobDetails?workId=${id}&subject=${subject}`

/** Homework as a teacher keeps account of it: who did it, how well, and who is ahead. */
export class HomeworkEvaluation {
  constructor(
    private readonly office: Office,
    private readonly ledger: HomeworkLedger,
    private readonly setting: HomeworkSetting,
    private readonly circle: CircleRecords,
  ) {
    // Seeding runs in the constructor, so the ledger and the circle are filled before any
    // operation can be called.
    seedEvaluations(ledger, circle, office)
  }

  /** A teacher's classes, or the class of one's child. */
  #class({ identity }: Call, classId: number | undefined): SchoolClass {
    // A teacher may choose among the classes they see; anyone else has just the class in their
    // identity. An unknown or missing classId matches nothing and is refused.
    const { directory } = this.office
    const own =
      identity.identity === 1 ? directory.classesSeenBy(identity) : [directory.class(identity.classId)]
    return own.find(one => one?.classId === classId) ?? refuse('您没有该班级的权限')
  }

  #teachersClass(call: Call, classId: number | undefined): SchoolClass {
    return call.identity.identity === 1 ? this.#class(call, classId) : refuse('只有老师可以查看')
  }

  /**
   * The id comes from the call's id field unless the caller passes one, as the batch deletion does
   * for each id in its list. The class check makes the record of a class the teacher does not have
   * unreachable.
   */
  #record(call: Call, id = call.fields.number('id')): LedgerRecord {
    const record = this.ledger.find(id) ?? refuse('作业不存在或已被删除')
    this.#teachersClass(call, record.class.classId)
    return record
  }

  #chosen(call: Call, { classId }: SchoolClass, subject: string): LedgerRecord[] {
    const span = spanOf(call.fields, this.office)
    return this.ledger
      .recordsOf(classId)
      .filter(record => isWithin(span, record.day) && (!subject || record.subject === subject))
  }

  /** Child by child, in the order of the register. */
  #figures(records: LedgerRecord[]) {
    // Entries are grouped by the student object, so a child without an entry in these records does
    // not appear at all. The order by register number also matters later: sorting is stable, so
    // children with equal points stay in that order.
    const entries = grouped(
      records.flatMap(record => this.ledger.entriesOf(record)),
      ({ student }) => student,
    )
    return [...entries]
      .map(([student, own]) => ({ student, ...figuresOf(own) }))
      .sort((a, b) => a.student.number - b.student.number)
  }

  #write(call: Call): LedgerRecord {
    const { fields } = call
    const one = this.#teachersClass(call, fields.number('class_id'))
    const title = fields.text('taskName').trim() || refuse('请输入作业名称')
    const subject = fields.text('course') || refuse('请选择科目')
    const day = fields.text('date')
    if (!/^\d{4}-\d\d-\d\d$/.test(day)) refuse('请选择日期')
    const classmates = this.office.directory.studentsIn({ classId: one.classId })
    // An empty send_to means the whole class. A single id from outside the class refuses the
    // request before anything is written.
    const named = fields.list('send_to').map(Number)
    if (named.some(id => !classmates.some(({ studentId }) => studentId === id))) refuse('只能选择本班学生')
    return this.ledger.write({
      class: one,
      day,
      time: this.office.time().slice(0, 16),
      subject,
      title,
      students: named.length ? classmates.filter(({ studentId }) => named.includes(studentId)) : classmates,
    })
  }

  #ticked(call: Call, record: LedgerRecord, name: string): Entry[] {
    const ids = new Set(call.fields.list(name).map(Number))
    // Ids without an entry in this record are ignored; only when none is left is the call refused.
    const entries = this.ledger.entriesOf(record).filter(({ student }) => ids.has(student.studentId))
    return entries.length ? entries : refuse('请先选择名单')
  }

  #judge(call: Call): void {
    const { fields } = call
    const record = this.#record(call)
    // Teachers can set 0, 2 or 6 here. Status 4 is not accepted, because it is given by sharing
    // the best in the circle. All checks come before the loop, so a refused call leaves no entry
    // half marked.
    const status = ([0, 2, 6] as const).find(one => one === fields.number('status')) ?? refuse('状态有误')
    const levelId = fields.number('level_id')
    const level = this.ledger.levels.find(({ id }) => id === levelId)
    if (levelId !== undefined && !level) refuse('评级不存在')
    for (const entry of this.#ticked(call, record, 'ids')) {
      this.ledger.mark(record, entry, {
        // Whoever is excellent has handed it in, and stays so.
        status: status === 2 && entry.status === 4 ? 4 : status,
        level: status === 0 ? undefined : level,
      })
    }
  }

  #remind(call: Call): void {
    const record = this.#record(call)
    // Ticked children who owe nothing are left out quietly, so a mixed choice still reminds the
    // others; the call is refused only if nobody in it owes anything.
    const owing = this.#ticked(call, record, 'studentList').filter(isOwed)
    if (!owing.length) refuse('所选学生都已提交')
    // An entry with a work leads to that work's own page and carries the menu key; one without a
    // work, collected on paper, leads to the record's detail page and has no key.
    for (const { student, work } of owing) {
      this.office.messages.send({
        to: this.office.directory.parentsOf({ studentId: student.studentId }),
        title: '作业催交',
        body: `${student.userName}的${record.subject}作业“${record.title}”还没有提交`,
        openPage: work ? this.setting.pageOf(work) : detailPage(record),
        menuKey: work && 'SynchronousTraining',
      })
    }
  }

  async #sheet(call: Call): Promise<string> {
    const record = this.#record(call)
    // The position is the number stateOf returns: status 4 gives 1 and so the second word, status
    // 6 gives 2 and so the third.
    const states = ['未提交', '已提交', '补交']
    const rows = this.ledger
      .entriesOf(record)
      .map(({ student, status, level }) => [
        student.number,
        student.userName,
        states[stateOf(status)]!,
        level?.levelName ?? null,
      ])
    const bytes = await writeExcelFile([['学号', '姓名', '提交状态', '评级'], ...rows]).toBuffer()
    // Characters that Windows does not allow in file names become spaces, so a title "a/b" is
    // saved as "a b.xlsx".
    const name = `${record.title.replace(/[\\/:*?"<>|]/g, ' ')}.xlsx`
    const type = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet'
    return this.office.attachments.add(call.account, { name, type, bytes }).fileUrl
  }

  /** Names the best in the class circle; the next time, the same post is changed. */
  #share(call: Call): void {
    const { fields, identity } = call
    const record = this.#record(call)
    const best = this.#ticked(call, record, 'ids')
    // State 1 is required, so late work (state 2) cannot be praised, nor can work that is lacking.
    // This runs before any status or post is changed.
    if (best.some(({ status }) => stateOf(status) !== 1)) refuse('只能选择已提交作业的学生')
    const before = this.ledger.postOf(record)
    // Lets the call name files that the existing post already shows, alongside newly uploaded
    // ones.
    const isShown = (id: number) => Boolean(before?.files.some(file => file.id === id))
    const { audience } = this.office
    const place = { classId: record.class.classId }
    const content = {
      text: `${record.title}优秀作业\n${fields.text('content')}`,
      files: this.office.attachments.handedIn(call, fields.list('file_ids'), isShown),
      reminded: audience
        .children(place)
        .filter(({ id }) => best.some(({ student }) => student.studentId === id)),
    }
    // Brings the statuses in line with the new choice and leaves the rest alone. If A and B were
    // at 4 and now B and C are chosen, A goes back to 2, C goes to 4 and B is not touched. Levels
    // are passed on as they were.
    for (const entry of this.ledger.entriesOf(record)) {
      const isBest = best.some(({ student }) => student === entry.student)
      if (isBest !== (entry.status === 4))
        this.ledger.mark(record, entry, { status: isBest ? 4 : 2, level: entry.level })
    }
    if (before) return this.#change(before, content)
    const post = newPost({
      ...content,
      id: this.office.nextId(),
      author: identity,
      time: this.office.time(),
      audience: [...audience.staff(place), ...audience.children(place)],
    })
    // Keeping the post with the record is what lets the next call find it and change it instead of
    // adding a second one.
    this.ledger.keepPost(record, post)
    this.circle.posts.unshift(post)
    this.circle.tellNamed(post, post.reminded)
  }

  #change(post: CirclePost, content: Pick<CirclePost, 'text' | 'files' | 'reminded'>): void {
    // The names must be collected before the assignment, which replaces post.reminded; afterwards
    // everybody would look known and nobody new would be told. With A and B known and B and C in
    // the new content, only C is told.
    const known = new Set(post.reminded.map(({ id }) => id))
    Object.assign(post, content)
    this.circle.tellNamed(
      post,
      post.reminded.filter(({ id }) => !known.has(id)),
    )
  }

  readonly operations: Operations = {
    'api-public/homeworkLevel': () => this.ledger.levels,
    'api-homeworkCount/homeworkList': call => {
      const { fields } = call
      const one = this.#teachersClass(call, fields.number('class_id'))
      const type = fields.number('type')
      const records = this.#chosen(call, one, fields.text('course')).map(toRow)
      const wanted = records.filter(({ typeFlag }) => type === undefined || typeFlag === type)
      return paged(wanted, call).records
    },
    'api-homeworkCount/addHomeworkRecord': call => toRow(this.#write(call)),
    'api-homeworkCount/delBatch': call => {
      // Each id is resolved and checked before anything is erased, so one unknown id, one class
      // the teacher lacks or one homework set in the app refuses the whole batch and leaves the
      // ledger as it was.
      const records = call.fields.list('ids').map(id => this.#record(call, Number(id)))
      if (records.some(({ set }) => set)) refuse('同步训练的作业不能在这里删除')
      this.ledger.erase(records)
      for (const record of records) this.office.messages.settle(detailPage(record))
    },
    'api-homeworkCount/personCount': call => {
      const { fields } = call
      const course = fields.text('course')
      const one = this.#teachersClass(call, fields.number('class_id'))
      // sortType 0 puts the most points first; any other value, or none, puts the fewest first.
      const order = fields.number('sortType') === 0 ? -1 : 1
      return this.#figures(this.#chosen(call, one, course))
        .sort((a, b) => order * (a.points - b.points))
        .map(({ student, lacking, submitted, late, points }) => ({
          studentId: student.studentId,
          studentName: student.userName,
          course: course || '全部科目',
          lackNum: lacking,
          submitNum: submitted,
          repairNum: late,
          levelCount: points,
        }))
    },
    'api-homeworkCount/selRanking': call => {
      const one = this.#class(call, call.fields.number('classId'))
      const figures = this.#figures(this.#chosen(call, one, call.fields.text('subject')))
      const rows = ranked(figures, 'points').map(({ student, points, rank }) => ({
        // Without any points there is no place.
        place: points ? rank : null,
        studentName: student.userName,
        count: points,
      }))
      // Callers that send no page field get the whole ranking at once.
      return call.fields.has('page') ? paged(rows, call).records : rows
    },
    'api-homeworkCount/commitDetail': call => {
      const record = this.#record(call)
      return {
        title: record.title,
        typeFlag: toRow(record).typeFlag,
        commitDetail: this.ledger.entriesOf(record).map(({ student, status, level }) => ({
          studentId: student.studentId,
          studentName: student.userName,
          stuNo: String(student.number).padStart(2, '0'),
          homeworkStatus: status,
          levelName: level?.levelName,
        })),
        circleDetail: toDetail(this.ledger.postOf(record)),
      }
    },
    'api-homeworkCount/bestStu': call =>
      this.ledger
        .entriesOf(this.#record(call))
        .filter(({ status }) => stateOf(status) === 1)
        .map(({ student }) => ({
          studentId: student.studentId,
          studentName: student.userName,
          studentStuNo: String(student.number).padStart(2, '0'),
        })),
    'api-homeworkCount/statusUpdate': call => this.#judge(call),
    'api-homeworkCount/notCommitPush': call => this.#remind(call),
    'api-homeworkCount/excel': call => this.#sheet(call),
    'api-homeworkCount/share': call => this.#share(call),
  }
}

/**
 * typeFlag 1 marks homework set in the app, 2 homework a teacher wrote down directly. The list's
 * type filter compares with this number.
 */
function toRow({ id, title, set }: LedgerRecord) {
  return { id, taskName: title, typeFlag: set ? 1 : 2 }
}

/**
 * The family's account uses this too. Of the people named in the post only their userName is
 * passed on, and a record without a post gives undefined.
 */
export function toDetail(post: CirclePost | undefined) {
  if (!post) return undefined
  return {
    releaseText: post.text,
    remindUserList: post.reminded.map(({ userName }) => ({ userName })),
    attachmentList: post.files,
  }
}
