/*
 * Adds, changes and deletes delivery addresses on the screen and compares the result with what the
 * school keeps. The list is opened with `isClick`, for managing instead of choosing, and the form
 * is reached from it or directly by the id of an address.
 */
import { expect, test } from '../fixtures'

const list = 'pages_other/integral/store/addressList'
const form = 'pages_other/integral/store/addAddress'

test('an address is kept only with a number that can be called', async ({ app, school }) => {
  const { subjectTeacher } = school.people
  await app.as(subjectTeacher)
  await app.open(list, { isClick: 1 })
  await app.tap('添加收货地址')
  await app.shows(form)
  await app.fill('名字', '何老师')
  // Six digits are too few and twelve too many, while the seven further down are taken. Blanks,
  // plus signs and hyphens are refused too.
  for (const telephone of ['', '123456', '123456789012', '138 0000', '+861380000', '010-12345']) {
    await app.fill('手机号', telephone)
    await app.tap('保存地址')
    await app.toast('请输入正确的手机号码')
  }
  expect(school.pointsAddresses.of(subjectTeacher)).toEqual([])
  await app.fill('手机号', '1234567')
  await app.tap('女士')
  await app.tap('保存地址')
  await app.shows(list)
  await app.sees('何老师')
  expect(school.pointsAddresses.of(subjectTeacher)).toMatchObject([
    { userName: '何老师', telephone: '1234567', sex: 2, address: '', isDefault: 0 },
  ])
})

test('addresses are changed, made the default and deleted where they are managed', async ({
  app,
  school,
}) => {
  const { classTeacher } = school.people
  const [home, work] = school.pointsAddresses.of(classTeacher)
  const now = () => school.pointsAddresses.of(classTeacher)
  await app.as(classTeacher)
  await app.open(list, { isClick: 1 })
  await app.sees(home!.address)
  // Radio buttons serve to choose an address for an order, so there are none here.
  await expect(app.top.getByRole('radio')).toHaveCount(0)
  await app.tap('管理')
  await app.tap(`编辑${home!.userName}的地址`)
  await app.sees('编辑收货地址')
  await app.fill('区、街道、学校全称、小区栋楼/乡村名称', '新家')
  await app.tap('修改地址')
  await app.toast('修改成功')
  await app.shows(list)
  await app.sees('新家')
  expect(now()[0]).toEqual({ ...home, address: '新家' })

  await app.tap(app.top.getByText('默认地址').nth(1))
  await app.toast('设置成功')
  await expect.poll(() => now().map(({ id }) => id)).toEqual([work!.id, home!.id])
  // The new default has moved to the front, so the first button now belongs to `work`, and 新家 is
  // what remains.
  await app.tap(app.top.getByText('删除').first())
  await app.tap('取消')
  // Gives a deletion that was sent in spite of 取消 the time to show in the count.
  await app.settles()
  expect(now()).toHaveLength(2)
  await app.tap(app.top.getByText('删除').first())
  await app.tap('确定')
  await app.toast('删除成功')
  await expect(app.top.locator('.address')).toHaveCount(1)
  expect(now()).toMatchObject([{ address: '新家' }])
})

test('an address that did not come is not overwritten with nothing', async ({ app, school }) => {
  const { classTeacher } = school.people
  const [home] = school.pointsAddresses.of(classTeacher)
  school.fail('api-Integral/Shop/Address/SelShopAddressById', { code: 0, msg: '地址暂时查不到' })
  await app.as(classTeacher)
  await app.open(form, { id: home!.id })
  await app.toast('地址暂时查不到')
  // Without the old values there must be no button to save, or the empty fields would replace
  // them.
  await expect(app.top.getByText('修改地址')).toBeHidden()
  await app.tap('重新加载')
  await expect(app.top.getByPlaceholder('名字')).toHaveValue(home!.userName)
})
