import { type Ref, watch } from 'vue'
import { takeSystemBack, usePage } from '@/platform/screen'
import { holdTaps } from '@/platform/taps'

/**
 * For what lies over the page: the system's back closes it before it leaves the page, and a second tap
 * hits neither what has just opened nor what lay under it.
 */
export function useBackCloses(open: Ref<boolean>, mayClose = () => true): void {
  const page = usePage()
  const close = () => {
    if (mayClose()) open.value = false
  }
  watch(
    open,
    (shown, before, whenClosed) => {
      // It may be created open; one that is created closed has changed nothing.
      if (shown || before !== undefined) holdTaps()
      if (shown) whenClosed(takeSystemBack(close, () => !page.covered))
    },
    { immediate: true },
  )
}
