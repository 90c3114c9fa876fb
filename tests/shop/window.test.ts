/*
 * Drives the shop's pages in the app and checks what they show against the products and recorded
 * calls of the school. Failures, delays and an empty menu are set on the school before the step
 * that meets them. The goods on top are counted through `goods`, and `toEnd` scrolls down so that
 * the next page of them is fetched.
 */
import { expect, type Phone, test } from '../fixtures'
import { fillCart, productOf, route } from './shelves'

const goods = (app: Phone) => app.top.locator('.goods-card')
const toEnd = (app: Phone) =>
  app.top.locator('.page-body').evaluate(body => body.scrollTo(0, body.scrollHeight))

test('the shop shows its tabs, pages its goods, and counts the cart', async ({ app, school }) => {
  await app.as(school.people.parentOfOne)
  // The failure is used up by the first request, so the tap on reload gets the real tabs.
  school.fail('shop/tab/SelShopTab', { msg: '商城正在盘点' })
  await app.open('/pages/tab/index/index')
  await app.tap('商城')
  await app.sees('加载失败')
  await app.tap('重新加载')
  await app.sees('新品上市')
  await expect(
    app.top.getByRole('navigation').or(app.page.getByRole('navigation')).first(),
  ).not.toContainText('发布作业')

  await app.tap(app.top.getByRole('tab', { name: '图书' }))
  await app.settles()
  // The twelve books come in pages of ten: 10 at first, and the other 2 after scrolling to the
  // end.
  await expect(goods(app)).toHaveCount(10)
  await expect(app.top.getByText('新品上市')).toBeHidden()
  await toEnd(app)
  await expect(goods(app)).toHaveCount(12)

  await app.tap(app.top.getByRole('tab', { name: '文具' }))
  await app.tap('加购护眼小台灯')
  await app.tap(app.page.locator('.cart-mask').getByText('加进购物车'))
  await expect(app.top.getByLabel('购物车')).toHaveText('1')
})

test('the cart’s number is that of whoever looks, also when the menu comes late', async ({ app, school }) => {
  const account = school.people.parentOfTwo
  const [first, second] = account.identities()
  await app.as(account)
  await fillCart(school, first!, '昆虫观察手册', '小黄帽')
  // The cart is filled before the app opens, while the menu takes 1.5 seconds, so the number has
  // to appear even though the shop's entry arrives late.
  school.fail('api-home/selHome', { delay: 1500 })
  await app.open('/pages/tab/index/index')
  await app.tap('商城')
  await expect(app.top.getByLabel('购物车')).toHaveText('2')

  await app.tap('首页')
  await app.tap(first!.userName)
  await app.tap(app.page.getByRole('dialog').getByText(second!.userName))
  await app.tap('商城')
  // Waits for the shop's content first, since an empty cart label would also pass before anything
  // has loaded.
  await app.sees('更多》')
  await expect(app.top.getByLabel('购物车')).toHaveText('')
})

test('without the menu’s entry there is no shop', async ({ app, school }) => {
  await app.as(school.people.parentOfOne)
  // Has to be set before the app opens and asks for its menu.
  school.home.menu = () => []
  await app.open('/pages/tab/index/index')
  await app.tap('商城')
  await app.sees('没有更多数据')
  for (const control of ['搜索', '订单', '购物车']) {
    await app.tap(control)
    await app.toast('功能维护中')
  }
  // The controls answer with a message of their own; not even a request for the shop's tabs goes
  // out.
  expect(school.calls().filter(({ path }) => path.startsWith('shop/'))).toEqual([])
})

test('a search keeps the direction of each order, and its own words', async ({ app, school }) => {
  await app.as(school.people.parentOfOne)
  await app.open(route + 'productSearch')
  await expect(goods(app)).toHaveCount(33)
  // The first tap on 金额 sorts upwards and the second downwards. After 积分 it comes back still
  // downwards, and 综合 sends no order. The leading `undefined` in the list below is the request
  // made on opening.
  for (const tab of ['金额', '金额', '积分', '金额', '综合'])
    await app.tap(app.top.getByRole('tab', { name: tab }))
  await expect
    .poll(() => school.calls('shop/product/SelShopProduct2').map(({ fields }) => fields.orderType))
    .toEqual([undefined, 'price_asc', 'price_desc', 'points_asc', 'price_desc', undefined])

  // What one is typing is no search yet.
  await app.fill('请输入', '跳绳')
  // The typed word must not slip into the request for the next page: scrolling brings the rest of
  // all products, not those that match.
  await app.settles()
  await toEnd(app)
  await expect(goods(app)).toHaveCount(school.shop.products.length)
  await app.tap('搜索')
  await expect(goods(app)).toHaveCount(2)
  await app.fill('请输入', '飞船')
  await app.tap('搜索')
  await expect(goods(app)).toHaveCount(0)
  await app.sees('没有更多数据了')
})

test('new goods come as large cards, and lead to their page', async ({ app, school }) => {
  await app.as(school.people.parentOfOne)
  await app.open(route + 'newProductList')
  const cards = app.top.locator('.promo-card')
  await expect(cards).toHaveCount(10)
  // Taps the text inside the card, so the card as a whole has to lead to the product.
  await app.tap(cards.filter({ hasText: '昆虫观察手册' }).getByText('一百种身边的昆虫'))
  await app.shows(route + 'productDetail')
  await app.sees('20积分+15.8元')
  expect(productOf(school, '昆虫观察手册').sold).toBe(0)
})
