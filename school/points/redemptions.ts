import dayjs from 'dayjs'
import type { Office } from '../office/office'
import { type Call, type Operations, paged, refuse } from '../office/operation'
import type { Identity } from '../records/types'
import type { PointsAddresses } from './addresses'
import { forBoth } from './both'
import type { Commodities } from './commodities'
import type { Commodity } from './first-commodities'
import { firstRedemptions } from './first-redemptions'

interface Parcel {
  redeemType: 1 | 2
  shippingName: string
  shippingTelephone: string
  shippingAddress: string
}

interface Redemption extends Parcel {
  id: number
  orderNo: string
  buyer: Identity
  commodity: Commodity
  count: number
  redeemTime: string
  /** Held until its money is there; off when that did not come. */
  state: 'held' | 'settled' | 'off'
  /** 1 once the goods are on their way or wait at the company. */
  deliveryType: 0 | 1
  shippingDelivery?: string
  shippingNumber?: string
  shippingTime?: string
  shippingRemarks?: string
}

const company = { className: '学院路66号澄翊大厦一楼服务台', classCode: '057100000066' }

const minutesToPay = 60
const minutesToShip = 60
const news = 10

/** Points become things. Whoever also pays money for one has it held until the money is there. */
export class Redemptions {
  /** Newest first. */
  #redemptions: Redemption[] = []

  constructor(
    private readonly office: Office,
    private readonly commodities: Commodities,
    private readonly addresses: PointsAddresses,
  ) {
    for (const { buyer, name, minutesAgo, redeemType } of firstRedemptions(office)) {
      const commodity = commodities.all.find(one => one.name === name)!
      const [receiver] = addresses.of(office.directory.account(buyer.telephone)!)
      const parcel: Parcel = {
        redeemType,
        shippingName: buyer.userName,
        shippingTelephone: buyer.telephone,
        shippingAddress: redeemType === 1 && receiver ? receiver.address : company.className,
      }
      const time = this.#in(-minutesAgo)
      this.#settle(this.#write(buyer, commodity, 1, parcel, time), time)
    }
  }

  of({ token }: Identity): Redemption[] {
    return this.#settled(({ buyer }) => buyer.token === token)
  }

  readonly operations: Operations = forBoth({
    'Shop/Redeem/CompanyRedeem': () => company,
    'Shop/Redeem/AddShopRedeem': call => this.#redeem(call),
    'Shop/Redeem/unifiedorder': call => this.#bill(call),
    'Shop/Redeem/Selweixinpay': ({ identity, fields }) =>
      this.office.payments.result(this.#started(identity, fields.text('outTradeNo')).orderNo),
    'Shop/Redeem/SelShopRedeem': call =>
      paged(this.of(call.identity), call).records.map(({ id, redeemTime, commodity }) => ({
        id,
        redeemTime,
        commodityName: commodity.name,
      })),
    'Shop/Redeem/SelShopRedeemById': ({ identity, fields }) => {
      const id = fields.number('id')
      return shown(this.of(identity).find(one => one.id === id) ?? refuse('兑换记录不存在'))
    },
    'Shop/Redeem/SelNewShopRedeemList': ({ identity }) =>
      this.#settled(
        ({ buyer }) => buyer.schoolId === identity.schoolId && buyer.identity === identity.identity,
      )
        .slice(0, news)
        .map(({ buyer, commodity }) => ({ userName: called(buyer), commodityName: commodity.name })),
  })

  #settled(wanted: (redemption: Redemption) => boolean): Redemption[] {
    return this.#redemptions.filter(one => one.state === 'settled' && wanted(one))
  }

  #started({ token }: Identity, orderNo: string): Redemption {
    const found = this.#redemptions.find(one => one.orderNo === orderNo && one.buyer.token === token)
    return found ?? refuse('兑换订单不存在')
  }

  #redeem(call: Call): string {
    const { identity, fields } = call
    const commodity = this.commodities.find(identity, fields.number('commodityId'))
    const parcel = this.#parcel(call)
    const count = fields.number('redeemNum') ?? 0
    if (!Number.isInteger(count) || count < 1) refuse('请选择兑换数量')
    // Who tries again has given up the last time.
    for (const one of this.#redemptions.filter(({ buyer }) => buyer.token === identity.token)) this.#free(one)
    if (commodity.stock <= 0) refuse('库存不足')
    if (commodity.stock < count) refuse(`库存不足，仅剩${commodity.stock}件`)
    if (commodity.points * count > this.office.points.of(identity)) refuse('积分不足')

    const redemption = this.#write(identity, commodity, count, parcel, this.office.time())
    if (!commodity.money) this.#settle(redemption)
    else this.office.at(this.#in(minutesToPay), () => this.#free(redemption))
    return redemption.orderNo
  }

  #parcel({ account, fields }: Call): Parcel {
    const shippingTelephone = fields.text('shippingTelephone').trim()
    if (!shippingTelephone) refuse('请填写联系电话')
    if (fields.number('redeemType') === 2)
      return { redeemType: 2, shippingTelephone, shippingName: '', shippingAddress: company.className }
    const { userName, address } = this.addresses.find(account, fields.number('addressId'))
    if (!address.trim()) refuse('请先填写详细地址')
    return { redeemType: 1, shippingTelephone, shippingName: userName, shippingAddress: address }
  }

  #write(
    buyer: Identity,
    commodity: Commodity,
    count: number,
    parcel: Parcel,
    redeemTime: string,
  ): Redemption {
    const id = this.office.nextId()
    const redemption: Redemption = {
      id,
      orderNo: `JF${redeemTime.replace(/\D/g, '')}${id}`,
      buyer,
      commodity,
      count,
      redeemTime,
      state: 'held',
      deliveryType: 0,
      ...parcel,
    }
    commodity.stock -= count
    this.#redemptions.unshift(redemption)
    return redemption
  }

  #bill({ identity, fields }: Call) {
    const redemption = this.#started(identity, fields.text('order_no'))
    const { orderNo, commodity, count, state } = redemption
    if (state !== 'held') refuse(state === 'off' ? '订单已关闭，请重新兑换' : '订单已支付')
    return this.office.payments.present({
      orderNo,
      amount: commodity.money * count,
      subject: `积分商城：${commodity.name}`,
      paid: () => this.#paid(redemption),
      failed: () => this.#free(redemption),
    })
  }

  /** The points may have gone elsewhere since: then the money goes back. */
  #paid(redemption: Redemption): void {
    const { buyer, commodity, count, orderNo } = redemption
    if (commodity.points * count <= this.office.points.of(buyer)) return this.#settle(redemption)
    this.#free(redemption)
    this.office.payments.refund(orderNo, commodity.money * count, '积分不足')
  }

  #settle(redemption: Redemption, time = this.office.time()): void {
    const { buyer, commodity, count } = redemption
    const points = commodity.points * count
    if (points) this.office.points.add(buyer, -points, `积分兑换：${commodity.name}`, time)
    commodity.redeemed += count
    redemption.state = 'settled'
    const shippingTime = this.#in(minutesToShip, time)
    this.office.at(shippingTime, () => Object.assign(redemption, shipped(redemption), { shippingTime }))
  }

  /** What is not paid for goes back on the shelf, and can't be paid any more. */
  #free(redemption: Redemption): void {
    if (redemption.state !== 'held') return
    redemption.state = 'off'
    redemption.commodity.stock += redemption.count
    this.office.payments.close(redemption.orderNo)
  }

  #in(minutes: number, from = this.office.time()): string {
    return dayjs(from).add(minutes, 'minute').format('YYYY-MM-DD HH:mm:ss')
  }
}

function shipped({ id, orderNo, redeemType }: Redemption): Partial<Redemption> {
  return redeemType === 1
    ? { deliveryType: 1, shippingDelivery: '同城快递', shippingNumber: `TC${id}${orderNo.slice(2, 10)}` }
    : { deliveryType: 1, shippingRemarks: '已备好，工作日9:00至17:00凭预留电话领取' }
}

function shown({ buyer, commodity, count, state, orderNo, ...redemption }: Redemption) {
  return {
    ...redemption,
    commodityName: commodity.name,
    redeemNum: count,
    redeemPoints: commodity.points * count,
    redeemMoney: (commodity.money * count) / 100,
  }
}

/** Who has redeemed something is news; their whole name is not. */
const called = ({ userName, identity }: Identity) =>
  `${[...userName][0] ?? ''}${identity === 1 ? '老师' : '同学'}`
