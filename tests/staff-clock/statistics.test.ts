import type { Identity } from '../../school/records/types'
import type { ClockCountItem } from '../../src/features/staff-clock/team-counts'
import type { Phone } from '../fixtures'
import { expect, test } from './day'

const own = 'api-teacher/clock/Commit/getTeacherStat'
const team = 'api-teacher/clock/store/getTeamStatisticsList'

const card = (app: Phone, name: string) => app.top.locator('.counter-card', { hasText: name })
const figure = (app: Phone, label: string) =>
  app.top.locator('.counter', { hasText: label }).locator('strong')

test('the figures of a month lead to its days, and a day to what was punched', async ({ app, school }) => {
  const { people, directory, staffClock } = school
  const member = directory.staffMember(people.classTeacher.identities()[0]!.id)!
  for (const time of ['08:09', '08:12']) {
    const day = time === '08:09' ? '2026-08-04' : '2026-08-05'
    const punch = { time, location: '操场', late: true, inside: true, fieldWork: false }
    staffClock.book.write(member, day, 'morningStart', punch)
  }
  await app.as(people.classTeacher)
  await app.open('pages_attendance/teacher/index')
  await app.tap('统计')
  await app.sees('当日班次：固定上下班，默认班次')
  await expect(app.top.getByText('全组统计')).toHaveCount(0)

  await app.tap('周')
  await app.sees('2026年 09.07 - 09.13')
  await app.tap('第一周')
  await app.sees('2026年 08.31 - 09.06')
  await app.tap('月')
  await app.tap('8月')
  await app.sees('回到本月')
  await expect
    .poll(() => school.calls(own).at(-1)?.fields)
    .toEqual({ type: '2', startTime: '2026-08-01', endTime: '2026-08-31' })
  await expect(figure(app, '迟到')).not.toHaveText('0')
  const late = Number(await figure(app, '迟到').textContent())

  await app.tap('查看详情')
  await app.sees('月统计详情')
  await app.tap('迟到')
  await expect(app.top.locator('.entry')).toHaveCount(late)
  await app.tap('2026-08-04 08:09')
  await app.shows('pages_attendance/teacher/selectDay')
  await app.sees('出勤统计：打卡4次')
  await expect(app.top.getByRole('listitem').filter({ hasText: '上午上班时间' })).toContainText(
    '08:09迟到操场',
  )
  await app.tap('月')
  await app.tap('9月')
  await app.tap('回到本月')
  await expect.poll(() => school.calls(own).at(-1)?.fields.startTime).toBe('2026-08-01')
})

test('whoever may look at a group sees its figures and who was late', async ({ app, school }) => {
  await app.as(school.people.gradeLeader)
  await app.open('pages_attendance/teacher/index')
  await app.tap('统计')
  await app.tap('全组统计')
  await app.sees('出勤人数')
  await app.tap('月')
  await app.tap('8月')
  await app.settles()
  await expect(figure(app, '出勤人数')).toHaveText('15')
  const late = Number(await figure(app, '迟到').textContent())
  // Back from the punches the group's figures stand there, not one's own.
  await app.tap('打卡')
  await app.tap('统计')
  await expect(figure(app, '出勤人数')).toHaveText('15')
  await app.tap(app.top.getByRole('button', { name: '迟到' }))
  await app.sees('月全部考勤统计')
  await app.sees('2026-08')
  await expect(app.top.locator('.record')).toHaveCount(late)
  await app.fill('请输入', '没有这个人')
  await app.sees('没有更多数据')
})

test('the hours of a group are told to its members only', async ({ app, school }) => {
  await app.as(school.people.head)
  school.fail(own, { msg: '服务繁忙' })
  await app.open('pages_attendance/teacher/index')
  await app.sees('行政与后勤组')
  await app.tap('统计')
  await app.toast('服务繁忙')
  await app.tap('重新加载')
  await app.tap('全组统计')
  await app.sees('出勤统计：打卡2次')
  await app.tap('教学组')
  await expect(figure(app, '出勤人数')).toHaveText('15')
  await expect(app.top.getByText(/出勤统计/)).toHaveCount(0)
})

test('the administration goes from all groups to one, and to those behind a figure', async ({
  app,
  school,
}) => {
  await app.as(school.people.head)
  await app.open('pages_attendance/Administrator/index')
  await app.sees('日统计')
  // Those who are still on their way are expected all the same.
  await expect(card(app, '教学组').locator('.counter', { hasText: '应到校(次)' })).toContainText('15')
  await expect(app.top.getByRole('tab', { name: '上午' })).toHaveAttribute('aria-selected', 'true')
  await app.tap('全部')
  await app.tap('周统计')
  await app.sees('2026-09-07 至 2026-09-13')
  await expect
    .poll(() => school.calls(team).at(-1)?.fields)
    .toEqual({ type: '3', startTime: '2026-09-07', endTime: '2026-09-13' })
  await app.settles()
  await app.fill('请输入', '教学')
  await expect(app.top.locator('.counter-card h3')).toHaveText(['全组', '教学组'])
  const absent = card(app, '教学组').getByRole('button', { name: '缺勤(次)' })
  const count = Number(await absent.locator('strong').textContent())
  await app.tap(absent)
  await app.sees('周全部考勤统计')
  await expect(app.top.locator('.record')).toHaveCount(count)
  await app.back()

  await app.tap('学期统计')
  await app.sees('2026-2027学年第一学期')
  await expect(card(app, '教学组').getByRole('button', { name: '迟到(次)' })).toHaveCount(0)
  await app.tap(card(app, '教学组').getByRole('button', { name: '教学组' }))
  await app.shows('pages_attendance/Administrator/checkstatistics')
  await app.sees('2026-2027学年第一学期')
  await app.fill('请输入', '陈静')
  await expect(app.top.locator('.counter-card h3')).toHaveText(['教学组', '陈静怡'])
})

test('a group keeps the figures of its days, whatever has become of it and its teachers', async ({
  school,
}) => {
  const { book } = school.staffClock
  const [others, group] = book.groups(101)
  expect(group!.title).toBe('教学组')
  const ask = async (who: 'head' | 'gradeLeader', name: string, fields: Record<string, unknown> = {}) => {
    const { acctToken } = school.sessions.start(school.people[who])
    const [{ token }] = school.people[who].identities() as [Identity]
    const august = { startTime: '2026-08-01', endTime: '2026-08-31', type: 3 }
    const { data } = await school.answer({
      path: `api-teacher/clock/${name}`,
      entries: Object.entries({ id: group!.id, ...august, ...fields }),
      headers: { token, accttoken: acctToken },
    })
    return data
  }
  const figures = async () => [
    await ask('head', 'store/getTeamStatisticsList'),
    await ask('head', 'store/getTeamTeacherDetails'),
    await ask('head', 'store/getTeamStatisticsDetails', { state: 3 }),
  ]
  const before = await figures()
  const seen = await ask('gradeLeader', 'Commit/getTeamInformation')
  expect(before[2]).not.toEqual([])

  const [first, ...rest] = group!.teacherIds
  book.change(group!.id, { ...group!, teacherIds: rest })
  book.change(others!.id, { ...others!, teacherIds: [...others!.teacherIds, first!] })
  expect(await figures()).toEqual(before)
  expect(await ask('gradeLeader', 'Commit/getTeamInformation')).toEqual(seen)
  book.remove(group!.id)
  const { id } = book.add(group!)
  expect(await figures()).toEqual(before)
  // Of the time before it, a group has nothing to tell.
  expect(await ask('head', 'store/getTeamTeacherDetails', { id })).toMatchObject({
    CountData: { title: '教学组', countPeople: 0, shouldArrivePeople: 0 },
    DataDetail: [],
  })
  expect(await ask('gradeLeader', 'store/getTeamStatisticsDetails', { id, state: 2 })).toEqual([])

  // The staff come to work on the next day, too.
  school.now = () => new Date('2026-09-09T18:00:00')
  const day = { startTime: '2026-09-09', endTime: '2026-09-09' }
  const next = (await ask('head', 'store/getTeamStatisticsList', day)) as { CountData: ClockCountItem }
  expect(next.CountData.attendance).toBeGreaterThan(50)
})

test('figures that do not come take none away, and are asked for again', async ({ app, school }) => {
  await app.as(school.people.head)
  school.fail(team, { msg: '统计中，请稍候' })
  await app.open('pages_attendance/Administrator/index')
  await app.toast('统计中，请稍候')
  await app.tap('重新加载')
  await expect(card(app, '教学组')).toBeVisible()
})
