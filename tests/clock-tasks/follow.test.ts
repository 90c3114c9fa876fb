/*
 * Watches tasks from the teacher's side: finding them by filter and search, deleting them, and
 * going down from a grade to one child's entry. Tasks are published straight to the school before
 * the page opens, and the recorded requests show what a tap really asked for. Where a finger may
 * slip, the taps go to fixed points on the screen, because a tap on an element would follow it as
 * it moves.
 */
import { expect, pages, test } from './day'

const list = 'api-clock/in/getModelStoreList'

test('filters count from the next load on, and a search goes through all that was published', async ({
  app,
  school,
}) => {
  await app.as(school.people.classTeacher)
  await app.open(pages.list)
  const rows = app.top.getByRole('article')
  const asked = () => school.calls(list).at(-1)!.fields
  await expect(rows.first()).toBeVisible()
  // Compared in full: no dates are sent as long as no filter is chosen.
  expect(asked()).toEqual({ type: '0', page: '1', pageNum: '10' })

  await app.tap('筛选')
  await app.tap('运动健康')
  await app.tap('近三个月')
  // Counted after both choices, so that closing the panel can be shown to ask for nothing.
  const before = school.calls(list).length
  await app.tap('取消')
  await app.settles()
  expect(school.calls(list)).toHaveLength(before)
  // Further rows belong to those in sight.
  await app.top.getByText('加载更多').scrollIntoViewIfNeeded()
  // The eleventh row comes from the second page of ten. Rows loaded so must still match those
  // above, not the filters chosen meanwhile.
  await expect(rows.nth(10)).toBeVisible()
  await app.tap('我发布的')
  // The choices made before closing the panel count now: three months back from 2026-09-08 is
  // 2026-06-08.
  await expect.poll(asked).toMatchObject({ type: '1', startTime: '2026-06-08', endTime: '2026-09-08' })
  await expect(rows).toHaveCount(2)
  for (const title of ['一分钟跳绳', '户外运动一小时']) await app.sees(title)

  await app.tap('筛选')
  // Both groups have a choice named 全部, so each is looked for within its own.
  await app.tap(app.page.getByRole('group', { name: '类型' }).getByText('全部'))
  await app.tap(app.page.getByRole('group', { name: '发布时间' }).getByText('全部'))
  await app.fill('搜索历史发布', '睡前')
  await app.tap('搜索')
  await expect(rows).toHaveCount(1)
  await app.sees('睡前故事')
  // One match is found, yet the search goes on to page 2, since more could lie beyond the first
  // page.
  await expect.poll(asked).toMatchObject({ page: '2' })
  await app.tap('筛选')
  await app.fill('搜索历史发布', '没有这样的任务')
  await app.tap('搜索')
  await app.sees('没有符合条件的打卡任务')
})

test('a teacher deletes only what is their own, and not by a slip', async ({ app, school }) => {
  const { classes, people } = school
  const [leader] = people.gradeLeader.identities()
  // The leader's task is for the same class, so the teacher sees it but has no button to delete
  // it.
  school.clockTasks.publish({ to: classes.grade3class1, title: '晨跑', publisher: leader })
  school.clockTasks.publish({ to: classes.grade3class1, title: '晨读' })
  await app.as(people.classTeacher)
  await app.open(pages.list)
  const task = (title: string) => app.top.getByRole('article').filter({ hasText: title })
  await expect(task('晨跑')).toHaveCount(1)
  await expect(task('晨跑').getByText('删除')).toHaveCount(0)
  // The round button takes what lands on its corners, too: rows lie below it.
  const add = app.top.getByRole('button', { name: '发布打卡' })
  // A trial does everything but tap: it waits until the button stands still and can be hit, so the
  // measured place holds.
  await add.tap({ trial: true })
  const { x, y } = (await add.boundingBox())!
  await app.page.touchscreen.tap(x + 4, y + 4)
  await app.shows(pages.templates)
  await app.back()
  await app.tap(task('晨读').getByText('删除'))
  await app.tap('取消')
  await app.tap(task('晨读').getByText('删除'))
  // Time for a request to go out, if opening the question alone were enough to delete.
  await app.settles()
  expect(school.calls('api-clock/in/delModelById')).toHaveLength(0)
  await app.tap('确定')
  await app.toast('删除成功')
  await expect(task('晨读')).toHaveCount(0)
  await expect(task('晨跑')).toHaveCount(1)
})

test.describe('with a quick thumb', () => {
  test.use({ hasty: true })

  test('the next task does not go with the deleted one', async ({ app, school }) => {
    const publish = (title: string) =>
      school.clockTasks.publish({ to: school.classes.grade3class1, title, content: '读一首诗' })
    // Published first and therefore below the other one, which makes it the row that moves up.
    const kept = publish('晨读')
    publish('晨跑')
    await app.as(school.people.classTeacher)
    await app.open(pages.list)
    const rows = app.top.getByRole('article')
    const remove = rows.first().getByRole('button', { name: '删除' })
    await remove.tap({ trial: true })
    const { x, y, width, height } = (await remove.boundingBox())!
    // The place is that of the first row's button before the deletion. It stays the same when the
    // rows move.
    const thumb = () => app.page.touchscreen.tap(x + width / 2, y + height / 2)
    await thumb()
    await app.tap('确定')
    await expect(rows.first()).toContainText('晨读')
    // The next task now lies under the thumb, and this tap must not open the question for it.
    await thumb()
    // A question left open would be in the way of this tap, and the reloaded list shows that the
    // task is still there.
    await app.tap('我发布的')
    await expect(rows.first()).toContainText('晨读')
    expect(school.clockTasks.find(kept.id)).toBe(kept)
    expect(school.calls('api-clock/in/delModelById')).toHaveLength(1)
  })
})

test('a grade leader goes down from the grade to what one child has handed in', async ({ app, school }) => {
  const { schoolId, gradeNum } = school.classes.grade3class1
  // Without a class the task goes to the whole grade, which gives the page a level above the
  // classes.
  const task = school.clockTasks.publish({ to: { schoolId, gradeNum }, kind: 6 })
  const entry = task.days[0]!.entries.find(({ student }) => student.userName === '许沐阳')!
  school.clockTasks.settle(entry, { files: [], content: '128' })
  await app.as(school.people.gradeLeader)
  await app.open(pages.task, { id: task.id, isListJump: 1 })
  const day = 'api-clock/in/getDetailByStoreId'
  await app.tap('三年级')
  await app.sees('三年级1班')
  await app.tap('三年级')
  await expect(app.top.getByText('三年级1班')).toHaveCount(0)
  await app.tap('三年级')
  await app.sees('三年级1班')
  // Three taps on the grade have led to two requests in all, so not every tap asks again.
  expect(school.calls(day)).toHaveLength(2)
  await app.tap('三年级1班')
  await app.tap('许沐阳')
  await app.shows(pages.clockIn)
  const number = app.top.getByPlaceholder('请输入数字内容')
  // The leader gets the form that parents fill in, with the child's number in it, but can neither
  // change nor send it.
  await expect(number).toHaveValue('128')
  await expect(number).toHaveAttribute('readonly')
  await expect(app.top.getByRole('button', { name: '提交' })).toHaveCount(0)
})
