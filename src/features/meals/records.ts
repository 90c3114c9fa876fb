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
