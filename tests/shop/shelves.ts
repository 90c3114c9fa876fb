/*
 * Helpers for the shop's page tests: they look up products by name and fill a cart through the
 * service, without touching a page.
 */
import type { Identity } from '../../school/records/types'
import type { School } from '../../school/school'

export const route = '/pages/tab/shoppingMall/'

export function productOf(school: School, name: string) {
  return school.shop.products.find(product => product.name === name)!
}

/** Puts products into somebody's cart, as they would from their phone; the last one lies on top. */
export async function fillCart(school: School, { token }: Identity, ...names: string[]): Promise<void> {
  // Borrows the account token from the latest call that carried one, so somebody must have signed
  // in before.
  const acctToken = school.calls().findLast(({ headers }) => headers.accttoken)!.headers.accttoken
  for (const name of names) {
    const { id, groups } = productOf(school, name)
    // Takes the first value of each group; a product without groups gives an empty string.
    const typeDetailIds = groups.map(({ values }) => values[0]!.id).join(',')
    const answer = await school.answer({
      path: 'shop/cart/AddShopCart',
      entries: Object.entries({ productId: id, productNum: 1, typeDetailIds }),
      headers: { token, accttoken: acctToken },
    })
    if (answer.code !== 1) throw new Error(answer.msg)
  }
}

export const home = {
  userName: '许文博',
  telephone: '13800001234',
  address: '学院路 88 号',
  sex: 1,
  isDefault: 1,
} as const
