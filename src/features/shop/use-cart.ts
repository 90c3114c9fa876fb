import { computed, reactive, ref } from 'vue'
import { api } from '@/common/api/api'
import type { Id } from '@/common/types'
import { attempt, sent, silently } from '@/common/utils/answers'
import { tip } from '@/common/utils/tip'
import { sum } from '@/components/goods/price'
import { useWholeList } from '@/components/paged-list/use-paged-list'
import { useOnce } from '@/components/use-once'
import { usePage } from '@/platform/screen'
import type { ShopCartItem } from './records'

type Change = Partial<Pick<ShopCartItem, 'productNum' | 'checked'>>

export const isSoldOut = ({ stockNum }: ShopCartItem) => stockNum <= 0

/** The last one of each row; also of a cart that has been left, for whoever opens it again at once. */
const writes = new Map<Id, Promise<void>>()
/** So long they wait for it: it may hang. */
const patience = 3000

/**
 * The rows of the cart. What the user changes shows at once and is written, of each row in its order; the
 * rows with their prices are read again when the last of it is written, and until then `fresh` is off.
 */
export function useCart() {
  const page = usePage()
  const fresh = ref(false)
  /** What the service holds, where a change was refused. */
  let known = new Map<Id, Change>()
  let newest = 0

  const rows = useWholeList<ShopCartItem, ShopCartItem[]>(read, {
    failed: silently,
    take(data) {
      fresh.value = true
      known = new Map(data.map(({ id, productNum, checked }) => [id, { productNum, checked }]))
      return data
    },
  })

  async function read() {
    const mine = ++newest
    const written = Promise.all(writes.values())
    const enough = new Promise<void>(done => page.later(patience, done))
    await (rows.rows.length ? written : Promise.race([written, enough]))
    // A later change asks for itself.
    if (mine !== newest) throw undefined
    return api.selShopCart<ShopCartItem[]>({})
  }

  function change(row: ShopCartItem, changed: Change): void {
    Object.assign(row, changed)
    fresh.value = false
    const { id, productNum, checked } = row
    const write = async () => {
      const data = { id, productNum, checked: checked ? 1 : 0 }
      if (await attempt(sent(api.updateShopCart({ data })), tip.error)) known.set(id, { productNum, checked })
      else Object.assign(row, known.get(id))
    }
    writes.set(id, (writes.get(id) ?? Promise.resolve()).then(write))
    void rows.reload()
  }

  const remove = useOnce(async (gone: readonly ShopCartItem[]) => {
    const ids = gone.map(({ id }) => id).join(',')
    await sent(api.delShopCart({ data: { ids }, message: '删除中' }))
    fresh.value = false
    await rows.reload()
  })

  const marked = computed(() => rows.rows.filter(({ checked }) => Number(checked)))
  /** What can be ordered of it. */
  const chosen = computed(() => marked.value.filter(row => !isSoldOut(row)))
  const total = computed(() =>
    sum(chosen.value.map(({ redeemPoints, price }) => ({ redeemPoints, paymentAmount: price }))),
  )

  return reactive({ rows, marked, chosen, total, fresh, change, remove })
}
