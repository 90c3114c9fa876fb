import dayjs from 'dayjs'
import type { Office } from '../office/office'
import {
  isOwed,
  type Homework,
  type HomeworkPart,
  type HomeworkRecords,
  type Work,
} from '../records/homework'
import type { Identity, SchoolClass, Student } from '../records/types'

const pages = '/pages_study/synchronousTraining'
const menuKey = 'SynchronousTraining'
const todoType = 2

interface NewHomework extends Partial<Omit<Homework, 'id' | 'parts' | 'released'>> {
  to: SchoolClass[]
  /** Some of the children in these classes; all without it. */
  students?: Student[]
}

/** Gives homework out, follows its deadline, and tells the families. */
export class HomeworkBook {
  constructor(
    protected readonly office: Office,
    protected readonly records: HomeworkRecords,
  ) {
    // An attachment is kept while its id is still listed in the files of some homework or some
    // handed-in work.
    office.attachments.keepWhile(
      id =>
        records.homework.some(({ files }) => files.some(file => file.id === id)) ||
        records.works(({ files }) => files.some(file => file.id === id)).length > 0,
    )
    office.directory.onFarewell(student => records.release(student))
  }

  give(given: NewHomework): Homework {
    const homework = this.record(given)
    // Homework without autoSend, or with one already past, goes out at once; otherwise the office
    // calls back at that minute. autoSend has no seconds, hence the added ":00".
    if (homework.released) this.#release(homework)
    else this.office.at(`${homework.autoSend}:00`, () => this.#release(homework))
    if (homework.reminds) {
      const hourBefore = dayjs(homework.endTime).subtract(1, 'hour').format('YYYY-MM-DD HH:mm:ss')
      // Times are compared as strings, which works because the format puts the largest unit first.
      // A deadline at 22:00:00 gives a reminder at 21:00:00; if that moment has passed, no early
      // reminder is set.
      if (hourBefore > this.office.time()) this.office.at(hourBefore, () => this.remind(homework))
    }
    this.office.at(homework.endTime, () => this.#close(homework))
    return homework
  }

  /** Writes homework down without telling anybody. */
  record({ to, students, ...given }: NewHomework): Homework {
    const { office } = this
    const [first] = to
    const autoSend = given.autoSend ?? ''
    // The order of the spread matters: given overrides the defaults above it, while autoSend, id,
    // released and parts come after it and cannot be overridden. The default author is the first
    // class teacher of the first class, so an empty list of classes needs an author of its own.
    const homework: Homework = {
      author: given.author ?? office.directory.holders('classTeacher', first!)[0]!,
      course: '',
      taskName: '口算练习',
      content: '今次作业如下',
      releaseType: 1,
      files: [],
      excellentNum: 3,
      endTime: dayjs(office.now()).add(1, 'day').format('YYYY-MM-DD 22:00:00'),
      releaseTime: autoSend || office.time().slice(0, 16),
      reminds: false,
      ...given,
      autoSend,
      id: office.nextId(),
      released: !autoSend || `${autoSend}:00` <= office.time(),
      parts: to.map(one => ({ id: office.nextId(), class: one })),
    }
    // Each class becomes a part, and each chosen child in it gets a work with status 0. The
    // students filter compares by reference, so a copy of a Student would not match.
    this.records.add(
      homework,
      homework.parts.flatMap(part =>
        office.directory
          .studentsIn({ classId: part.class.classId })
          .filter(student => !students || students.includes(student))
          .map(student => newWork(office.nextId(), homework, part, student)),
      ),
    )
    return homework
  }

  withdraw(homework: Homework): void {
    // Messages are settled before the removal, while the records can still list the works of this
    // homework.
    for (const work of this.records.worksOf(homework)) this.settle(work)
    this.records.remove(homework)
  }

  /** Rings at the families that have not handed in, and leads them to the list of those who still have to. */
  remind(homework: Homework, part?: HomeworkPart): void {
    if (!this.records.homework.includes(homework)) return
    // A work with status 3 gets no reminder even if it is owed; that is the status for which ask
    // passes on the reason as a rejection.
    const late = this.records.worksOf(homework, part).filter(work => isOwed(work) && work.status !== 3)
    this.office.messages.send({
      to: late.flatMap(work => this.familyOf(work)),
      title: '作业催交',
      body: `“${homework.taskName}”还没有${homework.releaseType ? '提交' : '查阅'}，截止时间 ${homework.endTime.slice(0, 16)}`,
      openPage: this.missingPageOf(homework),
      menuKey,
    })
  }

  /** Puts a work on the family's list of what waits for it. */
  ask(work: Work): void {
    const { id, homework, reason } = work
    const { taskName, releaseType, endTime, author } = homework
    this.office.todos.add({
      to: this.familyOf(work),
      id,
      type: todoType,
      pagePath: this.pageOf(work),
      name: taskName,
      content: taskName,
      releaseType,
      endTime: endTime.slice(0, 16),
      reject: work.status === 3 ? reason : undefined,
      userName: author.userName,
    })
  }

  /** The family owes nothing more, and needs no reminder. */
  settle(work: Work): void {
    for (const page of [this.pageOf(work), this.missingPageOf(work.homework)])
      this.office.messages.settle(page, this.familyOf(work))
  }

  tell(work: Work, title: string, body: string): void {
    this.office.messages.send({ to: this.familyOf(work), title, body, openPage: this.pageOf(work), menuKey })
  }

  pageOf({ id }: Work): string {
    return `${pages}/studentHomeworkDetail?id=${id}`
  }

  missingPageOf({ id }: Homework): string {
    return `${pages}/teacher/statistics/no_submit_count?id=${id}`
  }

  /** A teacher follows the homework of every class that is theirs in some way. */
  sees(identity: Identity, { class: { classId } }: HomeworkPart): boolean {
    return this.office.directory.classesSeenBy(identity).some(one => one.classId === classId)
  }

  familyOf({ student: { studentId } }: Work): Identity[] {
    return this.office.directory.parentsOf({ studentId })
  }

  #release(homework: Homework): void {
    if (!this.records.homework.includes(homework)) return
    homework.released = true
    for (const work of this.records.worksOf(homework)) {
      this.ask(work)
      this.tell(work, '同步训练', `${homework.course || '班级'}作业：${homework.taskName}`)
    }
  }

  #close(homework: Homework): void {
    if (!this.records.homework.includes(homework)) return
    // Only works still at 0 move to 5. Settling comes before the closing reminder because both use
    // the missing page's address; the other way round, the fresh reminder would be settled as
    // well.
    for (const work of this.records.worksOf(homework).filter(({ status }) => status === 0)) {
      work.status = 5
      this.settle(work)
    }
    if (homework.reminds) this.remind(homework)
  }
}

function newWork(id: number, homework: Homework, part: HomeworkPart, student: Student): Work {
  return {
    id,
    homework,
    part,
    student,
    status: 0,
    submitTime: '',
    files: [],
    text: '',
    level: 0,
    comment: '',
    reason: '',
    sentUp: false,
  }
}
