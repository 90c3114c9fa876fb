import type { Identity } from './types'

/** What a teacher has shown to a class, or to the family of one child. */
export interface SharedFiles {
  classId: number
  /** Missing when they are for the whole class. */
  studentId?: number
  attachments: number[]
  by: Identity
  time: string
}
