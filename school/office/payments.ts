import { randomUUID } from 'node:crypto'
import type { Ground } from './ground'
import { refuse, type Operations } from './operation'

interface NewBill {
  /** The payer asks for the result by it. */
  orderNo: string
  /** In fen. */
  amount: number
  subject: string
  /** Called once, when the money is there. */
  paid(): void
  /** The payment has ended without the money. */
  failed?(): void
}

interface Bill extends NewBill {
  prepayid: string
  state: keyof typeof descriptions
  /** Why the money went back, where its payer can't know. */
  reason?: string
}

const descriptions = {
  SUCCESS: '支付成功',
  NOTPAY: '订单未支付',
  PAYERROR: '支付失败，请重新支付',
  CLOSED: '订单已关闭',
  REFUND: '订单已退款',
}

/** The payment service: takes money for whoever presents a bill, and knows what became of it. */
export class Payments {
  readonly #bills = new Map<string, Bill>()

  constructor(private readonly ground: Ground) {}

  /**
   * What the app hands to WeChat Pay. Presented again, an unpaid order gets a new bill in place of the
   * old one, so that nobody pays it twice.
   */
  present(bill: NewBill) {
    if (this.isPaid(bill.orderNo)) refuse('订单已支付')
    const prepayid = `wx${randomUUID().replaceAll('-', '')}`
    this.#bills.set(bill.orderNo, { ...bill, prepayid, state: 'NOTPAY' })
    return {
      appid: 'wx-local-school',
      partnerid: '1900000109',
      prepayid,
      package: 'Sign=WXPay',
      noncestr: randomUUID().replaceAll('-', ''),
      timestamp: String(Math.trunc(this.ground.now().getTime() / 1000)),
      sign: randomUUID().replaceAll('-', '').toUpperCase(),
    }
  }

  isPaid(orderNo: string): boolean {
    return this.#bills.get(orderNo)?.state === 'SUCCESS'
  }

  /** The order is off: its bill can no longer be paid. */
  close(orderNo: string): void {
    const bill = this.#bills.get(orderNo)
    if (bill && bill.state !== 'SUCCESS') bill.state = 'CLOSED'
  }

  refund(orderNo: string, amount: number, reason?: string): void {
    const bill = this.#bills.get(orderNo)
    if (bill) Object.assign(bill, { state: 'REFUND', reason })
    this.ground.print(`微信退款 ￥${amount / 100} ${orderNo}`)
  }

  /** The answer to "what became of it?". */
  result(orderNo: string) {
    const { state, reason } = this.#bills.get(orderNo) ?? refuse('没有找到支付信息')
    return {
      trade_state: state,
      trade_state_desc: [reason, descriptions[state]].filter(Boolean).join('，'),
      return_code: 'SUCCESS',
      result_code: 'SUCCESS',
    }
  }

  /** Where there is no WeChat, its part is played at the cashier's. */
  readonly operations: Operations = {
    'cashier/bill': ({ fields }) => {
      const { subject, amount } = this.#open(fields.text('prepayid'))
      return { subject, money: amount / 100 }
    },
    'cashier/pay': ({ fields }) => {
      const bill = this.#open(fields.text('prepayid'))
      if (!fields.flag('enough')) {
        bill.state = 'PAYERROR'
        bill.failed?.()
        refuse('余额不足')
      }
      bill.state = 'SUCCESS'
      this.ground.print(`微信支付 ￥${bill.amount / 100} ${bill.subject} ${bill.orderNo}`)
      bill.paid()
    },
  }

  #open(prepayid: string): Bill {
    const bill = [...this.#bills.values()].find(one => one.prepayid === prepayid)
    if (!bill || bill.state === 'CLOSED') return refuse('订单已关闭')
    return bill.state === 'SUCCESS' || bill.state === 'REFUND' ? refuse('订单已支付') : bill
  }
}
