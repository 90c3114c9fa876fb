import { onUnmounted, type Ref, watch } from 'vue'
import { takeSystemBack, usePage } from '@/platform/screen'
import { holdTaps } from '@/platform/taps'

/**
 * For what lies over the page: the system's back closes it before it leaves the page, and a second tap
 * hits neither what has just opened nor what lay under it.
 */
export function useBackCloses(open: Ref<boolean>): void {
  const page = usePage()
  let giveBack: (() => void) | undefined

  /** Only as long as the page is in front does the back belong to what lies over it. */
  function take(): void {
    giveBack?.()
    giveBack = open.value && !page.covered ? takeSystemBack(close) : undefined
  }

  function close(): boolean {
    open.value = false
    return true
  }

  page.onShow(take)
  page.onHide(take)
  watch(
    open,
    (shown, before) => {
      // It may be created open; one that is created closed has changed nothing.
      if (shown || before !== undefined) holdTaps()
      take()
    },
    { immediate: true },
  )
  onUnmounted(() => giveBack?.())
}
