import { onUnmounted, type Ref, watch } from 'vue'
import { takeSystemBack, usePage } from '@/platform/screen'
import { holdTaps } from '@/platform/taps'

/**
 * For what lies over the page: the system's back closes it before it leaves the page, and a second tap
 * hits neither what has just opened nor what lay under it.
 */
export function useBackCloses(open: Ref<boolean>): void {
  const page = usePage()
  let inFront = true
  let giveBack: (() => void) | undefined

  function close(): boolean {
    if (!inFront) return false
    open.value = false
    return true
  }

  page.onShow(() => (inFront = true))
  page.onHide(() => (inFront = false))
  watch(
    open,
    (shown, before) => {
      if (before !== undefined) holdTaps()
      giveBack?.()
      giveBack = shown ? takeSystemBack(close) : undefined
    },
    { immediate: true },
  )
  onUnmounted(() => giveBack?.())
}
