import type { Account } from '../../school/records/types'
import type { Phone } from '../fixtures'

export const home = 'pages/tab/index/index'
export const signInPage = 'pages_other/login/login'

/** Signs in with an account without identity and takes this way out of it. */
export async function begin(app: Phone, { telephone }: Account, way: string): Promise<void> {
  await app.start({ launchflag: true })
  await app.signIn(telephone)
  await app.tap('立即前往')
  await app.tap(way)
}

/** Chooses a school by a part of its name, then grade and class. */
export async function choosePlace(app: Phone, school: string, grade: string, one: string): Promise<void> {
  await app.fill('学校', school.slice(2))
  await app.tap(app.top.locator('.schools').getByText(school))
  await pick(app, '请选择年级', grade)
  await pick(app, '请选择班级', one)
}

/** Opens the list behind this text and takes one out of it. */
export async function pick(app: Phone, from: string, item: string): Promise<void> {
  await app.tap(app.top.locator('.list-picker').getByText(from))
  await app.tap(app.page.getByRole('option', { name: item, exact: true }))
}
