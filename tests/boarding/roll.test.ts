import type { School } from '../../school/school'
import { expect, type Phone, test } from '../fixtures'

const folder = 'pages_manage/dormitorymanag'
const roll = `${folder}/supervisor/managindex`
const states = `${folder}/supervisor/studentstate`
const modify = 'api-signIn/modifyStatus'

/** After the boarders have got up. */
async function morning(app: Phone, school: School) {
  const now = '2027-03-04T09:00:00+08:00'
  school.now = () => new Date(now)
  await app.page.clock.setFixedTime(now)
}

const cards = (app: Phone) => app.top.locator('.counter-card')
const titles = (app: Phone) => cards(app).locator('h3').allTextContents()
const card = (app: Phone, title: string) => cards(app).filter({ hasText: title }).getByRole('button').first()

test('a supervisor corrects who is there, and a class teacher sees it', async ({ app, school }) => {
  await morning(app, school)
  await app.as(school.people.subjectTeacher)
  await app.open(roll)
  await app.toast('暂无此权限')
  await expect(cards(app)).toHaveCount(18)
  await expect(app.top.getByLabel('更多')).toHaveCount(0)
  await app.tap(card(app, '1-101'))
  await app.shows(states)
  const child = app.top.locator('.line', { hasText: '林知夏' })
  await app.tap(child.getByRole('button'))
  await app.tap(app.page.getByRole('option', { name: '请假' }))
  await app.sees('确认修改当前学生状态吗')
  // Nothing is changed for whoever can't be seen as they are now.
  school.fail('api-dorm/getfindYDSDWDQJ', { code: 0, msg: '服务繁忙' })
  await app.tap('确定')
  await app.toast('服务繁忙')
  expect(school.calls(modify)).toHaveLength(0)
  await app.tap(child.getByRole('button'))
  await app.tap(app.page.getByRole('option', { name: '请假' }))
  school.fail(modify, { code: 1, msg: '未能修改' })
  await app.tap('确定')
  await app.toast('未能修改')
  await app.tap(child.getByRole('button'))
  await app.tap(app.page.getByRole('option', { name: '请假' }))
  await app.tap('确定')
  await app.toast('修改成功')
  await expect(child).toContainText('未到请假')
  await app.tap(app.top.getByRole('tab', { name: '实到' }))
  await expect(child).toHaveCount(0)
  await expect(app.top.getByText('修改状态')).toHaveCount(0)
  await app.back()
  await expect(cards(app).first()).toContainText('1请假')

  await app.as(school.people.classTeacher)
  await app.open(roll)
  await expect.poll(() => titles(app)).toEqual(['三年级1班'])
  await app.tap(card(app, '三年级1班'))
  await app.tap(app.top.getByRole('tab', { name: '请假' }))
  await expect(app.top.locator('.row')).toHaveText(['1-101林知夏未到请假'])
})

test('a face that is seen after a correction counts, but nobody is seen who is ill at home', ({ school }) => {
  const { house } = school.boarding
  const day = '2027-03-04'
  let time = '09:00'
  school.now = () => new Date(`${day}T${time}`)
  const child = house
    .boarders(school.directory.students)
    .find(student => house.day(student, day).signStatus === 1)!
  const { id, snapTime } = house.day(child, day)
  time = '06:20'
  house.correct(id, 2)
  time = '09:00'
  expect(house.day(child, day)).toMatchObject({ signStatus: 1, snapTime })
  house.correct(id, 2)
  expect(house.day(child, day).signStatus).toBe(2)

  const [by] = school.directory.parentsOf({ studentId: child.studentId })
  const times = { startTime: '2027-03-03 08:00', endTime: `${day} 18:00` }
  school.leave.file({ by: by!, form: '病假', matter: '发烧', ...times }).status = 1
  expect(house.day(child, day).signStatus).toBe(3)
  house.correct(id, 1)
  expect(house.day(child, day)).toMatchObject({ signStatus: 1, snapTime: '' })
})

test('a head goes down from the school to a class on the same day', async ({ app, school }) => {
  await morning(app, school)
  await app.as(school.people.head)
  await app.open(roll, { type: 0, id: 101, date: '2027-03-02' })
  await expect.poll(() => titles(app)).toEqual(['一年级', '三年级'])
  await app.tap(card(app, '三年级'))
  await expect.poll(() => titles(app)).toEqual(['三年级1班', '三年级2班'])
  await app.sees('2027-03-02')
  await app.tap(card(app, '三年级2班'))
  await app.shows(states)
  await expect
    .poll(() => school.calls('api-dorm/classDormStatus').at(-1)?.fields)
    .toEqual({
      schoolId: '101',
      signTime: '2027-03-02',
      classId: String(school.classes.grade3class2.classId),
    })
})

test('a supervisor with a class of their own goes to and fro between house and class', async ({
  app,
  school,
}) => {
  await morning(app, school)
  school.directory.staff.find(({ userName }) => userName === '陈静怡')!.posts.push({ kind: 'dormitory' })
  await app.as(school.people.classTeacher)
  await app.open(roll)
  await app.sees('宿舍住宿考勤')
  await app.tap('全部')
  await app.tap(app.page.getByRole('option', { name: '2-101' }))
  await expect.poll(() => titles(app)).toEqual(['2-101'])
  await app.tap('更多')
  await app.tap('班级考勤')
  await app.sees('班级住宿考勤')
  await expect.poll(() => titles(app)).toEqual(['三年级1班'])
  await app.tap('更多')
  await app.tap('宿舍考勤')
  await expect.poll(() => titles(app)).toEqual(['2-101'])
})

test('nobody is given more than concerns them, whatever the address says', async ({ app, school }) => {
  const { people, classes } = school
  const cases: [keyof typeof people, Record<string, unknown>, string[]][] = [
    ['classTeacher', { type: 1, id: 3 }, ['三年级1班']],
    ['classTeacher', { type: 2, id: classes.grade3class2.classId }, []],
    ['gradeLeader', { type: 1, id: 3 }, ['三年级1班', '三年级2班']],
    ['gradeLeader', { type: 1, id: 1 }, []],
    ['parentOfOne', { type: 0, id: 101 }, []],
  ]
  for (const [who, address, seen] of cases) {
    await app.as(people[who])
    await app.open(roll, address)
    await expect(cards(app)).toHaveCount(seen.length)
    if (seen.length) await expect.poll(() => titles(app)).toEqual(seen)
    else await app.sees('加载失败')
  }
  await app.as(people.classTeacher)
  for (const page of ['supervisor/Attendancelist', 'admin/modificationadmin']) {
    await app.open(`${folder}/${page}`)
    await app.toast('暂无此权限')
  }
})
