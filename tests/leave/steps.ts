import type { Locator } from '@playwright/test'
import type { Phone } from '../fixtures'

/** What people do with the fields of a form, by the field's title. */

const picture = (name: string) => ({ name, mimeType: 'image/png', buffer: Buffer.from(name) })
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

export async function attach(app: Phone, title: string, names: string[]) {
  await app.tap(`添加${title}`)
  await app.tap('相册')
  const chooser = app.page.waitForEvent('filechooser')
  await app.tap('图片')
  await (await chooser).setFiles(names.map(picture))
}
