import { reactive, ref, shallowRef } from 'vue'
import { api } from '@/common/api/api'
import { tip } from '@/common/utils/tip'
import { attempt, told } from '@/common/utils/answers'
import {
  type ShopProduct,
  type ShopType,
  withChoice,
  withPrice,
} from '@/components/addShoppingCartMask/choice'
import { useLatest } from '@/components/use-latest'
import { useOnce } from '@/components/use-once'
import { shopApi } from './shop-api'

/**
 * A page's part of the mask in which colour, size and number are chosen: the product in it, its prices, and
 * the way into the cart.
 * `<CartMask :mask="mask" />` draws it.
 */
export function useCartMask({ added = () => {} }: { added?(): unknown } = {}) {
  const latest = useLatest()
  const latestPrice = useLatest()
  const product = shallowRef<ShopProduct>()
  const shown = ref(false)

  /** For a product of a list, which comes without its choices; each time one begins anew. */
  async function open(row: ShopProduct): Promise<void> {
    const question = api.selShopType<ShopType[] | null>({
      data: { productId: row.id },
      message: '请求数据中',
    })
    const answer = await told(latest(question), tip.error)
    if (!answer) return
    product.value = withChoice({ ...row, count: 1, typeIds: undefined, shopTypeList: answer.data ?? [] })
    shown.value = true
  }

  const take = (changed: ShopProduct | undefined) => void (product.value = changed)
  /** As it was left. */
  const reopen = () => void (shown.value = Boolean(product.value))
  const hide = () => void (shown.value = false)

  async function price(chosen: ShopProduct): Promise<void> {
    const found = await attempt(latestPrice(shopApi.getPrice(chosen)), tip.error)
    const now = product.value
    if (found && now?.id === chosen.id && now.typeIds === chosen.typeIds)
      product.value = withPrice(now, found)
  }

  const add = useOnce(async (chosen: ShopProduct) => {
    await shopApi.addShopCart(chosen)
    void tip.success('加进购物车成功')
    added()
  })

  return reactive({ product, shown, open, take, reopen, hide, price, add })
}

export type CartMaskState = ReturnType<typeof useCartMask>
