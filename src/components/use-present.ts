import { type Ref, ref, watch } from 'vue'
import { outdate } from './use-up-to-date'

/**
 * The day, month or half day that a page is about: the present one, until its user chooses another, or has come for
 * another. A page that is left open goes on with the clock.
 *
 *     const day = usePresent(today, page.parameters.date)
 */
export function usePresent<T>(present: () => T, given?: T): Ref<T> {
  const chosen = ref(given ?? present()) as Ref<T>
  const goOn = (_: string, before: string) => {
    if (JSON.stringify(chosen.value) !== before) return
    chosen.value = present()
    outdate()
  }
  // At once: the page may be about to ask for what it shows.
  watch(() => JSON.stringify(present()), goOn, { flush: 'sync' })
  return chosen
}
