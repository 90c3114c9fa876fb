import { computed, reactive } from 'vue'
import { dataOf, Missing, noData, reasonOf, sent } from '@/common/utils/answers'
import { tip } from '@/common/utils/tip'
import { settle, tellSettlement, wechatPay } from '@/components/payment/payment'
import { useOnce } from '@/components/use-once'
import { useRecord } from '@/components/use-record'
import { ask } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import { is, payDone, registerDone, trusteeshipApi } from './care'
import { timeToPay } from './time-to-pay'
import { useNow } from './use-now'

/** How long one reads what happened before the page moves on. */
const reading = 1000

/** An order with all that can be done to it, or before there is one, what it would be. */
export function useCareOrder() {
  const page = usePage<{ courseId: string; orderId: string; studentId: string; studentName: string }>()
  const { courseId, orderId } = page.parameters
  const now = useNow()
  let stay = () => {}

  const detail = useRecord(
    async () => {
      const { studentId } = page.parameters
      const found = await dataOf(
        courseId
          ? trusteeshipApi.truRegister({ id: courseId, studentId })
          : trusteeshipApi.truOrderDetail({ id: orderId }),
      ).catch(giveUp)
      if (!found.trusteeship) throw new Missing(noData, 'failed')
      return found
    },
    { refused: tip.showNoneMessage, failed: tip.error },
  )

  const order = computed(() => detail.data?.orderData ?? undefined)
  const child = computed(() => ({
    studentId: order.value?.studentId ?? page.parameters.studentId,
    studentName: order.value?.userName ?? page.parameters.studentName,
  }))
  const left = computed(() =>
    is(order.value?.orderStatus, 1) ? timeToPay(order.value!.createTime, now.value) : '',
  )

  /** There is nothing to do about a registration that can't be, or can't be any more. */
  function giveUp(problem: unknown): never {
    const { why } = reasonOf(problem)
    const isOff = why === 'refused' || (why !== 'interrupted' && !detail.data)
    // Somebody who is paying or registering is led on by that.
    if (courseId && isOff && !busy.value) stay = page.later(reading, () => void page.back())
    throw problem
  }

  const paying = useOnce(async () => {
    const { payMoney, trusteeship } = detail.data!
    if (!(await ask({ title: '提示', content: `本次需要支付${payMoney}元，确定支付？` }))) return
    const data = {
      id: trusteeship.id,
      payType: '1',
      mark: '澄翊智慧校园托管课程购买(App)',
      money: payMoney,
      studentId: child.value.studentId,
      outTradeNo: order.value?.outTradeNo,
    }
    const settlement = await settle({
      page,
      payType: wechatPay,
      prepare: async () => (await sent(trusteeshipApi.truWxPreOrder(data))).data,
      result: ({ orderNo }) => trusteeshipApi.truQueryOrder({ orderNo }),
    })
    tellSettlement(settlement)
    await page.pause(reading)
    await payDone(page)
    return true
  })

  const registering = useOnce(async () => {
    const { id } = detail.data!.trusteeship
    const { studentId } = child.value
    await sent(trusteeshipApi.truRegister2({ id, studentId }))
    void tip.success('操作成功')
    await page.pause(reading)
    await registerDone(page)
    return true
  })

  const cancelling = useOnce(async () => {
    await sent(trusteeshipApi.truCancelOrder({ id: order.value!.id }))
    await detail.load()
  })

  function proceed() {
    if (is(detail.data?.isStatus, 1)) return
    stay()
    return is(detail.data?.trusteeship.typeFlag, 1) ? paying.run() : registering.run()
  }

  page.onShow(detail.load)
  page.onPullDown(detail.load)

  const busy = computed(() => paying.busy || registering.busy || cancelling.busy)
  return reactive({ detail, order, child, left, busy, proceed, cancel: cancelling.run })
}
