/*
 * Checks in a browser that charts keep the cards in place while their drawing code is late, follow
 * changed numbers, offer a retry when that code fails, and leave no elements in memory. The tests
 * hold up or cut off the request for the drawing script and change the page's data through hands.
 * Once the page is closed, leftBehind counts detached chart elements over a DevTools session.
 */
import { expect, type Phone, test } from '../fixtures'
import type { Hands } from '../harness/main'

/**
 * Exists in the browser page alone, so just functions passed to evaluate can use it.
 */
declare const hands: Hands

const route = 'try/media/charts'

test.beforeEach(async ({ app, school }) => app.as(school.people.parentOfOne))

/** Charts of closed pages that something still holds. */
async function leftBehind({ page }: Phone): Promise<number> {
  const devtools = await page.context().newCDPSession(page)
  // Elements that nothing holds are dropped first, so the count is of those still held.
  await devtools.send('HeapProfiler.collectGarbage')
  // queryObjects needs a handle to the prototype; it then finds the objects that inherit from it,
  // attached to the document or not.
  const { result } = await devtools.send('Runtime.evaluate', { expression: 'HTMLElement.prototype' })
  const { objects } = await devtools.send('Runtime.queryObjects', { prototypeObjectId: result.objectId! })
  const counted = await devtools.send('Runtime.callFunctionOn', {
    objectId: objects.objectId!,
    // The prototypes of the other elements are among them: these have a constructor of their own.
    functionDeclaration: `function () {
      const elements = this.filter(found => !Object.hasOwn(found, 'constructor'))
      return elements.filter(element => !element.isConnected && element.closest('.chart')).length
    }`,
    returnByValue: true,
  })
  await devtools.detach()
  return counted.result.value as number
}

test('charts keep their place, follow their numbers and leave nothing behind', async ({ app }) => {
  await app.open('pages/tab/index/index', {}, 'harness/index.html')
  // Held up like a slow line.
  let load = () => {}
  // The executor runs at once, so load is already the resolver when it is called below.
  const held = new Promise<void>(go => (load = go))
  await app.page.route('**/drawing-*.js', async route => {
    await held
    await route.continue()
  })
  // With void, evaluate does not wait for whatever open returns.
  await app.page.evaluate(route => void hands.open(`/${route}` as never), route)
  await app.sees('总分')
  const cards = app.top.locator('.card')
  const places = () => cards.evaluateAll(all => all.map(card => card.getBoundingClientRect().top))
  const reserved = await places()
  const ring = app.top.getByRole('img', { name: '总分 14，表扬 18，待改进 4' })
  await expect(ring.locator('path')).toHaveCount(0)
  load()
  await expect(ring.locator('path')).toHaveCount(2)
  expect(await places()).toEqual(reserved)
  // One chart has no data from the start, which is why the loop below expects 1 while slices is
  // undefined and 2 once it is empty.
  await expect(app.top.getByText('暂无数据')).toHaveCount(1)

  const columns = app.top.getByRole('img', { name: /^周一 孩子得分 3 班级平均分 4，/ })
  await columns.tap()
  await app.sees('周四')
  await expect(columns).toContainText('孩子得分8')

  // Asked for anew, and then there is nothing.
  for (const [slices, words] of [
    [undefined, 1],
    [[], 2],
  ] as const) {
    await app.page.evaluate(
      ([route, slices]) => {
        hands.topmost<{ slices: unknown }>(route as never)!.slices = slices
      },
      [route, slices] as const,
    )
    await expect(app.top.getByText('18')).toHaveCount(0)
    await expect(app.top.getByText('暂无数据')).toHaveCount(words)
  }
  expect(await places()).toEqual(reserved)

  await app.back()
  await app.shows('pages/tab/index/index')
  await expect(app.page.locator('.chart')).toHaveCount(0)
  await expect.poll(() => leftBehind(app)).toBe(0)
})

test('a chart whose code did not come says so, and tries again', async ({ app }) => {
  // Just one request is cut off, so the tap on the button can fetch the script.
  await app.page.route('**/drawing-*.js', route => route.abort(), { times: 1 })
  await app.openTry(route)
  const again = app.top.getByRole('button', { name: '图表加载失败，点击重试' }).first()
  await again.tap()
  await expect(app.top.getByRole('img', { name: /^总分 14/ }).locator('path')).toHaveCount(2)
})
