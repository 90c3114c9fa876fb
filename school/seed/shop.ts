/*
 * Gives two accounts a pair of addresses and a history of orders. Each order goes through
 * `shopOrders.place` like a fresh one and is then overwritten with its later state and past dates.
 * Two more orders follow with the dates they were placed with, so they come after the history.
 */
import dayjs from 'dayjs'
import type { School } from '../school'
import { counter, type ShopOrder } from '../shop/orders'

type State = Partial<Pick<ShopOrder, 'isType' | 'redeemType' | 'shippingNumber' | 'remarks'>>

/** What a visitor has bought in the last weeks, oldest first: each kind of order, and enough for a second page. */
const bought: [names: string[], state: State][] = [
  ...['田字格本十本装', '英语练习本十本装', '软抄本五本装', '竹节跳绳', '三十六色彩铅', '练字套装'].map(
    (name): [string[], State] => [[name], { isType: 3 }],
  ),
  [['运动水壶', '分格餐盒'], { isType: 3 }],
  [['我的情绪小怪兽'], { isType: 4 }],
  [['第一本世界地图'], { isType: 5 }],
  [['洞洞铅笔一桶'], { isType: 2, redeemType: 2, remarks: '取货码 3816，请出示给柜台工作人员' }],
  [
    ['小学生古诗七十五首', '科学小实验五十个', '节气里的孩子'],
    { isType: 2, shippingNumber: 'CY20268841903' },
  ],
]

/** Addresses and orders for those who look around. */
export function leaveOrders(school: School): void {
  const { people, shop, shopAddresses, shopOrders } = school
  // Looks products up by their exact name. A name that the shop doesn't have adds no line and
  // raises no error, so a renamed product would just drop out of its order.
  const linesOf = (names: string[]) =>
    names.flatMap(name =>
      shop.products
        .filter(product => product.name === name)
        .map(product => ({ product, values: [], count: 1 })),
    )

  for (const [account, sex] of [
    [people.parentOfOne, 1],
    [people.classTeacher, 2],
  ] as const) {
    const [buyer] = account.identities()
    const { userName, telephone } = account
    const address = '学院路 88 号翠苑小区 12 幢 502 室'
    // The home address is the default one and also the one the orders below are sent to.
    shopAddresses.add(account, { userName, telephone, address, sex, isDefault: 1 })
    const work = { userName, telephone, address: '文三路 259 号昌地大厦 8 楼前台', sex }
    shopAddresses.add(account, { ...work, isDefault: 0 })

    const receiver = { shippingName: userName, shippingTelephone: telephone, shippingAddress: address }
    for (const [index, [names, state]] of bought.entries()) {
      // Two days between orders: with eleven entries, the first lies 2 × 11 = 22 days back and the
      // last 2 days.
      const day = dayjs(school.now()).subtract(2 * (bought.length - index), 'day')
      const order = shopOrders.place(buyer!, linesOf(names), { ...receiver, redeemType: 1 })
      // Comes after `place`, so the state wins over what was passed there, such as `redeemType:
      // 1`. The clock times hold no format letters and come out as written.
      Object.assign(order, state, {
        redeemTime: day.format('YYYY-MM-DD 12:20:00'),
        updateTime: day.format('YYYY-MM-DD 15:40:00'),
      })
      // Has to follow the assignment: before it, every order still has `redeemType` 1 and the home
      // address.
      if (order.redeemType === 2) order.shippingAddress = counter
    }
    // This order is settled at once, while the next is left just as `place` returns it.
    shopOrders.settle(shopOrders.place(buyer!, linesOf(['小黄帽']), { ...receiver, redeemType: 1 }))
    shopOrders.place(buyer!, linesOf(['昆虫观察手册']), { ...receiver, redeemType: 1 })
  }
}
