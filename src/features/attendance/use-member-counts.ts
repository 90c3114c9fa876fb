import { reactive, ref } from 'vue'
import { type ApiResponse } from '@/common/api/api'
import { today } from '@/common/utils/dates'
import { useWholeList } from '@/components/paged-list/use-paged-list'
import { halfDays, kindAt, type PeriodKind, slotStatus } from '@/components/periods/periods'
import { type AttendanceCount, rateOf } from './counts'
import { useSearch } from '@/components/use-search'
import { toast } from '@/platform/overlay'

export interface RatedCount extends AttendanceCount {
  rate: number
}

/** The time that the figures are about, in the page's own writing: the last days of weeks may have dots. */
export interface Span {
  kind: PeriodKind
  start: string
  end: string
}

/** How the pages are told their span. */
export interface SpanQuery {
  leftIndex: number
  /** The day: the grade's page calls it the one, the class's the other. */
  time: string
  signTime: string
  month: string
  startTime: string
  endTime: string
}

export function spanGiven(query: Partial<Record<keyof SpanQuery, string>>): Span {
  const kind = kindAt(query.leftIndex)
  const day = { day: query.time ?? query.signTime, month: query.month, week: undefined, semester: undefined }[
    kind
  ]
  return { kind, start: day ?? query.startTime ?? today(), end: day ?? query.endTime ?? today() }
}

export const failedText = '获取数据失败'

/** The same for the service. */
export function spanFields({ kind, start, end }: Span): Record<string, string> {
  if (kind === 'day') return { signTime: start }
  if (kind === 'month') return { month: `${start.slice(0, 7)}-01` }
  return { startTime: start.replaceAll('.', '-'), endTime: end.replaceAll('.', '-') }
}

/** The figures of each class of a grade, or of each student of a class, for one part of the day. */
export function useMemberCounts(
  ask: (status: number) => Promise<ApiResponse<AttendanceCount[]>>,
  of: () => unknown,
  nameOf: (count: AttendanceCount) => string | null | undefined,
) {
  const tabindex = ref(0)
  const all = useWholeList<RatedCount>(
    async () => {
      const answer = await ask(slotStatus(halfDays, tabindex.value))
      return { ...answer, data: answer.data?.map(count => ({ ...count, rate: rateOf(count) })) }
    },
    {
      of: () => [of(), tabindex.value],
      refused: () => toast(failedText),
      missing: () => toast(failedText),
    },
  )
  const counts = useSearch(all, nameOf, { anew: true })

  function tabclick(index: number): void {
    tabindex.value = index
    void counts.reload()
  }

  return reactive({ tabindex, counts, tabclick })
}
