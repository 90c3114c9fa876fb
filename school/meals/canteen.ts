/*
 * Lets the holder of the canteen post manage the menus of their own school, see the portions
 * ordered and set the cut-off time. Every handler goes through `#canteen`, directly or by way of
 * `#menus`, before it touches the book. Menus and orders live in the shared `MealBook`, and an
 * order points to its menu object, so menus are matched by reference here. The constructor fills
 * the book with its first meals.
 */
import { Answer, type Fields, type Operations, refuse } from '../office/operation'
import type { Identity } from '../records/types'
import { type MealBook, type MealMenu, portionsOf, rangeIn } from './book'
import { firstMeals } from './first-meals'

/** What the canteen offers, how much of it is ordered, and until when that counts. */
export class Canteen {
  constructor(private readonly book: MealBook) {
    firstMeals(book)
  }

  readonly operations: Operations = {
    'api-Order/Package/SelOrderPackage': ({ identity }) => {
      this.#canteen(identity)
      return this.book.packages
    },
    'api-Order/Menu/SelOrderMenu': ({ fields, identity }) =>
      this.book.menusIn(this.#canteen(identity), rangeIn(fields)),
    'api-Order/Menu/AddOrderMenu': ({ fields, identity }) => {
      const { schoolId } = this.#canteen(identity)
      const dateTime = fields.text('dateTime')
      const { id } =
        this.book.packages.find(one => one.id === fields.number('packageId')) ?? refuse('请选择套餐名称')
      this.#checkDate(dateTime)
      // One school offers a package once per date; the same package on another date is fine.
      if (this.book.menusIn(identity, date => date === dateTime).some(({ packageId }) => packageId === id))
        refuse('当前套餐已存在，请选择其他套餐名')
      this.book.offer(schoolId, dateTime, id, bodyIn(fields))
      return '添加成功！'
    },
    'api-Order/Menu/EditOrderMenu': ({ fields, identity }) => {
      const [menu] = this.#menus(fields, identity)
      if (!menu) refuse('菜单已不存在，请重新进入后再试')
      // Changed in place, so orders that hold this menu show the new text too.
      menu.menuBody = bodyIn(fields)
      return '修改成功！'
    },
    'api-Order/Menu/DelOrderMenu': ({ fields, identity }) => {
      const menus = this.#menus(fields, identity)
      // One ordered menu among those chosen refuses the whole deletion, so no order is left
      // pointing to a menu that is gone.
      const ordered = menus.filter(menu => this.book.orders.some(order => order.menu === menu))
      if (ordered.length)
        refuse(`${ordered.map(({ packageTitle }) => packageTitle).join('、')}已有人报餐，不能删除`)
      this.book.menus = this.book.menus.filter(menu => !menus.includes(menu))
      return menus.length ? '删除成功！' : '没有选中的套餐'
    },
    'api-Order/Menu/SelStatistics': ({ fields, identity }) => {
      const range = rangeIn(fields)
      const orders = this.book.ordersIn(this.#canteen(identity), range)
      return {
        data: this.book.menusIn(identity, range).map(menu => ({
          packageTitle: menu.packageTitle,
          menuBody: menu.menuBody,
          numberCunt: portionsOf(orders.filter(order => order.menu === menu)),
        })),
        wholeCunt: portionsOf(orders),
      }
    },
    'api-Order/EndTime/SelEndTime': ({ identity }) => ({
      type: 1,
      endTime: this.book.cutOff(this.#canteen(identity).schoolId),
    }),
    'api-Order/EndTime/EditEndTime': ({ fields, identity }) => {
      const { schoolId } = this.#canteen(identity)
      const time = fields.text('endTime')
      // Accepts 00:00 to 23:59 with both digits of the hour. `isClosed` compares times as text, so
      // `9:30` instead of `09:30` would sort wrongly.
      if (!/^([01]\d|2[0-3]):[0-5]\d$/.test(time)) refuse('请选择截止时间')
      this.book.setCutOff(schoolId, time)
      return new Answer('修改成功！', 1, '修改成功！')
    },
  }

  #canteen(identity: Identity): Identity {
    return this.book.holder(identity, 'canteen')
  }

  /**
   * Ids that belong to another school or no longer exist drop out silently, which is why callers
   * handle an empty result. A single menu dated today or earlier refuses the whole request.
   */
  #menus(fields: Fields, identity: Identity): MealMenu[] {
    const ids = fields.list('id').map(Number)
    const menus = this.book.menusIn(this.#canteen(identity), () => true).filter(({ id }) => ids.includes(id))
    for (const { dateTime } of menus) this.#checkDate(dateTime)
    return menus
  }

  #checkDate(date: string): void {
    // Compared as text, which follows the calendar for YYYY-MM-DD. On the 7th, the 7th is refused
    // and the 8th is accepted.
    if (date <= this.book.office.today()) refuse('只能修改明天及以后的菜单')
  }
}

function bodyIn(fields: Fields): string {
  return fields.text('menuBody').trim() || refuse('请填写套餐内容')
}
