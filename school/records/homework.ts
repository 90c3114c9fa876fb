import type { Identity, SchoolClass, Student } from './types'

/** What is handed in: 0 nothing, 1 pictures, 2 video, 3 a text, 4 recordings. */
export type ReleaseType = 0 | 1 | 2 | 3 | 4

/**
 * 0 owed, 1 handed in (or seen, where nothing is asked for), 2 read by the teacher, 3 sent back,
 * 4 excellent, 5 not handed in by the deadline.
 */
export type WorkStatus = 0 | 1 | 2 | 3 | 4 | 5

/** The homework of one class: a homework may go to several. */
export interface HomeworkPart {
  id: number
  class: SchoolClass
}

interface HomeworkFile {
  id: number
  fileName: string
  fileUrl: string
}

export interface Homework {
  id: number
  author: Identity
  /** '' without one. */
  course: string
  taskName: string
  content: string
  releaseType: ReleaseType
  files: HomeworkFile[]
  /** How many works may be excellent. */
  excellentNum: number
  /** "2026-09-01 22:00:00" */
  endTime: string
  /** When it was to go out by itself: "2026-09-01 16:00"; '' without that. */
  autoSend: string
  releaseTime: string
  /** Families see nothing of it before. */
  released: boolean
  /** The families that still owe it are reminded an hour before the deadline, and at it. */
  reminds: boolean
  parts: HomeworkPart[]
}

/** What one child does for one homework. */
export interface Work {
  id: number
  homework: Homework
  part: HomeworkPart
  student: Student
  status: WorkStatus
  /** '' before it is handed in. */
  submitTime: string
  files: HomeworkFile[]
  text: string
  /** Stars, 0 without any. */
  level: number
  comment: string
  /** Why it was sent back. */
  reason: string
  /** Proposed to the school as excellent. */
  sentUp: boolean
}

/** All homework that was set in the app, newest first, and a work for each child that it is for. */
export class HomeworkRecords {
  homework: Homework[] = []
  #works = new Map<number, Work>()

  add(homework: Homework, works: Work[]): void {
    this.homework.unshift(homework)
    for (const work of works) this.#works.set(work.id, work)
  }

  remove(homework: Homework): void {
    this.homework = this.homework.filter(one => one !== homework)
    for (const { id } of this.worksOf(homework)) this.#works.delete(id)
  }

  /** Whoever has left the school hands in nothing any more. */
  release(student: Student): void {
    for (const { id } of this.works(work => work.student === student && work.status === 0))
      this.#works.delete(id)
  }

  find(id: number | undefined): Homework | undefined {
    return this.homework.find(homework => homework.id === id)
  }

  work(id: number | undefined): Work | undefined {
    return this.#works.get(id ?? 0)
  }

  /** In the order of the class registers. */
  worksOf(homework: Homework, part?: HomeworkPart): Work[] {
    return this.works(work => work.homework === homework && (!part || work.part === part))
  }

  works(wanted: (work: Work) => boolean): Work[] {
    return [...this.#works.values()].filter(wanted)
  }
}

/** Not handed in, or sent back. */
export function isOwed({ status }: { status: number }): boolean {
  return status === 0 || status === 3 || status === 5
}
