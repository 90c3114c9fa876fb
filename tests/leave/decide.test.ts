/*
 * Takes leave requests of pupils and staff from filing to verdict, with several phones working
 * against one `school`. Many tests put a request straight into `school.leave` or
 * `school.staffLeave` with `file`, and some also decide it through `leaveDecisions`, so that they
 * can start in the middle of a case and do the rest on the pages. `file` returns the live record:
 * what a phone does later is read from that same object. In `status`, 0 is waiting, 1 agreed, 2
 * refused and 3 withdrawn.
 */
import type { School } from '../../school/school'
import { expect, type Phone, test } from '../fixtures'
import { pull } from '../frame/hands'
import { attach, field, takeMoment } from './steps'

const home = 'pages/tab/index/index'
const apply = 'pages_manage/leave/leaveApplyIndex'
const detail = 'pages_manage/leave/leaveDetail'
const approval = 'pages_manage/leave/leaveApprovalIndex'
const staffDetail = 'pages_manage/teacherLeave/leaveDetail'
const staffApproval = 'pages_manage/teacherLeave/leaveApprovalIndex'
/**
 * Despite its name this address takes approvals as well as withdrawals, so `school.fail` on it can
 * disturb either.
 */
const revoke = 'api-leave/Commit/SelLeaveCommitRevoke'

/**
 * Without `exact` a name matches as part of a longer one: `提交` would also find `未提交` and `立即提交`.
 */
const button = (app: Phone, name: string) => app.top.getByRole('button', { name, exact: true })
const rows = (app: Phone) => app.top.getByRole('article')
/** Follows a message before its banner is gone again. */
const follow = (app: Phone, title: string) =>
  app.page.getByRole('alert').getByText(title).dispatchEvent('click')

/**
 * Gives the first identity of an account. For `parentOfTwo` that is the elder child; a test that
 * needs the younger one calls `identities()` itself.
 */
function someone(school: School, name: keyof School['people']) {
  return school.people[name].identities()[0]!
}

test('a leave goes from filing to the accepted report on three phones', async ({ app, school }) => {
  const teacher = await app.another()
  const leader = await app.another()
  await teacher.as(school.people.classTeacher)
  await leader.as(school.people.gradeLeader)
  // The staff phones stand ready at home before the parent files, because the banners are followed
  // as they arrive.
  for (const phone of [teacher, leader]) {
    await phone.open(home)
    await phone.sees('消息中心')
  }
  await app.as(school.people.parentOfTwo)
  await app.open(apply)
  await app.fill('请假事由', '看望外婆')
  await takeMoment(app, '开始时间')
  await attach(app, '附件', ['车票.png', '行程.png'])
  await expect(field(app, '附件').getByRole('listitem')).toHaveCount(2)
  await app.tap('提交')

  await follow(teacher, '请假审批')
  await teacher.shows(detail)
  await expect(teacher.top.getByRole('listitem').filter({ hasText: '.png' })).toHaveCount(2)
  // This switch asks for a report on the return to school. It is why the parent is offered `立即提交`
  // below and why `reportFlag` ends as 1.
  await teacher.tap(teacher.top.getByRole('switch'))
  await teacher.tap('通过')

  // Both banners come from the same approval, so they are followed side by side; taking one after
  // the other could miss the second.
  await Promise.all([follow(leader, '请假抄送'), follow(app, '申请已同意')])
  await leader.sees('林知夏的事假')
  await expect(button(leader, '未提交')).toBeVisible()
  await expect(button(leader, '通过')).toHaveCount(0)

  await app.shows(detail)
  await app.tap('立即提交')
  await takeMoment(app, '返校时间')
  await app.tap('良好')
  await app.tap('提交')
  await app.sees('已提交一份报备')
  await app.back()
  await app.shows(apply)

  // This time by the to-do walk.
  await teacher.reload()
  await teacher.sees('您还有1条事项待处理，是否前往处理？')
  await teacher.tap('立即处理')
  await teacher.sees('林知夏的返校报备')
  await expect(teacher.top.getByRole('switch')).toHaveCount(0)
  await teacher.tap('通过')

  await follow(app, '申请已同意')
  await teacher.shows(home)
  await app.shows(detail)
  await app.tap(button(app, '查看报备'))
  await app.sees('林知夏的事假返校报备')
  await app.sees('良好')
  // The newest filing stands first in `commits`, so index 0 is the report and index 1 the leave.
  // The leave's `reportType` mirrors the status of its report: 0 while it waits, 1 once agreed, 3
  // once withdrawn.
  expect(school.leave.commits[1]).toMatchObject({ status: 1, reportFlag: 1, reportType: 1 })
  expect(school.todos.of(someone(school, 'classTeacher'))).toEqual([])
})

test('a refused report is read with its reason and filed again; a waiting one can be withdrawn', async ({
  app,
  school,
}) => {
  const { leave, leaveDecisions } = school
  const teacher = someone(school, 'classTeacher')
  const by = someone(school, 'parentOfTwo')
  const agreed = leave.file({ by, matter: '看望外婆' })
  // The order matters: the leave is agreed with `report: true` first, and then a report is filed
  // against it through `reportOf` and refused. The parent thus starts with a refusal to read.
  leaveDecisions.decide(leave, agreed, teacher, { status: 1, report: true })
  const report = leave.file({ by, form: '返校报备', reportOf: agreed })
  leaveDecisions.decide(leave, report, teacher, { status: 2, reject: '请写明返校时间' })

  await app.as(school.people.parentOfTwo)
  await app.open(apply)
  await app.tap('报备')
  await app.tap(app.top.getByRole('button', { name: '1条新消息' }))
  await app.sees('驳回理由：请写明返校时间')
  await app.tap('重新填写')
  await app.sees('林知夏的事假返校报备')
  await app.sees('请写明返校时间')
  await app.tap('重新填写')
  await app.tap('提交')
  await app.toast('请填写好带星的选项')
  await takeMoment(app, '返校时间')
  await app.tap('仍有不适')
  await app.tap('提交')
  await app.shows('pages_manage/leave/leaveReportMsgList')
  await app.sees('没有更多数据')
  // Filing again makes a new record instead of reviving the refused one: `reportId` now points to
  // the newest commit, and `reportType` is back at 0.
  expect(agreed).toMatchObject({ reportId: leave.commits[0]!.id, reportType: 0 })

  // An old link still leads to the leave: what is withdrawn is its report.
  await app.open(detail, { id: agreed.id, isLeaveReport: 1 })
  await app.tap('撤销')
  await app.shows(home)
  // The agreed leave keeps its 1, while the report and the leave's note of it both turn to 3.
  expect([agreed.status, agreed.reportType, leave.commits[0]!.status]).toEqual([1, 3, 3])
})

test('who withdraws a request is back at the list, which shows it', async ({ app, school }) => {
  const commit = school.leave.file({ by: someone(school, 'parentOfOne'), matter: '看牙' })
  await app.as(school.people.parentOfOne)
  await app.open(apply)
  await app.tap('已提交')
  await app.tap(app.top.getByRole('link').first())
  await app.shows(detail)
  // The failure strikes one call. The first withdrawal meets it and stays on the page, and the
  // second tap goes through.
  school.fail(revoke, { msg: '系统繁忙' })
  await app.tap('撤销')
  await app.toast('系统繁忙')
  await app.tap('撤销')
  await app.shows(apply)
  await expect(app.top.getByRole('link').first()).toContainText('已撤销')
  expect(commit.status).toBe(3)
  expect(school.todos.of(someone(school, 'classTeacher'))).toEqual([])
})

test('who reads a leave in the roll of a class can take back only what they have filed', async ({
  app,
  school,
}) => {
  const { classTeacher, head, parentOfOne } = school.people
  const { leave } = school
  const student = school.directory.student(someone(school, 'parentOfOne').id)
  const byParent = leave.file({ by: someone(school, 'parentOfOne'), matter: '看牙' })
  // Filed by the teacher for the same child as the parent's request, so the two differ in who
  // filed them and not in whose leave they are.
  const byTeacher = leave.file({ by: someone(school, 'classTeacher'), student, matter: '发烧' })
  // The last column counts the withdraw buttons. Staff get one for what they filed themselves, but
  // the parent also gets one for the teacher's filing, since it concerns their own child.
  for (const [reader, { id, matter }, offers] of [
    [head, byParent, 0],
    [classTeacher, byParent, 0],
    [classTeacher, byTeacher, 1],
    [parentOfOne, byTeacher, 1],
  ] as const) {
    await app.as(reader)
    await app.open(detail, { id, isTeacher: 0 })
    // Waiting for the matter proves that the request has loaded; otherwise a count of 0 would also
    // hold on a page that is still empty.
    await app.sees(matter)
    await expect(button(app, '撤销')).toHaveCount(offers)
  }
})

test('a report that somebody else has just filed leaves nothing to lose', async ({ app, school }) => {
  const { leave, leaveDecisions } = school
  const by = someone(school, 'parentOfOne')
  const agreed = leave.file({ by, matter: '看望外婆' })
  leaveDecisions.decide(leave, agreed, someone(school, 'classTeacher'), { status: 1, report: true })
  await app.as(school.people.parentOfOne)
  await app.open(detail, { id: agreed.id, isLeaveReport: 1 })
  await takeMoment(app, '返校时间')
  await app.tap('良好')
  // Filed behind the open form, so the phone still believes that a report is due when it submits.
  leave.file({ by, form: '返校报备', reportOf: agreed })
  await app.tap('提交')
  await app.toast('报备已提交')
  await app.sees('家中有事')
  // One step back is enough: the answers typed into the overtaken form must not raise the warning
  // about unsent changes.
  await app.back()
  await app.shows(home)
})

test('nobody reads or withdraws the leave of a child that is not theirs, whatever the address says', async ({
  app,
  school,
}) => {
  const commit = school.leave.file({ by: someone(school, 'parentOfTwo'), matter: '看牙' })
  await app.as(school.people.parentOfOne)
  for (const isTeacher of [0, 1, 2]) {
    await app.open(detail, { id: commit.id, isTeacher })
    // Opening the page asks the service once, so for `isTeacher` 0, 1 and 2 the calls so far must
    // be 1, 2 and 3. Together with the end of the loading text this keeps the checks for absence
    // from passing too early.
    await expect.poll(() => school.calls('api-leave/Commit/SelLeaveCommitOne').length).toBe(isTeacher + 1)
    await expect(app.page.getByText('加载中')).toHaveCount(0)
    await expect(app.top.getByText('看牙')).toHaveCount(0)
    await expect(app.top.getByRole('button', { name: /撤销|通过|驳回/ })).toHaveCount(0)
  }
  // Borrows the headers of this parent's own call to ask the service directly, without the
  // buttons. The answer must be `code: 0` for all three verdicts, and the request must stay at 0.
  const { headers } = school.calls('api-leave/Commit/SelLeaveCommitOne')[0]!
  for (const status of ['1', '2', '3']) {
    const entries = Object.entries({ id: String(commit.id), status, reject: '不行' })
    expect(await school.answer({ path: revoke, entries, headers })).toMatchObject({ code: 0 })
  }
  expect(commit.status).toBe(0)
})

test('a leave of the other child says whose it is and leads back; one that did not come can be asked for again', async ({
  app,
  school,
}) => {
  const [elder, younger] = school.people.parentOfTwo.identities()
  // The parent is signed in as the elder child, so a request of the younger one belongs to the
  // account but not to the identity in use.
  const commit = school.leave.file({ by: younger!, matter: '看牙' })
  await app.as(school.people.parentOfTwo)
  await app.open(detail, { id: commit.id })
  await app.sees(`请先切换到“${younger!.currentName}”`)
  await app.tap('返回上一页')
  await app.shows(home)

  const own = school.leave.file({ by: elder!, matter: '看望外婆' })
  school.fail('api-leave/Commit/SelLeaveCommitOne', { status: 500 })
  await app.open(detail, { id: own.id })
  await app.sees('网络或服务器出错')
  await app.tap('重新加载')
  await app.sees('看望外婆')
})

test('ten approvals down a long list skip none', async ({ app, school }) => {
  const by = someone(school, 'parentOfTwo')
  // With 27 requests and 8 rows at first, the list has to fetch more while rows are being taken
  // out of it, which is where one could be skipped.
  const all = Array.from({ length: 27 }, (_, n) => school.leave.file({ by, matter: `第${n + 1}条` }))
  await app.as(school.people.classTeacher)
  await app.open(approval)
  await expect(rows(app)).toHaveCount(8)

  // The row index `(count * 3) % 5` runs 3, 1, 4, 2, 0 and then repeats, so the ten taps hit each
  // of the first five rows twice.
  for (let count = 1; count <= 10; count++) {
    // Sometimes the first, sometimes one further down.
    await app.tap(
      rows(app)
        .nth((count * 3) % 5)
        .getByRole('button', { name: '同意' }),
    )
    // Waits for the verdict to reach the record before the next tap, so that approvals do not
    // overlap.
    await expect.poll(() => all.filter(({ status }) => status === 1).length).toBe(count)
  }
  const left = all.filter(({ status }) => status === 0).map(({ matter }) => matter)
  // Scrolls to the bottom again and again until the 17 remaining rows are there. The short inner
  // timeout gives way quickly to the next scroll.
  await expect(async () => {
    await app.top.locator('.page-body').evaluate(body => body.scrollTo(0, body.scrollHeight))
    await expect(rows(app)).toHaveCount(left.length, { timeout: 1000 })
  }).toPass()
  // The right total could still hide one request shown twice and another lost, so each remaining
  // one is counted by itself.
  for (const matter of left) await expect(rows(app).filter({ hasText: `：${matter}` })).toHaveCount(1)
})

test('a refusal from the list needs a reason; a waiting report is decided in its leave’s row', async ({
  app,
  school,
}) => {
  const { leave, leaveDecisions } = school
  const by = someone(school, 'parentOfTwo')
  const agreed = leave.file({ by, matter: '看望外婆' })
  leaveDecisions.decide(leave, agreed, someone(school, 'classTeacher'), { status: 1, report: true })
  const report = leave.file({ by, form: '返校报备', reportOf: agreed })
  const trip = leave.file({ by, matter: '去旅行' })

  await app.as(school.people.classTeacher)
  await app.open(approval)
  await app.tap(rows(app).filter({ hasText: '去旅行' }).getByRole('button', { name: '驳回' }))
  await app.fill('请输入驳回理由...', '  ')
  await app.tap('确定')
  await app.toast('请填写驳回理由')
  await app.fill('请输入驳回理由...', '当天有测验')
  await app.tap('确定')
  await expect(rows(app)).toHaveCount(1)
  expect(trip).toMatchObject({ status: 2, reject: '当天有测验' })

  // The leave itself is long agreed; its row is among the waiting ones because of the report.
  // Agreeing here sets the report's `status` and the leave's `reportType`.
  await expect(rows(app)).toContainText('报备已提交')
  await app.tap('同意')
  await app.sees('没有更多数据')
  expect([report.status, agreed.reportType]).toEqual([1, 1])

  await app.tap('已处理')
  await app.tap('审批拒绝')
  await expect(rows(app).first()).toContainText('驳回理由：当天有测验')
  await app.tap('本日')
  await expect(rows(app)).toHaveCount(1)
  await app.fill('请输入', '外婆')
  await app.sees('没有更多数据')
  // The search is added to the filter chosen before: status 2 still goes along with the title. The
  // leave for 外婆 was agreed, so nothing is found.
  expect(school.calls('api-leave/Commit/SelLeaveCommitList').at(-1)!.fields).toMatchObject({
    title: '外婆',
    status: '2',
    isType: '1',
    type: '2',
  })
})

test('a staff leave passes two levels; refused at the second it reads as refused everywhere', async ({
  app,
  school,
}) => {
  const { staffLeave } = school
  const by = someone(school, 'subjectTeacher')
  const trip = staffLeave.file({ by, form: '事假', matter: '送孩子报到' })
  const move = staffLeave.file({ by, form: '事假', matter: '搬家' })
  // Whoever of a level is asked first need not be the one who decides.
  trip.one.unshift(someone(school, 'classTeacher'))
  const head = await app.another()
  await head.as(school.people.head)
  await head.open(staffApproval)
  // Both requests are already filed, yet the head has nothing to decide: the second level is asked
  // once the first has agreed.
  await head.sees('没有更多数据')

  await app.as(school.people.gradeLeader)
  await app.open(staffApproval)
  await expect(rows(app)).toHaveCount(2)
  await app.tap(rows(app).filter({ hasText: '搬家' }).getByRole('button', { name: '同意' }))
  await expect(rows(app)).toHaveCount(1)
  await app.tap(rows(app).getByText('送孩子报到'))
  await app.shows(staffDetail)
  await app.tap('通过')
  await app.sees('已同意')
  await expect(button(app, '通过')).toHaveCount(0)
  await app.back()
  await expect(app.top.getByRole('tab', { name: '已处理' })).toHaveAttribute('aria-selected', 'true')

  // The head's list was loaded while it was still empty; tapping the tab brings the two requests
  // agreed since then.
  await head.tap('待审批')
  await expect(rows(head)).toHaveCount(2)
  await head.tap(rows(head).filter({ hasText: '送孩子报到' }).getByRole('button', { name: '同意' }))
  await expect(rows(head)).toHaveCount(1)
  await head.tap(rows(head).getByText('搬家'))
  await head.fill('驳回理由：', '当天有公开课')
  await head.tap('驳回')
  await head.sees('已驳回')
  // `status` holds the verdict of the first level and `status2` that of the second. The move
  // stands at 1 and 2, so a view that read `status` alone would call it agreed; the steps below
  // check that list and page say refused.
  expect([trip, move]).toMatchObject([
    { status: 1, status2: 1 },
    { status: 1, status2: 2, reject: '当天有公开课' },
  ])

  await app.as(school.people.subjectTeacher)
  await app.open(staffDetail, { id: move.id })
  await expect(app.top.locator('header').getByText('已驳回')).toBeVisible()
  await app.sees('当天有公开课')
  await app.sees('第二级审批')
  await app.open('pages_manage/teacherLeave/leaveApplyIndex')
  await app.tap('申请记录')
  const own = (matter: string) => app.top.getByRole('link').filter({ hasText: matter }).first()
  await expect(own('搬家')).toContainText('已驳回')
  await expect(own('送孩子报到')).toContainText('已同意')

  await app.tap(own('送孩子报到'))
  const verdicts = app.top.locator('.verdict')
  await expect(verdicts).toHaveCount(2)
  const [first, second] = await verdicts.evaluateAll(signs => signs.map(sign => sign.innerHTML))
  expect(first, 'Both levels bear the same sign').toBe(second)
})

test('where one level decides, its word is the last', async ({ app, school }) => {
  const { staffLeave } = school
  const leave = staffLeave.file({ by: someone(school, 'subjectTeacher'), form: '病假', matter: '感冒' })
  // Written straight onto the record: an agreement and an approver of the first level, with
  // nothing set for a second. List and page must read this as agreed and not as half decided.
  Object.assign(leave, { status: 1, approveName: leave.one[0]!.userName })
  await app.as(school.people.subjectTeacher)
  await app.open('pages_manage/teacherLeave/leaveApplyIndex')
  await app.tap('申请记录')
  const row = app.top.getByRole('link').filter({ hasText: '感冒' }).first()
  await expect(row).toContainText('已同意')
  await app.tap(row)
  await app.shows(staffDetail)
  await expect(app.top.locator('header').getByText('已同意')).toBeVisible()
})

test('what an approver has set stays while a more urgent request is decided', async ({ app, school }) => {
  const by = someone(school, 'parentOfTwo')
  const trip = school.leave.file({ by, matter: '看望外婆' })
  await app.as(school.people.classTeacher)
  await app.open(detail, { id: trip.id, isTeacher: 1 })
  await app.tap(app.top.getByRole('switch'))
  await app.fill('驳回理由：', '请写明行程')
  // A single step back only brings the warning, so the page with the unsent switch and reason
  // stays open beneath the next request.
  await app.back()
  await app.toast('当前有修改的内容未提交')
  school.leave.file({ by, matter: '看牙' })
  await follow(app, '请假审批')
  await app.sees('看牙')
  await app.tap('通过')
  await app.sees('看望外婆')
  // The third call means that the page has asked again after the return. Approving after it shows
  // that the refresh did not reset the switch, as `reportFlag` must still become 1.
  await expect.poll(() => school.calls('api-leave/Model/SelLeaveType').length).toBe(3)
  await app.tap('通过')
  await expect.poll(() => trip).toMatchObject({ status: 1, reportFlag: 1 })
})

test('two approvers at the same moment end with one decision and a clear word for the other', async ({
  app,
  school,
}) => {
  const commit = school.staffLeave.file({ by: someone(school, 'subjectTeacher'), form: '忘记打卡' })
  // Takes the first two approvers of the same level, either of whom may decide alone.
  const [one, other] = commit.one.map(({ telephone }) => school.directory.account(telephone)!)
  const second = await app.another()
  await app.as(one!)
  await second.as(other!)
  for (const phone of [app, second]) {
    await phone.open(staffDetail, { id: commit.id, isTeacher: 1, isListJump: 1 })
    await phone.sees('补卡理由')
  }
  await second.fill('驳回理由：', '请先说明情况')
  // Either tap may win, so nothing below assumes an order: `approveName` tells who was first, and
  // the other phone must get the message.
  await Promise.all([app.tap('通过'), second.tap('驳回')])

  await expect.poll(() => commit.status).not.toBe(0)
  const loser = commit.approveName === one!.userName ? second : app
  await loser.toast(`该申请已由${commit.approveName}审批`)
  // The loser must leave no trace: if the approval won, the reason typed on the second phone may
  // not end up on the record.
  expect(commit.reject).toBe(commit.status === 2 ? '请先说明情况' : '')
})

test('where a colleague has decided, or the request was withdrawn, home offers what is left', async ({
  app,
  school,
}) => {
  const { staffLeave, leaveDecisions } = school
  const by = someone(school, 'subjectTeacher')
  // The walk from home starts with the request filed last, so 送孩子报到 comes up first and 外出培训 is the
  // one left over.
  const [last, withdrawn, decided] = ['外出培训', '搬家', '送孩子报到'].map(matter =>
    staffLeave.file({ by, form: '事假', matter }),
  )
  await app.as(school.people.gradeLeader)
  await app.open(staffApproval)
  await app.page.evaluate(() => localStorage.removeItem('backlogshow'))
  await app.back()
  await app.tap('立即处理')
  await app.sees('送孩子报到')
  // Decided by somebody else while the page is open, so the tap on `通过` comes too late. With the
  // second request withdrawn as well, one of three remains for home to announce.
  leaveDecisions.decide(staffLeave, decided!, decided!.one[0]!, { status: 1 })
  await app.tap('通过')
  await app.toast(/^该申请已由.*审批$/)
  await expect(button(app, '通过')).toHaveCount(0)
  leaveDecisions.withdraw(staffLeave, withdrawn!, by)
  await app.back()
  await app.sees('您还有1条事项待处理，是否前往处理？')
  await app.tap('立即处理')
  await app.sees('外出培训')
  await app.tap('通过')
  await app.shows(home)
  expect(last!.status).toBe(1)
})

test('whoever leaves while a decision is on its way learns how it ended, and the list shows it', async ({
  app,
  school,
}) => {
  const trip = school.leave.file({ by: someone(school, 'parentOfOne'), matter: '看牙' })
  await app.as(school.people.classTeacher)
  await app.open(approval)
  await app.tap(rows(app).getByText('看牙'))
  await app.shows(detail)
  // Holds the answer back for 2.5 seconds, long enough for both steps back and for the list to be
  // seen with its row still there.
  school.fail(revoke, { delay: 2500 })
  // Listening starts together with the tap; begun afterwards, it could miss the request and wait
  // in vain.
  await Promise.all([app.page.waitForRequest(`**/${revoke}`), app.tap('通过')])
  await app.back()
  await app.toast('正在处理，再按一次退出')
  await app.back()
  await app.shows(approval)
  await expect(rows(app)).toHaveCount(1)
  await app.toast('已同意')
  await expect(rows(app)).toHaveCount(0)
  expect(trip.status).toBe(1)
})

test('a decision from a message leaves the form below as it was written', async ({ app, school }) => {
  const form = 'pages_manage/teacherLeave/leaveApplyIndex'
  await app.as(school.people.gradeLeader)
  await app.open(form)
  await app.fill('请假事由', '送孩子报到')
  const trip = school.staffLeave.file({ by: someone(school, 'subjectTeacher'), form: '病假', matter: '感冒' })
  await follow(app, '请假审批')
  await app.shows(staffDetail)
  await app.tap('通过')
  await app.shows(form)
  await expect(app.top.getByRole('textbox', { name: '请假事由' })).toHaveValue('送孩子报到')
  expect(trip.status).toBe(1)
})

test('requests are found although the classes did not come, and a failure says so', async ({
  app,
  school,
}) => {
  school.leave.file({ by: someone(school, 'parentOfOne'), matter: '看牙' })
  await app.as(school.people.classTeacher)
  school.fail('api-leave/Commit/SelTeacherClass', { status: 500 })
  await app.open(approval)
  await app.sees('看牙')
  await pull(app, rows(app).first())
  await app.sees('三年级2班')
  // Lets the refresh finish before the next failure is set, so that no request still running can
  // use it up.
  await app.settles()
  school.fail('api-leave/Commit/SelLeaveCommitList', { status: 500 })
  await app.open(approval)
  await app.tap('重新加载')
  await app.sees('看牙')
})

test('what the service leaves out of a request reads as nothing', async ({ app, school }) => {
  const { id } = school.leave.file({ by: someone(school, 'parentOfOne'), matter: '看牙' })
  // Keeps the real method, bound to its object, before it is replaced below; calling
  // `school.answer` from inside the replacement would go round in circles.
  const answer = school.answer.bind(school)
  const kept = ['id', 'status', 'modelType', 'fixedFormwork']
  // Blanks all but four fields of a row, nested values included. It builds a new object, so the
  // stored request stays whole and just the answer is bare.
  const bare = (row: object) =>
    Object.fromEntries(Object.entries(row).map(([name, value]) => [name, kept.includes(name) ? value : null]))
  school.answer = async asked => {
    const told = await answer(asked)
    if (/SelLeaveCommit(List|One)$/.test(asked.path))
      told.data = Array.isArray(told.data) ? told.data.map(bare) : bare(told.data as object)
    return told
  }
  await app.as(school.people.classTeacher)
  await app.open(approval)
  await expect(rows(app)).toContainText('事假')
  await expect(app.top).not.toContainText('null')
  await app.open(detail, { id, isTeacher: 1 })
  await expect(button(app, '通过')).toBeVisible()
  await expect(app.top).not.toContainText('null')
})

test('staff requests always find somebody else who decides', async ({ school }) => {
  for (const { applicant, one, two, model } of [
    ...school.directory
      .staffIn({})
      .flatMap(by =>
        ['事假', '病假', '公出', '忘记打卡'].map(form => school.staffLeave.record({ by, form })),
      ),
  ]) {
    // `every` also holds for an empty list, so a school without a head counts here too. In both
    // cases the applicant may be among the approvers, but the first level must still not be empty.
    const isOnlyHead = school.directory
      .holders('head', { schoolId: applicant.schoolId })
      .every(({ id }) => id === applicant.id)
    expect(one.length, `${applicant.userName}的${model.title}`).toBeGreaterThan(0)
    if (!isOnlyHead) expect([...one, ...two].map(({ id }) => id)).not.toContain(applicant.id)
  }
})
