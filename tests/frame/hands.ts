import { setTimeout as wait } from 'node:timers/promises'
import type { Locator } from '@playwright/test'
import { expect, type Phone } from '../fixtures'

/** Until a tap counts anywhere. Looking for a place that is free would scroll the page instead. */
export const rest = (app: Phone) => expect(app.page.locator('#resting-thumb')).toBeHidden()

/** As `touch`, by a thumb that has rested: the first tap is one that counts. */
export async function drum(app: Phone, target: Locator, taps: number, pause = 50): Promise<void> {
  await rest(app)
  await target.tap({ trial: true })
  await touch(app, target, taps, pause)
}

/**
 * Real taps in the place where the target stands now, whatever lies there by the time of the later ones. On
 * a large button no thumb comes down twice on the same spot: every other tap lies beside the first.
 * Each bears the time at which it was due: a machine that is busy hands them on late, but no slower.
 */
export async function touch(
  app: Phone,
  target: Locator,
  taps = 1,
  pause = 50,
  begun = Date.now(),
): Promise<void> {
  const { x, y, width, height } = (await target.boundingBox())!
  const hand = await app.page.context().newCDPSession(app.page)
  const dealtWith: Promise<unknown>[] = []
  for (let tap = 0; tap < taps; tap++) {
    const due = begun + tap * pause
    await wait(due - Date.now())
    const timestamp = due / 1000
    const beside = (tap % 2) * (width > 80 ? 30 : 0)
    const touchPoints = [{ x: x + width / 2 + beside, y: y + height / 2 }]
    dealtWith.push(
      hand.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints, timestamp }),
      hand.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [], timestamp }),
    )
  }
  await Promise.all(dealtWith)
  await hand.detach()
}

/** Draws a finger down over an element, as far as it takes to load a page anew. */
export async function pull(app: Phone, target: Locator): Promise<void> {
  // The cover of what is still loading would take the finger.
  await app.settles()
  const { x, y } = (await target.boundingBox())!
  const hand = await app.page.context().newCDPSession(app.page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    hand.send('Input.dispatchTouchEvent', { type, touchPoints })
  await touch('touchStart', { x, y })
  for (let moved = 20; moved <= 260; moved += 20) await touch('touchMove', { x, y: y + moved })
  await touch('touchEnd')
  await hand.detach()
}

/** Another app comes in front of this one, or goes. */
export function show(app: Phone, shown: boolean): Promise<void> {
  return app.page.evaluate(hidden => {
    Object.defineProperty(document, 'hidden', { configurable: true, value: hidden })
    document.dispatchEvent(new Event('visibilitychange'))
  }, !shown)
}
