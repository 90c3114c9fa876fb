import { expect, type Phone, test } from '../fixtures'

const guide = 'pages/guideindex/index'
const signIn = 'pages_other/login/login'
const home = 'pages/tab/index/index'

/** The guide goes on by itself after a while, which a slow machine must not turn into a race. */
async function stopTime({ page }: Phone): Promise<void> {
  await page.clock.install()
  await page.clock.pauseAt(Date.now() + 1_000)
}

test('a newcomer passes the guide, agrees, signs in and is at home', async ({ app, school }) => {
  const { clock } = app.page
  await stopTime(app)
  await app.start()
  await app.shows(guide)
  await app.sees('海量习题 大升级')
  // A tap waits for the next frame, which does not come while time stands still.
  await app.page.getByLabel('第2页').dispatchEvent('click')
  await clock.runFor(10_000)
  await clock.resume()
  await app.sees('每日记录 日日成长')
  await app.tap('第4页')
  await app.tap('立即体验')
  await app.shows(signIn)
  expect(school.calls(), 'Nothing can be asked before signing in').toEqual([])

  await app.tap('登录')
  await app.toast('请输入账号')
  for (const wrong of ['123456', '123456789012', '1380000 000']) {
    await app.fill('账号', wrong)
    await app.tap('登录')
    await app.toast('请输入正确的账号')
  }
  await app.fill('账号', school.people.parentOfTwo.telephone)
  await app.tap('登录')
  await app.toast('请输入密码')
  await app.fill('密码', '654321')
  await app.tap('登录')
  await app.sees('为保障与你相关的合法权益，请阅读并同意')
  expect(school.calls()).toEqual([])
  await app.tap('同意')
  await app.toast('账号或密码错误')

  await app.fill('密码', '123456')
  await app.tap('登录')
  await app.toast('登录成功')
  await app.shows(home)
  await app.sees(school.people.parentOfTwo.identities()[0]!.userName)
})

test('the guide ends by itself for who only looks at the first picture', async ({ app }) => {
  await stopTime(app)
  await app.start()
  await app.sees('海量习题 大升级')
  await app.page.clock.runFor(3_000)
  await app.shows(guide)
  await app.page.clock.runFor(1_100)
  await app.shows(signIn)
  await app.page.reload()
  await app.shows(signIn)
})

test('a signed-out start shows sign-in alone, without a word', async ({ app, school }) => {
  await app.start({ launchflag: true })
  await app.shows(signIn)
  await expect(app.page.locator('section.page')).toHaveCount(1)
  await expect(app.page.locator('.toast')).toHaveCount(0)
  expect(school.calls()).toEqual([])
})

test('the documents open from the row without ticking it', async ({ app }) => {
  await app.start({ launchflag: true })
  for (const [title, words] of [
    ['《隐私政策》', '我们收集的信息'],
    ['《用户协议》', '您的账号'],
  ]) {
    await app.tap(title!)
    await app.shows('pages_other/about_us/webview')
    await expect(app.page.frameLocator('iframe').getByText(words!)).toBeVisible()
    await app.back()
    await app.shows(signIn)
  }
  await expect(app.page.getByRole('checkbox', { name: '登录即表示同意' })).not.toBeChecked()
})

test('without network or with a slow one, who signs in is told', async ({ app, school }) => {
  await app.start({ launchflag: true, account: school.people.classTeacher.telephone })
  await app.fill('密码', '123456')
  await app.tap('登录即表示同意')
  await app.page.route('**/api-user/login', route => route.abort(), { times: 1 })
  await app.tap('登录')
  await app.toast('网络连接失败，请稍后重试')

  let arrive = () => {}
  const slow = new Promise<void>(arrived => (arrive = arrived))
  await app.page.route('**/api-user/login', route => slow.then(() => route.continue()))
  await app.tap('登录')
  await app.sees('登录中')
  arrive()
  await app.shows(home)
})

test('the password is remembered only for who wants it, and no longer than the account', async ({
  app,
  school,
}) => {
  await app.start({ launchflag: true, account: school.people.classTeacher.telephone })
  // The push service's name for this phone comes a second after the start; the message below needs it.
  await app.page.waitForFunction(() => localStorage.getItem('clientid'))
  const password = app.page.getByPlaceholder('密码')
  const signOut = async () => {
    await app.shows(home)
    school.push.send(school.people.classTeacher, { logout: '-1', title: '下线通知', content: '请重新登录' })
    await app.tap('确定')
    await app.shows(signIn)
  }
  await app.tap('记住密码')
  await app.signIn()
  await signOut()
  await expect(password).toHaveValue('123456')
  await app.tap('记住密码')
  await app.tap('登录即表示同意')
  await app.tap('登录')
  await signOut()
  await expect(password).toHaveValue('')
  expect(await app.page.evaluate(() => JSON.stringify(localStorage))).not.toContain('123456"')

  // As after a new installation on an iPhone, whose keychain outlives the app.
  await app.tap('记住密码')
  await app.signIn()
  await app.shows(home)
  await app.page.evaluate(() => localStorage.removeItem('account'))
  await signOut()
  await expect(app.page.getByPlaceholder('账号')).toHaveValue('')
  await expect(password).toHaveValue('')
})
