import { watch } from 'vue'
import { usePage } from '@/platform/screen'

/** Whoever scrolls back to the top of a page finds it up to date. */
export function useReloadAtTop(reload: () => unknown, rows: () => unknown): void {
  let isAway = false
  usePage().onScroll(top => {
    if (top <= 0 && isAway) void reload()
    isAway = top > 0
  })
  // Fewer rows put the page at its top too: a search must not be taken for that.
  watch(rows, () => (isAway = false))
}
