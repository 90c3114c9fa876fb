import { api, type ApiResponse } from '@/common/api/api'
import { dataOf, Missing, silently, told } from '@/common/utils/answers'
import { tip } from '@/common/utils/tip'
import { whyNoWechat } from '@/common/utils/wechat'
import type { Page } from '@/platform/screen'
import { pay, type PaymentOrder, paymentProviders } from '@/platform/wechat'
import { checkPresent } from '../use-once'
import { type LoadedRecord, useRecord } from '../use-record'

export type { PaymentOrder }

/** A line of the dictionary "PAY_TYPE". */
export interface PayType {
  classCode: string
  className: string
  /** 1 is in use. */
  status: number
}

export const wechatPay = 'WX_PAY'

/** How people may pay, in the service's order. There is no in-app purchase here. */
export function usePayTypes(): LoadedRecord<PayType[]> {
  return useRecord(async () => {
    const data = { parent_code: 'PAY_TYPE' }
    const types = await dataOf(api.getLookUpClassInfo<PayType[]>({ data, message: '加载中' }))
    return types.filter(({ classCode }) => classCode !== 'APPLE_PAY')
  }, silently)
}

/** What the service heard from WeChat about an order. */
export interface PaymentResult {
  trade_state: string
  trade_state_desc: string
  return_code: string
  result_code: string
}

/** How a payment stands. While it is `unknown`, the user has read why. */
export interface Settlement {
  state: 'paid' | 'unpaid' | 'unknown'
  /** The service's words for it. */
  text: string
}

interface Payment<O extends PaymentOrder> {
  page: Page
  /** Its `classCode`; nothing was chosen while the ways to pay have not come. */
  payType: string | undefined
  /** The order as the service makes it ready; nothing when there is nothing to pay any more. */
  prepare(): Promise<O | undefined>
  /** Asks the service what became of it. */
  result(order: O): Promise<ApiResponse<PaymentResult | null>>
}

/**
 * The way of every payment, within `useOnce`: where nobody can pay, the action ends there and the user reads
 * why. Pages say how it has ended, and move on.
 *
 *     const { state } = await settle({
 *       page,
 *       payType: wechatPay,
 *       prepare: async () => (await sent(api.createBill({ data: { orderNo } }))).data,
 *       result: () => api.selweixinpay({ data: { orderNo } }),
 *     })
 */
export async function settle<O extends PaymentOrder>(payment: Payment<O>): Promise<Settlement> {
  const problem = await coveredByTip('获取支付信息', whyNoPayment(payment.payType ?? ''))
  if (problem) throw new Missing(problem, 'failed')
  const order = await payment.prepare()
  if (!order) return { state: 'unpaid', text: '' }
  checkPresent(payment.page, '没有支付')
  await coveredByTip('进入支付', pay(order))
  return settlementOf(payment.result(order))
}

/** An order is in its true state only at the service, whatever the phone has heard. */
export async function settlementOf(
  question: Promise<ApiResponse<PaymentResult | null>>,
): Promise<Settlement> {
  const result = (await told(question, tip.error))?.data
  if (!result) return { state: 'unknown', text: '' }
  const { trade_state, return_code, result_code, trade_state_desc } = result
  const paid = [trade_state, return_code, result_code].every(code => code === 'SUCCESS')
  return { state: paid ? 'paid' : 'unpaid', text: trade_state_desc }
}

/** In passing, for pages that move on in any case. */
export function tellSettlement({ state, text }: Settlement): void {
  if (state === 'paid') void tip.success('支付成功')
  else tip.showNoneMessage(text)
}

export async function whyNoPayment(classCode: string | undefined = wechatPay): Promise<string | undefined> {
  const providers = await paymentProviders()
  if (!providers.length) return whyNoWechat('没有合适的支付方式')
  return classCode === wechatPay && providers.includes('wxpay') ? undefined : '没有适合的支付方式'
}

/** By the one cover that the cashier can take away before it asks. */
async function coveredByTip<T>(text: string, task: Promise<T>): Promise<T> {
  tip.loading(text)
  try {
    return await task
  } finally {
    tip.loaded()
  }
}
