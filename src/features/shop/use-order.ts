import { computed, reactive, ref, shallowRef } from 'vue'
import { api, listOf, succeeded } from '@/common/api/api'
import type { Id } from '@/common/types'
import { timeLeft } from '@/common/utils/date-tools'
import { readTime } from '@/common/utils/dates'
import { readJson } from '@/common/utils/read-json'
import { tip } from '@/common/utils/tip'
import { told } from '@/common/utils/answers'
import type { ShopProduct } from '@/components/addShoppingCartMask/choice'
import { type FullPrice, money, type ShopPrice } from '@/components/goods/price'
import { useEvery } from '@/components/use-every'
import { useLatest } from '@/components/use-latest'
import { useOnce } from '@/components/use-once'
import { dataOf } from '@/common/utils/answers'
import { type LoadedRecord, useRecord } from '@/components/use-record'
import { useUnsent } from '@/components/use-unsent'
import { useWritten } from '@/components/use-written'
import { usePage } from '@/platform/screen'
import {
  lineOfCart,
  lineOfProduct,
  linesOf,
  type OrderLine,
  orderBody,
  shippingOf,
  unpaid,
  wishOf,
} from './order'
import type { CartOrder, ShopAddressItem, ShopOrder } from './records'
import { shopApi } from './shop-api'

export const delivery = 0
const pickUp = 1

type Unpaid = Pick<ShopOrder, 'outTradeNo' | 'redeemMoney' | 'redeemPoints'>

interface Shown {
  lines: OrderLine[]
  total: FullPrice
}

const wayOf = ({ redeemType }: ShopOrder) => (redeemType === 2 ? pickUp : delivery)

const full = ({ redeemPoints, paymentAmount }: ShopPrice = {}): FullPrice => ({
  redeemPoints: Number(redeemPoints ?? 0),
  paymentAmount: money(paymentAmount),
})

/** An order, from the moment it is put together: the page that makes it shows it when one comes back unpaid. */
export function useOrder() {
  /** `unheard`: the order was sent, but no answer came, and the service may have made it. */
  const page = usePage<{ id: string; product: string; cartProduct: string; unheard: string }>()
  const latestAddress = useLatest()
  const latestPlace = useLatest()
  const draft = draftOf(page.parameters)

  const orderId = ref<Id | undefined>(page.parameters.id)
  const way = ref(delivery)
  /** Whom the user chose, or their first address. */
  const receiver = shallowRef<ShopAddressItem>()
  const remarks = ref('')
  const unsent = useUnsent(() => remarks.value)
  const written = useWritten(() => {
    const { id, unheard } = page.parameters
    return !id && (remarks.value || unheard) ? { remarks: remarks.value, unheard } : undefined
  })
  if (written) {
    remarks.value = written.remarks
    page.remember({ unheard: written.unheard })
  }
  const place = ref('')
  const balance = ref(0)
  const left = ref('0')

  const record: LoadedRecord<ShopOrder> = useRecord(async () => {
    const former = record.data
    const order = await dataOf(api.selShopOrderById<ShopOrder | null>({ data: { id: orderId.value } }))
    // Whoever was about to change the way is still about to, back from their addresses.
    const changing = former && order.isType === unpaid && way.value !== wayOf(former)
    if (!changing) way.value = wayOf(order)
    tick(order)
    return order
  }, tip.error)

  const order = computed(() => record.data)
  /** Still to be settled: way and receiver can be changed. */
  const open = computed(() => !order.value || order.value.isType === unpaid)
  const stored = computed<ShopAddressItem | undefined>(() => {
    if (!order.value) return undefined
    const { shippingName, shippingTelephone, shippingAddress } = order.value
    return {
      userName: shippingName ?? undefined,
      telephone: shippingTelephone ?? undefined,
      address: shippingAddress ?? undefined,
    }
  })
  /** A pick-up order keeps the place of its goods where others have the receiver's address. */
  const shownReceiver = computed(() => {
    const own = order.value && (way.value === pickUp || order.value.redeemType !== 2)
    return own ? stored.value : receiver.value
  })
  const shown = computed<Shown | undefined>(() => {
    if (!order.value) return record.problem ? undefined : draft
    const { redeemPoints, redeemMoney } = order.value
    return {
      lines: linesOf(order.value),
      total: full({ redeemPoints, paymentAmount: redeemMoney }),
    }
  })
  const lacksPoints = computed(() => {
    const points = shown.value?.total.redeemPoints ?? 0
    return points > 0 && points > balance.value
  })

  page.onShow(() => {
    if (orderId.value !== undefined) void record.load()
    if (!receiver.value) void loadReceiver()
    void loadPlace()
    void loadBalance()
  })
  page.onPullDown(() => (orderId.value === undefined ? undefined : record.load()))
  useEvery(1000, () => tick(order.value))

  /** Once the time is over the last text stays. */
  function tick(counted: ShopOrder | undefined) {
    const end = counted?.isType === unpaid && readTime(counted.closingTime ?? '')
    if (end) left.value = timeLeft(end) ?? left.value
  }

  async function loadReceiver() {
    const answer = await told(latestAddress(api.selShopAddress<ShopAddressItem[] | null>({})), tip.error)
    receiver.value ??= answer?.data?.[0]
  }

  async function loadPlace() {
    const answer = await told(latestPlace(api.companyRedeem<{ className?: string } | null>({})), tip.error)
    if (answer) place.value = answer.data?.className ?? ''
  }

  async function loadBalance() {
    balance.value = (await shopApi.selIntegral()) ?? balance.value
  }

  const changeReceiver = useOnce(async (chosen: ShopAddressItem | undefined) => {
    if (orderId.value === undefined) {
      receiver.value = chosen
      return
    }
    if (!chosen) return
    const answer = await api.updateOrder({ data: { id: orderId.value, ...shippingOf(chosen) } })
    if (!succeeded(answer)) return tip.error(answer.msg)
    receiver.value = chosen
    await record.load()
  })

  function isReachable(who: ShopAddressItem | undefined): who is ShopAddressItem {
    const needed = [who?.userName, who?.telephone, ...(way.value === delivery ? [who?.address] : [])]
    if (needed.every(text => text?.trim())) return true
    tip.showNoneMessage('请先完善收货人信息')
    return false
  }

  const submit = useOnce(async () => {
    if (lacksPoints.value) return tip.error('积分不足')
    if (order.value) return (await settleWay(order.value)) && pay(order.value)
    // Made already, but it could not be shown.
    if (orderId.value !== undefined) return record.load()
    return create()
  })

  async function settleWay({ id, redeemType = 1 }: ShopOrder): Promise<boolean> {
    const wanted = way.value + 1
    if (wanted === redeemType) return true
    const who = shownReceiver.value
    if (way.value === delivery && !isReachable(who)) return false
    const shipping = way.value === delivery && who ? shippingOf(who) : {}
    const answer = await api.updateOrder({ data: { id, redeemType: wanted, ...shipping } })
    if (!succeeded(answer)) tip.error(answer.msg)
    return succeeded(answer)
  }

  function pay({ outTradeNo, redeemMoney, redeemPoints }: Unpaid) {
    const given = { orderNo: outTradeNo, price: redeemMoney, points: redeemPoints }
    return page.open('/pages/tab/shoppingMall/payDetail', given)
  }

  async function create() {
    const who = receiver.value
    if (!draft || !isReachable(who)) return
    const body = orderBody(draft.lines, draft.total)
    const shipping = { ...shippingOf(who), ...(way.value === pickUp && { shippingAddress: place.value }) }
    const data = {
      ...body,
      redeemType: way.value + 1,
      ...shipping,
      shippingRemarks: remarks.value || undefined,
    }
    const made = page.parameters.unheard ? await findMade(wishOf(draft.lines, data)) : undefined
    if (made) return payNew(made)
    const question = api.addShopOrder<{ id: Id; orderNo: string } | null>({ data, message: '创建订单中' })
    const answer = await told(question, tip.error, problem => {
      page.remember({ unheard: 1 })
      tip.error(problem)
    })
    if (!answer) return
    if (!answer.data) return tip.error('创建订单失败')
    const { id, orderNo } = answer.data
    const { redeemMoney, redeemPoints } = body
    return payNew({ id, outTradeNo: orderNo, redeemMoney, redeemPoints })
  }

  /** An unpaid order for just this, made by a call whose answer was lost. */
  async function findMade(wish: string): Promise<ShopOrder | undefined> {
    const data = { page: 1, pageSize: 10 }
    const answer = await api.selShopOrder<ShopOrder[] | null>({ data, message: '创建订单中' })
    if (!succeeded(answer)) throw answer.msg
    return listOf(answer)?.find(order => order.isType === unpaid && wishOf(linesOf(order), order) === wish)
  }

  /** From now on the page shows this order, however it is opened again. */
  function payNew({ id, ...order }: Unpaid & { id: Id }) {
    orderId.value = id
    page.remember({ id })
    unsent.settle()
    return pay(order)
  }

  return reactive({
    record,
    order,
    shown,
    open,
    way,
    receiver: shownReceiver,
    remarks,
    place,
    balance,
    left,
    lacksPoints,
    changeReceiver,
    submit,
  })
}

export type OrderState = ReturnType<typeof useOrder>

function draftOf({
  product,
  cartProduct,
}: Partial<Record<'product' | 'cartProduct', string>>): Shown | undefined {
  const one = readJson<ShopProduct>(product)
  if (one) return { lines: [lineOfProduct(one)], total: full(one.currentPrice) }
  const several = readJson<CartOrder>(cartProduct)
  return (
    several && {
      lines: several.schoolWxmpShopOrderDetailList.map(lineOfCart),
      total: full(several.currentPrice),
    }
  )
}
