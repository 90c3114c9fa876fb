/*
 * Sends raw touch events over a DevTools session, so a test decides when the finger lifts; release
 * comes last, because it detaches the session.
 */
import type { Locator, Page } from '@playwright/test'

/** A finger that stays on the glass: Playwright's own only taps. */
export async function press(page: Page, target: Locator) {
  await target.scrollIntoViewIfNeeded()
  const { x, y, width, height } = (await target.boundingBox())!
  const at = { x: x + width / 2, y: y + height / 2 }
  const devtools = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', touchPoints: { x: number; y: number }[]) =>
    devtools.send('Input.dispatchTouchEvent', { type, touchPoints })
  await touch('touchStart', [at])
  return {
    // Measured from the first touch, so repeated slides do not add up.
    slideUp: (pixels: number) => touch('touchMove', [{ x: at.x, y: at.y - pixels }]),
    async release() {
      await touch('touchEnd', [])
      await devtools.detach()
    },
  }
}
