/*
 * Drives the clock-in pages through app objects that act for a signed-in person, and checks both
 * what that person sees and which fields reach the publish route. A fault set with school.fail
 * hits the next call to its route, so it has to be in place before the step that makes the call.
 * Expected dates hang on the day of the fixture, Tuesday 2026-09-08. Each person from another()
 * has an own app, while the school behind them is shared, which is how a teacher comes to see what
 * a parent sent.
 */
import { show } from '../frame/hands'
import { choosePictures, expect, pages, test } from './day'

const publish = 'api-clock/in/addModelStor'

test('a teacher asks a class for pictures on weekdays, and sees who sent some', async ({
  app,
  school,
  another,
}) => {
  const { people } = school
  await app.as(people.classTeacher)
  await app.open(pages.list)
  await app.tap('发布打卡')
  await app.shows(pages.templates)
  await app.tap('每天阅读二十分钟')
  await app.shows(pages.editor)
  await app.tap('发布')
  await app.toast('请选择打卡周期')
  await app.tap('打卡周期')
  // Friday goes first and Monday last, yet the text and the weeks field must come out in calendar
  // order.
  for (const chip of ['14天', '周五', '周二', '周三', '周四', '周一']) await app.tap(chip)
  await app.tap('完成')
  await app.sees('周一,周二,周三,周四,周五')
  await app.tap('删除三年级2班')
  // It arrives, though no answer comes back: nobody is asked twice.
  school.fail(publish, { lost: true })
  await app.tap('发布')
  await app.toast('发布成功')
  await app.shows(pages.list)
  // The fourteen days from 8 to 21 September hold ten weekdays: 8 to 11, 14 to 18 and 21. Today is
  // the first of them, hence 1/10.
  await expect(app.top.getByRole('article').first()).toContainText('已进行1/10天')
  // A list of exactly one entry also proves that the lost answer led to no second request. Only
  // class 331 is left, because the other class was removed above.
  expect(school.calls(publish).map(({ fields }) => fields)).toEqual([
    {
      title: '每天阅读二十分钟',
      content: '选一本喜欢的书，安静地读二十分钟，拍下今天读到的那一页。',
      remindTime: '20:00',
      modelClassId: expect.any(String),
      type: '2',
      see: '2',
      weeks: '1,2,3,4,5',
      status: '0',
      startTime: '2026-09-08',
      endTime: '2026-09-21',
      clockInModelTimeList: '[{"startTime":"00:00","endTime":"23:59"}]',
      classId: '331',
      resubmitType: '2',
    },
  ])

  const family = await another()
  await family.as(people.parentOfOne)
  await family.open(pages.childList)
  await family.tap(family.top.getByRole('link').first())
  await family.tap(family.top.getByRole('button', { name: /^打卡/ }))
  await family.tap('提交')
  await family.toast('请上传文件')
  await choosePictures(family, 9)
  await family.tap('删除3.png')
  // The failed upload must stop the submission before commitDetail. The fault is spent after one
  // call, so the next tap goes through with eight attachments, nine pictures less the removed one.
  school.fail('api-public/upload', { msg: '空间不足' })
  await family.tap('提交')
  await family.toast('空间不足')
  expect(school.calls('api-clock/in/commitDetail')).toHaveLength(0)
  await family.tap('提交')
  await family.toast('打卡成功')
  await family.shows(pages.task)
  const [call] = school.calls('api-clock/in/commitDetail')
  expect(call!.fields.attachmentList).toHaveLength(8)
  await expect(family.top.getByRole('button', { name: '重新提交' })).toBeVisible()

  const classmate = await another()
  await classmate.as(people.parentOfTwo)
  await classmate.open(pages.childList)
  await classmate.tap(classmate.top.getByRole('link').first())
  await classmate.sees('1.许沐阳')

  await app.tap(app.top.getByRole('link').first())
  await app.sees('1/36')
  await app.sees('1.许沐阳')
  await app.tap('未提交')
  await app.sees('林知夏')
})

test('a task names its recipients: the ticked ones, or those that stood there before', async ({
  app,
  school,
}) => {
  await app.as(school.people.gradeLeader)
  // Without its classes the editor has no recipients, so all three refusals can be met in turn:
  // title, description, recipients.
  school.fail('api-leave/Commit/SelTeacherClass', { status: 500 })
  await app.open(pages.editor, { modelClassId: school.clockTemplates.categories[0]!.id })
  await app.tap('发布')
  await app.toast('请输入任务标题')
  await app.fill('请输入任务标题', '晨读')
  await app.tap('发布')
  await app.toast('请输入任务描述')
  await app.fill('任务的描述或更多说明', '读一首诗')
  await app.tap('发布')
  await app.toast('请选择接收对象')
  const named = app.top.getByRole('button', { name: /^删除三年级/ })
  // The way to the picker brings the classes that did not come at first.
  await app.tap('选择人员')
  await app.shows(pages.recipients)
  await app.back()
  await expect(named).toHaveCount(2)

  await app.tap('选择人员')
  await app.shows(pages.recipients)
  // Confirming with nothing ticked keeps the two classes that already stood there; it does not
  // clear them.
  await app.tap('确认')
  await app.shows(pages.editor)
  await expect(named).toHaveCount(2)
  await app.tap('删除三年级1班')
  await app.tap('删除三年级2班')
  await app.tap('发布')
  await app.toast('请选择接收对象')

  await app.tap('选择人员')
  await app.tap('三年级')
  await app.tap('1班')
  await app.tap('林知夏')
  await app.tap('许沐阳')
  await app.tap('确认')
  await app.sees('选中学生2人')
  await app.tap('打卡周期')
  for (const chip of ['周二', '周三', '完成']) await app.tap(chip)
  // It is the teacher's first one.
  school.fail('api-clock/in/getModelStoreList', { body: '{"code":1,"data":{"data":null}}' })
  await app.tap('发布')
  await app.toast('发布成功')
  const { fields } = school.calls(publish)[0]!
  // Ticked students go out in identityList, and classId must then be absent altogether.
  expect(fields).toMatchObject({ type: '1', see: '1', resubmitType: '2', identityList: ['S20001', 'S20003'] })
  expect(fields).not.toHaveProperty('classId')
})

test('a task that was half written in the evening is there in the morning, and begins on that day', async ({
  app,
  school,
  setTime,
}) => {
  await app.as(school.people.classTeacher)
  await app.open(pages.editor, { modelClassId: school.clockTemplates.categories[0]!.id })
  await app.fill('请输入任务标题', '晨读')
  // The clock has to move before show runs, so that the page meets the new day there. The
  // untouched period is three days long and now runs from 9 to 11 September, while the title typed
  // earlier survives.
  await setTime('2026-09-09T07:10:00')
  await show(app, true)
  await app.fill('任务的描述或更多说明', '读一首诗')
  await app.tap('打卡周期')
  await app.sees('2026-09-09')
  for (const chip of ['周三', '周四', '完成']) await app.tap(chip)
  await app.tap('发布')
  await app.toast('发布成功')
  const { fields } = school.calls(publish)[0]!
  expect(fields).toMatchObject({ title: '晨读', startTime: '2026-09-09', endTime: '2026-09-11' })
})

test('what the editor refuses stays as it was', async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  await app.open(pages.editor, { modelClassId: school.clockTemplates.categories[0]!.id })
  const row = (title: string) => app.top.locator('.van-cell').filter({ hasText: title }).getByRole('button')
  // An hour and a minute can read the same, such as 02, so each text is looked up in its own
  // column, the first or the last.
  const pick = async (title: string, hour: string, minute: string) => {
    await app.tap(row(title))
    const columns = app.top.getByRole('dialog').locator('.van-picker-column')
    await columns.first().getByText(hour, { exact: true }).tap()
    await columns.last().getByText(minute, { exact: true }).tap()
    await app.tap('确定')
  }
  await pick('打卡开始时间段', '02', '02')
  await pick('打卡结束时间段', '21', '57')
  await expect(row('打卡开始时间段')).toHaveText('02:02')
  await expect(row('打卡结束时间段')).toHaveText('21:57')

  await app.tap('设置打卡提交方式')
  await app.tap('数字')
  await app.tap('确定')
  const sameDay = app.top.getByRole('switch', { name: '仅当天重新提交' })
  // Switching this on turns the other choice off, and switching it off again leaves neither, which
  // is why resubmitType is missing from the request below.
  await app.tap(sameDay)
  await expect(app.top.getByRole('switch', { name: '所有时间都可重新提交' })).not.toBeChecked()
  await app.tap(sameDay)
  await app.tap('打卡周期')
  // The full-width digit counts as 1, so the period ends on the day it starts, a Tuesday. Thursday
  // as the sole clock day lies outside it, and publishing is refused.
  await app.fill('自定义天数', '１')
  await app.sees('打卡持续多久？（至2026-09-08结束）')
  await app.tap('周四')
  await app.tap('完成')
  await app.fill('请输入任务标题', '跳绳')
  await app.fill('任务的描述或更多说明', '一分钟')
  await app.tap('发布')
  await app.toast('所选周期内没有打卡日')
  expect(school.calls(publish)[0]!.fields).not.toHaveProperty('resubmitType')
  await app.back()
  await app.toast('当前有修改的内容未提交')
  await app.shows(pages.editor)
})

test('a task that is half written outlives an expired sign-in, whichever call notices it', async ({
  app,
  school,
}) => {
  await app.as(school.people.classTeacher)
  await app.open(pages.templates)
  // Code 2001 means an expired sign-in. Here the call for the classes meets it, and they must
  // still arrive after signing in.
  school.fail('api-leave/Commit/SelTeacherClass', { code: 2001 })
  await app.tap('自定义发布')
  await app.signInAgain()
  await expect(app.top.getByRole('button', { name: /^删除三年级/ })).toHaveCount(2)
  await app.fill('请输入任务标题', '晨读')
  await app.fill('任务的描述或更多说明', '读一首诗')
  await app.tap('设置打卡提交方式')
  for (const text of ['文字', '确定']) await app.tap(text)
  for (const name of ['提交内容互相可见', '仅当天重新提交'])
    await app.tap(app.top.getByRole('switch', { name }))
  await app.tap('打卡周期')
  for (const chip of ['7天', '周二', '周三', '完成', '选择人员', '三年级', '1班', '林知夏'])
    await app.tap(chip)
  await app.tap('确认')
  await app.sees('选中学生1人')

  await app.tap('选择人员')
  // This time a call of the picker meets it, with one student already ticked. One more tick must
  // give two, so the earlier choice has to outlive the sign-in.
  school.fail('api-infoGather/term/termToStudentsByClassId', { code: 2001 })
  await app.tap('2班')
  await app.signInAgain()
  await app.shows(pages.recipients)
  for (const name of ['许沐阳', '确认']) await app.tap(name)
  await app.sees('选中学生2人')
  await app.tap('发布')
  await app.toast('发布成功')
  expect(school.calls(publish)[0]!.fields).toMatchObject({
    title: '晨读',
    content: '读一首诗',
    type: '5',
    see: '2',
    resubmitType: '1',
    weeks: '2,3',
    startTime: '2026-09-08',
    endTime: '2026-09-14',
    identityList: ['S20001', 'S20003'],
  })
})
