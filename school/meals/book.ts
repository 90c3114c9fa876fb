import dayjs from 'dayjs'
import type { Office } from '../office/office'
import { type Fields, refuse } from '../office/operation'
import type { Identity, PostKind } from '../records/types'

/** One package on one date. */
export interface MealMenu {
  id: number
  schoolId: number
  dateTime: string
  packageId: number
  packageTitle: string
  menuBody: string
}

export interface MealOrder {
  id: number
  /** Staff id of whoever eats it. */
  userId: number
  menu: MealMenu
  orderNum: number
  /** 1: entered by the canteen for somebody who did not order in time. */
  repair: 0 | 1
}

/** What the canteens offer, and who eats what. */
export class MealBook {
  readonly packages = ['荤素套餐', '清淡套餐', '面食套餐', '素食套餐'].map((packageTitle, index) => ({
    id: index + 1,
    packageTitle,
  }))
  menus: MealMenu[] = []
  orders: MealOrder[] = []
  /** By school: orders for a day count until this time of the day before. */
  readonly #cutOffs = new Map<number, string>()

  constructor(readonly office: Office) {}

  /** Refuses everybody else. */
  holder(identity: Identity, post: PostKind): Identity {
    return this.office.directory.holdsPost(identity, post) ? identity : refuse('您没有权限进行此操作')
  }

  nameOf(userId: number): string {
    return this.office.directory.staffMember(userId)?.userName ?? ''
  }

  offer(schoolId: number, dateTime: string, packageId: number, menuBody: string): MealMenu {
    const { packageTitle } = this.packages.find(({ id }) => id === packageId)!
    const menu = { id: this.office.nextId(), schoolId, dateTime, packageId, packageTitle, menuBody }
    this.menus.push(menu)
    return menu
  }

  order(userId: number, menu: MealMenu, orderNum = 1, repair: MealOrder['repair'] = 0): MealOrder {
    const order = { id: this.office.nextId(), userId, menu, orderNum, repair }
    this.orders.push(order)
    return order
  }

  /** By date, then as the packages stand in their list. */
  menusIn({ schoolId }: Identity, range: (date: string) => boolean): MealMenu[] {
    return this.menus
      .filter(menu => menu.schoolId === schoolId && range(menu.dateTime))
      .sort((a, b) => a.dateTime.localeCompare(b.dateTime) || a.packageId - b.packageId)
  }

  ordersIn({ schoolId }: Identity, range: (date: string) => boolean): MealOrder[] {
    return this.orders
      .filter(({ menu }) => menu.schoolId === schoolId && range(menu.dateTime))
      .sort((a, b) => a.menu.dateTime.localeCompare(b.menu.dateTime) || a.id - b.id)
  }

  cutOff(schoolId: number): string {
    return this.#cutOffs.get(schoolId) ?? '16:00'
  }

  setCutOff(schoolId: number, time: string): void {
    this.#cutOffs.set(schoolId, time)
  }

  /** Whether the canteen has begun to shop for that day. */
  isClosed({ schoolId, dateTime }: MealMenu): boolean {
    const dayBefore = dayjs(dateTime).subtract(1, 'day').format('YYYY-MM-DD')
    return this.office.time() >= `${dayBefore} ${this.cutOff(schoolId)}:00`
  }
}

/** The days that a request is about, both ends within. */
export function rangeIn(fields: Fields): (date: string) => boolean {
  const [start, end] = [fields.text('startDateTime'), fields.text('endDateTime')]
  return date => start <= date && date <= end
}

export function portionsOf(orders: MealOrder[]): number {
  return orders.reduce((sum, { orderNum }) => sum + orderNum, 0)
}
