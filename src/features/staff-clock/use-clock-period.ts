import { type DayRange, monthOf, rangeOf, today } from '@/common/utils/dates'
import {
  type Period,
  type PeriodKind,
  periodOf,
  weekOfMonth,
  weeksEndingIn,
} from '@/components/periods/periods'
import { usePeriod } from '@/components/periods/use-period'

/** What figures are asked for. A day stands in its month, whose marks the calendar shows. */
export function rangeAsked({ kind, start, end }: Period): DayRange {
  return kind === 'day' ? rangeOf('month', start) : { start, end }
}

/**
 * The period of one's figures. Weeks are those of the month that is shown; `present` gives the day whose
 * week is wanted when the user goes over to weeks, none for the place in the month as before.
 */
export function useClockPeriod(load: (period: Period) => unknown, present: () => string | undefined) {
  const period = usePeriod(load)

  function begin(day = today()): Promise<void> {
    return period.put(periodOf('day', day), periodOf('month', day), weeksEndingIn(monthOf(day))[0]!)
  }

  function show(kind: PeriodKind): Promise<void> {
    if (kind !== 'week') return period.show(kind)
    const { month, week } = period.chosen
    return period.put(weekOfMonth(monthOf(month!.start), week!, present()))
  }

  return { period, begin, show }
}
