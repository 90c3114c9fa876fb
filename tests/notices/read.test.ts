/*
 * Follows a notice on the phones of those who receive it: opening, confirming, signing, and going
 * on to the next one. Most tests publish straight into the school, let the app act on it, and read
 * the result from the receipts of the returned notice, which change in place. `reach` turns
 * accounts into addressees, while `writes` draws a signature through `touches`. Failures and late
 * answers are arranged before the step that should meet them. Several tests change the school
 * behind the app's back, to stand for another phone.
 */
import type { Addressee } from '../../school/office/audience'
import type { Account } from '../../school/records/types'
import type { School } from '../../school/school'
import { expect, type Phone, test } from '../fixtures'

const home = 'pages/tab/index/index'
const list = 'pages_notice/classinform/teacher/teacherform'
const detail = 'pages_notice/classinform/teacher/lookinform'
const schoolDetail = 'pages_notice/campusAdministration/detail'
const sign = 'pages_notice/classinform/teacher/sign'
const load = 'api-notice/school/getSchoolNoticeStateList'

/** A parent is reached through the child. */
function reach(...accounts: Account[]): Addressee[] {
  return accounts
    .flatMap(account => account.identities())
    .map(({ id, userName, identity }) => ({ id, userName, identity }))
}

function publisher(school: School) {
  return school.people.classTeacher.identities()[0]
}

interface Point {
  x: number
  y: number
}

/** A finger that is put down, moved and lifted; `rest` keeps it down for so many milliseconds. */
async function touches({ page }: Phone, path: Point[], rest = 0): Promise<void> {
  // A session with the browser's debugging protocol is needed because a plain tap cannot move a
  // finger along a path. This ties the helper to Chromium.
  const finger = await page.context().newCDPSession(page)
  // The first point puts the finger down and the rest move it, so the path needs at least one
  // point; with a single one it is a tap, or a long press if `rest` is given.
  const [first, ...others] = path.map(point => ({ touchPoints: [point] }))
  await finger.send('Input.dispatchTouchEvent', { type: 'touchStart', ...first! })
  for (const next of others) await finger.send('Input.dispatchTouchEvent', { type: 'touchMove', ...next })
  await page.waitForTimeout(rest)
  // Lifting is sent with an empty list of points, as no finger is left on the screen.
  await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  await finger.detach()
}

/** Writes two strokes, as shares of the paper. */
async function writes(phone: Phone): Promise<void> {
  await phone.shows(sign)
  const canvas = phone.top.locator('canvas')
  // The question that led here may still lie over the paper.
  await canvas.tap({ trial: true })
  const paper = (await canvas.boundingBox())!
  // Turns shares into screen positions. On a paper 300 wide and 200 high whose corner is at (10,
  // 50), at(0.2, 0.4) gives (70, 130).
  const at = (x: number, y: number) => ({ x: paper.x + paper.width * x, y: paper.y + paper.height * y })
  await touches(phone, [at(0.2, 0.4), at(0.3, 0.35), at(0.45, 0.3), at(0.4, 0.5), at(0.25, 0.7)])
  await touches(phone, [at(0.55, 0.3), at(0.6, 0.45), at(0.7, 0.55), at(0.85, 0.65), at(0.9, 0.5)])
}

test('a teacher asks for signatures, two parents give them, and the count moves', async ({ app, school }) => {
  const { classTeacher, parentOfTwo, parentOfOne } = school.people
  const mother = await app.another()
  const father = await app.another()
  await mother.as(parentOfTwo)
  await father.as(parentOfOne)
  // Both phones must be on the home page before the notice is published, so that its message
  // reaches them there.
  for (const phone of [mother, father]) {
    await phone.open(home)
    await phone.sees('消息中心')
  }
  const notice = school.notices.publish({
    to: reach(parentOfTwo, parentOfOne),
    publisher: publisher(school),
    title: '秋游同意书',
    receipt: 'signature',
  })

  await mother.tap(mother.page.getByRole('alert').getByText('班级通知'))
  await mother.shows(detail)
  await mother.sees('我需提交')
  await mother.tap('林致远')
  await mother.sees('这条通知需要签名')
  await mother.tap('前往签名')
  await writes(mother)
  await mother.tap('完成')
  await mother.shows(detail)
  // The second child was chosen first, so the middle receipt is the one given. Polling is needed
  // since the page may return before the service has written it.
  await expect.poll(() => notice.receipts.map(({ given }) => given)).toEqual([false, true, false])
  await expect(mother.top.getByRole('tab', { name: '已签名(1)' })).toBeVisible()
  await mother.tap(mother.top.getByRole('button', { name: '林知夏' }))
  await mother.tap('前往签名')
  await writes(mother)
  await mother.tap('完成')
  // With a child still open the signature led back to the notice; after the last one it leads
  // home.
  await mother.shows(home)

  await app.as(classTeacher)
  await app.open(list, { tabIndex: 1 })
  await app.sees('已完成：2，未完成：1')
  await app.tap('秋游同意书')
  await app.shows(detail)
  const signature = app.top.getByRole('img', { name: '林致远的签名' })
  await expect(signature).toBeVisible()
  // A picture that failed to load would have a natural width of 0, even though its element is
  // visible.
  await expect
    .poll(() => signature.evaluate(image => (image as HTMLImageElement).naturalWidth))
    .toBeGreaterThan(300)

  // The message from the publication must be gone first, or the next step could tap that one
  // instead of the reminder.
  await father.page.getByRole('alert').waitFor({ state: 'detached' })
  await app.tap('未签名(1)')
  // The banner stays for some seconds only.
  await Promise.all([
    father.tap(father.page.getByRole('alert').getByText('秋游同意书')),
    app.tap('催交提醒').then(() => app.toast('发送催交提醒成功')),
  ])
  await father.shows(detail)
  // The father's notice must show no picture at all, though two signatures of the other family are
  // already stored.
  await expect(father.top.locator('img')).toHaveCount(0)
  await father.tap('签名')
  await writes(father)
  await father.tap('完成')
  await father.shows(home)
  expect(notice.receipts.every(({ given, signature }) => given && signature)).toBe(true)
  expect(school.todos.of(parentOfOne.identities()[0]!).filter(({ id }) => id === notice.id)).toEqual([])
})

/**
 * Mixes what could go wrong in showing a text: three kinds of line end, markup, an entity, an
 * emoji, an address in capitals, and addresses directly followed by Chinese punctuation. The long
 * tail makes sure that nothing is cut off.
 */
const written = [
  '家长您好：  报名见 HTTP://www.chengyi.cn:8080/a/b?x=1&y=<2>，或 https://school.edu.cn。\r\n',
  '<b>带齐</b>&nbsp;文具😀\r\r',
  '不是地址：javascript:alert(1) www.chengyi.cn http://localhost/\n',
  '字'.repeat(4_860),
].join('')

test('a text reads as it was written, and only its web addresses can be tapped', async ({ app, school }) => {
  const { head, classTeacher } = school.people
  const [by] = head.identities()
  const notice = school.notices.publish({
    family: 'school',
    to: reach(classTeacher),
    publisher: by,
    title: '<i>期末</i> & 安排',
    content: written,
  })
  await app.as(classTeacher)
  await app.open(schoolDetail, { id: notice.id })
  await app.sees('<i>期末</i> & 安排')
  const text = app.top.locator('.linked-text')
  // On the screen a pair \r\n and a lone \r each count as one line break, so the \r\r after the
  // emoji must give two.
  expect(await text.evaluate(element => (element as HTMLElement).innerText)).toBe(
    written.replace(/\r\n?/g, '\n'),
  )
  // The full-width comma and full stop end an address, while `<2>` belongs to it. The script
  // address, the bare host name and localhost stay plain text.
  await expect(text.getByRole('link')).toHaveText([
    'HTTP://www.chengyi.cn:8080/a/b?x=1&y=<2>',
    'https://school.edu.cn',
  ])
  const context = app.page.context()
  // The address is answered locally, so the test does not depend on a network.
  await context.route('https://school.edu.cn/', route => route.fulfill({ body: '' }))
  const [opened] = await Promise.all([
    context.waitForEvent('page'),
    app.tap(text.getByText('https://school.edu.cn')),
  ])
  // The opened page must have no handle on the app's window.
  expect(await opened.evaluate(() => window.opener)).toBeNull()
  await opened.close()

  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await touches(app, [{ x: 100, y: 230 }], 600)
  await app.toast('内容已复制')
  // Holding the text copies it as stored, with its original line ends, not as the screen
  // normalised it.
  expect(await app.page.evaluate(() => navigator.clipboard.readText())).toBe(written)
})

test('in the to-do walk each notice leads to the next when all children are answered for', async ({
  app,
  school,
}) => {
  const { parentOfTwo } = school.people
  const to = reach(parentOfTwo)
  const last = school.notices.publish({ to, title: '家长会', receipt: 'signature' })
  // Published second but met first, since the walk begins with the newest notice.
  const first = school.notices.publish({ to, title: '校服尺码', receipt: 'confirmation', family: 'campus' })
  await app.as(parentOfTwo)
  await app.open(list)
  // The entry is removed while another page is open, before going back to home, where the question
  // about open items is then answered.
  await app.page.evaluate(() => localStorage.removeItem('backlogshow'))
  await app.back()
  await app.tap('立即处理')

  await app.shows('pages_notice/Campusbulletin/particulars')
  await app.sees('校服尺码')
  // While a child is unanswered there is no button to go on; answering for both moves to the next
  // notice without a further tap.
  await expect(app.top.getByText('下一条')).toHaveCount(0)
  for (const child of ['林知夏', '林致远']) {
    await app.tap(app.top.getByRole('button', { name: child }))
    await app.tap('提交确认')
    await expect.poll(() => first.receipts.find(({ userName }) => userName === child)!.given).toBe(true)
  }
  await app.shows(detail)
  await app.sees('家长会')
  expect(first.receipts.every(({ given }) => given)).toBe(true)
  // Nothing follows the last notice, so its button is disabled, and merely arriving there has not
  // answered it.
  await expect(app.top.getByRole('button', { name: '下一条' })).toBeDisabled()
  expect(last.receipts.some(({ given }) => given)).toBe(false)
})

test('where somebody else was quicker, or the notice is gone, home offers what is left', async ({
  app,
  school,
}) => {
  const { parentOfOne } = school.people
  const ask = (title: string) =>
    school.notices.publish({ to: reach(parentOfOne), title, receipt: 'confirmation', family: 'campus' })
  // The newest comes first in the walk, so 家长会 is offered before 校服尺码, and 停课通知 is last.
  ask('停课通知')
  const settled = ask('校服尺码')
  const deleted = ask('家长会')
  await app.as(parentOfOne)
  await app.open(list)
  await app.page.evaluate(() => localStorage.removeItem('backlogshow'))
  await app.back()
  await app.tap('立即处理')
  await app.sees('家长会')

  // On the other parent's phone.
  settled.receipts[0]!.given = true
  // No request passes through the service here, so the receipt and the message that belongs to it
  // are each settled by hand.
  school.messages.settle(school.notices.pageOf(settled))
  await app.tap('下一条')
  await app.sees('校服尺码')
  await expect(app.top.locator('.bottom-bar')).toHaveCount(0)
  await app.back()
  // Three were open and one was settled elsewhere, which leaves two. After the removal below, one
  // remains.
  await app.sees('您还有2条事项待处理，是否前往处理？')

  // Home still counts the removed notice until it is tapped; the attempt to open it corrects the
  // number.
  school.notices.remove(deleted)
  await app.tap('立即处理')
  await app.toast('通知不存在或已被删除')
  await app.sees('您还有1条事项待处理，是否前往处理？')
  await app.tap('立即处理')
  await app.sees('停课通知')
})

test('a signature waits for its parent to sign in again', async ({ app, school }) => {
  const { parentOfOne } = school.people
  const notice = school.notices.publish({
    to: reach(parentOfOne),
    publisher: publisher(school),
    receipt: 'signature',
  })
  await app.as(parentOfOne)
  await app.open(detail, { id: notice.id, isListJump: 1 })
  await app.tap('签名')
  await writes(app)
  // The sign-in ends while the picture is being uploaded, when the strokes exist nowhere but in
  // the app.
  school.fail('api-public/upload', { code: 2001 })
  await app.tap('完成')
  await app.signInAgain()
  await app.shows(detail)
  await app.tap('重新提交签名')
  // The empty object matches any stored signature but not a missing one, so the drawing must have
  // arrived without being made again.
  await expect.poll(() => notice.receipts[0]).toMatchObject({ given: true, signature: {} })
  await expect(app.top.getByText('重新提交签名')).toHaveCount(0)
})

test('a message answered over a half-written notice leads back to it, also when its answer comes late', async ({
  app,
  school,
}) => {
  const { head, classTeacher } = school.people
  const ask = (title: string) =>
    school.notices.publish({
      family: 'school',
      to: reach(classTeacher),
      publisher: head.identities()[0],
      receipt: 'confirmation',
      title,
    })
  const editor = 'pages_notice/Campusbulletin/uploadcampusbulletin'
  const submit = 'api-notice/school/submitSchoolNoticeDetail'
  const confirm = app.top.getByRole('button', { name: '确认', exact: true })
  await app.as(classTeacher)
  await app.open(editor, { menuId: 2008, isCampus: 2 })
  await app.fill('输入标题', '周四秋游')

  // This first round has a prompt answer and shows the usual way back; the second repeats it with
  // a late one.
  ask('教研安排')
  await app.tap(app.page.getByRole('alert').getByText('教研安排'))
  await app.shows(schoolDetail)
  await app.tap(confirm)
  await app.shows(editor)

  ask('值周安排')
  await app.tap(app.page.getByRole('alert').getByText('值周安排'))
  await app.shows(schoolDetail)
  // Three seconds are enough to leave the page before the answer comes.
  school.fail(submit, { delay: 3000 })
  // Listening starts before the tap, so the answer is caught even though the test goes through
  // several other steps first.
  const answered = app.page.waitForResponse(`**/${submit}`)
  await Promise.all([app.page.waitForRequest(`**/${submit}`), app.tap(confirm)])
  await app.back()
  await app.toast('正在处理，再按一次退出')
  await app.back()
  await app.shows(editor)
  await expect(app.top.getByPlaceholder('输入标题')).toHaveValue('周四秋游')
  await answered
  await app.toast('提交成功')
  // Checked again after the late answer: the editor is already on top, and a second step back
  // would leave the half-written notice.
  await app.shows(editor)
})

test('a signature that does not arrive is said so, and can be sent again', async ({ app, school }) => {
  const { head, classTeacher } = school.people
  const notice = school.notices.publish({
    family: 'school',
    to: reach(classTeacher),
    publisher: head.identities()[0],
    receipt: 'signature',
  })
  school.fail('api-public/upload', { status: 500 })
  await app.as(classTeacher)
  await app.open(schoolDetail, { id: notice.id, isListJump: 1 })
  await app.tap('签名')
  await writes(app)
  await app.tap('完成')
  await app.toast('网络或服务器出错')
  expect(notice.receipts[0]!.given).toBe(false)

  await app.tap('重新提交签名')
  await app.tap('查看签名')
  await expect(app.page.locator('.van-image-preview')).toBeVisible()
  // The step back closes the enlarged picture and leaves the notice open, where the signature can
  // still be replaced.
  await app.back()
  await expect(app.page.locator('.van-image-preview')).toBeHidden()
  await expect(app.top.getByRole('button', { name: '重新签名' })).toBeVisible()
})

test('a signature that does not arrive waits while the other child’s is given', async ({ app, school }) => {
  const { parentOfTwo } = school.people
  const to = reach(parentOfTwo)
  const notice = school.notices.publish({ to, publisher: publisher(school), receipt: 'signature' })
  // Reads the receipts anew on each call, which polling relies on.
  const given = () => notice.receipts.map(receipt => receipt.given)
  // Ends on the notice whether the upload worked or not, so one helper serves both children.
  const signFor = async (child: string) => {
    await app.tap(app.top.getByRole('button', { name: child }))
    await app.tap('前往签名')
    await writes(app)
    await app.tap('完成')
    await app.shows(detail)
  }
  await app.as(parentOfTwo)
  await app.open(detail, { id: notice.id, isListJump: 1 })
  school.fail('api-public/upload', { status: 500 })
  await signFor('林知夏')
  await app.toast('网络或服务器出错')
  await signFor('林致远')
  // The first child's drawing is still waiting; the second one's success must neither send it nor
  // throw it away.
  await expect.poll(given).toEqual([false, true])
  await app.tap('重新提交签名')
  await expect.poll(given).toEqual([true, true])
})

test('a receipt of which the service says nothing can still be given', async ({ app, school }) => {
  const { head, classTeacher } = school.people
  const notice = school.notices.publish({
    family: 'school',
    to: reach(classTeacher),
    publisher: head.identities()[0],
    receipt: 'confirmation',
  })
  // Bound to the school, because the original method is called from the replacement as a plain
  // function.
  const answer = school.answer.bind(school)
  school.answer = async asked => {
    const told = await answer(asked)
    // Only the answer that loads the notice is altered, with an unknown state in place of a yes or
    // no. The button to confirm must still appear.
    if (asked.path === load) Object.assign(told.data as object, { isRead: null })
    return told
  }
  await app.as(classTeacher)
  await app.open(schoolDetail, { id: notice.id, isListJump: 1 })
  await app.tap(app.top.getByRole('button', { name: '确认', exact: true }))
  await expect.poll(() => notice.receipts[0]!.given).toBe(true)
})

test('of two parents who sign for one child, the first signature stays', async ({ app, school }) => {
  const { parentOfOne } = school.people
  const to = reach(parentOfOne)
  const notice = school.notices.publish({ to, publisher: publisher(school), receipt: 'signature' })
  await app.as(parentOfOne)
  await app.open(detail, { id: notice.id, isListJump: 1 })
  await app.tap('签名')
  await writes(app)
  // On the other parent's phone.
  notice.receipts[0]!.given = true
  await app.tap('完成')
  await app.toast('刚刚已有人签名')
  await app.sees('已签名(1)')
  // The drawing is not stored over the other parent's answer, and no submission was even sent: the
  // page learned of the receipt beforehand.
  expect(notice.receipts[0]!.signature).toBeUndefined()
  expect(school.calls('api-notice/class/submitClassNoticeDetail')).toEqual([])
})

test('a notice that is deleted while it is read leaves nothing to tap', async ({ app, school }) => {
  const { parentOfOne } = school.people
  const notice = school.notices.publish({
    to: reach(parentOfOne),
    receipt: 'confirmation',
    title: '停课通知',
  })
  await app.as(parentOfOne)
  await app.open(detail, { id: notice.id, isListJump: 1 })
  await app.sees('停课通知')
  school.notices.remove(notice)
  await app.tap(app.top.getByRole('button', { name: '确认', exact: true }))
  // The message must stand on the page itself, in place of the content, and the bar with the
  // buttons goes with it.
  await expect(app.top.getByText('通知不存在或已被删除')).toBeVisible()
  await expect(app.top.locator('.bottom-bar')).toHaveCount(0)
})

test('a double tap confirms once, and then nothing more is asked', async ({ app, school }) => {
  const { head, classTeacher } = school.people
  const [by] = head.identities()
  const to = reach(classTeacher)
  school.notices.publish({
    family: 'school',
    to,
    publisher: by,
    receipt: 'confirmation',
    title: '值周安排',
  })
  await app.as(classTeacher)
  await app.open('pages_notice/campusAdministration/list')
  // A locator is looked up afresh at each use, so the same one reads the row before the
  // confirmation and again after coming back.
  const row = app.top.locator('.notice').filter({ hasText: '值周安排' })
  await expect(row).toHaveText(/已确认：0，未确认：1/)
  await app.tap(row)
  await app.shows(schoolDetail)
  await app.top.getByRole('button', { name: '确认', exact: true }).dblclick()
  await app.sees('已确认(1)')
  await expect(app.top.locator('.bottom-bar')).toHaveCount(0)
  // The second tap of the pair must not send anything, which the count of calls proves where the
  // screen could not.
  expect(school.calls('api-notice/school/submitSchoolNoticeDetail')).toHaveLength(1)
  await app.back()
  await expect(row).toHaveText(/已确认：1，未确认：0/)
})

test('a notice that came at the second try stays, whatever becomes of its refresh', async ({
  app,
  school,
}) => {
  const { head, classTeacher } = school.people
  const notice = school.notices.publish({
    family: 'school',
    to: reach(classTeacher),
    publisher: head.identities()[0],
    receipt: 'signature',
    title: '值周安排',
  })
  await app.as(classTeacher)
  // The clock has to be installed before the page is opened, so that the timers set by the page
  // run on it.
  await app.page.clock.install()
  await app.page.route(`**/${load}`, route => route.abort(), { times: 1 })
  await app.open(schoolDetail, { id: notice.id })
  // Before the page leaves by itself, however busy the machine is.
  await app.top.getByText('重新加载').dispatchEvent('click')
  await app.sees('值周安排')
  // Runs past the moment when the failed first load would have left the page. Now that the notice
  // is there, that must no longer happen.
  await app.page.clock.runFor(5000)
  await app.tap('签名')
  await app.shows(sign)
  // Coming back from the signature page refreshes the notice. When that fails, the text already
  // shown has to stay, also after another five seconds.
  school.fail(load, { status: 500 })
  await app.back()
  await app.toast('网络或服务器出错')
  await app.page.clock.runFor(5000)
  await app.sees('值周安排')
})

test('a notice that is gone says so and leaves', async ({ app, school }) => {
  const { classTeacher } = school.people
  await app.as(classTeacher)
  await app.open('pages_notice/Campusbulletin/particulars', { id: 1 })
  await app.toast('通知不存在或已被删除')
  await app.shows(home)
})

test('what did not come says so where it would stand, and can be asked for again', async ({
  app,
  school,
}) => {
  const { classTeacher, parentOfOne } = school.people
  const notice = school.notices.publish({
    to: reach(parentOfOne),
    publisher: publisher(school),
    title: '明早升旗',
  })
  await app.as(classTeacher)
  // Each entry names a page, the request that it depends on, and a text that appears only after
  // loading again has worked.
  const pages: [route: string, path: string, text: string][] = [
    [detail, 'api-notice/class/classNoticeDetail', '明早升旗'],
    ['pages_notice/classinform/teacher/lookcondition', 'api-notice/class/isRead', '已读(0)'],
  ]
  for (const [route, path, text] of pages) {
    school.fail(path, { status: 500 })
    await app.open(route, { id: notice.id })
    // Looked for within the page, since the message must stand where the content would be.
    await expect(app.top.getByText('网络或服务器出错')).toBeVisible()
    await app.tap('重新加载')
    await app.sees(text)
  }
})

test('the list says by name who has read a notice and who has not', async ({ app, school }) => {
  const { classTeacher, parentOfOne, parentOfTwo } = school.people
  const notice = school.notices.publish({
    to: reach(parentOfTwo, parentOfOne),
    publisher: publisher(school),
    title: '明早升旗',
  })
  // The first receipt is given by hand, so of three one is done and two are open, as the row and
  // the tab must both say.
  notice.receipts[0]!.given = true
  await app.as(classTeacher)
  await app.open(list, { tabIndex: 1 })
  await app.tap('已完成：1，未完成：2')
  await app.shows('pages_notice/classinform/teacher/lookcondition')
  await app.sees('林知夏')
  await app.tap('未读(2)')
  await app.sees('许沐阳')
})

test('a signature outlives the turning of the phone, in the colours that it was written in', async ({
  app,
  school,
}) => {
  await app.as(school.people.parentOfOne)
  await app.open(sign)
  /** Which colours the paper shows, its white aside. */
  const colours = () =>
    app.top.locator('canvas').evaluate(element => {
      const { width, height } = element as HTMLCanvasElement
      const { data } = (element as HTMLCanvasElement).getContext('2d')!.getImageData(0, 0, width, height)
      // Four bytes make a pixel, and the fourth, its opacity, is left out: pixel 2 is read from
      // bytes 8 to 10 and joined as 'r,g,b'.
      const pixels = Array.from({ length: data.length / 4 }, (_, at) => data.slice(4 * at, 4 * at + 3).join())
      // Answers for the first ink and then for the red one. The match is exact, so the blended
      // pixels at the edge of a stroke do not count.
      return ['26,26,26', '202,38,42'].map(colour => pixels.includes(colour))
    })

  await writes(app)
  await app.tap('红色')
  // Choosing red must not recolour what is already written.
  expect(await colours()).toEqual([true, false])
  const paper = (await app.top.locator('canvas').boundingBox())!
  // A single touch without movement leaves a dot, which is enough to bring the second colour onto
  // the paper.
  await touches(app, [{ x: paper.x + 10, y: paper.y + paper.height - 10 }])
  expect(await colours()).toEqual([true, true])

  await app.page.setViewportSize({ width: 667, height: 375 })
  // The canvas takes its new size some time after the turn. Reading the colours sooner could still
  // find the old drawing and prove nothing.
  await expect.poll(async () => (await app.top.locator('canvas').boundingBox())!.width).toBeGreaterThan(600)
  expect(await colours()).toEqual([true, true])
  await app.tap('重写')
  expect(await colours()).toEqual([false, false])
})
