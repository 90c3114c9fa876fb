import type { Id } from '@/common/types'

/** One package on one date. */
export interface OrderMenu {
  id: Id
  packageTitle: string
  menuBody: string
}

export interface DayMenu {
  dateTime: string
  menuList: OrderMenu[] | null
}

export interface TeacherOrder {
  /** Of the menu. */
  id: Id
  /** Of the order itself. */
  packageId: Id
  dateTime: string
  orderNum?: number
}

export interface MonthOrder {
  dateTime: string
  orderType: number | string
}

export interface RepairOrder {
  id: Id
  menuId: Id
  userId: Id
  userName: string
  packageTitle: string
  orderNum: number
}

export interface MealTeacher {
  userId: Id
  userName: string
}

export interface OrderPackage {
  id: Id
  packageTitle: string
}

/** A menu while the canteen writes it. */
export interface MenuDraft {
  /** The one that is changed; a new one has a package instead. */
  menu?: OrderMenu
  package?: OrderPackage
  body: string
}
