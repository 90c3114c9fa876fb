import { computed, reactive } from 'vue'
import { tip } from '@/common/utils/tip'
import { shopApi } from './shop-api'
import { useFigure } from './use-figure'

/** The user's points, and whether they are enough for a price. */
export function useBalance(price: () => number) {
  const points = useFigure(shopApi.selIntegral)
  const awaited = computed(() => (points.problem === undefined ? '查询中' : '加载失败'))
  const isKnown = computed(() => points.data !== undefined)

  /** Why the price can't be paid, for the button; nothing when it can. */
  const lack = computed(() => {
    if (price() <= (points.data ?? 0)) return undefined
    return isKnown.value ? '积分不足' : awaited.value
  })

  function tellLack(): void {
    if (isKnown.value) return tip.error(lack.value)
    tip.error(`积分${awaited.value}`)
    void points.load()
  }

  return reactive({
    text: computed(() => `剩余积分${isKnown.value ? `：${points.data ?? 0}` : awaited.value}`),
    lack,
    tellLack,
    load: points.load,
  })
}
