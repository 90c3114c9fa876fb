/*
 * Walks through the pages for leaves, reports and forgotten punches on a phone, and compares the
 * screen with the records in `school`. The tests share that object with the service: they plant
 * requests in it, change them behind the app's back, and read `commits`, where the newest comes
 * first. `school.fail` prepares how a coming call to a path goes wrong, so it has to stand before
 * the tap that sends the call. Fields are reached by their titles through the helpers from
 * `steps`.
 */
import type { School } from '../../school/school'
import { expect, type Phone, test } from '../fixtures'
import { attach, choose, field, takeMoment } from './steps'

const apply = 'pages_manage/leave/leaveApplyIndex'
const subForm = 'pages_manage/leave/leaveOtherModelDetail'
const staffApply = 'pages_manage/teacherLeave/leaveApplyIndex'
const upload = 'api-public/upload'
const add = 'api-leave/Commit/AddLeaveCommit'
const doubt = '没有收到回应，可能已经成功，请核对后再试'

/** The next request arrives, but its answer doesn't, nor the one to the look for it. */
function loseLine(school: School): void {
  const list = 'api-leave/Commit/SelLeaveCommitList'
  school.fail(add, { lost: true })
  // Right before the request goes out, and then no more.
  school.fail(list, { delay: 1 })
  // Faults for one path are used up in the order they were set. The first look at the list is
  // merely late and still gets its answer; the second, which follows the lost answer, gets none.
  // In the reverse order the look before the request would fail instead.
  school.fail(list, { drop: true })
}

/** The list of one's own requests, down to its second page. */
async function scrollThrough(app: Phone, count: number) {
  // Works only for somebody with more than ten requests: the first page holds exactly 10 rows, and
  // the wheel then brings the rest. `count` is the total over both pages, not the size of the
  // second.
  await app.open(apply)
  await app.tap('已提交')
  const rows = app.top.getByRole('link')
  await expect(rows).toHaveCount(10)
  await rows.last().scrollIntoViewIfNeeded()
  await app.page.mouse.wheel(0, 2000)
  await expect(rows).toHaveCount(count)
  return rows
}

test('forms within a form are handed up, and nothing that was typed is lost', async ({ app, school }) => {
  await app.as(school.people.parentOfTwo, 1)
  await app.open(apply)
  await app.sees('林致远')
  await app.tap('事假')
  await app.tap('病假')
  await app.tap('发热')
  await app.tap('咳嗽')
  await takeMoment(app, '开始时间')
  // Sent too early on purpose: the starred description is still empty. The symptoms and the time
  // chosen before have to survive the refusal, as the answers compared at the end show.
  await app.tap('提交')
  await app.toast('请填写好带星的选项')
  await app.fill('病情说明', '夜里发烧')

  await app.tap(field(app, '就诊情况').getByText('请填写'))
  await app.shows(subForm)
  await app.fill('就诊医院', '市儿童医院')
  await takeMoment(app, '就诊时间')
  await app.tap('不需要')
  // A form within the form within the form. Each 确定 leads one level up, where the field then tells
  // that it has been filled in; nothing is filed before the 提交 of the outermost one.
  await app.tap(field(app, '用药登记').getByText('请填写'))
  await app.fill('药品名称', '布洛芬')
  await choose(app, '服用次数', '每日两次')
  await app.tap('确定')
  await expect(field(app, '用药登记')).toContainText('已填写')
  await app.tap('确定')
  await expect(field(app, '就诊情况')).toContainText('查看详情')
  await app.tap('提交')

  const rows = app.top.getByRole('link')
  await expect(rows.first()).toContainText('申请理由：夜里发烧')
  const leave = school.leave.commits[0]!
  // The empty objects match whatever answer stands there, but the list must have the same length,
  // so this also fixes the number of answers at six.
  expect(school.leave.answers(leave)).toMatchObject([
    { value: '发热、咳嗽' },
    { value: '夜里发烧' },
    {},
    {},
    {},
    {},
  ])
  // The links point outwards: an inner form names in `partOf` what it was filled in for. The
  // medicine is therefore found through the doctor's form, and that one through the leave.
  const doctor = school.leave.commits.find(({ partOf }) => partOf.includes(leave))!
  const medicine = school.leave.commits.find(({ partOf }) => partOf.includes(doctor))!
  expect([doctor.matter, medicine.matter]).toEqual(['市儿童医院', '布洛芬'])
})

test('a leave waits for its pictures; then the class teacher hears of it', async ({ app, school }) => {
  // The promise runs its callback at once, so `release` is the real one before anybody calls it.
  // Until then the first upload hangs.
  let release = () => {}
  const held = new Promise<void>(settled => (release = settled))
  // Bound, because the original is called below without its object, after the wrapper has taken
  // its place.
  const answer = school.answer.bind(school)
  let sent = 0
  school.answer = async asked => {
    if (asked.path === upload && ++sent === 1) await held
    return answer(asked)
  }
  await app.as(school.people.parentOfOne)
  await app.open(apply)
  await app.fill('请假事由', '看牙')
  await takeMoment(app, '开始时间')
  await attach(app, '附件', ['预约单.png', '病历.png'])
  // Both uploads have to be under way before the tap; the second is let through while the first is
  // held, so one finished picture must not be enough to send the form.
  await expect.poll(() => sent).toBe(2)
  // The cover keeps fingers off; whatever else gets through must not send the form either.
  await app.top.getByText('提交', { exact: true }).dispatchEvent('click')
  await app.toast('文件还在上传，请稍候')
  release()
  await expect(field(app, '附件').getByRole('listitem')).toHaveCount(2)
  await app.tap('提交')
  await app.toast('提交成功')

  const leave = school.leave.commits[0]!
  const names = school.leave.answers(leave).flatMap(({ listAtt }) => listAtt.map(({ fileName }) => fileName))
  // Sorted because the pictures may arrive in another order than they were chosen in. The expected
  // names stand in sorted order too.
  expect(names.sort()).toEqual(['病历.png', '预约单.png'])
  const [teacher] = school.people.classTeacher.identities()
  const pagePath = `/pages_manage/leave/leaveDetail?id=${leave.id}&isTeacher=1`
  expect(school.todos.of(teacher!)).toMatchObject([{ id: leave.id, type: 1, userName: '许沐阳', pagePath }])
  expect(school.messages.unread(teacher!)).toMatchObject([{ pagePath }])
})

test('a refused or broken submission keeps what was typed; a double tap files once', async ({
  app,
  school,
}) => {
  await app.as(school.people.parentOfOne)
  await app.open(apply)
  await app.fill('请假事由', '看牙')
  await takeMoment(app, '开始时间')
  const before = school.leave.commits.length

  // Two kinds of failure, one after the other: a refusal with the service's own words, and a
  // server error with the app's general ones. Neither adds a request, and the text stays in its
  // field.
  school.fail(add, { msg: '该时段已请假' })
  await app.tap('提交')
  await app.toast('该时段已请假')
  school.fail(add, { status: 500 })
  await app.tap('提交')
  await app.toast('网络或服务器出错')
  await expect(app.top.getByRole('textbox', { name: '请假事由' })).toHaveValue('看牙')
  expect(school.leave.commits).toHaveLength(before)

  // Also where the answer gets lost.
  school.fail(add, { lost: true })
  // Here only the answer to the filing is lost, and the list can still be asked. So the app can
  // find the request and report success, where `loseLine` would leave it in doubt. Two clicks add
  // one request.
  await app.top.getByRole('button', { name: '提交' }).dblclick()
  await app.toast('提交成功')
  await expect(app.top.getByRole('link').first()).toContainText('看牙')
  expect(school.leave.commits).toHaveLength(before + 1)
})

test('what has arrived without an answer is not filed again, neither changed nor as it was', async ({
  app,
  school,
}) => {
  const before = school.leave.commits.length
  // New requests go in at the front, so cutting `before` entries off the end leaves those of this
  // test: with 40 before and 42 now, the first 2. It needs at least one request to start with,
  // since a cut at -0 gives an empty list.
  const filed = () => school.leave.commits.slice(0, -before).map(({ matter }) => matter)
  await app.as(school.people.parentOfOne)
  await app.open(apply)
  await app.fill('请假事由', '发烧')
  await takeMoment(app, '开始时间')
  loseLine(school)
  await app.tap('提交')
  await app.toast(doubt)
  // A changed text could pass for a new request. The app has to find the earlier one first and say
  // so, and `filed` still holds the first wording alone.
  await app.fill('请假事由', '发烧，在家休息')
  await app.tap('提交')
  await app.toast('上次提交的内容已经成功，请核对后再提交')
  expect(filed()).toEqual(['发烧'])

  await app.tap('报备')
  await takeMoment(app, '返校时间')
  await app.tap('良好')
  // The same loss again, but this time the form is sent once more as it was. That counts as
  // success without a second filing: one leave and one report make 2.
  loseLine(school)
  await app.tap('提交')
  await app.toast(doubt)
  await app.tap('提交')
  await app.toast('提交成功')
  expect(filed()).toHaveLength(2)
})

test('a teacher who files for one student gets the form alone and is led back to the roll', async ({
  app,
  school,
}) => {
  const { studentId, userName } = school.directory.studentsIn(school.classes.grade3class1)[4]!
  await app.as(school.people.classTeacher)
  await app.open(apply, { student: { name: userName, id: studentId } })
  await expect(app.top.getByRole('tab')).toHaveCount(0)
  await app.sees(userName)
  await app.tap('事假')
  await app.tap('病假')
  await app.tap('发热')
  await app.fill('病情说明', '家长来电：发烧')
  await takeMoment(app, '开始时间')
  await app.tap(field(app, '就诊情况').getByText('请填写'))
  await app.fill('就诊医院', '市儿童医院')
  await takeMoment(app, '就诊时间')
  await app.tap('不需要')
  await app.tap('确定')
  await expect(field(app, '就诊情况')).toContainText('查看详情')
  await app.tap('提交')
  await app.toast('提交成功')
  await app.shows('pages/tab/index/index')
  // The leave stands before its inner form in the list, although the inner one was filled in
  // first.
  const [leave, doctor] = school.leave.commits
  expect(leave).toMatchObject({ student: { studentId }, matter: '家长来电：发烧' })
  expect(doctor!.partOf).toEqual([leave])

  // The whole class caught it: the same answers go out for another child.
  const student = school.directory.studentsIn(school.classes.grade3class1)[5]!
  const { applicant: by, model: form, results } = leave!
  // The answers still point to the doctor's form, which then belongs to two leaves. `partOf` is
  // read before `file` runs, so this passes only if the new leave is added to that same array.
  expect(doctor!.partOf).toContain(school.leave.file({ by, student, form, results }))
})

test('a leave ends on the day it starts until somebody says otherwise, and never before', async ({
  app,
  school,
}) => {
  await app.page.clock.setFixedTime('2027-03-05T10:00:00')
  await app.as(school.people.parentOfOne)
  await app.open(apply)
  await app.fill('请假事由', '去外婆家')
  const end = field(app, '结束时间')
  // Turns the year and nothing else; month, day and time stay where the wheels stand.
  const turnTo = async (title: string, year: string) => {
    await app.tap(field(app, title).getByRole('button'))
    await app.tap(app.page.getByRole('dialog').getByText(year, { exact: true }))
    await app.tap(app.page.getByRole('dialog').getByRole('button', { name: '确定' }))
  }
  await expect(end).toContainText('2027-03-05 18:00')
  // The end has not been touched yet, so it moves along with the start, from 2027-03-05 18:00 to
  // the same day of 2028.
  await turnTo('开始时间', '2028')
  await expect(end).toContainText('2028-03-05 18:00')

  // Sets the end by hand to 2027 while the start is still in 2028, which is refused on submission.
  // Once the start is back in 2027, the end keeps its 18:00.
  await turnTo('结束时间', '2027')
  await app.tap('提交')
  await app.toast('结束时间不能早于开始时间')
  await turnTo('开始时间', '2027')
  await expect(end).toContainText('2027-03-05 18:00')
})

test('requests come by their state and page by page; a reload never shows one twice', async ({
  app,
  school,
}) => {
  const [parent] = school.people.parentOfTwo.identities()
  // A function, because the requests have to be counted at the moment of each comparison and not
  // once at the beginning.
  const own = () => school.leave.commits.filter(commit => school.leave.isOwn(commit, parent!))
  const waiting = school.leave.file({ by: parent!, matter: '等候审批的一条' })
  await app.as(school.people.parentOfTwo)
  const rows = await scrollThrough(app, own().length)

  await app.tap('待审批')
  // The single row is the one filed above, so this relies on the parent having no other request
  // that waits.
  await expect(rows).toHaveCount(1)
  await expect(rows).toContainText(waiting.matter)
  await app.tap('审批拒绝')
  await expect(rows.first()).toContainText('驳回理由：')
  await expect(rows).toHaveCount(own().filter(({ status }) => status === 2).length)
})

test('a request that was opened shows its new state on return, and only that one is asked for', async ({
  app,
  school,
}) => {
  const [parent] = school.people.parentOfTwo.identities()
  const own = () => school.leave.commits.filter(commit => school.leave.isOwn(commit, parent!))
  // Index 11 is the twelfth request. With ten to a page it lies on page 2, which is the page the
  // app is expected to ask for on return.
  const leave = own()[11]!
  const list = 'api-leave/Commit/SelLeaveCommitList'
  await app.as(school.people.parentOfTwo)
  const rows = await scrollThrough(app, own().length)

  await app.tap(rows.nth(11))
  await app.shows('pages_manage/leave/leaveDetail')
  Object.assign(leave, { status: 2, reject: '请重新选择时间' })
  // Counted after the request was opened, so that the calls made for scrolling are left out and
  // the slice below holds what the return alone has caused.
  const asked = school.calls(list).length
  await app.back()
  await expect(rows.nth(11)).toContainText('驳回理由：请重新选择时间')
  expect(school.calls(list).slice(asked)).toMatchObject([{ fields: { page: '2' } }])

  // Somebody filed for the child meanwhile: at the service, another request stands in that place.
  await app.tap(rows.nth(11))
  await app.shows('pages_manage/leave/leaveDetail')
  // The new request pushes the opened one from place 11 to 12 at the service, while the phone
  // still shows it at 11. The row must be renewed by what it is and not by where it stands.
  school.leave.file({ by: parent!, matter: '新的一条' })
  leave.reject = '这两天有考试'
  await app.back()
  await expect(rows.nth(11)).toContainText('驳回理由：这两天有考试')
})

test('reports have forms of their own, and say how many are owed', async ({ app, school }) => {
  const [parent] = school.people.parentOfTwo.identities()
  const report = school.leave.models.find(({ kind }) => kind === 'report')!
  const leave = school.leave.file({ by: parent! })
  // Puts the leave by hand into the state of one that was agreed to and still owes a report; this
  // is the one that the tab counts.
  Object.assign(leave, { status: 1, reportFlag: 1, reportModelId: report.id, reportTitle: report.title })
  await app.as(school.people.parentOfTwo)
  await app.open(apply)
  await app.tap('报备')
  await app.sees('1条新消息')
  await app.sees('返校时间')
  await expect(app.top.getByText('审批流程')).toHaveCount(0)
})

test('staff make up for a forgotten punch and find it among the punches', async ({ app, school }) => {
  // On a Monday morning the last punch was Friday's.
  school.now = () => new Date('2026-09-07T07:50:00')
  // The phone has a clock of its own. Both must show the same morning, or page and service would
  // disagree about which punch came last.
  await app.page.clock.setFixedTime('2026-09-07T07:50:00')
  const form = school.staffLeave.model('忘记打卡')
  await app.as(school.people.subjectTeacher)
  await app.open(staffApply, { typeId: form.id, fixedFormwork: form.title })
  await app.sees('补卡申请')
  await expect(app.top.getByText('请假类型')).toHaveCount(0)
  await app.sees('第一级审批')
  const punch = '2026-09-04 17:00'
  await expect(field(app, '补卡时间')).toContainText(punch)
  await app.fill('补卡理由', '护送学生过马路')
  await app.tap('提交')
  await app.toast('提交成功')

  // The punch is kept as the start time, and there is no end to show: the row below must not speak
  // of one, while those under 请假类型 do.
  expect(school.staffLeave.commits[0]).toMatchObject({ modelType: 5, startTime: punch, status: 0 })
  const first = app.top.getByRole('link').first()
  await expect(first).toContainText(`补卡时间：${punch}`)
  await expect(first).not.toContainText('结束时间')
  await expect(app.top.getByRole('button', { name: '补卡类型' })).toHaveAttribute('aria-pressed', 'true')
  await app.tap(app.top.getByRole('button', { name: '请假类型' }))
  await expect(app.top.getByRole('link').filter({ hasText: '结束时间' }).first()).toBeVisible()
})

test('staff see both levels of approval, and the requests copied to them', async ({ app, school }) => {
  const [teacher] = school.people.subjectTeacher.identities()
  const { one, two, cc } = school.staffLeave.file({ by: teacher!, matter: '外出培训' })
  await app.as(school.people.subjectTeacher)
  await app.open(staffApply)
  for (const { userName } of [...one, ...two, ...cc]) await app.sees(userName)
  await app.sees('第二级审批')

  // A second phone, so that the first stays signed in as the teacher while somebody who gets a
  // copy looks for the request.
  const copied = await app.another()
  await copied.as(school.directory.staffMember(cc[0]!.id)!.account)
  await copied.open(staffApply)
  await copied.tap('抄送列表')
  await expect(copied.top.getByRole('link').first()).toContainText('外出培训')
})

test('a punch is made up for, and the records come by state and lead to the request', async ({
  app,
  school,
}) => {
  const [teacher] = school.people.subjectTeacher.identities()
  const waiting = school.staffLeave.file({ by: teacher!, form: '忘记打卡' })
  await app.as(school.people.subjectTeacher)
  await app.open('pages_manage/reissueCard/leaveApplyIndex')
  await app.tap(field(app, '补卡时间').getByRole('button'))
  await app.tap(app.page.getByRole('option').first())
  await app.fill('补卡理由', '手机没电')
  await app.tap('提交')
  const rows = app.top.getByRole('link')
  await expect(rows).toHaveCount(10)
  await expect(rows.first()).toContainText('手机没电')
  await app.tap('待审批')
  // Two wait: the one just sent and the one filed at the start. The newest comes first, so the
  // last row is the older one, whose details are opened next.
  await expect(rows).toHaveCount(2)
  await app.tap(rows.last())
  await app.shows('pages_manage/teacherLeave/leaveDetail')
  await app.sees(waiting.matter)
})

test('a half-written leave outlives a look at another type, and a sign-in that ends', async ({
  app,
  school,
}) => {
  await app.as(school.people.parentOfOne)
  await app.open(apply)
  await app.fill('请假事由', '看牙')
  await takeMoment(app, '开始时间')
  await attach(app, '附件', ['预约单.png'])
  await expect(field(app, '附件').getByRole('listitem')).toHaveCount(1)
  const turnTo = async (from: string, to: string) => {
    await app.tap(from)
    await app.tap(app.page.getByRole('option', { name: to }))
  }
  await turnTo('事假', '病假')
  await app.fill('病情说明', '夜里发烧')
  await turnTo('病假', '事假')
  await expect(app.top.getByRole('textbox', { name: '请假事由' })).toHaveValue('看牙')
  await expect(field(app, '附件').getByRole('listitem')).toHaveCount(1)

  // This code makes the app ask for a new sign-in instead of showing a refusal. The form has to
  // come back with its text and its one picture, and is sent by another tap.
  school.fail(add, { code: 2001 })
  await app.tap('提交')
  await app.signInAgain()
  await app.shows(apply)
  await app.tap('提交')
  await expect(app.top.getByRole('link').first()).toContainText('看牙')
  expect(school.leave.answers(school.leave.commits[0]!).flatMap(({ listAtt }) => listAtt)).toHaveLength(1)

  // The next one begins empty, and the other form is still there.
  await app.tap('请假')
  await expect(app.top.getByRole('textbox', { name: '请假事由' })).toHaveValue('')
  await turnTo('事假', '病假')
  await expect(app.top.getByRole('textbox', { name: '病情说明' })).toHaveValue('夜里发烧')
  // The leave has been filed, but the text in the other form has not, and that is enough to hold
  // the user back.
  await app.back()
  await app.toast('当前有修改的内容未提交')
})

test('a look at another tab keeps the form; a failed one shows no form of the other kind', async ({
  app,
  school,
}) => {
  await app.as(school.people.parentOfOne)
  await app.open(apply)
  await app.fill('请假事由', '看牙')
  await app.tap('已提交')
  await expect(app.top.getByRole('link').first()).toBeVisible()
  await app.tap('请假')
  await expect(app.top.getByRole('textbox', { name: '请假事由' })).toHaveValue('看牙')

  school.fail('api-leave/Model/SelLeaveType', { status: 500 })
  await app.tap('报备')
  await app.sees('网络或服务器出错')
  // The form for leaves was on the screen a moment ago. If it stayed under the tab for reports, it
  // could be filled in and sent as the wrong kind.
  await expect(app.top.getByRole('button', { name: '提交' })).toHaveCount(0)
  await app.tap('重新加载')
  await app.sees('返校时间')

  school.fail('api-leave/Model/SelLeaveType', { code: 2001 })
  await app.tap('请假')
  await app.signInAgain()
  const reason = app.top.getByRole('textbox', { name: '请假事由' })
  await expect(reason).toHaveValue('看牙')
  // As it was when it came.
  await reason.fill('')
  // Something was typed and taken out again, so nothing differs from the start and the way back is
  // free. The app goes by the content and not by whether a field was ever touched.
  await app.back()
  await app.shows('pages/tab/index/index')
})

test('a report that is owed is settled wherever its form is filled in', async ({ app, school }) => {
  const { leave, leaveDecisions } = school
  const [by] = school.people.parentOfTwo.identities()
  const agreed = leave.file({ by: by!, matter: '看望外婆' })
  const [teacher] = school.people.classTeacher.identities()
  leaveDecisions.decide(leave, agreed, teacher!, { status: 1, report: true })
  await app.as(school.people.parentOfTwo)
  await app.open(apply)
  await app.tap('报备')
  await app.sees('1条新消息')
  // Counted by kind, since the parent may have older reports. One more is expected after two taps
  // on 提交, because the first report had arrived without an answer.
  const reports = leave.commits.filter(({ modelType }) => modelType === 2).length
  await takeMoment(app, '返校时间')
  await app.tap('良好')
  loseLine(school)
  await app.tap('提交')
  await app.toast(doubt)
  await app.tap('提交')
  await expect(app.top.getByRole('link').first()).toContainText('已提交报备')
  expect(leave.commits.filter(({ modelType }) => modelType === 2)).toHaveLength(reports + 1)
  // The leave names the report that settled it. The newest request is that report, so the repeated
  // tap must not have put another in front of it.
  expect(agreed).toMatchObject({ reportId: leave.commits[0]!.id, reportType: 0 })
})
