import { computed, reactive, ref } from 'vue'
import { api, succeeded } from '@/common/api/api'
import { today } from '@/common/utils/dates'
import { tip } from '@/common/utils/tip'
import { told } from '@/common/utils/answers'
import { silently, usePagedList } from '@/components/paged-list/use-paged-list'
import { useLatest } from '@/components/use-latest'
import { useOnce } from '@/components/use-once'
import { dataOf } from '@/common/utils/answers'
import { useRecord } from '@/components/use-record'
import { usePage } from '@/platform/screen'
import { spoken } from './points-set'
import type { PointsAccount, RankingRow } from './records'
import { signStrip } from './sign-strip'

/** A teacher's points, the daily sign-in and the ranking: the service says which of them there are. */
export function useSignIn() {
  const page = usePage()
  const latest = useLatest()
  const opened = today()
  const signed = ref(false)
  const praised = ref(false)
  const tab = ref(0)
  /** Each one puts the ranking out of date. */
  const signIns = ref(0)
  const text = ref('')

  const account = useRecord(
    () => dataOf(api.mySelUser<PointsAccount>({ method: 'get', message: '查询中' })),
    tip.error,
  )
  const streak = computed(() => Number(account.data?.SignIn ?? 0))
  const cells = computed(() => signStrip(streak.value, signed.value, opened))

  const ranking = usePagedList<RankingRow, { data: RankingRow[] | null; text?: string | null }>(
    () => {
      const data = { type: tab.value + 1 }
      return api.SelIntegralRanking({ method: 'get', data, message: '查询中' })
    },
    {
      size: Infinity,
      of: () => [tab.value, signIns.value],
      key: ({ sort }) => sort,
      empty: silently,
      take(data) {
        text.value = data.text ?? ''
        return data.data
      },
    },
  )

  async function readToday(): Promise<boolean> {
    const question = api.CheckSignToday<number>({ method: 'get', message: '查询中' })
    const answer = await told(latest(question), tip.error)
    if (answer) signed.value = Number(answer.data) !== 0
    return Boolean(answer)
  }

  async function load() {
    await account.load()
    if (Number(account.data?.isRank) === 1) void ranking.reload()
    if (Number(account.data?.isEnabled) === 1) void readToday()
  }
  page.onShow(load)

  const sign = useOnce(async () => {
    if (signed.value) return
    const answer = await spoken(api.Sign({ data: { day: streak.value }, message: '签到中...' }))
    if (!succeeded(answer)) return tip.showNoneMessage(answer.msg)
    void tip.success(answer.msg)
    signIns.value++
    void ranking.reload()
    if (!(await readToday())) return
    const before = account.data
    await account.load()
    praised.value = account.data !== before
  })

  function showRanking(index: number) {
    tab.value = index
    void ranking.reload()
  }

  return reactive({ load, account, streak, cells, signed, sign, praised, ranking, text, tab, showRanking })
}
