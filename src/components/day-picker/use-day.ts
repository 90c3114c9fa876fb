import { reactive, ref, type Ref } from 'vue'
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
  const chosen = ref(given || today())
  const last = useNewDay(before => {
    if (chosen.value !== before) return
    chosen.value = last.value
    begun?.()
  })

  function choose(day: string): void {
    chosen.value = day
    void load()
  }

  return reactive({ chosen, last, choose })
}

/** Gives the present day. `begin` is told of another one when a page that was open over night is seen again. */
export function useNewDay(begin: (before: string) => void): Readonly<Ref<string>> {
  const present = ref(today())
  usePage().onShow(() => {
    const before = present.value
    present.value = today()
    if (present.value !== before) begin(before)
  })
  return present
}
