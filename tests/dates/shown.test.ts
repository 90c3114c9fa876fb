/*
 * Tests what is drawn or played: calendars, a day dialog, a progress ring and sound players, each
 * on a trial page. The give helper puts values into the open page from outside, and results are
 * read back from its text and accessibility attributes. Tests that rely on today's date or on
 * timers set the browser clock before they open the page.
 */
import { expect, type Phone, test } from '../fixtures'
import type { Hands } from '../harness/main'

declare const hands: Hands

/** Gives the page in front a new value, as its own code would. */
async function give(app: Phone, route: string, values: Record<string, unknown>): Promise<void> {
  // Here void keeps the result of Object.assign, the page object, from being sent back to the
  // test. If topmost finds nothing, Object.assign throws and the test fails.
  await app.page.evaluate(([route, values]) => void Object.assign(hands.topmost(route as never)!, values), [
    route,
    values,
  ] as const)
}

test.beforeEach(({ app, school }) => app.as(school.people.classTeacher))

test('the sign-in month marks its days and reports every tap', async ({ app }) => {
  await app.page.clock.setFixedTime('2024-01-15T07:04:09+08:00')
  await app.openTry('try/calendar')
  const month = app.top.getByTestId('sign-in')
  const marked = month.locator('[aria-pressed=true]')
  const tapped = async () => JSON.parse(await app.top.getByTestId('tapped').innerText()) as unknown

  // January is drawn in whole weeks, so 1 February stands in its last row and is marked too. Dates
  // come in without dashes and are reported with them.
  await give(app, 'try/calendar', { values: [{ date: '20240131', xbCount: 2 }, { date: '20240201' }] })
  await expect(marked).toHaveText(['31', '1'])
  await app.tap(month.getByLabel('2024-01-31'))
  expect(await tapped()).toEqual({
    date: '2024-01-31',
    year: 2024,
    month: 1,
    day: 31,
    today: false,
    check: true,
    value: 2,
    prevMonth: false,
    nextMonth: false,
  })
  // Tapping a day of the month before reports it but does not turn the page: one step back from
  // there still leads to December.
  await app.tap(month.getByLabel('2023-12-31'))
  expect(await tapped()).toMatchObject({ year: 2023, month: 12, day: 31, check: false, prevMonth: true })

  await app.tap(month.getByLabel('上个月'))
  await expect(month.getByRole('heading')).toHaveText('2023年12月')
  await expect(month.locator('[aria-current]')).toHaveCount(0)
  await app.tap(month.getByText('今天'))
  await expect(month.locator('[aria-current]')).toHaveText('15')
})

test('a month turns under a finger that goes sideways, and not while one scrolls', async ({ app }) => {
  await app.openTry('try/calendar')
  const month = app.top.locator('.month').last()
  await month.scrollIntoViewIfNeeded()
  const heading = month.getByRole('heading')
  // Negative values go left. A long, mostly level movement turns the month, so -90 by 10 goes
  // forward, while 200 down or a mere 20 across must do nothing.
  const swipe = (across: number, down: number) =>
    month.evaluate(
      (target, [across, down]) => {
        const touch = (x: number, y: number) =>
          new Touch({ identifier: 1, target, clientX: 200 + x, clientY: 200 + y })
        const from = [touch(0, 0)]
        target.dispatchEvent(new TouchEvent('touchstart', { touches: from, changedTouches: from }))
        target.dispatchEvent(new TouchEvent('touchend', { changedTouches: [touch(across!, down!)] }))
      },
      [across, down],
    )
  await swipe(-90, 10)
  await expect(heading).toHaveText('2024年4月')
  await swipe(-60, 200)
  await swipe(20, 0)
  await swipe(90, -10)
  await expect(heading).toHaveText('2024年3月')
})

test('a day chosen over the page counts once it is confirmed', async ({ app }) => {
  await app.page.clock.setFixedTime('2024-03-15T07:04:09+08:00')
  await app.openTry('try/calendar')
  const dialog = app.top.getByRole('dialog')
  await app.tap('选择日期')
  await app.sees('2024年3月4日周一')
  await app.tap(dialog.getByLabel('2024-03-10'))
  await app.sees('2024年3月10日周日')
  await app.tap('取消')
  await expect(dialog).toBeHidden()
  // The button still shows no date after cancelling, but the dialog remembers the tapped day, and
  // confirming takes it.
  await app.tap('选择日期')
  await app.tap('确定')
  await app.sees('选择日期 2024-03-10')

  await app.tap('选择日期 2024-03-10')
  await app.tap(dialog.getByLabel('上个月'))
  await app.tap(dialog.getByText('今天'))
  await app.sees('2024年3月15日周五')
})

test('a ring counts up to its percentage, anew when that changes', async ({ app }) => {
  await app.page.clock.install({ time: '2024-03-05T07:00:00+08:00' })
  await app.openTry('try/ring')
  const ring = app.top.getByTestId('ring')
  const events = app.top.getByTestId('events')
  // From here time moves only through runFor, so the steps can be counted.
  await app.page.clock.pauseAt('2024-03-05T08:00:00+08:00')
  await expect(events).toHaveText('0 1')

  await give(app, 'try/ring', { percent: 40 })
  await app.page.clock.runFor(10 * 30)
  await expect(ring).toHaveText('10%')
  await give(app, 'try/ring', { percent: 20.5 })
  // One step takes 30 ms. The ten steps towards 40 and the twenty-one from 0 to 20.5 add up to 31;
  // the time left over adds none.
  await app.page.clock.runFor(60 * 30)
  await expect(ring).toHaveText('21%')
  await expect(events).toHaveText('31 2')
})

test('a thumb that is let go where it was taken follows the sound again', async ({ app }) => {
  await app.openTry('try/sound')
  const thumb = app.top.getByRole('slider').first()
  const second = async () => Number(await thumb.getAttribute('aria-valuenow'))
  await app.tap(app.top.getByRole('button', { name: '三年级' }))
  await expect.poll(second).toBeGreaterThan(0)
  const taken = await second()
  const touches = [{ identifier: 0, clientX: 100, clientY: 100 }]
  await thumb.dispatchEvent('touchstart', { touches })
  await expect.poll(second).toBeGreaterThan(taken)
  // The finger ends where it began. The value must go on rising afterwards and not stay at the
  // spot where the thumb was let go.
  await thumb.dispatchEvent('touchmove', { touches })
  await thumb.dispatchEvent('touchend', { changedTouches: touches })
  await expect.poll(second).toBeGreaterThan(taken + 1)
})

test('one sound plays at a time, and none on a page that was left', async ({ app }) => {
  await app.openTry('try/sound')
  const reading = app.top.getByRole('button', { name: '三年级' })
  const song = app.top.getByRole('button', { name: '儿歌' })
  await expect(app.top.locator('.audio')).toHaveCount(3)

  await app.tap(reading)
  await expect(reading).toHaveAccessibleName(/^暂停/)
  await expect(app.top.getByRole('slider').first()).toHaveAttribute('aria-valuemax', '96')
  await app.tap(song)
  await expect(reading).toHaveAccessibleName(/^播放/)
  // The name returns to 播放 once the song has ended; the longer timeout leaves it time to play.
  await expect(song).toHaveAccessibleName(/^播放/, { timeout: 10_000 })

  await app.tap(reading)
  await expect(reading).toHaveAccessibleName(/^暂停/)
  // Leaving the page must stop the sound, and coming back must not start it again.
  await app.page.evaluate(() => void hands.open('/try/moves' as never))
  await app.shows('try/moves')
  await app.back()
  await app.shows('try/sound')
  await expect(reading).toHaveAccessibleName(/^播放/)

  await app.tap('播放 坏的.mp3')
  await app.toast('音频无法播放')
})
