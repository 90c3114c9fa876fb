import { expect, test } from '../clock-tasks/day'
import { courseOf, pages, previewOf } from './term'

test('a family pays for a course, reads how often the child was there, and leaves it', async ({
  app,
  another,
  school,
  setTime,
}) => {
  // Two days of two people.
  test.slow()
  await setTime('2026-09-08T12:00:00')
  await app.as(school.people.parentOfTwo)
  await app.open(pages.home)
  await app.tap('切换')
  await app.tap('林致远')
  const drama = app.top.getByRole('link', { name: '英语戏剧社' })
  await app.tap(drama.getByRole('button', { name: '立即报名' }))
  await app.sees('报名孩子：林致远')
  // Eight weeks of two lessons are left, this week's first one is over.
  await app.sees('￥25 x 15天')
  await app.tap('去支付')
  await app.sees('本次需要支付375元，确定支付？')
  await app.tap('确定')
  await app.tap('取消')
  await app.toast('订单未支付')

  await app.shows(pages.home)
  const order = app.top.getByRole('link', { name: '英语戏剧社' })
  await expect(order).toContainText('待付款')
  await expect(order).toContainText('支付剩余 11时59分59秒')
  await expect(order.getByText('去支付')).toBeVisible()
  await app.tap(order)
  await app.sees('剩余支付时间：11时59分59秒订单自动取消')
  await app.tap('去支付')
  await app.tap('确定')
  await app.tap('微信支付 ￥375')
  await app.toast('支付成功')
  await app.shows(pages.home)
  await expect(order).toContainText('完成')

  const teacher = await another()
  await setTime('2026-09-09T17:25:00')
  await teacher.as(school.people.subjectTeacher)
  await teacher.open(pages.teacher)
  await teacher.tap('课堂点名')
  await teacher.tap(teacher.top.getByRole('button', { name: '英语戏剧社' }))
  await teacher.tap('未签到')
  await teacher.sees('已签到')
  await expect(teacher.top.getByRole('button', { name: '打电话给林致远的家长' })).toBeVisible()
  await teacher.tap('林致远缺课')
  await teacher.tap('点名')
  await teacher.sees('修改点名')
  await teacher.tap('点名详情')
  // Somebody else has not been at school at all.
  await teacher.tap('缺课(2/16)')
  await teacher.sees('林致远')

  await app.tap('我的课表')
  await app.tap('周')
  // The calendar alone would say another month than the figures.
  await app.tap('上个月')
  await app.sees('2026-09-07 至 2026-09-13')
  await app.tap('托管缺课')
  await app.sees('2026-09-07~2026-09-13')
  const missed = app.top.locator('section', { hasText: '托管缺课' })
  await expect(missed).toContainText('2026-09-09 17:25:00英语戏剧社')
  await app.back()

  await app.tap('托管')
  await app.tap('已报课程')
  await app.tap('退课申请')
  await app.shows('pages_study/trusteeship/apply/dropOutAndLeave')
  await app.tap('英语戏剧社')
  await app.tap('确认退课')
  await app.toast('请选择退课时间')
  await app.tap('请选择')
  await app.tap('确定')
  await app.toast('退课时间不能小于当前时间')
  await app.tap('请选择')
  await app.tap(app.page.locator('.van-picker-column').nth(2).getByText('11'))
  await app.tap('确定')
  await app.sees('￥350')
  await app.tap('确认退课')
  await app.toast('退款成功')
  await app.sees('退款金额：￥350')
  await app.back()

  const child = school.directory.students.find(({ userName }) => userName === '林致远')!
  const [, , lesson] = courseOf(school, '英语戏剧社').lessons.filter(({ day }) => day >= '2026-09-09')
  expect(school.care.roll(lesson!).get(child)).toBe(3)
})

test('one course ends at a time, for the sum that was read', async ({ app, school }) => {
  const [child] = school.people.parentOfOne.identities()
  school.care.enter({
    course: courseOf(school, '英语戏剧社'),
    student: school.directory.student(child!.id)!,
    status: 2,
    createTime: '2026-01-01 08:00:00',
  })
  await app.as(school.people.parentOfOne)
  await app.open(pages.dropOut, { studentId: child!.id, studentName: child!.userName, tag: 1 })
  const sent = () => school.calls('trusteeship-stu/refund').length
  const asked = () => school.calls('trusteeship-stu/refundAmount').length
  const pick = async (column: number, text: string) => {
    await app.tap(app.top.locator('.xp-picker, .picker-field').last())
    await app.tap(app.page.locator('.van-picker-column').nth(column).getByText(text))
    await app.tap('确定')
  }

  await pick(2, '11')
  await app.sees('￥288')
  // Another course is ticked: the day stays, the sum is its own.
  await app.tap('英语戏剧社')
  await app.sees('￥350')

  // One year too far no lesson is left to pay back.
  await pick(0, '2027')
  await app.toast('课程在这天之前已结束，请重新选择退课时间')
  const before = asked()
  await app.tap('确认退课')
  await expect.poll(asked).toBe(before + 1)
  expect(sent()).toBe(0)
  await pick(0, '2026')
  await app.sees('￥350')
  school.fail('trusteeship-stu/queryRefund', { msg: '暂时查不到退款' })
  await app.tap('确认退课')
  await app.toast('暂时查不到退款')
  // It was accepted all the same, and an impatient second tap takes the child out of no other course.
  await expect(app.top.getByRole('radio')).toHaveText(['三年级晚托班'])
  await app.tap('确认退课')
  await app.toast('请选择退课时间')
  expect(sent()).toBe(1)
  await app.tap('申请记录')
  await app.sees('退款单号')

  // Who then leaves the school as well gets back the lessons in between, too.
  const order = school.care.registrations.find(({ dropOut }) => dropOut?.amount === 350_00)!
  school.directory.release(order.student)
  expect(order.dropOut).toMatchObject({ amount: 375_00, outRefundNo: expect.stringMatching(/^TK/) })
})

test('what is settled after the course is read beforehand and afterwards', async ({ app, school }) => {
  await app.as(school.people.parentOfTwo)
  await app.open(pages.home)
  await app.tap('我的订单')
  await app.tap(app.top.getByRole('link', { name: '一年级晚托班' }))
  await app.sees('￥8 x 60天 = ￥480')

  // Whoever leaves half-way pays for the first half.
  const order = school.care.registrations.find(
    ({ course, student }) => !course.prepaid && student.userName === '林致远',
  )!
  const dropOut = { from: '2026-09-21', createTime: '2026-09-08 12:00:00', amount: 0 }
  Object.assign(order, { status: 4, dropOut })
  await app.open(pages.order, { orderId: order.id })
  await app.sees('￥8 x 30天 = ￥240')
  await app.sees('订单已完成')
  await app.open(pages.order, { orderId: 0 })
  await app.sees('订单不存在')
})

test('a payment leaves the order as it is, and no cover on the page', async ({ app, school }) => {
  await app.as(school.people.parentOfOne)
  const preview = previewOf(school, '英语戏剧社', '许沐阳')
  const orders = () => school.care.registrations.filter(one => one.student.userName === '许沐阳').slice(1)

  // Refused before there is anything to pay.
  await app.open(pages.home)
  await app.open(pages.order, preview)
  school.fail('trusteeship-stu/wxPreOrder', { msg: '支付通道维护中' })
  await app.tap('去支付')
  await app.tap('确定')
  await app.toast('支付通道维护中')
  await expect(app.page.locator('.cover')).toHaveCount(0)
  expect(orders()).toEqual([])

  await app.tap('去支付')
  await app.tap('确定')
  await app.tap('余额不足，支付失败')
  await app.toast('支付失败，请重新支付')
  expect(orders()).toMatchObject([{ status: 1 }])

  // Who has left while the order was on its way is not asked to pay on another page.
  await app.open(pages.home)
  await app.tap(app.top.getByRole('link', { name: '英语戏剧社' }).getByRole('button', { name: '立即报名' }))
  school.fail('trusteeship-stu/wxPreOrder', { delay: 1500 })
  await app.tap('去支付')
  await app.tap('确定')
  const prepared = app.page.waitForResponse(/wxPreOrder/)
  await app.page.getByRole('status').waitFor()
  await app.back()
  await app.toast('正在处理，再按一次退出')
  await app.back()
  await prepared
  await app.shows(pages.home)
  await app.tap('我的订单')
  await app.sees('支付剩余')

  // The money comes, but nobody tells the phone.
  await app.open(pages.order, preview)
  school.fail('trusteeship-stu/queryOrder', { drop: true })
  await app.tap('去支付')
  await app.tap('确定')
  await app.tap(app.page.getByRole('menuitem', { name: '微信支付' }))
  await expect.poll(orders).toMatchObject([{ status: 2 }])
})

test('two parents want the last place: one has it, the other reads why not', async ({
  app,
  another,
  school,
}) => {
  const [first, second] = [app, await another()]
  await first.as(school.people.parentOfTwo)
  await second.as(school.people.parentOfOne)
  await first.open(pages.order, previewOf(school, '国际象棋入门', '林知夏'))
  await second.open(pages.order, previewOf(school, '国际象棋入门', '许沐阳'))
  for (const phone of [first, second]) {
    await phone.tap('去支付')
    await phone.sees('确定支付？')
  }
  await first.tap('确定')
  await first.sees('余额不足，支付失败')
  await second.tap('确定')
  await second.toast('名额已满，请选择其他课程')
  await second.shows('pages/tab/index/index')

  // An order that is not paid by midnight gives its place back.
  const chess = courseOf(school, '国际象棋入门')
  const held = school.care.taken(chess).length
  await first.tap('取消')
  await first.toast('订单未支付')
  expect(held).toBe(chess.places)
})
