/*
 * Writes bulletins through the editor, from data handed over by another page and from templates,
 * then checks both the tab they land in and the fields the service received. The scheduling test
 * goes through the time pickers, including the combinations they refuse, and moves the browser's
 * clock. The other two follow content that is prefilled and may be changed, restricted or reused
 * on its way out.
 */
import type { School } from '../../school/school'
import { expect, type Phone, test } from '../fixtures'

const bulletins = 'pages_notice/Campusbulletin/Campusbulletin'
const editor = 'pages_notice/Campusbulletin/uploadcampusbulletin'
const nextYear = String(new Date().getFullYear() + 1)

/** The one bulletin that went out, as the service got it. */
function released(school: School): Record<string, string> {
  const calls = school.calls('api-notice/campus/release')
  // Exactly one release is expected; a second would mean that a refused or repeated tap went
  // through.
  expect(calls).toHaveLength(1)
  return calls[0]!.fields as Record<string, string>
}

/** Taps the field, turns its year to the next one if wanted, and confirms. */
async function pickTime(app: Phone, title: string, year?: string): Promise<void> {
  await app.tap(app.top.locator('.van-cell').filter({ hasText: title }).getByRole('button'))
  const panel = app.top.getByRole('dialog')
  // The first column holds the years. The other columns stay as they are, so a pick without a year
  // confirms the time already shown.
  if (year) await panel.locator('.van-picker-column').first().getByText(year, { exact: true }).tap()
  await panel.getByText('确定', { exact: true }).tap()
}

test('a bulletin for later waits in its own tab, with files and times as they were set', async ({
  app,
  school,
}) => {
  await app.as(school.people.head)
  await app.open(bulletins, { menuId: 2027 })
  await app.tap('添加')
  await app.tap('新建')
  await app.fill('输入标题', '明年校庆')
  await app.fill('请输入...', '欢迎回家')

  await app.choosePictures(['上传文件', '相册', '图片'], ['请柬.png'])
  await app.shows('pages/common_pages/upload_list')
  await app.top.getByText('上传成功').waitFor()
  await app.back()
  await app.shows(editor)
  await app.sees('请柬.png')

  await app.tap('定时发布')
  // Confirms the present time, which is no longer ahead when it is checked and is therefore
  // refused.
  await pickTime(app, '发布时间：')
  await app.toast('定时发布时间不能小于当前时间')
  await pickTime(app, '发布时间：', nextYear)
  await app.tap('重复发布')
  await app.tap('每月')
  // The end is now in this year, so a start in the next year has to be refused. Only after the end
  // is moved can the start be chosen again.
  await pickTime(app, '结束时间：')
  await pickTime(app, '开始时间：', nextYear)
  await app.toast('开始时间不能大于结束时间')
  await pickTime(app, '结束时间：', nextYear)
  await pickTime(app, '开始时间：', nextYear)

  // Whoever writes for too long is told, not the whole school.
  const now = Date.now()
  // Two times 366 days is 732 and carries the clock past the end of next year, whatever the date
  // today. The time accepted earlier now lies in the past, so publishing must check it again.
  await app.page.clock.setFixedTime(now + 2 * 366 * 24 * 3_600_000)
  await app.tap('直接发布')
  await app.toast('定时发布时间不能小于当前时间')
  // The clock has to go back first, or the second attempt would be refused too.
  await app.page.clock.setFixedTime(now)
  await app.tap('直接发布')

  await app.shows(bulletins)
  await expect(app.top.getByRole('tab', { name: '待发送' })).toHaveAttribute('aria-selected', 'true')
  await app.sees('明年校庆')
  await expect(app.top.locator('.notice')).toHaveText([/定时发布.*明年校庆/s])
  const fields = released(school)
  expect(fields).toMatchObject({ auto_send: '1', is_repeat: '1', repeat_type: '3' })
  expect(fields.send_time).toMatch(new RegExp(`^${nextYear}-\\d\\d-\\d\\d \\d\\d:\\d\\d:00$`))
  // Both pickers changed nothing but the year, so the times agree. An equal start and end are
  // allowed; a later start is not.
  expect(fields.end_time).toBe(fields.start_time)
  expect(school.attachments.items([fields.attachments!])).toMatchObject([{ fileName: '请柬.png' }])
})

test('a notice written elsewhere goes to those chosen here, not to those it came with', async ({
  app,
  school,
}) => {
  await app.as(school.people.classTeacher)
  // The ampersand and the percent sign would damage the text if it were not encoded on the way.
  // `person_ids` and `send_time` come along but must not reach the service.
  const data = { title: '', content: 'a & b = 100%', mark: 'x', person_ids: [20002], send_time: '2020-01-01' }
  await app.open('pages_notice/Campusbulletin/setupload', { menuId: 2027, isCampus: 1, data })
  await app.sees('三年级1班')
  await app.tap('立即提交')
  await app.shows(bulletins)
  await expect(app.top.getByRole('tab', { name: '已发送' })).toHaveAttribute('aria-selected', 'true')
  // `toEqual` fails on extra fields, which proves that the recipients and the time handed over
  // were dropped.
  expect(released(school)).toEqual({
    title: '',
    content: 'a & b = 100%',
    mark: 'x',
    obj: '3',
    class_ids: '331',
    auto_send: '0',
    is_repeat: '0',
  })
})

test('a template can be published any number of times, and a public one stays as it is', async ({
  app,
  school,
}) => {
  const templates = 'pages_notice/classinform/teacher/infordemobase'
  await app.as(school.people.classTeacher)
  await app.open(templates, { menuId: 2008 })
  await app.tap('公共')
  await app.tap('家长会邀请')
  await app.shows(editor)
  await app.fill('输入标题', '家长会')
  await app.tap('储存模板')
  await app.shows(templates)
  await expect(app.top.getByRole('tab', { name: '自创' })).toHaveAttribute('aria-selected', 'true')
  // Needs the exact match, because 家长会邀请 contains the same words.
  await expect(app.top.locator('.notice').getByText('家长会', { exact: true })).toBeVisible()
  await app.tap('公共')
  // Saving the changed title made a new template and left the public one under its old name.
  await expect(app.top.locator('.notice').filter({ hasText: '家长会邀请' })).toBeVisible()
  await app.tap('自创')

  for (const times of [1, 2]) {
    // The first round ends on another page, so the second has to open the templates again. The
    // count then rises from 1 to 2, as publishing does not use the template up.
    if (times > 1) await app.open(templates, { menuId: 2008 })
    await app.tap('家长会')
    await app.shows(editor)
    await app.tap('直接发布')
    await app.shows('pages_notice/classinform/teacher/teacherform')
    await expect(app.top.locator('.notice').getByText('家长会', { exact: true })).toHaveCount(times)
  }
})
