import { type Ref, ref, watch } from 'vue'
import { today } from '@/common/utils/dates'
import { outdate } from '../use-up-to-date'
import { halfDayNow } from './periods'

/**
 * The half of `day`: 0 before noon, 1 after it. It goes on with the clock while the page is about today, and nobody
 * has chosen the other half.
 */
export function useHalfDay(
  day: () => string | undefined,
  { afternoonFrom, given }: { afternoonFrom?: number; given?: number } = {},
): Ref<number> {
  const half = ref(given ?? halfDayNow(afternoonFrom))
  watch(
    () => [today(), halfDayNow(afternoonFrom)] as const,
    ([now, next], [then, before]) => {
      // At midnight the day may have gone on before, or does so next.
      if (half.value !== before || ![then, now].includes(day() ?? '')) return
      if (next === before) return
      half.value = next
      outdate()
    },
    { flush: 'sync' },
  )
  return half
}
