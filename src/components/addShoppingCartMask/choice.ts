import type { Id } from '@/common/types'
import type { ReferencePrice } from '../goods/ReferencePrices.vue'
import { type ShopPrice, times } from '../goods/price'

interface TypeValue {
  id: Id
  typeDetailValue: string
  typeDetailPic?: string | null
}

/** One thing to choose about a product: its colour, its size. */
export interface ShopType {
  typeName: string
  typeValueList: TypeValue[]
  /** Position of the chosen value. */
  selected?: number
}

/** A product as the service sends it, and below that what the user has chosen of it. */
export interface ShopProduct extends ShopPrice, ReferencePrice {
  id: Id
  commodityName: string
  remarks?: string | null
  attachmentOne?: { fileUrl?: string } | null
  attachmentList?: { fileUrl: string }[] | null
  shopPlatformList?: ReferencePrice[] | null
  exchangeNum?: number
  stockNum?: number
  maxBuyNum?: number
  address?: string | null
  service?: string | null
  tabId?: Id
  showType?: Id
  pushTitle?: string | null
  pushType?: string | null
  shopTypeList?: ShopType[] | null

  count?: number
  /** Ids of the chosen values, with "," between them; empty without any. */
  typeIds?: string
  typeDetailNames?: string
  /** Of one piece as chosen; none until the service has said it. */
  unitPrice?: ShopPrice
  /** Of `count` pieces. The former one stays in sight until the next is known. */
  currentPrice?: ShopPrice
}

export function isComplete({ shopTypeList }: ShopProduct): boolean {
  return (shopTypeList ?? []).every(({ selected }) => selected !== undefined)
}

/** Chooses a value, or takes the choice back when it was chosen already. */
export function withValue(product: ShopProduct, group: number, value: number): ShopProduct {
  const shopTypeList = (product.shopTypeList ?? []).map((type, at) =>
    at === group ? { ...type, selected: type.selected === value ? undefined : value } : type,
  )
  return withChoice({ ...product, shopTypeList })
}

/** What was chosen of a product before it was loaded anew, as far as it can still be had. */
export function withFormer(fresh: ShopProduct, { count, shopTypeList }: ShopProduct): ShopProduct {
  const chosen = (shopTypeList ?? []).map(({ typeValueList, selected = -1 }) => typeValueList[selected]?.id)
  const types = (fresh.shopTypeList ?? []).map(type => {
    const at = type.typeValueList.findIndex(({ id }) => chosen.includes(id))
    return at < 0 ? type : { ...type, selected: at }
  })
  return withChoice({ ...fresh, count, shopTypeList: types })
}

/** What follows from the chosen values: their ids and names, and what is known of the price. */
export function withChoice(product: ShopProduct): ShopProduct {
  const values = (product.shopTypeList ?? []).flatMap(({ typeValueList, selected }) =>
    selected === undefined ? [] : (typeValueList[selected] ?? []),
  )
  const typeIds = values.map(({ id }) => id).join(',')
  const chosen = {
    ...product,
    typeIds,
    typeDetailNames: values.map(({ typeDetailValue }) => typeDetailValue).join(',') || undefined,
  }
  if (!values.length) return withPrice(chosen, product)
  if (!isComplete(chosen)) return { ...chosen, unitPrice: undefined, currentPrice: undefined }
  return typeIds === product.typeIds ? chosen : { ...chosen, unitPrice: undefined }
}

export function withPrice(product: ShopProduct, { redeemPoints, paymentAmount }: ShopPrice): ShopProduct {
  const unitPrice = { redeemPoints, paymentAmount }
  return { ...product, unitPrice, currentPrice: times(unitPrice, product.count ?? 1) }
}

export function withCount(product: ShopProduct, count: number): ShopProduct {
  return product.unitPrice ? withPrice({ ...product, count }, product.unitPrice) : product
}

/** Whether one more may be bought. */
export function mayGrow({ count = 1, stockNum = 0, maxBuyNum = 0 }: ShopProduct): boolean {
  return count < stockNum && count < maxBuyNum
}

export function stockNote(product: ShopProduct): string {
  const { stockNum = 0, maxBuyNum = 0 } = product
  const limit = maxBuyNum > 0 && maxBuyNum <= stockNum ? maxBuyNum : stockNum
  return mayGrow(product) ? '有货' : `只能购买${limit}件`
}
