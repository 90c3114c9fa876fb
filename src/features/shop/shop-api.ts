import { api } from '@/common/api/api'
import { answerTo, dataOf, sent } from '@/common/utils/answers'
import type { ShopProduct } from '@/components/addShoppingCartMask/choice'
import { money, type ShopPrice } from '@/components/goods/price'
import { returnTo } from '@/components/return-to'
import type { Page } from '@/platform/screen'

export const shopApi = {
  /** The user's points. */
  selIntegral: async () => (await answerTo(api.selIntegral<number>({}))).data,

  getCartNum: async () => (await answerTo(api.selShopCartCount<number>({}))).data,

  /** What one piece costs as it is chosen. */
  async getPrice({ id, typeIds }: ShopProduct): Promise<ShopPrice> {
    const data = { detailIds: typeIds, productId: id }
    const question = api.selShopProductPrice<{ redeemPoints?: number; price?: number }>({ data })
    const { redeemPoints, price } = await dataOf(question)
    return { redeemPoints: Number(redeemPoints ?? 0), paymentAmount: money(price) }
  },

  addShopCart({ id, commodityName, count, typeIds, typeDetailNames, currentPrice, showType }: ShopProduct) {
    const data = {
      productId: id,
      productName: commodityName,
      productNum: count,
      ...(typeIds && { typeDetailIds: typeIds, typeDetailNames }),
      redeemPoints: currentPrice?.redeemPoints ?? 0,
      price: currentPrice?.paymentAmount ?? 0,
      showType,
    }
    return sent(api.addShopCart({ data }))
  },

  /** An order is settled, one way or the other: its buyer sees it among the others. */
  payDone(page: Page): Promise<void> {
    return returnTo(page, 'pages/tab/shoppingMall/orderList', { tab: 'pages/tab/shoppingMall/index' })
  },
}
