import { expect, type Phone, test } from '../fixtures'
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
    await app.reload()
    await app.sees('页面打不开，请重新加载，或返回上一页')
    await app.tap('返回')
    await app.shows('pages/tab/index/index')
    await app.sees('消息中心')
  })
})

/** As many browsers have it: what did not come once does not come until the page is loaded anew. */
async function loseCode(app: Phone): Promise<() => void> {
  let isOnline = false
  const lost = new Set<string>()
  app.page.on('domcontentloaded', () => lost.clear())
  await app.page.route('**/assets/*', route => {
    const url = route.request().url()
    if (isOnline && !lost.has(url)) return route.continue()
    lost.add(url)
    return route.abort()
  })
  return () => (isOnline = true)
}

test('a tab and a page whose code did not come once open at the next tap', async ({ app }) => {
  for (const [open, route] of [
    [() => app.tap('我的'), 'pages/tab/my/my'],
    [
      () => app.page.evaluate(() => void setTimeout(() => hands.open('/try/ring' as never, { name: '环' }))),
      'try/ring',
    ],
    [
      async () => {
        await app.page.evaluate(() => void hands.tip.confirm('稍后再看？').catch(() => undefined))
        // What lies over home has an entry of its own.
        await app.page.waitForFunction(() => history.state.position === 1)
        await app.page.evaluate(() => void (location.hash = '#/try/ring?name=环'))
      },
      'try/ring',
    ],
  ] as const) {
    await app.openTry('pages/tab/index/index')
    const comeBack = await loseCode(app)
    await open()
    await app.toast('页面加载失败，请检查网络后重试')
    comeBack()
    const anew = app.page.waitForEvent('load')
    await open()
    await anew
    await app.shows(route)
    await expect(app.page.locator('#launch')).toHaveCount(0)
    await app.page.unroute('**/assets/*')
  }
  await app.back()
  await app.shows('pages/tab/index/index')
})

test('nothing unsent is given up for a page without asking', async ({ app }) => {
  await app.openTry('try/moves')
  await app.page.evaluate(() => hands.open('/try/slow' as never))
  await app.fill('事由', '看望外婆')
  const comeBack = await loseCode(app)
  const open = () => app.page.evaluate(() => void setTimeout(() => hands.open('/try/ring' as never)))
  await open()
  await app.toast('页面加载失败，请检查网络后重试')
  comeBack()
  await open()
  await app.tap(app.page.getByRole('dialog').getByText('取消'))
  await expect(app.top.getByLabel('事由')).toHaveValue('看望外婆')
  await open()
  await app.tap(app.page.getByRole('dialog').getByRole('button', { name: '重新加载' }))
  await app.shows('try/ring')
})

test('a page whose code does not come offers another try, and the app starts all the same', async ({
  app,
}) => {
  await app.openTry('try/moves')
  await app.page.evaluate(() => hands.open('/try/ring' as never))
  await app.reload()
  await expect(app.top.getByTestId('ring')).toBeVisible()
  await app.page.route('**/assets/*', route => route.abort())
  await app.tap('返回')
  await app.sees('页面打不开，请重新加载，或返回上一页')
  await app.page.unroute('**/assets/*')
  await app.tap('重新加载')
  await expect(app.top.getByTestId('parameters')).toBeVisible()

  // Nor does the app load itself anew for it again and again.
  await app.page.route('**/assets/moves*', route => route.abort())
  await app.reload()
  await app.sees('页面打不开，请重新加载，或返回上一页')
})
