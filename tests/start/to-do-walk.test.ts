/*
 * Puts open items on a teacher's or parent's list and checks when the app offers to deal with
 * them, how it moves from one to the next and where it ends. The items must be there before the
 * user comes home, as the offer counts them. To bring it about, the tests clear the stored mark
 * backlogshow while another page is in front and then step back. Others look at the limits: a page
 * that can't be opened, a reminder put off, a change of child and pages reached from a list.
 */
import type { School } from '../../school/school'
import { expect, type Phone, test } from '../fixtures'
import type { Hands } from '../harness/main'

declare const hands: Hands

const home = 'pages/tab/index/index'

/** Newest first, so that the walk begins with the first name. */
function waits(school: School, names: string[], page = '/try/walk'): void {
  const [to] = school.people.classTeacher.identities()
  // Reverses a copy, since reverse would turn the caller's array around. Of 家长会, 秋游, 值日 the last
  // is added first, which leaves 家长会 the newest.
  for (const name of [...names].reverse()) {
    school.todos.add({ to: to!, id: school.nextId(), type: 7, name, pagePath: `${page}?name=${name}` })
  }
}

/** Comes home from a page as on a new day. */
async function comesHome(app: Phone): Promise<void> {
  await app.openTry('try/walk')
  await app.page.evaluate(() => localStorage.removeItem('backlogshow'))
  await app.back()
}

/** Opens a page as a message does, or a link on a page. */
async function opens(app: Phone, name: string): Promise<void> {
  // The function runs in the browser, where the test's variables don't exist, so the name is
  // handed over as an argument.
  await app.page.evaluate(name => hands.goTo(`/try/walk?name=${name}`), name)
  await app.sees(name)
}

test('the walk leads from one thing to the next, and ends at home', async ({ app, school }) => {
  waits(school, ['家长会', '秋游', '值日'])
  await app.as(school.people.classTeacher)
  await comesHome(app)
  await app.sees('您还有3条事项待处理，是否前往处理？')
  await app.tap('立即处理')
  await app.sees('家长会')
  await expect.poll(() => school.calls('api-msg/sysMsgDetail').length).toBe(1)
  await app.tap('下一条')
  await app.sees('秋游')

  // What is looked at from an item, or opened over it by a message, leaves the walk as it is.
  await opens(app, '查看详情')
  await app.back()
  // Must lead to 值日, the third item: the page opened in between counted neither as a step nor as
  // the end of the walk.
  await app.tap('办完了')
  await app.sees('值日')
  await expect(app.top.getByRole('button', { name: '下一条' })).toBeDisabled()
  await app.tap('办完了')
  await app.shows(home)
})

test('an item whose page can not be opened gives way to the next', async ({ app, school }) => {
  waits(school, ['秋游'])
  // Added second and therefore newer, so the walk meets the page that doesn't exist before 秋游.
  waits(school, ['没有这一页'], '/pages/nowhere')
  await app.as(school.people.classTeacher)
  await comesHome(app)
  await app.tap('立即处理')
  await app.toast('页面不存在')
  await app.sees('秋游')
})

test('who wants to be reminded tomorrow is left alone today', async ({ app, school }) => {
  waits(school, ['家长会'])
  await app.as(school.people.classTeacher)
  await comesHome(app)
  await app.tap('明天提醒')
  // The list was already asked for to make the offer, so the test compares with this number and
  // not with zero.
  const asked = school.calls('api-backlog/backlogList').length
  const shown = () => school.calls('api-user/getUserRole').length
  const before = shown()
  await app.reload()
  // These two waits let the reloaded app get through its opening calls. Checked right after the
  // reload, an unchanged count would prove nothing.
  await expect.poll(shown).toBe(before + 1)
  await expect.poll(() => school.calls('api-home/isLogin').length).toBeGreaterThan(1)
  expect(school.calls('api-backlog/backlogList')).toHaveLength(asked)
})

test('nobody is asked while they choose who to be, nor about what waits for their other child', async ({
  app,
  school,
}) => {
  const account = school.people.parentOfTwo
  const [first, second] = account.identities()
  school.todos.add({ to: first!, id: school.nextId(), type: 7, name: '秋游', pagePath: '/try/walk' })
  const { clock } = app.page
  await clock.install()
  await app.as(account)
  await app.open(home)
  // From here the page's time moves only when the test runs it, so an offer that waits for a timer
  // can't come up between two steps.
  await clock.pauseAt(await app.page.evaluate(() => Date.now() + 5_000))
  await app.page.evaluate(() => {
    localStorage.removeItem('backlogshow')
    document.dispatchEvent(new Event('visibilitychange'))
  })
  await expect.poll(() => school.calls('api-backlog/backlogList').length).toBe(1)
  // Opens the choice of child after the list was asked for but before an offer could show. Five
  // seconds then pass with the choice open, and five more as the second child, for whom nothing
  // waits; the offer must appear in neither.
  await app.tap(first!.userName)
  await clock.runFor(5_000)
  await expect(app.page.getByText('立即处理')).toHaveCount(0)
  await app.tap(app.page.getByRole('dialog').getByText(second!.userName))
  await expect(app.top.locator('.bar .who')).toContainText(second!.userName)
  await clock.runFor(5_000)
  await expect(app.page.getByText('立即处理')).toHaveCount(0)
})

test('after a message the user is back where they were, with what they had typed', async ({
  app,
  school,
}) => {
  waits(school, ['家长会'])
  await app.as(school.people.classTeacher)
  // With isListJump the page counts as opened from a list: it lacks the walk's heading, and 办完了
  // later leaves the user on it.
  await app.openTry('try/walk', { isListJump: 1, name: '请假' })
  await expect(app.top.getByText('待办事项')).toHaveCount(0)
  await app.fill('写点什么', '明天上午看牙')
  await opens(app, '来自消息')
  await app.tap('办完了')
  await app.sees('请假')
  await expect(app.top.getByPlaceholder('写点什么')).toHaveValue('明天上午看牙')

  // From a list of its own a page decides for itself.
  await app.tap('办完了')
  await app.sees('已留在本页')

  await app.openTry('try/walk')
  await app.tap('办完了')
  await app.shows(home)
  await app.sees('您还有1条事项待处理，是否前往处理？')
})

test('the to-do list goes on with what is next there, done or skipped', async ({ app, school }) => {
  waits(school, ['家长会', '秋游', '值日'])
  await app.as(school.people.classTeacher)
  await app.openTry('try/to-do-list')
  await app.tap('家长会')
  await app.tap('下一条')
  await app.sees('秋游')
  // Marked as done at the school before the button is pressed, so that the list no longer holds 秋游
  // when it is asked for again. 家长会 was merely skipped and stays on it.
  school.todos.done('/try/walk?name=秋游')
  await app.tap('办完了')
  // Its page, over the list in which it stands as well.
  await expect(app.top.getByRole('heading', { name: '值日' })).toBeVisible()
  await app.back()
  await expect(app.top.locator('.card')).toHaveText(['家长会', '值日'])
})
