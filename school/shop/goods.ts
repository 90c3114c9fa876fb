import { refuse } from '../office/operation'

export interface Price {
  points: number
  /** In fen. */
  money: number
}

interface Value {
  id: number
  name: string
  picture?: string
  /** What it costs on top. */
  more?: Price
}

export interface Group {
  name: string
  values: Value[]
}

export interface Product {
  id: number
  name: string
  remarks: string
  price: Price
  /** Pieces that nobody has ordered. */
  stock: number
  /** The most that one order may take. */
  limit: number
  sold: number
  pictures: string[]
  tab: number
  /** "2026-09-01 08:00:00" */
  listed: string
  /** What other shops ask for it. */
  references: { shopPlatform: string; referencePrice: number }[]
  delivery?: string
  service?: string
  groups: Group[]
}

/** So many pieces of a product, as somebody chose it. */
export interface Line {
  product: Product
  values: Value[]
  count: number
}

export const yuan = (fen: number) => fen / 100
export const fen = (amount = 0) => Math.round(amount * 100)

/** The values with these ids, one of each group. */
export function valuesOf({ groups }: Product, ids: string[]): Value[] {
  const values = groups.flatMap(group => group.values.find(({ id }) => ids.includes(String(id))) ?? [])
  return values.length === groups.length && values.length === ids.length
    ? values
    : refuse('商品规格有变化，请重新选择')
}

export function priceOf({ product, values, count }: Line): Price {
  return times(count, sum([product.price, ...values.flatMap(({ more }) => more ?? [])]))
}

export const sum = (prices: Price[]): Price => ({
  points: prices.reduce((all, { points }) => all + points, 0),
  money: prices.reduce((all, { money }) => all + money, 0),
})

const times = (count: number, { points, money }: Price): Price => ({
  points: points * count,
  money: money * count,
})

/** How a chosen line is named; absent where there was nothing to choose. */
export function choiceOf({ values }: Line) {
  return values.length
    ? {
        typeDetailIds: values.map(({ id }) => id).join(','),
        typeDetailNames: values.map(({ name }) => name).join(','),
      }
    : {}
}

/** Refuses what can't be delivered. */
export function checkCount({ name, stock, limit }: Product, count: number): void {
  if (!Number.isInteger(count) || count < 1) refuse('请选择购买数量')
  if (stock <= 0) refuse(`“${name}”已经售完`)
  if (count > limit) refuse(`“${name}”每单限购${limit}件`)
  if (count > stock) refuse(`“${name}”只剩${stock}件`)
}
