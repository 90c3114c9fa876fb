import type { SchoolClass, Student } from '../records/types'

export interface Course {
  id: number
  name: string
  class: SchoolClass
}

export interface Group {
  groupName: string
  members: Student[]
}

/** Given in a lesson; below 0 it is taken away. */
export interface StarEntry {
  student: Student
  course: Course
  score: number
  reason: string
  /** "2026-09-01 10:05" */
  createTime: string
}

export function sumOf(entries: StarEntry[]): number {
  return entries.reduce((sum, { score }) => sum + score, 0)
}

/** The best first, with their places; equals share one. */
export function ranked<T extends { score: number }>(rows: T[]): (T & { rank: number })[] {
  return rows
    .map(row => ({ ...row, rank: 1 + rows.filter(({ score }) => score > row.score).length }))
    .sort((a, b) => a.rank - b.rank)
}
