import { api, type ApiResponse } from '@/common/api/api'
import type { Id } from '@/common/types'
import { listOf } from '@/common/utils/answers'
import type { DayRange } from '@/common/utils/dates'
import { ask, toast } from '@/platform/overlay'
import type { DayMenu, OrderMenu, RepairOrder, TeacherOrder } from './records'

/** A package in the popup. */
export interface MealChoice {
  menu: OrderMenu
  ticked: boolean
  unfolded: boolean
  num: number
}

export interface OrderLine {
  /** Of the order that changes; null for a new one. */
  id: Id | null
  num: number
  menuId: Id
}

export function choicesOf(menus: readonly OrderMenu[], unfolded: boolean): MealChoice[] {
  return menus.map(menu => ({ menu, ticked: false, unfolded, num: 1 }))
}

/** What is ticked; packages that are ordered already change their order. */
export function linesOf(choices: readonly MealChoice[], orders: readonly TeacherOrder[] = []): OrderLine[] {
  return choices
    .filter(({ ticked }) => ticked)
    .map(({ menu, num }) => ({
      id: orders.find(({ id }) => id === menu.id)?.packageId ?? null,
      num,
      menuId: menu.id,
    }))
}

export function askMenus({ start, end }: DayRange): Promise<ApiResponse<DayMenu[]>> {
  return api.TeacherOrderMenu({
    method: 'get',
    message: '查询中',
    data: { startDateTime: start, endDateTime: end },
  })
}

export function askOrders({ start, end }: DayRange): Promise<ApiResponse<TeacherOrder[]>> {
  return api.SelWeekOrder({
    method: 'get',
    message: '查询中',
    data: { startDateTime: start, endDateTime: end },
  })
}

export function askSupplements(day: string): Promise<ApiResponse<RepairOrder[]>> {
  return api.selOrderRepair({ message: '查询中', data: { time: day } })
}

/** The order as a colleague has changed it since it was read; nothing when it stands as it was. */
export async function changeOf(
  { id, userId, orderNum }: RepairOrder,
  day: string,
): Promise<RepairOrder | undefined> {
  const orders = await listOf(askSupplements(day))
  return orders.find(now => now.id === id && (now.userId !== userId || now.orderNum !== orderNum))
}

export function supplementText({ userName, packageTitle, orderNum }: RepairOrder): string {
  return `${userName}的${packageTitle}x${orderNum}`
}

export function cancelOrders(ids: readonly Id[], repair?: 1): Promise<ApiResponse<string>> {
  return api.CancelOrder({ message: '取消中', data: { id: ids.join(','), repair } })
}

export function wantsToCancel(): Promise<boolean> {
  return ask({ title: '取消报餐', content: '确定取消该报餐吗？' })
}

/** How long a result can be read before the page loads anew. */
export const readingTime = 1500

export function say(text?: string): void {
  toast(text, { milliseconds: readingTime, mask: true })
}
