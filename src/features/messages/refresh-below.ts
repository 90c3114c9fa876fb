import type { Page } from '@/platform/screen'

/** Has the page below load anew when this one closes, if it offers to. */
export function refreshBelow(page: Page): void {
  const below = page.below<{ reFresh: unknown }>()
  if (below && 'reFresh' in below) page.onClose(() => (below.reFresh = Math.random()))
}
