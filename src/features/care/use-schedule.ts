import { computed, reactive, ref } from 'vue'
import { silently } from '@/common/utils/answers'
import { daysOf, type Span, today } from '@/common/utils/dates'
import { useDay } from '@/components/day-picker/use-day'
import { useWholeList } from '@/components/paged-list/use-paged-list'
import { periodOf } from '@/components/periods/periods'
import { type CareCounts, trusteeshipApi } from './care'
import type { Family } from './use-family'

export const rangeKinds = ['日', '周', '月', '学期']
const spans: readonly Span[] = ['day', 'week', 'month']

/** How often the child was there, in the day, week or month that holds a day, or in the whole term. */
export function useSchedule(family: Family) {
  const kind = ref(0)
  const day = useDay({ load: () => counts.reload() })
  const range = computed(() => {
    const span = spans[kind.value]
    return span && periodOf(span, day.chosen)
  })
  const marks = computed(() => (range.value ? daysOf(range.value).map(date => ({ date })) : []))

  function fields() {
    const studentId = family.child?.userId
    return range.value ? { startTime: range.value.start, endTime: range.value.end, studentId } : { studentId }
  }

  const counts = useWholeList<CareCounts, CareCounts | null>(() => trusteeshipApi.truMyCourse(fields()), {
    of: fields,
    key: () => 'counts',
    take: data => data && [data],
    missing: silently,
  })

  function showKind(wanted: number) {
    kind.value = wanted
    return day.choose(today())
  }

  const pick = ({ date }: { date: string }) => day.choose(date)

  return reactive({ kind, range, marks, counts, showKind, pick })
}
