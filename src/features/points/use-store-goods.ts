import { computed, reactive, ref, shallowRef, watch } from 'vue'
import type { ApiResponse } from '@/common/api/api'
import type { Id } from '@/common/types'
import { answerTo } from '@/common/utils/answers'
import { tip } from '@/common/utils/tip'
import { usePagedList } from '@/components/paged-list/use-paged-list'
import { useSearch } from '@/components/use-search'
import { usePage } from '@/platform/screen'
import { type PointsSet, spoken } from './points-set'
import type { CommodityItem } from './records'

interface ShopClassItem {
  id: Id
  className: string
}

const size = 10
const everything = '全部'

/** The goods of a store by their class. Teachers search the whole store, children what they have in sight. */
export function useStoreGoods({ calls, staff }: PointsSet) {
  const page = usePage()
  const classes = shallowRef<ShopClassItem[]>()
  const position = ref(0)
  const text = ref('')
  /** What the rows were asked for by: letters typed since don't change their further pages. */
  const name = ref('')

  const names = computed(() =>
    classes.value ? [everything, ...classes.value.map(({ className }) => className)] : [],
  )

  const goods = usePagedList<CommodityItem>(loadPage, {
    size,
    of: () => [position.value, name.value],
    empty: () => tip.showNoneMessage('已到底啦~'),
    refused: tip.showNoneMessage,
  })

  async function loadPage(number: number, refreshing: boolean): Promise<ApiResponse<CommodityItem[]>> {
    if (!classes.value) {
      const answer = await answerTo(spoken(calls.SelShopClass<ShopClassItem[]>({ method: 'get' })))
      classes.value = answer.data ?? []
    }
    const classId = classes.value[position.value - 1]?.id
    const data = { page: number, pagenum: size, classId, name: name.value || undefined }
    const message = refreshing ? undefined : '查询中...'
    return spoken(calls.SelShopCommodity<CommodityItem[]>({ method: 'get', data, message }))
  }

  function search() {
    if (!staff) return
    name.value = text.value
    void goods.reload()
  }

  function choose(index: number) {
    position.value = index
    if (staff) name.value = text.value
    void goods.reload()
  }

  const found = staff ? undefined : useSearch(goods, ({ commodityName }) => commodityName)
  watch(text, typed => {
    if (found) found.text = typed
    else if (!typed) search()
  })

  void goods.reload()
  page.onReachBottom(goods.more)

  return reactive({ list: found ?? goods, names, position, text, search, choose })
}
