import { digest } from '../../school/records/digest'
import { School } from '../../school/school'
import { expect, test } from '../fixtures'
import { signInPage } from './steps'

test('registration says what is missing, one thing after the other', async ({ app, school }) => {
  await app.start({ launchflag: true })
  await app.tap('立即注册')
  const register = app.top.getByRole('button', { name: '注册', exact: true })
  const steps: [fields: Record<string, string>, toast: string][] = [
    [{}, '请输入验证码'],
    [{ 请输入验证码: '123456', 请输入密码: 'a b' }, '两次输入的密码不一致'],
    [{ 请再次输入密码: 'a b' }, '请输入号码'],
    [{ 请输入号码: '139000' }, '请输入正确的号码'],
  ]
  for (const [fields, toast] of steps) {
    for (const [field, text] of Object.entries(fields)) await app.fill(field, text)
    await app.tap(register)
    await app.toast(toast)
  }
  await app.tap('获取验证码')
  await app.toast('请输入正确的号码')
  expect(school.calls('api-user/sendVerificationCode')).toEqual([])

  await app.fill('请输入号码', '13900001234')
  await app.tap(register)
  await app.tap('同意')
  await app.toast('验证码已失效，请重新获取')
  // Without a password the school itself refuses: the account could never sign in.
  for (const field of ['请输入密码', '请再次输入密码']) await app.fill(field, '')
  await app.tap(register)
  await app.toast('密码不能为空')
  expect(school.directory.account('13900001234')).toBeUndefined()
})

test('the code button rests for a minute after a success only', async ({ app, school }) => {
  await app.page.clock.install()
  await app.start({ launchflag: true })
  await app.tap('忘记密码')
  await app.tap('获取验证码')
  await app.toast('请输入正确的手机号码')
  await app.fill('手机号', school.people.parentOfOne.telephone)
  school.fail('api-user/sendVerificationCode', { code: 0, msg: '发送太频繁' })
  await app.tap('获取验证码')
  await app.toast('发送太频繁')
  await app.tap('获取验证码')
  await expect(app.top.getByRole('button', { name: /^\d+$/ })).toBeDisabled()
  await app.page.clock.runFor(61_000)
  await expect(app.top.getByRole('button', { name: '重新获取' })).toBeEnabled()
})

test('a forgotten password is replaced', async ({ app, school }) => {
  const { telephone } = school.people.parentOfOne
  await app.start({ launchflag: true, clientid: 'phone' })
  await app.tap('记住密码')
  await app.signIn(telephone)
  await app.shows('pages/tab/index/index')
  school.push.send(school.people.parentOfOne, { logout: '-1', title: '下线通知', content: '请重新登录' })
  await app.tap('确定')
  await expect(app.page.getByPlaceholder('密码')).toHaveValue('123456')
  await app.tap('忘记密码')
  await app.fill('手机号', telephone)
  await app.tap('获取验证码')
  await expect.poll(() => school.codes.sentTo(telephone)).toBeTruthy()
  await app.fill('验证码', school.codes.sentTo(telephone)!)
  await app.fill('新密码', '新密码2026')
  await app.fill('确认密码', '新密码2026')
  await app.tap('提交')
  await app.toast('操作成功')
  await expect(app.page.getByPlaceholder('密码')).toHaveValue('')
  await app.signIn(telephone, '新密码2026')
  await app.toast('登录成功')
})

test('a new password signs the other phones out and keeps this one', async ({ app, school }) => {
  const { parentOfOne } = school.people
  const other = await app.another()
  await other.as(parentOfOne)
  await other.open('pages/tab/index/index')
  await other.sees('孩子今天')
  // The last that it asks by itself: the next would lead to sign-in without a word from the school.
  await expect.poll(() => school.calls('api-public/forceUpgrade')).toHaveLength(1)

  await app.as(parentOfOne)
  await app.open('pages_other/setting/changePassword')
  await app.fill('请输入旧密码', '123456')
  await app.tap('确定修改')
  await app.toast('密码不能少于六位')
  await app.fill('请输入新密码', '654321')
  await app.fill('请确认新密码', '65432')
  await app.sees('两次密码不一样')
  await app.fill('请确认新密码', '654321')
  await expect(app.top.getByText('两次密码不一样')).toBeHidden()
  await app.tap('确定修改')
  await app.tap('确定')
  await app.toast('修改成功')
  await app.sees('孩子今天')
  expect(parentOfOne.password).toBe(digest('654321'))

  await other.sees('密码已修改，请重新登录')
  await other.tap('确定')
  await other.shows(signInPage)
})

test('a code serves its own number, once, for ten minutes and five tries', () => {
  let now = new Date('2026-09-01T08:00:00').getTime()
  const { codes } = new School({ now: () => new Date(now), print: () => {} })
  const fresh = () => {
    codes.send('13900001234')
    return codes.sentTo('13900001234')!
  }
  const redeem = (code: string, telephone = '13900001234') => codes.redeem(telephone, code)

  const code = fresh()
  expect(() => redeem(code, '13900005678')).toThrow('验证码已失效')
  redeem(code)
  expect(() => redeem(code)).toThrow('验证码已失效')

  const late = fresh()
  now += 10 * 60_000 + 1
  expect(() => redeem(late)).toThrow('验证码已失效')

  const guessed = fresh()
  for (let attempt = 0; attempt < 5; attempt++) expect(() => redeem('wrong')).toThrow('验证码错误')
  expect(() => redeem(guessed)).toThrow('验证码已失效')
})
