import type { School } from '../../school/school'
import { expect, type Phone, test } from '../fixtures'

const home = 'pages/tab/index/index'

/** Newest first, so that the walk begins with the first name. */
function waits(school: School, names: string[]): void {
  const [to] = school.people.classTeacher.identities()
  for (const name of [...names].reverse()) {
    school.todos.add({ to: to!, id: school.nextId(), type: 7, name, pagePath: `/try/walk?name=${name}` })
  }
}

/** Comes home from a page as on a new day. */
async function comesHome(app: Phone): Promise<void> {
  await app.openTry('try/walk')
  await app.page.evaluate(() => localStorage.removeItem('backlogshow'))
  await app.back()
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
  await app.tap('办完了')
  await app.sees('值日')
  await expect(app.top.getByRole('button', { name: '下一条' })).toBeDisabled()
  await app.tap('办完了')
  await app.shows(home)
})

test('who wants to be reminded tomorrow is left alone today', async ({ app, school }) => {
  waits(school, ['家长会'])
  await app.as(school.people.classTeacher)
  await comesHome(app)
  await app.tap('明天提醒')
  const asked = school.calls('api-backlog/backlogList').length
  const shown = () => school.calls('api-user/getUserRole').length
  const before = shown()
  await app.page.reload()
  await expect.poll(shown).toBe(before + 1)
  await expect.poll(() => school.calls('api-home/isLogin').length).toBeGreaterThan(1)
  expect(school.calls('api-backlog/backlogList')).toHaveLength(asked)
})

test('a page outside the walk has no bar; from a list it stays, alone it leads home', async ({
  app,
  school,
}) => {
  waits(school, ['家长会'])
  await app.as(school.people.classTeacher)
  await app.openTry('try/walk', { isListJump: 1 })
  await expect(app.top.getByText('待办事项')).toHaveCount(0)
  await app.tap('办完了')
  await app.sees('已留在本页')

  await app.openTry('try/walk')
  await app.tap('办完了')
  await app.shows(home)
  await app.sees('您还有1条事项待处理，是否前往处理？')
})
