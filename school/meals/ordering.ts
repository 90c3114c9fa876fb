/*
 * Handles the ordering of meals, in two modes that the `repair` flag selects. Without it, staff
 * order, change and cancel their own meals until the cut-off; with it, the holder of the canteen
 * post does so for a colleague, and adds or changes meals for today alone. `#changeable` checks
 * the right to act and returns the orders that the mode may touch, so it runs before anything is
 * written. New and changed orders end up in the shared `MealBook`.
 */
import dayjs from 'dayjs'
import { type Fields, type Operations, refuse } from '../office/operation'
import type { Identity } from '../records/types'
import { type MealBook, type MealMenu, type MealOrder, rangeIn } from './book'

interface OrderLine {
  /** Of an order that is changed; null for a new one. */
  id: number | null
  num: number
  menuId: number
}

/** Teachers order for themselves; the canteen adds whoever forgot. */
export class MealOrdering {
  constructor(private readonly book: MealBook) {}

  readonly operations: Operations = {
    'api-Order/Menu/TeacherOrderMenu': ({ fields, identity }) => {
      const menus = this.book.menusIn(staff(identity), rangeIn(fields))
      // The menus come sorted by date and a Set keeps the order of insertion, so the dates ascend.
      const dates = [...new Set(menus.map(({ dateTime }) => dateTime))]
      return dates.map(dateTime => ({
        dateTime,
        menuList: menus.filter(menu => menu.dateTime === dateTime),
      }))
    },
    'api-Order/SelWeekOrder': ({ fields, identity }) =>
      this.#eatenBy(identity, rangeIn(fields)).map(({ id, menu, orderNum }) => ({
        id: menu.id,
        packageId: id,
        dateTime: menu.dateTime,
        orderNum,
      })),
    'api-Order/SelOrder': ({ fields, identity }) =>
      this.#eatenBy(identity, date => date.startsWith(`${fields.text('date')}-`)).map(({ menu, repair }) => ({
        dateTime: menu.dateTime,
        orderType: repair,
      })),
    'api-Order/AddOrder': ({ fields, identity }) => {
      const repair = repairOf(fields)
      const known = this.#changeable(identity, repair)
      const userId = repair ? this.#eater(fields, identity) : identity.id
      // Checks all lines before the loop below writes any, so one refused line leaves the book as
      // it was.
      const changes = linesOf(fields).map(({ id, num, menuId }) => {
        if (!Number.isInteger(num) || num < 1) refuse('请选择份数')
        // A null id means a new order. An id that is not among the changeable orders is refused,
        // be it cancelled or somebody else's.
        const order = id === null ? undefined : (known.find(one => one.id === id) ?? refuse(changed))
        // An existing order keeps its menu, and the line's `menuId` is then not looked at.
        const menu = order?.menu ?? this.#menu(menuId, identity)
        if (!repair) this.#checkTime(menu)
        else if (menu.dateTime !== this.book.office.today()) refuse('只能为今天补餐')
        // The order being changed is left out of the comparison, or changing 1 portion to 2 would
        // count as a duplicate of itself.
        if (known.some(one => one !== order && one.menu === menu && one.userId === userId))
          refuse(`${dayOf(menu)}已报过${menu.packageTitle}，请重新进入后修改`)
        return { order, menu, num }
      })
      for (const { order, menu, num } of changes) {
        // For a supplementary order this may also move the meal to another eater; for one's own
        // the id stays the same.
        if (order) Object.assign(order, { userId, orderNum: num })
        else this.book.order(userId, menu, num, repair)
      }
      return repair ? '补餐成功！' : '点餐成功！'
    },
    'api-Order/CancelOrder': ({ fields, identity }) => {
      const repair = repairOf(fields)
      const known = this.#changeable(identity, repair)
      // Each id must match a changeable order, otherwise nothing is cancelled. The ids are
      // compared as text.
      const orders = fields.list('id').map(id => known.find(one => String(one.id) === id) ?? refuse(changed))
      if (!orders.length) refuse('没有可取消的报餐')
      if (!repair) for (const { menu } of orders) this.#checkTime(menu)
      this.book.orders = this.book.orders.filter(order => !orders.includes(order))
      return '取消成功！'
    },
    'api-Order/selOrderRepair': ({ fields, identity }) =>
      this.#changeable(identity, 1)
        .filter(({ menu }) => menu.dateTime === fields.text('time'))
        .map(({ id, menu, userId, orderNum }) => ({
          id,
          menuId: menu.id,
          userId,
          userName: this.book.nameOf(userId),
          packageTitle: menu.packageTitle,
          orderNum,
        })),
    'api-Order/selTeacherAll': ({ identity }) => {
      const { schoolId } = this.book.holder(identity, 'canteen')
      return this.book.office.directory
        .staffIn({ schoolId })
        .map(({ id, userName }) => ({ userId: id, userName }))
    },
  }

  #eatenBy(identity: Identity, range: (date: string) => boolean): MealOrder[] {
    return this.book.ordersIn(staff(identity), range).filter(({ userId }) => userId === identity.id)
  }

  /** The canteen changes supplementary orders, everybody their own others. */
  #changeable(identity: Identity, repair: MealOrder['repair']): MealOrder[] {
    // `repair` is 0 or 1, so it serves as the condition here and as the value to filter by below.
    const orders = repair
      ? this.book.ordersIn(this.book.holder(identity, 'canteen'), () => true)
      : this.#eatenBy(identity, () => true)
    return orders.filter(order => order.repair === repair)
  }

  /**
   * The eater must belong to the school of the canteen; an unknown id is refused in the same way.
   */
  #eater(fields: Fields, { schoolId }: Identity): number {
    const member = this.book.office.directory.staffMember(fields.number('userId'))
    return member?.schoolId === schoolId ? member.id : refuse('请选择补餐人')
  }

  #menu(id: number, { schoolId }: Identity): MealMenu {
    return this.book.menus.find(menu => menu.id === id && menu.schoolId === schoolId) ?? refuse(changed)
  }

  /**
   * With a cut-off of 16:00, a lunch on the 8th can be changed until 15:59:59 on the 7th.
   */
  #checkTime(menu: MealMenu): void {
    if (this.book.isClosed(menu))
      refuse(`${dayOf(menu)}的报餐已于前一天${this.book.cutOff(menu.schoolId)}截止`)
  }
}

const changed = '报餐信息有变化，请重新进入后再试'

const dayOf = ({ dateTime }: MealMenu) => dayjs(dateTime).format('M月D日')

function staff(identity: Identity): Identity {
  return identity.identity === 1 ? identity : refuse('只有教职工可以报餐')
}

function repairOf(fields: Fields): MealOrder['repair'] {
  return fields.flag('repair') ? 1 : 0
}

/**
 * Refuses an empty list as well as a value that is not a list, so `AddOrder` has at least one line
 * to work on.
 */
function linesOf(fields: Fields): OrderLine[] {
  const lines = fields.json<OrderLine[]>('List')
  return Array.isArray(lines) && lines.length ? lines : refuse('请选择套餐！')
}
