/*
 * Follows the teacher's sign-in list and the page of a single child through renewal, a change of
 * day, ranges and sorting, and failed semesters. The tests replace the passages or the answers of
 * the school, move the page's clock by hand, and judge by two things: the figures on screen and
 * the last statistics request. Both matter, because a right request can still be overwritten by a
 * late answer, and right figures can belong to another range.
 */
import { expect, test } from '../attendance/school-day'
import { show } from '../frame/hands'

const list = 'pages_kindergarten/teaList/studentList'
const child = 'pages_kindergarten/teaList/selectStu'
const statistics = 'api-baby/selStatistics'

test('the list renews itself, also below the page of a child, until it is closed', async ({
  app,
  school,
}) => {
  const asked = () => school.calls(statistics).length
  // Five seconds of the page's clock, the time within which the list asks once more.
  const later = () => app.page.clock.runFor(5000)
  const student = school.directory.studentsIn(school.classes.kindergarten1).at(-1)!
  // Nobody has come yet, which makes the figures exact: 0 of 30.
  school.gateRecords.passages = () => []
  await app.as(school.people.kindergartenTeacher)
  await app.open(list)
  await app.sees('日签到0人，未签到30人')
  await app.fill('请输入姓名', student.userName)
  const rows = app.top.locator('button.line')
  await expect(rows).toHaveCount(1)
  await app.tap(rows.first())
  await app.sees('日签到0次，未签到1次')
  await app.back()
  await app.shows(list)

  school.gateRecords.passages = one =>
    one === student ? [{ way: 'in', time: '2026-09-08 10:29:00', temperature: '', faceSeen: true }] : []
  await later()
  // The figures are for the whole class although the search leaves one row: one came, 29 of 30 did
  // not.
  await app.sees('日签到1人，未签到29人')
  await expect(rows).toHaveText([new RegExp(`^1${student.userName}10:29`)])
  await app.tap('下午')
  // The only passage is at 10:29 in the morning. The afternoon counts nobody as missing yet, so
  // both figures are 0 and not 0 and 30.
  await app.sees('日签到0人，未签到0人')
  await app.tap('上午')

  await app.tap(rows.first())
  await app.shows(child)
  await app.sees('日签到1次，未签到0次')
  await app.sees(/^10:29 {2}由.+接 南门入口摄像头$/)
  const before = asked()
  await later()
  // Exactly one more: the covered list goes on asking, but coming and going between the pages must
  // not leave a second timer running.
  await expect.poll(asked).toBe(before + 1)
  await app.back()
  await app.shows(list)
  await app.back()
  await app.shows('pages/tab/index/index')
  // The list itself is closed now, so the same five seconds must bring no request.
  const closed = asked()
  await later()
  expect(asked()).toBe(closed)
})

test('whoever looks again the next morning reads who has come that day', async ({ app, school }) => {
  await app.as(school.people.kindergartenTeacher)
  await app.open(list)
  await app.sees('2026-09-08')
  const next = '2026-09-09T07:30:00'
  // The service's clock and the page's are set to the same morning; moving only one would leave
  // them on different days.
  school.now = () => new Date(next)
  await app.page.clock.setFixedTime(next)
  await show(app, true)
  await app.sees('2026-09-09')
  await expect.poll(() => school.calls(statistics).at(-1)?.fields.startTime).toBe('2026-09-09')
})

test('each range is asked for by its days, and a late answer does not stand under another', async ({
  app,
  school,
}) => {
  await app.as(school.people.kindergartenTeacher)
  await app.open(list)
  await app.sees('程乐瑶')
  const fields = () => school.calls(statistics).at(-1)!.fields
  const today = '2026-09-08'
  // Compared as a whole: a day carries a status, '1' for the morning, and is sorted by time. The
  // week below has no status and sorts by the number of sign-ins.
  expect(fields()).toEqual({ startTime: today, endTime: today, status: '1', sortSnapTime: '1' })

  // Holds back the answer for the day that the next tap asks for, so that it arrives after the
  // week has been chosen.
  school.fail(statistics, { delay: 800 })
  await app.tap('时间')
  await app.tap(app.top.getByRole('tab', { name: '周' }))
  const week = { startTime: '2026-09-07', endTime: '2026-09-13' }
  await expect.poll(fields).toEqual({ ...week, sortSignedIn: '1' })
  await app.sees(/周签到\d+次/)
  // The week's figures are already up, so the response awaited here is the delayed one. Only the
  // look after it shows that it was dropped.
  await app.page.waitForResponse(/selStatistics/)
  await app.sees(/周签到\d+次/)
  await expect(app.top.locator('.headings')).toContainText('签到(次)')

  // A new column starts with '1', a second tap on it turns to '2', and changing the column starts
  // at '1' again.
  for (const [column, sort] of [
    ['未签到(次)', { sortNotSignedIn: '1' }],
    ['未签到(次)', { sortNotSignedIn: '2' }],
    ['签到(次)', { sortSignedIn: '1' }],
  ] as const) {
    await app.tap(column)
    await expect.poll(fields).toEqual({ ...week, ...sort })
  }
  await app.tap(app.top.getByRole('tab', { name: '月' }))
  // Ranges cover the whole period and not just the days up to today, 8 September.
  await expect.poll(fields).toMatchObject({ startTime: '2026-09-01', endTime: '2026-09-30' })
  await app.tap(app.top.getByRole('tab', { name: '学期' }))
  await expect.poll(fields).toMatchObject({ startTime: '2026-09-01', endTime: '2027-01-31' })

  await app.tap('程乐瑶')
  await app.shows(child)
  await app.sees(/学期签到\d+次/)
  await app.tap(app.top.getByRole('tab', { name: '周' }))
  await expect.poll(() => school.calls('api-baby/selStatisticsDetails').at(-1)?.fields).toMatchObject(week)
})

test('a day’s figures don’t pass for those of a semester that nobody knows', async ({ app, school }) => {
  let semesters: object = { code: 0, msg: '学期读取失败' }
  // The handler reads the variable at each request, so assigning to it later changes the next
  // answer.
  await app.page.route('**/getSemesterDate', route => route.fulfill({ json: semesters }))
  await app.as(school.people.kindergartenTeacher)
  await app.open(list)
  await app.sees(/日签到\d+人/)
  const asked = school.calls(statistics).length
  await app.tap(app.top.getByRole('tab', { name: '学期' }))
  await app.toast('学期读取失败')
  // Sorting would normally ask again. Without a semester there are no days to ask for, so the
  // number of requests has to stay as it was.
  await app.tap('未签到(次)')
  await app.sees('学期加载失败')
  // A success without any semester is not a failure: the page says there is none and shows no
  // figures.
  semesters = { code: 1, msg: '', data: [] }
  await app.tap('重新加载')
  const rows = app.top.locator('.paged-list')
  await expect(rows).toContainText('暂无学期')
  await expect(app.top.getByText(/学期签到/)).toHaveCount(0)
  expect(school.calls(statistics)).toHaveLength(asked)

  await app.tap(app.top.getByRole('tab', { name: '日', exact: true }))
  await app.tap('程乐瑶')
  await app.sees(/日签到\d+次/)
  await app.tap(app.top.getByRole('tab', { name: '学期' }))
  await expect(rows).toContainText('暂无学期')
  await expect(app.top.getByText(/学期签到/)).toHaveCount(0)
})

test.describe('after one o’clock', () => {
  test.use({ time: '2026-09-06T13:00:00' })

  test('the afternoon is shown, and a Sunday ends its week', async ({ app, school }) => {
    await app.as(school.people.kindergartenTeacher)
    await app.open(list)
    await app.sees('日签到0人，未签到0人')
    expect(school.calls(statistics).at(-1)!.fields).toMatchObject({ status: '2' })
    await app.tap(app.top.getByRole('tab', { name: '周' }))
    // 6 September is a Sunday and closes the week that began on 31 August. `getDay()` gives 0 for
    // it, which easily puts it into the following week.
    await app.sees('2026-08-31 至 2026-09-06')
  })
})
