/*
 * Works on a trial page of four pictures that can be marked and deleted together, opened large and
 * filtered from a panel. The page shows what it sent, and its queue of answers can be filled from
 * outside to bring about a refusal.
 */
import { expect, type Phone, test } from '../fixtures'
import type { Hands } from '../harness/main'

declare const hands: Hands

const route = 'try/kit/marked-list'
const rows = (app: Phone) => app.top.locator('.file')
/**
 * The dot stands for one character, which leaves out the box that marks everything.
 */
const ticks = (app: Phone) => app.top.getByRole('checkbox', { name: /第.条/ })
const sent = (app: Phone) => app.top.getByTestId('sent')

test.beforeEach(async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  await app.openTry(route)
  await app.sees('美术课.jpg')
})

test('marked rows go together after one question, and the list comes anew without marks', async ({ app }) => {
  await app.tap('批量处理')
  await ticks(app).nth(1).tap()
  await ticks(app).nth(2).tap()
  // Cancelling hides the boxes but forgets nothing: the two marks are counted again on return.
  await app.tap('取消')
  await expect(ticks(app)).toHaveCount(0)
  await app.tap('批量处理')
  await app.sees('删除(2)')

  await app.tap('删除(2)')
  await app.sees('确定删除所选中的图片吗？')
  await app.tap('确定')
  await app.toast('删除成功')
  await expect(rows(app)).toHaveText(['运动会开幕式.jpg', '美术课.jpg'])
  // Counted from zero, as in `nth(1)` and `nth(2)` above.
  await expect(sent(app)).toContainText('[1,2]')
  await app.sees('删除(0)')
})

test('a refusal says why and keeps the marks', async ({ app }) => {
  await app.tap('批量处理')
  await app.tap(app.top.getByRole('checkbox', { name: '全选' }))
  // Queued before the deletion is confirmed, so that the request meets it. The route is passed in
  // because the function runs in the browser and sees no variables of the test.
  await app.page.evaluate(
    ([route]) =>
      hands.topmost<{ answers: object[] }>(route as never)!.answers!.push({ code: 0, msg: '没有权限' }),
    [route],
  )
  await app.tap('删除(4)')
  await app.tap('确定')
  await app.toast('没有权限')
  await app.sees('删除(4)')
  await expect(rows(app)).toHaveCount(4)
})

test('a picture that did not come says so in its box; the others open over the screen', async ({ app }) => {
  const picture = app.top.getByRole('button', { name: '丢失的照片.jpg' })
  await expect(picture).toHaveText('点击重试')
  const { width, height } = (await picture.boundingBox())!
  expect(width).toBe(height)
  const loaded = app.top.getByRole('button', { name: '美术课.jpg' })
  // The picture fills its box exactly, with no edge left over.
  expect(await loaded.locator('img').boundingBox()).toEqual(await loaded.boundingBox())
  await loaded.tap()
  await expect(app.page.locator('.van-image-preview')).toBeVisible()
  // The first back closes only the preview; the page below stays.
  await app.back()
  await expect(app.page.locator('.van-image-preview')).toBeHidden()
  await app.shows(route)
})

test('a panel drops from under the tabs, and the back or a tap beside it closes it', async ({ app }) => {
  await app.tap('照片')
  await app.sees('去年')
  const strip = (await app.top.locator('.tab-strip').boundingBox())!
  const panel = (await app.page.locator('.drop-panel').boundingBox())!
  // With 0 digits, the two may differ by less than half a pixel.
  expect(panel.y).toBeCloseTo(strip.y + strip.height, 0)
  await app.back()
  await expect(app.page.locator('.drop-panel')).toBeHidden()
  await app.shows(route)
  await app.tap('照片')
  await app.tap('去年')
  await expect(sent(app)).toContainText('去年')
})
