/*
 * Sends orders straight to the school's shop service and compares the answers with the stock and
 * points held in the school object. An order starts from a product of the school itself in `one`,
 * goes out through `add`, and its number then goes to `bill`, whose prepay id the cashier takes.
 * Two of the tests put a school of their own into the server, with a clock that reads the variable
 * `now`, so time passes by assignment. That has to happen before anybody signs in or a product is
 * looked up, or the test would hold objects of the earlier school.
 */
import { expect } from '@playwright/test'
import { School } from '../../school/school'
import { Client, test } from '../school/client'

interface Made {
  id: number
  orderNo: string
}

const receiver = {
  shippingName: '许文博',
  shippingTelephone: '13800001234',
  shippingAddress: '学院路 88 号',
}

/**
 * `body` is spread last, so a test can replace the receiver or the redeem type, as the case with
 * the blank address does.
 */
const add = (client: Client, body: object) =>
  client.ask<Made>(
    'shop/order/AddShopOrder',
    new Blob([JSON.stringify({ redeemType: 1, ...receiver, ...body })], { type: 'application/json' }),
  )

/**
 * The answer has two layers: the outer `code` and `data`, and inside `data` another `code`, `msg`
 * and `data` about the payment itself. A closed order is refused in the inner layer, a stranger in
 * the outer one.
 */
const bill = (client: Client, { orderNo }: Made) =>
  client.ask<{ code: number; msg: string; data: { prepayid: string } | null }>(
    'shop/order/AddShopOrderBills',
    { orderNo },
  )

/** One piece of a product without choices, as the app would order it. */
function one(school: School, name: string) {
  // The product keeps money in hundredths and the order names it in whole units: 1580 becomes
  // 15.8. With a single piece, the line and the total carry the same price.
  const product = school.shop.products.find(({ name: other }) => other === name)!
  const price = { redeemPoints: product.price.points, redeemMoney: product.price.money / 100 }
  const line = { productId: product.id, redeemNum: 1, ...price }
  return { product, order: { ...price, schoolWxmpShopOrderDetailList: [line] } }
}

test('the service orders nothing at prices that are not its own, and only for its buyer', async ({
  server,
  client,
}) => {
  const { school } = server
  await client.as(school.people.parentOfOne)
  const { product, order } = one(school, '昆虫观察手册')
  const { stock } = product
  const [line] = order.schoolWxmpShopOrderDetailList
  // Each case spoils one thing in an otherwise valid order. With `redeemNum: 2`, for example, the
  // line asks for two pieces while the total still pays for one.
  for (const wrong of [
    { ...order, redeemMoney: 0 },
    { ...order, schoolWxmpShopOrderDetailList: [{ ...line, redeemPoints: 0 }] },
    { ...order, schoolWxmpShopOrderDetailList: [{ ...line, redeemNum: 2 }] },
    { ...order, schoolWxmpShopOrderDetailList: [{ ...line, redeemNum: -1 }] },
    { ...order, schoolWxmpShopOrderDetailList: [] },
    { ...order, shippingAddress: ' ' },
  ])
    expect(await add(client, wrong), JSON.stringify(wrong)).toMatchObject({ code: 0, data: null })
  // `stock` is a number copied before the attempts, so this shows that no refused order has kept a
  // piece.
  expect(product.stock).toBe(stock)

  const { data: made } = await add(client, order)
  const id = String(made.id)
  const stranger = new Client(server)
  await stranger.as(school.people.parentOfTwo)
  for (const path of ['SelShopOrderById', 'UpdateOrder'])
    expect(await stranger.ask(`shop/order/${path}`, { id, isDel: '1' })).toMatchObject({ code: 0 })
  expect(await bill(stranger, made)).toMatchObject({ code: 0 })
  // The buyer can't set this state by hand; in the last test an order reaches 3 through payment
  // and the passing of time.
  expect(await client.ask('shop/order/UpdateOrder', { id, isType: '3' })).toMatchObject({ code: 0 })
  // The order was made with an address, yet going to type 2 and back to 1 without sending one is
  // refused.
  await client.ask('shop/order/UpdateOrder', { id, redeemType: '2' })
  const toNobody = await client.ask('shop/order/UpdateOrder', { id, redeemType: '1' })
  expect(toNobody).toMatchObject({ code: 0, msg: '请先完善收货地址' })
  expect(await client.ask('shop/order/SelShopOrderById', { id })).toMatchObject({ data: { isType: 0 } })
})

test('an unpaid order holds its pieces until it is called off or its time is over', async ({
  server,
  client,
}) => {
  let now = new Date('2026-09-01T08:00:00+08:00')
  const school = (server.school = new School({ now: () => now, print: () => {} }))
  await client.as(school.people.parentOfOne)
  const { product, order } = one(school, '小番茄种植盒')
  // The test needs a single piece in stock, so that the first order leaves none for the other
  // buyer.
  expect(product.stock).toBe(1)

  const first = await add(client, order)
  const other = new Client(server)
  await other.as(school.people.parentOfTwo)
  expect(await add(other, order)).toMatchObject({ code: 0, msg: '“小番茄种植盒”已经售完' })

  // The answer to the first may have been lost on its way.
  const again = await add(client, order)
  // No piece is left here either, but the buyer is told of their own waiting order and not that
  // the product is sold out.
  expect(again).toMatchObject({ code: 0, msg: expect.stringContaining('待付款订单') })

  await client.ask('shop/order/UpdateOrder', { id: String(first.data.id), isType: '4' })
  expect(product.stock).toBe(1)
  const second = await add(other, order)
  // The second order was made while `now` stood at 08:00, so it is 31 minutes old here and reads
  // as closed, with its piece back in stock.
  now = new Date('2026-09-01T08:31:00+08:00')
  expect(await other.ask('shop/order/SelShopOrderById', { id: String(second.data.id) })).toMatchObject({
    data: { isType: 5 },
  })
  expect(product.stock).toBe(1)
  expect(await bill(other, second.data)).toMatchObject({ data: { code: 0, msg: '订单已关闭' } })
})

test('points go once, with the payment; money that comes without them goes back', async ({
  server,
  client,
}) => {
  let now = new Date('2026-09-01T08:00:00+08:00')
  const school = (server.school = new School({ now: () => now, print: () => {} }))
  const buyer = await client.as(school.people.parentOfOne)
  const { points, payments } = school
  // Brings the balance to exactly 60, whatever the buyer started with. The cap takes 30 and the
  // lunch box needs 60, so either can be paid for, but not both.
  points.add(buyer, 60 - points.of(buyer))
  const both = one(school, '保温餐盒')
  const free = one(school, '小黄帽')

  const { data: lunchBox } = await add(client, both.order)
  const { data: cap } = await add(client, free.order)
  const { data: forMoney } = await bill(client, lunchBox)
  expect(points.of(buyer), 'nothing is paid yet').toBe(60)

  // The cap costs no money, so asking for the bill already settles it. The second request finds it
  // paid and takes no further points.
  expect(await bill(client, cap)).toMatchObject({ data: { code: 1 } })
  expect(await bill(client, cap)).toMatchObject({ data: { code: 0, msg: '订单已支付' } })
  expect(points.of(buyer)).toBe(30)

  // This prepay id dates from when 60 points were there. By now 30 are left, too few for the lunch
  // box, so the money is refunded and the points stay.
  const pay = { prepayid: forMoney.data!.prepayid, enough: 'true' }
  await client.ask('cashier/pay', pay)
  expect(payments.result(lunchBox.orderNo)).toMatchObject({ trade_state: 'REFUND' })
  expect(points.of(buyer)).toBe(30)

  points.add(buyer, 30)
  // The refunded payment is not used again: a new bill gives a new prepay id, and 30 + 30 points
  // now cover the 60.
  const again = await bill(client, lunchBox)
  await client.ask('cashier/pay', { ...pay, prepayid: again.data.data!.prepayid })
  expect(points.of(buyer)).toBe(0)

  // Asks the service anew at each call, because the state follows the clock: 1 right after
  // payment, 2 after an hour and a minute, 3 a day later.
  const state = async () =>
    (await client.ask<{ isType: number }>('shop/order/SelShopOrderById', { id: String(lunchBox.id) })).data
      .isType
  expect(await state()).toBe(1)
  now = new Date('2026-09-01T09:01:00+08:00')
  expect(await state()).toBe(2)
  now = new Date('2026-09-02T08:01:00+08:00')
  expect(await state()).toBe(3)
})
