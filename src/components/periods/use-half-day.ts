import { computed, type Ref, ref, watch } from 'vue'
import { today } from '@/common/utils/dates'
import { outdate } from '../use-up-to-date'
import { halfDayNow } from './periods'

/**
 * The half of `day`: 0 before noon, 1 after it. Whoever comes to today, or is there at noon, sees the present one,
 * whatever was chosen on another day.
 */
export function useHalfDay(
  day: () => string | undefined,
  { afternoonFrom, given }: { afternoonFrom?: number; given?: number } = {},
): Ref<number> {
  const half = ref(given ?? halfDayNow(afternoonFrom))
  /** Another day has none. Without a day, as for a week, it is still that of the day before. */
  const present = computed<number | undefined>(before => {
    if (!day()) return before
    return day() === today() ? halfDayNow(afternoonFrom) : undefined
  })
  watch(
    present,
    now => {
      // Whoever looks at the whole day stays there.
      if (now !== 1 - half.value) return
      half.value = now
      outdate()
    },
    { flush: 'sync' },
  )
  return half
}
