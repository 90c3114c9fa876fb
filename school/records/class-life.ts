import type { Identity, Student, Subject } from './types'

/** 1 praise, 0 what is to be improved. */
export type CommentKind = 0 | 1

/** What teachers say about children in class. It is never changed: a new version takes its place, and what was given stays. */
export interface CommentType {
  readonly id: number
  readonly assessmentName: string
  readonly assessmentType: CommentKind
  /** What one use counts; less than nothing for what is to be improved. */
  readonly assessmentScore: number
  readonly assessmentImg: string
  /** Staff id of the teacher who made it for themselves; missing where the school gives it to everybody. */
  readonly createBy?: number
}

/** One way of dividing a class into groups, for one subject. */
export interface Grouping {
  id: number
  classId: number
  subjectId: number
  groupName: string
  groups: StudentGroup[]
}

export interface StudentGroup {
  id: number
  groupDetailName: string
  students: Student[]
}

/** One comment, given once. What a group gets stands with the group, and not with its children. */
export interface Score {
  id: number
  /** "2026-09-01 08:05:00" */
  time: string
  classId: number
  subject: Subject
  type: CommentType
  teacher: Identity
  student?: Student
  group?: StudentGroup
}

/** Missing fields let everything through. */
export interface WantedScores {
  classId?: number
  subjectId?: number
  studentId?: number
  groupId?: number
  /** Staff id. */
  teacherId?: number
  /** First and last day, "2026-09-01", both within. */
  start?: string
  end?: string
}

/** The books of class life. Whatever parents and teachers read about points is counted from `scores`. */
export class ClassLifeRecords {
  readonly types: CommentType[] = []
  readonly groupings: Grouping[] = []
  /** What families chose in place of the school's portrait, by student id. */
  readonly avatars = new Map<number, string>()
  /** Oldest first. */
  #scores: Score[] = []

  faceOf({ studentId, image }: Student): string {
    return this.avatars.get(studentId) ?? image
  }

  /** The school's, and the teacher's own. */
  typesFor({ id }: Identity): CommentType[] {
    return this.types.filter(({ createBy }) => createBy === undefined || createBy === id)
  }

  group(id: number | undefined): { grouping: Grouping; group: StudentGroup } | undefined {
    for (const grouping of this.groupings) {
      const group = grouping.groups.find(one => one.id === id)
      if (group) return { grouping, group }
    }
  }

  give(...scores: Score[]): void {
    this.#scores.push(...scores)
  }

  /** Gone everywhere, as if it had never been given. */
  revoke(scores: Score[]): void {
    this.#scores = this.#scores.filter(score => !scores.includes(score))
  }

  /** Newest first. */
  scores({ classId, subjectId, studentId, groupId, teacherId, start, end }: WantedScores = {}): Score[] {
    // Behind every hour of the last day.
    const last = end && `${end} 24`
    return this.#scores
      .filter(
        score =>
          (classId === undefined || score.classId === classId) &&
          (subjectId === undefined || score.subject.subjectId === subjectId) &&
          (studentId === undefined || score.student?.studentId === studentId) &&
          (groupId === undefined || score.group?.id === groupId) &&
          (teacherId === undefined || score.teacher.id === teacherId) &&
          (!start || score.time >= start) &&
          (!last || score.time < last),
      )
      .reverse()
  }
}

/** `praise` is 0 or more, `improve` 0 or less, `total` both together. */
export function sumsOf(scores: Score[]) {
  const of = (kind: CommentKind) =>
    scores.reduce((sum, { type }) => sum + (type.assessmentType === kind ? type.assessmentScore : 0), 0)
  const [improve, praise] = [of(0), of(1)]
  return { praise, improve, total: praise + improve }
}
