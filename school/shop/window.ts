/*
 * Holds the one list of products that cart and orders also work on, and answers the app's
 * questions about it: shelves, search, news, details and prices. Lists are filtered and sorted
 * into new arrays, cut to the page asked for and turned into rows at the very end, so stock and
 * sales are those of the moment.
 */
import dayjs from 'dayjs'
import type { Office } from '../office/office'
import { paged, refuse, type Call, type Operations } from '../office/operation'
import { firstProducts, tabs } from './first-products'
import { valuesOf, priceOf, yuan, type Product } from './goods'

/**
 * Dates are text of fixed width with the year first, so comparing them as text puts them in order
 * of time.
 */
const newest = (a: Product, b: Product) => b.listed.localeCompare(a.listed)
const bestSold = (a: Product, b: Product) => b.sold - a.sold

const orders: Record<string, (a: Product, b: Product) => number> = {
  price_asc: (a, b) => a.price.money - b.price.money,
  price_desc: (a, b) => b.price.money - a.price.money,
  points_asc: (a, b) => a.price.points - b.price.points,
  points_desc: (a, b) => b.price.points - a.price.points,
  time_asc: (a, b) => -newest(a, b),
  time_desc: newest,
}

const newDays = 30

/** What the shop has, and how it shows it. */
export class ShopWindow {
  readonly products: Product[]

  constructor(private readonly office: Office) {
    this.products = firstProducts(office)
  }

  product(id: number | string | undefined): Product {
    // Compared as text because ids arrive as numbers or strings. A missing id becomes 'undefined',
    // matches nothing and is refused.
    return this.products.find(product => String(product.id) === String(id)) ?? refuse('商品已下架')
  }

  readonly operations: Operations = {
    'shop/tab/SelShopTab': () => tabs,
    'shop/product/SelShopProduct': call => {
      const tab = call.fields.number('tabId')
      const [recommended] = tabs
      const all = this.products.filter(product => tab === recommended.id || product.tab === tab)
      // toSorted leaves the shelf's own order alone, on which the sections below rely. Products
      // that sold equally well keep that order.
      const normal = { productList: this.#page(call, all.toSorted(bestSold)) }
      return tab === recommended.id ? { normal, ...this.#sections() } : { normal }
    },
    'shop/product/SelShopProduct2': call => {
      const name = call.fields.text('productName').trim().toLowerCase()
      // An order that isn't in the table falls back to the best sold, and an empty name is
      // contained in every name, so a blank search lists everything.
      const order = orders[call.fields.text('orderType')] ?? bestSold
      const found = this.products.filter(product => product.name.toLowerCase().includes(name))
      return { productList: this.#page(call, found.toSorted(order)) }
    },
    'shop/product/selNewProduct': call => ({ productList: this.#page(call, this.#news()) }),
    'shop/product/SelOneShopProduct': ({ fields }) => {
      const product = this.product(fields.number('id'))
      const { attachmentOne, ...row } = rowOf(product)
      return {
        ...row,
        attachmentList: product.pictures.map(fileUrl => ({ fileUrl })),
        address: product.delivery,
        service: product.service,
        shopTypeList: typesOf(product),
      }
    },
    'shop/product/SelShopType': ({ fields }) => typesOf(this.product(fields.number('productId'))),
    'shop/product/selShopProductPrice': ({ fields }) => {
      const product = this.product(fields.number('productId'))
      const values = valuesOf(product, fields.list('detailIds'))
      // The price of one piece with its extras: a shirt of 6890 fen in size 150 adds 500 and is
      // shown as 73.9.
      const { points, money } = priceOf({ product, values, count: 1 })
      return { redeemPoints: points, price: yuan(money) }
    },
    'shop/product/SelIntegral': ({ identity }) => this.office.points.of(identity),
  }

  #page(call: Call, products: Product[]) {
    return paged(products, call).records.map(rowOf)
  }

  #news(): Product[] {
    // A date without a time sorts before the same date with one: '2026-08-31 09:00:00' comes after
    // '2026-08-31'. Products listed exactly 30 days ago are therefore still new.
    const since = dayjs(this.office.now()).subtract(newDays, 'day').format('YYYY-MM-DD')
    return this.products.filter(({ listed }) => listed > since).toSorted(newest)
  }

  #sections() {
    // Takes matches in shelf order, so renaming or moving a product can change what the sections
    // show. A word that matches nothing leaves no gap in the four columns. There the first
    // reference price, if there is one, is spread into the row itself.
    const named = (name: string) => this.products.filter(product => product.name.includes(name)).map(rowOf)
    const forPoints = this.products.filter(({ price }) => !price.money).toSorted(bestSold)
    return {
      carousel: { moduleName: '新品上市', productList: this.#news().slice(0, 5).map(rowOf) },
      two_columns: [
        { moduleName: '积分兑换', comment: '不花钱', productList: forPoints.slice(0, 2).map(rowOf) },
        { moduleName: '校服专区', productList: named('校服').slice(0, 2) },
      ],
      four_columns: {
        moduleName: '开学必备',
        productList: ['书包', '笔袋', '水杯', '雨伞'].flatMap(name =>
          named(name)
            .slice(0, 1)
            .map(({ shopPlatformList, ...row }) => ({ ...row, ...shopPlatformList[0] })),
        ),
      },
    }
  }
}

/**
 * The ids given here are those that come back from the app as chosen details, where valuesOf looks
 * them up.
 */
const typesOf = ({ groups }: Product) =>
  groups.map(({ name, values }) => ({
    typeName: name,
    typeValueList: values.map(value => ({
      id: value.id,
      typeDetailValue: value.name,
      typeDetailPic: value.picture,
    })),
  }))

/**
 * The app's names for a product, shared by lists, sections and the details page. Without a picture
 * attachmentOne is undefined and drops out of the JSON.
 */
function rowOf(product: Product) {
  const { id, name, remarks, price, stock, limit, sold, tab, pictures, references } = product
  return {
    id,
    commodityName: name,
    remarks,
    redeemPoints: price.points,
    paymentAmount: yuan(price.money),
    attachmentOne: pictures[0] && { fileUrl: pictures[0] },
    shopPlatformList: references,
    exchangeNum: sold,
    stockNum: stock,
    maxBuyNum: limit,
    tabId: tab,
    showType: 1,
    pushTitle: '新品价',
    pushType: '件',
  }
}
