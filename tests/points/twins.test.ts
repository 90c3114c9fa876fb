import { expect, test } from '../fixtures'

test('a family walks through all pages of its own, and asks only what concerns children', async ({
  app,
  school,
}) => {
  const { parentOfTwo } = school.people
  await app.page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  await app.as(parentOfTwo)
  await app.open('pages_stushop/student/score')
  await app.tap('积分明细>>')
  await app.shows('pages_stushop/student/scoreDetails')
  await app.sees('今天签到+0积分')

  await app.open('pages_stushop/student/rule')
  const picture = app.top.locator('img')
  await expect
    .poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth))
    .toBeGreaterThan(0)

  await app.open('pages_stushop/student/store/index', { ispopup: 1 })
  await app.sees('兑换列表')
  await app.tap(app.top.locator('.redeem-records').getByText('查看').first())
  await app.shows('pages_stushop/student/store/viewOrder')
  await app.tap('复制公司电话')
  await app.toast('已复制到粘贴板')
  expect(await app.page.evaluate(() => navigator.clipboard.readText())).toBe('057100000066')
  await app.back()
  await app.sees('兑换列表')
  await app.back()
  await expect(app.page.getByText('兑换列表')).toBeHidden()

  await app.tap(app.top.getByText('收货地址管理'))
  await app.tap('添加收货地址')
  await app.shows('pages_stushop/student/store/addAddress')
  await app.fill('手机号', '13800000000')
  await app.tap('设为默认地址')
  await app.tap('保存地址')
  await app.shows('pages_stushop/student/store/addressList')
  await expect
    .poll(() => school.pointsAddresses.of(parentOfTwo)[0])
    .toMatchObject({ telephone: '13800000000' })

  const asked = school.calls().map(({ path }) => path)
  expect(asked.filter(path => path.startsWith('api-student/Integral/')).length).toBeGreaterThan(5)
  expect(asked.filter(path => path.startsWith('api-Integral/'))).toEqual([])
})
