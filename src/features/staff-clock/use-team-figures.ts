import { computed, reactive } from 'vue'
import type { ApiResponse } from '@/common/api/api'
import { dataOf, silently } from '@/common/utils/answers'
import { tip } from '@/common/utils/tip'
import { halfDays, slotStatus } from '@/components/periods/periods'
import { useHalfDay } from '@/components/periods/use-half-day'
import { type PeriodOptions, usePeriod } from '@/components/periods/use-period'
import { useRecord } from '@/components/use-record'
import { useSearch } from '@/components/use-search'
import type { ClockCountItem } from './team-counts'

interface TeamAnswer {
  CountData?: ClockCountItem | null
  DataDetail?: ClockCountItem[] | null
}

/** A whole or one of its parts, as cards of one list. */
export interface TeamEntry {
  count: ClockCountItem
  isWhole: boolean
}

/** Figures of groups or of the members of one, for a part of the day. */
export function useTeamFigures(
  ask: (data: Record<string, unknown>) => Promise<ApiResponse<TeamAnswer | null>>,
  nameOf: (count: ClockCountItem) => string | null | undefined,
  opened: Pick<PeriodOptions, 'kind' | 'range'> = {},
) {
  const period = usePeriod(() => answer.load(), {
    ...opened,
    together: ['day', 'week', 'month'],
    none: ({ show }) => show('day'),
  })
  const tabindex = useHalfDay(() => period.chosenDay)
  const question = () => ({
    startTime: period.current?.start,
    endTime: period.current?.end,
    type: slotStatus(halfDays, tabindex.value),
  })
  const answer = useRecord(() => dataOf(ask(question())), { of: question, refused: tip.error })
  const filter = useSearch(() => answer.data?.DataDetail ?? [], nameOf, { anew: true, noMatch: silently })

  function tabclick(index: number): void {
    tabindex.value = index
    void period.reload()
  }

  return reactive({
    tabindex,
    period,
    filter,
    tabclick,
    list: computed(() => {
      const whole = answer.data?.CountData
      const parts = filter.rows.filter(nameOf).map((count): TeamEntry => ({ count, isWhole: false }))
      const entries = [...(whole ? [{ count: whole, isWhole: true }] : []), ...parts]
      const keyOf = ({ count, isWhole }: TeamEntry) => `${isWhole} ${count.id ?? count.teacherName}`
      return period.list(answer.list(entries, keyOf))
    }),
  })
}
