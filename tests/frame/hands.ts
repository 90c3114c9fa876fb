import type { Locator } from '@playwright/test'
import type { Phone } from '../fixtures'

/**
 * Real taps in the place where the target stands now, whatever lies there by the time of the later ones.
 * The browser itself keeps the pace, however busy the machine is.
 */
export async function drum(app: Phone, target: Locator, taps: number, pause = 40): Promise<void> {
  // The first tap is one that counts.
  await target.tap({ trial: true })
  const { x, y, width, height } = (await target.boundingBox())!
  const place = { x: Math.round(x + width / 2), y: Math.round(y + height / 2) }
  const hand = await app.page.context().newCDPSession(app.page)
  // As a mouse: taps that are made up this way never become a click. The press takes most of the pause.
  const how = { tapCount: taps, duration: Math.max(1, pause - 40), gestureSourceType: 'mouse' } as const
  await hand.send('Input.synthesizeTapGesture', { ...place, ...how })
  await hand.detach()
}
