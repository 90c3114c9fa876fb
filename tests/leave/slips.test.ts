/*
 * Follows leave slips between the one who applies and the one who decides, usually on the phone's
 * screen and in `school.leaveSlips` at once. The first test runs for children and for staff from
 * one table, as both kinds share their steps and differ in folder, people and book. The others
 * plant a slip, a time or a failure and check what the form or the list makes of it.
 */
import { expect, type Phone, test } from '../fixtures'

/**
 * The literal types from `as const` let these words serve as keys of `school.people` and
 * `school.leaveSlips`, so a misspelt one fails in the type check.
 */
const families = [
  {
    name: 'of a child',
    folder: 'leave',
    applicant: 'parentOfTwo',
    approver: 'classTeacher',
    book: 'students',
  },
  {
    name: 'of staff',
    folder: 'teacherLeave',
    applicant: 'classTeacher',
    approver: 'gradeLeader',
    book: 'staff',
  },
] as const

const rows = (app: Phone) => app.top.getByRole('link')

for (const { name, folder, applicant, approver, book } of families) {
  test(`a leave slip ${name} is filed, refused with a word, written anew and passed`, async ({
    app,
    school,
  }) => {
    const approving = await app.another()
    await app.as(school.people[applicant])
    await approving.as(school.people[approver])

    await app.open(`pages_manage/${folder}/patriarch/patindex`)
    await app.toast('刷新成功')
    await app.tap('填写请假条')
    await app.tap('立即提交')
    await app.toast('请选择请假类型')
    // Two fields show 请选择 at first, hence `first()`. Once the type is chosen only one is left, and
    // the next tap needs no such choice.
    await app.tap(app.top.getByText('请选择', { exact: true }).first())
    await app.tap(app.page.getByRole('option', { name: '病假' }))
    await app.tap(app.top.getByText('请选择', { exact: true }))
    await app.tap(app.page.getByRole('option', { name: '宿舍请假' }))
    await app.sees('（当前类别默认请假到次日00:00）')
    await expect(app.top.getByText('开始时间')).toHaveCount(0)
    await app.fill('请假原因', '发烧')
    const prefix = folder === 'leave' ? 'api-leave' : 'api-teacher/leave'
    school.fail(`${prefix}/insertStudentLeaveRecord`, { msg: '该时段已请假' })
    await app.tap('立即提交')
    await app.toast('该时段已请假')
    // The slip is stored although its answer is lost. A single row afterwards shows that the app
    // took it for filed and did not send it twice.
    school.fail(`${prefix}/insertStudentLeaveRecord`, { lost: true })
    await app.tap('立即提交')
    await expect(rows(app)).toHaveCount(1)
    const slip = school.leaveSlips[book].slips[0]!
    expect(slip).toMatchObject({ leaveType: 1, normalLeave: 2, title: '发烧', status: 1 })

    await approving.open(`pages_manage/${folder}/teacher/leaveindex`)
    // The grade leader's page opens on another class than the one the applicant's slip is found
    // under, so the class has to be changed first.
    if (folder === 'teacherLeave') {
      await approving.tap(approving.top.getByRole('button', { name: '三年级2班', exact: true }))
      await approving.tap(approving.page.getByRole('option', { name: '三年级1班' }))
    }
    await approving.tap(rows(approving).filter({ hasText: '审批中' }))
    // A refusal needs a reason: the first 确定 is turned down, and the slip stays undecided until
    // something has been written.
    await approving.tap('不通过')
    await approving.tap('确定')
    await approving.toast('请输入审批意见')
    await approving.fill('输入内容...', '请改为正常请假')
    await approving.tap('确定')
    await approving.toast('审批成功')
    await expect(rows(approving).filter({ hasText: '审批中' })).toHaveCount(0)

    await app.tap('审批拒绝')
    await app.tap(rows(app).first())
    await app.sees('请改为正常请假')
    await app.tap('重新申请')
    await app.tap('宿舍请假')
    await app.tap(app.page.getByRole('option', { name: '正常请假' }))
    await app.tap(app.top.locator('.picker-field').first())
    await app.tap(app.page.getByRole('dialog').getByRole('button', { name: '确定' }))
    await app.tap('立即提交')
    await app.shows(`pages_manage/${folder}/patriarch/patindex`)
    // `slip` is still the object from the first filing. Writing it anew changes it in place:
    // `normalLeave` goes from 2 to 1, and the status is back at 1, waiting for a decision.
    expect(slip).toMatchObject({ normalLeave: 1, status: 1 })

    await approving.open(`pages_manage/${folder}/teacher/leavedetails`, { id: slip.id })
    await approving.tap('通过')
    await approving.toast('审批成功')
    expect(slip.status).toBe(2)
    const [approverThere] = school.people[approver].identities()
    expect(school.messages.unread(approverThere!)).toEqual([])
  })
}

test('a slip that the other parent has written anew is not taken for one’s own', async ({ app, school }) => {
  const { parentOfOne } = school.people
  const [by] = parentOfOne.identities()
  const times = { leaveStartTime: '2027-03-05 08:00', leaveEndTime: '2027-03-05 12:00' }
  const slip = school.leaveSlips.students.file({ by: by!, title: '看牙', ...times })
  slip.status = 3
  await app.as(parentOfOne)
  await app.open('pages_manage/leave/patriarch/modification', { leaveid: slip.id })
  await app.fill('请假原因', '看牙，下午返校')
  // The other parent's change comes after the form was opened. It leaves the slip waiting with
  // status 1, just as one's own success would, so only the differing title can tell the two apart.
  Object.assign(slip, { title: '看牙，请假一天', status: 1 })
  // Dropped, so this parent's version never gets to the service. The second tap does, and is
  // refused because the slip is waiting again.
  school.fail('api-leave/updateStatusByContinue', { drop: true })
  await app.tap('立即提交')
  await app.toast('没有收到回应，可能已经成功，请核对后再试')
  await app.tap('立即提交')
  await app.toast('该假条不能重新申请')
})

test('a leave cannot begin after its end, and ends an hour after its start at the earliest', async ({
  app,
  school,
}) => {
  await app.page.clock.setFixedTime('2027-03-04T08:10:00+08:00')
  await app.as(school.people.parentOfTwo)
  await app.open('pages_manage/leave/patriarch/increasepage')
  const [start, end] = [app.top.getByText('请选择开始时间'), app.top.getByText('请选择结束时间')]
  const confirm = () => app.tap(app.page.getByRole('dialog').getByRole('button', { name: '确定' }))
  await app.tap(start)
  await confirm()
  // The wheels are confirmed untouched. The start takes the current 08:10, and the end offers the
  // earliest time allowed, an hour later: 09:10.
  await app.sees('2027-03-04 08:10')
  await app.tap(end)
  await confirm()
  await app.sees('2027-03-04 09:10')

  // The start moves behind the end: it stays where it was.
  await app.page.clock.setFixedTime('2027-03-04T10:00:00+08:00')
  // The field now bears its time as its name; the locators from above look for the empty field's
  // text and would find nothing.
  await app.tap(app.top.getByRole('button', { name: '2027-03-04 08:10' }))
  await app.page.getByRole('dialog').getByText('09', { exact: true }).first().tap()
  await confirm()
  await app.toast('开始时间不能大于结束时间')
  await app.sees('2027-03-04 08:10')
})

test('slips of another state or class that do not come leave none of the former in their place', async ({
  app,
  school,
}) => {
  const own = 'api-leave/selectStatus'
  await app.as(school.people.parentOfTwo)
  await app.open('pages_manage/leave/patriarch/patindex')
  await app.tap('审批通过')
  await expect(rows(app)).toHaveCount(2)
  school.fail(own, { status: 500 })
  await app.tap('审批拒绝')
  await app.toast('刷新失败')
  // Both states have two slips, so a count of 2 could not tell old rows from new ones. It takes
  // the empty list in between to show that the passed slips are gone.
  await expect(rows(app)).toHaveCount(0)
  await app.tap('重新加载')
  await expect(rows(app)).toHaveCount(2)
  // A mere refresh that fails takes nothing away.
  school.fail(own, { status: 500 })
  // The tab is already the chosen one, so this tap merely loads the same slips again, and the rows
  // on the screen remain true.
  await app.tap(app.top.getByRole('tab', { name: '审批拒绝' }))
  await app.toast('刷新失败')
  await expect(rows(app)).toHaveCount(2)

  await app.as(school.people.gradeLeader)
  await app.open('pages_manage/teacherLeave/teacher/leaveindex')
  const choose = async (from: string, to: string) => {
    await app.tap(app.top.getByRole('button', { name: from, exact: true }))
    await app.tap(app.page.getByRole('option', { name: to }))
  }
  await choose('三年级2班', '三年级1班')
  await app.settles()
  await expect(rows(app).first()).toBeVisible()
  // Set after the first change of class has settled, so that the failure meets the second change
  // and not a call still under way.
  school.fail('api-teacher/leave/teacherlookUpstudentLeave', { status: 500 })
  await choose('三年级1班', '三年级2班')
  await app.sees('加载失败')
  await expect(rows(app)).toHaveCount(0)
})
