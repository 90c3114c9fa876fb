import { reactive } from 'vue'
import { today } from '@/common/utils/dates'
import { kindAt, periodKinds, periodOf, semesterIndex, semesterPeriod } from '@/components/periods/periods'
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

/** A half day, week, month or semester, for which sign-ins are counted. */
export function useSignInRange(load: () => unknown) {
  const typeIndex = useHalfDay(() => period.chosenDay, { afternoonFrom: 13 })
  const period = usePeriod(load, { together: ['day', 'week'] })

  return reactive({
    period,
    typeIndex,
    chooseHalf(index: number) {
      typeIndex.value = index
      return period.reload()
    },
    fields() {
      const { start: startTime, end: endTime } = period.current!
      return { startTime, endTime, ...(period.kind === 'day' && { status: typeIndex.value + 1 }) }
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
    /** Goes on from where another page was. */
    async take(query: Partial<Record<keyof RangeQuery, string>>): Promise<void> {
      const { selectTodate = today(), yearMonth = selectTodate.slice(0, 7) } = query
      typeIndex.value = Number(query.typeIndex) || 0
      await period.loadSemesters()
      const semester = period.semesters[Number(query.semesterIndex) || 0]
      const all = [
        periodOf('day', selectTodate),
        periodOf('week', query.weekStartTime ?? selectTodate),
        periodOf('month', `${yearMonth}-01`),
        ...(semester ? [semesterPeriod(semester)] : []),
      ]
      const kind = kindAt(query.tabListIndex ?? 0)
      const shown = all.find(one => one.kind === kind)
      return shown && period.put(shown, ...all)
    },
  })
}

export type SignInRange = ReturnType<typeof useSignInRange>
