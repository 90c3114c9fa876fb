/** One package on one date. */
export interface OrderMenu {
  id: number | string
  packageTitle: string
  menuBody: string
}

export interface DayMenu {
  dateTime: string
  menuList: OrderMenu[] | null
}

export interface TeacherOrder {
  /** Of the menu. */
  id: number | string
  /** Of the order itself. */
  packageId: number | string
  dateTime: string
  orderNum?: number
}

export interface MonthOrder {
  dateTime: string
  orderType: number | string
}

export interface RepairOrder {
  id: number | string
  menuId: number | string
  userId: number | string
  userName: string
  packageTitle: string
  orderNum: number
}

export interface MealTeacher {
  userId: number | string
  userName: string
}

export interface OrderPackage {
  id: number | string
  packageTitle: string
}

/** A menu while the canteen writes it. */
export interface MenuDraft {
  /** The one that is changed; a new one has a package instead. */
  menu?: OrderMenu
  package?: OrderPackage
  body: string
}
