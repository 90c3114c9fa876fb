import { formCalls } from '@/common/api/form-calls'
import { choose } from '@/platform/overlay'
import type { PaymentOrder, PaymentOutcome } from '@/platform/wechat'
import { answerTo, quietly, reasonOf } from './answers'
import { tip } from './tip'

interface Bill {
  subject: string
  /** In yuan. */
  money: number
}

/** The platform has none of these. */
const till = formCalls({ bill: 'cashier/bill', pay: 'cashier/pay' })

/** Plays WeChat's part where there is none: the local school takes the money, or does not. */
export async function cashier({ prepayid }: PaymentOrder): Promise<PaymentOutcome> {
  const bill = await quietly(till.bill<Bill>({ data: { prepayid } }))
  // WeChat would stand before the app, and before whatever covers it.
  tip.loaded()
  if (!bill) return 'failed'
  const { subject, money } = bill.data
  const chosen = await choose([`微信支付 ￥${money}`, '余额不足，支付失败'], subject)
  if (chosen < 0) return 'cancelled'
  const enough = chosen === 0
  return answerTo(till.pay({ data: { prepayid, enough }, message: '支付中' })).then(
    () => 'paid',
    problem => (reasonOf(problem).why === 'refused' ? 'failed' : 'unknown'),
  )
}
