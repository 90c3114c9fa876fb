/*
 * Drives the teacher's week table and month calendar from a fixed morning with no orders, and
 * compares the screen with the school's records. Requests are made to fail, to lose their answer
 * or to come late, and the tests watch what the screen shows until it knows better.
 */
import { clearTables, expect, lineOf, openDay, ordersOf, pages, test, tickOf } from './days'

const tuesday = '2026-09-15'

test.beforeEach(async ({ school, setTime }) => {
  await setTime('2026-09-10T10:00:00')
  clearTables(school)
})

test('an order is changed, not doubled, and a tick taken away cancels it at once', async ({
  app,
  school,
}) => {
  const { classTeacher } = school.people
  await app.as(classTeacher)
  await app.open(pages.week)
  await openDay(app, tuesday)
  await app.tap('确定')
  await app.toast('请选择套餐！')
  expect(school.calls('api-Order/AddOrder')).toEqual([])

  await openDay(app, tuesday)
  await app.tap(tickOf(app, '荤素套餐'))
  // A ticked meal starts at 1 and 减少 does not go below it, so 增加 makes 2, and the second meal
  // brings the line to 3.
  await app.tap('减少')
  await app.tap('增加')
  await app.tap(tickOf(app, '面食套餐'))
  await app.tap('确定')
  await expect(lineOf(app, tuesday)).toContainText(/荤素套餐\s*面食套餐\s*3/)

  await openDay(app, tuesday)
  // Raises the existing order from 2 to 3; sent as a new order beside it, the records would hold a
  // third entry.
  await app.tap(app.page.getByRole('button', { name: '增加' }).first())
  await app.tap('确定')
  await expect(lineOf(app, tuesday)).toContainText('4')
  expect(ordersOf(school, classTeacher)).toEqual([
    [tuesday, '荤素套餐', 3],
    [tuesday, '面食套餐', 1],
  ])

  await openDay(app, tuesday)
  school.fail('api-Order/CancelOrder', { msg: '食堂正在结算' })
  await app.tap(tickOf(app, '面食套餐'))
  await app.toast('食堂正在结算')
  // A refused cancellation changes nothing, so the tick has to stay; the next tap gets through,
  // without 确定.
  await expect(tickOf(app, '面食套餐')).toBeChecked()
  await app.tap(tickOf(app, '面食套餐'))
  await expect(tickOf(app, '面食套餐')).not.toBeChecked()
  expect(ordersOf(school, classTeacher)).toEqual([[tuesday, '荤素套餐', 3]])
  // Ticked anew before the page has loaded anew, it is a new order.
  await app.tap(tickOf(app, '面食套餐'))
  await app.tap('确定')
  await expect.poll(() => ordersOf(school, classTeacher)).toHaveLength(2)

  // The tick also goes where only the answer was lost: a confirmation would order the meal again.
  await expect(lineOf(app, tuesday)).toContainText('4')
  await openDay(app, tuesday)
  school.fail('api-Order/CancelOrder', { lost: true })
  await app.tap(tickOf(app, '面食套餐'))
  await expect(tickOf(app, '面食套餐')).not.toBeChecked()
  await app.tap(tickOf(app, '面食套餐'))
  await app.tap('确定')

  // Again 3 + 1: the meal ticked anew was ordered once.
  await expect(lineOf(app, tuesday)).toContainText('4')
  await app.tap(`${tuesday}报餐`)
  await app.tap('确定')
  await expect(lineOf(app, tuesday)).toContainText('请选择')
  // Clearing the whole day sends one request with both order ids, joined by a comma.
  expect(school.calls('api-Order/CancelOrder').at(-1)!.fields.id).toMatch(/^\d+,\d+$/)
})

test('today can be read only, and a failed load can be tried again', async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  school.fail('api-Order/SelWeekOrder', { msg: '食堂正在结算' })
  await app.open(pages.week)
  await app.toast('食堂正在结算')
  // The menus are not asked for when the orders did not come.
  expect(school.calls('api-Order/Menu/TeacherOrderMenu')).toEqual([])
  await app.tap('重新加载')
  await expect(lineOf(app, '2026-09-10')).toContainText('已截止')
  await app.tap('2026-09-10报餐')
  await app.toast('该日订购套餐已截止')
  await app.tap('2026-09-11报餐')
  await app.toast('请选择套餐')

  school.meals.menus = []
  await app.open(pages.week)
  await app.sees('没有可报套餐')
})

test('a month is not counted before it is known', async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  school.fail('api-Order/SelOrder', { delay: 1500 })
  await app.open(pages.calendar)
  // The dashes stand while the answer is held back for 1500 ms; a 0 here would claim a month
  // without meals.
  await app.sees('统计：本月报餐--次，未报--次')
  await app.sees('统计：本月报餐0次，未报30次')
})

test('the calendar turns over the year, and a month may begin on a Sunday', async ({
  app,
  school,
  setTime,
}) => {
  await setTime('2026-12-30T10:00:00')
  const { classTeacher } = school.people
  const { id, schoolId } = classTeacher.identities()[0]!
  for (const packageId of [1, 2])
    school.meals.order(id, school.meals.offer(schoolId, '2027-01-04', packageId, '年糕'), 2)
  await app.as(classTeacher)
  await app.open(pages.calendar)
  await app.sees('统计：本月报餐0次，未报31次')
  // A day of the next month only turns the page.
  await app.tap('2027-01-01')
  // Two orders of 2 portions each count as 2, not 4, and 31 - 2 leaves 29.
  await app.sees('统计：本月报餐2次，未报29次')
  await app.tap('2027-01-04')
  await app.tap('确定')
  await app.sees('统计：本月报餐0次，未报31次')
  expect(ordersOf(school, classTeacher)).toEqual([])
  await app.tap('2027-01-09')
  await app.toast('此日暂无报餐菜单')

  await setTime('2026-11-01T10:00:00')
  await app.open(pages.calendar)
  await app.sees('统计：本月报餐0次，未报30次')
  // Weeks begin on Monday, so a month that starts on a Sunday has six cells before its first day,
  // which puts that day at index 6.
  await expect(app.top.locator('.day').nth(6)).toHaveAttribute('aria-label', '2026-11-01')
})
