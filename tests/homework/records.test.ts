import { readFile } from 'node:fs/promises'
import type { Entry } from '../../school/homework/ledger'
import type { School } from '../../school/school'
import { groupByLetter, groupByLevel } from '../../src/features/homework/level-groups'
import { expect, type Phone, test } from '../fixtures'
import { show } from '../frame/hands'
import { pages } from './pages'

const calls = 'api-homeworkCount'
const child = '林知夏'
const other = '许沐阳'

/** The newest homework of 三年级1班, set in the app a moment ago. */
function setHomework(school: School) {
  const homework = school.homework.give({
    to: [school.classes.grade3class1],
    course: '数学',
    taskName: '画一画',
  })
  const record = school.homeworkLedger.find(homework.parts[0]!.id)!
  const entryOf = (name: string): Entry =>
    school.homeworkLedger.entriesOf(record).find(({ student }) => student.userName === name)!
  return { homework, record, entryOf }
}

const student = (app: Phone, name: string) => app.top.getByRole('checkbox', { name })
const button = (app: Phone, name: string) => app.top.getByRole('button', { name, exact: true })

/** The numbers on the card with this title. */
async function figures(app: Phone, title: string): Promise<string[]> {
  const card = app.top
    .locator('.counter-card')
    .filter({ has: app.page.getByRole('heading', { name: title }) })
  await expect(card).toBeVisible()
  return card.locator('.counter strong').allInnerTexts()
}

test('what a teacher collects on paper counts alike for teacher and family', async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  await app.open(pages.evaluation)
  await app.tap('对象')
  await app.shows(pages.students)
  await app.tap('全部学生')
  await app.tap('确认')
  await app.toast('请先选择对象')
  await app.fill('请输入', '知夏')
  await app.tap(child)
  await app.fill('请输入', '')
  await app.tap(other)
  await app.tap('确认')
  await app.sees('已选择2人')
  await app.tap('对象')
  await expect(app.top.getByRole('checkbox', { name: child })).toBeChecked()
  await expect(app.top.getByRole('checkbox', { checked: true })).toHaveCount(2)
  await app.back()

  await app.fill('标题', '听算')
  await app.tap('创建')
  await app.tap('确定')
  await app.shows(pages.record)
  await app.sees('提交情况(0/2)')
  await app.tap(student(app, child))
  await app.tap('A+')
  await app.tap(button(app, '已提交'))
  await app.toast('修改成功')
  await app.sees('提交情况(1/2)')
  await app.sees('A+(1+0)')
  // A colleague takes the grade back; who has not seen it marks nothing over that.
  const colleague = await app.another()
  await colleague.as(school.people.gradeLeader)
  const [record] = school.homeworkLedger.recordsOf(school.classes.grade3class1.classId)
  await colleague.open(pages.record, { id: record!.id })
  await colleague.tap(student(colleague, child))
  await colleague.tap(button(colleague, '已提交'))
  await colleague.sees('不评级(1+0)')
  await app.tap(student(app, child))
  await app.tap(button(app, '补交'))
  await app.toast('作业状态已变化')
  await app.sees('不评级(1+0)')
  await app.tap('A+')
  await app.tap(button(app, '已提交'))
  await app.sees('A+(1+0)')

  await app.back()
  await app.sees(`${school.today()}听算`)
  await app.tap('统计')
  await app.tap('筛选')
  await app.tap('本周')
  await app.back()
  await app.settles()
  const counted = await figures(app, child)
  const family = await app.another()
  await family.as(school.people.parentOfTwo)
  await family.open(pages.childEvaluation)
  await family.tap('统计')
  expect(await figures(family, '数学')).toEqual(counted)
  await family.tap(family.top.getByText('积分').first())
  await family.shows(pages.points)
})

test('homework that is written down in the morning belongs to that day, whenever the page was opened', async ({
  app,
  school,
}) => {
  await app.as(school.people.classTeacher)
  await app.open(pages.evaluation)
  await app.sees(school.today())
  const morning = new Date(Date.now() + 24 * 3_600_000)
  school.now = () => morning
  await app.page.clock.setFixedTime(morning)
  await show(app, true)
  await app.sees(school.today())
  await app.fill('标题', '默写')
  await app.tap('创建')
  await app.tap('确定')
  await app.shows(pages.record)
  const [record] = school.homeworkLedger.recordsOf(school.classes.grade3class1.classId)
  expect(record).toMatchObject({ day: school.today(), title: `${school.today()}默写` })
})

test('whoever writes down the homework of an earlier day goes on with that day', async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  await app.open(pages.evaluation)
  await app.tap(school.today())
  const year = String(Number(school.today().slice(0, 4)) - 1)
  await app.tap(app.page.locator('.van-picker-column__item', { hasText: year }))
  await app.tap('确定')
  await app.fill('标题', '默写')
  await app.tap('创建')
  await app.tap('确定')
  await app.shows(pages.record)
  await app.back()
  await app.shows(pages.evaluation)
  await app.tap('记录作业')
  const later = new Date(Date.now() + 3_600_000)
  school.now = () => later
  await app.page.clock.setFixedTime(later)
  await show(app, true)
  await app.settles()
  await expect(app.top.getByRole('button', { name: new RegExp(`^${year}-`) })).toBeVisible()
})

test('who missed the deadline of a set homework can be marked late', async ({ app, school }) => {
  const { homework, record, entryOf } = setHomework(school)
  entryOf(child).work!.status = 5
  await app.as(school.people.classTeacher)
  await app.open(pages.record, { id: record.id, typeFlag: 1 })
  await app.tap(button(app, '补交'))
  await app.toast('请先选择名单')
  await app.top.getByPlaceholder('学生首字母').last().fill('lzx')
  await app.tap(student(app, child))
  await app.tap(button(app, '补交'))
  await app.sees('已提交+补交(0+1)')
  // Whoever else is missing stands there again.
  await app.sees('未提交(35)')

  await app.as(school.people.parentOfTwo)
  await app.open(pages.childEvaluation)
  await app.tap('补交')
  await app.tap(homework.taskName)
  await app.shows(pages.childRecord)
  await app.sees('补交')
  await app.sees('暂无评语')
})

test('a mark holds until the family or the teacher goes on with the work itself', ({ school }) => {
  const { record, entryOf } = setHomework(school)
  const ledger = school.homeworkLedger
  const { work } = entryOf(child)
  ledger.mark(record, entryOf(child), { status: 2 })
  work!.status = 5
  expect(entryOf(child).status).toBe(2)
  Object.assign(work!, { status: 1, submitTime: school.time() })
  ledger.mark(record, entryOf(child), { status: 0 })
  expect(entryOf(child).status).toBe(0)
  work!.submitTime = '2099-01-01 08:00:00'
  expect(entryOf(child).status).toBe(1)
})

test('only homework that was written down can be deleted', async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  await app.open(pages.evaluation)
  await app.tap('列表')
  await app.tap('批量删除')
  await app.tap('删除(0)')
  await app.toast('请先选择')
  const rows = app.top.locator('.record').filter({ visible: true })
  const set = await rows.locator('[aria-label="同步训练"]').count()
  const written = await rows.locator('[aria-label="自定义"]').count()
  await app.tap('全选')
  await app.sees(`删除(${written})`)
  await expect(app.top.getByRole('checkbox', { disabled: true })).toHaveCount(set)
  await app.tap('取消全选')
  const first = app.top
    .locator('.row')
    .filter({ has: app.page.locator('[aria-label="自定义"]') })
    .first()
  const title = await first.innerText()
  await app.tap(first.getByRole('checkbox'))
  await app.tap('删除(1)')
  await app.sees('确定删除1条作业吗')
  await app.tap('确定')
  await expect(app.top.getByText(title)).toHaveCount(0)
  await app.sees('批量删除')
  const { classId } = school.classes.grade3class1
  expect(school.homeworkLedger.recordsOf(classId).map(record => record.title)).not.toContain(title)
})

test('the best works go to the circle, and what is being written about them stays', async ({
  app,
  school,
}) => {
  const { record, entryOf } = setHomework(school)
  for (const name of [child, other]) entryOf(name).work!.status = 1
  const posts = school.circleRecords.posts.length
  await app.as(school.people.classTeacher)
  await app.open(pages.record, { id: record.id })
  await app.fill('编辑评语', '画得真好')
  await app.tap(button(app, '提交'))
  await app.toast('请添加优秀学生')
  // Neither a new sign-in nor marking somebody in between takes a word away.
  school.fail(`${calls}/statusUpdate`, { code: 2001 })
  await app.tap(student(app, other))
  await app.tap(button(app, '已提交'))
  await app.signInAgain()
  await app.shows(pages.record)
  await app.tap(button(app, '已提交'))
  await app.toast('修改成功')
  await app.tap('优秀学生')
  const sheet = app.page.getByRole('dialog')
  await sheet.getByPlaceholder('学生首字母').fill('lzx')
  await expect(sheet.getByRole('checkbox')).toHaveCount(1)
  await app.tap(sheet.getByRole('checkbox', { name: child }))
  await sheet.getByPlaceholder('学生首字母').fill('xmy')
  await app.tap(sheet.getByRole('checkbox', { name: other }))
  await app.tap('确定')
  await app.choosePictures([button(app, '添加图片'), '相册'], ['画.png'])
  await expect(app.top.getByRole('button', { name: '删除画.png' })).toBeVisible()
  school.fail(`${calls}/share`, { msg: '网络繁忙' })
  await app.tap(button(app, '提交'))
  await app.toast('网络繁忙')
  await app.tap(button(app, '提交'))
  await app.tap('重新修改')
  await app.tap(`删除${other}`)
  await app.tap('确定修改')
  await app.sees('重新修改')

  const [post, ...others] = school.circleRecords.posts
  expect(others).toHaveLength(posts)
  expect(post).toMatchObject({ text: '画一画优秀作业\n画得真好', reminded: [{ userName: child }] })
  expect(post!.files).toHaveLength(1)
  expect([entryOf(child).status, entryOf(other).status]).toEqual([4, 2])

  await app.as(school.people.parentOfOne)
  await app.open(pages.childRecord, { workId: record.id, subject: '数学' })
  await app.sees('画得真好')
  await app.sees(child)
})

test('two teachers who share the best works of one homework share them together', async ({ app, school }) => {
  const { record, entryOf } = setHomework(school)
  for (const name of [child, other]) entryOf(name).work!.status = 1
  const colleague = await app.another()
  for (const [phone, who, best, words] of [
    [app, school.people.classTeacher, child, '画得真好'],
    [colleague, school.people.gradeLeader, other, '颜色很美'],
  ] as const) {
    await phone.as(who)
    await phone.open(pages.record, { id: record.id })
    await phone.fill('编辑评语', words)
    await phone.tap('优秀学生')
    await phone.tap(phone.page.getByRole('dialog').getByRole('checkbox', { name: best }))
    await phone.tap('确定')
  }
  await colleague.tap(button(colleague, '提交'))
  await colleague.sees('重新修改')
  await app.tap(button(app, '提交'))
  await app.toast('作业状态已变化，请核对后再操作')
  await app.tap(button(app, '确定修改'))
  await app.sees('重新修改')
  expect(school.circleRecords.posts[0]).toMatchObject({
    text: '画一画优秀作业\n颜色很美\n画得真好',
    reminded: [{ userName: child }, { userName: other }],
  })
})

test.describe('with a quick thumb', () => {
  test.use({ hasty: true })

  test('a double tap neither shares again what stands there nor takes away two children', async ({
    app,
    school,
  }) => {
    const { record, entryOf } = setHomework(school)
    for (const name of [child, other]) entryOf(name).work!.status = 4
    await app.as(school.people.classTeacher)
    await app.open(pages.record, { id: record.id })
    await button(app, '重新修改').dblclick({ delay: 20 })
    await app.top.getByRole('button', { name: /^删除/ }).first().dblclick({ delay: 20 })
    await app.tap(button(app, '确定修改'))
    await app.sees('重新修改')
    const shared = school.calls(`${calls}/share`)
    expect(shared).toHaveLength(1)
    expect([shared[0]!.fields.ids].flat()).toHaveLength(1)
  })
})

test('a reminder goes only to those who owe the homework', async ({ app, school }) => {
  const { record, entryOf } = setHomework(school)
  entryOf(other).work!.status = 1
  await app.as(school.people.classTeacher)
  await app.open(pages.record, { id: record.id })
  await app.tap(student(app, other))
  await app.tap('缺交提醒')
  await app.tap('确定')
  await app.toast('请先选择名单')
  await app.tap(student(app, child))
  await app.tap('缺交提醒')
  await app.tap('确定')
  await app.toast('提醒完成')
  const reminders = [school.people.parentOfTwo, school.people.parentOfOne].map(account =>
    school.messages.unread(account.identities()[0]!).filter(({ title }) => title === '作业催交'),
  )
  expect(reminders.map(({ length }) => length)).toEqual([1, 0])
})

test('the list of a record can be taken along as a spreadsheet', async ({ app, school }) => {
  const { record } = setHomework(school)
  await app.as(school.people.classTeacher)
  await app.open(pages.record, { id: record.id })
  await app.tap('导出')
  const saved = app.page.waitForEvent('download')
  await app.tap('查看excel表格')
  const sheet = await saved
  expect(sheet.suggestedFilename()).toBe('画一画.xlsx')
  expect((await readFile(await sheet.path())).subarray(0, 2).toString()).toBe('PK')
})

test('figures never stand under another period or class', async ({ app, school }) => {
  await app.as(school.people.head)
  await app.open(pages.evaluation)
  await app.sees('对象')
  await app.tap('排名')
  await expect(app.top.getByLabel('第一名')).not.toHaveCount(0)
  school.fail(`${calls}/selRanking`, { status: 500 })
  await app.tap('筛选')
  await app.tap('本月')
  await app.toast('网络或服务器出错')
  await expect(app.top.getByText('加载失败')).toBeVisible()
  await expect(app.top.getByLabel('第一名')).toHaveCount(0)

  // The answer about the first class comes after the one about the second.
  await app.tap('全部')
  await app.back()
  school.fail(`${calls}/selRanking`, { delay: 1500 })
  const { grade1class1, grade3class2 } = school.classes
  const asked = app.page.waitForRequest(request =>
    Boolean(request.postData()?.includes(`classId=${grade3class2.classId}`)),
  )
  await app.tap('筛选')
  const chip = (name: string) => app.page.getByRole('dialog').getByRole('button', { name })
  await chip('三年级2班').dispatchEvent('click')
  const late = (await asked).response()
  await chip('一年级1班').dispatchEvent('click')
  const wanted = school.directory.studentsIn({ classId: grade1class1.classId })
  await expect(app.top.locator('.ranked')).toHaveCount(wanted.length)
  await (await late)?.finished()
  await expect(app.top.locator('.ranked')).toHaveCount(wanted.length)
})

test('students stand by their grades, and nobody is left out', () => {
  const row = (studentName: string, homeworkStatus: number | string, levelName?: string) => ({
    studentId: studentName,
    studentName,
    homeworkStatus,
    levelName,
  })
  const groups = groupByLevel([
    row('own', 2, '待努力'),
    row('none', '6'),
    row('late', 6, 'B'),
    row('best', 4, 'B'),
    row('missing', 0, 'A'),
    row('overdue', 5),
    row('sent back', 3, 'A+'),
    row('unknown', 9),
  ])
  const names = groups.map(({ title, submitted, late }) => [
    title,
    submitted.map(one => one.studentName).join(),
    late.map(one => one.studentName).join(),
  ])
  expect(names).toEqual([
    ['A+', 'sent back', ''],
    ['B', 'best', 'late'],
    ['待努力', 'own', ''],
    ['不评级', '', 'none'],
  ])
  const levels = ['A+', 'B', 'A', '优'].map((levelName, id) => ({ id, levelName, levelScore: 1 }))
  expect(groupByLetter(levels).map(group => group.map(({ levelName }) => levelName))).toEqual([
    ['A+', 'A'],
    ['B'],
    ['优'],
  ])
})

test('a teacher whose classes did not come is not said to teach nothing', async ({ app, school }) => {
  await app.as(school.people.subjectTeacher)
  school.fail('api-leave/Commit/SelTeacherClass', { drop: true })
  await app.open('pages_study/homeworkStatistics/index')
  await app.tap('重新加载')
  await expect(app.top.getByText('创建', { exact: true })).toBeVisible()
})
