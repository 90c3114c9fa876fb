import type { Id } from '@/common/types'
import type { ShopPrice } from '@/components/goods/price'
import type { PromotedGoods } from '@/components/goods/PromoCard.vue'

export interface PointsUser {
  avatar?: string | null
  userName: string
  /** The balance. */
  number: number
}

export interface PointsAccount {
  data: PointsUser
  /** Days signed in without a gap, today included once it is signed. */
  SignIn: number
  everyDays: number
  /** On top, for seven days in a row. */
  reward: number
  isEnabled?: number
  isRank?: number
  ruleImgList?: string[] | null
}

export interface RankingRow {
  sort: number
  userName: string
  telephone: string
  number: number
}

/** A movement of points. */
export interface PointsDetailRow {
  detailsText: string
  createTime: string
  /** 1 added; anything else taken. */
  objectType: number
  newNumber: number
}

export interface PointsDetails {
  number: number
  SignInNumber: number
  TotalDetails?: number | null
  DeductionDetails?: number | null
  data: PointsDetailRow[]
}

interface GoodsFile {
  fileUrl: string
}

export interface CommodityItem extends ShopPrice, PromotedGoods {
  id: Id
  commodityName: string
  referencePrice?: number | string | null
  exchangeNum?: number
  stockNum: number
  attachmentList?: GoodsFile[] | null
  attachmentDetailsList?: GoodsFile[] | null
  priceList?: { title: string; money: number }[] | null
}

/** Hands out what is not sent. */
export interface CompanyItem {
  /** Its address. */
  className?: string
  /** Its telephone. */
  classCode?: string
}

export interface RedeemItem {
  id: Id
  redeemTime: string
  commodityName: string
}

export interface RedeemDetail {
  commodityName: string
  redeemNum: number
  redeemPoints: number
  redeemMoney?: number | string | null
  redeemType: number
  deliveryType: number
  shippingDelivery?: string
  shippingNumber?: string
  shippingTime?: string
  shippingName?: string | null
  shippingTelephone?: string | null
  shippingAddress?: string
  shippingRemarks?: string | null
}
