import { expect, type Phone, test } from '../fixtures'
import type { Identity } from '../../school/records/types'
import type { School } from '../../school/school'
import { fillCart, home, productOf, route } from './shelves'

/** Orders one piece without the app. */
async function order(school: School, buyer: Identity, name: string, more = {}): Promise<number> {
  await fillCart(school, buyer, name)
  const { id, product } = school.shopCart.of(buyer)[0]!
  const price = { redeemPoints: product.price.points, redeemMoney: product.price.money / 100 }
  const line = { productId: product.id, redeemNum: 1, cartId: id, ...price }
  const receiver = {
    shippingName: '许文博',
    shippingTelephone: '13800001234',
    shippingAddress: '学院路 88 号',
  }
  const { headers } = school.calls('shop/cart/AddShopCart').at(-1)!
  const body = { ...price, redeemType: 1, ...receiver, schoolWxmpShopOrderDetailList: [line], ...more }
  const answer = await school.answer({
    path: 'shop/order/AddShopOrder',
    entries: Object.entries(body),
    headers,
  })
  if (answer.code !== 1) throw new Error(answer.msg)
  return (answer.data as { id: number }).id
}

const cards = (app: Phone) => app.top.locator('.order-card')

/** From the page of a product without choices to the form of its order. */
async function buy(app: Phone): Promise<void> {
  await app.tap('立即购买')
  await app.tap(app.page.locator('.cart-mask').getByText('立即购买'))
  await app.shows(route + 'orderDetail')
  await app.settles()
}

test('a changed order comes anew in its place, and those before it stay', async ({ app, school }) => {
  const { parentOfOne } = school.people
  const [buyer] = parentOfOne.identities()
  await app.as(parentOfOne)
  for (let count = 0; count < 14; count++) await order(school, buyer!, '计数跳绳')
  const book = await order(school, buyer!, '昆虫观察手册')
  await app.open(route + 'orderList')
  await expect(cards(app).first()).toContainText('20积分+15.8元')
  await cards(app).nth(9).scrollIntoViewIfNeeded()
  await expect(cards(app)).toHaveCount(15)

  const thirteenth = cards(app).nth(12)
  await app.tap(thirteenth.getByText('取消订单'))
  await expect(thirteenth).toContainText('已取消')
  await expect(thirteenth.getByRole('button')).toHaveText(['删除订单'])
  await expect(cards(app)).toHaveCount(15)

  school.fail('shop/order/UpdateOrder', { msg: '订单正在处理，请稍后再来删除。'.repeat(16) })
  await app.tap(cards(app).first().getByText('删除订单'))
  // However long it is, it can be read to its end.
  await app.page.waitForFunction(
    () => (document.querySelector('.toast')?.getBoundingClientRect().bottom ?? Infinity) < innerHeight,
  )
  await expect(cards(app)).toHaveCount(15)
  await app.tap(cards(app).first().getByText('删除订单'))
  await expect(cards(app).first()).toContainText('计数跳绳')
  expect(school.shopOrders.of(buyer!).map(({ id }) => id)).not.toContain(book)
})

test('a pick-up order that is sent after all goes to a real address', async ({ app, school }) => {
  const { parentOfOne } = school.people
  const [buyer] = parentOfOne.identities()
  await app.as(parentOfOne)
  const id = await order(school, buyer!, '昆虫观察手册', { redeemType: 2, shippingName: '外婆' })
  await app.open(route + 'orderDetail', { id })
  await app.sees(/^剩0天00时[12]\d分\d\d秒自动关闭$/)
  await app.sees('外婆')
  await app.tap('配送')
  await app.sees('前往添加收货地址')
  await app.tap('继续支付')
  await app.toast('请先完善收货人信息')

  await app.tap('前往添加收货地址')
  await app.sees('没有更多数据')
  await app.tap('添加收货地址')
  await app.fill('名字', '许文博')
  await app.fill('收货地址', '学院路 88 号')
  await app.fill('手机号', '13800000000')
  await app.tap('保存')
  await expect(app.top.getByRole('radio', { name: '选择许文博' })).toBeChecked()
  await app.tap('保存设置')
  await app.shows(route + 'orderDetail')
  await app.sees('学院路 88 号')
  await app.tap('继续支付')
  await app.shows(route + 'payDetail')
  expect(school.shopOrders.of(buyer!)).toMatchObject([{ redeemType: 1, shippingAddress: '学院路 88 号' }])
})

test('the chosen receiver gets the order, whatever becomes of the other addresses', async ({
  app,
  school,
}) => {
  const { parentOfOne } = school.people
  const [buyer] = parentOfOne.identities()
  school.shopAddresses.add(parentOfOne, home)
  await app.as(parentOfOne)
  await app.open(route + 'productDetail', { id: productOf(school, '小黄帽').id })
  await buy(app)
  await app.sees('许文博')
  await app.fill('请输入备注', '放门卫 & 谢谢')
  await app.tap('修改')

  await app.tap('添加收货地址')
  await app.fill('名字', '  ')
  await app.tap('保存')
  await app.toast('收货人不能全是空格')
  await app.fill('名字', '奶奶')
  await app.fill('收货地址', '翠苑 3 幢\n#502')
  await app.fill('手机号', '123456')
  await app.tap('保存')
  await app.toast('手机号码格式不对')
  await app.fill('手机号', '0571888')
  await app.tap('设为默认地址')
  await app.tap('保存')
  await expect(app.top.getByRole('radio', { name: '选择奶奶' })).toBeChecked()

  await app.tap('选择许文博')
  // It moves to another place in the list meanwhile.
  await app.tap('编辑许文博的地址')
  await app.tap('设为默认地址')
  await app.tap('保存')
  await app.shows(route + 'addressList')
  await expect(app.top.locator('.address').first()).toContainText('许文博')
  await app.tap('保存设置')
  await app.shows(route + 'orderDetail')
  await app.tap('提交订单')
  await app.shows(route + 'payDetail')
  expect(school.shopOrders.of(buyer!)).toMatchObject([
    { shippingName: '许文博', shippingAddress: '学院路 88 号', shippingRemarks: '放门卫 & 谢谢' },
  ])
})

test('on a slow line nobody reads that they have no address and no points', async ({ app, school }) => {
  const { parentOfOne } = school.people
  const balance = 'shop/product/SelIntegral'
  const addresses = 'shop/address/SelShopAddress'
  school.shopAddresses.add(parentOfOne, home)
  await app.as(parentOfOne)
  await app.open(route + 'productDetail', { id: productOf(school, '小黄帽').id })
  school.fail(balance, { status: 500 })
  school.fail(addresses, { status: 500 })
  await buy(app)
  await app.tap('收货地址加载失败，请点击重试')
  await app.sees('许文博')
  await app.tap('加载失败')
  await app.toast('积分加载失败')
  await app.sees('提交订单')

  school.fail(balance, { delay: 1500 })
  school.fail(addresses, { delay: 1500 })
  await app.reload()
  await app.sees('正在查询收货地址')
  await expect(app.top.getByRole('button', { name: '查询中' })).toBeVisible()
  await app.tap('提交订单')
  await app.shows(route + 'payDetail')
})

test('an address that was just written or corrected needs no mark to be taken', async ({ app, school }) => {
  const { parentOfOne } = school.people
  await app.as(parentOfOne)
  await app.open(route + 'productDetail', { id: productOf(school, '小黄帽').id })
  await buy(app)
  await app.tap('前往添加收货地址')
  await app.tap('添加收货地址')
  await app.fill('名字', '许文博')
  await app.fill('手机号', '13800001234')
  await app.fill('收货地址', '学院路 88 号')
  await app.tap('保存')
  await app.shows(route + 'addressList')
  await app.tap('保存设置')
  await app.sees('学院路 88 号')

  await app.tap('修改')
  await app.tap('编辑许文博的地址')
  await app.fill('收货地址', '新家 9 号')
  await app.fill('手机号', '13800001234/13900005678/057188886666/057188889999')
  await app.tap('保存')
  await app.shows(route + 'addressList')
  await app.sees(/057188889999/)
  const beyond = ({ scrollWidth, clientWidth }: Element) => scrollWidth - clientWidth
  expect(await app.top.locator('.page-body').evaluate(beyond), 'Nothing is wider than the page').toBe(0)
  await app.tap('保存设置')
  await app.sees('新家 9 号')

  // What was deleted is nobody's address any more.
  await app.tap('修改')
  const [former] = school.shopAddresses.of(parentOfOne)
  school.shopAddresses.remove(parentOfOne, former!.id)
  school.shopAddresses.add(parentOfOne, home)
  await app.tap('保存设置')
  await app.sees('学院路 88 号')
})

test('one follows an order from the shelf to the door', async ({ app, school }) => {
  const { parentOfOne } = school.people
  const [buyer] = parentOfOne.identities()
  await app.as(parentOfOne)
  await order(school, buyer!, '小黄帽')
  const [made] = school.shopOrders.of(buyer!)
  const id = made!.id
  for (const [changed, texts] of [
    [{ isType: 1 }, ['待发货', '工作人员正在拣货……', '送至 学院路 88 号']],
    [{ isType: 2, shippingNumber: 'CY12345' }, ['已发货', 'CY12345', '复制配送单号']],
    [{ redeemType: 2, remarks: '取货码 0815' }, ['待提货', '取货码 0815', '提货']],
    [{ isType: 3 }, ['已完成', '收货人已签收']],
    [{ isType: 5 }, ['已失效']],
  ] as const) {
    Object.assign(made!, changed)
    await app.open(route + 'orderDetail', { id })
    for (const text of texts) await app.sees(text)
    await expect(app.top.getByText('继续支付')).toBeHidden()
  }
})

test('what is ordered once is not ordered again, nor for somebody else, whatever gets lost', async ({
  app,
  school,
}) => {
  const { parentOfOne } = school.people
  const [buyer] = parentOfOne.identities()
  school.shopAddresses.add(parentOfOne, home)
  school.shopAddresses.add(parentOfOne, { ...home, userName: '外婆', isDefault: 0 })
  await app.as(parentOfOne)
  await app.open(route + 'productDetail', { id: productOf(school, '小黄帽').id })
  await buy(app)
  await app.fill('请输入备注', '放门卫')
  await app.tap('修改')
  await app.tap('选择外婆')
  await app.tap('保存设置')
  await app.tap('自提')

  school.fail('shop/order/AddShopOrder', { code: 2001 })
  await app.tap('提交订单')
  await app.signInAgain()
  school.fail('shop/order/AddShopOrder', { lost: true })
  // Right before the order goes out, and then no more.
  school.fail('shop/order/SelShopOrder', { delay: 1 })
  school.fail('shop/order/SelShopOrder', { drop: true })
  await app.tap('提交订单')
  await app.toast('没有收到回应，可能已经成功，请核对后再试')
  await app.reload()
  await expect(app.top.getByPlaceholder('请输入备注')).toHaveValue('放门卫')
  await app.fill('请输入备注', '放传达室')
  await app.tap('提交订单')
  await app.toast('上次提交的内容已经成功，请核对后再提交')
  await app.reload()
  await app.tap('提交订单')
  await app.shows(route + 'payDetail')

  await app.reload()
  await app.shows(route + 'payDetail')
  await app.back()
  await app.tap('配送')
  await app.tap('继续支付')
  await app.shows(route + 'payDetail')
  await app.back()
  await app.sees('继续支付')
  await app.reload()
  await expect(app.top.getByRole('tab', { name: '配送', selected: true })).toBeVisible()
  await app.back()
  await app.shows(route + 'productDetail')
  await app.page.evaluate(() => history.forward())
  await app.sees('继续支付')
  expect(school.shopOrders.of(buyer!)).toMatchObject([{ shippingName: '外婆', redeemType: 1 }])
})

test('whoever orders the same once more is not shown the former order for it', async ({ app, school }) => {
  const { parentOfOne } = school.people
  const [buyer] = parentOfOne.identities()
  school.shopAddresses.add(parentOfOne, home)
  await app.as(parentOfOne)
  await order(school, buyer!, '小黄帽')
  await app.open(route + 'productDetail', { id: productOf(school, '小黄帽').id })
  await buy(app)
  school.fail('shop/order/AddShopOrder', { drop: true })
  await app.tap('提交订单')
  await app.toast('没有收到回应，可能已经成功，请核对后再试')
  school.fail('shop/order/AddShopOrder', { lost: true })
  await app.tap('提交订单')
  await app.shows(route + 'payDetail')
  expect(school.shopOrders.of(buyer!)).toHaveLength(2)
})

test('a price and an address that change while one orders count as they are now', async ({ app, school }) => {
  const { parentOfOne } = school.people
  const cap = productOf(school, '小黄帽')
  school.shopAddresses.add(parentOfOne, home)
  await app.as(parentOfOne)
  await app.open(route + 'productDetail', { id: cap.id })
  await app.sees('30积分')
  cap.price.points = 31
  await buy(app)
  await app.tap('提交订单')
  await app.toast('价格有变化，请重新选择商品')
  await app.back()
  await app.sees('31积分')
  await app.settles()
  await buy(app)

  await app.tap('修改')
  await app.tap('编辑许文博的地址')
  await app.fill('收货地址', '新家 9 号')
  await app.tap('保存')
  await app.shows(route + 'addressList')
  await app.back()
  await app.sees('新家 9 号')
  await app.tap('提交订单')
  await app.shows(route + 'payDetail')
  const [buyer] = parentOfOne.identities()
  expect(school.shopOrders.of(buyer!)).toMatchObject([
    { shippingAddress: '新家 9 号', price: { points: 31 } },
  ])
})

test('who leaves while an order is made or settled reads what became of it', async ({ app, school }) => {
  const { parentOfOne } = school.people
  const [buyer] = parentOfOne.identities()
  school.shopAddresses.add(parentOfOne, home)
  await app.as(parentOfOne)
  await app.open(route + 'productDetail', { id: productOf(school, '小黄帽').id })
  await buy(app)
  const leave = async () => {
    await app.back()
    await app.toast('正在处理，再按一次退出')
    await app.back()
  }
  school.fail('shop/order/AddShopOrder', { delay: 2000 })
  await app.tap('提交订单')
  await leave()
  await app.toast('订单已创建，请到订单列表支付')

  await app.open(route + 'orderDetail', { id: school.shopOrders.of(buyer!)[0]!.id })
  await app.tap('继续支付')
  await app.tap('确认兑换')
  school.fail('shop/order/AddShopOrderBills', { delay: 2000 })
  await app.tap('确定')
  await leave()
  await app.toast('兑换成功')
  await app.sees('待发货')
})

test('an order that was changed or paid out of sight shows how it stands', async ({ app, school }) => {
  const { parentOfOne } = school.people
  const [buyer] = parentOfOne.identities()
  const change = 'shop/order/UpdateOrder'
  const doubt = '没有收到回应，可能已经成功，请核对后再试'
  school.shopAddresses.add(parentOfOne, { ...home, userName: '外婆', address: '老街 1 号' })
  await app.as(parentOfOne)
  const id = await order(school, buyer!, '小黄帽')
  await app.open(route + 'orderDetail', { id })
  await app.tap('修改')
  await app.tap('选择外婆')
  school.fail(change, { lost: true })
  await app.tap('保存设置')
  await app.toast(doubt)
  await app.sees('老街 1 号')

  const loads = () => school.calls('shop/order/SelShopOrderById').length
  const before = loads()
  school.fail(change, { drop: true })
  await app.tap('自提')
  await app.tap('继续支付')
  await app.toast(doubt)
  await expect(app.top.getByRole('tab', { name: '自提', selected: true })).toBeVisible()
  // Paid on another phone after this page has looked how things stand.
  await expect.poll(loads).toBeGreaterThan(before)
  school.shopOrders.settle(school.shopOrders.of(buyer!)[0]!)
  await app.tap('继续支付')
  await app.toast('订单状态有变化，请刷新后查看')
  await app.sees('待发货')
  await expect(app.top.getByText('继续支付')).toBeHidden()
})
