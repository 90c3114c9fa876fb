import { usePage } from '@/platform/screen'

/** Whoever scrolls back to the top of a page finds it up to date. */
export function useReloadAtTop(reload: () => unknown): void {
  let isAway = false
  usePage().onScroll(top => {
    if (top <= 0 && isAway) void reload()
    isAway = top > 0
  })
}
