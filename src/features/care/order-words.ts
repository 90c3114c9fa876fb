import { is } from './care'

interface OrderWords {
  /** In the list. */
  row: string
  title: string
  line: string
}

const words: Record<number, OrderWords> = {
  2: { row: '完成', title: '已完成', line: '订单已完成' },
  3: { row: '已取消', title: '已取消', line: '取消原因：用户主动取消' },
  4: { row: '已退款', title: '已退款', line: '退款原因：用户申请退课' },
}
const invalid = { title: '已失效', line: '失效原因：超时未支付' }

/** How an order stands; `left` is the time in which it can still be paid. */
export function orderWords(status: unknown, left: string): OrderWords {
  if (!is(status, 1)) return words[Number(status)] ?? { row: '失效', ...invalid }
  return left
    ? { row: '待付款', title: '待支付', line: `剩余支付时间：${left}订单自动取消` }
    : { row: '超时未付款', ...invalid }
}
