/*
 * Follows the head through the month's statistics, the paged list of who ordered and the days of
 * one colleague, then through semesters that fail to load. Staff and orders are written straight
 * into the school's records, and single requests are broken to see that the page says so and
 * recovers.
 */
import { clearTables, expect, pages, test } from './days'

const semesters = 'api-Order/Menu/SelAllNewSemesterDate'

test('the head reads a month to its end, and one colleague day by day', async ({ app, school, setTime }) => {
  await setTime('2026-09-30T18:00:00')
  clearTables(school)
  const { directory, meals } = school
  const [one] = directory.staff
  const menus = meals.menusIn(school.people.head.identities()[0]!, date => date.startsWith('2026-09'))
  for (let id = 3001; id <= 3040; id++) {
    directory.staff.push({ ...one!, id, userName: `教师${id}` })
    // Forty colleagues with 2 meals each make 80, and the 12 of the first colleague bring it to 92
    // for 41 people, more than the first page of 30.
    meals.order(id, menus[0]!, 2)
  }
  for (const menu of menus.slice(0, 12)) meals.order(one!.id, menu)

  await app.as(school.people.head)
  school.fail('api-Order/SelStatistics', { msg: '食堂正在结算' })
  await app.open(pages.head)
  await app.toast('食堂正在结算')
  await app.sees('统计：天报餐数--次。')
  await app.tap('月')
  await app.sees('统计：月报餐数92次。')
  await app.tap('切换报餐明细')
  await app.sees(/总人数为30人/)
  school.fail('api-Order/OrderDetailed', { msg: '食堂正在结算' })
  await app.top.locator('.foot').scrollIntoViewIfNeeded()
  await app.toast('食堂正在结算')
  await app.tap('加载失败，点击重试')
  await app.sees('总人数为41人，报餐数为92次。')
  // Of 教师3001 to 教师3040 only the last one matches, and the meal total stays that of everyone.
  await app.fill('查询', '教师304')
  await app.sees('总人数为1人，报餐数为92次。')
  await app.fill('查询', '没有这个人')
  await app.toast('没有数据')
  await app.fill('查询', ' ')
  await app.sees('总人数为41人，报餐数为92次。')

  await app.tap('陈静怡')
  // Several menus can share a day, while the page has one heading per day.
  const days = [...new Set(menus.slice(0, 12).map(({ dateTime }) => dateTime))]
  await app.shows(pages.person)
  await expect(app.top.locator('h3').first()).toBeVisible()
  await app.top.locator('.foot').scrollIntoViewIfNeeded()
  await expect(app.top.locator('h3')).toHaveText(days)
  await app.back()
  await app.sees('总人数为41人，报餐数为92次。')
})

test('a semester that did not come is no semester without meals', async ({ app, school, setTime }) => {
  await setTime('2026-09-30T18:00:00')
  await app.as(school.people.head)
  // Used up in order: opening meets the 500, the reload gets an empty list, and after the tap on
  // 请选择 the meals appear.
  school.fail(semesters, { status: 500 })
  school.fail(semesters, { body: '{"code":1,"data":[]}' })
  await app.open(pages.person, { userId: 1001, tabindex: 3, timeindex: 0 })
  await app.tap('重新加载')
  await expect(app.top.locator('.paged-list')).toContainText('暂无学期')
  await app.tap('请选择')
  await expect(app.top.locator('h3').first()).toBeVisible()
})
