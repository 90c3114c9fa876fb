import type { Account } from '../../school/records/types'
import type { School } from '../../school/school'
import { expect, type Phone, test } from '../fixtures'
import type { Hands } from '../harness/main'

declare const hands: Hands

/** A sign-in that ends by itself: what is open waits for the same person, and for nobody else. */

const signIn = 'pages_other/login/login'
const home = 'pages/tab/index/index'
const stack = (app: Phone) => app.page.evaluate(() => hands.pages().map(({ route }) => route))

/** A page over another one, with something typed, whose sign-in ends. */
async function interrupt(app: Phone): Promise<void> {
  await app.openTry('try/moves')
  await app.page.evaluate(() => hands.open('/try/write' as never))
  await app.fill('新密码', '写了一半')
  await app.tap('提交')
  await app.shows(signIn)
}

test('the same person finds all as it was, and the tap that failed can be made again', async ({
  app,
  school,
}) => {
  await app.as(school.people.parentOfTwo, 1)
  school.fail('api-user/updatePassword', { code: 2001 })
  await interrupt(app)
  expect(await stack(app)).toEqual([signIn])
  expect(await app.page.evaluate(() => location.hash)).not.toContain('try')
  // The way back from there leads out of the app.
  await app.back()
  await app.sees('未提交的内容会丢失')
  await app.back()
  await expect(app.page.getByRole('dialog')).toHaveCount(0)
  await app.tap('退出应用')
  await app.sees('未提交的内容会丢失')
  await app.tap('取消')

  await app.signInAgain()
  await app.shows('try/write')
  expect(await stack(app)).toEqual([home, 'try/moves', 'try/write'])
  await expect(app.top.getByLabel('新密码')).toHaveValue('写了一半')
  const token = school.people.parentOfTwo.identities()[1]!.token
  await app.tap('提交')
  await app.toast('旧密码不正确')
  expect(school.calls('api-user/updatePassword').at(-1)!.headers.token).toBe(token)
  await app.back()
  await app.back()
  await app.shows('try/moves')
  await app.back()
  await app.shows(home)
})

test('who would rather lose it leaves, also a window that has held nothing else', async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  const opened = app.page.waitForEvent('popup')
  await app.page.evaluate(() => void window.open('/harness/index.html#/try/write'))
  const page = await opened
  await page.getByLabel('新密码').fill('写了一半')
  school.fail('api-user/updatePassword', { code: 2001 })
  await page.getByText('提交').tap()
  await page.waitForURL(/login/)
  await page.evaluate(() => history.back())
  const closed = page.waitForEvent('close')
  // The window may be gone before the browser has told of the tap.
  const tapped = page.getByText('退出', { exact: true }).tap()
  await Promise.any([closed, tapped])
  await closed
})

test('somebody else finds home, and nothing of the one before', async ({ app, school }) => {
  const { classTeacher, parentOfOne } = school.people
  await app.as(classTeacher)
  school.fail('api-user/updatePassword', { code: 2001 })
  await interrupt(app)
  const before = school.calls().length
  await app.signIn(parentOfOne.telephone)
  await app.shows(home)
  await app.sees(parentOfOne.identities()[0]!.userName)
  await expect(app.page.locator('section.page')).toHaveCount(1)
  const kept = await app.page.evaluate(() => JSON.stringify([{ ...localStorage }, { ...sessionStorage }]))
  expect(kept).not.toContain('写了一半')
  const tokens = classTeacher.identities().map(({ token }) => token)
  expect(
    school
      .calls()
      .slice(before)
      .filter(({ headers }) => tokens.includes(headers.token ?? '')),
  ).toEqual([])
})

test('until home knows who has come, nobody can be another child there', async ({ app, school }) => {
  const { parentOfTwo } = school.people
  const [sister] = parentOfTwo.identities()
  await app.as(parentOfTwo, 1)
  school.fail('api-user/updatePassword', { code: 2001 })
  await interrupt(app)
  school.fail('api-user/getUserRole', { drop: true })
  await app.signInAgain()
  await app.sees('重新加载')
  await expect(app.top.getByText('我的', { exact: true })).toHaveCount(0)
  await app.tap('用户')
  await app.sees('请选择您要使用的身份')
  await expect(app.page.getByText(sister!.userName)).toHaveCount(0)
  await app.tap('用户')
  await app.tap('重新加载')
  await app.shows('try/write')
  await expect(app.top.getByLabel('新密码')).toHaveValue('写了一半')
})

test('a half-written answer to a question is still there', async ({ app, school }) => {
  const { classTeacher, parentOfOne } = school.people
  school.leave.file({ by: parentOfOne.identities()[0]! })
  await app.as(classTeacher)
  await app.openTry('pages_manage/leave/leaveApprovalIndex')
  await app.tap('驳回')
  await app.fill('请输入驳回理由...', '请补交证明')
  school.fail('api-public/getSchoolList', { code: 2001 })
  await app.page.evaluate(() => hands.api.getSchoolList({}).catch(() => undefined))
  await app.signInAgain()
  await app.tap('确定')
  await expect.poll(() => school.leave.commits[0]).toMatchObject({ status: 2, reject: '请补交证明' })
})

test('after a reload at the sign-in page, the same person still finds the page that was asked for', async ({
  app,
  school,
}) => {
  const { parentOfOne, parentOfTwo } = school.people
  const detail = 'pages_notice/classinform/teacher/lookinform'
  const { id } = school.notices.publish({ to: school.classes.grade3class1, title: '体检' })
  for (const next of [parentOfOne, parentOfTwo]) {
    await app.as(parentOfOne)
    await app.open(home)
    school.fail('api-notice/class/classNoticeDetail', { code: 2001 })
    await app.page.evaluate(address => (location.hash = address), `#/${detail}?id=${id}`)
    await app.shows(signIn)
    await app.page.waitForFunction(() => location.hash.includes('login'))
    await app.reload()
    await app.signIn(next.telephone)
    await app.sees(next === parentOfOne ? '体检' : '消息中心')
    await app.shows(next === parentOfOne ? detail : home)
  }
})

test('an address waits for whoever signs in, and none leads back to the sign-in page', async ({
  app,
  school,
}) => {
  const asked = 'pages_other/setting/userInfo'
  const ask = (route: string) => app.page.evaluate(hash => (location.hash = hash), `#/${route}`)
  await app.start({ launchflag: true })
  await app.shows(signIn)
  await ask(asked)
  await app.page.waitForFunction(() => location.hash.includes('login'))
  await app.signIn(school.people.classTeacher.telephone)
  await app.shows(asked)
  for (const entrance of [signIn, 'pages_other/login/reg']) {
    await ask(entrance)
    await app.page.waitForFunction(() => location.hash.includes('userInfo'))
    await app.shows(asked)
  }

  // Some keep it as the app's own address.
  const kept = app.page.url().replace(asked, signIn)
  await app.page.goto('about:blank')
  await app.page.goto(kept)
  await app.shows(home)
})

test('a window that is loaded anew shows nothing of whoever was there before', async ({ app, school }) => {
  const { classTeacher, parentOfOne } = school.people
  await app.as(classTeacher)
  await app.openTry('try/moves', { name: '单小明' })
  const next = parentOfOne.identities()[0]!
  const other = await app.page.context().newPage()
  await other.goto(new URL('/documents/document.css', app.page.url()).href)
  await other.evaluate(next => {
    localStorage.setItem('userInfo', JSON.stringify(next))
    localStorage.setItem('token', JSON.stringify(next.token))
  }, next)
  // The browser tells its windows one after another.
  await app.page.waitForFunction(token => localStorage.getItem('token')?.includes(token), next.token)
  await app.reload()
  await app.shows(home)
  expect(await stack(app)).toEqual([home])
})

test('a tab comes back as a tab, and home is loaded anew', async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  await app.openTry('pages/tab/my/my')
  await app.page.evaluate(() => hands.open('/try/ring' as never))
  school.fail('api-public/getSchoolList', { code: 2001 })
  await app.page.evaluate(() => hands.api.getSchoolList({}).catch(() => undefined))
  await app.signInAgain()
  await app.shows('try/ring')
  expect(await stack(app)).toEqual(['pages/tab/my/my', 'try/ring'])
  await app.back()
  await app.tap('首页')
  await app.shows(home)
})

test('until somebody has signed in, nobody is: no message shows, and no call leads anybody away', async ({
  app,
  school,
}) => {
  const { classTeacher } = school.people
  await app.as(classTeacher)
  await app.openTry('try/write')
  school.push.send(classTeacher, { logout: '-1', title: '下线通知', content: '您的账号已在另一台手机登录' })
  await app.tap(app.page.getByRole('dialog').getByText('确定'))
  await app.shows(signIn)
  await app.tap('忘记密码')
  await app.shows('pages_other/login/forgetPassword')
  school.push.send(classTeacher, { title: '林知夏的体检结果', content: '请家长来校' })
  await app.page.evaluate(() => hands.api.getSchoolList({}).catch(() => undefined))
  await app.page.evaluate(() => new Promise(passed => setTimeout(passed, 500)))
  await app.shows('pages_other/login/forgetPassword')
  await expect(app.page.getByText('林知夏的体检结果')).toHaveCount(0)
  await app.back()
  await app.signInAgain()
  await app.shows('try/write')
})

test('an opened picture waits with its page, and hides no question from anybody', async ({ app, school }) => {
  const { classTeacher } = school.people
  const album = 'try/kit/marked-list'
  const picture = app.page.locator('.van-image-preview')
  await app.as(classTeacher)
  await app.openTry(album)
  await app.tap(app.top.getByRole('button', { name: '美术课.jpg' }))
  await expect(picture).toBeVisible()
  school.push.send(classTeacher, { logout: '-1', title: '下线通知', content: '您的账号已在另一台手机登录' })
  await app.tap(app.page.getByRole('dialog').getByText('确定'))
  await app.shows(signIn)
  await expect(picture).toBeHidden()
  await app.signInAgain()
  await expect(picture).toBeVisible()
  await app.back()
  await expect(picture).toBeHidden()
  await app.shows(album)
})

test('a tapped message leads to its page, though the sign-in ends before that opens', async ({
  app,
  school,
}) => {
  const { parentOfOne } = school.people
  await app.as(parentOfOne)
  await app.page.clock.install()
  await app.openTry(home)
  await app.sees('消息中心')
  const [parent] = parentOfOne.identities()
  school.messages.send({ to: parent!, title: '校内通知', body: '请家长来校', openPage: '/try/moves?n=6' })
  await app.sees('请家长来校')
  school.fail('api-msg/msgStatus', { code: 2001 })
  await app.page.getByRole('alert').evaluate((message: HTMLElement) => {
    message.click()
    hands.api.msgStatus({}).catch(() => undefined)
  })
  await app.shows(signIn)
  await app.page.clock.runFor(1_000)
  await app.signInAgain()
  await app.sees('{"n":"6"}')
  expect(await stack(app)).toEqual([home, 'try/moves'])
})

test('what a page could not load because the sign-in had ended, it loads when it comes back', async ({
  app,
  school,
}) => {
  await app.as(school.people.classTeacher)
  school.fail('api-user/getUserInfo', { code: 2001 })
  await app.openTry('try/moves')
  await app.page.evaluate(() => hands.open('/try/write' as never))
  await app.signInAgain()
  await app.shows('try/write')
  await app.fill('新密码', '654321')

  // Also what hangs on it: nobody reads that there is no homework.
  school.fail('api-homework/getOptionClass', { code: 2001 })
  await app.page.evaluate(() => hands.open('/pages_study/synchronousTraining/teacher/Joblist' as never))
  await app.signInAgain()
  await app.sees('口算练习第12页')
})

test.describe('a sign-in that had ended before the start', () => {
  /** A browser that takes itself for signed in, until it asks. */
  async function endSignIn(app: Phone, school: School, account: Account): Promise<void> {
    await app.as(account)
    school.sessions.endAll(account)
  }

  const start = (app: Phone, route: string) =>
    app.page.goto(new URL(`/harness/index.html#/${route}`, app.page.url()).href)

  test('keeps no message away, and loses nothing when the next one ends', async ({ app, school }) => {
    const { classTeacher } = school.people
    await endSignIn(app, school, classTeacher)
    await start(app, home)
    await app.signInAgain()
    await app.sees('消息中心')
    school.messages.send({ to: classTeacher.identities()[0]!, title: '校内通知', body: '下午放学提前' })
    await app.sees('下午放学提前')

    const editor = '/pages_notice/Campusbulletin/uploadcampusbulletin'
    await app.page.evaluate(editor => hands.goTo(editor, { menuId: 2008, isCampus: 2 }), editor)
    await app.fill('输入标题', '周四秋游')
    school.sessions.endAll(classTeacher)
    await app.page.evaluate(() => hands.api.msgStatus({}).catch(() => undefined))
    await app.signInAgain()
    await app.shows(editor)
    await expect(app.top.getByPlaceholder('输入标题')).toHaveValue('周四秋游')
  })

  const refusals = {
    'the day before': undefined,
    'at once': 0,
    'while home opens': 300,
    'when all is there': 1000,
  }
  for (const [when, delay] of Object.entries(refusals)) {
    test(`leads its user to the page that was asked for: refused ${when}`, async ({ app, school }) => {
      const { parentOfOne, parentOfTwo } = school.people
      for (const next of [parentOfOne, parentOfTwo]) {
        await endSignIn(app, school, parentOfOne)
        if (delay === undefined)
          await app.page.evaluate(() => ['token', 'acctToken'].forEach(key => delete localStorage[key]))
        for (const path of ['api-home/selHome', 'api-user/getUserRole', 'api-public/forceUpgrade'])
          school.fail(path, { delay })
        await start(app, 'try/moves?n=1%262')
        await app.signIn(next.telephone)
        await app.sees(next === parentOfOne ? '{"n":"1&2"}' : '消息中心')
        expect(await stack(app)).toEqual(next === parentOfOne ? [home, 'try/moves'] : [home])
      }
    })
  }
})
