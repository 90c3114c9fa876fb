/*
 * Covers the attendance groups from three sides: the administrator's pages, the rules in the
 * school's book, and the rights of those who ask the service directly. Page tests act through the
 * app and then read `staffClock.book`, so they check what was stored and not just what was shown.
 * The clock stands at 07:50 on Tuesday 2026-09-08 until `setTime` moves it, for the school and the
 * phone together. Failures set with `school.fail` have to be in place before the tap that meets
 * them.
 */
import { expect, gates, test } from './day'

const list = 'pages_attendance/Administrator/checkingIn'

test('a new group with two places, four times and a viewer holds for its members', async ({
  app,
  school,
  standAt,
}) => {
  const { people, staffClock } = school
  // The phone needs its position before the map opens, since the map starts from there and the
  // saved place is compared with this gate.
  await standAt(gates.west)
  await app.as(people.head)
  await app.open(list)
  await app.sees('教学组')
  await app.tap('添加考勤组')
  await app.sees('新增考勤组')
  // Saving the empty form is refused with a message, and the page stays open for the name.
  await app.tap('保存')
  await app.toast('考勤组名称不能为空')
  await app.fill('考勤组名称', '宿管组')

  await app.tap('考勤人员')
  await app.sees('全部年级')
  await app.tap('一年级')
  await app.tap('何俊峰')
  await app.tap('确定')
  await app.sees('共1人')

  await app.tap('考勤时间')
  // Tapped out of order on purpose: 2, 1, 6 has to be shown as 1,2,6.
  for (const day of ['二', '一', '六']) await app.tap(day)
  await app.tap('确定')
  await app.sees('1,2,6')

  await app.tap('上午上班、下午下班')
  await app.tap('上午上班、上午下班、下午上班、下午下班')
  // Each picker is confirmed with the time it offers. Waiting for the digits in the row makes sure
  // that one picker is done before the next is opened.
  for (const slot of ['上午上班', '上午下班', '下午上班', '下午下班']) {
    const row = app.top.locator('.van-cell', { hasText: `${slot}时间` })
    await app.tap(row.getByRole('button'))
    await app.tap('确定')
    await expect(row).toContainText(/\d\d:\d\d/)
  }

  await app.tap('允许谁查看考勤统计')
  await app.fill('请输入教师名称', '沈佳')
  await app.tap('全选')
  await app.tap('确定')
  // One match is the row of members, the other the row of viewers.
  await expect(app.top.getByText('共1人')).toHaveCount(2)

  // The poll waits for more address calls than `count`: at least two for the first place and three
  // for the second. Without it, the confirming tap could take the map's position before it has
  // moved to the phone.
  for (const count of [1, 2]) {
    await app.tap('添加考勤地点')
    // The map goes to where the phone is.
    await expect.poll(() => school.calls('map/address').length).toBeGreaterThan(count)
    await app.settles()
    await app.sees('澄翊实验小学')
    await expect(app.page.locator('.leaflet-tile-loaded').first()).toBeVisible()
    await app.tap('确定')
    await app.sees(`打卡地点${count}`)
  }
  await app.tap('保存')
  await app.toast('添加成功')
  await app.shows(list)
  await app.sees('宿管组')

  const [member] = people.subjectTeacher.identities()
  const [viewer] = people.teacherAndParent.identities()
  // Looks the group up by member and day, as the service would, and not by its title, so this also
  // shows that the membership holds.
  const group = staffClock.book.groupOf(member!.id, '2026-09-08')!
  expect(group).toMatchObject({
    title: '宿管组',
    numberType: 2,
    teacherIds: [member!.id],
    viewers: [viewer!.id],
  })
  expect(group.locationList).toHaveLength(2)
  // Four digits allow a difference below 0.00005 degrees. The position is converted between two
  // coordinate systems on its way, so it can't be compared exactly.
  expect(group.locationList[0]!.longitude).toBeCloseTo(gates.west.longitude, 4)

  await app.as(people.subjectTeacher)
  await app.open('pages_attendance/teacher/index')
  await app.sees('宿管组')
})

test('whoever comes into a group at noon has not missed the morning', async ({ school, setTime }) => {
  const { people, staffClock, directory } = school
  const member = directory.staffMember(people.subjectTeacher.identities()[0]!.id)!
  const [group] = staffClock.book.groups(101)
  // The clock has to be turned before the group is added, because joining at 16:00 is what spares
  // the member the morning.
  await setTime('16:00:00')
  staffClock.book.add({ ...group!, teacherIds: [member.id] })
  // `toMatchObject` also compares the length of an array, so the afternoon has to be the one
  // occasion of the day.
  expect(staffClock.days.occasions([member], ['2026-09-08'])).toMatchObject([{ half: 2, state: 'due' }])
})

test('a day that has begun ends with its group and hours, whatever becomes of them', async ({
  school,
  setTime,
}) => {
  const { people, staffClock, directory } = school
  const member = directory.staffMember(people.classTeacher.identities()[0]!.id)!
  const { book, days } = staffClock
  const group = book.groupOf(member.id, '2026-09-08')!
  const punch = { time: '07:58', location: '东门', late: false, inside: true, fieldWork: false }
  // The punch is written while the clock still shows the morning; the day has then begun under
  // this group.
  book.write(member, '2026-09-08', 'morningStart', punch)
  await setTime('15:00:00')
  // Works the day out anew at each call, so that it can be compared with `before` after every
  // change.
  const today = () => days.of(member, '2026-09-08')
  const before = today()
  // The empty objects match any slot: there have to be four, but only the first is checked.
  expect(before).toMatchObject({ group: { title: '教学组' }, slots: [{ state: 'onTime' }, {}, {}, {}] })

  // Each change starts from the original group, so they don't add up. Each alone would alter the
  // day: other hours, weekdays without the Tuesday, or no members.
  const changes = [
    { ...group, numberType: 1, morningStartTime: '07:00' },
    { ...group, weeks: '1,3' },
    { ...group, teacherIds: [] },
  ]
  for (const change of changes) {
    book.change(group.id, change)
    expect(today()).toEqual(before)
  }
  book.remove(group.id)
  expect(today()).toEqual(before)
  // The removal does take hold from the next day on.
  expect(book.groupOf(member.id, '2026-09-09')).toBeUndefined()
})

test('a group that has not come can not be saved over, and a change outlives an expired sign-in', async ({
  app,
  school,
}) => {
  const [group] = school.staffClock.book.groups(101)
  await app.as(school.people.head)
  // The first load fails and the reload succeeds. In between there must be no button to save with,
  // or an empty form could replace the stored group.
  school.fail('api-teacher/clock/store/selStoreIsById', { status: 500 })
  await app.open('pages_attendance/Administrator/attendanceGroup', { id: group!.id })
  await app.sees('重新加载')
  await expect(app.top.getByText('修改', { exact: true })).toHaveCount(0)
  await app.tap('重新加载')
  await expect(app.top.getByPlaceholder('请输入')).toHaveValue(group!.title)

  await app.fill('考勤组名称', '后勤组')
  // Code 2001 stands for an expired sign-in. The new title has to survive signing in again, since
  // the second tap saves without filling it in once more.
  school.fail('api-teacher/clock/store/editIsStore', { code: 2001 })
  await app.tap('修改')
  await app.signInAgain()
  await app.shows('pages_attendance/Administrator/attendanceGroup')
  await app.tap('修改')
  await app.toast('修改成功')
  // The expected value is the group read at the start with the new title, so a save that loses
  // another field fails here.
  await expect.poll(() => school.staffClock.book.group(group!.id)).toEqual({ ...group, title: '后勤组' })

  await app.open('pages_attendance/Administrator/attendanceGroup', { id: group!.id })
  await app.tap('删除考勤组')
  await app.tap('确定')
  await app.toast('删除成功')
  expect(school.staffClock.book.group(group!.id)).toBeUndefined()
})

test('a group whose answer got lost is there once, also without members', async ({ app, school }) => {
  const { book } = school.staffClock
  const [group] = book.groups(101)
  await app.as(school.people.head)
  await app.open('pages_attendance/Administrator/attendanceGroup')
  // Takes the title of an existing group and leaves the members out, so neither can serve to tell
  // whether the new group has arrived.
  await app.fill('考勤组名称', group!.title)
  await app.tap('考勤时间')
  await app.tap('一')
  await app.tap('确定')
  for (const slot of ['上午上班', '下午下班']) {
    await app.tap(app.top.locator('.van-cell', { hasText: `${slot}时间` }).getByRole('button'))
    await app.tap('确定')
  }
  await app.tap('添加考勤地点')
  await app.sees('澄翊实验小学')
  await app.tap('确定')

  const before = book.groups(101).length
  // The service adds the group, but the app never gets the answer.
  school.fail('api-teacher/clock/store/addTeacherClockStore', { lost: true })
  // What stood there before is known, but not what stands there now.
  school.fail('api-teacher/clock/store/selStoreList', { delay: 1 })
  // The failures of one path are used in order: the first request for the list is merely late, the
  // second gets nothing. The app therefore can't tell at once whether its group is there.
  school.fail('api-teacher/clock/store/selStoreList', { drop: true })
  await app.tap('保存')
  await app.toast('没有收到回应，可能已经成功')
  // Even with the title changed in the meantime, the second save has to recognise the earlier
  // submission and not add another group.
  await app.fill('考勤组名称', '后勤组')
  await app.tap('保存')
  await app.toast('上次提交的内容已经成功')
  // Exactly one more than before, after two taps on save.
  expect(book.groups(101)).toHaveLength(before + 1)
})

test('two heads change one group: the second reads what the first has changed', async ({ app, school }) => {
  const { book } = school.staffClock
  const [group] = book.groups(101)
  await app.as(school.people.head)
  await app.open('pages_attendance/Administrator/attendanceGroup', { id: group!.id })
  await app.fill('考勤组名称', '后勤组')
  // Whoever only looks at the members holds on to nobody.
  await app.tap('考勤人员')
  await app.sees('全部年级')
  await app.tap('确定')
  // Leaves out the first member, so that the other head's change shows in the number of people as
  // well as in the weekdays.
  const teacherIds = group!.teacherIds.slice(1)
  book.change(group!.id, { ...group!, weeks: '1,2,3', teacherIds })
  // The first attempt stores nothing. It brings the other head's weekdays and members into the
  // form and keeps the title typed here, and the next tap saves both together.
  await app.tap('修改')
  await app.toast('考勤组刚被他人修改，请核对后再保存')
  await app.sees('1,2,3')
  await app.sees(`共${teacherIds.length}人`)
  await app.tap('修改')
  await app.toast('修改成功')
  expect(book.group(group!.id)).toEqual({ ...group, title: '后勤组', weeks: '1,2,3', teacherIds })
})

test.describe('with a quick thumb', () => {
  // Switches on the `hasty` option of the fixtures for this block.
  test.use({ hasty: true })

  test('a double tap takes away one place, not the next one too', async ({ app, school }) => {
    const [group] = school.staffClock.book.groups(101)
    await app.as(school.people.head)
    await app.open('pages_attendance/Administrator/attendanceGroup', { id: group!.id })
    const remove = app.top.getByRole('button', { name: '删除打卡地点1' })
    // Until the page has arrived, it takes no taps.
    await remove.tap({ trial: true })
    // Measured once, before the first tap. The second tap has to hit the same spot on the screen,
    // where the button of the next place may have moved; a locator would look for its element
    // again.
    const { x, y, width, height } = (await remove.boundingBox())!
    const thumb = () => app.page.touchscreen.tap(x + width / 2, y + height / 2)
    await thumb()
    // Waits until the list has closed up, so the second tap meets the remaining place and not the
    // old one.
    await expect(app.top.getByText('打卡地点2')).toHaveCount(0)
    await thumb()
    await app.sees('澄翊实验小学西门')
  })
})

test('nobody else reads or changes the groups', async ({ school }) => {
  const [group] = school.staffClock.book.groups(101)
  // Starts a session for the person and asks the service without the app. `fields` comes last and
  // can replace the id or the period; the result is the bare code, 1 for granted and 0 for
  // refused.
  const ask = async (person: keyof typeof school.people, name: string, fields: Record<string, unknown>) => {
    const account = school.people[person]
    const cid = `phone of ${person}`
    const { acctToken } = school.sessions.start(account, cid)
    const { token } = account.identities()[0]!
    const period = { startTime: '2026-09-01', endTime: '2026-09-08', type: 3 }
    const entries = Object.entries({ id: group!.id, ...period, ...fields })
    const headers = { token, accttoken: acctToken, cid }
    return (await school.answer({ path: `api-teacher/clock/${name}`, entries, headers })).code
  }
  for (const name of [
    'selStoreList',
    'selStoreIsById',
    'editIsStore',
    'delTeacherClockStore',
    'getTeamTeacherDetails',
  ]) {
    expect(await ask('classTeacher', `store/${name}`, {}), name).toBe(0)
    // The kindergarten has an administration of its own.
    expect(await ask('kindergartenTeacher', `store/${name}`, {}), name).toBe(0)
  }
  expect(await ask('classTeacher', 'Commit/getTeamInformation', {})).toBe(0)
  expect(await ask('parentOfOne', 'Commit/selClockCommit', {})).toBe(0)

  // Picked by title, because the first group in the book is another one, as the different answers
  // for the two ids below show.
  const taught = school.staffClock.book.groups(101).find(({ title }) => title === '教学组')!
  expect(await ask('gradeLeader', 'Commit/getTeamInformation', { id: taught.id })).toBe(1)
  // The same person gets state 2 of this group, but neither its state 3 nor state 2 of the other
  // group.
  expect(await ask('gradeLeader', 'store/getTeamStatisticsDetails', { id: taught.id, state: 2 })).toBe(1)
  expect(await ask('gradeLeader', 'store/getTeamStatisticsDetails', { id: taught.id, state: 3 })).toBe(0)
  expect(await ask('gradeLeader', 'store/getTeamStatisticsDetails', { id: group!.id, state: 2 })).toBe(0)
})
