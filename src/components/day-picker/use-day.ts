import { reactive } from 'vue'
import { today } from '@/common/utils/dates'
import { usePresent } from '@/components/use-present'

export interface PageDay {
  readonly chosen: string
  choose(day: string): void
}

/**
 * The day that a page is about, for `<DayField>`: today, until an earlier one is chosen.
 *
 *     const day = useDay({ load: roll.reload })
 */
export function useDay({ given, load }: { given?: string; load(): unknown }): PageDay {
  const chosen = usePresent(today, given || undefined)

  function choose(day: string): void {
    chosen.value = day
    void load()
  }

  return reactive({ chosen, choose })
}
