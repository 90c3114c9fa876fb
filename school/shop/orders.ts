/*
 * Takes orders from the sent lines to completion. A new order is checked against shelf, cart,
 * shown prices and points before place books it, takes its pieces from stock and sets the deadline
 * for payment. A bill then leads to settle, at once if no money is due and otherwise through the
 * callback of the payment; from there timers move the order on. Orders, cart and window share the
 * same product objects, so a change of stock shows everywhere. Money is in fen inside and in yuan
 * towards the app.
 */
import dayjs from 'dayjs'
import type { Office } from '../office/office'
import { paged, refuse, type Call, type Operations } from '../office/operation'
import type { Identity } from '../records/types'
import type { ShopCart } from './cart'
import {
  checkCount,
  choiceOf,
  fen,
  priceOf,
  sum,
  valuesOf,
  yuan,
  type Line,
  type Price,
  type Product,
} from './goods'
import type { ShopWindow } from './window'

/** 0 unpaid, 1 to be dispatched, 2 dispatched or ready at the counter, 3 completed, 4 cancelled, 5 expired. */
type Status = 0 | 1 | 2 | 3 | 4 | 5

interface Receiver {
  shippingName: string
  shippingTelephone: string
  shippingAddress: string
}

interface Shipping extends Receiver {
  /** 1 delivery, 2 pick-up. */
  redeemType: 1 | 2
  shippingRemarks?: string
}

export interface ShopOrder extends Shipping {
  id: number
  outTradeNo: string
  buyer: Identity
  isType: Status
  /** With the prices that were agreed. */
  lines: (Line & { price: Price })[]
  price: Price
  redeemTime: string
  closingTime: string
  updateTime: string
  shippingNumber?: string
  remarks?: string
  deleted: boolean
}

/** A line as the app sends it. */
interface SentLine {
  productId: number | string
  redeemNum: number
  typeDetailIds?: string
  redeemPoints?: number
  redeemMoney?: number
  cartId?: number | string
}

/** The company's, where goods wait to be picked up. */
export const counter = '澄翊服务中心（学府路 18 号一楼）'
const minutesToPay = 30

/** An order holds its pieces from the moment it is made; points and money go when it is settled, once. */
export class ShopOrders {
  readonly #orders: ShopOrder[] = []

  constructor(
    private readonly office: Office,
    private readonly window: ShopWindow,
    private readonly cart: ShopCart,
  ) {}

  /** Newest first, without those that the buyer has deleted. */
  of({ token }: Identity): ShopOrder[] {
    return this.#orders.filter(({ buyer, deleted }) => buyer.token === token && !deleted)
  }

  readonly operations: Operations = {
    'shop/order/AddShopOrder': call => {
      const { id, outTradeNo } = this.#order(call)
      return { id, orderNo: outTradeNo }
    },
    'shop/order/SelShopOrder': call => paged(this.of(call.identity), call).records.map(shown),
    'shop/order/SelShopOrderById': call => shown(this.#own(call)),
    'shop/order/UpdateOrder': call => this.#change(call),
    'shop/order/CompanyRedeem': () => ({ className: counter }),
    'shop/order/AddShopOrderBills': call => this.#bill(call),
    'shop/order/Selweixinpay': call => this.office.payments.result(this.#ownByNumber(call).outTradeNo),
  }

  #own({ identity, fields }: Call): ShopOrder {
    const id = fields.number('id')
    return this.of(identity).find(order => order.id === id) ?? refuse('订单不存在')
  }

  /**
   * Searches the buyer's own list, so the number of somebody else's order gives neither a bill nor
   * a payment result.
   */
  #ownByNumber({ identity, fields }: Call): ShopOrder {
    const number = fields.text('orderNo')
    return this.of(identity).find(({ outTradeNo }) => outTradeNo === number) ?? refuse('订单不存在')
  }

  #order({ identity, fields }: Call): ShopOrder {
    const sent = fields.json<SentLine[]>('schoolWxmpShopOrderDetailList') ?? []
    const lines = sent.map(line => this.#line(identity, line))
    if (!lines.length) refuse('请选择商品')
    // Ordering empties these rows from the cart. If the answer got lost and the app sends the same
    // order again, the rows are gone and the second attempt is refused instead of being booked
    // twice.
    const cartIds = sent.flatMap(({ cartId }) => cartId ?? []).map(String)
    const inCart = this.cart.of(identity).map(({ id }) => String(id))
    if (cartIds.some(id => !inCart.includes(id))) refuse('购物车有变化，可能已经下过单，请到订单列表查看')
    // Lines of one product with different choices share its stock and limit. With a limit of 5,
    // two lines of 3 pass one by one, but their 6 together are refused.
    for (const product of new Set(lines.map(line => line.product))) {
      const same = lines.filter(line => line.product === product)
      const count = same.reduce((all, line) => all + line.count, 0)
      this.#check(identity, product, count)
    }
    const price = sum(lines.map(priceOf))
    const shownPrice = { points: fields.number('redeemPoints'), money: fields.number('redeemMoney') }
    if (differs(price, shownPrice)) refuse('价格有变化，请重新选择商品')
    if (price.points > this.office.points.of(identity)) refuse('积分不足')

    const shipping = this.#receiver(fields.number('redeemType'), {
      shippingName: fields.text('shippingName'),
      shippingTelephone: fields.text('shippingTelephone'),
      shippingAddress: fields.text('shippingAddress'),
    })
    // Nothing has been changed up to here, so a refusal leaves stock and cart as they were. No
    // await stands between the checks and the booking, so no other request can take the pieces in
    // between.
    const order = this.place(identity, lines, {
      ...shipping,
      shippingRemarks: fields.text('shippingRemarks'),
    })
    this.cart.remove(identity, cartIds)
    return order
  }

  /** Without a second look at prices, stock and points. */
  place(buyer: Identity, lines: Line[], shipping: Shipping): ShopOrder {
    const id = this.office.nextId()
    const time = this.office.time()
    // Fixes the price of each line for its whole count: two shirts at 6890 give 13780. The product
    // stays the shared one, so pieces can later go back to the right shelf.
    const priced = lines.map(line => ({ ...line, price: priceOf(line) }))
    const order: ShopOrder = {
      ...shipping,
      id,
      outTradeNo: `SC${time.replace(/\D/g, '')}${id}`,
      buyer,
      isType: 0,
      lines: priced,
      price: sum(priced.map(({ price }) => price)),
      redeemTime: time,
      closingTime: this.#in(minutesToPay, 'minute'),
      updateTime: time,
      deleted: false,
    }
    for (const { product, count } of lines) product.stock -= count
    this.#orders.unshift(order)
    // The timer isn't withdrawn when the order is paid or cancelled; #callOff does nothing then,
    // because the order is no longer unpaid.
    this.office.at(order.closingTime, () => this.#callOff(order, 5))
    return order
  }

  /** Who holds the last pieces in an unpaid order may not know of it: its answer can be lost on the way. */
  #check(buyer: Identity, product: Product, count: number): void {
    const holds = ({ isType, lines }: ShopOrder) =>
      isType === 0 && lines.some(line => line.product === product)
    // Comes before checkCount, which would just report the product as sold out. If the last piece
    // is in the buyer's own unpaid order, stock is 0 and asking for 1 leads to this hint.
    if (count > product.stock && this.of(buyer).some(holds))
      refuse(`“${product.name}”已在您的待付款订单中，请到订单列表支付`)
    checkCount(product, count)
  }

  #line(buyer: Identity, sent: SentLine): Line {
    const product = this.window.product(sent.productId)
    // Splitting an empty string would give one empty id, and valuesOf would refuse a product
    // without groups because the numbers differ.
    const ids = sent.typeDetailIds ? String(sent.typeDetailIds).split(',') : []
    // A missing or unreadable number becomes NaN, which checkCount refuses as not whole.
    const line = { product, values: valuesOf(product, ids), count: Number(sent.redeemNum) }
    this.#check(buyer, product, line.count)
    const shownPrice = { points: sent.redeemPoints, money: sent.redeemMoney }
    return differs(priceOf(line), shownPrice) ? refuse('价格有变化，请重新选择商品') : line
  }

  #receiver(way: number | undefined, receiver: Receiver): Receiver & { redeemType: 1 | 2 } {
    if (!receiver.shippingName.trim() || !receiver.shippingTelephone.trim()) refuse('请先完善收货人信息')
    // The counter replaces whatever address was sent. Any way other than 2, a missing one
    // included, is a delivery and needs an address.
    if (way === 2) return { ...receiver, shippingAddress: counter, redeemType: 2 }
    if (!receiver.shippingAddress.trim()) refuse('请先完善收货地址')
    return { ...receiver, redeemType: 1 }
  }

  /** Buyers change who gets an order and how, call it off, and take it off their list; no more. */
  #change(call: Call): void {
    const { fields } = call
    const order = this.#own(call)
    // Deleting is allowed in every status, so it comes before the check below. An unpaid order is
    // called off by it; a paid one just leaves the list and still moves on with its timers.
    if (fields.flag('isDel')) {
      this.#callOff(order, 4)
      order.deleted = true
      return
    }
    if (order.isType !== 0) refuse('订单状态有变化，请刷新后查看')
    if (fields.has('isType')) {
      if (fields.number('isType') !== 4) refuse('只能取消订单')
      return this.#callOff(order, 4)
    }
    // Of a pick-up order it is the counter's address that is known, and nobody lives there.
    const known = { ...order, ...(order.redeemType === 2 && { shippingAddress: '' }) }
    // A field that wasn't sent keeps its value, whereas one sent blank counts as blank and is
    // refused. Turning a pick-up into a delivery thus requires a new address.
    const text = (name: keyof Receiver) => (fields.has(name) ? fields.text(name) : known[name])
    const changed = this.#receiver(fields.number('redeemType') ?? order.redeemType, {
      shippingName: text('shippingName'),
      shippingTelephone: text('shippingTelephone'),
      shippingAddress: text('shippingAddress'),
    })
    // Assigned in one go after #receiver has accepted the whole, so a refused change leaves the
    // order untouched.
    Object.assign(order, changed, { updateTime: this.office.time() })
  }

  /** The pieces of an unpaid order go back on the shelf. */
  #callOff(order: ShopOrder, status: 4 | 5): void {
    // This guard keeps pieces from going back twice, say when an order is cancelled and its
    // deadline passes later.
    if (order.isType !== 0) return
    this.office.payments.close(order.outTradeNo)
    for (const { product, count } of order.lines) product.stock += count
    this.#move(order, status)
  }

  /** An answer within the answer: what WeChat's service said to the shop. */
  #bill(call: Call) {
    const order = this.#ownByNumber(call)
    const { outTradeNo, price, buyer, isType } = order
    // 4 and 5 are closed, 1 to 3 are paid. These answers travel inside a successful one, unlike
    // the refusal for missing points below.
    if (isType !== 0) return { code: 0, msg: isType > 3 ? '订单已关闭' : '订单已支付', data: null }
    if (price.points > this.office.points.of(buyer)) refuse('积分不足')
    if (!price.money) {
      this.settle(order)
      return { code: 1, msg: '兑换成功', data: null }
    }
    const subject = `澄翊商城：${nameOf(order)}`
    const paid = () => this.#paid(order)
    const bill = this.office.payments.present({ orderNo: outTradeNo, amount: price.money, subject, paid })
    return { code: 1, msg: '操作成功', data: bill }
  }

  /** The points may have gone elsewhere since the bill was made: then the money goes back. */
  #paid(order: ShopOrder): void {
    const { outTradeNo, price, buyer } = order
    // Points that exactly cover the price are enough. They are taken in settle, not when the bill
    // is made, so a bill left unpaid costs none.
    if (price.points <= this.office.points.of(buyer)) this.settle(order)
    else this.office.payments.refund(outTradeNo, price.money, '积分不足')
  }

  /**
   * Checks neither status nor points: the caller does that first and calls it once for an order,
   * as each call takes the points, counts the sales and sets both timers.
   */
  settle(order: ShopOrder): void {
    const { buyer, price, lines } = order
    if (price.points) this.office.points.add(buyer, -price.points, `商城：${nameOf(order)}`)
    for (const { product, count } of lines) product.sold += count
    this.#move(order, 1)
    // An hour after settling, a delivery gets its shipping number and a pick-up its code, the last
    // four characters of the order's id: 12345 gives 2345. The status is then 2, and a day after
    // settling it becomes 3.
    this.office.at(this.#in(1, 'hour'), () => {
      if (order.redeemType === 1) order.shippingNumber = `CY${order.id}${order.outTradeNo.slice(2, 10)}`
      else order.remarks = `取货码 ${String(order.id).slice(-4)}，请出示给柜台工作人员`
      this.#move(order, 2)
    })
    this.office.at(this.#in(1, 'day'), () => this.#move(order, 3))
  }

  #move(order: ShopOrder, status: Status): void {
    order.isType = status
    order.updateTime = this.office.time()
  }

  #in(count: number, unit: 'minute' | 'hour' | 'day'): string {
    return dayjs(this.office.now()).add(count, unit).format('YYYY-MM-DD HH:mm:ss')
  }
}

function differs({ points, money }: Price, shown: { points?: number; money?: number }): boolean {
  // The app sends yuan and the shop reckons in fen, so 68.9 is rounded to 6890 before comparing. A
  // price left out counts as 0 and so differs for anything that costs something.
  return Number(shown.points ?? 0) !== points || fen(Number(shown.money ?? 0)) !== money
}

function nameOf({ lines }: ShopOrder): string {
  const [{ product }] = lines
  return lines.length > 1 ? `${product.name}等${lines.length}件` : product.name
}

/**
 * Buyer, with the token, and the deleted mark are taken out here; whatever else an order holds
 * goes to the app, and so would a field added to ShopOrder. Prices are the agreed ones, while name
 * and picture are those of the product now.
 */
function shown({ buyer, lines, price, deleted, ...order }: ShopOrder) {
  return {
    ...order,
    redeemPoints: price.points,
    redeemMoney: yuan(price.money),
    schoolWxmpShopOrderDetailList: lines.map(line => {
      const { points, money } = line.price
      const { id, name, pictures, references } = line.product
      return {
        productId: id,
        productName: name,
        picUrl: pictures[0],
        ...choiceOf(line),
        redeemNum: line.count,
        redeemPoints: points,
        paymentAmount: yuan(money),
        redeemMoney: yuan(money),
        shopPlatformList: references,
      }
    }),
  }
}
