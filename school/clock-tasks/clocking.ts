/*
 * Answers four operations on clock-in tasks: a task with its days, one day with its entries,
 * clocking in, and looking at one entry. Each request first finds its record in the ClockBook and
 * checks the caller against it. What a day shows then depends on who asks: an identity of 2 gets
 * its own entry, others get counts by grade and class or lists of children. The class keeps no
 * state of its own, and a refused clock-in never reaches the book's settle.
 */
import dayjs from 'dayjs'
import type { Office } from '../office/office'
import { refuse, refuseReader, type Call, type Operations } from '../office/operation'
import type { Identity } from '../records/types'
import type { ClockBook } from './book'
import type { ClockDay, ClockEntry, ClockTask } from './task'

const missing = '打卡任务不存在或已被删除'
/** Rows of the tree that heads and grade leaders follow a task by. */
const gradeRow = 1
const classRow = 2

/** The days of a task: who has clocked in, and clocking in. */
export class Clocking {
  constructor(
    private readonly office: Office,
    private readonly tasks: ClockBook,
  ) {}

  /**
   * The message is marked as read only after #mayRead has let the caller through. ttDays counts
   * the days begun, today included: on the third of five days it is 3 while ccDays is 5.
   * resubmitType stays undefined when the task has no again.
   */
  #open(call: Call) {
    const { identity } = call
    const task = this.#mayRead(call, this.tasks.find(call.fields.number('id')))
    this.office.messages.markRead(identity, { openPage: this.tasks.pageOf(task) })
    const { title, content, publisher, kind, shared, again, window, days } = task
    const today = this.office.today()
    return {
      title,
      content,
      userName: publisher.userName,
      type: kind,
      see: shared ? 2 : 1,
      resubmitType: again && (again === 'sameDay' ? 1 : 2),
      startDate: days[0]!.date,
      endDate: days.at(-1)!.date,
      startTime: window.startTime,
      endTime: window.endTime,
      ttDays: days.filter(({ date }) => date <= today).length,
      ccDays: days.length,
      storeList: days.map(day => this.#toChip(day, identity)),
    }
  }

  /**
   * Counts only the entries that the book gives for this identity. One done entry is enough for
   * status 1, so with 1 of 30 done the chip has status 1, ttNum 1 and ccNum 30. Dates are compared
   * as text, which works because year, month and day stand in that order with leading zeros.
   */
  #toChip(day: ClockDay, identity: Identity) {
    const today = this.office.today()
    const entries = this.tasks.entriesFor(identity, day)
    const done = entries.filter(entry => entry.done).length
    return {
      id: day.id,
      time: dayjs(day.date).format('MM月DD日'),
      type: day.date < today ? 2 : day.date === today ? 1 : 0,
      status: done ? 1 : 0,
      ttNum: done,
      ccNum: entries.length,
    }
  }

  #openDay(call: Call) {
    const { fields, identity } = call
    const day = this.tasks.day(fields.number('id')) ?? refuse(missing)
    this.#mayRead(call, day.task)
    const entries = this.tasks.entriesFor(identity, day)
    if (identity.identity === 2) return this.#ownDay(day, entries[0]!)
    // Levels below 2 get the tree of grades; 2, higher ones and no level at all get the flat lists
    // by class.
    const leads = (this.office.directory.mayAddress(identity) ?? 2) < 2
    return leads ? this.#tree(entries, call) : { role: 2, data: this.#classesOf(entries).map(toLists) }
  }

  /** What others did stays theirs unless the task shares it. */
  #ownDay(day: ClockDay, own: ClockEntry) {
    // In a shared task the reader's own entry is among these too, so it comes back both in
    // studentMap and in one of the two lists.
    const shown = day.task.shared ? day.entries : []
    return {
      detailId: own.id,
      status: own.done ? 1 : 0,
      studentMap: toEntry(own),
      ...listsOf(shown),
    }
  }

  /** The grades first; asked for one of its rows, what lies below it. */
  #tree(entries: ClockEntry[], { fields }: Call) {
    // Each row handed out carries the type and isId with which the next request asks for what lies
    // below it: a grade row leads to its classes, a class row to its children. Any other type, or
    // none, gives the grades.
    const [type, id] = [fields.number('type'), fields.number('isId')]
    const within = (key: 'gradeNum' | 'classId') => entries.filter(entry => entry.class[key] === id)
    if (type === classRow) return { role: 1, ...listsOf(within('classId')) }
    if (type === gradeRow) {
      const rows = this.#classesOf(within('gradeNum'))
      return {
        role: 1,
        data: rows.map(row => ({
          name: row.name,
          isId: row.classId,
          type: classRow,
          ...countsOf(row.entries),
        })),
      }
    }
    return {
      role: 1,
      data: this.office.directory.grades
        .map(({ schoolId, gradeNum, gradeName }) => ({
          name: gradeName,
          isId: gradeNum,
          type: gradeRow,
          ...countsOf(
            entries.filter(entry => entry.class.schoolId === schoolId && entry.class.gradeNum === gradeNum),
          ),
        }))
        .filter(({ ccNum }) => ccNum > 0),
    }
  }

  /**
   * Goes through the directory's classes rather than the entries, so the rows keep the directory's
   * order and classes without entries drop out. Classes are matched by object, not by id: an entry
   * must hold the directory's own object to be found.
   */
  #classesOf(entries: ClockEntry[]) {
    return this.office.directory.classes
      .map(one => ({
        classId: one.classId,
        name: one.gradeName + one.className,
        entries: entries.filter(entry => entry.class === one),
      }))
      .filter(one => one.entries.length)
  }

  #clockIn(call: Call): string {
    const { fields, identity } = call
    const entry = this.tasks.entry(fields.number('id')) ?? refuse(missing)
    if (identity.identity !== 2 || entry.student.studentId !== identity.id) refuse('只能为当前的孩子打卡')
    // An entry already done is judged by the rules for repeating alone; the time window counts
    // just for the first time.
    const problem = entry.done ? this.#whyNotAgain(entry) : this.#whyNotNow(entry)
    if (problem) refuse(problem)
    // Noted before settle is called, so that the reply goes by the state in which the entry was
    // found.
    const again = entry.done
    this.tasks.settle(entry, this.#workOf(entry.day.task, call))
    return again ? '重新提交成功' : '打卡成功'
  }

  #whyNotNow({ day }: ClockEntry): string | undefined {
    const today = this.office.today()
    if (day.date > today) return '打卡未开始'
    if (day.date < today) return '已过打卡日期，不能补打卡'
    const { startTime, endTime } = day.task.window
    const now = this.office.time().slice(11, 16)
    // Both ends are exclusive: with a window from 08:00 to 20:00, 08:00 is refused, 08:01 and
    // 19:59 pass, and 20:00 is refused. Seconds are cut off before comparing.
    return startTime < now && now < endTime ? undefined : `打卡时段为${startTime}至${endTime}`
  }

  /**
   * With 'always' a past day may be handed in again, though a first clock-in for that day would be
   * refused.
   */
  #whyNotAgain({ day }: ClockEntry): string | undefined {
    const { kind, again } = day.task
    if (kind === 1 || !again) return '已经打过卡了'
    return again === 'sameDay' && day.date !== this.office.today() ? '仅当天可以重新提交' : undefined
  }

  #workOf({ kind }: ClockTask, call: Call): Pick<ClockEntry, 'files' | 'content'> {
    const { fields } = call
    if (kind === 1) return { files: [], content: '' }
    if (kind < 5) {
      const files = this.office.attachments.handedIn(call, fields.list('attachmentList'))
      return files.length ? { files, content: '' } : refuse('请上传文件')
    }
    // Compared with undefined so that 0 counts as a number; the text "0" also passes the next
    // line, as only an empty text is falsy. The number is stored as text.
    if (kind === 6 && fields.number('content') === undefined) refuse('请输入数字内容')
    return { files: [], content: fields.text('content') || refuse('请输入签到内容') }
  }

  #look(call: Call) {
    const { fields, identity } = call
    const entry = this.tasks.entry(fields.number('id')) ?? refuse(missing)
    const { day } = entry
    const mayRead =
      this.tasks.entriesFor(identity, day).includes(entry) ||
      (day.task.shared && this.tasks.concerns(day.task, identity))
    // Two ways lead here: the entry is among those the book gives this identity for the day, or
    // the task is shared and concerns the identity.
    return mayRead ? toEntry(entry) : refuse('您不能查看这条打卡')
  }

  #mayRead(call: Call, task: ClockTask | undefined): ClockTask {
    if (!task) refuse(missing)
    const concerns = (one: Identity) => this.tasks.concerns(task, one)
    return concerns(call.identity) ? task : refuseReader(call, concerns, '您不在这个打卡任务的范围内')
  }

  /**
   * The field id means something else in each step: getModelStoreDetail takes a task's id,
   * getDetailByStoreId a day's, commitDetail and selMyDetail an entry's, which #ownDay hands out
   * as detailId.
   */
  readonly operations: Operations = {
    'api-clock/in/getModelStoreDetail': call => this.#open(call),
    'api-clock/in/getDetailByStoreId': call => this.#openDay(call),
    'api-clock/in/commitDetail': call => this.#clockIn(call),
    'api-clock/in/selMyDetail': call => this.#look(call),
  }
}

function toEntry({ id, student, files, content }: ClockEntry) {
  return {
    id,
    name: student.userName,
    attachmentList: files.map(({ fileUrl }) => ({ fileUrl })),
    content,
  }
}

function toLists({ name, entries }: { name: string; entries: ClockEntry[] }) {
  return { name, ...listsOf(entries) }
}

function listsOf(entries: ClockEntry[]) {
  return {
    trueList: entries.filter(({ done }) => done).map(toEntry),
    offList: entries.filter(({ done }) => !done).map(toEntry),
  }
}

function countsOf(entries: ClockEntry[]) {
  return { ttNum: entries.filter(({ done }) => done).length, ccNum: entries.length }
}
