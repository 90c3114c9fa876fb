import type { School } from '../../school/school'
import { expect, type Phone, test } from '../fixtures'

const staffStore = 'pages_other/integral/store/index'
const childStore = 'pages_stushop/student/store/index'
const goodsCalls = (school: School, root = 'api-Integral/') =>
  school.calls(`${root}Shop/Commodity/SelShopCommodity`).map(({ fields }) => fields)
const cards = (app: Phone) => app.top.locator('.commodity-card')
const toEnd = (app: Phone) =>
  app.top.locator('.page-body').evaluate(body => {
    body.scrollTo(0, 0)
    body.scrollTo(0, body.scrollHeight)
  })

test('teachers search the whole store, and scroll through all that it holds', async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  await app.open(staffStore)
  await expect(cards(app)).toHaveCount(10)
  await toEnd(app)
  await expect(cards(app)).toHaveCount(20)
  await toEnd(app)
  const { length } = school.commodities.all.filter(({ only = 1 }) => only === 1)
  await expect(cards(app)).toHaveCount(length)
  await toEnd(app)
  await app.toast('已到底啦~')

  const before = goodsCalls(school).length
  await app.fill('请输入关键字', '餐盒')
  await app.settles()
  expect(goodsCalls(school)).toHaveLength(before)
  await app.tap('搜索')
  await expect(cards(app)).toHaveCount(2)
  expect(goodsCalls(school).at(-1)).toEqual({ page: '1', pagenum: '10', name: '餐盒' })
  await app.fill('请输入关键字', '')
  await expect(cards(app)).toHaveCount(10)

  await app.tap('全部')
  await app.tap('休闲食品')
  await app.toast('已到底啦~')
  await app.sees('没有更多数据')
  await app.tap('休闲食品')
  await app.tap(app.page.getByRole('option', { name: '图书' }))
  await expect(cards(app)).toHaveCount(4)
})

test('children filter what is in sight, and never lose goods by it', async ({ app, school }) => {
  // Two full pages: the one behind them is empty.
  school.commodities.all.splice(-3)
  await app.as(school.people.parentOfTwo)
  await app.open(childStore)
  await expect(cards(app)).toHaveCount(10)
  await app.fill('请输入关键字', '餐盒')
  await expect(cards(app)).toHaveCount(2)
  expect(await app.page.getByText('没有数据').count()).toBe(0)

  await app.open(childStore)
  await expect(cards(app)).toHaveCount(10)
  await app.fill('请输入关键字', '飞船')
  await app.toast('没有数据')
  await app.fill('请输入关键字', '')
  const { length } = school.commodities.all.filter(({ only = 2 }) => only === 2)
  // Further pages may have come while few rows were in sight.
  const scrolled = async () => {
    await toEnd(app)
    return cards(app).count()
  }
  await expect.poll(scrolled).toBe(length)
  expect(goodsCalls(school, 'api-student/Integral/').filter(({ name }) => name)).toEqual([])
})

test('prices are written as each store writes them', async ({ app, school }) => {
  const shelf = school.commodities.all.slice(0, 3)
  for (const [index, [points, money]] of [
    [120, 0],
    [0, 500],
    [120, 500],
  ].entries())
    Object.assign(shelf[index]!, { points, money, reference: undefined })
  const cases = [
    ['classTeacher', staffStore, ['120积分', '0积分+5元', '120积分+5元']],
    ['parentOfTwo', childStore, ['120积分', '￥5', '120积分+￥5']],
  ] as const
  for (const [who, store, prices] of cases) {
    await app.as(school.people[who])
    await app.open(store)
    for (const [index, price] of prices.entries())
      await expect(cards(app).nth(index).locator('.price-text')).toHaveText(price)
  }
})

test('what is out of stock can be read about, not redeemed; too few points are told', async ({
  app,
  school,
}) => {
  const [gone, dear] = school.commodities.all
  const [teacher] = school.people.classTeacher.identities()
  gone!.stock = 0
  dear!.points = school.points.of(teacher!) + 1
  await app.as(school.people.classTeacher)
  await app.open(staffStore)
  await app.tap('库存不足')
  await app.shows(staffStore)
  await app.tap(gone!.name)
  await expect(app.top.getByRole('button', { name: '库存不足' })).toBeDisabled()
  await app.back()
  await app.tap(dear!.name)
  await app.tap('立即兑换')
  await app.sees('积分不足')
  await app.back()
  await expect(app.page.getByText('积分不足')).toBeHidden()
  await app.shows('pages_other/integral/store/commodityDetails')
})

test('classes that did not come can be asked for again', async ({ app, school }) => {
  school.fail('api-Integral/Shop/Class/SelShopClass', {
    code: 0,
    body: '{"code":0,"msg":"","data":"分类整理中"}',
  })
  await app.as(school.people.classTeacher)
  await app.open(staffStore)
  await app.toast('分类整理中')
  expect(goodsCalls(school)).toEqual([])
  await app.tap('重新加载')
  await expect(cards(app)).toHaveCount(10)
})

test('new arrivals lead into the store of whoever looks', async ({ app, school }) => {
  for (const [who, page] of [
    ['classTeacher', 'pages_other/integral/store/commodityDetails'],
    ['parentOfTwo', 'pages_stushop/student/store/commodityDetails'],
  ] as const) {
    await app.as(school.people[who])
    await app.open('pages_other/integral/newArrival', { type: who === 'classTeacher' ? 2 : 1 })
    await app.tap(app.top.getByRole('button', { name: '保温水杯' }))
    await app.shows(page)
    await app.sees('剩余：')
  }
})
