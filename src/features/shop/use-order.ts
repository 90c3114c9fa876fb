import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { api } from '@/common/api/api'
import type { Id } from '@/common/types'
import { dataOf, listOf, Missing, noData, sent } from '@/common/utils/answers'
import { timeLeft } from '@/common/utils/date-tools'
import { readTime } from '@/common/utils/dates'
import { readJson } from '@/common/utils/read-json'
import { surelyAdded, type Unheard } from '@/common/utils/surely-added'
import { tip } from '@/common/utils/tip'
import type { ShopProduct } from '@/components/addShoppingCartMask/choice'
import { type SavedAddress, whyNone } from '@/components/delivery-book/delivery-book'
import { type FullPrice, money, type ShopPrice } from '@/components/goods/price'
import { useWholeList } from '@/components/paged-list/use-paged-list'
import { useEvery } from '@/components/use-every'
import { useOnce } from '@/components/use-once'
import { useRecord } from '@/components/use-record'
import { useUnsent } from '@/components/use-unsent'
import { usePage } from '@/platform/screen'
import { shopAddresses } from './delivery-book'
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
import type { CartOrder, ShopOrder } from './records'
import { useBalance } from './use-balance'

export const delivery = 0
const pickUp = 1

/** What it takes to pay an order. */
type Unpaid = Pick<ShopOrder, 'outTradeNo' | 'redeemMoney' | 'redeemPoints'>

interface Shown {
  lines: OrderLine[]
  total: FullPrice
}

interface Made {
  id: Id
  orderNo: string
}

/** What `wishOf` gives. */
interface Wished {
  wish: string
}

/** A new order as it went out: a reload may have taken the answer, and the service has made it. */
interface SentOrder extends Unheard<Wished> {
  way: number
  receiver: SavedAddress
  remarks: string
}

const wayOf = (order: ShopOrder | undefined) => (order?.redeemType === 2 ? pickUp : delivery)

const full = ({ redeemPoints, paymentAmount }: ShopPrice = {}): FullPrice => ({
  redeemPoints: Number(redeemPoints ?? 0),
  paymentAmount: money(paymentAmount),
})

/** An order, from the moment it is put together: the page that makes it shows it when one comes back unpaid. */
export function useOrder() {
  const page = usePage<{ id: string; product: string; cartProduct: string; unheard: string }>()
  const draft = draftOf(page.parameters)
  const unheard = readJson<SentOrder>(page.parameters.unheard)

  const orderId = ref<Id | undefined>(page.parameters.id)
  const remarks = ref(unheard?.remarks ?? '')
  const unsent = useUnsent(() => remarks.value)
  const left = ref('0')
  const counter = useRecord(() => dataOf(api.companyRedeem<{ className?: string }>({})), tip.error)
  const place = computed(() => counter.data?.className ?? '')

  const record = useRecord(async () => {
    if (orderId.value === undefined) throw new Missing(noData, 'failed')
    return dataOf(api.selShopOrderById<ShopOrder>({ data: { id: orderId.value } }))
  }, tip.error)
  const order = computed(() => record.data)
  /** Still to be settled: way and receiver can be changed. */
  const open = computed(() => !order.value || order.value.isType === unpaid)

  const chosenWay = ref(unheard?.way)
  const way = computed({
    get: () => (open.value ? chosenWay.value : undefined) ?? wayOf(order.value),
    set: chosen => (chosenWay.value = chosen),
  })

  /** Whom the user chose, or their first address. */
  const chosen = shallowRef(unheard?.receiver)
  const addresses = useWholeList(shopAddresses.list)
  watch(
    () => addresses.rows,
    rows => {
      // It may have been corrected or deleted just now; a list that has not come tells neither.
      const known = rows.find(({ id }) => id === chosen.value?.id)
      if (known || addresses.state === 'end') chosen.value = known ?? rows[0]
    },
  )
  const receiver = computed<SavedAddress | undefined>(() => {
    if (!order.value) return chosen.value
    const { redeemType, shippingName, shippingTelephone, shippingAddress } = order.value
    const userName = shippingName ?? undefined
    const telephone = shippingTelephone ?? undefined
    if (way.value === pickUp || redeemType !== 2)
      return { userName, telephone, address: shippingAddress ?? undefined }
    // A pick-up order keeps the place of its goods where others have the receiver's address.
    const known = [chosen.value, ...addresses.rows]
    return known.find(one => one?.userName === userName && one?.telephone === telephone) ?? chosen.value
  })
  const noReceiver = computed(() => (receiver.value ? undefined : whyNone(addresses)))

  const shown = computed<Shown | undefined>(() => {
    if (!order.value) return record.problem ? undefined : draft
    const { redeemPoints, redeemMoney } = order.value
    return {
      lines: linesOf(order.value),
      total: full({ redeemPoints, paymentAmount: redeemMoney }),
    }
  })
  const points = useBalance(() => shown.value?.total.redeemPoints ?? 0)

  const load = () => (orderId.value === undefined && draft ? undefined : record.load())
  page.onShow(() => {
    void load()
    void addresses.reload()
    void counter.load()
    void points.load()
  })
  page.onPullDown(load)
  watch(order, tick)
  useEvery(1000, tick)

  /** Once the time is over the last text stays. */
  function tick() {
    const end = order.value?.isType === unpaid && readTime(order.value.closingTime ?? '')
    if (end) left.value = timeLeft(end) ?? left.value
  }

  const changeReceiver = useOnce(async (given: SavedAddress | undefined) => {
    // Where nobody was chosen, it stays with whom it was for.
    if (!given) return
    if (orderId.value === undefined) return void (chosen.value = given)
    await sent(api.updateOrder({ data: { id: orderId.value, ...shippingOf(given) } }))
    chosen.value = given
    await record.load()
  })

  /** Nothing, and the user reads so, when that is not enough to reach somebody. */
  function shipping() {
    const { userName, telephone, address } = receiver.value ?? {}
    const needed = [userName, telephone, ...(way.value === delivery ? [address] : [])]
    if (receiver.value && needed.every(text => text?.trim())) return shippingOf(receiver.value)
    return tip.showNoneMessage(noReceiver.value ?? '请先完善收货人信息')
  }

  const submit = useOnce(async () => {
    if (points.lack) return points.tellLack()
    if (order.value) return (await settleWay(order.value)) && pay(order.value)
    // Made already, but it could not be shown.
    return orderId.value === undefined ? create() : record.load()
  })

  async function settleWay({ id, redeemType = 1 }: ShopOrder): Promise<boolean> {
    const wanted = way.value + 1
    if (wanted === redeemType) return true
    const receives = way.value === delivery ? shipping() : {}
    if (!receives) return false
    await sent(api.updateOrder({ data: { id, redeemType: wanted, ...receives } }))
    return true
  }

  function pay({ outTradeNo, redeemMoney, redeemPoints }: Unpaid) {
    const given = { orderNo: outTradeNo, price: redeemMoney, points: redeemPoints }
    return page.open('/pages/tab/shoppingMall/payDetail', given)
  }

  const make = surelyAdded(
    unpaidOrders,
    ({ id }) => id,
    (made, { wish }: Wished) => made.wish === wish,
    unheard,
  )

  async function create() {
    const receives = draft && shipping()
    if (!receives) return
    const data = {
      ...orderBody(draft.lines, draft.total),
      redeemType: way.value + 1,
      ...receives,
      ...(way.value === pickUp && { shippingAddress: place.value }),
      shippingRemarks: remarks.value || undefined,
    }
    const wish = wishOf(draft.lines, data)
    const write = (doubt: Unheard<Wished>) => {
      page.remember({
        unheard: { way: way.value, receiver: chosen.value, remarks: remarks.value, ...doubt },
      })
      return api.addShopOrder<Made>({ data, message: '创建订单中' })
    }
    const { data: made } = await sent(make(write, { wish }))
    if (!made) return tip.error('创建订单失败')
    // From now on the page shows this order, however it is opened again.
    orderId.value = made.id
    page.remember({ id: made.id, unheard: '' })
    unsent.settle()
    if (page.closed) return tip.showNoneMessage('订单已创建，请到订单列表支付')
    return pay({ ...data, outTradeNo: made.orderNo })
  }

  /** What was settled or cancelled elsewhere is not what the user waits for. */
  async function unpaidOrders(): Promise<(Made & Wished)[]> {
    const data = { page: 1, pageSize: 10 }
    const orders = await listOf(api.selShopOrder<ShopOrder[]>({ data, message: '创建订单中' }))
    return orders
      .filter(({ isType }) => isType === unpaid)
      .map(one => ({ id: one.id, orderNo: one.outTradeNo, wish: wishOf(linesOf(one), one) }))
  }

  return reactive({
    record,
    order,
    shown,
    open,
    way,
    receiver,
    noReceiver,
    addresses,
    remarks,
    place,
    points,
    left,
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
  const { schoolWxmpShopOrderDetailList: rows, currentPrice } = readJson<CartOrder>(cartProduct) ?? {}
  return rows?.length ? { lines: rows.map(lineOfCart), total: full(currentPrice) } : undefined
}
