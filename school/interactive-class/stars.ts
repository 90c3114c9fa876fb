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
  score: number
  reason: string
  /** "2026-09-01 10:05" */
  createTime: string
}

export function sumOf(entries: StarEntry[]): number {
  return entries.reduce((sum, { score }) => sum + score, 0)
}
