import type { Id } from '@/common/types'

export interface FlowPerson {
  teacherId?: Id
  teacherName: string
  /** 1: this person has agreed. */
  approve?: number
}

/** One step on a request's way: those who decide, or those who get a copy. */
export interface FlowStep {
  label: string
  kind: 'decide' | 'copy'
  people: FlowPerson[]
  /** How far the step is; without it nothing is said. */
  state?: number
  /** Those people have decided. */
  done?: boolean
  /** The way to the next step is open. */
  passed?: boolean
}
