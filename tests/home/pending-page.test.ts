/*
 * Checks that a page stored for home does not open on top of another page, but as soon as the user
 * is back at home.
 */
import { expect, test } from '../fixtures'
import type { Hands } from '../harness/main'

declare const hands: Hands

test('a page that was left for home waits until home is in front again', async ({ app, school }) => {
  const { clock } = app.page
  await app.as(school.people.parentOfOne)
  await clock.install()
  await app.openTry('try/walk', { name: '请假' })
  // Going back and on happens within one call, so home is in front just in passing and must not
  // use that moment.
  await app.page.evaluate(async () => {
    localStorage.setItem('gotoPage', JSON.stringify({ path: '/try/walk?name=留给首页' }))
    await hands.back()
    await hands.goTo('/try/walk?name=来自消息')
  })
  await clock.runFor(5_000)
  await expect(app.top.locator('h2')).toHaveText('来自消息')
  await app.back()
  await expect(app.top.locator('h2')).toHaveText('留给首页')
  await app.back()
  await app.sees('消息中心')
})
