/*
 * Sends messages while the app is open, and checks who sees them, where a tap leads and what it
 * must leave untouched. A test signs somebody in, sends to one of that person's identities and
 * taps the alert that appears. Several put something at stake first, such as a half-filled form or
 * a loading cover, and look for it afterwards. The last one sends nothing and reads a count made
 * from incomplete conversation data.
 */
import { expect, test } from '../fixtures'
import type { Hands } from '../harness/main'

declare const hands: Hands

const home = 'pages/tab/index/index'

test('a message reaches the phones of who it is for, and a tap opens its page', async ({ app, school }) => {
  const { parentOfTwo, parentOfOne } = school.people
  const other = await app.another()
  await app.as(parentOfTwo)
  await other.as(parentOfOne)
  for (const phone of [app, other]) {
    // Both phones are at home before anything is sent, so a text missing on the second can't be
    // put down to a slow start.
    await phone.open(home)
    await phone.sees('消息中心')
  }

  const openPage = '/pages_other/about_us/app_download_progress?id=1'
  const [to] = parentOfTwo.identities()
  school.messages.send({ to: to!, title: '校内通知', body: '明天是家长开放日', openPage })
  await app.sees('明天是家长开放日')
  await expect(app.top.getByRole('button', { name: '消息中心' })).toContainText('1')
  await app.tap(app.page.getByRole('alert').getByText('校内通知'))
  await app.shows('pages_other/about_us/app_download_progress')
  // A count of zero passes at once, so this comes last: by now the first phone has shown the
  // message and opened its page, and a stray copy would have had time to arrive.
  await expect(other.page.getByText('明天是家长开放日')).toHaveCount(0)
})

test('messages arrive from the first sign-in on, not only after the next start', async ({ app, school }) => {
  const { parentOfOne } = school.people
  await app.start({ launchflag: true, account: parentOfOne.telephone })
  await app.signIn()
  await app.sees('消息中心')
  school.messages.send({ to: parentOfOne.identities()[0]!, title: '校内通知', body: '下午放学提前' })
  await app.sees('下午放学提前')
})

test("a tapped message takes away its own cover, and nobody else's", async ({ app, school }) => {
  const { parentOfOne } = school.people
  await app.as(parentOfOne)
  await app.page.clock.install()
  await app.openTry('try/walk')
  await app.page.evaluate(() => hands.tip.loading('上传附件中'))
  school.messages.send({ to: parentOfOne.identities()[0]!, title: '校内通知', body: '下午放学提前' })
  await app.tap(app.page.getByRole('alert'))
  // Fires the page's timers that fall due within two seconds, without waiting for them. The cover
  // set above belongs to other work and must still be there after them.
  await app.page.clock.runFor(2_000)
  await app.sees('上传附件中')
})

test('no message and no typed address that lead to a tab close anything half written without asking', async ({
  app,
  school,
}) => {
  const { parentOfOne } = school.people
  await app.as(parentOfOne)
  await app.open('pages_other/setting/userInfo')
  await app.fill('地址', '桂花路8号')
  // Changes the address itself, as typing would, instead of asking the app to go there.
  await app.page.evaluate(() => (location.hash = '#/pages/tab/my/my'))
  await app.sees('未提交的内容会丢失')
  await app.tap('取消')
  const say = (content: string) =>
    school.childLine.say({ studentId: parentOfOne.identities()[0]!.id }, '10000000099', { content })
  // The order matters: the first answer stays and must keep the text, so the second round finds
  // the same form; the second answer leaves it for the messages tab.
  for (const answer of ['取消', '打开']) {
    say('放学等我')
    await app.tap(app.page.getByRole('alert'))
    await app.sees('未提交的内容会丢失')
    await expect(app.top.getByLabel('地址')).toHaveValue('桂花路8号')
    await app.tap(answer)
  }
  await app.shows('pages/tab/message/message')
  await app.sees('放学等我')
})

test('a tapped message leads back to its open talk, and to what was being written there', async ({
  app,
  school,
}) => {
  const { classTeacher, parentOfOne } = school.people
  const [teacher] = classTeacher.identities()
  const [parent] = parentOfOne.identities()
  const talk = school.dialogs.found('家校群', [teacher!, parent!], '欢迎加入')
  const chat = 'pages_message/chat/chat'
  const other = 'pages_other/setting/userInfo'
  await app.as(parentOfOne)
  await app.open(chat, { dialogId: talk.id, groupId: talk.group!.userId })
  await app.fill('输入消息', '他今天')
  school.messages.send({ to: parent!, title: '个人信息', body: '请核对', openPage: `/${other}` })
  await app.tap(app.page.getByRole('alert').getByText('请核对'))
  await app.shows(other)
  // The talk now lies beneath the settings page. The tap must bring that same page forward, which
  // the unsent text proves: a freshly opened talk would have an empty field.
  school.dialogs.write(talk, talk.members[0]!, '在吗')
  await app.tap(app.page.getByRole('alert').getByText('在吗'))
  await app.shows(chat)
  await expect(app.top.getByPlaceholder('输入消息')).toHaveValue('他今天')
  await expect(app.top).toContainText('在吗')
  // The first step back only warns, the second leaves the talk. After it come the settings page
  // and then home; had the talk been opened twice, its older copy would lie between those two.
  await app.back()
  await app.toast('再按一次退出')
  await app.back()
  await app.shows(other)
  await app.back()
  await app.shows(home)
})

test('a conversation without a time leaves the others their place, also where nothing else is counted', async ({
  app,
  school,
}) => {
  school.fail('api-msg/getSysMsg', { body: '{"code":1,"data":null}', times: 9 })
  const sender = { sendTelephone: '1', readFlag: true }
  // Two conversations, the first without updateTime. A count of 2 means that it is neither dropped
  // nor costs the other its place, while the system messages answer with null data.
  const data = [sender, { ...sender, updateTime: school.today() }]
  school.fail('api-msg/msgDialogList', { body: JSON.stringify({ code: 1, data }), times: 9 })
  await app.as(school.people.parentOfOne)
  await app.open(home)
  await expect(app.top.getByRole('button', { name: '澄聊' })).toContainText('2')
})
