import { onUnmounted, type Ref, watch } from 'vue'
import { takeSystemBack, usePage } from '@/platform/screen'

/** The system's back closes what lies over the page before it leaves the page. */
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
    shown => {
      giveBack?.()
      giveBack = shown ? takeSystemBack(close) : undefined
    },
    { immediate: true },
  )
  onUnmounted(() => giveBack?.())
}
