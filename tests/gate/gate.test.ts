/*
 * Checks the page on which parents follow when their child passed the gate: first the strip of
 * days as a plain function, then the page itself with its records, pictures and failures. The days
 * are reckoned from the school's today, and what the page asked for is read from the recorded
 * calls. Where a test needs particular passages, it replaces the school's answer before the page
 * is opened.
 */
import { addDays } from '../../src/common/utils/dates'
import { dayStrip } from '../../src/features/gate/day-strip'
import { expect, test } from '../fixtures'
import { show } from '../frame/hands'

const gate = 'pages_other/schoolperformance/schoolperindex'
const records = 'api-atschool/getSchoolStateList'

test('the strip of days reaches back to the wanted day', () => {
  const today = '2026-03-01'
  // Wanted day, length of the strip and index of the picked day. Today sits at 30 of 31. A day 31
  // back does not fit, so the strip grows by 30 to 61 with today at 60, and the pick is 60 - 31 =
  // 29. Days to come, days too long ago, impossible dates and words all fall back to today.
  for (const [wanted, length, picked] of [
    [undefined, 31, 30],
    ['2026-02-28', 31, 29],
    [addDays(today, -30), 31, 0],
    [addDays(today, -31), 61, 29],
    [addDays(today, -45), 61, 15],
    ['2026-03-02', 31, 30],
    ['2020-01-01', 31, 30],
    ['2026-02-31', 31, 30],
    ['gestern', 31, 30],
  ] as const) {
    const strip = dayStrip(today, wanted)
    expect([strip.days.length, strip.picked], wanted).toEqual([length, picked])
    expect(strip.days.at(-1)).toBe(today)
  }
})

test('a parent looks through the days and pictures of their child', async ({ app, school }) => {
  const [identity] = school.people.parentOfTwo.identities()
  const child = school.directory.student(identity!.id)!
  // Newest first and without today, so that the days found below are past ones.
  const days = dayStrip(school.today()).days.reverse().slice(1)
  // On Wednesdays children also go home for lunch.
  const wednesday = days.find(day => school.gate.passages(child, day).length === 4)!
  const sunday = days.find(day => !school.gate.passages(child, day).length)!
  const passages = school.gate.passages(child, wednesday)
  // Without this picture record the row is expected to name 南门出口摄像头 as its place, where the first
  // row says 学校南门.
  delete passages[1]!.realTimePicVO
  // Serves the changed list for this day and nothing for the others. It must come after the days
  // were chosen, since choosing them needs the school's own passages.
  school.gate.passages = (_child, day) => (day === wednesday ? passages : [])

  await app.as(school.people.parentOfTwo)
  await app.open(gate, { selDate: sunday })
  await app.sees('当前日期没有记录')
  const picked = app.top.locator('[aria-pressed=true]')
  await expect(picked).toHaveText(`${sunday.slice(5, 7)}月${sunday.slice(8)}`)
  await expect(picked).toBeInViewport()

  // The accessible name has a space between month and day; the text compared above has none.
  await app.tap(app.top.getByRole('button', { name: `${wednesday.slice(5, 7)}月 ${wednesday.slice(8)}` }))
  const rows = app.top.locator('.card')
  await expect(rows).toHaveCount(4)
  await expect(rows.nth(0)).toContainText(
    `姓名：${child.userName}地点：学校南门时间：${passages[0]!.snapTime}`,
  )
  await expect(rows.nth(1)).toContainText('地点：南门出口摄像头')
  // Compared as a whole, so the page may send nothing but the day.
  expect(school.calls(records).at(-1)!.fields).toEqual({ time: wednesday })

  await app.tap(rows.nth(1).getByRole('button', { name: '查看照片' }))
  await app.shows('pages/common_pages/previewMedias')
  // Second of four: the passage without its picture record still counts among the pictures.
  await app.sees('2/4')
  await app.sees('logo.png')
})

test('a day that does not come reads as what it is, and can be asked for again', async ({ app, school }) => {
  await app.as(school.people.parentOfTwo)
  school.fail(records, { drop: true })
  await app.open(gate)
  await app.toast('网络连接失败，请稍后重试')
  // A failed request must not pass for a day without passages.
  await expect(app.top.getByText('当前日期没有记录')).toHaveCount(0)
  await app.tap('重新加载')
  // Today may have passages or none, so either outcome will do. Taking the first keeps Playwright
  // from refusing several matching cards.
  await expect(app.top.locator('.card').or(app.top.getByText('当前日期没有记录')).first()).toBeVisible()
})

test("a child's pictures are for its own parents, and an expired sign-in comes back to the day", async ({
  app,
  school,
}) => {
  const [identity] = school.people.parentOfOne.identities()
  await app.as(school.people.parentOfTwo)
  await app.open(gate, { person_code: identity!.personCode })
  await app.toast('只能查看自己孩子的在校情况')

  const day = addDays(school.today(), -3)
  school.fail(records, { code: 2001, msg: '登录已过期' })
  await app.open(gate, { selDate: day })
  await app.shows('pages_other/login/login')
  // The path and the chosen day are both kept, so that signing in can lead back to the same day.
  expect(await app.page.evaluate(() => JSON.parse(localStorage.getItem('gotoPage')!))).toEqual({
    path: `/${gate}`,
    data: { selDate: day },
  })
})

test('a page left open overnight shows the new day, unless an earlier one was chosen', async ({
  app,
  school,
}) => {
  const asked = () => school.calls(records).map(({ fields }) => fields.time)
  const wakeOn = async (day: string) => {
    await app.page.clock.setFixedTime(`${day}T07:50:00`)
    await show(app, true)
  }
  const today = school.today()
  // Relative to today: one day back, one ahead and two ahead.
  const [yesterday, tomorrow, later] = [-1, 1, 2].map(days => addDays(today, days))
  await app.as(school.people.parentOfTwo)
  await app.open(gate)
  await expect.poll(asked).toEqual([today])
  await wakeOn(tomorrow!)
  await expect.poll(asked).toEqual([today, tomorrow])
  await expect(app.top.locator('[aria-pressed=true]')).toBeInViewport()
  // The strip now ends with tomorrow, so the third from the end is yesterday.
  await app.tap(app.top.locator('[aria-pressed]').nth(-3))
  await wakeOn(later!)
  // Yesterday is asked for twice: once when it is tapped and once on waking, which keeps the
  // chosen day and does not move on to the new one.
  await expect.poll(asked).toEqual([today, tomorrow, yesterday, yesterday])
})
