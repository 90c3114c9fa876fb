/*
 * Serves the clock-in calls of the app on top of ClockBook, which holds the tasks, their days and
 * entries and tells the families. Publishing checks the form, resolves the children and hands
 * everything to publish; listing picks the tasks that concern the caller and adds figures for one
 * day; deleting goes through remove. What a caller sees of a task depends on entriesFor, so a
 * family's figures cover its own child only.
 */
import type { Office } from '../office/office'
import { paged, refuse, type Call, type Operations } from '../office/operation'
import type { Identity, Student } from '../records/types'
import { ClockBook, daysBetween } from './book'
import { seedClockTasks } from './first-tasks'
import type { Again, ClockKind, ClockTask, ClockWindow } from './task'
import type { ClockTemplates } from './templates'

const kinds: ClockKind[] = [1, 2, 3, 4, 5, 6]
/**
 * The position is the resubmitType that the page sends: 1 is sameDay, 2 is always, and 0 or a
 * number beyond the list means none.
 */
const agains: (Again | undefined)[] = [undefined, 'sameDay', 'always']

/** Clock-in tasks as teachers publish, list and delete them, and as families find them. */
export class ClockTasks extends ClockBook {
  constructor(
    office: Office,
    private readonly templates: ClockTemplates,
  ) {
    // The book must be set up before the seeding, which is handed this object to work with.
    super(office)
    seedClockTasks(this, office, templates.categories)
  }

  #publish(call: Call): string {
    const { fields, identity } = call
    const [start, end] = [fields.text('startTime'), fields.text('endTime')]
    const weekdays = fields.list('weeks').map(Number)
    // Dates written as YYYY-MM-DD sort as text in the order of time, so no parsing is needed.
    if (end < start) refuse('结束日期不能早于开始日期')
    const today = this.office.today()
    // At least one day must still lie ahead: a period from the 1st to the 5th, sent on the 4th,
    // needs a chosen weekday on the 4th or 5th.
    const isLeft = daysBetween(start < today ? today : start, end, weekdays).length > 0
    if (!isLeft) refuse('所选周期内没有打卡日，请调整打卡周期')
    const category = this.templates.categories.find(({ id }) => id === fields.number('modelClassId'))
    // The refusals inside this object run before publish is called, so a faulty form leaves no
    // task and sends no message.
    this.publish({
      publisher: identity,
      to: this.#recipients(call),
      title: fields.text('title') || refuse('请输入任务标题'),
      content: fields.text('content') || refuse('请输入任务描述'),
      categoryId: (category ?? refuse('打卡类型不存在')).id,
      kind: kinds.find(kind => kind === fields.number('type')) ?? refuse('提交方式有误'),
      shared: fields.number('see') === 2,
      again: agains[fields.number('resubmitType') ?? 0],
      window: windowOf(fields.json<ClockWindow[]>('clockInModelTimeList')),
      remindTime: fields.text('remindTime') || '20:00',
      start,
      end,
      weekdays,
    })
    return '发布成功'
  }

  #recipients({ fields, identity }: Call): Student[] {
    const { directory, taskRecipients } = this.office
    const chosen = taskRecipients.resolve(identity, {
      gradeNums: fields.list('gradeNum'),
      classIds: fields.list('classId'),
      people: fields.list('identityList'),
    })
    // Only children can clock in, so other chosen people are passed over. The set and the walk
    // through the directory give each child once, however often it was chosen.
    const ids = new Set(chosen.flatMap(({ id, identity }) => (identity === 2 ? id : [])))
    const students = directory.students.filter(({ studentId }) => ids.has(studentId))
    return students.length ? students : refuse('请选择接收对象')
  }

  #list(call: Call) {
    const { fields, identity } = call
    const type = fields.number('type') ?? 0
    const [start, end] = [fields.text('startTime'), fields.text('endTime')]
    const category = fields.number('modelClassId')
    // Type 1 keeps what the caller published, type 2 what its child still owes today. The period
    // is matched against the day of publishing, not against the days of the task.
    const tasks = this.concerning(identity).filter(
      task =>
        (type !== 1 || this.isBy(task, identity)) &&
        (type !== 2 || this.#isOwedToday(task, identity)) &&
        (category === undefined || task.categoryId === category) &&
        (!start || task.createTime.slice(0, 10) >= start) &&
        (!end || task.createTime.slice(0, 10) <= end),
    )
    const { records, total } = paged(tasks, call)
    return { data: records.map(task => this.#toRow(task, identity)), total }
  }

  /** The figures are those of today, or of the last day that there was. */
  #toRow(task: ClockTask, identity: Identity) {
    const today = this.office.today()
    // The days run in order of date, so the last one begun is today's or the latest before it. A
    // task that has not started shows its first day.
    const begun = task.days.filter(({ date }) => date <= today)
    const entries = this.entriesFor(identity, begun.at(-1) ?? task.days[0]!)
    const ttNum = entries.filter(({ done }) => done).length
    const classes = new Set(task.days[0]!.entries.map(entry => entry.class))
    // A status of 0 means not begun, 1 running and 2 over. The percentage is rounded, so 7 of 9
    // gives 78, and an empty day gives 0 instead of a division by zero.
    return {
      id: task.id,
      title: task.title,
      content: task.content,
      userName: task.publisher.userName,
      identityId: task.publisher.id,
      createTime: task.createTime.slice(0, 16),
      className: this.office.directory.classes
        .filter(one => classes.has(one))
        .map(({ gradeName, className }) => gradeName + className)
        .join('、'),
      storeType: 1,
      storeStartTime: task.window.startTime,
      storeEndTime: task.window.endTime,
      status: !begun.length ? 0 : task.days.at(-1)!.date >= today ? 1 : 2,
      ttDays: begun.length,
      ccDays: task.days.length,
      ttNum,
      nnNum: entries.length - ttNum,
      percentage: entries.length ? Math.round((100 * ttNum) / entries.length) : 0,
      studentStatus: this.#today(task, identity)?.done,
    }
  }

  #today(task: ClockTask, identity: Identity): { done: 0 | 1 } | undefined {
    const day = task.days.find(({ date }) => date === this.office.today())
    // Undefined for anyone but a child's family, and on days without a clock-in; #isOwedToday
    // therefore asks for exactly 0.
    const [own] = day && identity.identity === 2 ? this.entriesFor(identity, day) : []
    return own && { done: own.done ? 1 : 0 }
  }

  #isOwedToday(task: ClockTask, identity: Identity): boolean {
    return this.#today(task, identity)?.done === 0
  }

  readonly operations: Operations = {
    'api-clock/in/addModelStor': call => this.#publish(call),
    'api-clock/in/getModelStoreList': call => this.#list(call),
    'api-clock/in/delModelById': ({ fields, identity }) => {
      const task = this.find(fields.number('id')) ?? refuse('打卡任务不存在或已被删除')
      if (!this.isBy(task, identity)) refuse('只能删除自己发布的打卡任务')
      this.remove(task)
      return '删除成功'
    },
  }
}

function windowOf(sent: ClockWindow[] | undefined): ClockWindow {
  const { startTime = '', endTime = '' } = (Array.isArray(sent) && sent[0]) || {}
  // Only the first window sent is used, and it must end later than it starts; equal times are
  // refused too.
  return startTime && startTime < endTime ? { startTime, endTime } : refuse('打卡时间段设置有误')
}
