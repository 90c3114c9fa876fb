/*
 * Drives the homework pages as teachers and families would, and checks the outcome both on the
 * screen and in the records of `school`, which the tests read and change directly. Nearly all of
 * it starts from `handedIn`, which sets up five works, so indexes into `works` carry meaning: 0
 * and 1 are excellent, 2 is sent back, 3 and 4 wait for a verdict. A status of 1 means waiting, 2
 * read, 3 sent back, 4 excellent. Changing a record while a page is open is how the tests make
 * that page out of date.
 */
import type { School } from '../../school/school'
import { expect, type Phone, test } from '../fixtures'
import { drum } from '../frame/hands'
import { pages } from './pages'

/**
 * Used both to count verdict requests and to make one fail, so it has to match the path the app
 * requests letter for letter.
 */
const judge = 'api-homework/upadteStudentTaskStatus'

/** Five of a class have handed in pictures; two are excellent already, one is sent back. */
function handedIn(school: School) {
  const homework = school.homework.give({
    to: [school.classes.grade3class1],
    taskName: '口算',
    excellentNum: 1,
  })
  const works = school.homeworkRecords.worksOf(homework).slice(0, 5)
  // Taken from a work with more than two files, so there are enough pictures to page through.
  const files = school.homeworkRecords.works(work => work.files.length > 2)[0]!.files
  // All five works get the very same `files` array. A test that wants one work to differ must
  // assign a new array, as with `slice`; changing it in place would change the other four too.
  works.forEach((work, at) => Object.assign(work, { status: [4, 4, 3, 1, 1][at], files }))
  return { homework, works, names: works.map(({ student }) => student.userName) }
}

/**
 * Finds a section by its heading button, whose name is the group followed by a count, as in
 * `优秀（2）`. The full-width bracket is part of the pattern, so a name that merely starts alike does
 * not match. The locator is evaluated anew at each use and therefore follows the page when works
 * move between groups.
 */
const group = (app: Phone, name: string) =>
  app.top.locator('section').filter({ has: app.page.getByRole('button', { name: new RegExp(`^${name}（`) }) })

test('a teacher deals with many works at once, and shares the best', async ({ app, school }) => {
  const { names } = handedIn(school)
  await app.as(school.people.classTeacher)
  await app.open(pages.list)
  await app.tap('提交统计：5/36')
  await app.shows(pages.statistics)
  await app.sees('已提交(5)')

  // Nothing is ticked: nothing happens.
  await app.tap('已阅')
  await app.tap(group(app, '未批阅').getByRole('checkbox', { name: names[3] }))
  await app.tap('已阅')
  await app.toast('批改成功')
  await expect(group(app, '已批阅')).toContainText('（1）')
  // Two taps on 已阅 but one request: the tap with nothing ticked sent none.
  expect(school.calls(judge)).toHaveLength(1)

  await app.tap(group(app, '优秀').getByRole('button', { name: /^优秀/ }))
  await app.tap(group(app, '优秀').getByRole('checkbox', { name: `选择${names[0]}` }))
  await app.tap('提交到上级')
  await app.toast('提交成功')
  await expect(group(app, '优秀')).toContainText('已提交')
  // The homework was given with `excellentNum: 1`, and one work has now gone up, so the button is
  // gone.
  await expect(app.top.getByText('提交到上级')).toHaveCount(0)
  await app.tap(group(app, '优秀').getByRole('checkbox', { name: '全选' }))
  await app.tap('分享到圈子')
  await app.shows('pages_message/circle/addcircle/addcircle')
  await expect(app.top.getByRole('textbox').first()).toHaveValue('以下是 ‘口算’ 获得优秀的同学')
  // This child was never ticked singly; the name is here because 全选 took in the whole group.
  await app.sees(names[1]!)
})

test('a teacher steps from child to child, and reminds those who are missing', async ({ app, school }) => {
  const { homework, works, names } = handedIn(school)
  const given = { id: homework.id, onlyTaskId: homework.parts[0]!.id, releaseType: 1 }
  await app.as(school.people.classTeacher)
  await app.open(pages.statistics, given)

  await app.fill('搜索学生', names[2]!)
  await app.tap(group(app, '已驳回').getByRole('button', { name: names[2] }))
  await app.shows(pages.work)
  await app.sees('已驳回')
  await app.back()
  await app.tap(group(app, '未批阅').getByRole('button', { name: names[3], exact: true }))
  // The neighbour before index 3 is index 2, the work that was sent back, so 已驳回 proves the step.
  await app.tap('上一个')
  await app.sees('已驳回')
  await app.tap('下一个')
  await app.tap(app.top.getByRole('radio').nth(3))
  await app.fill('评语：', '很认真')
  // Stepping away and back with stars and words still unsent. The check on `works[3]` further down
  // holds only if both survive, since they are not entered again.
  await app.tap('上一个')
  await app.sees('已驳回')
  await app.tap('下一个')
  await app.tap('评优')
  await app.sees('已评优')
  expect(works[3]).toMatchObject({ status: 4, level: 4, comment: '很认真' })
  await app.back()

  // 36 children less the 5 who handed in leaves 31.
  await app.tap('未提交(31)')
  await app.tap('一键催交')
  await app.toast('请求成功')
  const [father] = school.people.parentOfOne.identities()
  // The reminder must not go to everybody: this father gets none, while the family looked up next
  // does.
  expect(school.messages.unread(father!).map(({ title }) => title)).not.toContain('作业催交')
  // Index 6 lies outside the five works that `handedIn` filled, so this child is still missing.
  const late = school.homeworkRecords.worksOf(homework)[6]!
  // A second phone, so that the family can sign in while the teacher stays signed in on the first.
  const family = await app.another()
  const guardian = school.directory.guardians.find(({ student }) => student === late.student)!
  await family.as(guardian.account)
  const reminder = school.messages
    .unread(school.directory.parent(guardian))
    .find(({ title }) => title === '作业催交')
  await family.open(reminder!.pagePath.split('?')[0]!, { id: homework.id })
  await family.tap(late.student.userName)
  await family.shows(pages.work)
  await family.sees('提交的内容:')
})

test('pictures are reviewed one by one, and only those near are drawn', async ({ app, school }) => {
  const { works, names } = handedIn(school)
  const list = works.slice(3).map(({ id }) => ({ detailNo: id }))
  // Gives the last work two pictures while `works[3]` keeps its three, which is why the counters
  // below read 3/3 and then 1/2.
  works[4]!.files = works[4]!.files.slice(0, 2)
  await app.as(school.people.classTeacher)
  await app.open(pages.pictures, { studentHomeworkId: works[3]!.id, list, currentIndex: 0, fileIndex: 2 })
  await app.sees('3/3')
  // `fileIndex` counts from zero, so 2 is the last of three pictures. That one and its neighbour
  // are drawn; the first is not.
  await expect(app.top.locator('.picture img')).toHaveCount(2)
  await app.tap(app.top.getByRole('button', { name: '评价' }))
  await app.tap(app.page.getByRole('dialog').getByRole('radio').nth(4))
  await app.fill('发表你的评语吧...', '好')
  // Fails one request. The dialog is then opened again and confirmed without filling anything in,
  // so level 5 and the comment must have outlived the failure.
  school.fail(judge, { msg: '网络繁忙' })
  await app.tap('确定')
  await app.toast('网络繁忙')
  await app.tap(app.top.getByRole('button', { name: '评价' }))
  await app.tap('确定')
  await expect.poll(() => works[3]).toMatchObject({ status: 2, level: 5, comment: '好' })
  await app.tap('下一位')
  await app.sees(names[4]!)
  // The next child begins at the first picture, although the previous one was left at the third.
  await app.sees('1/2')
  await app.tap('驳回')
  await app.fill('请输入驳回理由...', '看不清')
  await app.tap('确定')
  await expect.poll(() => works[4]!.status).toBe(3)
  await expect(app.top.getByRole('button', { name: '评优' })).toHaveCount(0)
})

test('what was written about a work goes along into the large pictures', async ({ app, school }) => {
  const { works } = handedIn(school)
  const [{ id, files }] = [works[3]!]
  await app.as(school.people.classTeacher)
  await app.open(pages.work, { studentHomeworkId: id, list: [{ detailNo: id }], currentIndex: 0 })
  await app.tap(app.top.getByRole('radio').nth(2))
  await app.fill('评语：', '字迹清楚')
  await app.tap(app.top.getByRole('button', { name: files[0]!.fileName, exact: true }))
  await app.tap('进入大图批改模式')
  await app.shows(pages.pictures)
  await app.tap(app.top.getByRole('button', { name: '评优' }))
  // Neither stars nor words were entered on the picture page; level 3 is the third radio tapped on
  // the work page.
  await expect.poll(() => works[3]).toMatchObject({ status: 4, level: 3, comment: '字迹清楚' })
  await app.settles()
  await app.back()
  await app.sees('已评优')
  // Nothing is left to be lost.
  await app.back()
  await app.shows('pages/tab/index/index')
})

test('nobody overrules a verdict, or judges a version, that they have not read', async ({ app, school }) => {
  const { homework, works, names } = handedIn(school)
  const work = works[3]!
  const given = { studentHomeworkId: work.id, list: [{ detailNo: work.id }], currentIndex: 0 }
  const colleague = await app.another()
  await colleague.as(school.people.gradeLeader)
  // The colleague's list must be loaded before the verdict falls, as the later part needs it to
  // show this work as still waiting.
  await colleague.open(pages.statistics, {
    id: homework.id,
    onlyTaskId: homework.parts[0]!.id,
    releaseType: 1,
  })
  await app.as(school.people.classTeacher)
  await app.open(pages.work, given)
  await app.fill('评语：', '全班学习\n继续努力')

  // The family hands in anew: what was written about the work stays.
  work.files = works[0]!.files.slice(1)
  // The page still shows the old files, so the verdict is refused, the new files appear and the
  // status stays 1. A second tap, made with the new version in view, goes through.
  await app.tap('评优')
  await app.toast('作业状态已变化，请核对后再操作')
  await expect(app.top.getByRole('button', { name: /\.(jpg|png)$/ })).toHaveCount(work.files.length)
  expect(work.status).toBe(1)
  await app.tap('评优')
  await app.sees('已评优')
  const words = app.top.getByText('全班学习')
  // More than 30 pixels high means the line break in the comment is shown and not folded into one
  // line.
  expect((await words.boundingBox())!.height).toBeGreaterThan(30)

  await colleague.tap(group(colleague, '未批阅').getByRole('checkbox', { name: '全选' }))
  await colleague.tap('已阅')
  await colleague.toast('作业状态已变化，请核对后再操作')
  // The two excellent works from the start and the one just judged on the other phone.
  await expect(group(colleague, '优秀')).toContainText('（3）')
  expect(work).toMatchObject({ status: 4, comment: '全班学习\n继续努力' })
  // The others are still ticked.
  await colleague.tap('已阅')
  await expect.poll(() => works[4]!.status).toBe(2)
  expect(names).toHaveLength(5)

  // Whoever was slower keeps what they had written.
  Object.assign(work, { status: 1, comment: '' })
  await app.open(pages.work, given)
  await app.fill('评语：', '请注意书写')
  // Another verdict arrives after the page was loaded and the words were typed, so the next tap
  // has to be refused.
  Object.assign(work, { status: 2, comment: '已阅' })
  await app.tap('评优')
  await app.toast('作业状态已变化，请核对后再操作')
  await app.sees('没有提交的评语：')
  await app.sees('请注意书写')
  await app.tap('评优')
  await app.sees('已评优')
  // Here the record had gained a comment of its own, so the second tap sends the verdict without
  // the draft, which stays on the page as not submitted. Above, where only the files had changed,
  // the draft was sent along.
  expect(work.comment).toBe('已阅')

  Object.assign(work, { status: 1, comment: '' })
  await app.open(pages.pictures, given)
  await app.tap(app.top.getByRole('button', { name: '评价' }))
  await app.fill('发表你的评语吧...', '字再大一点')
  // Cancelling closes the dialog but keeps the text, otherwise it could not be shown after the
  // clash.
  await app.tap('取消')
  Object.assign(work, { status: 2, comment: '已阅' })
  await app.tap(app.top.getByRole('button', { name: '评优' }))
  await app.sees('没有提交的评语：字再大一点')
})

test('an excellent work can be read again in the large pictures, once it is seen that it is one', async ({
  app,
  school,
}) => {
  const { works } = handedIn(school)
  const { id } = works[3]!
  await app.as(school.people.classTeacher)
  await app.open(pages.pictures, { studentHomeworkId: id, list: [{ detailNo: id }], currentIndex: 0 })
  await app.tap('详情')
  await app.shows(pages.work)
  await app.tap('评优')
  await app.sees('已评优')
  await app.back()
  await app.shows(pages.pictures)
  // The picture page was loaded before the work became excellent, so the first tap only reports
  // the change and leaves status 4. The second tap may overrule it and sets 2.
  await app.tap('批阅')
  await app.toast('作业状态已变化')
  expect(works[3]!.status).toBe(4)
  await app.tap('批阅')
  await expect.poll(() => works[3]!.status).toBe(2)
})

test('why a work goes back is not lost with the sign-in, nor with the dialog', async ({ app, school }) => {
  const { works } = handedIn(school)
  const { id } = works[3]!
  const reason = app.page.getByPlaceholder('请输入驳回理由...')
  await app.as(school.people.classTeacher)
  await app.open(pages.work, { studentHomeworkId: id, list: [{ detailNo: id }], currentIndex: 0 })
  await app.tap('驳回')
  await reason.fill('第二题漏了')
  // The first step back closes just the dialog. The second would leave the page and is held up,
  // because the unsent reason counts as a change.
  await app.back()
  await expect(reason).toHaveCount(0)
  await app.back()
  await app.toast('当前有修改的内容未提交')
  await app.tap('驳回')
  // The refused request leads to a new sign-in, after which the work page returns and the dialog
  // still holds the reason.
  school.fail(judge, { code: 2001 })
  await app.tap('确定')
  await app.signInAgain()
  await app.shows(pages.work)
  await app.tap('驳回')
  await expect(reason).toHaveValue('第二题漏了')
  await app.tap('确定')
  await expect.poll(() => works[3]).toMatchObject({ status: 3, reason: '第二题漏了' })
})

test.describe('with a quick thumb', () => {
  test.use({ hasty: true })

  test('a double tap reminds families once', async ({ app, school }) => {
    const { id, parts } = handedIn(school).homework
    await app.as(school.people.classTeacher)
    await app.open(pages.statistics, { id, onlyTaskId: parts[0]!.id, releaseType: 1 })
    await app.tap('未提交(31)')
    await drum(app, app.top.getByRole('button', { name: '一键催交' }), 2, 300)
    await app.toast('请求成功')
    expect(school.calls('api-homework/getExpediting')).toHaveLength(1)
  })

  test('each tap leads one child on', async ({ app, school }) => {
    // Takes the works of the whole class, not just the five handed in, because ten steps from
    // index 0 end at index 10.
    const works = school.homeworkRecords.worksOf(handedIn(school).homework)
    const list = works.map(({ id }) => ({ detailNo: id }))
    await app.as(school.people.classTeacher)
    for (const [page, word] of [
      [pages.work, '下一个'],
      [pages.pictures, '下一位'],
    ] as const) {
      await app.open(page, { studentHomeworkId: works[0]!.id, list, currentIndex: 0 })
      await app.sees(works[0]!.student.userName)
      await drum(app, app.top.getByRole('button', { name: word }), 10, 150)
      await app.sees(works[10]!.student.userName)
    }
  })
})
