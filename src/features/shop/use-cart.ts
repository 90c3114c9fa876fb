import { computed, reactive, ref } from 'vue'
import { api, succeeded } from '@/common/api/api'
import type { Id } from '@/common/types'
import { tip } from '@/common/utils/tip'
import { sum } from '@/components/goods/price'
import { silently, usePagedList } from '@/components/paged-list/use-paged-list'
import { useOnce } from '@/components/use-once'
import type { ShopCartItem } from './records'

type Change = Partial<Pick<ShopCartItem, 'productNum' | 'checked'>>

export const isSoldOut = ({ stockNum }: ShopCartItem) => stockNum <= 0

/**
 * The rows of the cart. What the user changes shows at once and is written one after the other; the rows
 * with their prices are read again when the last of it is written, and until then `fresh` is off.
 */
export function useCart() {
  const fresh = ref(false)
  let writes = Promise.resolve()
  /** What the service holds, where a change was refused. */
  let known = new Map<Id, Change>()

  const rows = usePagedList<ShopCartItem, ShopCartItem[]>(read, {
    size: Infinity,
    empty: silently,
    failed: silently,
    take(data) {
      fresh.value = true
      known = new Map(data.map(({ id, productNum, checked }) => [id, { productNum, checked }]))
      return data
    },
  })

  async function read() {
    const last = writes
    await last
    // A later change asks for itself.
    if (last !== writes) throw undefined
    return api.selShopCart<ShopCartItem[]>({})
  }

  function change(row: ShopCartItem, changed: Change): void {
    Object.assign(row, changed)
    fresh.value = false
    const { id, productNum, checked } = row
    writes = writes.then(() => write(row, { id, productNum, checked: checked ? 1 : 0 }))
    void rows.reload()
  }

  async function write(row: ShopCartItem, data: Required<Change> & { id: Id }): Promise<void> {
    try {
      const answer = await api.updateShopCart({ data })
      if (!succeeded(answer)) throw answer.msg
      known.set(data.id, { productNum: data.productNum, checked: data.checked })
    } catch (problem) {
      Object.assign(row, known.get(data.id))
      tip.error(problem)
    }
  }

  const remove = useOnce(async (gone: readonly ShopCartItem[]) => {
    const ids = gone.map(({ id }) => id).join(',')
    const answer = await api.delShopCart({ data: { ids }, message: '删除中' })
    if (!succeeded(answer)) return tip.error(answer.msg)
    fresh.value = false
    await rows.reload()
  })

  const chosen = computed(() => rows.rows.filter(({ checked }) => Number(checked)))
  const total = computed(() =>
    sum(chosen.value.map(({ redeemPoints, price }) => ({ redeemPoints, paymentAmount: price }))),
  )

  return reactive({ rows, chosen, total, fresh, change, remove })
}
