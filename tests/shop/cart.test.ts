import { expect, test } from '../fixtures'
import { touch } from '../frame/hands'
import { fillCart, home, productOf, route } from './shelves'

test.describe('with a quick thumb', () => {
  test.use({ hasty: true })

  test('the number that was tapped last stands, and is paid at its own price', async ({ app, school }) => {
    const { parentOfOne } = school.people
    const [buyer] = parentOfOne.identities()
    await app.as(parentOfOne)
    await fillCart(school, buyer!, '昆虫观察手册')
    await app.open(route + 'cartList')
    await app.top.getByText('x1').tap()
    school.fail('shop/cart/UpdateShopCart', { delay: 300, times: 3 })
    for (const number of ['2', '3', '4']) {
      await touch(app, app.top.getByLabel('增加'))
      await expect(app.top.locator('.count-stepper b')).toHaveText(number)
    }
    await expect(app.top.getByRole('button', { name: '去支付' })).toBeDisabled()
    await app.sees('合计:80积分+63.2元')
    await expect(app.top.locator('.count-stepper b')).toHaveText('4')
    expect(school.shopCart.of(buyer!)).toMatchObject([{ count: 4 }])
  })
})

test('what the service refuses goes back to what it was', async ({ app, school }) => {
  const { parentOfOne } = school.people
  const [buyer] = parentOfOne.identities()
  await app.as(parentOfOne)
  await fillCart(school, buyer!, '大容量笔袋', '昆虫观察手册')
  await app.open(route + 'cartList')
  const row = app.top.locator('.cart-row').filter({ hasText: '昆虫观察手册' })
  const number = row.locator('.count-stepper b')
  await app.tap(row.getByText('x1'))

  school.fail('shop/cart/UpdateShopCart', { msg: '这会儿改不了' })
  school.fail('shop/cart/SelShopCart', { drop: true })
  await app.tap(row.getByLabel('增加'))
  await app.toast('这会儿改不了')
  await expect(number).toHaveText('1')

  school.fail('shop/cart/UpdateShopCart', { lost: true })
  await app.tap(row.getByLabel('增加'))
  await app.toast('没有收到回应，可能已经成功，请核对后再试')
  await expect(number).toHaveText('2')
  await app.tap(row.getByLabel('减少'))
  await expect(number).toHaveText('1')

  productOf(school, '昆虫观察手册').limit = 1
  await app.tap(row.getByLabel('减少'))
  await app.sees('是否删除这个商品')
  await app.tap('取消')
  await expect(number).toHaveText('1')
  await app.tap(row.getByLabel('选择昆虫观察手册'))
  await app.sees('已选(1),合计:24.9元')
  await app.settles()
  await app.tap(row.getByLabel('增加'))
  await app.toast('此商品限购1件')

  // A failed reload takes nothing away.
  school.fail('shop/cart/SelShopCart', { msg: '购物车正忙' })
  await app.tap(row.getByLabel('选择昆虫观察手册'))
  await app.toast('购物车正忙')
  await expect(app.top.locator('.cart-row')).toHaveCount(2)
})

test('points that are not there, goods that are sold out, rows that go', async ({ app, school }) => {
  const { parentOfOne } = school.people
  const [buyer] = parentOfOne.identities()
  school.points.add(buyer!, 50 - school.points.of(buyer!))
  school.shopAddresses.add(parentOfOne, home)
  await app.as(parentOfOne)
  await fillCart(school, buyer!, '保温餐盒', '儿童拍拍球', '田字格本十本装')
  productOf(school, '田字格本十本装').stock = 0
  await app.open(route + 'cartList')
  await app.sees('收货地址：学院路 88 号')
  await app.sees('剩余积分：50，需扣减：80积分')
  await app.tap('积分不足')
  await app.toast('积分不足')
  await app.sees('此商品缺货，已不能购买')

  await app.tap('商品管理')
  await app.tap('删除保温餐盒')
  await expect(app.top.locator('.cart-row')).toHaveCount(2)
  await app.tap('退出管理')
  await app.sees('合计:20积分+45元')
  await app.tap('去支付')
  await app.sees('共(1)件,合计:20积分+45元')
  await app.back()
  await app.tap('商品管理')
  await app.tap('删除')
  await expect(app.top.locator('.cart-row')).toHaveCount(0)
})

test('a number that is still on its way when the cart is left stands there on return', async ({
  app,
  school,
}) => {
  const { parentOfOne } = school.people
  await app.as(parentOfOne)
  await fillCart(school, parentOfOne.identities()[0]!, '昆虫观察手册')
  await app.open(route + 'productDetail', { id: productOf(school, '小黄帽').id })
  await app.tap('购物车')
  await app.tap('x1')
  school.fail('shop/cart/UpdateShopCart', { delay: 1000 })
  await app.tap('增加')
  await app.back()
  await app.tap('购物车')
  await app.sees('x2')

  school.fail('shop/cart/UpdateShopCart', { delay: 60_000 })
  await app.tap('x2')
  await app.tap('增加')
  await app.back()
  await app.tap('购物车')
  await expect(app.top.locator('.cart-row')).toHaveCount(1)
})

test('whoever comes back does not wait for an answer that hangs', async ({ app, school }) => {
  const { parentOfOne } = school.people
  const [buyer] = parentOfOne.identities()
  await app.as(parentOfOne)
  await fillCart(school, buyer!, '昆虫观察手册')
  school.fail('shop/cart/SelShopCart', { delay: 60_000 })
  await app.open(route + 'cartList')
  await app.tap('管理地址')
  await app.shows(route + 'addressList')
  await fillCart(school, buyer!, '小黄帽')
  await app.back()
  await expect(app.top.locator('.cart-row')).toHaveCount(2)
  await expect(app.top.getByRole('button', { name: '去支付' })).toBeEnabled()
})
