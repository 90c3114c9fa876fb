import { api, type ApiResponse, succeeded } from '@/common/api/api'
import { tip } from '@/common/utils/tip'
import type { ShopProduct } from '@/components/addShoppingCartMask/choice'
import { money, type ShopPrice } from '@/components/goods/price'
import { returnTo } from '@/components/return-to'
import type { Page } from '@/platform/screen'

export const shopApi = {
  /** The user's points; nothing while they can't be had, and then what was known before still holds. */
  selIntegral: () => quietly(api.selIntegral<number>({})),

  getCartNum: () => quietly(api.selShopCartCount<number>({})),

  /** What one piece costs as it is chosen. */
  async getPrice({ id, typeIds }: ShopProduct): Promise<ShopPrice> {
    const data = { detailIds: typeIds, productId: id }
    const answer = await api.selShopProductPrice<{ redeemPoints?: number; price?: number }>({ data })
    if (!succeeded(answer)) throw answer.msg
    return { redeemPoints: Number(answer.data.redeemPoints ?? 0), paymentAmount: money(answer.data.price) }
  },

  async addShopCart(product: ShopProduct): Promise<void> {
    const { id, commodityName, count, typeIds, typeDetailNames, currentPrice, showType } = product
    const answer = await api.addShopCart({
      data: {
        productId: id,
        productName: commodityName,
        productNum: count,
        ...(typeIds && { typeDetailIds: typeIds, typeDetailNames }),
        redeemPoints: currentPrice?.redeemPoints ?? 0,
        price: currentPrice?.paymentAmount ?? 0,
        showType,
      },
    })
    if (!succeeded(answer)) throw answer.msg
  },

  /** An order is settled, one way or the other: its buyer sees it among the others. */
  async payDone(page: Page): Promise<void> {
    await returnTo(page, 'pages/tab/shoppingMall/orderList', { tab: 'pages/tab/shoppingMall/index' })
    tip.loaded()
  },
}

async function quietly<T>(call: Promise<ApiResponse<T>>): Promise<T | undefined> {
  const answer = await call.catch(() => undefined)
  return answer && succeeded(answer) ? answer.data : undefined
}
