/*
 * Plays one meal cycle with three phones on the same school: the canteen offers menus, a teacher
 * orders, cancels and reorders, and canteen and head count the result. Then the clock moves past
 * the deadline, and the canteen adds a meal by hand. The steps build on one another, so a change
 * in what is ordered early shifts the numbers expected later.
 */
import type { Phone } from '../fixtures'
import { clearTables, cookOf, expect, lineOf, openDay, pages, test, tickOf } from './days'

async function offer(cook: Phone, title: string): Promise<void> {
  await cook.tap('更多')
  await cook.tap('新建')
  await cook.tap('请选择套餐名')
  await cook.tap(cook.page.getByRole('option', { name: title }))
  await cook.fill('输入菜单内容', `${title}：时令菜`)
  await cook.tap('确定')
  await cook.toast('添加成功！')
  await expect(cook.top.getByText(`${title}：时令菜`)).toBeVisible()
}

test('what the canteen offers is ordered, counted, closed in time and added for the one who forgot', async ({
  app,
  another,
  school,
  setTime,
}) => {
  test.slow()
  await setTime('2026-09-10T10:00:00')
  clearTables(school)
  school.meals.menus = []
  const days = ['2026-09-14', '2026-09-16', '2026-09-18']

  const cook = await another()
  await cook.as(cookOf(school))
  await cook.open(pages.canteen)
  await cook.tap('菜单管理')
  // Nothing is ordered for 2026-09-11 at first; its menus serve the deadline and the supplement
  // further down.
  for (const date of ['2026-09-11', ...days]) {
    // Menu management opens on tomorrow, 2026-09-11, so just the other days have to be picked.
    if (date !== '2026-09-11') {
      await cook.tap(cook.top.getByText(/2026-09-\d\d 周/))
      await cook.tap(date)
    }
    await cook.sees('暂无菜单')
    await offer(cook, '荤素套餐')
    await offer(cook, '素食套餐')
  }

  await app.as(school.people.classTeacher)
  await app.open(pages.week)
  for (const date of days) {
    await openDay(app, date)
    await app.tap(tickOf(app, '素食套餐'))
    await app.tap('确定')
    await expect(lineOf(app, date).getByRole('checkbox')).toBeChecked()
  }
  await app.tap('本月报餐')
  await app.sees('统计：本月报餐3次，未报27次')
  const wednesday = app.top.getByRole('button', { name: days[1] })
  await app.tap(wednesday)
  await app.sees('确定取消该报餐吗？')
  await app.tap('确定')
  await app.sees('统计：本月报餐2次，未报28次')
  await app.tap(wednesday)
  await app.tap(tickOf(app, '荤素套餐'))
  await app.tap('荤素套餐')
  await app.tap('增加')
  await app.tap('确定')
  // The calendar counts orders, so two portions on Wednesday are still one; the weekly totals
  // below count portions, 1 + 2 + 1 = 4.
  await app.sees('统计：本月报餐3次，未报27次')

  await cook.back()
  await cook.tap('周')
  await cook.tap(cook.top.getByText('2026-09-07 至 2026-09-13'))
  // The current week has no orders; picking the 14th moves to the week that has them.
  await cook.tap(days[0]!)
  await cook.sees('统计：周报餐数4次。')

  const head = await another()
  await head.as(school.people.head)
  await head.open(pages.head)
  await head.tap('周')
  await head.tap(head.top.getByText('2026-09-07 至 2026-09-13'))
  await head.tap(days[0]!)
  await head.sees('统计：周报餐数4次。')
  await head.tap('切换报餐明细')
  await head.sees('总人数为1人，报餐数为4次。')
  await head.tap('陈静怡')
  await expect(head.top.locator('h3')).toHaveText(days)

  await app.back()
  // Exactly 16:00 already counts as too late, though the day still opens and the meal can still be
  // ticked.
  await setTime('2026-09-10T16:00:00')
  await openDay(app, '2026-09-11')
  await app.tap(tickOf(app, '荤素套餐'))
  await app.tap('确定')
  await app.toast('9月11日的报餐已于前一天16:00截止')

  await setTime('2026-09-11T08:00:00')
  await cook.open(pages.canteen)
  await cook.tap('补餐')
  await cook.tap('管理')
  await cook.tap('新增')
  await cook.tap(tickOf(cook, '荤素套餐'))
  await cook.tap('下一步')
  await cook.tap('确定')
  await cook.toast('请选择补餐人')
  await cook.fill('请输入姓名', '静怡')
  await cook.tap(cook.page.getByRole('option', { name: '陈静怡' }))
  await cook.tap('确定')
  await cook.sees('荤素套餐x1')
  await app.open(pages.week)
  await expect(lineOf(app, '2026-09-11')).toContainText('荤素套餐')
})
