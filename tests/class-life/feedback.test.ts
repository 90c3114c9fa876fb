/*
 * Follows the questionnaire between home and class: parents rate ten questions with stars, change
 * or delete their sheets, and teachers read them. The tests act on the page and then look into the
 * school's sheets, messages or recorded calls; one changes a sheet there behind the page's back to
 * play a second parent. One to five stars show as 加油, 中等, 及格, 良好 and 优秀, which is how a test tells
 * which star is set.
 */
import { expect, type Phone, test } from '../fixtures'
import { childOf, pages } from './points'

const commit = 'api-feedback/fraction/commitFeedback'

/** Gives each question so many stars, and leaves out the last ones. */
async function rate(phone: Phone, stars: number, questions = 10): Promise<void> {
  const lines = phone.top.locator('.star-sheet li')
  // Counting waits for the sheet to be there, and makes sure that leaving out questions means
  // those at the end of ten.
  await expect(lines).toHaveCount(10)
  for (let index = 0; index < questions; index++) {
    // Radios count from 0 and stars from 1, so 4 stars are the radio at index 3.
    await lines
      .nth(index)
      .getByRole('radio')
      .nth(stars - 1)
      .tap()
  }
}

test('a parent tells once a day how the child does at home, changes it, and the teacher reads it', async ({
  app,
  school,
}) => {
  const { parentOfTwo, classTeacher } = school.people
  const child = childOf(school, parentOfTwo)
  await app.as(parentOfTwo)
  await app.open(pages.performance, { studentName: child.userName, classCode: 2 })
  await app.tap('反馈孩子表现')
  await app.shows(pages.questionnaire)
  await app.sees('请点击星星给孩子在家表现打分（共10题）')
  await rate(app, 4, 9)
  await app.tap('确认反馈')
  await app.toast('以上问题中存在未填写的问题')
  // The first step back only warns and stays on the page, so the rating can go on.
  await app.back()
  await app.toast('当前有修改的内容未提交')
  await rate(app, 4)
  school.fail(commit, { msg: '网络繁忙' })
  await app.tap('确认反馈')
  await app.toast('网络繁忙')
  await app.tap('确认反馈')
  await app.shows(pages.performance)
  // The refused attempt is not among the recorded calls, so one is left of two taps.
  expect(school.calls(commit)).toHaveLength(1)
  // Nobody is asked twice a day.
  await expect(app.top.getByText('反馈孩子表现')).toBeHidden()

  await app.tap('查看反馈记录')
  await app.shows(pages.sheets)
  await app.tap('编辑')
  await app.tap(app.top.getByRole('button', { name: /在家表现/ }))
  await app.sees('良好')
  await app.top.locator('.star-sheet li').first().getByRole('radio').nth(1).tap()
  await app.tap('编辑反馈')
  await app.toast('修改成功')
  await app.shows(pages.sheets)

  const teacher = await app.another()
  await teacher.as(classTeacher)
  await teacher.open(pages.classSheets, { classId: child.classId })
  // Several sheets may carry the child's name; the one just changed is expected on top.
  await teacher.tap(teacher.top.getByRole('button', { name: `${child.userName}在家表现` }).first())
  await teacher.shows(pages.classSheet)
  const first = teacher.top.locator('.star-sheet li').first()
  await expect(first).toContainText('中等')
  await expect(teacher.top.locator('.star-sheet li').last()).toContainText('良好')
})

test('a second questionnaire on one day is refused, and its stars stay', async ({ app, school }) => {
  await app.as(school.people.parentOfOne)
  await app.open(pages.questionnaire, { isconceal: false, isedit: true })
  await rate(app, 5)
  school.fail(commit, { lost: true })
  await app.tap('确认反馈')
  await app.toast('操作成功')
  // Opened directly, past the button that is hidden after the first sheet, so the school itself
  // must refuse the second.
  await app.open(pages.questionnaire, { isconceal: false, isedit: true })
  await rate(app, 3)
  await app.tap('确认反馈')
  await app.toast('今天已经反馈过了')
  await expect(app.top.getByText('及格')).toHaveCount(10)
  // Nor are they lost when the sign-in has expired meanwhile.
  school.fail(commit, { code: 2001 })
  await app.tap('确认反馈')
  await app.signInAgain()
  await app.shows(pages.questionnaire)
  await expect(app.top.getByText('及格')).toHaveCount(10)
  await expect(app.top.getByRole('button', { name: '确认反馈' })).toBeEnabled()
})

test('one parent does not undo what the other has changed', async ({ app, school }) => {
  const child = childOf(school, school.people.parentOfOne)
  const sheet = school.feedback.sheets.find(({ student, type }) => type === 1 && student === child)!
  // Equal answers at the start let the final list show whose change each number is.
  for (const answer of sheet.answers) answer.result = 3
  await app.as(school.people.parentOfOne)
  await app.open(pages.questionnaire, { id: sheet.id, isedit: false })
  const lines = app.top.locator('.star-sheet li')
  await lines.first().getByRole('radio').nth(4).tap()
  // The tap above has waited for the sheet to load, so this change is newer than what the page
  // knows.
  sheet.answers[1]!.result = 1
  await app.tap('编辑反馈')
  await app.toast('反馈已被修改，请核对后再提交')
  // The page takes over the other parent's 1 and keeps its own unsent 5; the second tap then sends
  // both.
  await expect(lines.nth(1)).toContainText('加油')
  await expect(lines.first()).toContainText('优秀')
  await app.tap('编辑反馈')
  await app.toast('修改成功')
  expect(sheet.answers.map(({ result }) => result)).toEqual([5, 1, 3, 3, 3, 3, 3, 3, 3, 3])
})

test('nobody reads what other families and classes have written', async ({ app, school }) => {
  const sheet = school.feedback.sheets.find(
    ({ student, type }) => type === 1 && student === childOf(school, school.people.parentOfOne),
  )!
  await app.as(school.people.parentOfTwo)
  await app.open(pages.questionnaire, { id: sheet.id, isedit: false })
  await app.sees('只能查看自己孩子的反馈')
  await expect(app.top.getByRole('button', { name: '编辑反馈' })).toHaveCount(0)
  await app.open(pages.sheets, { studentId: sheet.student.studentId })
  await app.toast('只能查看自己孩子的内容')

  // Being a teacher is not enough: the child's class must be one of the teacher's own.
  await app.as(school.people.kindergartenTeacher)
  await app.open(pages.classSheet, { id: sheet.id, studentName: sheet.student.userName, type: 1 })
  await app.sees('只能查看自己任教班级的反馈')
})

test('parents delete what they mark among their sheets of a range of days', async ({ app, school }) => {
  const child = childOf(school, school.people.parentOfOne)
  const own = () => school.feedback.sheets.filter(({ student, type }) => student === child && type === 1)
  // Three sheets are moved to the present, because the page opens with a range of days and is
  // expected to list just these.
  for (const sheet of own().slice(0, 3)) sheet.createTime = school.time()
  const before = own().length
  await app.as(school.people.parentOfOne)
  await app.open(pages.sheets)
  await expect(app.top.getByText(/在家表现/)).toHaveCount(3)
  await app.tap('删除')
  await app.tap('删除(0)')
  await app.tap('确定')
  await app.toast('至少选择一条数据')
  await app.tap(app.top.getByRole('checkbox', { name: '第2条' }))
  await app.tap('删除(1)')
  await app.sees('确定删除选中的数据吗？')
  await app.tap('确定')
  await app.toast('删除成功')
  await expect(app.top.getByText(/在家表现/)).toHaveCount(2)
  expect(own()).toHaveLength(before - 1)
})

test('the teacher finds a parent’s call for attention, also by its message', async ({ app, school }) => {
  const child = childOf(school, school.people.parentOfOne)
  // In an address, a raw & would split the parameters and %41 would turn into A; the title must
  // still show the name, with a full-width ＆ in it.
  child.userName = '许 沐&阳%41'
  // Points already given would keep the page from saying that there are none.
  school.classLife.revoke(school.classLife.scores({ studentId: child.studentId }))
  await app.as(school.people.parentOfOne)
  await app.open(pages.performance, { studentName: child.userName, classCode: 2 })
  await app.sees('老师还没有加分呢~')
  await app.tap('提醒老师关注孩子')
  await app.toast('已提醒老师')

  const [teacher] = school.people.classTeacher.identities()
  const [message] = school.messages.unread(teacher!)
  await app.as(school.people.classTeacher)
  await app.open('pages_message/sys_msg/sys_msg_list')
  await app.tap(message!.body)
  await app.shows(pages.classSheet)
  await app.sees('许 沐＆阳%41家长反馈')
  await app.open(pages.classSheets, { classId: child.classId })
  await app.tap(`${child.userName}家长请老师多关注${child.userName}!`)
  await app.sees(`老师，请多关注${child.userName}哦！`)
  // Nothing goes on counting it as unread.
  await expect.poll(() => school.messages.unread(teacher!)).toHaveLength(0)
})

test('the class’s feedback follows the chosen time', async ({ app, school }) => {
  const { classId } = school.classes.grade3class1
  const sheets = 'api-feedback/tabulation/selAllTabulation'
  // Reads the fields of the latest call anew each time, so that it can be polled.
  const asked = () => school.calls(sheets).at(-1)!.fields
  await app.as(school.people.classTeacher)
  await app.open(pages.classSheets, { classId })
  await app.sees(/在家表现/)
  expect(asked()).toMatchObject({ isType: '0', startTime: '', endTime: '' })
  await app.tap(app.top.getByRole('button', { name: '全部' }))
  await app.tap('本日')
  await app.toast('暂无数据')
  // isType 1 goes without times, whereas 0 covers the whole span when both times are empty and a
  // chosen period when they are filled.
  expect(asked()).toEqual({ page: '1', pageNum: '20', classId: String(classId), isType: '1' })
  await app.tap('自定义')
  const today = school.today()
  await expect.poll(asked).toMatchObject({ isType: '0', startTime: today, endTime: today })

  // A period is moved on day by day: the first one waits in its field for the other.
  const days = app.top.getByRole('button', { name: /^20\d\d-/ })
  const nextYear = String(Number(today.slice(0, 4)) + 1)
  const count = school.calls(sheets).length
  // Moving the start alone puts it after the end: the page says so and asks nothing. Once the end
  // has moved a year as well, the period is valid and one call goes out, so the second pair has no
  // message.
  for (const [at, told] of [[0, '开始时间不能大于结束时间'], [1]] as const) {
    await days.nth(at).tap()
    await app.tap(app.top.locator('.van-picker-column').first().getByText(nextYear))
    await app.tap('确定')
    if (told) await app.toast(told)
  }
  await expect.poll(() => school.calls(sheets).length).toBe(count + 1)
  expect(asked()).toMatchObject({ startTime: today.replace(/^\d+/, nextYear) })
})
