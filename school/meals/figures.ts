/*
 * Sums up ordered portions for the holder of the head post, within their own school and the
 * requested dates. One operation totals them by package; the other lists either one person's
 * orders or a page of eaters with their totals. Both read the shared `MealBook` and change
 * nothing.
 */
import { type Operations, paged } from '../office/operation'
import type { Identity } from '../records/types'
import { type MealBook, portionsOf, rangeIn } from './book'

/** Who eats how much, for the head of the school. */
export class MealFigures {
  constructor(private readonly book: MealBook) {}

  readonly operations: Operations = {
    'api-Order/SelStatistics': ({ fields, identity }) => {
      const range = rangeIn(fields)
      const orders = this.book.ordersIn(this.#head(identity), range)
      // A package with a menu in the range but no orders is listed with 0; one without a menu is
      // left out.
      const offered = new Set(this.book.menusIn(identity, range).map(({ packageId }) => packageId))
      return {
        data: this.book.packages
          .filter(({ id }) => offered.has(id))
          .map(({ id, packageTitle }) => ({
            packageTitle,
            numberCount: portionsOf(orders.filter(({ menu }) => menu.packageId === id)),
          })),
      }
    },
    'api-Order/OrderDetailed': call => {
      const orders = this.book.ordersIn(this.#head(call.identity), rangeIn(call.fields))
      if (call.fields.number('type') === 2) {
        const userId = call.fields.number('userId')
        return paged(
          orders.filter(order => order.userId === userId),
          call,
        ).records.map(({ id, menu: { dateTime, packageTitle, menuBody }, orderNum }) => ({
          id,
          dateTime,
          packageTitle,
          menuBody,
          orderNum,
        }))
      }
      // Each eater once, in order of id, so that the pages follow a fixed order.
      const eaters = [...new Set(orders.map(({ userId }) => userId))].sort((a, b) => a - b)
      const teacherData = paged(eaters, call, 30).records.map(userId => ({
        userId,
        userName: this.book.nameOf(userId),
        orderCunt: portionsOf(orders.filter(order => order.userId === userId)),
      }))
      // The sum covers the rows of this page: eaters with 3 and 5 portions give 8, whatever other
      // pages hold.
      return {
        teacherData,
        OrderMeunNumber: teacherData.reduce((sum, { orderCunt }) => sum + orderCunt, 0),
      }
    },
  }

  #head(identity: Identity): Identity {
    return this.book.holder(identity, 'head')
  }
}
