import { api } from '@/common/api/api'
import { quietly } from '@/common/utils/answers'
import { tip } from '@/common/utils/tip'
import { whyNoWechat } from '@/common/utils/wechat'
import { pay, type PaymentOrder, type PaymentOutcome, paymentProviders } from '@/platform/wechat'

export type { PaymentOrder }

/**
 * The steps of a payment. Between them, each flow makes its order and says things in its own words:
 *
 *     const problem = await whyNoPayment()
 *     if (problem) return tip.error(problem)
 *     const order = await …                    // the service prepares it, as a `PaymentOrder`
 *     await payCovered(order)                  // or `pay(order)`, without a cover
 *     const result = await …                   // what the service says became of it
 *     if (tellResult(result)) …
 *
 * An order is in its true state only at the service: whatever `pay` says, ask there.
 */

/** A line of the dictionary "PAY_TYPE". */
export interface PayType {
  classCode: string
  className: string
  /** 1 is in use. */
  status: number
}

export const wechatPay = 'WX_PAY'

/** How people may pay, in the service's order; none when it can't be asked. There is no in-app purchase here. */
export async function payTypes(): Promise<PayType[]> {
  const asked = api.getLookUpClassInfo<PayType[] | null>({
    data: { parent_code: 'PAY_TYPE' },
    message: '加载中',
  })
  const types = (await quietly(asked))?.data ?? []
  return types.filter(({ classCode }) => classCode !== 'APPLE_PAY')
}

/** What to say when no payment can be made; nothing when WeChat Pay is at hand. Rejects when the phone can't tell. */
export async function whyNoPayment(classCode: string | undefined = wechatPay): Promise<string | undefined> {
  const providers = await paymentProviders()
  if (!providers.length) return whyNoWechat('没有合适的支付方式')
  return classCode === wechatPay && providers.includes('wxpay') ? undefined : '没有适合的支付方式'
}

export async function payCovered(order: PaymentOrder): Promise<PaymentOutcome> {
  tip.loading('进入支付')
  try {
    return await pay(order)
  } finally {
    tip.loaded()
  }
}

/** What the service heard from WeChat about an order. */
export interface PaymentResult {
  trade_state: string
  trade_state_desc: string
  return_code: string
  result_code: string
}

/** Says how it ended, and whether the money was paid. */
export function tellResult(result: PaymentResult, paidText = '支付成功'): boolean {
  const { trade_state, return_code, result_code } = result
  const paid = [trade_state, return_code, result_code].every(code => code === 'SUCCESS')
  if (paid) void tip.success(paidText)
  else tip.showNoneMessage(result.trade_state_desc)
  return paid
}
