import { expect, test } from '../fixtures'
import { pages, publishForm } from './forms'

const listed = 'api-infoGather/term/list'

test('a publisher begins with what he has published, and comes back to the row he left', async ({
  app,
  school,
}) => {
  const { people } = school
  publishForm(school, { name: '最新的一份' })
  const tomorrow = `${new Date(school.now().getTime() + 86_400_000).toISOString().slice(0, 10)} 23:00:00`
  publishForm(school, { name: '明天的一份', startDateTime: tomorrow })
  await app.as(people.classTeacher)
  await app.open(pages.list, { type: 1, menuId: 2158 })
  await expect(app.top.getByRole('tab', { selected: true })).toHaveText('已发布')
  const cards = app.top.getByRole('article')
  await expect(cards.first()).toContainText('未开始')
  await expect(cards.nth(1)).toContainText('进行中已填0')
  await expect(cards).toHaveCount(10)
  await cards.last().scrollIntoViewIfNeeded()
  await app.top.locator('.scroll-area').evaluate(area => area.scrollTo(0, area.scrollHeight))
  await expect(cards).toHaveCount(15)

  await app.tap(cards.nth(12).getByRole('button').first())
  await app.shows(pages.tracking)
  const before = school.calls(listed).length
  await app.back()
  await app.shows(pages.list)
  // Both pages are asked for at once, and come as they like.
  const pageNumbers = () =>
    school
      .calls(listed)
      .slice(before)
      .map(({ fields }) => fields.pageNum)
  await expect.poll(() => pageNumbers().sort()).toEqual(['1', '2'])
  await expect(cards.nth(12)).toBeInViewport()
})

test('what is stopped or deleted is asked about first, and the families see it', async ({ app, school }) => {
  const { people } = school
  const first = publishForm(school, { name: '第一份' })
  publishForm(school, { name: '第二份' })
  const [parent] = people.parentOfOne.identities()
  expect(school.todos.of(parent!)).toHaveLength(2)
  await app.as(people.classTeacher)
  await app.open(pages.list, { type: 1, menuId: 2158 })
  const card = (name: string) => app.top.getByRole('article').filter({ hasText: name })
  await app.tap(card('第一份').getByRole('button', { name: '更多' }))
  await app.tap('停止')
  await app.tap('确定')
  await app.toast('该任务已停止！')
  await expect(card('第一份')).toContainText('已停止')
  await app.tap(card('第二份').getByRole('button', { name: '更多' }))
  school.fail('api-infoGather/term', { msg: '网络繁忙' })
  await app.tap('删除')
  await app.tap('确定')
  await app.toast('网络繁忙')
  await app.tap(card('第二份').getByRole('button', { name: '更多' }))
  await app.tap('删除')
  await app.tap('确定')
  await app.toast('删除成功！')
  await expect(card('第二份')).toHaveCount(0)
  expect(school.todos.of(parent!)).toEqual([])

  const family = await app.another()
  await family.as(people.parentOfOne)
  await family.open(pages.list, { type: 1, menuId: 2158 })
  await family.sees('暂无任务')
  await expect(family.top.getByRole('button', { name: '添加' })).toHaveCount(0)
  await family.tap('已截止')
  await family.tap('第一份')
  await family.toast('该任务已被发布者停止')
  await family.tap('第二份')
  await family.toast('该任务已被发布者删除')
  expect(school.terms.statusOf(first)).toBe(4)
})

test('a filter waits for its rows, and an answer for another tab is dropped', async ({ app, school }) => {
  const { people } = school
  await app.as(people.parentOfOne)
  await app.open(pages.list, { type: 1, menuId: 2158 })
  await app.tap('筛选')
  await app.tap('近一个月')
  await app.tap('确认')
  await app.toast('没有符合条件的任务')
  await app.tap('取消')
  expect(school.calls(listed).at(-1)!.fields).toMatchObject({ startDateTime: expect.any(String) })

  school.fail(listed, { delay: 1500 })
  await app.tap('已截止')
  await app.tap('已填写')
  await app.sees('秋季校服尺码登记')
  await app.tap('筛选')
  await app.tap('近一个月')
  school.fail(listed, { delay: 800 })
  await app.tap('确认')
  // What was confirmed is chosen, also for whoever has gone back before it came.
  await app.back()
  await expect(app.page.getByRole('dialog')).toBeHidden()
  await expect(app.top.getByRole('article')).toHaveCount(6)
  await app.tap('筛选')
  await expect(app.page.getByRole('button', { name: '近一个月' })).toHaveAttribute('aria-pressed', 'true')
  school.fail(listed, { msg: '坏了' })
  await app.tap('确认')
  await app.toast('查询失败')
  await app.tap('取消')
  school.fail(listed, { msg: '坏了' })
  await app.tap('未填写')
  await app.toast('查询失败')
  await app.sees('加载失败')

  // Only a list of all kinds can be narrowed down to one.
  await app.open(pages.list, { menuId: 2158 })
  await app.tap('已填写')
  await app.tap('筛选')
  await app.tap(app.page.getByRole('dialog').getByText('接龙'))
  await app.tap('确认')
  await expect(app.top.getByRole('article')).toHaveCount(1)
  await app.sees('周末亲子登山')
})

test('a month is cleared up by kind, and only of what is one’s own', async ({ app, school }) => {
  const [teacher] = school.people.classTeacher.identities()
  const form = publishForm(school, { name: '一份表' })
  const list = publishForm(school, { type: 11, name: '一次接龙', contents: [] })
  const other = publishForm(school, { name: '别人的', publisher: school.people.gradeLeader.identities()[0] })
  await app.as(school.people.classTeacher)
  school.fail('api-infoGather/type/tempTypeList', { drop: true })
  await app.open(pages.deletion)
  await app.tap('重新加载')
  await app.sees('一份表')
  await expect(app.top.getByText('别人的')).toHaveCount(0)
  await app.tap('全选')
  await app.tap('接龙')
  await expect(app.top.getByRole('button', { name: /删除/ })).toHaveCount(0)
  await app.tap('全部')
  await app.tap(app.top.getByRole('checkbox').nth(1))
  await app.tap(app.top.getByRole('checkbox').nth(2))
  await app.tap('删除(2)')
  await app.sees('确定删除选中的任务吗？')
  await app.tap('确定')
  await app.sees('这个月没有任务')
  expect(school.calls('api-infoGather/term/batchDelete')[0]!.fields).toMatchObject({
    ids: String(form.id),
    chainsIds: String(list.id),
  })
  expect([form, list, other].map(({ halted }) => halted)).toEqual([3, 3, undefined])
  expect(school.terms.isBy(other, teacher!)).toBe(false)
})
