import { expect, test } from '../fixtures'
import type { Hands } from '../harness/main'

declare const hands: Hands

/** Pages that can't be drawn. */

test.beforeEach(async ({ app, school }) => {
  await app.as(school.people.classTeacher)
})

test.describe('a page that fails while it is built', () => {
  test.use({ tolerated: [/broken on purpose/] })

  test('has a header, a word and the way back, also when the app starts with it', async ({ app }) => {
    await app.openTry('try/broken')
    await app.sees('页面打不开，请重新加载，或返回上一页')
    await expect(app.page.locator('#launch')).toHaveCount(0)
    await app.page.reload()
    await app.sees('页面打不开，请重新加载，或返回上一页')
    await app.shot('page-failure')
    await app.tap('返回')
    await app.shows('pages/tab/index/index')
    await app.sees('消息中心')
  })
})

test('a page whose code does not come offers another try, and the app starts all the same', async ({
  app,
}) => {
  await app.openTry('try/moves')
  await app.page.evaluate(() => hands.open('/try/ring' as never))
  await app.page.reload()
  await expect(app.top.getByTestId('ring')).toBeVisible()
  await app.page.route('**/assets/*', route => route.abort())
  await app.tap('返回')
  await app.sees('页面打不开，请重新加载，或返回上一页')
  await app.page.unroute('**/assets/*')
  await app.tap('重新加载')
  await expect(app.top.getByTestId('parameters')).toBeVisible()
})
