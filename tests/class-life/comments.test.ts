/*
 * Plays a teacher who makes comment types, gives them to children and takes them back, and checks
 * the outcome on the page and in the records of the simulated school. Before a tap, school.fail
 * orders how coming calls of a path go wrong. A lost call is carried out but its answer does not
 * arrive, a dropped one is not carried out, and code 2001 sends the teacher to sign in again.
 */
import type { School } from '../../school/school'
import { expect, test } from '../fixtures'
import { childOf, comment, wipePoints } from './points'

const types = 'pages_class/teacherClass/editRemark'
const form = 'pages_class/teacherClass/creationType'
const today = 'pages_class/teacherClass/uploadFileList'

/**
 * Keeps the types that have a creator, in the order of the records, so the last pair is the
 * newest; the scores carry their sign.
 */
const ownTypes = ({ classLife }: School) =>
  classLife.types
    .filter(({ createBy }) => createBy)
    .map(({ assessmentName, assessmentScore }) => [assessmentName, assessmentScore])

test('a teacher makes a comment with a picture, changes it and deletes it again', async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  await app.open(types)
  await app.tap('积极发言')
  await app.toast('不可修改!')
  await app.tap('待改进')
  await app.tap('添加')
  await app.shows(form)
  await app.tap('创建')
  await app.toast('请输入名称')
  await app.fill('名称', '书桌太乱')
  // The form takes the bare amount; the tab 待改进 chosen earlier makes it -4 in the records, and the
  // form shows it as 4 again when it is changed.
  await app.tap('4')
  await app.tap('选择图标')
  await app.sees('系统图标（12）')
  await app.tap('图标11')
  await app.tap('保存')
  await app.shows(form)
  await expect(app.top.getByLabel('名称')).toHaveValue('书桌太乱')
  // Neither an expired sign-in nor a lost answer costs anything, or makes two of it.
  school.fail('api-classroom/addAssessment', { code: 2001 })
  await app.tap('创建')
  await app.signInAgain()
  await app.shows(form)
  school.fail('api-classroom/addAssessment', { lost: true })
  await app.tap('创建')
  await app.toast('创建成功')
  await app.shows(types)
  await app.sees('书桌太乱')
  expect(ownTypes(school)).toContainEqual(['书桌太乱', -4])
  expect(school.classLife.types.at(-1)!.assessmentImg).toContain('improve-trash')

  await app.tap('书桌太乱')
  await app.shows(form)
  await expect(app.top.getByRole('button', { name: '4' })).toHaveAttribute('aria-pressed', 'true')
  // Another picture alone is a change, too: it has not arrived.
  await app.tap('选择图标')
  await app.tap('图标2')
  await app.tap('保存')
  school.fail('api-classroom/addAssessment', { drop: true })
  await app.tap('修改')
  // The page cannot tell a dropped call from a lost one, so it claims neither; the next tap sends
  // the new name with the old score of -4.
  await app.toast('没有收到回应，可能已经成功')
  await app.fill('名称', '书桌要整理')
  await app.tap('修改')
  await app.toast('修改成功')
  await app.shows(types)
  expect(ownTypes(school)).toContainEqual(['书桌要整理', -4])

  await app.tap('删除')
  await app.shows('pages_class/teacherClass/delType')
  await expect(app.top.getByRole('checkbox', { name: '上课走神(不可删除)' })).toBeDisabled()
  await app.tap('书桌要整理')
  await app.tap('删除(1)')
  await app.tap('确定')
  await app.toast('删除成功')
  await app.sees('删除(0)')
  await expect(app.top.getByText('书桌要整理')).toHaveCount(0)
  expect(ownTypes(school)).toEqual([
    ['口算小能手', 3],
    ['书写工整', 2],
  ])
})

test('a comment that may be there already is not made again under another name', async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  await app.open(form, { type: '创建', tabIndex: 1 })
  await app.fill('名称', '书桌整齐')
  school.fail('api-classroom/addAssessment', { lost: true })
  // What stood there before is known, but not what stands there now.
  school.fail('api-classroom/getAssessment', { delay: 1 })
  // Failures for one path are used up in order: the delayed call still answers and tells the state
  // before the creation, while the second one, after it, gets nothing.
  school.fail('api-classroom/getAssessment', { drop: true })
  await app.tap('创建')
  await app.toast('没有收到回应，可能已经成功')
  await app.fill('名称', '书桌干净')
  await app.tap('创建')
  // Now the check gets through and finds the first name, so the second name is not stored.
  await app.toast('上次提交的内容已经成功')
  expect(ownTypes(school).at(-1)).toEqual(['书桌整齐', 1])
})

test('a comment that somebody else has deleted meanwhile is not mistaken for the next one', async ({
  app,
  school,
}) => {
  await app.as(school.people.classTeacher)
  await app.open(types)
  await app.sees('书写工整')
  // This is the school's live list; cutting it after the page has shown its types leaves the page
  // with a stale one, in which the deleted type's place now belongs to its neighbour.
  const { types: all } = school.classLife
  all.splice(
    all.findIndex(({ assessmentName }) => assessmentName === '口算小能手'),
    1,
  )
  await app.tap('口算小能手')
  await app.sees('这个点评项已被删除，或不能修改')
})

test('several comments go to several children at once, and one is taken back everywhere', async ({
  app,
  school,
}) => {
  wipePoints(school)
  const child = childOf(school, school.people.parentOfTwo)
  const { classId } = child
  const other = childOf(school, school.people.parentOfOne)
  await app.as(school.people.classTeacher)
  await app.open(types)
  await app.open('pages_class/teacherClass/remarkStudent', {
    selectStudentList: [child, other].map(({ studentId, userName }) => ({ studentId, userName, classId })),
    subjectId: 2,
    bottomIndex: 0,
  })
  // A look at 提醒 leaves nothing chosen, so 积极发言 is tapped again below to be one of the five.
  await app.tap('积极发言')
  await app.tap('提醒')
  await app.sees('请选择要发送的点评项')
  await app.tap('表扬')
  for (const type of ['积极发言', '认真听讲', '乐于助人', '团结合作', '作业优秀']) await app.tap(type)
  school.fail('api-classroom/addPersonalScore', { code: 2001 })
  await app.tap('发送点评(表扬5)')
  await app.signInAgain()
  school.fail('api-classroom/addPersonalScore', { lost: true })
  await app.tap('发送点评(表扬5)')
  await app.toast('点评成功')
  expect(school.classLife.scores({ studentId: child.studentId })).toHaveLength(5)
  // Two children times five types make ten; storing them again after the lost answer would have
  // made more.
  expect(school.classLife.scores()).toHaveLength(10)

  await app.open(today, { classId })
  const row = app.top.locator('.card').filter({ hasText: '林知夏，因为乐于助人' })
  await app.tap(row.getByText('撤销点评'))
  await app.tap('确定')
  await app.toast('撤销成功')
  await expect(row).toHaveCount(0)
  expect(school.classLife.scores({ studentId: child.studentId })).toHaveLength(4)

  await app.tap('批量处理')
  await app.tap('撤消点评(0)')
  await app.tap('确定')
  await app.toast('请选择要撤销的点评')
  await app.tap('全选')
  // Ten given less the one taken back leave nine.
  await app.tap('撤消点评(9)')
  await app.tap('确定')
  await app.toast('撤销成功')
  expect(school.classLife.scores()).toEqual([])
  // Nothing is under way any more.
  await app.back()
  await app.shows('pages/tab/index/index')
})

test('the day of a busy teacher comes in pages, and another class has its own', async ({ app, school }) => {
  wipePoints(school)
  const student = childOf(school, school.people.parentOfTwo)
  for (let count = 0; count < 45; count++) comment(school, { student, type: '积极发言' })
  await app.as(school.people.classTeacher)
  await app.open(today, { classId: student.classId })
  const rows = app.top.locator('.card')
  await expect(rows).toHaveCount(20)
  // The list loads further when its last row comes into view: 20, 40, then the remaining 5.
  await rows.last().scrollIntoViewIfNeeded()
  await expect(rows).toHaveCount(40)
  await rows.last().scrollIntoViewIfNeeded()
  await expect(rows).toHaveCount(45)
  await app.tap('批量处理')
  // This choice belongs to the first class and must be gone after the change of class, or the
  // count at the end would not be 0.
  await app.tap('全选')
  await app.tap('三年级1班')
  await app.tap('三年级2班')
  await app.sees('今天还没有点评')
  // Nobody has chosen them anew by coming back.
  await app.tap('三年级2班')
  await app.tap('三年级1班')
  await expect(rows).toHaveCount(20)
  await app.sees('撤消点评(0)')
})
