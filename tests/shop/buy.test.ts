import { expect, type Phone, test } from '../fixtures'
import { home, productOf, route } from './shelves'

const mask = (app: Phone) => app.page.locator('.cart-mask')

async function find(app: Phone, name: string, ...values: string[]): Promise<void> {
  await app.fill('请输入', name)
  await app.tap('搜索')
  await app.tap(app.top.getByLabel(`加购${name}`))
  for (const value of values) await app.tap(mask(app).getByText(value, { exact: true }))
}

async function pay(app: Phone, how: RegExp | string): Promise<void> {
  await app.tap('确认付款')
  await app.tap('确定')
  await app.tap(app.page.getByText(how))
}

test('two sizes of a shirt and a book: what was shown is paid, once', async ({ app, school }) => {
  const { parentOfOne } = school.people
  const [buyer] = parentOfOne.identities()
  const [shirt, book] = [productOf(school, '夏季校服短袖'), productOf(school, '昆虫观察手册')]
  const before = { shirt: shirt.stock, book: book.stock, points: school.points.of(buyer!) }
  school.shopAddresses.add(parentOfOne, home)

  await app.as(parentOfOne)
  await app.open(route + 'productSearch')
  await find(app, shirt.name, '薄荷绿', '120')
  await expect(mask(app)).toContainText('68.9元')
  await app.tap(mask(app).getByText('加进购物车'))
  await app.toast('加进购物车成功')
  await find(app, shirt.name, '薄荷绿', '160')
  await expect(mask(app)).toContainText('76.9元')
  await app.tap(mask(app).getByText('加进购物车'))
  await app.toast('加进购物车成功')
  await find(app, book.name)
  await app.tap(mask(app).getByText('加进购物车'))
  await app.toast('加进购物车成功')

  await app.open(route + 'cartList')
  const large = app.top.locator('.cart-row').filter({ hasText: '160' })
  await app.tap(large.getByText('x1'))
  await app.tap(large.getByLabel('增加'))
  await expect(large).toContainText('153.8元')
  await app.sees('合计:20积分+238.5元')
  await app.tap('去支付')
  await app.sees('共(3)件,合计:20积分+238.5元')
  await app.tap('提交订单')

  await app.sees('￥238.5')
  await pay(app, /余额不足/)
  await app.toast('支付失败')
  // The order waits in the list, and holds what it needs; nothing else has gone.
  await app.sees('待付款')
  expect([shirt.stock, book.stock]).toEqual([before.shirt - 3, before.book - 1])
  expect(school.points.of(buyer!)).toBe(before.points)

  await app.tap('立即支付')
  await app.tap('继续支付')
  await pay(app, '微信支付 ￥238.5')
  await app.toast('支付成功')
  await app.sees('待发货')
  await expect(app.top.locator('.order-card')).toHaveCount(1)
  expect([shirt.stock, book.stock]).toEqual([before.shirt - 3, before.book - 1])
  expect(school.points.of(buyer!)).toBe(before.points - 20)
  expect(school.shopCart.of(buyer!)).toEqual([])
})

test('of two who want the last piece one has it, and the other reads why not', async ({ app, school }) => {
  const { parentOfOne, classTeacher } = school.people
  const last = productOf(school, '小番茄种植盒')
  const other = await app.another()
  for (const [phone, account] of [
    [app, parentOfOne],
    [other, classTeacher],
  ] as const) {
    school.shopAddresses.add(account, home)
    await phone.as(account)
    await phone.open(route + 'productDetail', { id: last.id })
    await phone.tap('立即购买')
    await phone.tap(mask(phone).getByText('立即购买'))
    await phone.sees('提交订单')
  }
  const teacher = classTeacher.identities()[0]!
  const points = school.points.of(teacher)
  await app.tap('提交订单')
  await app.sees('兑换成功立即扣减')
  await other.tap('提交订单')
  await other.toast('“小番茄种植盒”已经售完')
  expect(school.points.of(teacher)).toBe(points)
  expect(school.shopOrders.of(teacher)).toEqual([])

  await app.tap('确认兑换')
  await app.sees('本次需要扣减35积分，确定兑换？')
  await app.tap('确定')
  // Not from the list of orders: it opens over the shop.
  await app.shows(route + 'orderList')
  await app.sees('待发货')
  await app.back()
  await app.shows(route + 'index')
})

test('what is put aside while another thing is on its way is not forgotten', async ({ app, school }) => {
  const { parentOfOne } = school.people
  await app.as(parentOfOne)
  await app.open(route + 'productSearch')
  school.fail('shop/cart/AddShopCart', { delay: 1500 })
  for (const name of ['保温餐盒', '手账贴纸本']) {
    await app.tap(app.top.getByLabel(`加购${name}`))
    await app.tap(mask(app).getByText('加进购物车'))
  }
  const inCart = () => school.shopCart.of(parentOfOne.identities()[0]!).map(({ product }) => product.name)
  await expect.poll(inCart).toEqual(['手账贴纸本', '保温餐盒'])
})

test('nothing goes into the cart or out of it at a price that is not known', async ({ app, school }) => {
  const shirt = productOf(school, '夏季校服短袖')
  await app.as(school.people.parentOfOne)
  await app.open(route + 'productDetail', { id: shirt.id })
  await app.tap('加进购物车')
  await app.tap(mask(app).getByText('立即购买'))
  await app.sees('请先选择完成')

  school.fail('shop/product/selShopProductPrice', { msg: '价格暂时查不到' })
  await app.tap('天空蓝')
  await app.tap('160')
  await app.toast('价格暂时查不到')
  school.fail('shop/product/selShopProductPrice', { delay: 1500 })
  await app.tap(mask(app).getByText('加进购物车'))
  await app.sees('正在查询价格，请稍候')
  await expect(mask(app)).toContainText('76.9元')
  await app.tap(mask(app).getByText('加进购物车'))
  await app.toast('加进购物车成功')
  await app.sees('已选：天空蓝,160')
  expect(school.calls('shop/cart/AddShopCart').map(({ fields }) => fields.price)).toEqual(['76.9'])

  // Nobody adds it once more who sees it in the cart.
  await app.open(route + 'productDetail', { id: productOf(school, '小黄帽').id })
  await app.tap('加进购物车')
  school.fail('shop/cart/AddShopCart', { lost: true })
  await app.tap(mask(app).getByText('加进购物车'))
  await app.toast('没有收到回应，可能已经成功，请核对后再试')
  await expect(app.page.locator('.cart-count')).toHaveText('2')
})

test('goods that go while somebody looks at them are no longer offered', async ({ app, school }) => {
  const { products } = school.shop
  const rope = productOf(school, '计数跳绳')
  await app.as(school.people.parentOfOne)
  await app.open(route + 'productDetail', { id: rope.id })
  await app.tap('加进购物车')
  products.splice(products.indexOf(rope), 1)
  await app.tap(mask(app).getByText('加进购物车'))
  await app.sees('重新加载')
  await expect(app.top.getByText('计数跳绳')).toHaveCount(0)
  for (const name of ['加进购物车', '立即购买'])
    await expect(app.top.getByRole('button', { name })).toBeDisabled()
})
