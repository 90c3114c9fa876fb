/*
 * Follows a punch from the button on the teacher's page to the school's book and on to the figures
 * the administrator sees. Place, time and approved leave decide what the button says, so each test
 * sets these first and then opens the page or taps its tab again. A button that must not record
 * anything is checked by counting the calls to `add`. Clock and position come from the fixtures,
 * starting at 07:50 on 2026-09-08.
 */
import { Fields } from '../../school/office/fields'
import type { Call } from '../../school/office/operation'
import { expect, gates, test } from './day'

const route = 'pages_attendance/teacher/index'
const add = 'api-teacher/clock/Commit/addClockCommit'
/**
 * Lies outside the range of the school but still has an address in the town.
 */
const far = { longitude: 120.2, latitude: 30.25 }

test('a teacher punches in at the gate and out again, and everybody counts the same', async ({
  app,
  school,
  setTime,
  standAt,
}) => {
  await standAt(gates.east)
  await app.as(school.people.classTeacher)
  await app.open(route)
  await app.sees('陈静怡')
  await app.sees('教学组')
  await app.sees('已进入考勤范围内：澄翊实验小学')
  await app.tap('上班打卡')
  await app.toast('打卡成功')
  await app.sees('07:50已打卡')
  // Once the punch is made, no button is left until the time for the next one has come.
  await expect(app.top.getByRole('button', { name: /打卡/ })).toHaveCount(0)

  await setTime('11:45:00')
  // Turning the clock does not redraw the page; tapping the tab makes it look again.
  await app.tap(app.top.getByRole('tab', { name: '打卡' }))
  await app.tap('下班打卡')
  await app.sees('11:45已打卡')
  await setTime('13:40:00')
  await app.tap(app.top.getByRole('tab', { name: '打卡' }))
  // At 13:40 the afternoon has already begun, so the button itself says that this punch is late.
  await app.tap('迟到打卡')
  await app.sees('13:40已打卡')
  await expect(app.top.getByText('迟到', { exact: true })).toBeVisible()

  await app.tap('统计')
  // Counts four for the day, though three punches have been made so far.
  await app.sees('出勤统计：4次')
  await expect(app.top.getByLabel('2026-09-08')).toContainText('迟到')
  await expect(app.top.getByRole('listitem').filter({ hasText: '下午上班时间' })).toContainText('13:40迟到')

  // The administrator has to find the same late punch, first as a number and then by name and
  // time.
  await app.as(school.people.head)
  await app.open('pages_attendance/Administrator/index')
  await app.tap('下午')
  const late = app.top
    .locator('.counter-card', { hasText: '教学组' })
    .getByRole('button', { name: '迟到(次)' })
  await app.tap(late)
  await app.sees('日下午考勤统计')
  await expect(app.top.locator('.record', { hasText: '陈静怡' })).toContainText('2026-09-08 13:40')
})

test('place and time decide what the button says, and what is kept', async ({
  app,
  school,
  setTime,
  standAt,
}) => {
  const { people, directory, staffClock, staffLeave } = school
  const [teacher] = people.classTeacher.identities()
  const member = directory.staffMember(teacher!.id)!
  await app.as(people.classTeacher)
  await app.page.context().grantPermissions(['geolocation'])
  // With the permission granted but no position, finding the place fails. That is a different case
  // from a refused permission, which has a test of its own.
  await app.page.context().setGeolocation(null)
  await app.open(route)
  const button = app.top.locator('.punch')
  await expect(button).toContainText('定位失败')
  // Indoors a phone needs a while.
  await standAt(far)
  await app.sees('当前不在范围内：澄翊市')
  await expect(button).toContainText('打卡')
  await app.tap(button)
  await app.sees('07:50已打卡')
  await app.sees('异常')
  const address = expect.stringContaining('澄翊市')
  // The app itself sends that it is outside, with the address it found.
  expect(school.calls(add).at(-1)!.fields).toMatchObject({ latitudeType: '0', locationList: address })
  // Place and time are judged apart: 07:50 is in time although the place is wrong.
  expect(staffClock.book.punches(member, '2026-09-08').morningStart).toMatchObject({
    time: '07:50',
    inside: false,
    late: false,
    fieldWork: false,
  })

  // Whoever has been sent elsewhere may punch there, whatever else the day holds.
  for (const [form, from, to] of [
    ['公出', '12:00', '18:00'],
    ['事假', '18:00', '20:00'],
  ] as const) {
    // The business trip from 12:00 to 18:00 covers the punch at 13:50. The private leave from
    // 18:00 to 20:00 is filed after it and must not hide it.
    const times = { startTime: `2026-09-08 ${from}`, endTime: `2026-09-08 ${to}` }
    // Changes the filed request itself to approved, without going through the pages for it.
    Object.assign(staffLeave.file({ by: teacher!, form, ...times }), { status: 1, status2: 1 })
  }
  await setTime('13:50:00')
  await app.tap(app.top.getByRole('tab', { name: '打卡' }))
  await app.tap('外勤打卡')
  await app.sees('13:50已打卡')
  await expect(app.top.getByText('外勤', { exact: true })).toHaveCount(2)
})

test('a button records what it says, or nothing', async ({ app, school, setTime, standAt }) => {
  await standAt(gates.east)
  await app.as(school.people.classTeacher)
  // At 09:49 the button offers the late morning punch, and from 09:50 on the one for leaving. The
  // page is opened a minute before the turn so that its label goes stale.
  await setTime('09:49:00')
  await app.open(route)
  await app.sees('已进入考勤范围内：澄翊实验小学')
  await setTime('09:50:00')
  await app.tap('迟到打卡')
  await app.toast('打卡时段已变化，请核对后再打卡')
  // The stale button has sent nothing. The page has changed its label, and the next tap is for
  // leaving.
  expect(school.calls(add)).toHaveLength(0)
  // The punch arrives, though no answer comes back.
  school.fail(add, { lost: true })
  await app.tap('下班打卡')
  await app.toast('没有收到回应，可能已经成功，请核对后再试')
  // The app has looked the day up again, so the punch shows although its own answer was lost.
  await app.sees('09:50已打卡')
  await expect(app.top.getByRole('button', { name: /打卡/ })).toHaveCount(0)
})

test('a punch goes out, also when its teacher leaves while the app still looks', async ({
  app,
  school,
  standAt,
}) => {
  const [teacher] = school.people.classTeacher.identities()
  await standAt(gates.east)
  await app.as(school.people.classTeacher)
  await app.open(route)
  await app.sees('已进入考勤范围内：澄翊实验小学')
  // Set after the page has loaded, so it slows down the look at the task that follows the tap and
  // leaves two seconds in which to go back.
  school.fail('api-teacher/clock/Commit/selClockCommit', { delay: 2000 })
  await app.tap('上班打卡')
  await app.back()
  await app.toast('正在处理，再按一次退出')
  // The first step back only warns; the second leaves. The punch has to finish while the home page
  // is already showing.
  await app.back()
  await app.shows('pages/tab/index/index')
  await app.toast('打卡成功')
  const punches = school.staffClock.book.punches(school.directory.staffMember(teacher!.id)!, '2026-09-08')
  expect(punches.morningStart).toMatchObject({ time: '07:50', inside: true })
})

test('a forgotten punch that was made up for counts as made in time', async ({ app, school, setTime }) => {
  const { people, staffLeave } = school
  const [teacher] = people.classTeacher.identities()
  await app.as(people.classTeacher)
  await setTime('12:50:00')
  await app.open('pages_attendance/teacher/selectDay', { time: '2026-09-08' })
  const { operations } = school.staffClock
  // Calls the operation directly with the two parts of a call given here, the fields and the
  // identity, hence the cast.
  const absences = () => {
    const fields = new Fields([
      ['startTime', '2026-09-08'],
      ['endTime', '2026-09-08'],
    ])
    const call = { fields, identity: teacher! } as Call
    return operations['api-teacher/clock/Commit/getTeacherStat']!(call)
  }
  expect(absences()).toMatchObject({ data: { normalCount: 0, didNotCount: 1 } })

  // Filing alone changes nothing: the morning counts as missed until the request has status 1.
  const request = staffLeave.file({ by: teacher!, form: '忘记打卡', startTime: '2026-09-08 08:00' })
  expect(absences()).toMatchObject({ data: { didNotCount: 1 } })
  request.status = 1
  expect(absences()).toMatchObject({ data: { normalCount: 1, didNotCount: 0 } })
  // The page loaded this day before the request existed; going to another day and back makes it
  // ask again.
  await app.tap('2026-09-07')
  await app.tap('2026-09-08')
  await expect(app.top.getByRole('listitem').filter({ hasText: '上午上班时间' })).toContainText('08:00补卡')
})

test('whoever walked away while the page was covered is outside', async ({ app, school, standAt }) => {
  await standAt(gates.west)
  await app.as(school.people.classTeacher)
  await app.open(route)
  await app.sees('已进入考勤范围内：澄翊实验小学')
  await app.tap('申请')
  await app.sees('忘记打卡')
  // The position changes while another page lies on top, so the punch page has to look again when
  // it comes back.
  await standAt(far)
  await app.back()
  await app.sees('当前不在范围内：澄翊市')
  await expect(app.top.getByText('上班打卡')).toHaveCount(0)

  await app.tap('申请')
  await app.tap('忘记打卡')
  await app.shows('pages_manage/teacherLeave/leaveApplyIndex')
  await app.sees('补卡申请')
})

test('a place that may not be told, or has no address, is no place to punch at', async ({
  app,
  school,
  standAt,
}) => {
  // Without `standAt` the browser has no permission to tell the position.
  await app.as(school.people.classTeacher)
  await app.open(route)
  await app.sees('授权被拒绝')
  await app.tap('授权被拒绝')
  await app.toast('打卡地址异常，请稍后重试')
  expect(school.calls(add)).toHaveLength(0)

  // One failure of the address lookup: the position is within range, so the button appears, but
  // the tap is refused. After that the address is found and the same button works.
  school.fail('map/address', { status: 500 })
  await standAt(gates.east)
  await app.tap(app.top.getByRole('tab', { name: '打卡' }))
  await app.sees('上班打卡')
  await app.tap('上班打卡')
  await app.toast('打卡地址异常，请稍后重试')
  expect(school.calls(add)).toHaveLength(0)
  await app.sees('已进入考勤范围内：澄翊实验小学')
  await app.tap('上班打卡')
  await app.toast('打卡成功')
})

test('a task that does not come is asked for again; without a group there is none', async ({
  app,
  school,
}) => {
  // A failed request has to offer a reload and must not look like a teacher without a task. This
  // teacher is in no group, so the reload then shows the real empty page.
  school.fail('api-teacher/clock/Commit/selClockCommit', { msg: '服务繁忙' })
  await app.as(school.people.subjectTeacher)
  await app.open(route)
  await app.toast('服务繁忙')
  await app.tap('重新加载')
  await app.sees('暂无打卡任务')
})
