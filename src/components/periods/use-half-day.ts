import { type Ref, computed, ref, watch } from 'vue'
import { today } from '@/common/utils/dates'
import { outdate } from '../use-up-to-date'
import { halfDayNow } from './periods'

/**
 * The half of `day`: 0 before noon, 1 after it. It goes on with the clock while the page is about today, or when it
 * is again, and nobody has chosen the other half.
 */
export function useHalfDay(
  day: () => string | undefined,
  { afternoonFrom, given }: { afternoonFrom?: number; given?: number } = {},
): Ref<number> {
  const present = computed<number>(before =>
    before === undefined || day() === today() ? halfDayNow(afternoonFrom) : before,
  )
  const half = ref(given ?? present.value)
  watch(
    present,
    (next, before) => {
      if (half.value !== before) return
      half.value = next
      outdate()
    },
    { flush: 'sync' },
  )
  return half
}
