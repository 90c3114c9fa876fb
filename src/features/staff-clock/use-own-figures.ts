import { computed, reactive } from 'vue'
import { teacherClockApi } from '@/common/api/teacher-clock-api'
import type { Id } from '@/common/types'
import { dataOf } from '@/common/utils/answers'
import { tip } from '@/common/utils/tip'
import type { Period } from '@/components/periods/periods'
import { useRecord } from '@/components/use-record'
import { type ClockCounts, type ClockDay, marksOf } from './clock-days'
import { rangeAsked } from './use-clock-period'

export interface ViewedGroup {
  id: Id
  title: string
}

interface Answer {
  /** 1: there are groups whose figures the teacher may see. */
  visibleType?: Id
  storeList?: ViewedGroup[] | null
  /** Of each day when days are asked for. */
  data?: ClockDay[] | ClockCounts | null
}

/** How somebody has clocked in: day by day in a month, or counted. */
export function useOwnFigures(period: () => Period | undefined) {
  const question = () => {
    const asked = period()
    if (!asked) return undefined
    const { start, end } = rangeAsked(asked)
    return { type: asked.kind === 'day' ? 1 : 2, startTime: start, endTime: end }
  }
  const answer = useRecord(
    () => dataOf(teacherClockApi.getTeacherStat<Answer>({ data: question(), message: '查询中' })),
    { of: question, refused: tip.error },
  )
  const days = computed(() => (Array.isArray(answer.data?.data) ? answer.data.data : []))

  return reactive({
    marks: computed(() => marksOf(days.value)),
    day: computed(() => days.value.find(({ day }) => day === period()?.start)),
    /** Nothing while days are in sight. */
    counts: computed(() => (Array.isArray(answer.data?.data) ? undefined : (answer.data?.data ?? {}))),
    /** Nothing as long as no answer tells. */
    groups: computed(
      () => answer.data && ((Number(answer.data.visibleType) === 1 && answer.data.storeList) || []),
    ),
    /** The whole answer as a list of one, to be drawn with its failures. */
    shown: computed(() => answer.list(answer.data ? [answer.data] : [], () => 'own')),
    load: answer.load,
  })
}
