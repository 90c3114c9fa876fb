import type { Office } from '../office/office'
import { type Call, type Operations, paged, refuse } from '../office/operation'
import type { Identity } from '../records/types'
import { forBoth } from './both'
import { classes, type Commodity, firstCommodities } from './first-commodities'

const picture = (name: string) => `/schoolApp/images/pushShopCommodity/teacher/${name}.png`

/** What the points stores have: one for the staff, one for the children. */
export class Commodities {
  readonly all: Commodity[]

  constructor(office: Office) {
    this.all = firstCommodities(office)
  }

  find({ identity }: Identity, id: number | undefined): Commodity {
    return this.#of(identity).find(one => one.id === id) ?? refuse('商品已下架')
  }

  #of(side: 1 | 2): Commodity[] {
    return this.all.filter(({ only = side }) => only === side)
  }

  readonly operations: Operations = {
    'api-Integral/Shop/Commodity/getType': ({ identity }) => identity.identity,
    ...forBoth({
      'Shop/Class/SelShopClass': () => classes,
      'Shop/Commodity/SelShopCommodity': call => this.#page(call),
      'Shop/Commodity/SelOneShopCommodity': ({ identity, fields }) =>
        shown(this.find(identity, fields.number('id'))),
      'Shop/Commodity/getPushShopCommodity': ({ identity }) => ({
        backgroundImageLongTop: picture('backgroundImageLongTop'),
        backgroundImageLong: picture('backgroundImageLong'),
        backgroundImageMoney: picture('backgroundImageMoney'),
        list: this.#of(identity.identity)
          .filter(({ promoted }) => promoted)
          .map(shown),
      }),
    }),
  }

  #page(call: Call) {
    const { identity, fields } = call
    const name = fields.text('name').trim()
    const classId = fields.number('classId')
    const found = this.#of(identity.identity).filter(
      one => one.name.includes(name) && (classId === undefined || one.classId === classId),
    )
    return paged(found, call).records.map(shown)
  }
}

function shown(commodity: Commodity) {
  const { id, name, remarks, points, money, reference, stock, redeemed, pictures } = commodity
  const attachmentList = pictures.map(fileUrl => ({ fileUrl }))
  return {
    id,
    commodityName: name,
    remarks,
    redeemPoints: points,
    paymentAmount: money / 100,
    referencePrice: reference,
    exchangeNum: redeemed,
    stockNum: stock,
    attachmentOne: attachmentList[0],
    attachmentList,
    attachmentDetailsList: attachmentList.slice(1),
    priceList: reference ? [{ title: '市场价', money: reference }] : [],
    pushTitle: '新品价',
    pushType: '件',
  }
}
