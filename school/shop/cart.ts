/*
 * Keeps the rows of all carts in one list, newest first, and picks out a person's own by the token
 * of the identity. Adding, changing and deleting start from that selection, so ids of somebody
 * else's rows have no effect. Names, prices and stock are read from the shared product when a row
 * is shown.
 */
import type { Office } from '../office/office'
import { refuse, type Operations } from '../office/operation'
import type { Identity } from '../records/types'
import { checkCount, choiceOf, priceOf, valuesOf, yuan, type Line } from './goods'
import type { ShopWindow } from './window'

interface CartRow extends Line {
  id: number
  /** Token of the identity. */
  owner: string
  checked: boolean
}

/** What people have put aside. Nothing is held for them: prices and stock are those of the moment. */
export class ShopCart {
  #rows: CartRow[] = []

  constructor(
    private readonly office: Office,
    private readonly window: ShopWindow,
  ) {}

  /** Newest first. */
  of({ token }: Identity): CartRow[] {
    return this.#rows.filter(({ owner }) => owner === token)
  }

  remove(identity: Identity, ids: string[]): void {
    const gone = this.of(identity).filter(({ id }) => ids.includes(String(id)))
    this.#rows = this.#rows.filter(row => !gone.includes(row))
  }

  readonly operations: Operations = {
    'shop/cart/AddShopCart': ({ fields, identity }) => {
      const product = this.window.product(fields.number('productId'))
      const values = valuesOf(product, fields.list('typeDetailIds'))
      // Values are compared as objects, since valuesOf hands out the product's own. One direction
      // is enough: both sides hold one value for each group.
      const same = this.of(identity).find(
        row => row.product === product && row.values.every(value => values.includes(value)),
      )
      const more = fields.number('productNum') ?? 1
      // The addition is checked by itself before the sum: -1 added to a row of 3 would make a
      // valid 2.
      checkCount(product, more)
      const count = more + (same?.count ?? 0)
      checkCount(product, count)
      // The old row goes and comes back at the front with the larger count, under the same id.
      if (same) this.remove(identity, [String(same.id)])
      const id = same?.id ?? this.office.nextId()
      this.#rows.unshift({ id, owner: identity.token, product, values, count, checked: true })
    },
    'shop/cart/SelShopCart': ({ identity }) => this.of(identity).map(shown),
    'shop/cart/SelShopCartCount': ({ identity }) => this.of(identity).length,
    'shop/cart/UpdateShopCart': ({ fields, identity }) => {
      const id = fields.number('id')
      const row = this.of(identity).find(one => one.id === id) ?? refuse('商品已不在购物车中')
      const count = fields.number('productNum') ?? row.count
      // A row that has become too many can still be chosen, left out and made smaller.
      if (count > row.count) checkCount(row.product, count)
      // A smaller count has skipped checkCount, so 0 or 1.5 has to be caught here.
      if (!Number.isInteger(count) || count < 1) refuse('请选择购买数量')
      row.count = count
      row.checked = fields.flag('checked')
    },
    'shop/cart/DelShopCart': ({ fields, identity }) => this.remove(identity, fields.list('ids')),
  }
}

function shown(row: CartRow) {
  const { id, product, count, checked } = row
  const { points, money } = priceOf(row)
  return {
    id,
    productId: product.id,
    productName: product.name,
    picUrl: product.pictures[0],
    ...choiceOf(row),
    productNum: count,
    checked,
    stockNum: product.stock,
    maxBuyNum: product.limit,
    redeemPoints: points,
    price: yuan(money),
    showType: 1,
    tabId: product.tab,
  }
}
