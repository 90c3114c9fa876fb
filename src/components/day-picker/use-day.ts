import { reactive, ref } from 'vue'
import { today } from '@/common/utils/dates'
import { usePage } from '@/platform/screen'

export interface PageDay {
  readonly chosen: string
  /** The present day: later ones can't be chosen. */
  readonly last: string
  choose(day: string): void
}

/**
 * The day that a page is about, for `<DayField>`: today, until another one is chosen. A page that was open over
 * night goes on to the new day when it is seen again, unless an earlier one was chosen. Call it before what the
 * page loads when it is shown.
 *
 *     const day = useDay({ load: roll.reload })
 *     page.onShow(roll.reload)
 */
export function useDay({ given, load, begun }: { given?: string; load(): unknown; begun?(): void }): PageDay {
  const last = ref(today())
  const chosen = ref(given || last.value)

  usePage().onShow(() => {
    const before = last.value
    last.value = today()
    if (chosen.value !== before || before === last.value) return
    chosen.value = last.value
    begun?.()
  })

  function choose(day: string): void {
    chosen.value = day
    void load()
  }

  return reactive({ chosen, last, choose })
}
