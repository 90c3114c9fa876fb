import { api } from '@/common/api/api'
import type { Id } from '@/common/types'
import { listOf } from '@/common/utils/answers'
import { tip } from '@/common/utils/tip'
import { useRecord } from '@/components/use-record'

/** A class that the teacher gives lessons in. */
export interface TaughtClass {
  gradeName: string
  className: string
  gradeNum: Id
  classId: Id
  stuList?: unknown[] | null
  /** This week's points. */
  personalScore?: { assessmentType: number; score: number | string }[] | null
}

export function useTaughtClasses() {
  return useRecord(() => listOf(api.getClassTeacherList<TaughtClass[]>({ message: '加载中' })), tip.error)
}
