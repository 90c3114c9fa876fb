import type { Office } from '../office/office'
import type { CirclePost, CircleRecords } from '../records/circle'
import type { Homework, HomeworkPart, HomeworkRecords, Work, WorkStatus } from '../records/homework'
import type { SchoolClass, Student } from '../records/types'

/** A grade that the school gives, with its points. */
export interface Level {
  id: number
  levelName: string
  levelScore: number
}

/** As a work has it, and 6 for what came late. */
export type EntryStatus = WorkStatus | 6

/** How one child did one homework. */
export interface Entry {
  student: Student
  status: EntryStatus
  level?: Level
  /** What the child handed in, where the homework was set in the app. */
  work?: Work
}

/** One homework of one class. */
export interface LedgerRecord {
  id: number
  class: SchoolClass
  /** "2026-09-01" */
  day: string
  /** When it was set or written down. */
  time: string
  subject: string
  title: string
  /** Only for homework that was set in the app. */
  set?: { homework: Homework; part: HomeworkPart }
  /** Only for homework that a teacher has written down. */
  students?: Student[]
}

interface Mark {
  status?: EntryStatus
  /** How the work stood when its status was marked. */
  stand?: string
  level?: Level
}

const names = ['A+', 'A', 'A-', 'B+', 'B', 'B-', 'C', '待努力']

/**
 * All homework as it counts over a term, whether it was set in the app or written down by a teacher.
 * What a teacher marks here stands beside the works: a family goes on reading there what it handed in.
 */
export class HomeworkLedger {
  readonly levels: Level[]
  #written: LedgerRecord[] = []
  readonly #marks = new Map<string, Mark>()
  readonly #posts = new Map<number, CirclePost>()

  constructor(
    private readonly office: Office,
    private readonly homework: HomeworkRecords,
    private readonly circle: CircleRecords,
  ) {
    this.levels = names.map((levelName, at) => ({
      id: office.nextId(),
      levelName,
      levelScore: names.length - 1 - at,
    }))
  }

  write(record: Omit<LedgerRecord, 'id' | 'set'>): LedgerRecord {
    const written = { ...record, id: this.office.nextId() }
    this.#written.push(written)
    return written
  }

  erase(records: LedgerRecord[]): void {
    this.#written = this.#written.filter(record => !records.includes(record))
  }

  /** Of one class or of all, newest first. */
  recordsOf(classId?: number): LedgerRecord[] {
    return this.#all()
      .filter(record => classId === undefined || record.class.classId === classId)
      .sort((a, b) => b.day.localeCompare(a.day) || b.id - a.id)
  }

  find(id: number | undefined): LedgerRecord | undefined {
    return this.#all().find(record => record.id === id)
  }

  entriesOf(record: LedgerRecord): Entry[] {
    const { set, students = [] } = record
    if (!set) return students.map(student => this.#entry(record, student))
    return this.homework.worksOf(set.homework, set.part).map(work => this.#entry(record, work.student, work))
  }

  mark(record: LedgerRecord, { student, work }: Entry, { status, level }: Omit<Mark, 'stand'>): void {
    this.#marks.set(keyOf(record, student), { status, level, stand: work && standOf(work) })
  }

  /** Absent also when it was deleted from the circle. */
  postOf({ id }: LedgerRecord): CirclePost | undefined {
    const post = this.#posts.get(id)
    return post && this.circle.posts.includes(post) ? post : undefined
  }

  keepPost({ id }: LedgerRecord, post: CirclePost): void {
    this.#posts.set(id, post)
  }

  #all(): LedgerRecord[] {
    const set = this.homework.homework
      .filter(({ released }) => released)
      .flatMap(homework => homework.parts.map(part => this.#toRecord(homework, part)))
    return [...set, ...this.#written]
  }

  #toRecord(homework: Homework, part: HomeworkPart): LedgerRecord {
    const { author, course, taskName, releaseTime } = homework
    const [taught] = this.office.directory.subjectsTaughtBy(author, part.class.classId)
    return {
      id: part.id,
      class: part.class,
      day: releaseTime.slice(0, 10),
      time: releaseTime,
      subject: course || taught?.subjectName || '综合',
      title: taskName,
      set: { homework, part },
    }
  }

  #entry(record: LedgerRecord, student: Student, work?: Work): Entry {
    const { status, stand, level } = this.#marks.get(keyOf(record, student)) ?? {}
    const marked = !work || stand === standOf(work) ? status : undefined
    return { student, status: marked ?? work?.status ?? 0, level, work }
  }
}

const keyOf = ({ id }: LedgerRecord, { studentId }: Student) => `${id} ${studentId}`

/** Another one after each step of the family or the teacher. That the time ran out is none. */
const standOf = ({ status, submitTime }: Work) => `${status === 5 ? 0 : status} ${submitTime}`
