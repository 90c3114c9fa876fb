import { computed, reactive, type Ref, ref, watch } from 'vue'
import { type DayRange, monthOf, today } from '@/common/utils/dates'
import { halfDayNow } from '@/components/periods/periods'
import { usePage } from '@/platform/screen'

export interface PageDay {
  readonly chosen: string
  /** The present day: later ones can't be chosen. */
  readonly last: string
  choose(day: string): void
}

/**
 * The day that a page is about, for `<DayField>`: today, until another one is chosen. A page that was open over
 * night goes on to the new day, unless an earlier one was chosen.
 *
 *     const day = useDay({ load: roll.reload })
 */
export function useDay({ given, load }: { given?: string; load(): unknown }): PageDay {
  const chosen = ref(given || today())
  useNewDay(before => {
    if (chosen.value === before) chosen.value = today()
  })

  function choose(day: string): void {
    chosen.value = day
    void load()
  }

  return reactive({ chosen, last: computed(today), choose })
}

/** As `useDay`, for a first and a last day: both today, until others are chosen. */
export function useDays(): Ref<DayRange> {
  const days = ref({ start: today(), end: today() })
  useNewDay(before => {
    const { start, end } = days.value
    if (start === before && end === before) days.value = { start: today(), end: today() }
  })
  return days
}

/** As `useDay`, for a month. */
export function useMonth(): Ref<string> {
  const month = ref(monthOf(today()))
  useNewDay(before => {
    if (month.value === monthOf(before)) month.value = monthOf(today())
  })
  return month
}

/** As `useDay`, for half a day: 0 is the morning. */
export function useHalfDay(load: () => unknown, afternoonFrom?: number): Ref<number> {
  const present = () => halfDayNow(afternoonFrom)
  const half = ref<number>(present())
  useGoingOn(present, before => {
    if (half.value !== before) return
    half.value = present()
    // The day may still go on, too.
    queueMicrotask(load)
  })
  return half
}

/**
 * For a day that a page holds on to, since it could be another one: `begin` goes on to the new day, as soon as
 * somebody sees the page. What was loaded is asked for anew by itself, and what only shows `today()` is drawn anew.
 */
export const useNewDay = (begin: (before: string) => void) => useGoingOn(today, begin)

function useGoingOn<T>(read: () => T, begin: (before: T) => void): void {
  const page = usePage()
  let known = read()

  function look(): void {
    const before = known
    if (page.covered || before === read()) return
    known = read()
    begin(before)
  }
  watch(read, look, { flush: 'sync' })
  page.onShow(look)
}
