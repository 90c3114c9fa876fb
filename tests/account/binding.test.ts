import { expect, test } from '../fixtures'
import { begin, choosePlace, home, pick, signInPage } from './steps'

const writebind = 'pages_other/login/bind/writebind'

test('a newcomer registers, binds a child and stands on a home with a menu', async ({ app, school }) => {
  const telephone = '13900001234'
  const password = 'spring.2026'
  const child = school.directory.studentsIn(school.classes.grade1class2).at(-1)!
  await app.start({ launchflag: true })
  await app.tap('立即注册')
  await app.fill('请输入号码', '１３９００００１２３４')
  await app.tap('获取验证码')
  await expect.poll(() => school.codes.sentTo(telephone)).toBeTruthy()
  await app.fill('请输入验证码', school.codes.sentTo(telephone)!)
  await app.fill('请输入密码', password)
  await app.fill('请再次输入密码', password)
  await app.tap(app.top.getByRole('button', { name: '注册', exact: true }))
  await app.tap('同意')
  await app.toast('注册成功')

  await app.signIn(telephone, password)
  await app.tap('立即前往')
  await app.tap('绑定孩子')
  await app.shows(writebind)
  await choosePlace(app, '澄翊实验小学', '一年级', '2班')
  await app.fill('孩子姓名', child.userName)
  await pick(app, '请选择关系', '妈妈')
  school.fail('api-user/bindUser', { code: 2001 })
  await app.tap('绑定')
  await app.signIn(telephone, password)
  await app.shows(writebind)
  await app.tap('绑定')
  await app.toast('绑定成功')
  await app.shows(home)
  await app.sees(child.userName)
  await app.sees('孩子今天')
})

test('a child that somebody has already needs their code', async ({ app, school }) => {
  const { parentOfOne, kindergartenParent } = school.people
  const [child] = parentOfOne.identities()
  await app.as(kindergartenParent)
  await app.open(writebind)
  await app.tap('绑定')
  await app.toast('请完善信息')
  await choosePlace(app, '澄翊实验小学', '三年级', '2班')
  await app.fill('孩子姓名', child.userName)
  await app.top.getByLabel('孩子姓名').blur()
  await app.toast('未找到该学生')

  // The check follows the class, and its row goes when the class does.
  const row = app.top.getByText('输入手机尾数0012验证码（已被绑定）')
  await pick(app, '2班', '1班')
  await expect(row).toBeVisible()
  await pick(app, '1班', '2班')
  await expect(row).toBeHidden()
  await pick(app, '2班', '1班')
  await expect(row).toBeVisible()

  await pick(app, '请选择关系', '爷爷')
  await app.tap('绑定')
  await app.toast('输入验证码')
  await app.tap('获取验证码')
  await expect.poll(() => school.codes.sentTo(parentOfOne.telephone)).toBeTruthy()
  // Another check of the same name does not cut the wait for the next code short.
  const checks = () => school.calls('api-user/bindUserverification').length
  const before = checks()
  await app.top.getByLabel('孩子姓名').focus()
  await app.top.getByLabel('孩子姓名').blur()
  await expect.poll(checks).toBeGreaterThan(before)
  await expect(app.top.getByRole('button', { name: /^\d+$/ })).toBeDisabled()
  await app.fill('请输入已绑定手机的验证码', '000000')
  await app.tap('绑定')
  await app.toast('验证码错误')
  await app.fill('请输入已绑定手机的验证码', school.codes.sentTo(parentOfOne.telephone)!)
  await app.tap('绑定')
  await app.toast('绑定成功')
  expect(kindergartenParent.identities().map(({ currentName }) => currentName)).toContain(
    `${child.userName}的爷爷`,
  )
})

test('nobody binds their own child twice', async ({ app, school }) => {
  const { parentOfOne } = school.people
  await app.as(parentOfOne)
  await app.open(writebind)
  await choosePlace(app, '澄翊实验小学', '三年级', '1班')
  await app.fill('孩子姓名', parentOfOne.identities()[0].userName)
  await app.top.getByLabel('孩子姓名').blur()
  await app.sees('已被当前账号绑定，不能重复绑定')
  await expect(app.top.getByLabel('孩子姓名')).toHaveValue('')
})

test('a relation that was tapped before the list had come stays chosen', async ({ app, school }) => {
  const relations = 'api-public/getLookUpClassInfo'
  school.fail(relations, { delay: 1000 })
  school.fail(relations, { delay: 2500 })
  await app.as(school.people.parentOfOne)
  await app.open(writebind)
  await pick(app, '请选择关系', '妈妈')
  await app.settles()
  await expect(app.top.locator('.list-picker').last()).toHaveText('妈妈')
})

test('another school clears grade and class, and the way back from binding is sign-in', async ({
  app,
  school,
}) => {
  await begin(app, school.people.nobody, '绑定孩子')
  await choosePlace(app, '澄翊实验小学', '一年级', '2班')
  await app.fill('学校', '没有这所')
  await app.toast('没有数据')
  await app.fill('学校', '幼儿')
  await app.tap(app.top.locator('.schools').getByText('澄翊幼儿园'))
  await expect(app.top.locator('.list-picker')).toContainText(['请选择年级', '请选择班级', '请选择关系'])
  await expect(app.top.getByRole('button', { name: '请选择班级' })).toBeDisabled()
  await app.tap('返回')
  await app.toast('再按一次退出')
  await app.tap('返回')
  await app.shows(signInPage)
  expect(await app.page.evaluate(() => localStorage.getItem('acctToken'))).toBeNull()
})

test('a parent says who they are to which child, and lets one go', async ({ app, school }) => {
  const { parentOfTwo } = school.people
  school.directory.student(parentOfTwo.identities()[1].id)!.userName = 'Smith, Ann'
  const [first, second] = parentOfTwo.identities()
  await app.as(parentOfTwo)
  school.fail('api-user/bindStu', { code: 0, msg: '查询失败' })
  await app.open('pages_other/setting/childrenList')
  await app.toast('查询失败')
  await app.tap('重新加载')
  const row = app.top.locator('.card').filter({ hasText: second.userName })
  await app.tap(row.getByText('设置关系'))
  await app.tap(app.page.getByRole('option', { name: '外婆' }))
  await app.toast('设置成功')
  expect(parentOfTwo.identities().map(({ currentName }) => currentName)).toEqual([
    `${first.userName}的妈妈`,
    `${second.userName}的外婆`,
  ])
  await app.tap(row.getByText('解绑'))
  // As it is drawn: a line that may end at each comma would swallow the blank.
  await expect(app.page.getByRole('dialog')).toContainText('确认解绑Smith, Ann？', { useInnerText: true })
  await app.tap('确定')
  await app.shows(home)
  expect(parentOfTwo.identities()).toHaveLength(1)
})
