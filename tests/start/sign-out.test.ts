/*
 * Ends a session in several ways and checks where the user lands, what they read and what remains
 * of the account. The school either refuses calls with code 2001 or pushes an order to log out,
 * and both lead to sign-in. From there the tests sign in again, as the same person to find their
 * page once more, or as another to see that no old token goes along.
 */
import { expect, test } from '../fixtures'
import type { Hands } from '../harness/main'

declare const hands: Hands

const signIn = 'pages_other/login/login'
const home = 'pages/tab/index/index'

test('an expired sign-in leads to sign-in once, and then back to the page', async ({ app, school }) => {
  const { parentOfTwo } = school.people
  await app.as(parentOfTwo)
  await app.openTry('try/walk', { name: '秋游' })
  for (const path of ['api-msg/msgStatus', 'api-backlog/backlogType']) school.fail(path, { code: 2001 })
  await app.page.evaluate(() => {
    const storage = { path: '/try/walk', data: { name: '秋游' } }
    // Both calls are refused at nearly the same time, yet must lead to one sign-in. The empty
    // catch keeps their rejections from going unhandled.
    for (const call of [hands.api.msgStatus({ storage }), hands.api.backlogType({ storage })])
      call.catch(() => undefined)
  })
  await app.toast('请先登录')
  // The page has waited: it is not opened a second time.
  await app.signInAgain()
  await app.shows('try/walk')
  await app.sees('秋游')
  await app.back()
  await app.shows(home)
})

test('who comes back after the sign-in has expired reads just that', async ({ app, school }) => {
  await app.as(school.people.parentOfOne)
  await app.open(home)
  // Waits for a call of the first load, so that the refusals below meet the calls made on coming
  // back.
  await expect.poll(() => school.calls('api-home/getMenuByPhotograph').length).toBe(1)
  school.fail('api-home/selHome', { code: 2001 })
  // Arrives 300 ms after the other refusal could, and must not add a word of its own.
  school.fail('api-user/getUserRole', { code: 2001, delay: 300 })
  await app.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  const toast = app.page.locator('.toast')
  await toast.getByText('请先登录').waitFor()
  // It fades, and no other word takes its place.
  await toast.getByText('请先登录').waitFor({ state: 'detached' })
  expect(await toast.count()).toBe(0)
  await app.shows(signIn)
})

test('who is signed out from elsewhere reads why and starts anew', async ({ app, school }) => {
  const { parentOfTwo, classTeacher } = school.people
  await app.as(parentOfTwo)
  await app.open(home)
  await expect.poll(() => school.calls('api-msg/getSysMsg').length).toBeGreaterThan(0)
  const order = { logout: '-1', title: '下线通知', content: '您的账号已在另一台手机登录' }
  school.push.send(parentOfTwo, order)
  // Sent twice on purpose: closing one dialog must be enough, and even 取消 doesn't avert the
  // sign-out.
  school.push.send(parentOfTwo, order)
  await app.tap(app.page.getByRole('dialog').getByText('取消'))
  await app.shows(signIn)
  await expect(app.page.getByRole('dialog')).toHaveCount(0)

  // Somebody else takes the phone: nothing of the account before goes along.
  await app.fill('账号', classTeacher.telephone)
  const before = school.calls().length
  await app.signInAgain()
  await app.shows(home)
  await app.sees(classTeacher.identities()[0]!.userName)
  // The first call after the mark must carry no token. Later ones may, but none that belongs to an
  // identity of the account before.
  const [first, ...others] = school.calls().slice(before)
  expect(first!.headers.token).toBeUndefined()
  const tokens = parentOfTwo.identities().map(({ token }) => token)
  expect(others.filter(({ headers }) => tokens.includes(headers.token ?? ''))).toEqual([])

  // A service that gives no reason signs out as well.
  school.push.send(classTeacher, { ...order, content: null! })
  await app.tap('确定')
  await app.shows(signIn)
})
