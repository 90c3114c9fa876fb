/*
 * Gives the meal tests the routes of their pages, shortcuts into the school's own records and ways
 * to find things on the phone. A test can act through the phone helpers and then compare the
 * screen with what ordersOf reads straight from the records.
 */
import { type Phone } from '../fixtures'
import type { School } from '../../school/school'
import type { Account } from '../../school/records/types'

export { expect, test } from '../clock-tasks/day'

export const pages = {
  week: 'pages_task/order/teacher/teaorderindex',
  calendar: 'pages_task/order/teacher/calendar',
  canteen: 'pages_task/order/logisticsSide/mealQuery',
  menus: 'pages_task/order/logisticsSide/menuList',
  supplements: 'pages_task/order/logisticsSide/supplementMeal',
  head: 'pages_task/order/director/mealQuery',
  person: 'pages_task/order/director/mealDetail',
} as const

/** Whoever runs the canteen and does nothing else. */
export function cookOf(school: School): Account {
  return school.directory.staff.find(({ posts }) => posts[0]?.kind === 'canteen')!.account
}

/**
 * Dates compare as YYYY-MM-DD text and the day in from is left out, so by default only orders from
 * tomorrow on come back, for the account's first identity.
 */
export function ordersOf(school: School, account: Account, from = school.today()) {
  const { id } = account.identities()[0]!
  return school.meals.orders
    .filter(({ userId, menu }) => userId === id && menu.dateTime > from)
    .map(({ menu, orderNum }) => [menu.dateTime, menu.packageTitle, orderNum])
}

/** Nobody has ordered anything yet. */
export function clearTables(school: School): void {
  school.meals.orders = []
}

/** The line of a day in the week's table. */
export function lineOf(phone: Phone, date: string) {
  return phone.top.locator('.paged-list .line').filter({ hasText: date })
}

export async function openDay(phone: Phone, date: string): Promise<void> {
  await phone.tap(lineOf(phone, date).getByRole('button'))
  // Waits for the date with its weekday, so that the next tap finds the day open.
  await phone.sees(`${date} 周`)
}

export function tickOf(phone: Phone, title: string) {
  return phone.page.getByRole('checkbox', { name: `选择${title}` })
}
