/*
 * Fills two months with movements and pages through them by scrolling, then changes the month
 * while the next answer fails. The rows on the screen are checked along with the requests that the
 * school received.
 */
import { expect, test } from '../fixtures'

test('movements come ten at a time, and another month begins anew', async ({ app, school }) => {
  school.now = () => new Date('2031-03-01T08:00:00')
  const [teacher] = school.people.classTeacher.identities()
  for (let day = 1; day <= 25; day++) {
    const time = `2031-02-${String(day).padStart(2, '0')} 09:00:00`
    // Day 1 takes 3 and the other 24 days bring 2 each, which makes the sums 48 and 3 below.
    school.points.add(teacher!, day === 1 ? -3 : 2, `第${day}笔`, time)
  }
  school.points.add(teacher!, 9, '元旦快乐', '2031-01-01 09:00:00')
  const rows = app.top.locator('.movement')
  const scroll = (top: number) =>
    app.top.locator('.scroll-area').evaluate((area, to) => area.scrollTo(0, to), top)
  // Gives each request as month and page, such as `2031-02 5`.
  const asked = () =>
    school
      .calls('api-Integral/Details/SelIntegralDetails')
      .map(({ fields }) => `${fields.time} ${fields.page}`)

  await app.as(school.people.classTeacher)
  await app.page.clock.setFixedTime(school.now())
  await app.open('pages_other/integral/scoreDetails')
  await app.sees('暂无数据')
  await app.sees('增加：0')

  await app.tap('2031-03')
  await app.tap(app.page.locator('.van-picker-column').nth(1).getByText('02'))
  await app.tap('确定')
  await expect(rows).toHaveCount(10)
  await app.sees('增加：48')
  await app.sees('扣除：3')
  await expect(rows.first()).toHaveText('第25笔2031-02-25 09:00:00+2')
  await scroll(9999)
  await expect(rows).toHaveCount(20)
  await scroll(9999)
  await expect(rows).toHaveCount(25)
  await expect(rows.last()).toContainText('-3')

  // Each arrival at the end asks further, once the one before has its answer.
  await expect(async () => {
    // Leaving the end first makes the next scroll a new arrival. Pages 1 to 3 hold all 25 rows, so
    // page 5 can bring nothing more.
    await scroll(0)
    await scroll(9999)
    expect(asked()).toContain('2031-02 5')
  }).toPass()
  await expect(rows).toHaveCount(25)

  // Away from the end, which would ask for more meanwhile.
  await scroll(0)
  await app.tap('2031-02')
  await app.tap(app.page.locator('.van-picker-column').nth(1).getByText('01'))
  school.fail('api-Integral/Details/SelIntegralDetails', { code: 0, msg: '明细暂时查不到' })
  await app.tap('确定')
  await app.toast('明细暂时查不到')
  await app.tap('重新加载')
  await app.sees('元旦快乐')
  // The repeated request keeps the new month and starts at its first page.
  expect(asked().at(-1)).toBe('2031-01 1')
})
