import { computed, reactive, ref } from 'vue'
import { api } from '@/common/api/api'
import { answerTo, dataOf, sent } from '@/common/utils/answers'
import { today } from '@/common/utils/dates'
import { tip } from '@/common/utils/tip'
import { useWholeList } from '@/components/paged-list/use-paged-list'
import { useOnce } from '@/components/use-once'
import { useRecord } from '@/components/use-record'
import { endToast } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import { spoken } from './points-set'
import type { PointsAccount, RankingRow } from './records'
import { signStrip } from './sign-strip'

/** A teacher's points, the daily sign-in and the ranking: the service says which of them there are. */
export function useSignIn() {
  const page = usePage()
  const praised = ref(false)
  const tab = ref(0)
  /** Each one puts the ranking out of date. */
  const signIns = ref(0)
  const text = ref('')

  const account = useRecord(
    () => dataOf(api.mySelUser<PointsAccount>({ method: 'get', message: '查询中' })),
    tip.error,
  )
  const state = useRecord(async () => {
    const question = api.CheckSignToday<number>({ method: 'get', message: '查询中' })
    return Number((await answerTo(question)).data)
  }, tip.error)
  const signed = computed(() => Boolean(state.data))
  const streak = computed(() => Number(account.data?.SignIn ?? 0))
  const cells = computed(() => signStrip(streak.value, signed.value, today()))

  const ranking = useWholeList<RankingRow, { data: RankingRow[] | null; text?: string | null }>(
    () => {
      const data = { type: tab.value + 1 }
      return api.SelIntegralRanking({ method: 'get', data, message: '查询中' })
    },
    {
      of: () => [tab.value, signIns.value],
      key: () => undefined,
      take(data) {
        text.value = data.text ?? ''
        return data.data
      },
    },
  )

  async function load() {
    await account.load()
    if (Number(account.data?.isRank) === 1) void ranking.reload()
    if (Number(account.data?.isEnabled) === 1) void state.load()
  }
  page.onShow(load)

  const sign = useOnce(async () => {
    if (signed.value) return
    const question = api.Sign({ data: { day: streak.value }, message: '签到中...' })
    const { msg } = await sent(spoken(question), tip.showNoneMessage, tip.error)
    const said = tip.success(msg)
    signIns.value++
    void ranking.reload()
    if (!(await state.load()) || !(await account.load())) return
    await said
    endToast()
    praised.value = true
  })

  function showRanking(index: number) {
    tab.value = index
    void ranking.reload()
  }

  return reactive({ load, account, streak, cells, signed, sign, praised, ranking, text, tab, showRanking })
}
