/*
 * Drives conversations between parents and staff on one or several phones, with the school object
 * as the service behind them. Tests open or begin a dialog, write from the phone or directly into
 * the service, and compare the bubbles on screen with what was stored. Faults are prepared just
 * before the step they should hit: lost answers, refusals, delays and expired sign-ins.
 * Throughout, the text in the input field must survive until its message is known to have arrived.
 */
import type { School } from '../../school/school'
import { expect, type Phone, test } from '../fixtures'

const home = 'pages/tab/index/index'
const tab = 'pages/tab/message/message'
const chat = 'pages_message/chat/chat'
const send = 'api-msg/sendMsg'
const field = '输入消息'
const bubbles = (app: Phone) => app.top.locator('.chat-text')
const rows = (app: Phone) => app.top.locator('.dialog')

function someone(school: School, name: keyof School['people']) {
  // A person can have several identities, as a parent of two children does; this takes the first.
  return school.people[name].identities()[0]!
}

async function says(app: Phone, text: string) {
  await app.fill(field, text)
  await app.tap('发送')
}

test('three people talk: one reads along, two hear of it wherever they are', async ({ app, school }) => {
  const [mother, father] = [await app.another(), await app.another()]
  const members = [
    someone(school, 'classTeacher'),
    someone(school, 'parentOfTwo'),
    someone(school, 'parentOfOne'),
  ]
  const group = school.dialogs.found('家校群', members, '欢迎加入')
  await app.as(school.people.classTeacher)
  await app.open(chat, { dialogId: group.id, groupId: group.group!.userId })
  await mother.as(school.people.parentOfTwo)
  await mother.open(home)
  await father.as(school.people.parentOfOne)
  await father.open(tab)
  // Seeing the old text first proves that the list was loaded before the new message, so the
  // change further down must come from an update. The `s` flag lets the dot cross line breaks.
  await expect(rows(father)).toHaveText(/家校群.*欢迎加入/s)

  // The line break, the emoji and the tags have to come out exactly as typed. If the bubble
  // treated the text as HTML, the tags would vanish from it and the comparison would fail.
  const text = '明天穿校服 😀\n<b>别迟到</b>'
  await says(app, text)
  await expect(bubbles(app)).toHaveText(['欢迎加入', text])
  await expect(rows(father)).toHaveText(/陈静怡.*⥂ 家校群.*明天穿校服/s)
  await expect(father.top.locator('.unread')).toBeVisible()
  // The father has the list open and sees the mark there, while the mother on the home page gets a
  // count and a notice.
  await expect(mother.top.getByRole('button', { name: '澄聊' })).toContainText('1')
  await mother.tap(mother.page.getByRole('alert').getByText('陈静怡（家校群）'))
  await mother.shows(chat)
  await expect(bubbles(mother).last()).toHaveText(text)

  // The first message lies between others: whoever answers is still themselves.
  await says(mother, '收到')
  await expect(bubbles(app).last()).toHaveText('收到')
  await expect(app.top.locator('.name').last()).toHaveText('林知夏的妈妈')
  // Nothing covers what one is reading anyway.
  await expect(app.page.getByRole('alert')).toHaveCount(0)
  await father.tap(rows(father))
  await expect(bubbles(father)).toHaveText(['欢迎加入', text, '收到'])
  await father.back()
  await father.shows(tab)
  await expect(father.top.locator('.unread')).toHaveCount(0)
  // A plain string must match the whole text, so a count left over beside the label would fail
  // here.
  await expect(father.top.getByRole('button', { name: '澄聊' })).toHaveText('澄聊')
})

test('no word is lost when the line breaks, and none goes out twice', async ({ app, school }) => {
  const [mother, teacher] = [someone(school, 'parentOfTwo'), someone(school, 'classTeacher')]
  const dialog = school.dialogs.between(mother, teacher)
  school.dialogs.write(dialog, dialog.members[1]!, '您好')
  await app.as(school.people.parentOfTwo)
  await app.open(chat, { dialogId: dialog.id })
  const input = app.top.getByPlaceholder(field)

  await says(app, '  ')
  await app.toast('内容不能全是空格')
  // A promise runs its executor at once, so `breakLine` is already the real resolver when it is
  // called below.
  let breakLine = () => {}
  const broken = new Promise<void>(done => (breakLine = done))
  // The first send hangs until `breakLine` runs and is then aborted. With `times: 1` later sends
  // pass through.
  await app.page.route(`**/${send}`, route => broken.then(() => route.abort()), { times: 1 })
  await says(app, '知夏今天')
  // Typed while the send is still open: what was sent and what was added must both be in the field
  // after the failure, 知夏今天 plus 不舒服.
  await input.pressSequentially('不舒服')
  breakLine()
  await app.toast('没有收到回应，可能已经成功')
  await expect(input).toHaveValue('知夏今天不舒服')
  // This time the service does answer, with a refusal, and the text must stay as well.
  school.fail(send, { code: 0, msg: '暂时不能发送' })
  await app.tap('发送')
  await app.toast('暂时不能发送')
  await expect(input).toHaveValue('知夏今天不舒服')
  await app.back()
  await app.toast('再按一次退出')

  school.fail(send, { delay: 300 })
  // The delay keeps the first send open while the second click lands, so two clicks must still
  // give one message.
  await app.page.getByRole('button', { name: '发送' }).dblclick()
  await expect(bubbles(app)).toHaveText(['您好', '知夏今天不舒服'])
  await expect(input).toHaveValue('')

  // It has arrived, though nobody heard so.
  for (const [time, status] of [
    [3, undefined],
    [4, 504],
  ] as const) {
    // The message is stored but its answer is lost, once without a status and once with 504. The
    // phone has to find its message in the talk and clear the field, or the user would send it
    // again.
    school.fail(send, { lost: true, status })
    await says(app, '谢谢')
    await expect(bubbles(app)).toHaveCount(time)
    await expect(input).toHaveValue('')
  }
  // Counted in the service too: 2 messages before the loop and one for each round make 4.
  expect(dialog.messages).toHaveLength(4)

  // Where the line stays broken for a while, the word waits in its field until the talk shows it.
  school.fail(send, { lost: true })
  school.fail('api-msg/msgLookUp', { drop: true })
  // Both rounds send the same words, so the second must count as a new message and not be taken
  // for the first: 4 + 2 = 6.
  for (const time of [5, 6]) {
    await says(app, '好的')
    await expect(bubbles(app)).toHaveCount(time)
    await expect(input).toHaveValue('')
  }
  expect(dialog.messages).toHaveLength(6)
})

test('whoever reads what was said long ago keeps the place until there is something new', async ({
  app,
  school,
}) => {
  const dialog = school.dialogs.between(someone(school, 'parentOfTwo'), someone(school, 'classTeacher'))
  const say = (text: string) => school.dialogs.write(dialog, dialog.members[1]!, text)
  // Thirty lines overflow the screen, so the first and the last cannot be in view together.
  for (let line = 1; line <= 30; line++) say(`第${line}句`)
  await app.as(school.people.parentOfTwo)
  await app.open(chat, { dialogId: dialog.id })
  await expect(bubbles(app).last()).toBeInViewport()
  await bubbles(app).first().scrollIntoViewIfNeeded()

  // Registered before the event, because the lookup it sets off may be answered at once.
  const comesBack = app.page.waitForResponse(/msgLookUp/)
  await app.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await (await comesBack).finished()
  // Gives the page a frame and 50 ms to draw the answer. Checked earlier, the position could look
  // right simply because nothing had been redrawn yet.
  await app.page.evaluate(() => new Promise(drawn => requestAnimationFrame(() => setTimeout(drawn, 50))))
  await expect(bubbles(app).first()).toBeInViewport()
  // What does not come at once comes by itself.
  school.fail('api-msg/msgLookUp', { drop: true })
  say('明天见')
  await expect(bubbles(app).last()).toHaveText('明天见')
  // Unlike the reload without news above, a new message does move the reader to the end.
  await expect(bubbles(app).last()).toBeInViewport()
})

test('a sign-in that expires behind the scenes costs nobody their words', async ({ app, school }) => {
  const dialog = school.dialogs.between(someone(school, 'parentOfTwo'), someone(school, 'classTeacher'))
  school.dialogs.write(dialog, dialog.members[1]!, '您好')
  await app.as(school.people.parentOfTwo)
  await app.open(tab)
  await app.tap('消息')
  await app.tap(rows(app))
  await expect(bubbles(app)).toHaveText(['您好'])
  await app.fill(field, '知夏今天不')
  // Code 2001 makes the app ask for a new sign-in. It is set before the teacher writes, so that
  // the lookup following that message runs into it while the parent is still typing.
  school.fail('api-msg/msgLookUp', { code: 2001 })
  school.dialogs.write(dialog, dialog.members[1]!, '在吗')
  await app.signInAgain()
  await app.shows(chat)
  await expect(app.top.getByPlaceholder(field)).toHaveValue('知夏今天不')
  // The message written during the expiry must appear after the new sign-in, next to the kept
  // draft.
  await expect(bubbles(app)).toHaveText(['您好', '在吗'])
})

test('what was being written outlives an expired sign-in', async ({ app, school }) => {
  const dialog = school.dialogs.between(someone(school, 'parentOfTwo'), someone(school, 'classTeacher'))
  school.dialogs.write(dialog, dialog.members[1]!, '您好')
  await app.as(school.people.parentOfTwo)
  await app.open(tab)
  await app.tap('联系孩子')
  // A second draft, left in the talk with the child, which must neither mix with the one below nor
  // be lost with the sign-in.
  await app.fill(field, '放学等我')
  await app.tap('消息')
  await app.tap(rows(app))
  school.fail(send, { code: 2001 })
  await says(app, '知夏今天不舒服')
  await app.signInAgain()
  await app.shows(chat)
  await expect(app.top.getByPlaceholder(field)).toHaveValue('知夏今天不舒服')
  // The failed message is not sent again by itself; it waits in the field for this tap.
  await app.tap('发送')
  await expect(bubbles(app)).toHaveText(['您好', '知夏今天不舒服'])
  await app.back()
  await app.tap('联系孩子')
  await expect(app.top.getByPlaceholder(field)).toHaveValue('放学等我')
})

test('a talk begins in the address book, as who one is there', async ({ app, school }) => {
  const children = school.people.parentOfTwo.identities()
  await app.as(school.people.parentOfTwo)
  await app.open(tab)
  await app.tap('通讯录')
  // This class belongs to the second child, so the parent must write as 林致远的妈妈 and not under the
  // first identity.
  await app.tap('一年级1班 老师')
  await app.tap('发消息给沈佳慧')
  await app.shows(chat)
  await expect(app.top.locator('.title-bar')).toContainText('沈佳慧')
  await says(app, '致远请假一天')
  await expect(bubbles(app)).toHaveText(['致远请假一天'])
  await says(app, '谢谢')
  await expect(bubbles(app)).toHaveCount(2)
  const [dialog] = school.dialogs.dialogs
  expect(dialog!.members[0]).toMatchObject({ userId: children[1]!.id, userName: '林致远的妈妈' })
  // The first message has no dialog to name yet. The second must carry the id that came of it, or
  // it would begin another talk.
  expect(school.calls(send).map(({ fields }) => fields.dialog_id)).toEqual([undefined, String(dialog!.id)])

  await app.tap('更多')
  await app.tap('举报')
  await app.tap('存在侵权行为')
  await app.toast('操作成功')
  expect(school.dialogs.reports).toMatchObject([{ reason: '存在侵权行为', dialogId: dialog!.id }])
  await app.back()
  await app.tap('消息')
  await expect(rows(app)).toHaveText([/沈佳慧.*⥂ 林致远的妈妈.*谢谢/s])

  // The school's own list of all students does not say who one is.
  await app.as(school.people.head)
  await app.open(tab)
  await app.tap('通讯录')
  await app.fill('搜索', '许沐阳')
  // Waits until the search has narrowed the list before tapping a result.
  await expect(app.top.getByText('全校教师')).toHaveCount(0)
  await app.tap(app.top.getByRole('button', { name: '发消息给许沐阳的爸爸' }).first())
  await says(app, '明天来一下')
  await expect(bubbles(app)).toHaveText(['明天来一下'])
  // The newest dialog stands first, so index 0 is now the head's and no longer the parent's.
  expect(school.dialogs.dialogs[0]!.members[0]).toMatchObject({ userName: '方慧敏' })
})

test('what did not come can be asked for again', async ({ app, school }) => {
  const dialog = school.dialogs.between(someone(school, 'parentOfTwo'), someone(school, 'classTeacher'))
  school.dialogs.write(dialog, dialog.members[1]!, '您好')
  await app.as(school.people.parentOfTwo)
  // Pairs each page with the locator for what it should show; one dialog with one message gives a
  // count of 1 on both.
  for (const [page, shown] of [
    [chat, bubbles],
    [tab, rows],
  ] as const) {
    await app.page.route(/msgLookUp|msgDialogList/, route => route.abort())
    await app.open(page, { dialogId: dialog.id })
    await app.sees('重新加载')
    // The failed state must be on screen before the routes are lifted, otherwise a later request
    // could succeed unnoticed.
    await app.page.unrouteAll()
    await app.tap('重新加载')
    await expect(shown(app)).toHaveCount(1)
  }

  // Nobody is missing from a book that has not come.
  await app.page.route(/AddrBook/, route => route.abort())
  await app.open(tab)
  await app.tap('通讯录')
  // With the book not loaded, a search must offer a reload instead of claiming that nobody was
  // found. The search text stays and applies to the reloaded book.
  await app.fill('搜索', '沈佳慧')
  await app.sees('重新加载')
  await app.page.unrouteAll()
  await app.tap('重新加载')
  await app.sees('沈佳慧')

  // With the children comes what was said to them.
  const { id: studentId, telephone } = someone(school, 'parentOfTwo')
  school.childLine.say({ studentId }, telephone, { content: '放学在东门等' })
  await app.page.route(/bindStu/, route => route.abort())
  await app.open(tab)
  await app.tap('联系孩子')
  await app.sees('重新加载')
  await app.page.unrouteAll()
  // One tap has to fetch the children and then the messages, since a talk cannot be chosen without
  // its child.
  await app.tap('重新加载')
  await expect(bubbles(app)).toHaveText(['放学在东门等'])
})
