/*
 * Fills an empty meal book with menus for each school from 56 days back to 18 days ahead, and with
 * orders by its staff drawn from `dice`.
 */
import dayjs from 'dayjs'
import { dice } from '../records/gate'
import type { MealBook } from './book'

/**
 * Keyed by package id. Package 4 has no dishes here and is not offered below.
 */
const dishes: Record<number, string[]> = {
  1: [
    '红烧排骨、清炒西兰花、番茄炒蛋、米饭、紫菜蛋花汤',
    '宫保鸡丁、蒜蓉油麦菜、家常豆腐、米饭、冬瓜汤',
    '土豆烧牛肉、清炒豆芽、蒸水蛋、米饭、玉米排骨汤',
    '糖醋鱼片、白灼菜心、木耳山药、米饭、丝瓜汤',
  ],
  2: [
    '清蒸鲈鱼、白灼生菜、杂粮饭、银耳羹',
    '白切鸡、蒜蓉娃娃菜、紫薯、豆腐汤',
    '虾仁滑蛋、清炒芥蓝、玉米、菌菇汤',
  ],
  3: ['牛肉面、卤蛋、凉拌黄瓜', '鲜肉馄饨、素包子、豆浆', '番茄鸡蛋面、煎饺、拌海带丝'],
}
const daysBefore = 56
const daysAhead = 18

/** Two months of lunches on school days, and the menus of the weeks to come, some ordered already. */
export function firstMeals(book: MealBook): void {
  const { directory } = book.office
  const today = dayjs(book.office.today())
  for (let day = -daysBefore; day <= daysAhead; day++) {
    const date = today.add(day, 'day')
    // Sunday is 0 and Saturday is 6, so both leave no remainder and are skipped.
    if (date.day() % 6 === 0) continue
    const dateTime = date.format('YYYY-MM-DD')
    // Noodles come on Tuesdays and Thursdays.
    const offered = date.day() % 2 ? [1, 2] : [1, 2, 3]
    for (const { schoolId } of directory.schools) {
      // The day of the month picks the dish: on the 15th, package 1 takes index 15 % 4 = 3.
      const menus = offered.map(id =>
        book.offer(schoolId, dateTime, id, dishes[id]![date.date() % dishes[id]!.length]!),
      )
      for (const member of directory.staff.filter(one => one.schoolId === schoolId)) {
        const some = dice(`lunch ${dateTime} ${member.id}`)
        if (some(10) >= (day > 0 ? 2 : 7)) continue
        const order = book.order(member.id, menus[some(menus.length)]!, some(12) ? 1 : 2)
        // Supplementary orders are seeded for today alone.
        if (day === 0 && !some(4)) order.repair = 1
      }
    }
  }
}
