/*
 * Opens addresses in the app's framed page and checks what is added to them. Menu id and title go
 * to foreign sites too, the token just to the app's own origin, and a foreign site is named to the
 * user. An address that is no web page gets a message and no frame.
 */
import { expect, test } from '../fixtures'

test('only web pages of the service learn who is asking, and only web pages are shown', async ({
  app,
  school,
}) => {
  const { classTeacher } = school.people
  await app.as(classTeacher)
  // Set on the whole context, so that the popup opened later gets this empty answer as well.
  await app.page.context().route('https://elsewhere.example/**', route => route.fulfill({ body: '' }))
  const { token } = classTeacher.identities()[0]!
  const menu = { menuId: 2036, title: '微课' }
  const frame = app.page.locator('iframe')
  const link = 'pages_other/weike_webview/weike_webview'

  await app.open(link, { path: 'https://elsewhere.example/a', ...menu })
  await expect(frame).toHaveAttribute('src', 'https://elsewhere.example/a?menuId=2036&&title=微课')
  await expect(app.top.getByRole('heading', { name: '微课' })).toBeVisible()
  // Whoever made the link chose the title, too.
  await app.sees('来自 elsewhere.example')
  await app.open(link, { path: 'https://elsewhere.example/a?course=5', ...menu })
  await expect(frame).toHaveAttribute('src', 'https://elsewhere.example/a?course=5&&menuId=2036&&title=微课')
  // A site that refuses to stand within another page can be read all the same.
  const browser = app.page.waitForEvent('popup')
  await app.tap(app.top.getByRole('button', { name: '用浏览器打开' }))
  await (await browser).waitForURL(/elsewhere.example\/a\?course=5/)

  const service = new URL(app.page.url()).origin
  const own = `${service}/documents/privacy.html`
  await app.open(link, { path: own, ...menu })
  await expect(frame).toHaveAttribute('src', `${own}?menuId=2036&&title=微课&&token=${token}`)
  await expect(app.top.getByText('来自')).toHaveCount(0)

  // The leading space checks that the scheme is recognised even when it isn't the first character.
  await app.open('pages_other/about_us/webview', { url: ' javascript:alert(1)' })
  await app.sees('无法打开该网页')
  await expect(frame).toHaveCount(0)
})
