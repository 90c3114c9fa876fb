import { computed, reactive, ref, shallowRef } from 'vue'
import { tip } from '@/common/utils/tip'
import { told } from '@/common/utils/answers'
import { useLatest } from '@/components/use-latest'
import { usePage } from '@/platform/screen'
import { type PointsSet, spoken } from './points-set'
import type { RedeemItem } from './records'

/** What the user has redeemed, as the store shows it over its goods. */
export function useRedeemRecords({ calls }: PointsSet) {
  const latest = useLatest()
  const open = ref(false)
  const rows = shallowRef<RedeemItem[]>([])

  async function load(): Promise<boolean> {
    const question = calls.SelShopRedeem<RedeemItem[]>({ method: 'get', data: { page: 1, pagenum: 10 } })
    const answer = await told(latest(spoken(question)), tip.showNoneMessage, tip.error)
    if (answer) rows.value = answer.data ?? []
    return Boolean(answer)
  }

  /** The order form sets it after a redemption: the records show at once, and are brought up to date. */
  const shown = computed({
    get: () => open.value,
    set(show) {
      open.value = show
      if (show) void load()
    },
  })

  async function show() {
    if (await load()) open.value = true
  }
  const hide = () => void (open.value = false)

  if (usePage<{ ispopup: string }>().parameters.ispopup === '1') shown.value = true
  return reactive({ rows, shown, show, hide })
}
