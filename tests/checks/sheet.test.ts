/*
 * Plays a class's morning and noon check on the phone, from the proposed lists through moves and
 * drafts to the report and its corrections. Most tests begin with open(), which fixes the time,
 * marks the class as present and shows the sheet; then they move children and compare the head of
 * the page with what the school has kept. A move saves a draft through save, and the report goes
 * out through submit, so tests make these fail, hang or meet another phone's changes. The class
 * has 36 children, and present plus leave and absence has to add up to that.
 */
import type { CheckSheet } from '../../school/checks/checks'
import type { School } from '../../school/school'
import { expect, type Phone, test } from '../fixtures'
import { touch } from '../frame/hands'
import { attach, field } from '../leave/steps'

const sheet = 'pages_manage/examine/examineDetails'
const records = 'pages_manage/examine/examineIndex'
const submit = 'api-inspect/submitToday'
const save = 'api-inspect/setSessions'

/** Phone and school agree on the time. */
async function at(app: Phone, school: School, time: string) {
  // Both clocks have to move together, because the half of the day decides which check is due. A
  // fixed time stops the date on the phone, while its timers go on running.
  school.now = () => new Date(time)
  await app.page.clock.setFixedTime(time)
}

/** On a day on which everybody came in time. */
async function open(app: Phone, school: School) {
  // The offset pins the moment down, so it does not shift with the time zone of the machine.
  await at(app, school, '2027-03-04T08:10:00+08:00')
  // Without marks in the roll the starting lists would not be known. A test that wants somebody
  // missing overwrites a mark afterwards and opens the sheet again.
  for (const student of school.directory.studentsIn(school.classes.grade3class1)) {
    school.roll.mark(student, '2027-03-04', 1, 'present')
  }
  await app.as(school.people.classTeacher)
  await app.open(sheet)
}

/** "应到36 实到35 …", as the head of the page counts. */
const counts = (app: Phone) =>
  app.top
    .locator('.counter')
    .allTextContents()
    .then(texts => texts.map(text => text.replace(/(\d+)人(.+)/, '$2$1')).join(' '))
/**
 * The bracket is part of the pattern, so the section must begin with exactly this name followed by
 * its count.
 */
const panel = (app: Phone, name: string) =>
  app.top.locator('section', { hasText: new RegExp(`^${name}\\(`) }).first()
const unfold = (app: Phone, name: string) => app.tap(panel(app, name).getByRole('button').first())
const tick = (within: ReturnType<typeof panel>, name: string) => within.getByRole('checkbox', { name }).tap()

/** The moment that the wheels stand on; they lie over the form. */
async function takeMoment(app: Phone, title: string) {
  await app.tap(field(app, title).getByRole('button'))
  // The form under the wheels can have a 确定 of its own, so the last button is taken, which is that
  // of the wheels.
  await app.tap(app.page.getByRole('dialog').getByRole('button', { name: '确定' }).last())
}

const picker = (app: Phone) => app.page.getByRole('dialog', { name: '选择学生' })

/** What the service keeps of the check that is due, by name. */
function reported(school: School) {
  const { report } = school.checks.current(school.classes.grade3class1)
  const names = (ids: number[] = []) => ids.map(id => school.directory.student(id)?.userName).join(' ')
  // Cut to the minute, as in "2027-03-04 08:10", the form in which leaves are given their times
  // here.
  const now = school.time().slice(0, 16)
  // Before anything is reported this gives the missing report itself, not an object with empty
  // names. The personal list is not translated, so tests compare it with student ids.
  return (
    report && {
      ...report,
      late: names(report.late),
      absent: names(report.absent),
      sick: names(report.sick),
      /** Of those who are ill. */
      answers: report.sick.map(id => school.leaveRecords.ofStudent(id, now)?.results),
    }
  )
}

test('a check left in the middle is found again, reported and corrected; noon goes on from there', async ({
  app,
  school,
}) => {
  await open(app, school)
  await unfold(app, '缺勤')
  const absent = panel(app, '缺勤')
  await tick(absent, '林知夏')
  await tick(absent, '魏乐瑶')
  await app.tap('移到缺勤')
  await unfold(app, '迟到')
  await app.tap('添加迟到学生')
  await tick(picker(app), '许沐阳')
  await app.tap('确认')
  // Two of 36 are absent, which leaves 34. The late child is among those 34, so being late does
  // not lower the number.
  const left = '应到36 实到34 迟到1 事假0 病假0 缺勤2'
  // counts() reads the page once without waiting and turns a text such as "34人实到" into "实到34", so
  // it has to be polled until the move shows.
  await expect.poll(() => counts(app)).toBe(left)
  // Opening the sheet anew throws away what the page holds, so the lists below can only come from
  // the kept draft.
  await app.settles()

  await app.open(sheet)
  await expect.poll(() => counts(app)).toBe(left)
  await app.tap('晨检上报')
  await app.toast('上报成功')
  expect(reported(school)).toMatchObject({
    late: '许沐阳',
    absent: '林知夏 魏乐瑶',
    personal: [],
    answers: [],
  })

  // One of the absent comes after all.
  await expect(app.top.getByText('修改上报')).toBeVisible()
  await unfold(app, '迟到')
  await app.tap('添加迟到学生')
  await tick(picker(app), '林知夏')
  await app.tap('确认')
  // Nobody leaves with a correction that was not sent.
  await app.back()
  await app.toast(/未提交/)
  await app.tap('修改上报')
  await app.toast('修改成功')
  // 林知夏 was reported absent and is now late, so she has to vanish from absent in the same
  // correction.
  expect(reported(school)).toMatchObject({ late: '许沐阳 林知夏', absent: '魏乐瑶' })

  // Who has missed all morning is not thought to be there at noon, unless a teacher has seen her since.
  await at(app, school, '2027-03-04T12:30:00+08:00')
  await app.open(sheet)
  await expect(app.top.getByText('午检上报')).toBeVisible()
  // Noon starts from the morning's report: 魏乐瑶 is still missing, which makes 35, while the two who
  // were late count as there and are late no more.
  await expect.poll(() => counts(app)).toBe('应到36 实到35 迟到0 事假0 病假0 缺勤1')
  const missing = school.directory.students.find(({ userName }) => userName === '魏乐瑶')!
  // The mark belongs to lesson 2, after the morning check. Noon was neither changed nor reported
  // yet, so opening the sheet works out the proposal afresh and counts her in.
  school.roll.mark(missing, '2027-03-04', 2, 'present')
  await app.open(sheet)
  await expect.poll(() => counts(app)).toBe('应到36 实到36 迟到0 事假0 病假0 缺勤0')
})

test('whoever is missing in the roll or on leave is proposed so, at noon as in the morning', async ({
  app,
  school,
}) => {
  await open(app, school)
  // The test relies on the order of the class: the first child is 林知夏, who is picked by name
  // below, and the second is 许沐阳, who is marked absent.
  const [onLeave, child] = school.directory.studentsIn(school.classes.grade3class1)
  school.roll.mark(child!, '2027-03-04', 1, 'absent')
  // open() has shown the sheet before this mark was made, so it is loaded again.
  await app.open(sheet)
  await expect.poll(() => counts(app)).toBe('应到36 实到35 迟到0 事假0 病假0 缺勤1')
  await unfold(app, '请假')
  await app.tap('添加事假学生')
  await tick(picker(app), '林知夏')
  await app.tap('确认')
  await expect.poll(() => counts(app)).toContain('事假1')
  await app.tap('晨检上报')
  await app.toast('上报成功')
  expect(reported(school)).toMatchObject({ absent: '许沐阳', personal: [onLeave!.studentId] })

  await at(app, school, '2027-03-04T12:30:00+08:00')
  await app.open(sheet)
  // One on leave and one absent are taken over from the morning, so 36 becomes 34 without a tap.
  await expect.poll(() => counts(app)).toBe('应到36 实到34 迟到0 事假1 病假0 缺勤1')
  await app.tap('午检上报')
  await app.toast('上报成功')
  expect(reported(school)).toMatchObject({ absent: '许沐阳', personal: [onLeave!.studentId] })
  // The report does not end in the check: a child on personal leave at noon is shown as on leave
  // in the roll of lesson 2.
  expect(school.roll.of(onLeave!, '2027-03-04', 2).state).toBe('leave')
})

test('two phones do not wipe out what the other one has reported', async ({ app, school }) => {
  await open(app, school)
  const other = await app.another()
  await open(other, school)
  // Waiting for the count before tapping makes sure that the move has reached the page and is part
  // of what is sent.
  const report = async (phone: Phone, name: string, button: string) => {
    await unfold(phone, '缺勤')
    await tick(panel(phone, '缺勤'), name)
    await phone.tap('移到缺勤')
    await expect.poll(() => counts(phone)).toContain('缺勤1')
    await phone.tap(button)
  }
  await report(app, '林知夏', '晨检上报')
  await app.toast('上报成功')
  await other.tap('晨检上报')
  await other.toast('已有人上报，请核对名单后再修改')
  await expect.poll(() => counts(other)).toContain('缺勤1')
  // The second phone learned of the first report before sending its own, so only one report has
  // reached the service.
  expect(school.calls(submit)).toHaveLength(1)

  await test.step('a correction is done on top of the one that came first', async () => {
    await expect(app.top.getByText('修改上报')).toBeVisible()
    await unfold(other, '迟到')
    await other.tap('添加迟到学生')
    await tick(picker(other), '魏乐瑶')
    await other.tap('确认')
    await app.tap(panel(app, '缺勤').getByRole('checkbox', { name: '许沐阳' }))
    await app.tap('移到缺勤')
    await app.tap('修改上报')
    await app.toast('修改成功')
    // This correction was made on lists without 许沐阳's absence. The first tap only brings the lists
    // up to date, naming the child who changed and keeping the late 魏乐瑶; the second tap sends.
    await other.tap('修改上报')
    await other.toast('名单有变化（许沐阳：缺勤），请核对后再上报')
    await expect.poll(() => counts(other)).toContain('迟到1 事假0 病假0 缺勤2')
    await other.tap('修改上报')
    await other.toast('修改成功')
    // Both corrections are in the result, though they were made on different phones.
    expect(reported(school)).toMatchObject({ late: '魏乐瑶', absent: '林知夏 许沐阳' })
  })
})

test('what is found after a colleague has reported is not lost: it corrects the report', async ({
  app,
  school,
}) => {
  await open(app, school)
  const other = await app.another()
  await open(other, school)
  await app.tap('晨检上报')
  await app.toast('上报成功')
  await unfold(other, '缺勤')
  await tick(panel(other, '缺勤'), '林知夏')
  // The other phone still shows the check as unreported. Saving this move is what reveals the
  // colleague's report, and the move then stays on the page as a correction to be sent.
  await other.tap('移到缺勤')
  await other.toast('已有人上报，请核对名单后再修改')
  await expect.poll(() => counts(other)).toContain('缺勤1')
  await other.tap('修改上报')
  await other.toast('修改成功')
  expect(reported(school)).toMatchObject({ absent: '林知夏' })
})

test('two teachers at one check lose nothing of each other before it is reported', async ({
  app,
  school,
}) => {
  await open(app, school)
  const other = await app.another()
  await open(other, school)
  // The grade leader has to name the class in the address, whereas the class teacher opens the
  // sheet without it.
  await other.as(school.people.gradeLeader)
  await other.open(sheet, { classId: school.classes.grade3class1.classId })
  await unfold(app, '请假')
  await app.tap('添加病假学生')
  await tick(picker(app), '林知夏')
  await app.tap('病因填写')
  await app.tap('发热')
  await takeMoment(app, '开始时间')
  await app.fill('病情说明', '夜里发烧')
  await attach(app, '病历照片', ['体温.png'])
  await app.tap(app.page.getByRole('dialog', { name: '病假事项' }).getByRole('button', { name: '确定' }))
  await expect.poll(() => counts(app)).toContain('病假1')
  // The draft with the sick child has to be at the school before the other phone moves anybody, or
  // there would be nothing to merge.
  await expect.poll(() => school.calls(save)).toHaveLength(1)

  await unfold(other, '缺勤')
  await tick(panel(other, '缺勤'), '许沐阳')
  await other.tap('移到缺勤')
  // This phone has moved only one child, yet shows 34: the sick child came in from the colleague's
  // draft.
  await expect.poll(() => counts(other)).toBe('应到36 实到34 迟到0 事假0 病假1 缺勤1')
  // The first phone has not seen 许沐阳's absence, so it may not report yet and is told the name. It
  // leaves the reporting to the other one.
  await app.tap('晨检上报')
  await app.toast('名单有变化（许沐阳：缺勤），请核对后再上报')
  await other.tap('晨检上报')
  await other.toast('上报成功')
  const report = reported(school)!
  expect(report).toMatchObject({ sick: '林知夏', absent: '许沐阳' })
  // The answers were typed on one phone and reported from another, so they must have travelled
  // with the draft.
  expect(JSON.stringify(report.answers)).toContain('夜里发烧')

  // Her family finds it among its requests, with the colleague's picture, and reads whose word it is.
  await app.as(school.people.parentOfTwo)
  await app.open('pages_manage/leave/leaveApplyIndex')
  await app.tap('已提交')
  await app.tap(app.top.getByText('夜里发烧（晨检时登记）'))
  await app.sees('体温.png')
})

test('a check that is open at noon does not report the morning as the noon', async ({ app, school }) => {
  await open(app, school)
  await unfold(app, '缺勤')
  await tick(panel(app, '缺勤'), '林知夏')
  await app.tap('移到缺勤')
  await expect.poll(() => counts(app)).toContain('缺勤1')
  // The page stays open across noon, so it still offers the morning's button when the tap comes.
  await at(app, school, '2027-03-04T12:01:00+08:00')
  await app.tap('晨检上报')
  await app.toast('已到新的检查时段')
  // The absence belonged to a morning that was never reported, so it is not carried into the noon
  // lists.
  await expect.poll(() => counts(app)).toContain('缺勤0')
  expect(school.calls(submit)).toEqual([])
})

test('sick children get the answers that were given for them, also those whom a search hid', async ({
  app,
  school,
}) => {
  await open(app, school)
  await unfold(app, '请假')
  await app.tap('添加病假学生')
  await app.tap('病因填写')
  await app.toast('请选择需要请病假的学生')
  // What was told of one child is not left for the next.
  await tick(picker(app), '魏乐瑶')
  await app.tap('病因填写')
  await app.tap('发热')
  await app.fill('病情说明', '魏乐瑶发烧')
  // This closes only the form; the picker behind it keeps the ticked child and what was typed.
  await app.tap(app.page.locator('.van-popup__close-icon'))
  // It goes with "取消", but not by a slip.
  await app.back()
  await app.toast(/未提交/)
  await app.tap('取消')
  await app.tap('添加病假学生')
  await tick(picker(app), '林知夏')
  await app.fill('请输入姓名首字母', 'xmy')
  // The search now hides 林知夏, whose tick must hold nevertheless: both children are counted as sick
  // further down, 36 less 2.
  await expect(picker(app).getByRole('checkbox')).toHaveCount(1)
  await tick(picker(app), '许沐阳')
  await app.tap('病因填写')
  await app.tap('发热')
  await app.fill('病情说明', '夜里发烧')
  await app.tap('确定')
  // The starting time is still missing, so the form stays open with what has been typed.
  await app.toast('请填写好带星的选项')
  await takeMoment(app, '开始时间')

  // A form within the form: what was typed here is still there afterwards.
  await app.tap(field(app, '就诊情况').getByText('请填写'))
  await app.shows('pages_manage/leave/leaveOtherModelDetail')
  await app.fill('就诊医院', '市儿童医院')
  await takeMoment(app, '就诊时间')
  await app.tap('不需要')
  await app.tap('确定')
  await app.shows(sheet)
  // It comes a moment later, and would take the place of a quicker word.
  await app.toast('提交成功')
  await expect(field(app, '就诊情况')).toContainText('查看详情')
  await app.tap(app.page.getByRole('dialog', { name: '病假事项' }).getByRole('button', { name: '确定' }))
  await expect.poll(() => counts(app)).toBe('应到36 实到34 迟到0 事假0 病假2 缺勤0')

  // Her place on the sick list and her answers have to go together, otherwise the report would
  // carry answers for a child who is not sick.
  await app.tap('删除许沐阳')
  await expect.poll(() => counts(app)).toContain('病假1')
  await app.tap('晨检上报')
  await app.toast('上报成功')
  const report = reported(school)!
  expect(report.sick).toBe('林知夏')
  expect(report.answers).toHaveLength(1)
  expect(JSON.stringify(report.answers)).toContain('夜里发烧')
  // The start is the fixed time at which the wheels were confirmed. The end was not chosen in this
  // test, so 18:00 is filled in by itself.
  const reason = /林知夏：发热，夜里发烧，2027-03-04 08:10 至 2027-03-04 18:00/
  await expect(app.top.getByText(reason)).toBeVisible()

  // Whoever is ill until the evening is ill at noon, too.
  await at(app, school, '2027-03-04T12:30:00+08:00')
  await app.open(sheet)
  await expect.poll(() => counts(app)).toBe('应到36 实到35 迟到0 事假0 病假1 缺勤0')
  await app.tap('午检上报')
  await app.toast('上报成功')
  // The noon report has to repeat the morning's answers unchanged, without the form being filled
  // in again.
  expect(reported(school)!.answers).toEqual(report.answers)
})

test('what could not be saved or reported is still there', async ({ app, school }) => {
  await open(app, school)
  // A prepared failure is used up by one request, so the next attempt gets through.
  school.fail(save, { code: 0, msg: '服务繁忙' })
  await unfold(app, '缺勤')
  await tick(panel(app, '缺勤'), '林知夏')
  await app.tap('移到缺勤')
  await app.toast('服务繁忙')
  // The move exists only on the page after the failed save, so going back is held up. The way to
  // the records stays open, since back leads from there to this same sheet.
  await app.back()
  await app.toast(/未提交/)
  await app.tap('记录')
  await app.shows(records)
  await app.back()
  await app.shows(sheet)
  school.fail(submit, { code: 0, msg: '上报失败' })
  await app.tap('晨检上报')
  await app.toast('上报失败')
  // A failed report leaves the lists as they were, and a second tap is enough to send them.
  expect(await counts(app)).toContain('缺勤1')
  await app.tap('晨检上报')
  await app.toast('上报成功')
  expect(reported(school)).toMatchObject({ absent: '林知夏' })
})

test('a correction that was heard without an answer holds nobody', async ({ app, school }) => {
  await open(app, school)
  await app.tap('晨检上报')
  await expect(app.top.getByText('修改上报')).toBeVisible()
  await unfold(app, '缺勤')
  await tick(panel(app, '缺勤'), '林知夏')
  await app.tap('移到缺勤')
  // The draft's save has to be out before the requests for the form are counted, so that what
  // follows comes from the report.
  await expect.poll(() => school.calls(save)).toHaveLength(1)
  const forms = () => school.calls('api-inspect/SelLeaveCommitModel').length
  const before = forms()
  // The service carries out this request but its answer is lost, so the phone cannot know at first
  // whether the correction counts.
  school.fail(submit, { lost: true })
  await app.tap('修改上报')
  await app.toast('没有收到回应')
  // The page asks for it when it has seen how things stand.
  await expect.poll(forms).toBe(before + 2)
  await app.back()
  await app.shows('pages/tab/index/index')
})

test('a check that was begun goes on with what the school learns meanwhile', async ({ app, school }) => {
  await open(app, school)
  await unfold(app, '缺勤')
  await tick(panel(app, '缺勤'), '林知夏')
  await tick(panel(app, '缺勤'), '魏乐瑶')
  await app.tap('移到缺勤')
  // The changes below must come after the draft is kept, for the test is about a draft that has
  // grown older than the school's data.
  await expect.poll(() => school.calls(save)).toHaveLength(1)

  const { directory, classes, people } = school
  const child = (name: string) => directory.students.find(({ userName }) => userName === name)!
  const [by] = people.parentOfOne.identities()
  const times = { startTime: '2027-03-04 07:00', endTime: '2027-03-04 18:00' }
  const leave = school.leave.file({ by: by!, form: '病假', matter: '水痘', ...times })
  // Status and time are set by hand, so the leave stands as granted without a teacher acting in
  // the app.
  Object.assign(leave, { status: 1, commitTime: '2027-03-04 06:50' })
  school.roll.mark(child('万梓豪'), '2027-03-04', 1, 'late')
  for (const name of ['魏乐瑶', '宋星宇']) directory.release(child(name))
  directory.enrol(child('顾书瑶'), classes.grade3class1)

  await app.tap('晨检上报')
  await app.toast(/名单有变化.*许沐阳：病假/)
  // Two children left and one joined, 36 - 2 + 1 = 35. 林知夏 is absent and 许沐阳 sick, which leaves 33
  // with the late child among them; 魏乐瑶 was absent in the draft but has left.
  await expect.poll(() => counts(app)).toBe('应到35 实到33 迟到1 事假0 病假1 缺勤1')
  // The first tap sent nothing and only showed what had changed; this one reports the lists as
  // they now stand.
  await app.tap('晨检上报')
  await app.toast('上报成功')
  expect(reported(school)).toMatchObject({ absent: '林知夏', sick: '许沐阳', late: '万梓豪' })
})

test('nobody waits for the draft, and what is moved meanwhile is kept with it', async ({ app, school }) => {
  await open(app, school)
  await unfold(app, '缺勤')
  const absent = panel(app, '缺勤')
  await tick(absent, '林知夏')
  // The save hangs for a second and a half, and the second child is ticked and moved in that time.
  school.fail(save, { delay: 1500 })
  await app.tap('移到缺勤')
  await expect.poll(() => counts(app)).toContain('缺勤1')
  const next = absent.getByRole('checkbox', { name: '许沐阳' })
  await touch(app, next)
  await expect(next).toBeChecked()
  await app.tap('移到缺勤')
  const kept = () => String(school.calls(save).at(-1)?.fields.result)
  // Neither gap in the pattern can cross a closing bracket, so both children must stand in the one
  // absent list of the latest save, in the order in which they were moved.
  await expect.poll(kept).toMatch(/"notStudentList":\[[^\]]*林知夏[^\]]*许沐阳/)
  await expect(app.page.getByText('缓存中')).toHaveCount(0)
  // Loading the sheet again proves that the later save is the one that lasted: both children are
  // still absent.
  await app.open(sheet)
  await expect.poll(() => counts(app)).toContain('缺勤2')
})

test('a draft that does not come is asked for again before anything is written over it', async ({
  app,
  school,
}) => {
  await open(app, school)
  await unfold(app, '缺勤')
  await tick(panel(app, '缺勤'), '林知夏')
  await app.tap('移到缺勤')
  await expect.poll(() => school.calls(save)).toHaveLength(1)
  // The draft is known to be at the school, so only fetching it fails. Going on with the proposed
  // lists could overwrite the absence it holds.
  school.fail('api-inspect/getSessions', { code: 0, msg: '服务繁忙' })
  await app.open(sheet)
  await app.sees('服务繁忙，没能取回未上报的名单')
  await app.tap('重新获取')
  await expect.poll(() => counts(app)).toContain('缺勤1')

  // Whoever has turned up is no longer ticked as missing.
  await unfold(app, '缺勤')
  await tick(panel(app, '缺勤'), '林知夏')
  await app.tap('移到实到')
  await expect.poll(() => counts(app)).toContain('缺勤0')
  // The locator is looked up anew at each use, so the same constant serves for the checks before
  // and after the moves.
  const ticked = panel(app, '缺勤').getByRole('checkbox', { checked: true })
  await expect(ticked).toHaveCount(0)

  // Nor does the next arrow carry along who was ticked before somebody went on leave.
  await tick(panel(app, '缺勤'), '魏乐瑶')
  await expect(ticked).toHaveCount(1)
  await unfold(app, '请假')
  await app.tap('添加事假学生')
  await tick(picker(app), '许沐阳')
  await app.tap('确认')
  await expect.poll(() => counts(app)).toContain('事假1')
  // 许沐阳 went on leave, but it is 魏乐瑶's tick that is gone: a change through the picker clears the
  // ticks in the panel as well.
  await expect(ticked).toHaveCount(0)
})

test('earlier checks are read, the current one can be corrected from the records', async ({
  app,
  school,
}) => {
  await open(app, school)
  const { grade3class1 } = school.classes
  const isOfMorning = ({ schoolClass, half }: CheckSheet) => schoolClass === grade3class1 && half === 1
  const [missing] = school.directory.studentsIn(grade3class1)
  // The mark goes on the day of the first morning sheet found for this class, an earlier one. It
  // has to be the second row of the records below, where her name is looked for.
  school.roll.mark(missing!, school.checks.sheets.find(isOfMorning)!.day, 1, 'absent')
  await app.tap('晨检上报')
  await expect(app.top.getByText('修改上报')).toBeVisible()
  await app.tap('记录')
  const rows = app.top.locator('.paged-list button.card')
  await expect(rows.first()).toContainText('2027-03-04 三年级1班晨检')
  await app.tap('筛选')
  await app.tap('午检')
  await expect(rows.first()).toContainText('午检')
  await app.tap('晨检')
  await app.tap('本日')
  // Only this morning's check is from today, so one row proves that both filters work together.
  await expect(rows).toHaveCount(1)
  await app.tap('自定义')
  // Changing to a range of one's own keeps the day chosen before as both its ends, and the morning
  // filter is still sent along.
  await expect
    .poll(() => school.calls('api-inspect/selInspectList').at(-1)?.fields)
    .toEqual({
      amType: '0',
      startTime: '2027-03-04',
      endTime: '2027-03-04',
    })
  await app.tap(app.page.getByRole('group', { name: '时间' }).getByText('全部'))
  await app.back()
  await rows.first().tap()
  // From the records the current check can be corrected like any other way in, but it offers no
  // second link to the records.
  await expect(app.top.getByText('修改上报')).toBeVisible()
  await expect(app.top.getByText('记录', { exact: true })).toHaveCount(0)
  await app.back()
  await rows.nth(1).tap()
  await expect(app.top.getByText(/^迟到（\d+）$/)).toBeVisible()
  await expect(app.top.locator('section', { hasText: /^缺勤/ })).toContainText(missing!.userName)
  // The earlier check names the absent child but has no button to correct it.
  await expect(app.top.getByText('修改上报')).toHaveCount(0)
})

test('nobody reads or reports the check of a class that is not theirs', async ({ app, school }) => {
  await open(app, school)
  const other = school.checks.sheets.find(({ schoolClass }) => schoolClass === school.classes.grade1class1)!
  // Opening by the id of a sheet must be refused just as opening by class is below.
  await app.open(sheet, { id: other.id })
  await app.sees('只能查看自己负责的班级')
  await app.as(school.people.parentOfTwo)
  // This parent has a child in the class, which still gives no right to read its check.
  await app.open(sheet, { classId: school.classes.grade3class1.classId })
  await app.sees('只能查看自己负责的班级')
})

test('a leave that the parents have got stands in the check, and is reported with it', async ({
  app,
  school,
}) => {
  await open(app, school)
  const [parent] = school.people.parentOfOne.identities()
  const times = { startTime: '2027-03-04 07:00', endTime: '2027-03-04 18:00' }
  const leave = school.leave.file({ by: parent!, form: '病假', matter: '水痘', ...times })
  // The leave counts as granted before the sheet is opened again, and its hours from 07:00 to
  // 18:00 cover the check at 08:10.
  Object.assign(leave, { status: 1, commitTime: '2027-03-04 06:50' })
  await app.open(sheet)
  await expect.poll(() => counts(app)).toBe('应到36 实到35 迟到0 事假0 病假1 缺勤0')
  await unfold(app, '请假')
  const reason = '许沐阳：发热，水痘，2027-03-04 07:00 至 2027-03-04 18:00'
  await app.sees(reason)
  await app.tap('晨检上报')
  await app.toast('上报成功')
  expect(reported(school)).toMatchObject({ sick: '许沐阳' })
  await app.tap('删除许沐阳')
  // Taking the child off the sick list after the report removes the line with the reason too, so
  // nothing is shown about somebody no longer listed.
  await expect(app.top.getByText(reason)).toHaveCount(0)
})
