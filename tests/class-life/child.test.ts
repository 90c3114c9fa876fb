/*
 * Follows the points that teachers give in class to the pages where a family reads them: the
 * child's overview, the record by week or month and the handbook with its rankings. Most tests
 * empty the points with `wipePoints`, add a known few with `comment` and check sums, ranks and
 * lists against them, so the order of these steps matters. Others make requests fail and check
 * that no figures are shown under a wrong name and that a second try brings them.
 */
import dayjs from 'dayjs'
import { expect, test } from '../fixtures'
import { pull } from '../frame/hands'
import { childOf, comment, pages, subjectOf, wipePoints } from './points'

const overview = 'api-personal/score/selOverview'

test('what teachers say in class is what the parent reads, subject by subject, until it is taken back', async ({
  app,
  school,
}) => {
  const { people } = school
  const [student, other] = [childOf(school, people.parentOfOne), childOf(school, people.parentOfTwo)]
  // Clears what the school starts out with, since the figures below count on nothing but the five
  // comments that follow.
  wipePoints(school)
  comment(school, { student, type: '乐于助人' })
  comment(school, { student, type: '乐于助人' })
  comment(school, { student, type: '乐于助人' })
  comment(school, { student, type: '忘带学具', subject: '语文' })
  comment(school, { student: other, type: '进步明显' })

  await app.as(people.parentOfOne)
  await app.open(pages.child)
  await app.sees(new RegExp(`好！${student.userName}`))
  const card = app.top.locator('.overview')
  // Three comments of 2 points and one of -1 make 5 points, and three of four being praise makes
  // 75%. The other child has 3, which puts this one first. Comments given without a subject count
  // as 数学, hence its 6.
  await expect(card).toContainText('75%积极表现占比')
  await expect(card).toContainText('5本周得分')
  await expect(card).toContainText('1/36本周详情')
  await expect(card.getByRole('button', { name: '6 数学' })).toBeVisible()
  const reminded = app.top.locator('.score-group', { hasText: '忘带学具' })
  await expect(reminded).toContainText('-1')
  await expect(reminded).toContainText('陈静怡')

  const praised = app.top.locator('.score-group', { hasText: '乐于助人' })
  await expect(praised).toContainText('x 3')
  await praised.getByRole('button').tap()
  // Unfolding shows two of the three entries; the third comes with the next tap.
  await expect(praised.locator('.entries p')).toHaveText([/\+2.*陈静怡/, /\+2.*陈静怡/])
  await app.tap('更多')
  await expect(praised.locator('.entries p')).toHaveCount(3)

  await app.tap(app.top.getByRole('button', { name: '全部' }))
  await app.tap(app.page.getByRole('option', { name: '语文' }))
  await expect(card).toContainText('-1本周得分')
  // The latest request must carry the chosen subject and nothing else.
  expect(school.calls(overview).at(-1)!.fields).toEqual({
    classCode: String(subjectOf(school, '语文').subjectId),
  })

  // Takes back everything this child has. The overview must then have fetched its figures again on
  // return: it stood at -1 for the chosen subject and now has to say 0.
  school.classLife.revoke(school.classLife.scores({ studentId: student.studentId }))
  await app.tap('全部点评')
  await app.shows(pages.performance)
  await app.sees('老师还没有加分呢~')
  await app.back()
  await expect(card).toContainText('0本周得分')
  await app.sees('老师本周还没有点评')
})

test('what was unfolded in all subjects does not stand under one of them', async ({ app, school }) => {
  const student = childOf(school, school.people.parentOfOne)
  wipePoints(school)
  // The subjects alternate, so four entries stand under all subjects and two under either of them.
  for (const subject of ['数学', '语文', '数学', '语文']) {
    comment(school, { student, type: '乐于助人', subject })
  }
  await app.as(school.people.parentOfOne)
  await app.open(pages.child)
  const group = app.top.locator('.score-group')
  const entries = group.locator('.entries p')
  await group.getByRole('button').tap()
  await app.tap('更多')
  await expect(entries).toHaveCount(4)
  await app.tap(app.top.locator('.subject'))
  await app.tap(app.page.getByRole('option', { name: '数学' }))
  await expect(group).toContainText('x 2')
  // Choosing a subject folds the group, so it has to be opened again before its entries can be
  // counted.
  await group.getByRole('button').tap()
  await expect(entries).toHaveCount(2)
})

test('the figures of a subject that did not come never stand under its name', async ({ app, school }) => {
  await app.as(school.people.parentOfOne)
  school.fail(overview, { msg: '网络繁忙' })
  await app.open(pages.child)
  await app.toast('网络繁忙')
  await app.tap('重新加载')
  const subject = app.top.locator('.subject')
  await expect(subject).toHaveText('全部')
  // The second failure hits a page that already has figures. The choice must fall back to all
  // subjects, as the new name over the old figures would be false.
  school.fail(overview, { msg: '网络繁忙' })
  await app.tap(subject)
  await app.tap(app.page.getByRole('option', { name: '英语' }))
  await app.toast('网络繁忙')
  await expect(subject).toHaveText('全部')
  await expect(app.top.getByText('全部点评')).toBeHidden()
})

test('a week in which praise and reminders cancel out shows both, and the week before its own', async ({
  app,
  school,
}) => {
  // A Sunday ends its own week.
  await app.page.clock.setFixedTime('2026-11-15T20:00:00')
  // The week runs from Monday the 9th to Sunday the 15th. It gets +2 on its first day and -2 on
  // its last, while the +3 on the 8th belongs to the week before.
  const student = childOf(school, school.people.parentOfOne)
  wipePoints(school)
  comment(school, { student, type: '乐于助人', time: '2026-11-09 08:00:00' })
  comment(school, { student, type: '未交作业', time: '2026-11-15 08:00:00' })
  comment(school, { student, type: '进步明显', time: '2026-11-08 08:00:00' })
  await app.as(school.people.parentOfOne)
  await app.open(pages.performance, { studentName: student.userName, classCode: 2 })
  await app.sees(`${student.userName}的课堂表现`)
  await app.sees('2026-11-09~2026-11-15')
  // 2 and -2 add up to 0, so the ring has to show both parts or the week would look empty.
  const ring = app.top.getByRole('img', { name: '总分 0，表扬 2，待改进 2' })
  await expect(ring).toBeVisible()
  await app.tap('前一段时间')
  await app.sees('2026-11-02~2026-11-08')
  await expect(app.top.getByRole('img', { name: '总分 3，表扬 3，待改进 0' })).toBeVisible()
  school.fail('api-personal/score/SelExpression', { msg: '网络繁忙' })
  await app.tap('前一段时间')
  await app.sees('加载失败')
  // A request that failed must not pass for a week without comments; that message is due after the
  // successful second try.
  await expect(app.top.getByText('暂无数据')).toHaveCount(0)
  await app.tap('重新加载')
  await app.sees('老师还没有加分呢~')

  await app.tap('按周查看')
  await app.tap('按月查看')
  // The month holds all three comments: 2 + 3 is 5 praise, less 2 leaves 3.
  await expect(app.top.getByRole('img', { name: '总分 3，表扬 5，待改进 2' })).toBeVisible()
  expect(school.calls('api-personal/score/SelExpression').at(-1)!.fields).toMatchObject({
    monthTime: '2026-11',
    page: '1',
    pagenum: '10',
  })
})

test('the handbook sets the week against the class, and its praise drifts past again and again', async ({
  app,
  school,
}) => {
  const { people, directory } = school
  const [student, other] = [childOf(school, people.parentOfOne), childOf(school, people.parentOfTwo)]
  // Two classmates who get the same points as the child, which makes the three that share second
  // place. They must be neither the child nor the one in first place, or the counts below change.
  const tied = directory.studentsIn({ classId: student.classId }).slice(4, 6)
  wipePoints(school)
  comment(school, { student: other, type: '进步明显' })
  for (const each of [student, ...tied]) comment(school, { student: each, type: '乐于助人' })
  // Goes from -2 last week to nothing this week. That is a rise by numbers alone, and the progress
  // board has to stay empty all the same.
  const [idle] = directory.studentsIn({ classId: student.classId }).slice(8)
  // Seven days back always falls into the week before. The digits of the hour are no format
  // letters, so dayjs leaves them as they are.
  const lastWeek = dayjs(school.now()).subtract(7, 'day').format('YYYY-MM-DD 09:00:00')
  comment(school, { student: idle!, type: '未交作业', time: lastWeek })
  await app.as(people.parentOfOne)
  // Installed before the page opens, so that the drifting strip runs on the test's clock and can
  // be moved on by hand.
  await app.page.clock.install()
  await app.open(pages.handbook, { classCode: 2 })
  await app.sees(`${student.userName}本周表现`)
  await app.sees('本周排名第2名，鼓励孩子继续保持')
  await expect(app.top.locator('[aria-current]')).toContainText('2分')
  const podium = app.top.locator('.podium').first()
  await expect(podium.locator('.place-1')).toContainText(`${other.userName}3分状元`)
  await expect(podium.locator('.place-2')).toContainText(`我的孩子${student.userName}2分榜眼`)
  await expect(app.top.locator('section', { hasText: '班级进步榜' })).toContainText('暂无数据')
  await app.tap('共3人并列')
  await app.sees('第2名（2分）')
  await app.tap('关闭')

  // One run takes 16 seconds at most, then the same begins anew on an empty strip.
  const feed = app.top.locator('.barrage').first().locator('p')
  const counts: number[] = []
  // Twelve steps of 1.8 seconds make 21.6, which is more than one run of 16.
  for (let tick = 0; tick < 12; tick++) {
    await app.page.clock.runFor(1800)
    counts.push(await feed.count())
  }
  // This week has four comments, so a full strip holds four. A count lower than the one before it
  // shows that the strip was emptied and began again; the first has none before it and is compared
  // with 0.
  expect(Math.max(...counts)).toBe(4)
  expect(counts.some((count, at) => count < (counts[at - 1] ?? 0))).toBe(true)
})

test('a handbook that comes at the second try comes whole', async ({ app, school }) => {
  await app.as(school.people.parentOfOne)
  await app.page.route(/personal\/score/, route => route.abort())
  await app.open(pages.handbook, { classCode: 2 })
  await app.sees('重新加载')
  // Lifts the block on the score requests; the retry must then bring the sections that failed as
  // well as the rest.
  await app.page.unrouteAll()
  await app.tap('重新加载')
  await app.sees('孩子每天的得分与班级平均分')
  await app.sees('班级得分榜')
})

test('equal points are in one tier, and the child stays in sight when it changes', async ({
  app,
  school,
}) => {
  const student = childOf(school, school.people.parentOfOne)
  wipePoints(school)
  await app.as(school.people.parentOfOne)
  await app.open(pages.handbook, { classCode: 2 })
  const tiers = app.top.locator('.chart li')
  // Without any points the whole class shares 0 and must make a single tier.
  await expect(tiers).toHaveText(['0分0第一梯队'])

  const others = school.directory.studentsIn({ classId: student.classId }).filter(one => one !== student)
  others.forEach((one, at) => {
    // One comment for every seven places begun: places 0 to 6 get one, 7 to 13 get two, and so on.
    // That yields several tiers with the child, who has none, in the last.
    for (let count = 0; count <= at; count += 7) comment(school, { student: one, type: '积极发言' })
  })
  await app.open(pages.handbook, { classCode: 2 })
  await expect(tiers.last().locator('[aria-current]')).toBeInViewport()
  // Nine comments are more than any classmate has, so the child moves from the last tier to the
  // first. Pulling the page down loads it anew, and the chart has to scroll to the child's new
  // place.
  for (let count = 0; count < 9; count++) comment(school, { student, type: '积极发言' })
  await pull(app, app.top.getByRole('heading', { name: /本周表现/ }))
  await expect(tiers.first().locator('[aria-current]')).toBeInViewport()
})

test('a family chooses a picture for its child, and its class page and the handbook show it', async ({
  app,
  school,
}) => {
  const student = childOf(school, school.people.parentOfOne)
  await app.as(school.people.parentOfOne)
  await app.open(pages.child)
  await app.tap('更换头像')
  await app.tap('更改头像')
  await app.shows(pages.faces)
  await app.tap('保存头像')
  await app.toast('请选择头像')
  await app.tap('头像1')
  // The second choice replaces the first, which the count of one checked picture confirms.
  await app.tap('头像3')
  await expect(app.top.getByRole('radio', { checked: true })).toHaveCount(1)
  await app.tap('保存头像')
  await app.shows(pages.face)
  // Matches the end of the address alone, so the same locator finds the picture on the other pages
  // too.
  const dog = app.top.locator('img[src$="avatars/dog.svg"]')
  await expect(dog).toBeVisible()
  await app.back()
  await app.shows(pages.child)
  await expect(dog).toBeVisible()
  // The school goes on knowing the child by its own photo.
  expect(student.image).not.toContain('avatars')
})
