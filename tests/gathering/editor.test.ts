/*
 * Writes, publishes, copies and changes forms in the editor, and compares what the screen says
 * with what the school has recorded. Questions are filled in through addQuestion and card, which
 * counts cards from one in the order shown. Failures are set per path with school.fail just before
 * the tap that meets them; a dropped request never counts as published, while a lost one has been
 * carried out without its answer arriving. Later tests change the school's records while the
 * editor is open, so there the form must be loaded first.
 */
import { addDays } from '../../src/common/utils/dates'
import { expect, test } from '../attendance/school-day'
import { show } from '../frame/hands'
import { addQuestion, card, publishForm } from './forms'

const creation = 'pages_task/informationGathering/creation'
const collection = 'pages_task/informationGathering/collection'
const editor = `${creation}/Createfeedback`

// A minute that is picked as the present one has begun by then.
test.use({ time: '2026-09-08T10:30:30' })

test('a form with every kind of question goes to one class and two single people', async ({
  app,
  school,
}) => {
  await app.as(school.people.classTeacher)
  await app.open(`${collection}/collectionlist`, { type: 1, menuId: 2158 })
  await app.tap('添加')
  await app.tap('自定义发布')
  await app.shows(editor)
  // Publishing is tried at every stage, so the missing parts are named one after another: the
  // title, then a question, then a second option for the single choice.
  await app.tap('发布')
  await app.toast('请填写标题')
  await app.fill('请输入任务标题', '周五去博物馆 & "A#B"')
  await app.tap('发布')
  await app.toast('请添加填表项（至少一个）')
  await addQuestion(app, '文本', '带什么?')
  await addQuestion(app, '数字', '几个人')
  await addQuestion(app, '单选', '去不去', ['去'])
  await app.tap('发布')
  await app.toast('单选选项至少2项')
  await app.tap('添加选项')
  await card(app, 3).getByPlaceholder('选项2').fill('不去')
  await addQuestion(app, '多选', '时间', ['上午', '下午', '都可以'])
  await addQuestion(app, '图片', '回执')
  await addQuestion(app, '视频', '预告')
  // A question starts out required and without further answers. These taps give the first one
  // isAdd 1 and the second one required 0, as the recorded contents show below.
  await app.tap(card(app, 1).getByRole('checkbox', { name: '增加' }))
  await app.tap(card(app, 2).getByRole('checkbox', { name: '必填' }))
  await app.tap(card(app, 2).getByText('添加标题说明'))
  await card(app, 2).getByPlaceholder('请填写标题说明').fill('含孩子')

  await app.tap('选择人员')
  await app.tap('三年级')
  await app.tap('选择1班')
  // Opens the class, where the tap on 选择1班 took a whole one. From here two children are chosen
  // singly: one by name and whoever comes last in the list.
  await app.tap('2班')
  await app.tap('顾书瑶')
  await app.tap(app.top.getByRole('checkbox').last())
  await app.tap('确认')
  // Counts the two who were chosen one by one, not the children of the class that was taken whole.
  await app.sees('选中学生2人')
  await app.tap('发布')
  await app.shows(`${collection}/submitCase`)
  await app.sees('周五去博物馆 & "A#B"')

  const [term] = school.terms.terms
  const inClass = school.directory.studentsIn(school.classes.grade3class1).length
  // Everybody in the first class and the two single children, with nobody counted twice.
  expect(term!.recipients).toHaveLength(inClass + 2)
  // Compares just the fields that are named, and the order and number of the questions.
  expect(term!.contents).toMatchObject([
    { number: 1, title: '带什么?', type: 1, isAdd: 1, required: 1 },
    { number: 2, title: '几个人', type: 2, required: 0, description: '含孩子' },
    { number: 3, options: ['去', '不去'] },
    { number: 4, options: ['上午', '下午', '都可以'] },
    { type: 5 },
    { type: 6 },
  ])
  const [parent] = school.people.parentOfOne.identities()
  // Looks in the parent's own list of things to do, so the form has arrived and not merely been
  // stored.
  expect(school.todos.of(parent!)).toContainEqual(expect.objectContaining({ id: term!.id, type: 3 }))
  // Going back skips the editor and the list, so a published form is not left open behind the
  // result.
  await app.back()
  await app.shows('pages/tab/index/index')
})

test('questions change places with their neighbours and are numbered anew', async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  await app.open(editor, { type: 1 })
  for (const title of ['甲', '乙', '丙']) await addQuestion(app, '文本', title)
  // 甲, 乙, 丙 become 乙, 甲, 丙. The first card then has no way up and the last no way down.
  await app.tap(card(app, 1).getByLabel('下移'))
  await expect(card(app, 1).getByPlaceholder('请输入标题')).toHaveValue('乙')
  await expect(card(app, 1).getByLabel('上移')).toHaveCount(0)
  await expect(card(app, 3).getByLabel('下移')).toHaveCount(0)
  // The second card is 甲 after the move. With it gone, 丙 moves up and is numbered two.
  await app.tap(card(app, 2).getByText('删除', { exact: true }))
  await app.sees('确定删除该填表项吗？')
  await app.tap('确定')
  await expect(card(app, 2).getByPlaceholder('请输入标题')).toHaveValue('丙')
  await expect(card(app, 3)).toHaveCount(0)

  // Nothing that was written is lost by one tap too many.
  await app.back()
  await app.toast(/再按一次退出/)
  await app.shows(editor)
})

test('a form that could not be published stays as it was, and goes out once', async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  await app.open(editor, { type: 1 })
  await app.fill('请输入任务标题', '明天的午餐')
  await addQuestion(app, '文本', '想吃什么')
  const path = 'api-infoGather/term/addTerm'
  // Two failures in a row, a refusal and a dropped request; after both the form must still be
  // there to publish.
  school.fail(path, { code: 2001, msg: '登录已过期' })
  await app.tap('发布')
  await app.toast('登录已过期')
  school.fail(path, { drop: true })
  await app.tap('发布')
  await app.toast('没有收到回应，可能已经成功，请核对后再试')
  await app.shows(editor)
  // Half a second leaves the request open while the second click of the double click comes.
  school.fail(path, { delay: 500 })
  const publish = app.page.getByRole('button', { name: '发布', exact: true })
  await publish.dblclick({ delay: 20 })
  await app.shows(`${collection}/submitCase`)
  // Counted in the school's records: the failed attempts and the double click have left one form
  // between them.
  expect(school.terms.terms.filter(({ name }) => name === '明天的午餐')).toHaveLength(1)
  const [sent] = school.calls(path)
  expect(sent!.fields).toMatchObject({ type: 1, scheduled: 0, loop: 0, loopDay: 0, timeLimit: 1 })
  // With scheduled 0 the start is left out of the request altogether.
  expect(sent!.fields).not.toHaveProperty('startDateTime')
})

test('a form whose answer gets lost is found, and an older one of the same name is none', async ({
  app,
  school,
}) => {
  const [publisher] = school.people.classTeacher.identities()
  const toClassIds = [school.classes.grade3class1.classId]
  // An older form of the same name and publisher, which a careless search after a missing answer
  // would take for the new one.
  school.terms.publish({ publisher: publisher!, name: '明天的午餐', toClassIds })
  const published = () => school.terms.terms.filter(({ name }) => name === '明天的午餐')
  await app.as(school.people.classTeacher)
  await app.open(editor, { type: 1 })
  await app.fill('请输入任务标题', '明天的午餐')
  await addQuestion(app, '文本', '想吃什么')
  school.fail('api-infoGather/term/addTerm', { drop: true })
  await app.tap('发布')
  await app.toast('没有收到回应，可能已经成功，请核对后再试')
  // The dropped request stored nothing. The phone must say that it does not know, although a form
  // of this name exists.
  expect(published()).toHaveLength(1)
  // To the phone this looks like the attempt before, but the form has been stored. It has to be
  // found and shown as a success, which makes two of the name.
  school.fail('api-infoGather/term/addTerm', { lost: true })
  await app.tap('发布')
  await app.shows(`${collection}/submitCase`)
  expect(published()).toHaveLength(2)
})

test('a class that was taken out stays out, wherever the teacher has looked meanwhile', async ({
  app,
  school,
}) => {
  await app.as(school.people.classTeacher)
  await app.open(editor, { type: 1 })
  await app.fill('请输入任务标题', '春游')
  await addQuestion(app, '文本', '带什么')
  await app.tap('选择人员')
  await app.tap('三年级')
  await app.tap('选择1班')
  await app.tap('选择2班')
  await app.tap('确认')
  await app.tap('删除三年级2班')
  // Both pages are given the recipients and are left again without a choice. Neither return may
  // bring back the class that was removed.
  for (const [way, page] of [
    ['预览', 'statisticalResult'],
    ['选择人员', 'select_manage_new'],
  ] as const) {
    await app.tap(way)
    await app.shows(`${collection}/${page}`)
    await app.back()
    await app.shows(editor)
  }
  // Stands for the phone being put away and taken up again, the third occasion on which an old
  // choice could return.
  await app.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await app.tap('发布')
  await app.shows(`${collection}/submitCase`)
  expect(school.terms.terms[0]!.toClassIds).toEqual([school.classes.grade3class1.classId])
})

test('a form that is being written outlives an expired sign-in', async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  await app.open(editor, { type: 1 })
  await app.fill('请输入任务标题', '写了一半')
  await addQuestion(app, '单选', '去不去', ['去'])
  await app.tap('添加选项')
  await card(app, 1).getByPlaceholder('选项2').fill('不去')
  await app.tap('选择人员')
  await app.tap('三年级')
  await app.tap('2班')
  await app.tap('顾书瑶')
  await app.tap('确认')
  await app.sees('选中学生1人')
  // The expired sign-in is met on the way to saving a template, not while publishing, so nothing
  // of the form has been sent yet.
  school.fail('api-infoGather/type/typeByClass', { code: 2001 })
  await app.tap('存模板')
  await app.signInAgain()
  await app.shows(editor)
  // Options and recipients are checked separately, and the publishing below shows that the choice
  // has survived as people and not just as a number.
  await expect(card(app, 1).getByPlaceholder('选项2')).toHaveValue('不去')
  await app.sees('选中学生1人')
  await app.tap('发布')
  await app.shows(`${collection}/submitCase`)
  expect(school.terms.terms[0]!.recipients.map(({ userName }) => userName)).toEqual(['顾书瑶'])
})

test('a list that everybody joins has a title, recipients and an end', async ({ app, school }) => {
  await app.as(school.people.gradeLeader)
  await app.open(editor, { type: 11 })
  await app.fill('请输入任务标题', '周末徒步')
  // The editor starts with both classes of this grade chosen. They are taken out to reach the
  // state without recipients.
  for (const name of ['三年级2班', '三年级1班']) await app.tap(`删除${name}`)
  await app.tap('发布')
  await app.toast('请选择接收对象')
  await app.tap('选择人员')
  await app.tap('选择三年级')
  await app.tap('确认')
  await app.sees('3年级')
  await app.tap('发布')
  await app.shows(`${collection}/submitCase`)
  await app.sees('周末徒步')
  const { fields } = school.calls('api-chains/AddChains')[0]!
  // A whole grade is sent by its number, as text.
  expect(fields).toMatchObject({ title: '周末徒步', type: '1', toGradeNums: '3' })
  // Fields without content are left out of the request, not sent empty.
  for (const name of ['content', 'toClassIds', 'toStudentIds']) expect(fields).not.toHaveProperty(name)

  // A copy takes the words, and nothing else.
  const [list] = school.terms.terms
  // Moves the end of the original far away, so that a copy that took it over would show 2099 and
  // not tonight.
  list!.endDateTime = '2099-01-01 08:00:00'
  await app.open(editor, { termId: list!.id, copy: true, type: 11 })
  await expect(app.top.getByPlaceholder('请输入任务标题')).toHaveValue('周末徒步')
  await app.sees(`${school.today()} 23:59`)
  await app.tap('发布')
  await app.toast('发布成功')
  await app.shows('pages/tab/index/index')
  // The newest form comes first, so this is the copy: it has the name of the original but not its
  // grade.
  expect(school.terms.terms[0]).toMatchObject({ name: '周末徒步', toGradeNums: [] })
})

test('answers keep their questions when a published form is changed', async ({ app, school }) => {
  const [publisher] = school.people.classTeacher.identities()
  const [parent] = school.people.parentOfOne.identities()
  const questions = ['甲', '乙'].map((title, index) => ({
    number: index + 1,
    title,
    type: 1,
    options: null,
    required: 1 as const,
    isAdd: 0 as const,
    description: null,
  }))
  const classId = school.classes.grade3class1.classId
  const term = school.terms.publish({
    publisher: publisher!,
    name: '春游',
    toClassIds: [classId],
    contents: questions,
  })
  await app.as(school.people.classTeacher)
  await app.open(editor, { termId: term.id, edit: true, type: 1 })
  // Waits for the form to be loaded, because the answer that is added below must arrive behind the
  // editor's back.
  await expect(card(app, 1).getByPlaceholder('请输入标题')).toHaveValue('甲')
  // Recipients and repetition are not offered when a form that is out already is changed.
  await expect(app.top.getByText('接收对象')).toHaveCount(0)
  await expect(app.top.getByText('循环发布')).toHaveCount(0)

  // From now on the number 1 belongs to 答案甲. Answers are kept by the number of their question, so
  // giving that number to another question would put the answer under the wrong title.
  school.terms.recipient(term, parent!)!.commit = {
    id: 1,
    contents: [{ number: 1, value: '答案甲' }],
    createTime: school.time(),
    status: 0,
    reason: '',
    readStatus: 0,
  }
  await app.tap(card(app, 1).getByLabel('下移'))
  await app.tap('修改')
  await app.toast(/已有人提交/)
  // The refusal comes after the editor has already swapped its cards, so the school's order has to
  // be checked on its own.
  expect(term.contents.map(({ title }) => title)).toEqual(['甲', '乙'])
  // Swaps the cards back to 甲, 乙, so that the next attempt differs by the replaced question alone.
  await app.tap(card(app, 1).getByLabel('下移'))

  // Neither does a new question take the place of one that is gone.
  await app.tap(card(app, 2).getByText('删除', { exact: true }))
  await app.tap('确定')
  await addQuestion(app, '文本', '新的')
  await app.tap('修改')
  await app.toast(/已有人提交/)
  expect(term.contents.map(({ title }) => title)).toEqual(['甲', '乙'])
  // Opened anew to get rid of the refused changes. What follows is allowed: a new title leaves the
  // numbers as they are, and a question at the end takes a number that nobody has answered.
  await app.open(editor, { termId: term.id, edit: true, type: 1 })
  await card(app, 1).getByPlaceholder('请输入标题').fill('甲：带什么')
  await addQuestion(app, '文本', '丙')
  await app.tap('修改')
  await app.toast('修改成功')
  expect(term.contents.map(({ title }) => title)).toEqual(['甲：带什么', '乙', '丙'])
  await app.shows('pages/tab/index/index')
})

test('a question that was added on another phone outlives a change of the rest', async ({ app, school }) => {
  const term = publishForm(school)
  await app.as(school.people.classTeacher)
  await app.open(editor, { termId: term.id, edit: true, type: 1 })
  // The editor must hold the older questions before the school gets one more.
  await expect(card(app, 1).getByPlaceholder('请输入标题')).toHaveValue(term.contents[0]!.title!)
  const titles = [...term.contents.map(({ title }) => title), '对什么过敏']
  // Puts a new list in place of the old one, with the new question at the end under the next free
  // number.
  term.contents = [...term.contents, { ...term.contents[0]!, number: titles.length, title: '对什么过敏' }]
  await app.fill('请输入任务标题', '春游（改期）')
  await app.tap('修改')
  // The first attempt saves nothing but brings in the other phone's question. The second then
  // sends both changes, the new question and the title typed here.
  await app.toast('这份表刚刚在别处改过，请核对后再修改')
  await expect(card(app, titles.length).getByPlaceholder('请输入标题')).toHaveValue('对什么过敏')
  await app.tap('修改')
  await app.toast('修改成功')
  expect(term).toMatchObject({ name: '春游（改期）' })
  expect(term.contents.map(({ title }) => title)).toEqual(titles)
})

test('a form is kept as a template, written from it and changed', async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  await app.open(`${creation}/addhomework`, { demoId: 1 })
  await app.tap('自定义发布')
  await app.fill('请输入任务标题', '家长会签到')
  await addQuestion(app, '单选', '到场', ['是'])
  await app.tap('存模板')
  await app.tap('确定')
  // The missing option is noticed only on confirming, with the question about the category still
  // open, so it has to be cancelled first.
  await app.toast('单选至少2项')
  await app.tap('取消')
  await app.tap('添加选项')
  await app.tap('存模板')
  await app.tap('活动报名')
  school.fail('api-infoGather/template/addTemplate', { drop: true })
  await app.tap('确定')
  await app.toast('没有收到回应，可能已经成功，请核对后再试')
  // As with publishing, the template is stored without an answer, and the page must find it and
  // report success. The dropped attempt before it ends in the warning.
  school.fail('api-infoGather/template/addTemplate', { lost: true })
  await app.tap('确定')
  await app.toast('创建成功')
  await app.back()
  await app.sees('1.到场')
  await app.fill('搜索模版', '没有这个')
  await app.toast('没有数据')
  await app.fill('搜索模版', '签到')
  // The search for 签到 keeps 家长会签到 and leaves out the other template.
  await expect(app.top.getByText('校服尺码登记')).toHaveCount(0)
  await app.tap('家长会签到')
  // Removes the only question, so that a template without any can be refused.
  await app.tap(card(app, 1).getByText('删除', { exact: true }))
  await app.tap('确定')
  await app.tap('修改模板')
  await app.toast('请添加至少一个或一个以上的填表项')
  await addQuestion(app, '文本', '谁来')
  await app.tap('修改模板')
  await app.toast('修改成功')
  await app.back()
  await app.sees('1.谁来')
})

test('a form that repeats is copied and changed with its days and recipients', async ({ app, school }) => {
  const [publisher] = school.people.classTeacher.identities()
  const { grade3class1, grade3class2 } = school.classes
  const [named] = school.directory.studentsIn(grade3class2)
  // A teacher and a child are named in one list and told apart by the letter in front, which is
  // why the editor counts one of each.
  const toStudentIds = ['T1002', `S${named!.studentId}`]
  // Began three days ago and repeats on days 1 and 3, so that the copy further down can be seen to
  // start afresh.
  const master = school.terms.publish({
    publisher: publisher!,
    name: '晨检',
    loop: 1,
    loopDay: '1,3',
    startDateTime: `${addDays(school.today(), -3)} 08:00:00`,
    startTime: '08:00:00',
    endTime: `${school.today()} 23:00:00`,
    toClassIds: [grade3class1.classId],
    toStudentIds,
    contents: [
      { number: 1, title: '体温', type: 2, options: null, required: 1, isAdd: 0, description: null },
    ],
  })
  await app.as(school.people.classTeacher)
  await app.open(editor, { termId: master.id, edit: true, isCirculation: true, type: 1 })
  await app.sees('选中老师1人')
  await app.sees('选中学生1人')
  await expect(app.top.getByRole('button', { name: '周三' })).toHaveAttribute('aria-pressed', 'true')
  // Takes the pressed day out again; '1,3' becomes '1'.
  await app.tap('周三')
  // Who was named one by one stays so, though nobody opens the class.
  await app.tap('选择人员')
  await app.tap('确认')
  await app.tap('修改')
  await app.toast('修改成功')
  // The class and both single people have come through the choosing page unchanged.
  expect(master).toMatchObject({ loopDay: '1', toClassIds: [grade3class1.classId], toStudentIds })

  await app.open(editor, { termId: master.id, copy: true, type: 1 })
  await app.sees('选中学生1人')
  await app.tap('发布')
  await app.toast('发布成功')
  await app.shows('pages/tab/index/index')
  // The copy has the same name, so it is told from the original by its id, which is then left out.
  const { id: _, ...copied } = school.terms.terms.find(one => one.name === '晨检' && one.id !== master.id)!
  expect(copied).toMatchObject({ loop: 1, loopDay: '1', startTime: '08:00:00', toStudentIds })
  // Days, times and single recipients are copied, but the start moves from three days ago to
  // today.
  expect(copied.startDateTime).toContain(school.today())

  await test.step('what went to a child that has left goes to nobody else by itself', async () => {
    // The child is the one recipient left, and is then removed from the directory before the form
    // is opened.
    Object.assign(master, { toClassIds: [], toStudentIds: [`S${named!.studentId}`] })
    school.directory.release(named!)
    await app.open(editor, { termId: master.id, edit: true, isCirculation: true, type: 1 })
    await app.tap('修改')
    // The editor must ask for recipients and not fall back on the teacher's own class.
    await app.toast('请选择接收对象')
  })
})

test('a deadline that was set stays when the form has been kept as a template', async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  await app.open(editor, { type: 1 })
  await app.fill('请输入任务标题', '家长会签到')
  await addQuestion(app, '文本', '谁来')
  await app.tap(`${school.today()} 23:59`)
  // Changes the year alone, which is enough to tell the chosen end from the one that is filled in
  // by default.
  await app.tap(app.page.locator('.van-picker-column__item', { hasText: '2027' }))
  await app.tap('确定')
  const deadline = app.top.getByRole('button', { name: /^2027-/ })
  await expect(deadline).toBeVisible()
  await app.tap('存模板')
  await app.tap('活动报名')
  await app.tap('确定')
  await app.toast('创建成功')

  // The school's clock and the page's go on by an hour together. If the return to the page put
  // back the default end, the button that begins with 2027 would be gone.
  const later = new Date('2026-09-08T11:30:30')
  school.now = () => later
  await app.page.clock.setFixedTime(later)
  await show(app, true)
  await app.settles()
  await expect(deadline).toBeVisible()
})

test('the older pages publish what the phone keeps, and set deadlines and jumps', async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  await app.open(`${creation}/setSolitaire`)
  // The first question is a single choice with two options, the others are texts; the last part of
  // the test needs options to jump from.
  const questions = ['去吗', '几人', '带什么'].map((title, index) => ({
    number: index + 1,
    title,
    type: index ? 1 : 3,
    options: index ? null : ['去', '不去'],
    required: 1,
  }))
  const stored = { addtitle: '旧表', description: '', fillList: questions }
  // Written from inside the page, because the storage belongs to its origin. The page is then
  // opened again to read it.
  await app.page.evaluate(form => localStorage.setItem('fillList', JSON.stringify(form)), stored)
  await app.open(`${creation}/setSolitaire`)
  // Recipients are asked for before the deadline, so the two messages come in this order.
  await app.tap('发布')
  await app.toast('请选择接收对象')
  await app.tap('选择')
  await app.shows(`${collection}/select_manage`)
  await app.tap('三年级')
  await app.tap('选择1班')
  await app.tap('确定')
  await app.sees('已选择1个班级')
  await app.tap('发布')
  await app.toast('请设置截止日期')
  await app.tap('请选择截止时间')
  // The present minute is refused as an end, whereas further down it is accepted as a start.
  await app.tap('现在')
  await app.tap('确定')
  await app.toast('截止时间不能小于当前时间')
  await app.tap('请选择截止时间')
  await app.tap(app.page.locator('.van-picker-column__item', { hasText: '2027' }))
  await app.tap('确定')
  await app.tap('发布')
  await app.shows(`${collection}/submitCase`)
  await app.sees('旧表')
  // Once published, the kept form is removed, so the next visit does not offer it again.
  expect(await app.page.evaluate(() => localStorage.getItem('fillList'))).toBeNull()

  const term = school.terms.publish({
    publisher: school.people.classTeacher.identities()[0]!,
    toClassIds: [school.classes.grade3class1.classId],
    startDateTime: `${school.today()} 00:00:00`,
    endDateTime: '2099-01-01 08:00:00',
  })
  // Taken as plain texts before the change, so the old start is still there to compare with at the
  // end.
  const { id, startDateTime, endDateTime } = term
  // The page gets the id and both times as its parameters, not the whole form.
  await app.open(`${creation}/editModify`, { editList: { id, startDateTime, endDateTime } })
  await app.tap(`${school.today()} 00:00`)
  await app.tap('现在')
  await app.tap('确定')
  await app.tap('修改任务')
  await app.toast('修改成功')
  expect(term.startDateTime).not.toBe(startDateTime)

  // Both indexes count from zero: this is the second option of the first question.
  await app.open(`${collection}/jumpProblemSet`, { index: 0, optionindex: 1, fillList: questions })
  await app.tap('3.带什么')
  await app.tap('确认')
  await app.shows('pages/tab/index/index')
  const kept = await app.page.evaluate(() => localStorage.getItem('affirm'))
  // One place for each option: the first has 0 because no jump was set for it, the second has 3,
  // the number of the question that was tapped.
  expect(JSON.parse(kept!)).toMatchObject([{ jump: [0, 3] }, { number: 2 }, { number: 3 }])
})
