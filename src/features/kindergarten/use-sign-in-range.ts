import { reactive } from 'vue'
import { today } from '@/common/utils/dates'
import { kindAt, periodKinds, periodOf, semesterIndex } from '@/components/periods/periods'
import { useHalfDay } from '@/components/periods/use-half-day'
import { usePeriod } from '@/components/periods/use-period'

/** What a child's page is opened with, besides the child. */
export interface RangeQuery {
  selectTodate: string
  weekStartTime: string
  weekEndTime: string
  /** Day, week, month or semester. */
  tabListIndex: number
  yearMonth: string
  semesterIndex: number
  /** 0 before noon, 1 after it. */
  typeIndex: number
}

export const halfDays = ['上午', '下午']

/** A half day, week, month or semester, for which sign-ins are counted: with a query, the one of another page. */
export function useSignInRange(load: () => unknown, query: Partial<Record<keyof RangeQuery, string>> = {}) {
  const { selectTodate = today(), weekStartTime = selectTodate, yearMonth = selectTodate.slice(0, 7) } = query
  const given = query.typeIndex === undefined ? undefined : Number(query.typeIndex)
  const period = usePeriod(load, {
    kind: kindAt(query.tabListIndex ?? 0),
    semesterAt: Number(query.semesterIndex ?? 0),
    together: ['day', 'week'],
  })
  period.keep(
    periodOf('day', selectTodate),
    periodOf('week', weekStartTime),
    periodOf('month', `${yearMonth}-01`),
  )
  const typeIndex = useHalfDay(() => period.chosenDay, { afternoonFrom: 13, given })

  return reactive({
    period,
    typeIndex,
    chooseHalf(index: number) {
      typeIndex.value = index
      return period.reload()
    },
    fields() {
      const days = { startTime: period.current?.start, endTime: period.current?.end }
      return { ...days, ...(period.kind === 'day' && { status: typeIndex.value + 1 }) }
    },
    query(): RangeQuery {
      const { day, week, month, semester } = period.chosen
      return {
        selectTodate: day!.start,
        weekStartTime: week!.start,
        weekEndTime: week!.end,
        tabListIndex: periodKinds.indexOf(period.kind),
        yearMonth: month!.start.slice(0, 7),
        semesterIndex: Math.max(0, semesterIndex(period.semesters, semester)),
        typeIndex: typeIndex.value,
      }
    },
  })
}

export type SignInRange = ReturnType<typeof useSignInRange>
