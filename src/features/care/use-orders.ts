import { reactive, ref } from 'vue'
import { sent } from '@/common/utils/answers'
import { useWholeList } from '@/components/paged-list/use-paged-list'
import { useOnce } from '@/components/use-once'
import { type CareOrderRow, trusteeshipApi } from './care'

export const orderFilters = ['全部', '待付款', '已付款', '已取消', '已失效']

/** What the parent has ordered, for all children. */
export function useOrders() {
  const filter = ref(0)
  const list = useWholeList(
    () => trusteeshipApi.truMyOrder(filter.value ? { status: filter.value } : undefined),
    { of: () => filter.value },
  )

  const cancelling = useOnce(async ({ id }: CareOrderRow) => {
    await sent(trusteeshipApi.truCancelOrder({ id }))
    await list.reload()
  })

  function show(wanted: number) {
    filter.value = wanted
    return list.reload()
  }

  return reactive({ filter, list, cancelling, show })
}
