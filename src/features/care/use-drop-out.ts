import { computed, reactive, ref, watch } from 'vue'
import { today } from '@/common/utils/dates'
import { readJson } from '@/common/utils/read-json'
import { tip } from '@/common/utils/tip'
import { told } from '@/common/utils/answers'
import type { Id } from '@/common/types'
import { useWholeList } from '@/components/paged-list/use-paged-list'
import { useLatest } from '@/components/use-latest'
import { useOnce } from '@/components/use-once'
import { usePage } from '@/platform/screen'
import { type CareRefundCourse, is, trusteeshipApi } from './care'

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
  const latest = useLatest()
  const courses = useWholeList(() => trusteeshipApi.truRefundCourse({ studentId }))
  const chosenId = ref<Id>()
  const chosen = computed(() => courses.rows.find(({ id }) => id === chosenId.value) ?? courses.rows[0])
  const date = ref('')
  /** What goes back for this course from this day on; nothing until the service has said it. */
  const amount = ref<number>()

  watch([() => chosen.value?.id, date], askAmount)

  async function askAmount() {
    amount.value = undefined
    const id = chosen.value?.id
    if (id === undefined || !date.value) return void latest(Promise.resolve())
    const asked = latest(trusteeshipApi.truRefundAmount({ refundDate: date.value, id }))
    const answer = await told(asked, tip.error)
    if (answer) amount.value = Number(answer.data)
  }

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
    if (!(await told(trusteeshipApi.truRefund2(fields), tip.error))) return lookAgain(id)
    chosenId.value = undefined
    date.value = ''
    await done()
  })

  /** It may have arrived, though no answer came back. The next tap must not drop the course that is ticked then. */
  async function lookAgain(id: Id) {
    await courses.reload()
    if (chosen.value?.id !== id) date.value = ''
  }

  async function refund(fields: { refundDate: string; id: Id; studentId?: string }) {
    // Nobody agrees to a sum that was never shown.
    if (amount.value === undefined) return askAmount()
    const accepted = await told(trusteeshipApi.truRefund({ ...fields, money: amount.value }), tip.error)
    if (!accepted) return lookAgain(fields.id)
    await page.pause(untilKnown)
    const { outRefundNo } = accepted.data
    const answer = await told(trusteeshipApi.truQueryRefund({ outRefundNo }), tip.error)
    if (!answer) return lookAgain(fields.id)
    const status = readJson<{ status: string }>(answer.data)?.status ?? ''
    const text = refundTexts[status]
    if (status === 'SUCCESS') void tip.success(text!)
    else tip.showNoneMessage(text)
    await done()
  }

  const textOf = ({ trusteeshipName }: CareRefundCourse) => trusteeshipName
  const choose = (id: Id) => (chosenId.value = id)

  return reactive({ courses, chosen, date, amount, leaving, pickDate, choose, textOf })
}
