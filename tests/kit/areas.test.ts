/*
 * Tries three behaviours on one trial page: a list that scrolls and is pulled inside its own area,
 * tabs that lead to sections, and a counter that ticks every second. The page shows the numbers of
 * the pages asked for and the seconds counted, and the tests read them there.
 */
import { expect, type Phone, test } from '../fixtures'
import type { Hands } from '../harness/main'

/**
 * Only the type is declared here. The object lives in the browser, so it can be used only inside
 * functions given to `evaluate`.
 */
declare const hands: Hands

const area = (app: Phone) => app.top.locator('.scroll-area')
const asked = (app: Phone) => app.top.getByTestId('asked')

/** Draws a finger down over an element, slowly enough to be a pull. */
async function pull(app: Phone, distance: number): Promise<void> {
  const { x, y } = (await area(app).boundingBox())!
  const devtools = await app.page.context().newCDPSession(app.page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', moved = 0) =>
    devtools.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: type === 'touchEnd' ? [] : [{ x: x + 50, y: y + 50 + moved }],
    })
  await touch('touchStart')
  // Steps of ten pixels: a pull of 130 is thirteen moves.
  for (let moved = 10; moved <= distance; moved += 10) await touch('touchMove', moved)
  await touch('touchEnd')
}

test.beforeEach(async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  // Must come before the page is opened, so that its timers run on this clock.
  await app.page.clock.install()
  await app.openTry('try/kit/areas')
  await app.sees('第10条')
})

test('a list in an area of its own is pulled and scrolled there, and begins at its top', async ({ app }) => {
  await area(app).evaluate(body => body.scrollTo(0, body.scrollHeight))
  await expect(asked(app)).toHaveText('1,2')
  await app.sees('第20条')
  // Back to the top first, as a pull further down would only scroll. Then 80 pixels are too few to
  // reload and 130 are enough.
  await area(app).evaluate(body => body.scrollTo(0, 0))
  await pull(app, 80)
  await expect(asked(app)).toHaveText('1,2')
  await pull(app, 130)
  await expect(asked(app)).toHaveText('1,2,1')
  await expect(area(app).getByText('第20条')).toHaveCount(0)
})

test('a tab leads to its section, which begins right under the tabs', async ({ app }) => {
  await app.tap(app.top.getByRole('tab', { name: '报名须知' }))
  const strip = app.top.locator('.tab-strip')
  const section = app.top.locator('section', { hasText: '报名须知' })
  // Polled because the scrolling takes time; fractions of a pixel are allowed for.
  await expect
    .poll(async () => {
      const [head, body] = await Promise.all([strip.boundingBox(), section.boundingBox()])
      return Math.abs(head!.y + head!.height - body!.y)
    })
    .toBeLessThan(2)
})

test('what happens every second rests while another page covers it, and ends with its page', async ({
  app,
}) => {
  const seconds = app.top.getByTestId('seconds')
  const shown = async () => Number(await seconds.textContent())
  await app.page.clock.runFor(3000)
  const before = await shown()
  expect(before).toBeGreaterThanOrEqual(3)

  await app.page.evaluate(() => hands.open('/try/kit/paged-list' as never))
  await app.shows('try/kit/paged-list')
  const covered = app.page.locator('[data-route="try/kit/areas"]').getByTestId('seconds')
  const left = Number(await covered.textContent())
  await app.page.clock.runFor(30_000)
  await expect(covered).toHaveText(String(left))

  await app.back()
  await app.shows('try/kit/areas')
  // One tick further than when it was covered. The thirty seconds in between are not made up for.
  await expect(seconds).toHaveText(String(left + 1))
})
