/*
 * Opens a trial page with date and time pickers and checks what the wheels show and what the page
 * is told. The said element holds a JSON list of the values handed out, so an unwanted report
 * would show up as an extra entry. The clock stands still at 07:04:09 on 5 March 2024, which fixes
 * the defaults.
 */
import type { Locator } from '@playwright/test'
import { expect, type Phone, test } from '../fixtures'
import type { Hands } from '../harness/main'

/**
 * This exists inside the browser page, so it can be used within evaluate callbacks but not in the
 * test process itself.
 */
declare const hands: Hands

const said = (app: Phone) => app.top.getByTestId('said')
const panel = (app: Phone) => app.top.getByRole('dialog')
const wheel = (app: Phone, index: number) => panel(app).locator('.van-picker-column').nth(index)
const entry = (wheel: Locator, text: string) => wheel.getByText(text, { exact: true })

async function pickerWith(app: Phone, picker: Record<string, unknown>): Promise<void> {
  await app.openTry('try/pickers', { picker })
  await app.tap(app.top.getByTestId('picker'))
}

test.beforeEach(async ({ app, school }) => {
  await app.page.clock.setFixedTime('2024-03-05T07:04:09+08:00')
  await app.as(school.people.classTeacher)
})

test('a moment is turned to, kept when confirmed and left alone when cancelled', async ({ app }) => {
  await pickerWith(app, { mode: 'ymdhi', value: '2024-01-31 08:05:00', yearRange: [2023, 2024] })
  await app.sees('2024-01-31 08:05 周三')
  await expect(wheel(app, 0).getByRole('button')).toHaveText(['2023年', '2024年'])
  // February has no 31st: the day drops to 29, and to 28 once the year becomes 2023. The day wheel
  // must shrink with it.
  await app.tap(entry(wheel(app, 1), '02'))
  await app.sees('2024-02-29 08:05 周四')
  await app.tap(entry(wheel(app, 0), '2023'))
  await app.sees('2023-02-28 08:05 周二')
  await expect(wheel(app, 2).getByRole('button')).toHaveCount(28)
  await app.tap('确定')
  await expect(panel(app)).toBeHidden()
  await expect(said(app)).toHaveText('["2023-02-28 08:05:00:00"]')

  await app.tap('2023-02-28 08:05')
  await app.tap('现在')
  await app.sees('2024-03-05 07:04 周二')
  await app.tap('取消')
  await expect(panel(app)).toBeHidden()
  await app.tap('2023-02-28 08:05')
  await app.sees('2023-02-28 08:05 周二')
  // Going back closes the panel and nothing more; the page stays and no second value is reported.
  await app.back()
  await expect(panel(app)).toBeHidden()
  await app.shows('try/pickers')
  await expect(said(app)).toHaveText('["2023-02-28 08:05:00:00"]')
})

test('each mode speaks in the form that its pages keep', async ({ app }) => {
  // Values with a date end in an extra :00:00, while hours and minutes alone do not. With no value
  // given, the wheels start from the current time.
  const cases: [picker: Record<string, unknown>, text: string][] = [
    [{ mode: 'ymd' }, '2024-03-05:00:00'],
    [{ mode: 'ym', actionPosition: 'top' }, '2024-03:00:00'],
    [{ mode: 'hi', picker: true }, '07:04'],
    [{}, '2024-03-05 07:04:09:00:00'],
  ]
  for (const [picker, text] of cases) {
    await pickerWith(app, picker)
    await app.tap('确定')
    await expect(said(app)).toHaveText(JSON.stringify([text]))
  }
})

test('another mode empties the value, an impossible one says so and gives none', async ({ app }) => {
  await app.openTry('try/pickers', { picker: { mode: 'ymd', value: '2024-01-31' } })
  // The new object carries no value, and the page is told of the emptied one exactly once, as an
  // empty text.
  const change = (mode: string) =>
    app.page.evaluate(mode => {
      const page = hands.topmost<{ given: object }>('try/pickers' as never)
      page!.given = { mode }
    }, mode)
  await change('hi')
  await expect(said(app)).toHaveText('[""]')
  await expect(app.top.getByTestId('picker')).toHaveText('请选择')
  await change('?')
  await app.tap(app.top.getByTestId('picker'))
  await app.sees('无法显示可选时间')
  await expect(panel(app).getByText('确定')).toBeDisabled()
})

test('a wheel follows the finger, and confirming takes what it rolls to', async ({ app }) => {
  await pickerWith(app, { mode: 'hi', value: '08:05', picker: true })
  // The panel has to stand still first.
  await wheel(app, 0).tap({ trial: true })
  const box = (await wheel(app, 0).boundingBox())!
  const x = box.x + box.width / 2
  const y = box.y + box.height / 2
  const finger = await app.page.context().newCDPSession(app.page)
  // The distance is taken from y, so a larger one lies higher up, and dragging up brings later
  // hours. The protocol wants no touch points on touchEnd.
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', moved = 0) =>
    finger.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: type === 'touchEnd' ? [] : [{ x, y: y - moved }],
    })
  await touch('touchStart')
  for (const moved of [20, 60, 100, 132]) await touch('touchMove', moved)
  await touch('touchEnd')
  await app.tap('确定')
  // How far the wheel rolls on is not fixed, so a range of later hours is accepted; the minutes
  // must not move.
  await expect(said(app)).toHaveText(/^\["(09|1\d|2\d):05"\]$/)
})

test('days, months and weeks are chosen within their limits', async ({ app }) => {
  await app.openTry('try/pickers')
  await app.tap('请选择日期')
  await app.tap(entry(wheel(app, 2), '04'))
  await app.tap('确定')
  await expect(app.top.getByTestId('day')).toHaveText('2024-03-04')

  await app.tap(app.top.getByTestId('month'))
  // The limits leave five of the twelve months.
  await expect(wheel(app, 1).getByRole('button')).toHaveCount(5)
  await app.tap(entry(wheel(app, 1), '03'))
  await app.tap('确定')
  await expect(app.top.getByTestId('month')).toHaveText('2024-03')

  await app.tap(app.top.getByTestId('week'))
  await app.tap('上个月')
  await app.tap('2024-02-29')
  // The week that holds 29 February runs on into March, from Monday to Sunday.
  await expect(app.top.getByTestId('week')).toHaveText('2024-02-26 至 2024-03-03')
})
