/*
 * Drives the class report, its rankings and its detail pages through the phone app while the
 * school fixture answers in place of the service. A test arranges points, posts or failures on the
 * school, signs in, opens a page, and compares what the screen says with the fields of the latest
 * recorded request. Failures are set just before the step that should meet them, since a request
 * already answered can't fail afterwards.
 */
import { expect, test } from '../fixtures'
import { childOf, comment, pages, wipePoints } from './points'

const report = 'pages_class/teacherClass/classroomPerformance'
const home = 'api-classroom/selJournalingHome'

const grade3class1 = { gradeNum: 3, gradeName: '三年级', className: '1班', classId: 331 }

test('praise and reminders that cancel out are both in the report, and in its rankings', async ({
  app,
  school,
}) => {
  // Points from elsewhere would change the sums, so the two comments below must be the only ones.
  wipePoints(school)
  const child = childOf(school, school.people.parentOfTwo)
  const other = childOf(school, school.people.parentOfOne)
  comment(school, { student: child, type: '乐于助人' })
  comment(school, { student: other, type: '未交作业' })
  await app.as(school.people.classTeacher)
  await app.open(report, grade3class1)
  // Reminders don't lower the total: +2 and -2 give 总分 2, not 0. After one more point of praise
  // the last line of this test expects 3, 3 and still 2.
  await expect(app.top.getByRole('img', { name: '总分 2，表扬 2，待改进 2' })).toBeVisible()
  await app.sees(/由陈静怡老师点评许沐阳/)

  await app.tap('查看详情')
  await app.sees('2分')
  await app.sees('-2分')
  await app.tap('点评排行')
  await app.sees('点评次数 1')
  await app.tap('待点评')
  await app.tap(app.top.getByRole('button', { name: '去点评' }).first())
  await app.sees('点评 魏乐瑶')
  await app.tap('积极发言')
  await app.tap('确定')
  await app.toast('点评成功')
  // Once commented on, the child has to leave the list of those still waiting.
  await expect(app.top.locator('.paged-list').getByText('魏乐瑶')).toHaveCount(0)
  await app.tap('个人排行')
  await expect(app.top.locator('.paged-list')).toContainText('魏乐瑶1分')
  await app.back()
  await expect(app.top.getByRole('img', { name: '总分 3，表扬 3，待改进 2' })).toBeVisible()
})

test.describe('on the first Sunday of a year', () => {
  test('the report begins with the week that ends then, and steps from there', async ({ app, school }) => {
    // The page takes its first period from the clock, so the clock is set before it opens.
    // 2024-01-07 is a Sunday: the week has to run back to Monday the 1st, not start anew on that
    // day.
    await app.page.clock.setFixedTime(new Date('2024-01-07T10:00:00'))
    await app.as(school.people.classTeacher)
    await app.open(report, grade3class1)
    await app.sees('2024-01-01~2024-01-07')
    await app.tap('前一段时间')
    await app.sees('2023-12-25~2023-12-31')
    await app.tap('按周查看')
    await app.tap('按月查看')
    await app.sees('2024-01')
    await app.tap('前一段时间')
    // One month back from 2024-01 must change the year as well. The request is polled because it
    // goes out some time after the tap.
    await expect.poll(() => school.calls(home).at(-1)?.fields).toMatchObject({ monthTime: '2023-12' })
    await app.tap('查看详情')
    await app.shows('pages_class/teacherClass/particulars')
    await app.tap('后一段时间')
    const ranking = () => school.calls('api-classroom/reportDetail').at(-1)!.fields
    // The detail page takes over the month chosen in the report: one step on from 2023-12 is
    // 2024-01. Had it begun at the current month, the step would have led elsewhere.
    await expect.poll(ranking).toMatchObject({ monthTime: '2024-01', dayType: '2', type: '1' })
  })
})

test('a report whose groups did not come says so, in place of a class without points', async ({
  app,
  school,
}) => {
  await app.as(school.people.classTeacher)
  school.fail('api-classroom/getGroupPull', { status: 500 })
  await app.open(report, grade3class1)
  await app.toast('网络或服务器出错')
  // An empty class and a failed load must look different, so the text for no data may not appear
  // here.
  await expect(app.top.getByText('暂无数据')).toHaveCount(0)
  await app.tap('重新加载')
  await app.sees('最佳学生')
  // The reload has to fetch the groups too, or the report would be asked for without one.
  await expect.poll(() => school.calls(home).at(-1)?.fields.groupId).toBeTruthy()
})

test('a list comes also when what it hangs on came at the second try', async ({ app, school }) => {
  const { classId } = grade3class1
  const student = childOf(school, school.people.parentOfOne)
  comment(school, { student, type: '乐于助人' })
  await app.as(school.people.classTeacher)
  for (const [page, given, first] of [
    ['pages_class/teacherClass/particulars', { subjectId: 2, roleSelIndex: 1 }, /getLookUpClassInfo/],
    ['pages_class/teacherClass/uploadFileList', {}, /getClassTeacherList/],
  ] as const) {
    // Every matching request is cut off in the browser until the routes are removed, so that has
    // to happen before the reload is tapped.
    await app.page.route(first, route => route.abort())
    await app.open(page, { classId, ...given })
    await app.sees('重新加载')
    await app.page.unrouteAll()
    await app.tap('重新加载')
    await expect(app.top.locator('.paged-list')).toContainText(student.userName)
  }
  // Without a kind of ranking there is none to wait for.
  school.fail('api-public/getLookUpClassInfo', { body: '{"code":1,"data":[]}' })
  await app.open('pages_class/teacherClass/particulars', { classId, subjectId: 2, roleSelIndex: 1 })
  await app.sees('暂无排名')
})

test('semesters that did not come are not said to be missing', async ({ app, school }) => {
  const { people } = school
  for (const [who, page, given] of [
    [people.classTeacher, report, grade3class1],
    [people.parentOfTwo, pages.performance, { studentName: '林知夏', classCode: 2 }],
  ] as const) {
    await app.as(who)
    await app.open(page, given)
    // Set after opening, so that the failure is left for the request that the choice of semesters
    // makes.
    school.fail('api-Order/Menu/SelAllNewSemesterDate', { drop: true })
    await app.tap('按周查看')
    await app.tap('按学期查看')
    await app.sees('学期加载失败')
    await app.tap('重新加载')
    await expect(app.top.getByRole('img', { name: /^总分 \d/ })).toBeVisible()
  }
})

test('a subject without groups takes over none of those of another', async ({ app, school }) => {
  const [teacher] = school.directory.staff
  // The extra post gives the teacher a second subject, 8, in the same class, and has to be there
  // before sign-in.
  teacher!.posts.push({ kind: 'subjectTeacher', gradeNum: 3, classId: 331, subjectId: 8 })
  await app.as(school.people.classTeacher)
  await app.open(report, grade3class1)
  await app.sees('数学')
  // A group must have been sent once for the first subject; otherwise its absence at the end would
  // prove nothing.
  await expect.poll(() => school.calls(home).at(-1)?.fields.groupId).toBeTruthy()
  await app.tap('数学')
  await app.tap('美术')
  await expect.poll(() => school.calls(home).at(-1)?.fields).toMatchObject({ subjectId: '8' })
  // Even an empty groupId would fail here, as the key itself must be absent.
  expect(school.calls(home).at(-1)!.fields).not.toHaveProperty('groupId')
})
