import { computed, reactive, ref, watch } from 'vue'
import type { Id } from '@/common/types'
import { answerTo, sent } from '@/common/utils/answers'
import { today } from '@/common/utils/dates'
import { readJson } from '@/common/utils/read-json'
import { tip } from '@/common/utils/tip'
import { useWholeList } from '@/components/paged-list/use-paged-list'
import { checkPresent, useOnce } from '@/components/use-once'
import { useRecord } from '@/components/use-record'
import { usePage } from '@/platform/screen'
import { is, trusteeshipApi } from './care'

/** So long the payment service needs to know of a refund. */
const untilKnown = 1000

const refundTexts: Record<string, string> = {
  SUCCESS: '退款成功',
  CLOSED: '退款关闭',
  PROCESSING: '退款处理中',
  ABNORMAL: '退款异常',
}

/** Takes a child out of a course from a day on. `done` is called when the service has agreed. */
export function useDropOut(studentId: string | undefined, done: () => unknown) {
  const page = usePage()
  const courses = useWholeList(() => trusteeshipApi.truRefundCourse({ studentId }))
  const chosenId = ref<Id>()
  const chosen = computed(() => courses.rows.find(({ id }) => id === chosenId.value) ?? courses.rows[0])
  const date = ref('')
  const question = () => ({ refundDate: date.value, id: chosen.value?.id })
  const answer = useRecord(
    async () => {
      const asked = question()
      if (!asked.id || !asked.refundDate) return undefined
      return { ...asked, amount: Number((await answerTo(trusteeshipApi.truRefundAmount(asked))).data) }
    },
    { of: question, refused: tip.error },
  )
  /** What goes back for this course from this day on; nothing until the service has said it. */
  const amount = computed(() => {
    const { id, refundDate } = question()
    return answer.data?.id === id && answer.data?.refundDate === refundDate ? answer.data?.amount : undefined
  })

  // The next course must not go with the one that has just been left.
  watch(chosen, (_, before) => {
    if (before && !courses.rows.some(({ id }) => id === before.id)) date.value = ''
  })
  watch(question, () => void answer.load())

  function pickDate(picked: string) {
    const day = picked.slice(0, 10)
    if (day <= today()) return tip.showNoneMessage('退课时间不能小于当前时间')
    date.value = day
  }

  const leaving = useOnce(async () => {
    if (!chosen.value) return
    if (!date.value) return tip.error('请选择退课时间')
    const { id, typeFlag } = chosen.value
    const fields = { refundDate: date.value, id, studentId }
    if (is(typeFlag, 1)) return refund(fields)
    await sent(trusteeshipApi.truRefund2(fields))
    chosenId.value = undefined
    date.value = ''
    await done()
  })

  async function refund(fields: { refundDate: string; id: Id; studentId?: string }) {
    // Nobody agrees to a sum that was never shown.
    if (amount.value === undefined) {
      await answer.load()
      return checkPresent(page)
    }
    const { outRefundNo } = (await sent(trusteeshipApi.truRefund({ ...fields, money: amount.value }))).data
    await page.pause(untilKnown)
    const known = await sent(trusteeshipApi.truQueryRefund({ outRefundNo }))
    const status = readJson<{ status: string }>(known.data)?.status ?? ''
    const text = refundTexts[status]
    if (status === 'SUCCESS') void tip.success(text!)
    else tip.showNoneMessage(text)
    await done()
  }

  const choose = (id: Id) => (chosenId.value = id)

  return reactive({ courses, chosen, date, amount, leaving, pickDate, choose })
}
