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
  await app.settles()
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
