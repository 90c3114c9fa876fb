/*
 * Drives the publishing pages on a simulated phone, from the first tap to what the service
 * receives. A test signs in, opens an editor or a list, often arranges a failure with
 * `school.fail` just before the step that should meet it, and then compares the screen with the
 * school's own notices, calls and to-dos. Where only the addressing matters, `sent` catches the
 * request and answers it in place of the service, while `pick` makes the choice of people or
 * classes beforehand. The order counts: an arranged failure is used up by the next matching
 * requests.
 */
import type { Page } from '@playwright/test'
import { expect, type Phone, test } from '../fixtures'

const classList = 'pages_notice/classinform/teacher/teacherform'
const editor = 'pages_notice/Campusbulletin/uploadcampusbulletin'
const schoolEditor = 'pages_notice/campusAdministration/publish'

const cards = (app: Phone) => app.top.locator('.notice')
/**
 * The text is matched as a part of the card. The numbered titles end in 号, so '通知1号' does not also
 * find '通知12号'.
 */
const card = (app: Phone, title: string) => cards(app).filter({ hasText: title })

async function write(app: Phone, title: string, content: string): Promise<void> {
  await app.fill('输入标题', title)
  await app.fill('请输入...', content)
}

/** Keeps the finger on a notice until the time has come for what it offers. */
async function hold(app: Phone, title: string, until: () => Promise<unknown>): Promise<void> {
  // Pressing happens wherever the pointer stands, so it is first brought over the card. The button
  // is released only once `until` has resolved, which lets the caller look at the screen during
  // the hold.
  await card(app, title).first().hover()
  await app.page.mouse.down()
  await until()
  await app.page.mouse.up()
}

/** What goes out when it is published as it stands; the service refuses it, so that the editor stays. */
async function sent(page: Page): Promise<Record<string, string | string[]>> {
  // The route stays on the page after this function returns, so later releases from the same page
  // are answered here too and do not reach the school.
  await page.route('**/release', route => route.fulfill({ json: { code: 0, msg: '', data: null } }))
  // Waiting begins together with the tap, because a request that left before anybody listened
  // would be missed.
  const [request] = await Promise.all([
    page.waitForRequest('**/release'),
    page.getByText('直接发布', { exact: true }).tap(),
  ])
  const fields = new URLSearchParams(request.postData() ?? '')
  // Title and content are the tests' own input; what remains is the audience, the timing and the
  // kind of receipt.
  fields.delete('title')
  fields.delete('content')
  return Object.fromEntries(
    [...new Set(fields.keys())].map(name => {
      // A field sent several times becomes a list and one sent once a plain string:
      // person_ids=1001&person_ids=1004 gives ['1001', '1004'], while a single person_ids=20001
      // gives '20001'.
      const values = fields.getAll(name)
      return [name, values.length > 1 ? values : values[0]!]
    }),
  )
}

/** Ticks these on the picker, in the folded section if there is one, and hands them over. */
async function pick(app: Phone, opener: string, names: string[], folded?: string): Promise<void> {
  // A tap toggles a checkbox, so naming what is already ticked takes it off, and an empty list
  // confirms the choice as it stands.
  await app.tap(`选择${opener}`)
  await app.shows('pages/common_pages/select_person')
  if (folded) await app.tap(folded)
  for (const name of names) await app.tap(app.top.getByRole('checkbox', { name, exact: true }))
  await app.tap('确定')
}

test('a notice is published once, however often one taps and though no answer comes, and rings at the parents’', async ({
  app,
  school,
}) => {
  const { classTeacher, parentOfOne } = school.people
  const parent = await app.another()
  await parent.as(parentOfOne)
  // The parent must have the app open before the notice goes out, or there would be no page on
  // which the message could appear.
  await parent.open('pages/tab/index/index')

  await app.as(classTeacher)
  await app.open(classList, { menuId: 2008 })
  await app.tap('添加')
  await app.tap('新建')
  await app.shows(editor)
  await write(app, '周四秋游', '8:00 校门口集合\n带水 & 午餐 <b>100%</b> 🍎')
  await app.tap('签名')
  // The service carries out the release but its answer is withheld, so the editor has to find out
  // by itself that the notice exists.
  school.fail('api-notice/class/release', { lost: true })
  // Both run side by side, since the message may reach the parent before the double tap has
  // finished.
  await Promise.all([parent.sees('周四秋游'), app.page.getByText('直接发布', { exact: true }).dblclick()])

  await app.shows(classList)
  await expect(app.top.getByRole('tab', { name: '已发送' })).toHaveAttribute('aria-selected', 'true')
  // The `s` flag lets the dots run across line breaks. The markup in the text must show as typed,
  // and 36 is the size of the class.
  await expect(card(app, '周四秋游')).toHaveText(/已发布.*<b>100%<\/b> 🍎.*需签名.*已完成：0，未完成：36/s)
  // One call in all: neither the second tap nor the missing answer may have sent the notice again.
  expect(school.calls('api-notice/class/release')).toHaveLength(1)
  expect(school.todos.of(parentOfOne.identities()[0]!)).toMatchObject([{ name: '周四秋游', type: 8 }])
})

test('what is missing is said, and a lost network loses no text', async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  await app.open(editor, { menuId: 2008, isCampus: 2 })
  await app.tap('直接发布')
  await app.toast('请先输入标题')
  // The title consists of an ideographic space and a plain one, so a check that knows only the
  // plain space would let it pass.
  await write(app, '　 ', '正文')
  await app.tap('储存草稿')
  await app.toast('标题不能全是空格')
  // Long texts must not make the page jump away from under the finger that leaves them.
  const long = '一段写了很久的话\n'.repeat(30)
  // The title is the word null, which must travel as ordinary text. The content has 30 lines of
  // eight characters.
  await write(app, 'null', long)
  await app.tap('定时发布')
  await app.tap('直接发布')
  await app.toast('请完善定时发布时间')
  // The second tap switches the timing off again, so that the next release goes out at once.
  await app.tap('定时发布')

  // This request is cut off in the browser and does not reach the school, which is why the calls
  // counted at the end hold one title and not two.
  await app.page.route('**/release', route => route.abort(), { times: 1 })
  await app.tap('直接发布')
  await app.toast('没有收到回应，可能已经成功，请核对后再试')
  await expect(app.top.getByPlaceholder('请输入...')).toHaveValue(long)
  await app.tap('直接发布')
  await expect
    .poll(() => school.calls('api-notice/class/release').map(({ fields }) => fields.title))
    .toEqual(['null'])
})

test('rights that did not come are asked for again, and nobody gets a notice unseen', async ({
  app,
  school,
}) => {
  await app.as(school.people.head)
  // Two failures are arranged: opening the page uses up one and the first tap on publish the
  // other. The second tap gets the rights, but still stops, because the audience was not on the
  // screen when the finger came down.
  school.fail('api-user/getMenuLevel', { status: 500, times: 2 })
  await app.open(editor, { menuId: 2027, isCampus: 1 })
  await app.toast('网络或服务器出错')
  await write(app, '公告', '内容')
  await app.tap('直接发布')
  await app.toast('网络或服务器出错')
  await app.tap('直接发布')
  await app.toast('请先确认接收范围')
  await app.sees('全校')
  expect(await sent(app.page)).toMatchObject({ obj: '1', school_id: '101' })
})

test('a notice for one child still goes to one family when the sign-in has ended over it', async ({
  app,
  school,
}) => {
  await app.as(school.people.classTeacher)
  await app.open(editor, { menuId: 2008, isCampus: 2 })
  await write(app, '林知夏的体检结果', '请带她去复查 100% & "准时"\n三楼')
  await pick(app, '指定人：', ['林知夏'])
  await app.tap('签名')
  // The code 2001 ends the sign-in in the middle of the release. What was typed and chosen must
  // still be there when the editor returns.
  school.fail('api-notice/class/release', { code: 2001 })
  await app.tap('直接发布')
  await app.signInAgain()
  await app.shows(editor)
  await app.tap('直接发布')
  await app.shows(classList)
  const published = school.notices.newestFirst(({ title }) => title === '林知夏的体检结果')
  // One notice with one receipt proves two things: the tap after the new sign-in did not publish
  // twice, and the choice of a single child did not widen to the class.
  expect(published).toMatchObject([{ receipt: 'signature', receipts: [{ userName: '林知夏' }] }])
})

test('whoever leaves while a notice goes out learns that it did, and finds it in the list', async ({
  app,
  school,
}) => {
  await app.as(school.people.classTeacher)
  await app.open(classList, { menuId: 2008, tabIndex: 1 })
  await app.tap('添加')
  await app.tap('新建')
  await write(app, '周四秋游', '8:00 校门口集合')
  // The delay leaves the release unanswered long enough for both steps back to happen first.
  school.fail('api-notice/class/release', { delay: 2500 })
  // Going back starts only when the request is really out; earlier there would be nothing in
  // progress to warn about.
  await Promise.all([app.page.waitForRequest('**/release'), app.tap('直接发布')])
  await app.back()
  await app.toast('正在处理，再按一次退出')
  await app.back()
  await app.shows(classList)
  // The list is seen without the notice first, so the card that follows the toast must come from a
  // refresh and not from the first load.
  await expect(card(app, '周四秋游')).toHaveCount(0)
  await app.toast('发布成功')
  await expect(card(app, '周四秋游')).toHaveCount(1)
})

test('a draft that does not come can be asked for again, and is no empty form meanwhile', async ({
  app,
  school,
}) => {
  const drafts = 'pages_notice/classinform/teacher/informdraft'
  await app.as(school.people.classTeacher)
  await app.open(editor, { menuId: 2008, isCampus: 2 })
  await write(app, '家长会', '周五下午')
  await app.tap('储存草稿')
  await app.shows(drafts)
  school.fail('api-notice/class/edit', { status: 500 })
  await app.tap('家长会')
  await app.shows(editor)
  await app.sees('网络或服务器出错')
  // While the stored text is missing there must be no button for saving, or an empty form could
  // take the place of the draft.
  await expect(app.top.getByRole('button', { name: '储存草稿' })).toHaveCount(0)
  await app.tap('重新加载')
  await expect(app.top.getByPlaceholder('请输入...')).toHaveValue('周五下午')

  // A refusal brings the page up to date, but not back to what was stored, even where nothing is any more.
  await app.fill('请输入...', '周五下午三点')
  // In both rounds the save is refused and the editor asks for the draft again; in the second,
  // that request is told that the draft is gone. The edited text must outlast both.
  for (const isGone of [false, true]) {
    school.fail('api-notice/class/saveDraft', { msg: '系统繁忙' })
    if (isGone) school.fail('api-notice/class/edit', { msg: '内容不存在或已被删除' })
    // The wait is set up before the tap, since the reload follows the refusal without further
    // action.
    const loaded = app.page.waitForResponse('**/api-notice/class/edit')
    await app.tap('储存草稿')
    await loaded
  }
  await app.tap('储存草稿')
  await app.shows(drafts)
  // A list with one pattern demands exactly one card, so this checks the kept text and also that
  // no second draft arose.
  await expect(cards(app)).toHaveText([/周五下午三点/])
})

test('a draft waits at home, goes on where it was left and is used up by publishing', async ({
  app,
  school,
}) => {
  const drafts = 'pages_notice/classinform/teacher/informdraft'
  await app.as(school.people.classTeacher)
  await app.open(editor, { menuId: 2008, isCampus: 2 })
  await write(app, '家长会', '周五下午')
  // It has arrived, and stays one draft.
  school.fail('api-notice/class/saveDraft', { lost: true })
  await app.tap('储存草稿')
  await app.toast('没有收到回应')
  // The first save was stored although no answer came. Saving again must meet the same draft,
  // which the single card further down confirms.
  await app.tap('储存草稿')
  await app.sees('保存成功，跳转处理中')
  await app.shows(drafts)

  await app.tap('家长会')
  await app.shows(editor)
  await expect(app.top.getByPlaceholder('请输入...')).toHaveValue('周五下午')
  await app.fill('请输入...', '周五下午三点')
  await app.tap('储存草稿')
  await app.shows(drafts)
  await expect(cards(app)).toHaveText([/周五下午三点/])

  await app.tap('家长会')
  await app.shows(editor)
  await expect(app.top.getByPlaceholder('输入标题')).toHaveValue('家长会')
  await app.tap('直接发布')
  await app.shows(classList)
  await expect(card(app, '家长会')).toHaveText(/已发布/)
  await app.tap('添加')
  await app.tap('草稿')
  await app.shows(drafts)
  // Publishing from the draft has emptied the list; a draft left behind could be sent a second
  // time.
  await app.sees('没有更多数据')
})

test('a bulletin goes to exactly those whom the screen names', async ({ app, school }) => {
  await app.as(school.people.head)
  await app.open(editor, { menuId: 2027, isCampus: 1 })
  await write(app, '公告', '内容')
  // These fields belong to any release at once. `toEqual` lets nothing else through, so a leftover
  // id from an earlier choice makes a comparison fail.
  const atOnce = { auto_send: '0', is_repeat: '0', type: '1' }
  expect(await sent(app.page)).toEqual({ ...atOnce, obj: '1', school_id: '101' })

  await app.tap('教师')
  await pick(app, '指定人：', ['陈静怡', '何俊峰'])
  // Named people take the place of the wider audience: the school's id is no longer sent.
  expect(await sent(app.page)).toEqual({ ...atOnce, obj: '2', person_ids: ['1001', '1004'] })

  await app.tap('班级')
  // Changing the kind of recipient drops the two teachers chosen before, and with nothing narrower
  // chosen the whole school is meant again.
  expect(await sent(app.page)).toEqual({ ...atOnce, obj: '3', school_id: '101' })
  await pick(app, '指定班级：', ['三年级1班', '三年级2班'])
  await pick(app, '指定人：', ['林知夏'], '点击显示36个')
  // Two classes and one child are chosen, and the narrowest choice wins: only the child's id goes
  // out, without the class ids.
  expect(await sent(app.page)).toEqual({ ...atOnce, obj: '3', person_ids: '20001' })

  // Her class is taken back: she is not offered any more, and must not get it.
  await pick(app, '指定班级：', ['三年级1班'])
  await expect(app.top.getByText('林知夏')).toHaveCount(0)
  // Of classes 331 and 332 the first was unticked, so 332 remains. The child belonged to the first
  // and falls away with it.
  expect(await sent(app.page)).toEqual({ ...atOnce, obj: '3', class_ids: '332' })

  // Taking back the last class removes the choice of persons as well, and the notice is addressed
  // to the whole school again.
  await app.tap('三年级2班')
  await app.tap('确定')
  await expect(app.top.getByRole('group', { name: '指定人：' })).toHaveCount(0)
  expect(await sent(app.page)).toEqual({ ...atOnce, obj: '3', school_id: '101' })
})

test('nobody gets a notice for somebody else because a list did not come', async ({ app, school }) => {
  const students = 'api-public/getClassStu'
  await app.as(school.people.head)
  await app.open(editor, { menuId: 2027, isCampus: 1 })
  await write(app, '林知夏的体检结果', '请带她去复查')

  // Without the classes there is nothing to choose from, and nobody is written to instead.
  school.fail('api-public/getSchoolClass', { drop: true, times: 3 })
  await app.tap('班级')
  await app.toast('网络连接失败')
  await app.tap('选择指定班级：')
  await app.toast('网络连接失败')
  await app.tap('直接发布')
  await app.toast('请先确认接收范围')
  await pick(app, '指定班级：', ['三年级1班'])
  await pick(app, '指定人：', ['林知夏'])

  // The first failure is met when the class picker closes, the second on the tap to publish. The
  // child chosen earlier must survive both, as the caught request shows.
  school.fail(students, { drop: true, times: 2 })
  await pick(app, '指定班级：', [])
  await app.toast('网络连接失败')
  await app.tap('直接发布')
  await app.toast('网络连接失败')
  expect(await sent(app.page)).toMatchObject({ person_ids: '20001' })

  // She has left the class since: the head reads so before anybody gets it.
  school.fail(students, { drop: true })
  await pick(app, '指定班级：', [])
  await app.toast('网络连接失败')
  // This is a successful answer with no students in it, unlike the dropped connection before. The
  // child is now known to be missing, so publishing has to stop and say so.
  school.fail(students, { body: JSON.stringify({ code: 1, msg: '', data: [] }) })
  await app.tap('直接发布')
  await app.toast('林知夏已不在可选范围内，请核对后再发布')
  expect(school.notices.newestFirst(({ title }) => title === '林知夏的体检结果')).toEqual([])

  // Nor does she fall away unseen where the head only looks at the classes again.
  await pick(app, '指定班级：', [])
  await pick(app, '指定人：', ['许沐阳'])
  // The child leaves the directory between two visits to the class picker. Confirming the same
  // classes again brings a new list, and the missing name must be mentioned.
  school.directory.release(school.directory.students.find(({ userName }) => userName === '许沐阳')!)
  await pick(app, '指定班级：', [])
  await app.toast('许沐阳已不在可选范围内，请核对后再发布')
})

test('a grade leader writes to the staff of the own grade', async ({ app, school }) => {
  await app.as(school.people.gradeLeader)
  await app.open(schoolEditor)
  await write(app, '教研', '周五')
  const atOnce = { auto_send: '0', is_repeat: '0', type: '1' }
  expect(await sent(app.page)).toEqual({ ...atOnce, obj: '1', grade_ids: '3' })
  await app.tap('班主任')
  await pick(app, '指定人：', ['陈静怡'])
  // A named person goes out without `obj` here, while the bulletin editor sends it along with the
  // ids.
  expect(await sent(app.page)).toEqual({ ...atOnce, person_ids: '1001' })
  await app.tap('班级')
  await pick(app, '指定班级：', ['三年级1班'])
  await app.tap('学科老师')
  expect(await sent(app.page)).toEqual({ ...atOnce, obj: '4', class_ids: '331' })
})

test('held rows can be deleted where they are one’s own, and the list keeps its place', async ({
  app,
  school,
}) => {
  const { classes, people } = school
  // Forty notices push number 12 far down. After number 40 is deleted, 27 newer ones still stand
  // above it, so it has to be scrolled to.
  for (let number = 1; number <= 40; number++) {
    school.notices.publish({ to: classes.grade3class1, title: `通知${number}号` })
  }
  await app.as(people.classTeacher)
  await app.open(classList, { menuId: 2008 })
  await expect(card(app, '通知40号')).toHaveText(/已接收/)
  // Held for half a second in the list of received notices, the row must offer no deletion, and
  // letting go must not open the notice either.
  await hold(app, '通知40号', () => app.page.waitForTimeout(500))
  await expect(app.page.getByText('删除')).toHaveCount(0)
  await app.shows(classList)

  await app.tap('已发送')
  await hold(app, '通知40号', () => app.sees('删除'))
  await app.tap('删除')
  await app.sees('是否要删除此条通知？')
  await app.tap('确定')
  await expect(card(app, '通知40号')).toHaveCount(0)

  // Each round scrolls the last card into view, which makes the list load more. The short timeout
  // keeps a round brief until number 12 has come.
  await expect(async () => {
    await cards(app).last().scrollIntoViewIfNeeded()
    await expect(card(app, '通知12号')).toBeVisible({ timeout: 500 })
  }).toPass()
  await card(app, '通知12号').scrollIntoViewIfNeeded()
  await app.tap('添加')
  await app.tap('模板')
  await app.shows('pages_notice/classinform/teacher/infordemobase')
  await app.back()
  await app.shows(classList)
  // Being in the list is not enough: the card must lie within the visible part, just as it did
  // before the other page was opened.
  await expect(card(app, '通知12号')).toBeInViewport()
})

test('a tap right after the finger has left a held row counts', async ({ app, school }) => {
  const { classes, people } = school
  school.notices.publish({ to: classes.grade3class1, title: '通知1号' })
  await app.as(people.classTeacher)
  await app.open(classList, { menuId: 2008 })
  await app.tap('已发送')
  // The position is measured while the finger is still down and used after it has been lifted, so
  // it is kept outside the callback.
  let place = { x: 0, y: 0 }
  await hold(app, '通知1号', async () => {
    await app.sees('删除')
    // Longer than what has just opened takes no taps.
    await app.page.waitForTimeout(800)
    place = (await app.page.getByText('删除', { exact: true }).boundingBox())!
  })
  // Tapping at bare coordinates skips the waiting that a locator does, so this really is the first
  // moment after the release. Ten pixels in from the corner lies on the label.
  await app.page.touchscreen.tap(place.x + 10, place.y + 10)
  await app.sees('是否要删除此条通知？')
})
