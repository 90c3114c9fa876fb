import { expect, test } from '../fixtures'
import { home, signInPage } from './steps'

const settings = 'pages_other/setting/setting'

test('signing out keeps the account for the next time, and a refusal keeps the sign-in', async ({
  app,
  school,
}) => {
  const { parentOfOne } = school.people
  await app.as(parentOfOne)
  await app.open(settings)
  await expect(app.top.getByText('解绑微信')).toBeHidden()
  school.fail('api-user/wxmpLogout', { code: 0, msg: '请稍后再试' })
  await app.tap('退出登录')
  await app.tap('确定')
  await app.toast('请稍后再试')
  await app.shows(settings)
  await app.tap('退出登录')
  await app.tap('确定')
  await app.shows(signInPage)
  await expect(app.top.getByPlaceholder('账号')).toHaveValue(parentOfOne.telephone)
  await app.reload()
  await app.shows(signInPage)
})

test('a cancelled account leaves this phone; a refusal keeps both', async ({ app, school }) => {
  const { parentOfOne } = school.people
  await app.as(parentOfOne)
  await app.open(settings)
  school.fail('api-user/cancelledUser', { code: 0, msg: '还有未完成的订单', delay: 700 })
  await app.tap('注销账号')
  await app.tap('取消')
  await expect(app.page.getByRole('dialog')).toHaveCount(0)
  await app.tap('注销账号')
  await app.tap('确定')
  await app.toast('还有未完成的订单')
  await app.shows(settings)
  expect(school.directory.account(parentOfOne.telephone)).toBe(parentOfOne)

  await app.tap('注销账号')
  await app.tap('确定')
  await app.shows(signInPage)
  await expect.poll(() => school.directory.account(parentOfOne.telephone)).toBeUndefined()
})

test('the link to WeChat is taken off', async ({ app, school }) => {
  const { teacherAndParent } = school.people
  await app.as(teacherAndParent)
  await app.open(settings)
  await app.tap('解绑微信')
  await app.tap('确定')
  await app.toast('解绑成功,请重新登录')
  await app.shows(signInPage)
  expect(teacherAndParent.openId).toBe('')
})

test('personal details can only be saved once they are there', async ({ app, school }) => {
  const { parentOfOne } = school.people
  Object.assign(parentOfOne, { addr: '桂花路8号', email: 'xu@example.com' })
  await app.as(parentOfOne)
  school.fail('api-user/getUserInfo', { code: 0, msg: '查询失败' })
  await app.open('pages_other/setting/userInfo')
  await app.toast('查询失败')
  await expect(app.top.getByText('确定修改')).toBeHidden()
  await app.tap('重新加载')
  await expect(app.top.getByLabel('地址')).toHaveValue('桂花路8号')
  await app.fill('地址', '')
  await app.fill('联系方式', '晚上 & 周末')
  await app.tap('确定修改')
  await app.tap('确定')
  await app.toast('修改成功')
  await app.shows(home)
  expect(parentOfOne).toMatchObject({ contact: '晚上 & 周末', addr: '', email: 'xu@example.com' })
  expect(parentOfOne.telephone).toBe('10000000012')
})

test('an account that holds no details yet takes some', async ({ app, school }) => {
  const { parentOfOne } = school.people
  await app.as(parentOfOne)
  school.fail('api-user/getUserInfo', { body: JSON.stringify({ code: 1, msg: '', data: null }), times: 2 })
  await app.open('pages_other/setting/userInfo')
  await app.fill('地址', '桂花路8号')
  await app.tap('确定修改')
  await app.tap('确定')
  await app.shows(home)
  expect(parentOfOne.addr).toBe('桂花路8号')
})

test('what another phone has changed meanwhile is read before it is written over', async ({
  app,
  school,
}) => {
  const { parentOfOne } = school.people
  await app.as(parentOfOne)
  await app.open('pages_other/setting/userInfo')
  await app.fill('地址', '桂花路8号')
  Object.assign(parentOfOne, { addr: '梧桐路1号', email: 'xu@example.com' })
  await app.tap('确定修改')
  await app.tap('确定')
  await app.toast(/刚在别处改过.*梧桐路1号/)
  expect(parentOfOne.addr).toBe('梧桐路1号')
  await app.tap('确定修改')
  await app.tap('确定')
  await app.shows(home)
  expect(parentOfOne).toMatchObject({ addr: '桂花路8号', email: 'xu@example.com' })
})

test('a teacher who changes the own name finds it at home', async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  await app.open('pages_other/setting/userInfo')
  await expect(app.top.getByLabel('姓名')).toHaveValue('陈静怡')
  await app.fill('姓名', '陈静宜')
  await app.tap('确定修改')
  await app.tap('确定')
  await app.shows(home)
  await expect(app.top.locator('.bar .who')).toContainText('陈静宜')
})

test('another server gets no tokens of the one before', async ({ app, school }) => {
  await app.as(school.people.parentOfOne)
  await app.open('pages_other/login/changeHostUrl')
  const kept = (key: string) => app.page.evaluate(name => localStorage.getItem(name), key)

  await app.fill('请输入', 'javascript:alert(1)')
  await app.tap('确定修改')
  await app.toast('请输入以http或https开头的地址')
  await app.tap(app.top.getByText(/^当前:/))
  await app.tap('确定修改')
  await app.shows(signInPage)
  expect(await kept('acctToken')).not.toBeNull()

  await app.open('pages_other/login/changeHostUrl')
  await app.fill('请输入', 'http://127.0.0.1:9/')
  await app.tap('确定修改')
  await app.shows(signInPage)
  expect(await kept('catchUrl')).toBe('"http://127.0.0.1:9"')
  expect([await kept('acctToken'), await kept('token')]).toEqual([null, null])
})
