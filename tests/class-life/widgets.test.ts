/*
 * Tests two widgets on a trial page: praise that passes by on a timer, and a chart of columns. The
 * first runs on a halted clock that is moved by hand, the second measures painted heights.
 */
import { expect, test } from '../fixtures'

test.beforeEach(async ({ app, school }) => {
  await app.as(school.people.parentOfOne)
})

test('praise comes every 1.8 seconds, and its end is told after the last has had its time', async ({
  app,
}) => {
  // Installed before the page opens, so that the page's timers run on it.
  await app.page.clock.install()
  await app.openTry('try/class-life')
  const { clock } = app.page
  await clock.pauseAt(Date.now() + 60_000)
  const entries = app.top.locator('.barrage p')
  const ended = app.top.getByTestId('ended')
  await app.tap('开始')
  await clock.runFor(1790)
  await expect(entries).toHaveCount(0)
  // 1790 and 1810 make 3600 ms, two intervals of 1800, hence two entries.
  await clock.runFor(1810)
  await expect(entries).toHaveText([/积极发言\s+\+1/, /乐于助人\s+\+2/])

  // A new list begins at once, and from its first entry.
  await app.tap('开始')
  await expect(entries).toHaveCount(0)
  await clock.runFor(3 * 1800 + 100)
  await expect(entries).toHaveCount(3)
  // This makes 10,300 ms since the restart and 14,500 after the next step; the end has to be told
  // in between. The list that was replaced tells none, or the count would be one higher.
  await clock.runFor(1800 + 3000)
  await expect(ended).toHaveText('0')
  await clock.runFor(4200)
  await expect(ended).toHaveText('1')
  await expect(entries).toHaveCount(3)

  await app.tap('清空')
  // An empty list also has its end told, after one interval and the time an entry takes to pass.
  await clock.runFor(1800 + 7200 + 100)
  await expect(entries).toHaveCount(0)
  await expect(ended).toHaveText('2')
})

test('columns stand by their numbers, and a tapped one bears the child until others come', async ({
  app,
}) => {
  await app.openTry('try/class-life')
  const column = (name: string) => app.top.locator('.chart li', { hasText: name })
  const height = async (name: string) => (await column(name).locator('.paint').boundingBox())!.height
  const tallest = await height('一组')
  // The tallest one fills its place and a hundredth more, nothing leaves a hundredth.
  expect((await height('二组')) / tallest).toBeCloseTo(51 / 101, 2)
  // Shares of the tallest: (0 + 1) / (100 + 1) for nothing, and above it (50 + 1) / 101 for half.
  expect((await height('三组')) / tallest).toBeCloseTo(1 / 101, 2)
  const own = app.top.locator('[aria-current]')
  await expect(own).toHaveText('5分4分')
  await column('三组').getByRole('button').tap()
  await expect(own).toHaveText('5分-2分')
  await expect(app.top.getByTestId('checked')).toHaveText('三组')
  await app.tap('换一批')
  await expect(own).toHaveText('5分4分')
})
