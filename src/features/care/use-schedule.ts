import { computed, reactive, ref } from 'vue'
import { silently } from '@/common/utils/answers'
import { daysOf, rangeOf, type Span, today } from '@/common/utils/dates'
import { usePagedList } from '@/components/paged-list/use-paged-list'
import { type CareCounts, trusteeshipApi } from './care'
import type { Family } from './use-family'

export const rangeKinds = ['日', '周', '月', '学期']
const spans: readonly Span[] = ['day', 'week', 'month']

/** How often the child was there, in the day, week or month that holds a day, or in the whole term. */
export function useSchedule(family: Family) {
  const kind = ref(0)
  const day = ref(today())
  const range = computed(() => {
    const span = spans[kind.value]
    return span && rangeOf(span, day.value)
  })
  const marks = computed(() => (range.value ? daysOf(range.value).map(date => ({ date })) : []))

  function fields() {
    const studentId = family.child?.userId
    return range.value ? { startTime: range.value.start, endTime: range.value.end, studentId } : { studentId }
  }

  const counts = usePagedList<CareCounts, CareCounts | null>(() => trusteeshipApi.truMyCourse(fields()), {
    size: Infinity,
    of: fields,
    key: () => 'counts',
    take: data => data && [data],
    missing: silently,
  })

  function showKind(wanted: number) {
    kind.value = wanted
    day.value = today()
    return counts.reload()
  }

  function pick({ date }: { date: string }) {
    day.value = date
    return counts.reload()
  }

  return reactive({ kind, range, marks, counts, showKind, pick })
}
