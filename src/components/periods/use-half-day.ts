import { computed, type Ref } from 'vue'
import { today } from '@/common/utils/dates'
import { usePresent } from '../use-present'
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
  return usePresent(() => present.value, given)
}
