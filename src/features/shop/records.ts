import type { ShopProduct } from '@/components/addShoppingCartMask/choice'
import type { SavedAddress } from '@/components/delivery-book/delivery-book'
import type { ShopPrice } from '@/components/goods/price'
import type { ReferencePrice } from '@/components/goods/ReferencePrices.vue'
import type { Id } from '@/common/types'

/** A row of the cart. Points and price are those of all its pieces. */
export interface ShopCartItem {
  id: Id
  productId: Id
  productName: string
  picUrl?: string | null
  typeDetailIds?: string | null
  typeDetailNames?: string | null
  productNum: number
  checked: boolean | number
  stockNum: number
  maxBuyNum: number
  redeemPoints?: number | null
  price?: number | null
  showType?: Id
  tabId?: Id
}

/** A row of an order that the service knows. */
export interface ShopOrderItem extends ShopPrice {
  productId: Id
  productName?: string
  picUrl?: string | null
  typeDetailNames?: string | null
  redeemNum?: number
  redeemMoney?: number | null
  shopPlatformList?: ReferencePrice[] | null
}

/** What the cart hands on to be ordered. */
export interface CartOrder {
  schoolWxmpShopOrderDetailList: ShopCartItem[]
  currentPrice: ShopPrice
}

export interface ShopOrder {
  id: Id
  outTradeNo: string
  isType: number
  /** 1 delivery, 2 pick-up. */
  redeemType?: number
  redeemPoints?: number
  redeemMoney?: number
  redeemTime?: string
  closingTime?: string | null
  updateTime?: string
  shippingName?: string | null
  shippingTelephone?: string | null
  /** For a pick-up the place where the goods wait. */
  shippingAddress?: string | null
  shippingRemarks?: string | null
  shippingNumber?: string | null
  remarks?: string | null
  schoolWxmpShopOrderDetailList?: ShopOrderItem[] | null
}

/** What was chosen of a product; some records say "null" where there was nothing to choose. */
export function choiceText(names: string | null | undefined): string {
  return names === 'null' ? '' : (names ?? '')
}

export interface ShopTab {
  id: Id
  tabName: string
}

interface ShopModule {
  moduleName?: string
  /** A short tag beside the name. */
  comment?: string | null
  productList?: ShopProduct[] | null
}

/** What stands above the goods of a tab. */
export interface Featured {
  carousel?: ShopModule | null
  two_columns?: ShopModule[] | null
  four_columns?: ShopModule | null
}

/** A page that wants to know who gets an order; nobody when none was chosen. */
export interface AddressHost {
  updateOrder(receiver: SavedAddress | undefined): unknown
}
