import type { Route } from '@playwright/test'
import { expect, type Phone, test } from '../fixtures'
import type { Hands } from '../harness/main'
import { takeMoment } from '../leave/steps'

declare const hands: Hands

/** Pages that are left while something is still on its way. */

const home = 'pages/tab/index/index'
const slow = 'try/slow'
const moves = 'try/moves'

const stack = (app: Phone) => app.page.evaluate(() => hands.pages().map(({ route }) => route))

/** Holds the answers to these calls until the returned function lets them go. */
async function holdAnswers(app: Phone, calls: string): Promise<() => void> {
  const held: Route[] = []
  let open = false
  await app.page.route(calls, route => (open ? route.continue() : void held.push(route)))
  return () => {
    open = true
    for (const route of held.splice(0)) void route.continue()
  }
}

interface Slow {
  answer(): void
  later(milliseconds: number, action: () => void): void
}

test.beforeEach(async ({ app, school }) => {
  await app.as(school.people.classTeacher)
})

test('an answer that comes after the user has left closes no other page', async ({ app, school }) => {
  await app.openTry('pages_other/setting/setting')
  await app.tap('修改密码')
  for (const field of ['请输入新密码', '请确认新密码']) await app.fill(field, '654321')
  await app.fill('请输入旧密码', '123456')
  const answer = await holdAnswers(app, '**/updatePassword')
  await app.tap('确定修改')
  await app.tap('确定')
  await app.sees('操作中')
  await app.back()
  await app.toast('正在处理，再按一次退出')
  await app.back()
  await app.shows('pages_other/setting/setting')
  await expect(app.page.getByText('操作中')).toHaveCount(0)
  answer()
  await app.toast('修改成功')
  await app.tap('个人信息')
  await app.shows('pages_other/setting/userInfo')
  expect(await stack(app)).toEqual([home, 'pages_other/setting/setting', 'pages_other/setting/userInfo'])
  expect(school.calls('api-user/updatePassword')).toHaveLength(1)
})

for (const move of ['back', 'open', 'replace', 'relaunch', 'switchTab']) {
  test(`${move} of a page does nothing once it has gone; covered, it disturbs nobody`, async ({ app }) => {
    await app.openTry(moves)
    const open = () => app.page.evaluate(move => hands.open('/try/slow' as never, { move }), move)
    await open()
    await app.tap('提交')
    const page = await app.page.evaluateHandle(() => hands.pages<Slow>().at(-1)!.page!)
    await page.evaluate(page => page.later!(50, () => void hands.open('/try/ring' as never)))
    await app.page.evaluate(() => hands.back())
    await page.evaluate(page => page.answer!())
    await app.page.evaluate(() => new Promise(settled => setTimeout(settled, 100)))
    expect(await stack(app)).toEqual([home, moves])

    await open()
    await app.tap('提交')
    await app.page.evaluate(() => hands.open('/try/ring' as never))
    await app.page.evaluate(() => hands.pages<Slow>().at(-2)!.page!.answer!())
    expect(await stack(app)).toEqual([home, moves, slow, 'try/ring'])
    await app.back()
    const then = {
      back: [home, moves],
      open: [home, moves, slow],
      replace: [home, moves, moves],
      relaunch: [moves],
      switchTab: ['pages/tab/my/my'],
    }[move]
    await expect.poll(() => stack(app)).toEqual(then)
  })
}

test('whoever comes straight back from the page that a button opens can press it again', async ({ app }) => {
  await app.openTry(moves)
  await app.page.evaluate(() => hands.open('/try/slow' as never, { move: 'open' }))
  await app.tap('提交')
  await app.page.evaluate(async () => {
    hands.pages<Slow>().at(-1)!.page!.answer!()
    // The page is there, but not painted yet.
    await new Promise(passed => setTimeout(passed))
    await hands.back()
  })
  expect(await stack(app)).toEqual([home, moves, slow])
  const pressAgain = async () => {
    await app.tap('提交')
    await app.page.evaluate(() => hands.pages<Slow>().at(-1)!.page!.answer!())
    return stack(app)
  }
  await expect.poll(pressAgain).toEqual([home, moves, slow, moves])
})

test('a cover goes with its page, and leaves the way back free, as a message does', async ({ app }) => {
  await holdAnswers(app, '**/classNoticeList')
  await app.openTry('pages_other/setting/setting')
  const open = () =>
    app.page.evaluate(
      () => void hands.open('/pages_notice/classinform/teacher/teacherform', { menuId: 2008 }),
    )
  await open()
  await app.sees('加载中')
  await app.back()
  await app.tap('个人信息')
  await app.shows('pages_other/setting/userInfo')

  await open()
  await app.sees('加载中')
  const arrow = (await app.top.getByLabel('返回').boundingBox())!
  const leave = () => app.page.touchscreen.tap(arrow.x + 20, arrow.y + 20)
  await leave()
  await app.shows('pages_other/setting/userInfo')
  await expect(app.page.getByText('加载中')).toHaveCount(0)

  await app.page.evaluate(() => void hands.open('/pages_notice/classinform/teacher/informdraft'))
  await app.toast('没有更多数据了')
  await leave()
  await app.shows('pages_other/setting/userInfo')
})

test('the first back from unsent input says what would be lost; new input warns anew', async ({ app }) => {
  const warning = '当前有修改的内容未提交，退出会丢失修改的内容,再按一次退出'
  await app.openTry(moves)
  const open = () => app.page.evaluate(() => hands.open('/try/slow' as never))
  await open()
  await app.fill('事由', '看望外婆')
  await app.tap('返回')
  await app.toast(warning)
  await app.fill('事由', '看望外婆，周五回来')
  await app.back()
  await app.toast(warning)
  await app.page.waitForFunction(() => location.hash.startsWith('#/try/slow'))
  await app.shows(slow)
  await app.back()
  await app.shows(moves)
  // Soon, not once its time has passed: nobody who has left is to press again.
  await expect(app.page.getByText(warning)).toBeHidden({ timeout: 1000 })

  await open()
  await app.fill('事由', '看望外婆')
  // A long press on the browser's back passes over no page that nobody has asked.
  await app.page.evaluate(() => hands.open('/try/moves' as never, { n: 1 }))
  await app.page.waitForFunction(() => location.hash.includes('n=1'))
  await app.page.evaluate(() => history.go(-3))
  await app.shows(slow)
  await expect(app.top.getByLabel('事由')).toHaveValue('看望外婆')
  await app.fill('事由', '')
  await app.tap('返回')
  await app.shows(moves)
})

test('a leave form holds nobody who has written nothing, or sent all of it', async ({ app, school }) => {
  const form = 'pages_manage/leave/leaveApplyIndex'
  await app.as(school.people.parentOfTwo)
  await app.openTry(form)
  await expect(app.top.getByText('请假事由')).toBeVisible()
  await app.tap('返回')
  await app.shows(home)

  await app.openTry(form)
  await app.fill('请假事由', '看望外婆')
  await app.tap('返回')
  await app.toast(/未提交/)
  await takeMoment(app, '开始时间')
  await app.tap('提交')
  await app.toast('提交成功')
  await app.tap('返回')
  await app.shows(home)
})

test('a page whose code comes late does not open over what the user has gone on to', async ({ app }) => {
  await app.openTry(moves)
  await app.page.evaluate(() => hands.open('/try/moves' as never, { n: 1 }))
  const arrive = await holdAnswers(app, '**/assets/*.js')
  const opened = app.page.evaluate(() =>
    Promise.all([
      hands.open('/try/ring' as never),
      hands.replace('/try/sound' as never),
      hands.switchTab('/pages/tab/my/my'),
    ]),
  )
  await app.back()
  await app.page.waitForFunction(() => hands.pages().length === 2)
  arrive()
  expect(await opened).toEqual([false, false, false])
  expect(await stack(app)).toEqual([home, moves])
  await expect(app.page.locator('.cover')).toHaveCount(0)
})

test('a browser that is slow to go back closes no second page', async ({ app }) => {
  await app.openTry(moves, { n: 0 })
  for (const n of [1, 2]) await app.page.evaluate(n => hands.open('/try/moves' as never, { n }), n)
  await app.page.waitForFunction(() => location.hash.includes('n=2'))
  await app.page.evaluate(() => {
    const go = history.go.bind(history)
    history.go = by => void setTimeout(() => go(by), 900)
  })
  await app.page.evaluate(() => hands.back())
  await app.page.waitForFunction(() => location.hash.includes('n=1'))
  expect(await stack(app)).toEqual([home, moves, moves])
  await app.back()
  await app.page.waitForFunction(() => location.hash.includes('n=0'))
  expect(await stack(app)).toEqual([home, moves])
})

test('the back closes what lies on top: a question before the panel under it', async ({ app }) => {
  await app.openTry(slow)
  await app.tap('筛选')
  await app.sees('全部类型')
  const answer = app.page.evaluate(() => hands.tip.confirm('确定删除？').catch(() => 'refused'))
  await app.sees('确定删除？')
  await app.back()
  expect(await answer).toBe('refused')
  await app.sees('全部类型')
  await app.back()
  await expect(app.page.getByText('全部类型')).toBeHidden()
  await app.shows(slow)
})

test('a choice that can’t be brought back after a reload says so', async ({ app }) => {
  await app.openTry('try/files')
  const list = [{ name: '三年级1班', list: [{ userName: '单小明' }], fold: true }]
  const given = { list, isMore: true, sectionKey: 'name', itemKey: 'userName' }
  const lost = '页面已刷新，这里的内容带不回上一页，请返回后重新进入'
  await app.page.evaluate(given => hands.open('/pages/common_pages/select_person' as never, given), given)
  await app.tap('单小明')
  await app.reload()
  await app.toast(lost)
  await app.tap('单小明')
  await app.tap('确定')
  await app.shows('try/files')
  await app.toast(lost)
})
