/*
 * Checks the star pages of teachers and families: rankings, sums, groups, date ranges and
 * reloading. `give` replaces today's entries in the records of `school`, and the expected numbers
 * follow from the scores passed to it. Calling it again while a page is open makes new data that
 * the page has yet to fetch.
 */
import type { School } from '../../school/school'
import { expect, test } from '../fixtures'

const folder = 'pages_study/comprehensiveQuality/classroomPerformanc'
const rankings = 'hdkt/score/classCourseScoreInfo'

/** Today's stars of 三年级1班 in 语文, and nothing else: first child, second child and so on. */
function give(school: School, ...given: number[][]): void {
  const { interactiveClass, directory, classes } = school
  const courses = interactiveClass.courses.filter(course => course.class === classes.grade3class1)
  // Emptied in place, as is the `push` below, so both rely on `entriesOn` handing out the list the
  // school itself uses. All courses of the class are cleared, though only the first is filled.
  for (const course of courses) interactiveClass.entriesOn(course, school.today()).length = 0
  const [course] = courses
  const students = directory.studentsIn(classes.grade3class1)
  // The position in `given` picks the child and each score becomes one entry. An empty array keeps
  // the place of a child without stars: after `[2, 1]` and `[5]`, four empty ones put `[4, -1]` on
  // the seventh child.
  interactiveClass.entriesOn(course!, school.today()).push(
    ...given.flatMap((scores, at) =>
      scores.map(score => ({
        student: students[at]!,
        course: course!,
        score,
        reason: `得${score}星`,
        createTime: `${school.today()} 00:00`,
      })),
    ),
  )
}

test('a teacher sees who earned how many stars, and goes from a group to what one child got them for', async ({
  app,
  school,
}) => {
  // The first and the seventh child are in one group.
  give(school, [2, 1], [5], [], [], [], [], [4, -1])
  const today = school.today()
  await app.as(school.people.classTeacher)
  await app.open(`${folder}/classroomPerformancManageIndex`)
  const rows = app.top.locator('button.line')
  await expect(rows.nth(0)).toHaveText('1许沐阳5')
  await expect(rows.nth(0).getByAltText('第1名')).toBeVisible()
  // 2 + 1 makes 3, and the seventh child also comes to 3 with 4 - 1, hence the shared place.
  await expect(rows.nth(1)).toContainText('林知夏3')
  // Two share the second place, so the next one is the fourth.
  await expect(rows.nth(3).getByAltText('第4名')).toBeVisible()
  // The same kind of button lets the grade leader change class further down; for this class
  // teacher it is disabled.
  await expect(app.top.getByRole('button', { name: '三年级1班' })).toBeDisabled()

  const group = app.top.getByRole('button', { name: '启明星组' })
  // The group's sum stands beside the button, so the parent is read: 3 + 3 from its two children
  // with stars.
  await expect(group.locator('..')).toContainText('6')
  await app.tap(group)
  await app.tap(app.top.getByRole('listitem').filter({ hasText: '林知夏' }).getByRole('button'))
  await app.shows(`${folder}/classPerfPersDetail`)
  await expect(app.top.locator('.paged-list .line')).toHaveText([/^得2星\s*\+2/, /^得1星\s*\+1/])
  const { fields } = school.calls('hdkt/score/personalScoreList').at(-1)!
  // The date range chosen on the first page has to travel along to the child's own page.
  expect(fields).toMatchObject({ studentId: '20001', startTime: today, endTime: today })

  await app.back()
  // As it was left.
  await expect(group).toHaveAttribute('aria-expanded', 'true')
})

test('new stars come with a pull at the list of children, as anywhere on the page', async ({
  app,
  school,
}) => {
  give(school, [1])
  await app.as(school.people.classTeacher)
  await app.open(`${folder}/classroomPerformancManageIndex`)
  const first = app.top.locator('button.line').first()
  await expect(first).toContainText('林知夏1')
  // Replaces the first entry while the page is open: 林知夏 loses the star and 许沐阳 gets 7, which
  // stays unseen until the page asks again.
  give(school, [], [7])
  const { x, y } = (await first.boundingBox())!
  // Raw touch events go through the browser's DevTools protocol, which ties this test to Chromium.
  // The `touchEnd` carries no points, since no finger is left on the screen.
  const devtools = await app.page.context().newCDPSession(app.page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    devtools.send('Input.dispatchTouchEvent', { type, touchPoints })
  await touch('touchStart', { x, y })
  for (let moved = 20; moved <= 260; moved += 20) await touch('touchMove', { x, y: y + moved })
  await touch('touchEnd')
  await expect(first).toContainText('许沐阳7')
})

test('a range that ends before it begins changes nothing', async ({ app, school }) => {
  give(school, [1])
  await app.as(school.people.gradeLeader)
  await app.open(`${folder}/classroomPerformancManageIndex`)
  await app.tap(app.top.getByRole('button', { name: '三年级2班' }))
  await app.tap(app.page.getByRole('option', { name: '三年级1班' }))
  await expect(app.top.locator('button.line').first()).toContainText('林知夏')
  const asked = school.calls(rankings).length
  // Both ends of the range show today, and the last button is the end date. The 15th of the
  // previous month lies before today on whatever day the test runs.
  await app.tap(app.top.getByRole('button', { name: school.today() }).last())
  await app.tap('上个月')
  await app.tap(app.page.getByRole('dialog').getByText('15', { exact: true }))
  await app.tap('确定')
  await app.toast('结束日期不能小于开始日期')
  expect(school.calls(rankings)).toHaveLength(asked)
  await expect(app.top.getByRole('button', { name: school.today() })).toHaveCount(2)

  await test.step('what did not come can be asked for again', async () => {
    const choose = async (from: string, to: string) => {
      await app.tap(app.top.getByRole('button', { name: from }))
      await app.tap(app.page.getByRole('option', { name: to }))
    }
    await choose('三年级1班', '三年级2班')
    await expect(app.top.getByText('林知夏')).toHaveCount(0)
    // Set after the first switch, so that the way back to 三年级1班 is what fails. The list must then
    // stay empty until it is asked for again.
    school.fail('hdkt/course/list', { msg: '课程整理中' })
    await choose('三年级2班', '三年级1班')
    await app.toast('课程整理中')
    await expect(app.top.getByText('林知夏')).toHaveCount(0)
    await app.tap('重新加载')
    await expect(app.top.locator('button.line').first()).toContainText('林知夏')
  })
})

test('a family reads the stars of a day, a week and a month, the own and those of the group', async ({
  app,
  school,
}) => {
  give(school, [2, 0, -1], [], [], [], [], [], [3])
  await app.as(school.people.parentOfTwo)
  await app.open(`${folder}/classroomPerformancPersonalIndex`)
  const card = app.top.locator('.card').first()
  // The child's own stars are 2 + 0 - 1 = 1, and the seventh child's 3 bring the group to 4. With
  // 3 ahead of 1, the child ranks second.
  await expect(card).toHaveText(/^语文\s*1个人星数\s*4小组星数\s*2个人排名\s*1小组排名/)
  await app.tap(card.getByRole('button', { name: '小组星数' }))
  await expect(app.top.getByRole('tab', { name: '小组星数' })).toHaveAttribute('aria-selected', 'true')
  // Three entries of the child's own and one of the seventh child.
  await expect(app.top.locator('.paged-list .line')).toHaveCount(4)
  await app.tap(app.top.getByRole('tab', { name: '个人星数' }))
  await expect(app.top.locator('.paged-list b')).toHaveText(['+2', '+0', '-1'])
  await app.back()

  await app.tap('周')
  await app.sees(/^\d{4}-\d\d-\d\d 至 \d{4}-\d\d-\d\d$/)
  await app.tap('月')
  await app.sees(school.today().slice(0, 7))
  // Polled because the tap returns before the request need have gone out. The month has to start
  // at its first day.
  await expect
    .poll(() => school.calls('hdkt/score/studentScoreInfo').at(-1)?.fields)
    .toMatchObject({ studentId: '20001', startTime: `${school.today().slice(0, 7)}-01` })
})
