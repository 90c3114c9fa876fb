import type { Phone } from '../fixtures'
import { expect, test } from './school-day'

const folder = 'pages_manage/checkingIn'
const count = 'api-attendance/getAttendanceCount'

const card = (app: Phone, name: string) => app.top.locator('.counter-card', { hasText: name })
const names = (app: Phone) => app.top.locator('.counter-card h3')

test('a leader goes down from the school to the mornings on which one child was late', async ({
  app,
  school,
}) => {
  const { directory, classes, roll } = school
  const [, child] = directory.studentsIn(classes.grade3class1)
  roll.mark(child!, '2026-09-07', 1, 'late')
  roll.mark(child!, '2026-09-08', 1, 'late')
  await app.as(school.people.head)
  await app.open(`${folder}/checkstatistics`)
  await app.tap('周统计')
  await app.sees('2026-09-07 至 2026-09-13')
  await expect(names(app)).toHaveText(['全校', '三年级', '一年级'])
  const week = { start_time: '2026-09-07', end_time: '2026-09-13', type: '3', id: '101', status: '1' }
  await expect.poll(() => school.calls(count).at(-1)?.fields).toEqual(week)

  await app.tap(card(app, '三年级').getByRole('button', { name: /^三年级/ }))
  await app.sees('周上午统计')
  await app.tap(card(app, '1班').getByRole('button', { name: /1班/ }))
  await expect(card(app, '林知夏')).toBeVisible()
  await app.fill('请输入', '许沐')
  await expect(names(app)).toHaveText(['三年级1班', '许沐阳'])
  await app.tap(card(app, '许沐阳').getByRole('button', { name: '迟到(次)' }))
  await app.sees('周上午考勤统计')
  await expect(app.top.locator('.record')).toHaveCount(2)
  await app.tap(app.top.locator('.record').first())
  await app.sees('许沐阳的迟到')
  await expect(app.top.getByText('上午迟到时间：')).toHaveCount(2)
  await expect(app.top.getByText('下午迟到时间：')).toHaveCount(0)
})

test('the parts of the day are those of the school, down to the records', async ({ app, school }) => {
  school.attendance.restTypes.set(101, 3)
  await app.as(school.people.classTeacher)
  await app.open(`${folder}/checkstatistics`)
  await expect(app.top.getByRole('tab').filter({ hasNotText: '统计' })).toHaveText([
    '上午',
    '下午',
    '自习',
    '全部',
  ])
  await app.tap('自习')
  await expect.poll(() => school.calls(count).at(-1)?.fields.status).toBe('4')
  await app.tap(card(app, '三年级1班').getByRole('button', { name: '缺勤(次)' }))
  await app.sees('日自习考勤统计')
  await expect
    .poll(() => school.calls('api-attendance/attendanceDetail').at(-1)?.fields)
    .toMatchObject({ status: '4', state: '0', type: '1', id: '331' })
  await app.back()

  // The school changes over: what is shown is what its tab says.
  school.attendance.restTypes.set(101, 2)
  await app.tap('全部')
  await expect(app.top.getByRole('tab', { name: '上午' })).toHaveAttribute('aria-selected', 'true')
  await expect.poll(() => school.calls(count).at(-1)?.fields.status).toBe('1')
})

test('no figure of another time stands under the new one', async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  await app.open(`${folder}/checkstatistics`)
  await expect(card(app, '林知夏')).toBeVisible()
  school.fail(count, { code: 0, msg: '统计生成中' })
  await app.tap('月统计')
  await app.toast('统计生成中')
  await expect(card(app, '林知夏')).toHaveCount(0)
  await app.tap('重新加载')
  await expect(card(app, '林知夏')).toBeVisible()

  await test.step('sorted by absences, and back', async () => {
    const lacks = async () => {
      const texts = await app.top.locator('.counter', { hasText: '缺勤' }).allTextContents()
      return texts.slice(1).map(text => Number.parseInt(text.trim()))
    }
    const pupils = school.directory.studentsIn(school.classes.grade3class1).length
    await expect.poll(async () => (await lacks()).length).toBe(pupils)
    const served = await lacks()
    await app.tap('缺勤')
    await expect.poll(lacks).toEqual([...served].sort((a, b) => b - a))
    await app.tap('缺勤')
    await expect.poll(lacks).toEqual([...served].sort((a, b) => a - b))
    await app.tap('缺勤')
    await expect.poll(lacks).toEqual(served)
  })
})

test('figures stand under the unit whose they are, and are the same on each page', async ({
  app,
  school,
}) => {
  await app.as(school.people.gradeLeader)
  await app.open(`${folder}/checkstatistics`)
  await app.tap('全部')
  // Nobody is expected yet for the afternoon.
  await expect(card(app, '三年级1班')).toContainText('100%')

  school.fail('api-attendance/pulldownRoleSel', { status: 500 })
  await app.tap(app.top.getByRole('button', { name: '三年级', exact: true }))
  await app.tap(app.page.getByRole('option', { name: '三年级2班' }))
  await app.toast('网络或服务器出错')
  await expect(app.top.getByRole('button', { name: '三年级', exact: true })).toBeVisible()
  await expect(names(app).first()).toHaveText('三年级')

  await app.open(`${folder}/gradecheck`, { gradeNum: 3, leftIndex: 0, time: '2026-09-08' })
  await app.tap('全部')
  await expect(card(app, '三年级1班').getByText('100%')).toBeVisible()
})

test("a grade's week is asked for as it is written, also one level down", async ({ app, school }) => {
  const grade = 'api-attendance/selectWeekClassCount'
  const persons = 'api-attendance/getWeekPersonalCount'
  const week = { startTime: '2026-09-07', endTime: '2026-09-13' }
  await app.as(school.people.gradeLeader)
  await app.open(`${folder}/gradecheck`, { gradeNum: 3, leftIndex: 1, ...week })
  await expect(card(app, '三年级2班')).toBeVisible()
  expect(school.calls(grade).at(-1)!.fields).toEqual({ ...week, status: '1', gradeNum: '3' })

  await app.tap('2026-09-07 至 2026-09-13')
  await app.tap(app.page.getByRole('dialog').getByText('2', { exact: true }).first())
  await app.sees('2026.08.31 至 2026.09.6')
  const picked = { startTime: '2026-08-31', endTime: '2026-09-6' }
  await expect.poll(() => school.calls(grade).at(-1)?.fields).toMatchObject(picked)
  await app.fill('请输入班级', '2班')
  await app.tap(card(app, '三年级2班').getByRole('button'))
  await app.shows(`${folder}/classchecks`)
  await app.tap('下午')
  await expect(card(app, '顾书瑶')).toBeVisible()
  await expect
    .poll(() => school.calls(persons).at(-1)?.fields)
    .toEqual({ ...picked, classId: '332', status: '2' })
})

test('a search in a long list of records is not taken for a way back to its top', async ({ app, school }) => {
  const records = 'api-attendance/getTchAttendanceDetailByPerson'
  await app.as(school.people.head)
  const time = { start_time: '2026-09-01', end_time: '2026-09-08' }
  await app.open(`${folder}/attendance_othertype_detail`, { type: 1, state: 1, time })
  const lines = app.top.locator('.paged-list .line')
  await lines.last().scrollIntoViewIfNeeded()
  await app.fill('请输入姓名', '方慧敏')
  await expect(lines.first()).toBeInViewport()
  await lines.first().tap()
  await expect(app.top.getByPlaceholder('请输入姓名')).toHaveValue('方慧敏')
  expect(school.calls(records)).toHaveLength(1)
})

test('the staff are followed from the day to the records of one person', async ({ app, school }) => {
  const records = 'api-attendance/getTchAttendanceDetailByPerson'
  await app.as(school.people.head)
  await app.open(`${folder}/attendance_today`)
  await expect(app.top.getByRole('tab', { name: /全部/ })).toHaveText(/全部\(24\)/)
  await app.tap('考勤统计')
  await app.tap('周统计')
  await app.sees('2026-09-7 至 2026-09-13')
  const period = { start_time: '2026-09-7', end_time: '2026-09-13' }
  await expect(names(app)).toHaveText(['全校', '一年级', '三年级', '行政与后勤'])

  await app.tap(card(app, '三年级').getByRole('button', { name: '缺勤(次)' }))
  await app.shows(`${folder}/attendance_othertype_detail`)
  await expect.poll(() => school.calls(records)).toHaveLength(1)
  expect(school.calls(records)[0]!.fields).toEqual({ ...period, type: '2', status: '0', grade_num: '3' })
  await app.back()

  await app.tap(card(app, '行政与后勤').getByRole('button', { name: /行政与后勤/ }))
  await app.fill('请输入姓名', '方慧敏')
  await expect(names(app)).toHaveCount(0)
  await app.back()
  await app.tap(card(app, '全校').getByRole('button', { name: /全校/ }))
  await app.tap(card(app, '方慧敏').getByRole('button'))
  await expect(app.top.locator('.line').filter({ hasText: '方慧敏' })).toHaveCount(2)
  expect(school.calls(records).at(-1)!.fields).toEqual({ ...period, personCode: 'T1003' })
})
