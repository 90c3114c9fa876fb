import { expect, test } from '../fixtures'
import { courseOf, pages, previewOf } from './term'

test('a course text shows what it says, and can do nothing', async ({ app, school }) => {
  const course = courseOf(school, '英语戏剧社')
  course.introduce = `<p style="color: red; position: fixed; background: url(/x)" onclick="window.hit = 1">每周<b>两次</b></p>
    <script>window.hit = 1</script><img src="/missing" style="width: 50%" onerror="window.hit = 1">
    <a href="javascript:window.hit = 1">点我</a><iframe src="/"></iframe><form><input></form>`
  await app.as(school.people.parentOfOne)
  const { courseId: id, ...child } = previewOf(school, '英语戏剧社', '许沐阳')
  await app.open(pages.course, { id, ...child })
  const text = app.top.locator('.rich-text').first()
  await expect(text.locator('p')).toHaveCSS('color', 'rgb(255, 0, 0)')
  await expect(text.locator('p')).toHaveCSS('position', 'static')
  await expect(text.locator('p')).toHaveCSS('background-image', 'none')
  await expect(text.locator('img')).toHaveAttribute('style', /width: 50%/)
  await expect(text.locator('b')).toHaveText('两次')
  await app.tap('点我')
  await expect(text.locator('script, iframe, form, input, [onclick], [onerror], [href]')).toHaveCount(0)
  expect(await app.page.evaluate(() => 'hit' in window)).toBe(false)
})

test('the list asks for the chosen child, type and state', async ({ app, school }) => {
  await app.as(school.people.parentOfTwo, 1)
  await app.open(pages.home)
  const asked = () => school.calls('trusteeship-stu/trusteeshipList').at(-1)?.fields
  const place = { schoolId: '101', gradeNum: '1' }
  // Whoever is here for the younger child begins with it.
  await app.sees('一年级晚托班')
  expect(asked()).toEqual({ ...place, studentId: '20002' })
  await app.tap(app.top.getByRole('button', { name: '素质托管' }))
  await app.tap(app.top.getByRole('button', { name: '报名中' }))
  await expect.poll(asked).toEqual({ ...place, trusteeshipType: '2', status: '1' })
  await app.tap(app.top.getByRole('button', { name: '已报名' }))
  await expect.poll(asked).toEqual({ ...place, trusteeshipType: '2', status: '2', studentId: '20002' })
  await app.sees('没有更多数据')

  await app.tap('切换')
  await app.tap('林知夏')
  await app.sees('童声合唱团')
  await app.tap(app.top.getByRole('link', { name: '童声合唱团' }))
  await app.shows(pages.course)
  await app.back()
  await expect.poll(() => asked()?.studentId).toBe('20001')
  await app.sees('林知夏')
})

test('the sum that goes back is the one for the course and day on the screen', async ({ app, school }) => {
  const [child] = school.people.parentOfOne.identities()
  school.care.enter({
    course: courseOf(school, '英语戏剧社'),
    student: school.directory.student(child!.id)!,
    status: 2,
    createTime: '2026-01-01 08:00:00',
    amount: 60_000,
    days: 24,
  })
  await app.as(school.people.parentOfOne)
  await app.open(pages.dropOut, { studentId: child!.id, studentName: child!.userName, tag: 1 })
  const nextYear = String(new Date().getFullYear() + 1)
  await app.tap('请选择')
  await app.tap(app.page.locator('.van-picker-column').first().getByText(nextYear))
  school.fail('trusteeship-stu/refundAmount', { msg: '退款金额计算中' })
  await app.tap('确定')
  await app.toast('退款金额计算中')

  // Without a sum nothing is sent: it is asked for again.
  const sent = () => school.calls('trusteeship-stu/refund').length
  await app.tap('确认退课')
  await expect.poll(() => school.calls('trusteeship-stu/refundAmount').length).toBe(1)
  expect(sent()).toBe(0)
  await app.tap('英语戏剧社')
  await expect.poll(() => school.calls('trusteeship-stu/refundAmount').length).toBe(2)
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
})

test.describe('with a quick thumb', () => {
  test.use({ hasty: true })

  test('a course that is paid later is registered once, and stands in the week', async ({ app, school }) => {
    await app.as(school.people.parentOfTwo)
    await app.open(pages.home)
    await app.top.getByRole('link', { name: '英语戏剧社' }).dblclick({ delay: 20 })
    await app.shows(pages.course)
    await app.open(pages.home)
    await app.open(pages.order, previewOf(school, '童声合唱团', '林致远'))
    await app.sees('此课程在课程完结后再统计缴费')
    await app.top.getByRole('button', { name: '立即报名' }).dblclick({ delay: 20 })
    await app.toast('操作成功')
    await app.shows(pages.home)
    expect(school.calls('trusteeship-stu/register2')).toHaveLength(1)
  })
})
