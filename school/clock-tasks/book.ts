import dayjs from 'dayjs'
import type { Office } from '../office/office'
import type { Identity, Student } from '../records/types'
import type { ClockDay, ClockEntry, ClockTask, NewClockTask } from './task'

const menuKey = 'ClockIn'
const todoType = 5

/** All clock-in tasks: on which days they ask whom, and who follows them. */
export class ClockBook {
  /** Newest first. */
  #tasks: ClockTask[] = []
  readonly #entries = new Map<number, ClockEntry>()

  constructor(protected readonly office: Office) {
    office.attachments.keepWhile(id =>
      [...this.#entries.values()].some(({ files }) => files.some(file => file.id === id)),
    )
    office.directory.onFarewell(student => this.#release(student))
  }

  publish(given: NewClockTask): ClockTask {
    const task = this.record(given)
    this.announce(task)
    return task
  }

  /** Tells the families, and asks them on each of its days. */
  announce(task: ClockTask): void {
    this.office.messages.send({
      to: task.students.flatMap(student => this.familyOf(student)),
      title: '打卡任务',
      body: `${task.publisher.userName}布置了打卡“${task.title}”`,
      openPage: this.pageOf(task),
      menuKey,
    })
    this.#follow(task)
  }

  /** Writes a task down without telling anybody. */
  record({ to, start, end, weekdays, ...given }: NewClockTask): ClockTask {
    const { office } = this
    const first = start ?? office.today()
    const students = Array.isArray(to) ? to : office.directory.studentsIn(to)
    const task: ClockTask = {
      publisher:
        given.publisher ?? office.directory.holders('classTeacher', { classId: students[0]!.classId })[0]!,
      title: '每天阅读二十分钟',
      content: '选一本喜欢的书，安静地读二十分钟。',
      categoryId: 0,
      kind: 1,
      shared: false,
      window: { startTime: '00:00', endTime: '23:59' },
      remindTime: '20:00',
      createTime: office.time(),
      ...given,
      id: office.nextId(),
      students,
      days: [],
    }
    for (const date of daysBetween(first, end ?? daysAfter(first, 2), weekdays)) {
      const day: ClockDay = { id: office.nextId(), task, date, entries: [] }
      day.entries = students.map(student => this.#newEntry(day, student))
      task.days.push(day)
    }
    this.#tasks.unshift(task)
    return task
  }

  remove(task: ClockTask): void {
    this.#tasks = this.#tasks.filter(one => one !== task)
    for (const { id } of task.days.flatMap(({ entries }) => entries)) this.#entries.delete(id)
    this.office.messages.settle(this.pageOf(task))
  }

  /** The child has clocked in: its parents owe nothing more that day. */
  settle(entry: ClockEntry, work: Pick<ClockEntry, 'files' | 'content'>): void {
    // Whoever changes the work of another day still owes that of today.
    if (!entry.done) this.office.messages.settle(this.pageOf(entry.day.task), this.familyOf(entry.student))
    Object.assign(entry, work, { done: true })
  }

  find(id: number | undefined): ClockTask | undefined {
    return this.#tasks.find(task => task.id === id)
  }

  day(id: number | undefined): ClockDay | undefined {
    return this.#tasks.flatMap(({ days }) => days).find(day => day.id === id)
  }

  entry(id: number | undefined): ClockEntry | undefined {
    return this.#entries.get(id ?? 0)
  }

  /** What an identity published, what its class is asked, or what its child is. */
  concerning(identity: Identity): ClockTask[] {
    return this.#tasks.filter(task => this.concerns(task, identity))
  }

  concerns(task: ClockTask, identity: Identity): boolean {
    return this.isBy(task, identity) || this.entriesFor(identity, task.days[0]!).length > 0
  }

  /** The part of a day that an identity may know: its own child's, or that of the classes it has to do with. */
  entriesFor(identity: Identity, { entries }: ClockDay): ClockEntry[] {
    if (identity.identity === 2) return entries.filter(({ student }) => student.studentId === identity.id)
    const classes = this.office.directory.classesSeenBy(identity)
    return entries.filter(entry => classes.includes(entry.class))
  }

  isBy({ publisher }: ClockTask, { userId, id, identity }: Identity): boolean {
    return identity === 1 && publisher.userId === userId && publisher.id === id
  }

  /** The address that messages and to-do items lead to. */
  pageOf({ id }: ClockTask): string {
    return `/pages_clockIn/stu_clock/submitCase?id=${id}`
  }

  familyOf({ studentId }: Student): Identity[] {
    return this.office.directory.parentsOf({ studentId })
  }

  /** Whoever has left the school is asked no more. */
  #release(student: Student): void {
    const today = this.office.today()
    for (const day of this.#tasks.flatMap(({ days }) => days)) {
      if (day.date >= today) day.entries = day.entries.filter(one => one.done || one.student !== student)
    }
  }

  #newEntry(day: ClockDay, student: Student): ClockEntry {
    const entry: ClockEntry = {
      id: this.office.nextId(),
      day,
      student,
      class: this.office.directory.class(student.classId)!,
      done: false,
      files: [],
      content: '',
    }
    this.#entries.set(entry.id, entry)
    return entry
  }

  /** Each day waits for the families from its first minute to its last. */
  #follow(task: ClockTask): void {
    const { office } = this
    const today = office.today()
    const day = task.days.find(({ date }) => date >= today)
    if (!day || !this.#tasks.includes(task)) return
    if (day.date > today) return office.at(`${day.date} 00:00:00`, () => this.#follow(task))
    this.#ask(day)
    const reminder = `${day.date} ${task.remindTime}:00`
    if (reminder > office.time()) office.at(reminder, () => this.#remind(day))
    office.at(`${daysAfter(day.date, 1)} 00:00:00`, () => {
      // What is asked again at once goes on waiting.
      if (!task.days.some(({ date }) => date === office.today())) office.messages.settle(this.pageOf(task))
      this.#follow(task)
    })
  }

  #ask(day: ClockDay): void {
    const { task } = day
    this.office.todos.add({
      to: this.#owing(day),
      id: day.id,
      type: todoType,
      pagePath: this.pageOf(task),
      name: task.title,
      userName: task.publisher.userName,
      creationDate: task.createTime,
    })
  }

  #remind(day: ClockDay): void {
    const isOver = this.office.time().slice(11, 16) >= day.task.window.endTime
    if (isOver || !this.#tasks.includes(day.task)) return
    const body = `“${day.task.title}”今天还没有打卡`
    const openPage = this.pageOf(day.task)
    this.office.messages.send({ to: this.#owing(day), title: '打卡提醒', body, openPage, menuKey })
  }

  #owing({ entries }: ClockDay): Identity[] {
    return entries.filter(({ done }) => !done).flatMap(({ student }) => this.familyOf(student))
  }
}

export function daysAfter(day: string, count: number): string {
  return dayjs(day).add(count, 'day').format('YYYY-MM-DD')
}

/** Those of a period that fall on the weekdays, 7 for Sunday. */
export function daysBetween(start: string, end: string, weekdays = [1, 2, 3, 4, 5, 6, 7]): string[] {
  const days: string[] = []
  for (let day = start; day <= end; day = daysAfter(day, 1)) {
    if (weekdays.includes(dayjs(day).day() || 7)) days.push(day)
  }
  return days
}
