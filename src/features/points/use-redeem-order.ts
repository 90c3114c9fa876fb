import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { dataOf, listOf, sent } from '@/common/utils/answers'
import { readJson } from '@/common/utils/read-json'
import { surelyAdded, type Unheard } from '@/common/utils/surely-added'
import { tip } from '@/common/utils/tip'
import { type SavedAddress, whyNone } from '@/components/delivery-book/delivery-book'
import { times } from '@/components/goods/price'
import { useWholeList } from '@/components/paged-list/use-paged-list'
import {
  type PaymentOrder,
  type PaymentResult,
  settle,
  type Settlement,
  settlementOf,
  tellSettlement,
  usePayTypes,
} from '@/components/payment/payment'
import { checkPresent, useOnce } from '@/components/use-once'
import { useRecord } from '@/components/use-record'
import { ask } from '@/platform/overlay'
import { pages, usePage } from '@/platform/screen'
import { addressesOf } from './delivery-book'
import { type PointsSet, spoken } from './points-set'
import type { CommodityItem, RedeemItem } from './records'
import { useCompany } from './use-store-record'

export const ways = ['快递配送', '到公司自取'] as const

/** Kept with the page, also over a reload: nobody should pay twice without knowing. */
interface Doubts {
  /** The order of a payment that has begun, until its end is known. */
  unsure: string
  /** Points were to be taken, and no answer has come yet. */
  unheard: string
}

/** What the list of addresses hands back. */
export interface ChosenAddress {
  addressIndex: number
  address: SavedAddress
}

/** Turns something of a points store into something on its way to the user. */
export function useRedeemOrder(set: PointsSet) {
  const { calls, root } = set
  const page = usePage<{ id: string } & Doubts>()
  const way = ref(0)
  const count = ref(1)
  const company = useCompany(set)

  const commodity = useRecord(() => {
    const data = { id: page.parameters.id }
    const question = calls.SelOneShopCommodity<CommodityItem>({ method: 'get', data, message: '查询中...' })
    return dataOf(spoken(question))
  }, tip.showNoneMessage)
  const total = computed(() => times(commodity.data ?? {}, count.value))
  const paid = computed(() => total.value.paymentAmount > 0)

  const types = usePayTypes()
  const type = ref(0)
  watch(paid, is => is && types.load())

  // The receiver: an address of the list, known by its place there until the list has been read, and by
  // its id from then on, for places change.
  const book = addressesOf(set)
  const addresses = useWholeList(book.list, { refused: book.tell })
  const addressIndex = ref(0)
  const address = shallowRef<SavedAddress>()
  const noAddress = computed(() => whyNone(addresses) ?? '请填写收货地址')
  const typedPhone = ref<string>()
  const phone = computed({
    get: () => typedPhone.value ?? address.value?.telephone ?? '',
    set: text => (typedPhone.value = text),
  })
  watch(
    () => addresses.rows,
    rows => {
      const known = address.value?.id
      if (known !== undefined) addressIndex.value = rows.findIndex(({ id }) => id === known)
      address.value = rows[addressIndex.value]
      typedPhone.value ||= undefined
    },
  )

  function prevDateFun(chosen: ChosenAddress) {
    addressIndex.value = chosen.addressIndex
    address.value = chosen.address
  }

  void commodity.load()
  void company.load()
  page.onShow(addresses.reload)

  function less() {
    if (count.value > 1) count.value--
    else tip.showNoneMessage('已达到最小值')
  }

  const redeemSurely = surelyAdded(
    redeemed,
    ({ id }) => id,
    ({ commodityName }) => commodityName === commodity.data?.commodityName,
    readJson<Unheard<object>>(page.parameters.unheard),
  )

  function redeemed(): Promise<RedeemItem[]> {
    const data = { page: 1, pagenum: 10 }
    const question = calls.SelShopRedeem<RedeemItem[]>({ method: 'get', data, message: '创建订单中' })
    return listOf(spoken(question))
  }

  const redeem = useOnce(async () => {
    if (page.parameters.unsure) {
      const before = ended(await settlementOf(result()))
      if (before.state === 'paid') return finish()
      if (before.state === 'unknown') return
      tellSettlement(before)
    }
    // Nobody pays another price than the one that they read.
    await commodity.now()
    checkPresent(page)
    const { redeemPoints, paymentAmount } = total.value
    const cost = paid.value
      ? `本次需要支付${paymentAmount}元，确定支付？`
      : `本次需要扣减${redeemPoints}积分，确定兑换？`
    if (!(await ask({ title: '提示', content: cost }))) return
    if (way.value === 0 && !address.value) return tip.error(noAddress.value)
    if (!phone.value.trim()) return tip.error('请填写联系电话')
    if (!paid.value) {
      const data = wanted()
      const write = (unheard: Unheard<object>) => {
        page.remember({ unheard })
        return create(data)
      }
      await sent(redeemSurely(write, data), tip.showNoneMessage, tip.error)
      page.remember({ unheard: '' })
      return finish()
    }
    const payType = types.data?.[type.value]?.classCode
    const { state, text } = ended(await settle({ page, payType, prepare, result }))
    if (state === 'paid') return finish()
    if (state === 'unpaid') await ask({ title: '提示', content: `支付失败或支付取消\n${text}` })
  })

  function wanted() {
    const delivered = way.value === 0
    return {
      commodityId: commodity.data!.id,
      redeemNum: count.value,
      redeemType: way.value + 1,
      shippingTelephone: phone.value.trim(),
      addressId: delivered ? address.value!.id : undefined,
      pay_type: paid.value ? '1' : undefined,
    }
  }

  /** Answers with the number of the order. */
  function create(data = wanted()) {
    return calls.AddShopRedeem<string>({ data, message: '创建订单中' })
  }

  async function prepare(): Promise<PaymentOrder> {
    const { data: order_no } = await sent(create(), tip.showNoneMessage, tip.error)
    const question = calls.Redeemunifiedorder<PaymentOrder>({ data: { order_no }, message: '创建支付信息' })
    const { data: bill } = await sent(question, tip.showNoneMessage, tip.error)
    page.remember({ unsure: order_no })
    return bill
  }

  function result() {
    const data = { outTradeNo: page.parameters.unsure }
    return calls.Selweixinpay<PaymentResult | null>({ method: 'get', data, message: '支付结果查询中' })
  }

  function ended(settlement: Settlement): Settlement {
    if (settlement.state !== 'unknown') page.remember({ unsure: '' })
    return settlement
  }

  /** Back to the store, which shows what was redeemed; without one below, to wherever the user came from. */
  async function finish() {
    void tip.success('兑换成功')
    if (!(await page.inFront())) return true
    const stack = pages<{ ispopup: boolean }>()
    const stores = stack.filter(({ route }) => `/${route}` === `${root}/store/index`)
    const left = await page.back(stores.length ? stack.length - 1 - stack.indexOf(stores[0]!) : 1)
    for (const { page: store } of stores) if (store) store.ispopup = true
    return left
  }

  return reactive({
    commodity,
    total,
    paid,
    way,
    count,
    less,
    company,
    types,
    type,
    addresses,
    addressIndex,
    address,
    noAddress,
    phone,
    prevDateFun,
    redeem,
  })
}
