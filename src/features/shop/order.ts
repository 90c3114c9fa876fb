import type { SavedAddress } from '@/components/delivery-book/delivery-book'
import type { ShopProduct } from '@/components/addShoppingCartMask/choice'
import type { FullPrice, ShopPrice } from '@/components/goods/price'
import type { ReferencePrice } from '@/components/goods/ReferencePrices.vue'
import type { Id } from '@/common/types'
import { choiceText, type ShopCartItem, type ShopOrder, type ShopOrderItem } from './records'

export const unpaid = 0
export const dispatched = 2
export const completed = 3
export const cancelled = 4

/** By `isType`. */
const states = [
  { word: '待付款', colour: 'orange' },
  { word: '待发货', colour: 'blue' },
  { word: '待收货', colour: 'red' },
  { word: '已完成', colour: 'green' },
  { word: '已取消', colour: '#999999' },
  { word: '已失效', colour: '#999999' },
]

export const stateOf = ({ isType }: ShopOrder) => states[isType] ?? { word: '未知状态', colour: 'red' }

/** One line of an order, wherever it comes from. Its price is that of all pieces. */
export interface OrderLine {
  productId: Id
  name: string
  picture?: string | null
  choice: string
  count: number
  price: ShopPrice
  references?: ReferencePrice[] | null
  /** For the service alone. */
  choiceIds?: string | null
  cartId?: Id
  tabId?: Id
  showType?: Id
}

export function lineOfProduct(product: ShopProduct): OrderLine {
  const { id, commodityName, attachmentOne, attachmentList, currentPrice, shopPlatformList } = product
  return {
    productId: id,
    name: commodityName,
    picture: attachmentOne?.fileUrl ?? attachmentList?.[0]?.fileUrl,
    choice: choiceText(product.typeDetailNames),
    count: product.count ?? 1,
    price: currentPrice ?? {},
    references: shopPlatformList,
    choiceIds: product.typeIds,
    tabId: product.tabId,
    showType: product.showType,
  }
}

export function lineOfCart(row: ShopCartItem): OrderLine {
  return {
    productId: row.productId,
    name: row.productName,
    picture: row.picUrl,
    choice: choiceText(row.typeDetailNames),
    count: row.productNum || 1,
    price: { redeemPoints: row.redeemPoints, paymentAmount: row.price },
    choiceIds: row.typeDetailIds,
    cartId: row.id,
    tabId: row.tabId,
    showType: row.showType,
  }
}

function lineOfOrder(row: ShopOrderItem): OrderLine {
  return {
    productId: row.productId,
    name: row.productName ?? '',
    picture: row.picUrl,
    choice: choiceText(row.typeDetailNames),
    count: row.redeemNum || 1,
    price: { redeemPoints: row.redeemPoints, paymentAmount: row.paymentAmount ?? row.redeemMoney },
    references: row.shopPlatformList,
  }
}

export const linesOf = ({ schoolWxmpShopOrderDetailList }: ShopOrder) =>
  (schoolWxmpShopOrderDetailList ?? []).map(lineOfOrder)

/** What the service is sent for a new order, besides who gets it. */
export function orderBody(lines: OrderLine[], total: FullPrice) {
  return {
    redeemPoints: total.redeemPoints,
    redeemMoney: total.paymentAmount,
    schoolWxmpShopOrderDetailList: lines.map(line => ({
      productName: line.name,
      tabId: line.tabId,
      redeemNum: line.count,
      productId: line.productId,
      showType: line.showType,
      cartId: line.cartId,
      ...(line.choiceIds && { typeDetailIds: line.choiceIds, typeDetailNames: line.choice }),
      redeemMoney: line.price.paymentAmount ?? 0,
      redeemPoints: line.price.redeemPoints ?? 0,
    })),
  }
}

export const shippingOf = ({ address, telephone, userName }: SavedAddress) => ({
  shippingAddress: address,
  shippingTelephone: telephone,
  shippingName: userName,
})

/** What a buyer settles in an order, to find it again before its number is known. */
export function wishOf(lines: OrderLine[], order: Partial<ShopOrder>): string {
  const { shippingName, shippingTelephone, shippingAddress, shippingRemarks } = order
  const goods = lines.map(({ productId, choice, count }) => [String(productId), choice, count])
  const price = [Number(order.redeemPoints ?? 0), Number(order.redeemMoney ?? 0)]
  // Where goods wait to be picked up is up to the shop.
  const receiver = [shippingName, shippingTelephone, order.redeemType === 1 && shippingAddress]
  return JSON.stringify([goods, price, order.redeemType, receiver, shippingRemarks || ''])
}
