import { reactive, ref, shallowRef } from 'vue'
import { api, listOf } from '@/common/api/api'
import type { Id } from '@/common/types'
import { tip } from '@/common/utils/tip'
import { told } from '@/common/utils/answers'
import { useLatest } from '@/components/use-latest'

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
  const latest = useLatest()
  /** Nothing until they have come. */
  const rows = shallowRef<TaughtClass[]>()
  const failed = ref(false)

  /** Whether they came. */
  async function load(): Promise<boolean> {
    const asked = api.getClassTeacherList<TaughtClass[]>({ message: '加载中' })
    const answer = await told(latest(asked), text => {
      failed.value = true
      tip.error(text)
    })
    if (!answer) return false
    failed.value = false
    rows.value = listOf(answer) ?? []
    return true
  }

  return reactive({ rows, failed, load })
}
