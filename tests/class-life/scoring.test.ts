/*
 * Plays a teacher who gives points to children and groups, and checks what the school has recorded
 * rather than just what the screen claims. Most tests go through openClass, which clears the
 * points and waits for the list, then choose a cell, confirm on the panel, and read the result
 * through given. Several break the line on purpose to show that a point is recorded once although
 * its answer got lost. Failures set for one path are met by its requests in turn, so the order of
 * these calls matters.
 */
import { badgeName } from '@/features/class-life/badges'
import type { School } from '../../school/school'
import { expect, type Phone, test } from '../fixtures'
import { childOf, comment, wipePoints } from './points'

const list = 'pages_class/teacherClass/studentList'
const give = 'api-classroom/addPersonalScore'
const day = 'api-classroom/revokePersonalScoreList'

const classOf = ({ classes }: School) => {
  const { gradeNum, gradeName, className, classId } = classes.grade3class1
  return { gradeNum, gradeName, className, classId }
}

/**
 * Clearing comes before opening so that the cells start without points, and the wait for a name
 * makes sure that the list has loaded before a test taps it.
 */
async function openClass(app: Phone, school: School) {
  wipePoints(school)
  await app.as(school.people.classTeacher)
  await app.open(list, classOf(school))
  await app.sees('林知夏')
}

/** On the panel in front. */
async function say(app: Phone, type: string) {
  await app.tap(type)
  await app.tap('确定')
  // Waiting for the toast means that the school has recorded the comment before a caller counts.
  await app.toast('点评成功')
}

/**
 * A child's cell is a button in plain mode and a checkbox while several are being chosen, so one
 * locator has to serve both.
 */
const cell = (app: Phone, name: string) =>
  app.top.getByRole('button', { name }).or(app.top.getByRole('checkbox', { name }))
/**
 * Pairs each recorded score with the child's name, or the group's where there is no child. The
 * newest comes first, as the expectations below rely on.
 */
const given = (school: School) =>
  school.classLife
    .scores()
    .map(({ student, group, type }) => [student?.userName ?? group?.groupDetailName, type.assessmentName])

test('a child, the ticked ones and a group get what the teacher says, and parents read it', async ({
  app,
  school,
}) => {
  await openClass(app, school)
  await app.tap(cell(app, '林知夏'))
  await app.sees('点评 林知夏')
  await say(app, '乐于助人')
  await expect(cell(app, '林知夏')).toContainText('+2')

  await app.tap('多选')
  await app.sees('请选择要点评的学生')
  await app.tap(cell(app, '林知夏'))
  await app.tap(cell(app, '许沐阳'))
  await app.tap('点评学生2')
  await app.tap(app.page.getByRole('tab', { name: '提醒' }))
  await say(app, '上课走神')
  // A comment given to the ticked children clears the ticks but leaves the choosing mode on.
  await app.sees('请选择要点评的学生')
  await expect(cell(app, '许沐阳')).toContainText('-1')

  await app.tap('小组')
  await app.tap('第二组')
  await app.tap('点评小组')
  await app.sees('点评 第二组')
  await app.tap(app.page.getByRole('tab', { name: '表扬' }))
  await say(app, '团结合作')
  await expect(app.top.getByRole('button', { name: /第二组/ })).toContainText('+2')

  // A group's comment is one record under the group's name, while two ticked children make two
  // records.
  expect(given(school)).toEqual([
    ['第二组', '团结合作'],
    ['许沐阳', '上课走神'],
    ['林知夏', '上课走神'],
    ['林知夏', '乐于助人'],
  ])

  const parent = await app.another()
  await parent.as(school.people.parentOfTwo)
  await parent.open('pages_class/studentClass/index')
  await parent.sees('乐于助人')
  // The child got +2 for 乐于助人 and -1 for 上课走神, which leaves 1 for the week.
  await expect(parent.top.getByText('本周得分')).toContainText('1')
})

test('ticks stay for another letter and go with another order, period or tab', async ({ app, school }) => {
  await openClass(app, school)
  await app.tap('多选')
  await app.tap(cell(app, '林知夏'))
  // Under X the child ticked before is out of sight, yet the count of 2 below includes that tick.
  await app.tap(app.top.getByRole('button', { name: 'X', exact: true }))
  await app.tap(cell(app, '许沐阳'))
  await app.sees('点评学生2')
  // Leaving the choosing mode keeps the ticks too: coming back to it shows 2 again.
  await app.tap('取消')
  await app.tap('多选')
  await app.sees('点评学生2')

  await app.tap('本月')
  await app.sees('请选择要点评的学生')
  // The same button ticks the whole class of 36 and, on a second tap, clears it.
  await app.tap('全选')
  await app.sees('点评学生36')
  await app.tap('全选')
  await app.sees('请选择要点评的学生')

  await app.tap(app.top.getByRole('button', { name: '全', exact: true }))
  await app.tap(cell(app, '林知夏'))
  await app.tap(app.top.getByRole('button', { name: /学生学号/ }))
  await app.tap('名字首字母')
  await app.back()
  // Here the order has changed, and the tick set before it must be gone.
  await app.sees('请选择要点评的学生')
  await app.tap(app.top.getByRole('button', { name: 'L', exact: true }))
  await app.tap(cell(app, '林知夏'))
  await app.tap('点评学生1')
  await app.sees('点评 林知夏')
  await say(app, '积极发言')
  // One record shows that no tick from before came along unseen.
  expect(given(school)).toEqual([['林知夏', '积极发言']])
})

test('a first day after the last waits in its field, and nothing is asked until they fit', async ({
  app,
  school,
}) => {
  await app.page.clock.setFixedTime(new Date('2027-03-10T10:00:00'))
  await openClass(app, school)
  // Lists the first day of each request so far. The period at opening sends none, hence the
  // undefined in front.
  const asked = () => school.calls('api-classroom/getStuList').map(({ fields }) => fields.startTime)
  // Hides the path of the same name above; in this test it finds a date field by its text.
  const day = (text: string) => app.top.getByRole('button', { name: text })
  const turn = async (field: string, year: string) => {
    // First and last day can show the same date, and the first match is the field where the period
    // begins.
    await app.tap(day(field).first())
    await app.tap(app.top.locator('.van-picker-column').first().getByText(year))
    await app.tap('确定')
  }
  await app.tap('自定义')
  // The custom period begins as today to today, which fits and is therefore asked for at once.
  await expect.poll(asked).toEqual([undefined, '2027-03-10'])
  await turn('2027-03-10', '2028')
  await app.toast('开始时间不能大于结束时间')
  await expect(day('2028-03-10')).toBeVisible()
  await expect(cell(app, '林知夏')).toBeVisible()
  // Another tab is a further chance to send the wrong period, so it has to refuse as well.
  await app.tap('小组')
  await app.toast('开始时间不能大于结束时间')
  await app.tap('学生')
  await expect(cell(app, '林知夏')).toBeVisible()
  // Still the two requests from before: neither the wrong date nor the change of tabs has asked
  // for anything.
  expect(asked()).toHaveLength(2)

  await turn('2028-03-10', '2027')
  await expect.poll(asked).toEqual([undefined, '2027-03-10', '2027-03-10'])
})

test('what the service has taken is not given twice because its answer got lost', async ({ app, school }) => {
  await openClass(app, school)
  // Nor where the phone is slow to learn what stood there before.
  school.fail(day, { delay: 1500 })
  // The school records the points but its answer never arrives. The app has to look up the day's
  // list to find out, and still reports success.
  school.fail(give, { lost: true })
  await app.tap('多选')
  await app.tap('全选')
  await app.tap('点评学生36')
  await say(app, '积极发言')
  expect(given(school)).toHaveLength(36)

  // Nor where the line stays broken for a while: then the same again only finds it.
  await expect(app.page.getByRole('dialog')).toHaveCount(0)
  await app.tap('取消')
  await app.tap(cell(app, '林知夏'))
  await app.tap('积极发言')
  // The panel for the whole class read the day once on opening and once after the lost answer, so
  // the third read belongs to this panel. It must be over before the drop is set, or it would use
  // up the failure meant for the check afterwards.
  await expect.poll(() => school.calls(day).length).toBe(3)
  school.fail(give, { lost: true })
  school.fail(day, { drop: true })
  await app.tap('确定')
  await app.toast('没有收到回应，可能已经成功')
  // The first attempt was recorded, only nobody could tell. Giving the same again finds that
  // record and reports success, so the count goes from 36 to 37, not 38.
  await say(app, '积极发言')
  expect(given(school)).toHaveLength(37)

  // Whoever has seen it there means another one.
  await expect(cell(app, '林知夏')).toContainText('+2')
  await app.tap(cell(app, '林知夏'))
  await app.tap('积极发言')
  // Since the third read came the dropped check, the one that found the point, and this panel's
  // own.
  await expect.poll(() => school.calls(day).length).toBe(6)
  school.fail(give, { lost: true })
  school.fail(day, { drop: true })
  await app.tap('确定')
  // The point was recorded and the reloaded list shows it. From now on the same comment is a new
  // one, not a second attempt.
  await expect(cell(app, '林知夏')).toContainText('+3')
  await app.tap('取消')
  await app.tap(cell(app, '林知夏'))
  await say(app, '积极发言')
  // 37, one whose answer was lost, and one given knowingly after it had been seen.
  expect(given(school)).toHaveLength(39)

  await app.tap('小组')
  await app.tap('第二组')
  await app.tap('点评小组')
  school.fail('api-classroom/addGroupScore', { lost: true })
  await say(app, '团结合作')
  // A group's comment whose answer got lost also adds a single record.
  expect(given(school)).toHaveLength(40)
})

test('several comments are not given twice by whoever comes back to them', async ({ app, school }) => {
  await openClass(app, school)
  const giveSeveral = async () => {
    await app.tap(cell(app, '林知夏'))
    await app.tap('多项点评')
    await app.tap('积极发言')
    await app.tap('乐于助人')
    // Holds the first run until the day has been read. In the second run the earlier reads already
    // satisfy it.
    await expect.poll(() => school.calls(day).length).toBeGreaterThan(0)
    await app.tap('发送点评(表扬2)')
  }
  // Failures are met in order: this harmless delay is spent on the read when the panel opens, so
  // that the drop after it hits the check that follows the lost answer.
  school.fail(day, { delay: 1 })
  school.fail(day, { drop: true })
  school.fail(give, { lost: true })
  await giveSeveral()
  await app.toast('没有收到回应，可能已经成功')
  // Where the list shows the new points, they mean further ones; here it can't.
  for (let times = 0; times < 3; times++) school.fail('api-classroom/getStuList', { drop: true })
  await app.back()
  await app.shows(list)
  await giveSeveral()
  await app.toast('点评成功')
  // Both comments were recorded the first time; the second run found them and added nothing.
  expect(given(school)).toHaveLength(2)
})

test('two quick taps and a refusal give a point once, and say so', async ({ app, school }) => {
  await openClass(app, school)
  await app.tap(cell(app, '林知夏'))
  // What the day has held so far can't be read, which keeps no point back.
  school.fail(day, { status: 500, times: 4 })
  school.fail(give, { msg: '点评失败，请重试' })
  await app.tap('积极发言')
  await app.tap('确定')
  await app.toast('点评失败，请重试')
  await app.tap('积极发言')
  // The second click lands while the first is still under way or just done, and may not send
  // another point.
  await app.page.getByRole('button', { name: '确定' }).dblclick()
  await app.toast('点评成功')
  expect(given(school)).toHaveLength(1)
})

test('without numbers a class stands by points', async ({ app, school }) => {
  const [, , third] = school.directory.studentsIn(school.classes.grade3class1)
  // A number of 0 counts as none, and one such child is enough for the whole class to be ordered
  // by points.
  third!.number = 0
  await openClass(app, school)
  await app.sees('总分')
  comment(school, { student: third!, type: '进步明显' })
  await app.tap('本日')
  const orders = () => school.calls('api-classroom/getStuList').map(({ fields }) => fields.type)
  // Compared as a whole, so a request too many would fail here as well.
  await expect.poll(orders).toEqual(['4', '1'])
  // The comment was given behind the page's back; with its 3 points the third child must have
  // moved to the top.
  await expect(app.top.getByRole('listitem').first()).toContainText('+3')
})

test('nobody scores a class that they do not teach, or with points of their own', async ({ app, school }) => {
  wipePoints(school)
  await app.as(school.people.gradeLeader)
  await app.open(list, classOf(school))
  await app.sees('您在这个班级没有任教的科目')

  const { studentId } = childOf(school, school.people.parentOfTwo)
  const [praise] = school.classLife.types
  // Sends the request straight to the school, past the page and its own checks, with the session
  // and first identity of the given person. It returns the scores of everything recorded so far,
  // not just of this call.
  const points = async (person: 'gradeLeader' | 'parentOfTwo' | 'classTeacher') => {
    const account = school.people[person]
    const { acctToken } = school.sessions.start(account, person)
    const headers = { token: account.identities()[0]!.token, accttoken: acctToken, cid: person }
    // The 100 is a claim by the sender; what counts is the score that belongs to the kind of
    // comment.
    const entry = { identityId: studentId, subjectId: 2, assessmentId: praise!.id, score: 100 }
    const entries = Object.entries({ personalScoreListInfo: JSON.stringify([entry]) })
    await school.answer({ path: give, entries, headers })
    return school.classLife.scores().map(({ type }) => type.assessmentScore)
  }
  // The refused come first, because a point recorded for either would also show up in the calls
  // after it.
  expect(await points('gradeLeader')).toEqual([])
  expect(await points('parentOfTwo')).toEqual([])
  expect(await points('classTeacher')).toEqual([praise!.assessmentScore])
})

test('badges grow with the points', () => {
  // Mostly the edges: 4 is the last star and 5 the first moon, 24 the last moon and 25 the first
  // sun, 144 the last sun and 145 the first crown. From 864 on it stays crown4, and a negative or
  // broken total has no badge.
  const totals = [0, 4, 5, 11, 12, 24, 25, 71, 72, 144, 145, 864, 5000, -3, 4.5]
  // Map also hands over the index, so a second parameter of badgeName would be filled by it here.
  expect(totals.map(badgeName)).toEqual([
    ...['star0', 'star4', 'moon0', 'moon0', 'moon1', 'moon4', 'sun0', 'sun0', 'sun1', 'sun4'],
    ...['crown0', 'crown4', 'crown4', undefined, undefined],
  ])
})
