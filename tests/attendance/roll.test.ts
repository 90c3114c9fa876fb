import type { Phone } from '../fixtures'
import { show } from '../frame/hands'
import { takeMoment } from '../leave/steps'
import { expect, test } from './school-day'

const roll = 'pages_manage/checkingIn/checkindex'
const statistics = 'pages_manage/checkingIn/checkstatistics'
const load = 'api-attendance/getStudentAttendance'
const change = 'api-attendance/updateStatus'

const tab = (app: Phone, name: string) => app.top.getByRole('tab', { name: new RegExp(`^${name}\\(`) })
const row = (app: Phone, name: string) => app.top.locator('.line').filter({ hasText: name })
const choose = async (app: Phone, state: string) => {
  await app.tap(app.page.getByRole('button', { name: /^一键变更/ }))
  await app.tap(app.page.getByRole('option', { name: state, exact: true }))
}

test('a leave goes from the parent into the roll, and from there into every statistic', async ({
  app,
  another,
  school,
}) => {
  test.slow()
  const [parent, head] = [await another(), await another()]
  /** The count of a card, on the phone of the head. */
  const leaves = (name: string) =>
    head.top.locator('.counter-card', { hasText: name }).getByRole('button', { name: '请假(次)' })
  const count = async (name: string) => Number(/^\d+/.exec((await leaves(name).textContent())!.trim()))

  await head.as(school.people.head)
  await head.open(statistics)
  await head.sees('三年级')
  const before: number[] = []
  for (const kind of ['日统计', '周统计', '月统计']) {
    await head.tap(head.top.getByRole('tab', { name: kind }))
    await expect(head.top.getByRole('heading', { name: kind })).toBeVisible()
    await head.settles()
    before.push(await count('三年级'))
  }

  await parent.as(school.people.parentOfOne)
  await parent.open('pages_manage/leave/leaveApplyIndex')
  await parent.fill('请假事由', '发烧')
  await takeMoment(parent, '开始时间')
  await parent.tap('提交')
  await expect.poll(() => school.leave.commits[0]!.matter).toBe('发烧')

  await app.as(school.people.classTeacher)
  await app.open(roll)
  await app.tap(tab(app, '请假'))
  await app.tap(row(app, '许沐阳'))
  await app.sees('请假事由：发烧')
  await app.tap('通过')
  await expect(app.top.getByRole('button', { name: '通过' })).toHaveCount(0)
  await app.back()
  await app.shows(roll)
  // The child was there until then, and stays to be seen among those who came.
  await app.tap(tab(app, '已到校'))
  await expect(row(app, '许沐阳')).toHaveText(/许沐阳07:\d\d36\.\d℃--$/)

  for (const [at, kind] of ['日统计', '周统计', '月统计'].entries()) {
    await head.tap(head.top.getByRole('tab', { name: kind }))
    await head.tap('刷新')
    await expect.poll(() => count('三年级')).toBe(before[at]! + 1)
  }
  await head.tap(head.top.getByRole('button', { name: /^三年级/ }))
  await head.tap(head.top.getByRole('button', { name: /^三年级1班/ }))
  await expect(leaves('许沐阳')).toContainText('1')
  await head.tap(leaves('许沐阳'))
  await head.tap(row(head, '许沐阳').or(head.top.locator('.record')))
  await head.sees('请假事由：发烧')
  await head.tap('查看明细')
  await head.shows('pages_manage/leave/leaveDetail')
  await head.sees('发烧')
})

test('a class of sixty is taken in with ticks, search and half days', async ({ app, school }) => {
  const { directory, classes } = school
  const [first] = directory.studentsIn(classes.grade3class1)
  for (let number = directory.studentsIn(classes.grade3class1).length + 1; number <= 60; number++) {
    const studentId = 90_000 + number
    directory.students.push({
      ...first!,
      studentId,
      number,
      personCode: `S${studentId}`,
      userName: `新生${number}`,
    })
  }
  const { length: arrived } = directory
    .studentsIn(classes.grade3class1)
    .filter(student => school.roll.of(student, '2026-09-08', 1).arrival)
  await app.as(school.people.classTeacher)
  await app.open(roll)
  await expect(tab(app, '全部')).toHaveText('全部(60)')

  // Nobody has come for the afternoon yet.
  await app.tap('下午')
  await expect(tab(app, '未签到')).toHaveText('未签到(60)')
  await app.tap(tab(app, '未签到'))
  await app.tap('选择学生')
  await app.tap('全选')
  await app.tap(row(app, '林知夏'))
  await choose(app, '已到校')
  await expect(tab(app, '已到校')).toHaveText('已到校(59)')
  await expect(row(app, '林知夏')).toBeVisible()

  await app.tap('选择学生')
  await app.fill('请输入姓名', '新生')
  await app.toast('没有数据')
  await app.tap(tab(app, '已到校'))
  await expect(tab(app, '已到校')).toHaveText('已到校(24)')
  await app.tap('选择学生')
  await app.tap(row(app, '新生37'))
  await app.tap(row(app, '新生60'))
  await choose(app, '迟到')
  await expect(tab(app, '迟到')).toHaveText('迟到(2)')
  await app.tap(tab(app, '迟到'))
  await expect(row(app, '新生60')).toContainText('手动校准')
  expect(school.calls(change).at(-1)!.fields).toMatchObject({ status: '2', state: '2', leaveId: ['', ''] })

  // The morning is as it was.
  await app.fill('请输入姓名', '')
  await app.tap('上午')
  await expect(tab(app, '已到校')).toHaveText(`已到校(${arrived})`)
})

test('a leave is filed for one child at a time, and nothing is sent for nobody', async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  await app.open(roll)
  await app.tap(tab(app, '已到校'))
  await app.tap('选择学生')
  await choose(app, '请假')
  await app.toast('请先选择学生')
  await app.tap(row(app, '林知夏'))
  await app.tap(row(app, '许沐阳'))
  await choose(app, '请假')
  await app.toast('请假只能单选')

  await app.tap(row(app, '许沐阳'))
  await choose(app, '请假')
  await app.shows('pages_manage/leave/leaveApplyIndex')
  await app.sees('林知夏')
  await app.fill('请假事由', '妈妈来电：发烧')
  await takeMoment(app, '开始时间')
  await app.tap('提交')
  await app.shows(roll)
  await expect(tab(app, '请假')).toHaveText('请假(1)')
  // The next change is not for this child too.
  await expect(row(app, '许沐阳')).toHaveAttribute('aria-pressed', 'false')
  expect(school.calls(change)).toEqual([])
})

test('nobody overrules a leave that they have not seen', async ({ app, school }) => {
  const [, child] = school.directory.studentsIn(school.classes.grade3class1)
  const [parent] = school.people.parentOfOne.identities()
  await app.as(school.people.classTeacher)
  await app.open(roll)
  await app.tap('下午')
  await app.tap(tab(app, '未签到'))
  await app.tap('选择学生')
  await app.tap('全选')
  const times = { startTime: '2026-09-08 13:00', endTime: '2026-09-08 17:30' }
  school.leave.file({ by: parent!, form: '病假', matter: '发烧', ...times }).status = 1
  await choose(app, '已到校')
  await app.toast('许沐阳的考勤有变化，请核对后再修改')
  await expect(tab(app, '请假')).toHaveText('请假(1)')
  expect(school.roll.of(child!, '2026-09-08', 2).state).toBe('leave')
  await choose(app, '已到校')
  await expect(tab(app, '已到校')).toHaveText('已到校(35)')
  await app.tap('上午')
  await expect(tab(app, '请假')).toHaveText('请假(0)')
})

test('a roll that stays open goes on to the new day and to the afternoon, and so do the marks', async ({
  app,
  school,
}) => {
  const load = async (time: string) => {
    school.now = () => new Date(time)
    await app.page.clock.setFixedTime(time)
    await show(app, true)
  }
  await load('2026-09-08T15:00:00')
  await app.as(school.people.classTeacher)
  await app.open(roll)
  await app.sees('下午签到')
  await load('2026-09-09T08:00:00')
  await app.sees('上午签到')
  // Whom the noon overtakes in the middle of a change is not marked for the afternoon.
  await app.tap(tab(app, '未签到'))
  await app.tap('选择学生')
  await app.tap('全选')
  await app.tap(app.page.getByRole('button', { name: /^一键变更\(\d/ }))
  await load('2026-09-09T13:10:00')
  await app.sees('下午签到')
  await app.tap(app.page.getByRole('option', { name: '已到校', exact: true }))
  await app.toast('请先选择学生')
  expect(school.calls(change)).toEqual([])
  await app.tap(tab(app, '未签到'))
  await app.tap('选择学生')
  await app.tap(row(app, '林知夏'))
  await choose(app, '迟到')
  await expect(tab(app, '迟到')).toHaveText('迟到(1)')
  const [child] = school.directory.studentsIn(school.classes.grade3class1)
  expect(school.roll.of(child!, '2026-09-09', 2).state).toBe('late')

  await app.tap('2026-09-09')
  await app.tap(app.page.getByRole('dialog').getByText('7', { exact: true }).first())
  await app.sees('2026-09-07')
  await load('2026-09-10T08:00:00')
  // Noon concerns nobody who looks at a former morning.
  await app.tap('上午')
  await app.sees('上午签到')
  await load('2026-09-10T13:10:00')
  await app.settles()
  await app.sees('上午签到')
  // Today is not marked for the half that was looked up elsewhere.
  await app.tap('2026-09-07')
  await app.tap('今天')
  await app.sees('下午签到')
  await app.tap('2026-09-10')
  await app.tap(app.page.getByRole('dialog').getByText('7', { exact: true }).first())
  await app.sees('2026-09-07')
  await app.tap('下午')
  await load('2026-09-11T08:00:00')
  await app.tap('2026-09-07')
  await app.tap('今天')
  await app.sees('2026-09-11')
  await app.sees('上午签到')
})

test('a change is only ever written to the day, half and class on the screen', async ({ app, school }) => {
  test.slow()
  await app.as(school.people.gradeLeader)
  await app.open(roll)
  await expect(app.top.getByRole('button', { name: '三年级2班' })).toBeVisible()
  await app.sees('顾书瑶')

  await test.step('a refused change keeps the ticks', async () => {
    await app.tap(tab(app, '已到校'))
    await app.tap('选择学生')
    await app.tap(row(app, '顾书瑶'))
    school.fail(change, { code: 0, msg: '考勤已锁定' })
    await choose(app, '迟到')
    await app.toast('考勤已锁定')
    await app.settles()
    await expect(row(app, '顾书瑶')).toHaveAttribute('aria-pressed', 'true')
  })

  await test.step('a refresh that fails leaves the rows, another class that fails takes them away', async () => {
    school.fail(load, { code: 0, msg: '稍后再试' })
    await app.tap('刷新')
    await app.toast('稍后再试')
    await expect(row(app, '顾书瑶')).toBeVisible()

    school.fail(load, { status: 500 })
    await app.tap('三年级2班')
    await app.tap(app.page.getByRole('option', { name: '三年级1班' }))
    await app.toast('网络或服务器出错')
    await expect(row(app, '顾书瑶')).toHaveCount(0)
    await app.tap('重新加载')
    await expect(row(app, '林知夏')).toBeVisible()
  })

  await test.step('the class stays chosen on return', async () => {
    await app.tap(row(app, '林知夏'))
    await choose(app, '请假')
    await app.shows('pages_manage/leave/leaveApplyIndex')
    await app.back()
    await app.shows(roll)
    await expect(app.top.getByRole('button', { name: '三年级1班' })).toBeVisible()
    expect(school.calls(load).at(-1)!.fields).toMatchObject({ id: '331', status: '1' })
  })
})

for (const [time, half] of [
  ['2026-09-08T12:59:00', '上午'],
  ['2026-09-08T13:00:00', '下午'],
] as const) {
  test.describe(time.slice(11, 16), () => {
    test.use({ time })
    test(`the roll opens on ${half}`, async ({ app, school }) => {
      await app.as(school.people.classTeacher)
      await app.open(roll)
      await app.sees(`${half}签到`)
    })
  })
}
