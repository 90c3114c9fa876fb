import { computed, reactive, ref, shallowRef } from 'vue'
import { listOf } from '@/common/api/api'
import { tip } from '@/common/utils/tip'
import { told } from '@/common/utils/answers'
import { whyNoWechat } from '@/common/utils/wechat'
import { times } from '@/components/goods/price'
import {
  type PaymentOrder,
  type PaymentResult,
  type PayType,
  payTypes,
  tellResult,
  wechatPay,
} from '@/components/payment/payment'
import { useLatest } from '@/components/use-latest'
import { useOnce } from '@/components/use-once'
import { dataOf } from '@/common/utils/answers'
import { useRecord } from '@/components/use-record'
import { useWritten } from '@/components/use-written'
import { ask } from '@/platform/overlay'
import { pages, usePage } from '@/platform/screen'
import { pay, paymentProviders } from '@/platform/wechat'
import { type PointsSet, spoken } from './points-set'
import type { CommodityItem, CompanyItem, StoreAddressItem } from './records'

export const ways = ['快递配送', '到公司自取'] as const
const overlay = { method: 'get', message: '查询中...' }

/** Kept with the page, also over a reload: nobody should pay twice without knowing. */
interface Doubts {
  /** The order of a payment of which the phone has not heard the end: the service is asked first. */
  unsure?: string
  /** Points were to be taken, but no answer came. */
  unheard?: string
}

/** Turns something of a points store into something on its way to the user. */
export function useRedeemOrder({ calls, root }: PointsSet) {
  const page = usePage<{ id: string } & Doubts>()
  const latest = useLatest()
  const way = ref(0)
  const count = ref(1)
  const company = shallowRef<CompanyItem | null>()
  const types = shallowRef<PayType[]>([])
  const type = ref(0)

  const commodity = useRecord(() => {
    const { id } = page.parameters
    return dataOf(spoken(calls.SelOneShopCommodity<CommodityItem>({ ...overlay, data: { id } })))
  }, tip.showNoneMessage)
  const total = computed(() => times(commodity.data ?? {}, count.value))
  const paid = computed(() => total.value.paymentAmount > 0)

  // The receiver: an address of the list, known by its place there until the list has been read, and by
  // its id from then on, for places change.
  const addressIndex = ref(0)
  const address = shallowRef<StoreAddressItem>()
  const typedPhone = ref<string>()
  const phone = computed({
    get: () => typedPhone.value ?? address.value?.telephone ?? '',
    set: text => (typedPhone.value = text),
  })

  const written = useWritten(() => {
    const { unsure, unheard } = page.parameters
    return way.value || count.value > 1 || addressIndex.value || typedPhone.value || unsure || unheard
      ? {
          way: way.value,
          count: count.value,
          addressIndex: addressIndex.value,
          address: address.value,
          phone: typedPhone.value,
          unsure,
          unheard,
        }
      : undefined
  })
  if (written) {
    way.value = written.way
    count.value = written.count
    addressIndex.value = written.addressIndex
    address.value = written.address
    typedPhone.value = written.phone
    page.remember({ unsure: written.unsure, unheard: written.unheard })
  }

  function prevDateFun(chosen?: { addressIndex: number }) {
    if (!chosen) return
    addressIndex.value = chosen.addressIndex
    address.value = undefined
  }

  async function loadAddresses() {
    const question = spoken(calls.SelShopAddress<StoreAddressItem[]>(overlay))
    const answer = await told(latest(question), tip.showNoneMessage, tip.error)
    if (!answer) return
    const rows = listOf(answer) ?? []
    const known = address.value?.id
    if (known !== undefined) addressIndex.value = rows.findIndex(({ id }) => id === known)
    address.value = rows[addressIndex.value]
    typedPhone.value ||= undefined
  }

  async function loadCompany() {
    try {
      company.value = (
        await calls.CompanyRedeem<CompanyItem | null>({ method: 'get', message: '查询中' })
      ).data
    } catch (problem) {
      tip.error(problem)
    }
  }

  async function load() {
    await commodity.load()
    if (commodity.data) types.value = await payTypes()
  }

  void load()
  void loadCompany()
  page.onShow(loadAddresses)

  function less() {
    if (count.value > 1) count.value--
    else tip.showNoneMessage('已达到最小值')
  }

  const redeem = useOnce(async () => {
    const { unsure, unheard } = page.parameters
    if (unsure) {
      const settled = await isSettled(unsure)
      if (settled !== false) return settled && finish()
    }
    if (!paid.value) {
      const doubt = unheard ? '上次兑换没有收到结果，可能已经成功，请先查看兑换记录。' : ''
      const content = `${doubt}本次需要扣减${total.value.redeemPoints}积分，确定兑换？`
      return (await ask({ title: '提示', content })) && Boolean(await create()) && finish()
    }
    const content = `本次需要支付${total.value.paymentAmount}元，确定支付？`
    if (!(await ask({ title: '提示', content })) || !(await canPay())) return
    const orderNo = (await create())?.data
    return orderNo !== undefined && (await payFor(orderNo)) && finish()
  })

  async function canPay(): Promise<boolean> {
    if (!types.value.length) types.value = await payTypes()
    const providers = await paymentProviders().catch(() => undefined)
    if (!providers) tip.error('获取支付通道失败')
    else if (!providers.length) tip.showNoneMessage(whyNoWechat('没有适合的支付方式'))
    else if (types.value[type.value]?.classCode !== wechatPay || !providers.includes('wxpay'))
      tip.error('没有适合的支付方式')
    else return true
    return false
  }

  /** Answers with the number of the order. */
  async function create() {
    const delivered = way.value === 0
    if (delivered && !address.value) return tip.error('请填写收货地址')
    if (!phone.value.trim()) return tip.error('请填写联系电话')
    const data = {
      commodityId: commodity.data!.id,
      redeemNum: count.value,
      redeemType: way.value + 1,
      shippingTelephone: phone.value.trim(),
      addressId: delivered ? address.value!.id : undefined,
      pay_type: paid.value ? '1' : undefined,
    }
    const question = calls.AddShopRedeem<string>({ data, message: '创建订单中' })
    return told(question, tip.showNoneMessage, problem => {
      if (!paid.value) page.remember({ unheard: 1 })
      tip.error(problem)
    })
  }

  async function payFor(orderNo: string): Promise<boolean | undefined> {
    if (page.closed) return
    const question = calls.Redeemunifiedorder<PaymentOrder>({
      data: { order_no: orderNo },
      message: '创建支付信息',
    })
    const bill = await told(question, tip.showNoneMessage, tip.error)
    if (!bill || page.closed) return
    const outcome = await pay(bill.data)
    if (outcome === 'failed' || outcome === 'cancelled')
      return void (await ask({ title: '提示', content: '支付失败或支付取消' }))
    return isSettled(orderNo)
  }

  /** Nothing when the service can't be asked. */
  async function isSettled(orderNo: string): Promise<boolean | undefined> {
    page.remember({ unsure: orderNo })
    const question = calls.Selweixinpay<PaymentResult | null>({
      method: 'get',
      data: { outTradeNo: orderNo },
      message: '支付结果查询中',
    })
    const answer = await told(question, tip.error)
    if (!answer?.data) return
    page.remember({ unsure: '' })
    return tellResult(answer.data)
  }

  /** Back to the store, which shows what was redeemed; without one below, to wherever the user came from. */
  async function finish() {
    if (!(await page.inFront())) return true
    void tip.success('兑换成功')
    const stack = pages<{ ispopup: boolean }>()
    const stores = stack.filter(({ route }) => `/${route}` === `${root}/store/index`)
    const left = await page.back(stores.length ? stack.length - 1 - stack.indexOf(stores[0]!) : 1)
    for (const { page: store } of stores) if (store) store.ispopup = true
    return left
  }

  return reactive({
    commodity,
    load,
    total,
    paid,
    way,
    count,
    less,
    company,
    types,
    type,
    addressIndex,
    address,
    phone,
    prevDateFun,
    redeem,
  })
}
