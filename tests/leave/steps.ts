import type { Locator } from '@playwright/test'
import type { Phone } from '../fixtures'

/** What people do with the fields of a form, by the field's title. */

export const field = (app: Phone, title: string): Locator =>
  app.top.getByRole('group', { name: new RegExp(`^\\*?${title}\\W*$`) })

export async function choose(app: Phone, title: string, option: string) {
  await app.tap(field(app, title).getByRole('button'))
  await app.tap(app.page.getByRole('option', { name: option }))
}

/** The moment that the wheels stand on: now, or what was there. */
export async function takeMoment(app: Phone, title: string) {
  await app.tap(field(app, title).getByRole('button'))
  await app.tap(app.page.getByRole('dialog').getByRole('button', { name: '确定' }))
}

export const attach = (app: Phone, title: string, names: string[]) =>
  app.choosePictures([`添加${title}`, '相册', '图片'], names)
