import { numbered, question } from '../../school/gathering/questions'
import { expect, type Phone, test } from '../fixtures'
import { drum, show } from '../frame/hands'
import { addPicture, everyKind, pages, publishForm } from './forms'

const handIn = 'api-infoGather/commit/addCommit'
const draft = 'api-infoGather/commit/addCacheCommit'

test('a family begins a form, finds its draft on another phone, hands in, and does it again when it comes back', async ({
  app,
  school,
}) => {
  const term = publishForm(school)
  const child = term.recipients.find(({ userName }) => userName === '林知夏')!
  const [mother] = school.people.parentOfTwo.identities()
  const words = '外婆 #1, *星* 😀\n' + '长'.repeat(5000)
  await app.as(school.people.parentOfTwo)
  await app.open(pages.list, { type: 1 })
  await app.tap('科技馆回执')
  const texts = app.top.getByPlaceholder('请输入')
  await texts.first().fill('妈妈')
  await app.tap('添加填表项')
  await texts.nth(1).fill(words)
  await app.tap('不参加')
  await texts.nth(2).fill('12a')
  await app.toast('输入框中含有数字以外的字符，请重新输入')
  await app.back()
  await app.shows(pages.list)
  await expect.poll(() => school.calls(draft).length).toBe(1)

  const other = await app.another()
  await other.as(school.people.parentOfTwo)
  await other.open(pages.list, { type: 1 })
  await other.tap('科技馆回执')
  const again = other.top.getByPlaceholder('请输入')
  await expect(again.nth(1)).toHaveValue(words)
  await other.tap('提交')
  await other.toast('请填写好带星的选项')
  await again.nth(2).fill('00123456789012345678')
  await other.tap('雨衣')
  await other.tap('晕车药')
  await addPicture(other, '回执.png')
  await expect(other.top.getByRole('button', { name: '回执.png', exact: true })).toBeVisible()
  school.fail(handIn, { msg: '网络繁忙' })
  await other.tap('提交')
  await other.toast('网络繁忙')
  await other.tap(other.top.getByRole('button', { name: '提交' }))
  await other.toast('提交成功')
  await other.shows(pages.list)
  await other.tap('已填写')
  await other.sees('科技馆回执')
  expect(child.commit!.contents.map(({ value }) => value)).toMatchObject([
    expect.stringContaining(words),
    '00123456789012345678',
    1,
    '1#2',
    expect.any(Number),
  ])
  expect(school.todos.of(mother!)).toEqual([])

  const teacher = await app.another()
  await teacher.as(school.people.classTeacher)
  await teacher.open(pages.tracking, { termId: term.id, isteacher: 1 })
  await teacher.sees('已提交(1)')
  await teacher.tap('林知夏')
  await teacher.sees(words.slice(0, 12))
  await teacher.tap('驳回')
  await teacher.toast('请输入驳回原因')
  await teacher.fill('请输入驳回理由', '电话少一位')
  await teacher.tap('驳回')
  await teacher.sees('已驳回')
  expect(school.todos.of(mother!)).toMatchObject([{ type: 3, name: '科技馆回执', reason: '电话少一位' }])
  expect(school.messages.unread(mother!)[0]).toMatchObject({ body: '科技馆回执：电话少一位' })

  await other.tap('未填写')
  await other.tap('科技馆回执')
  await expect(again.nth(2)).toHaveValue('00123456789012345678')
  await again.nth(2).fill('13800000000')
  await other.tap('提交')
  await other.shows(pages.list)
  expect(child.commit).toMatchObject({ status: 0, reason: '' })
  await teacher.back()
  await teacher.sees('已提交(1)')
  await expect(teacher.top.getByText('已驳回')).toHaveCount(0)
})

test('what was handed in can be changed, but not once the task is over', async ({ app, school }) => {
  const term = publishForm(school)
  const child = term.recipients.find(({ userName }) => userName === '许沐阳')!
  school.formAnswers.handIn(term, child, ['爸爸', '138', 0, null, null])
  const commitId = child.commit!.id
  await app.as(school.people.parentOfOne)
  await app.open(pages.form, { isListJump: 1, commitId, termId: term.id, user: 'student', listType: 1 })
  await app.sees('爸爸')
  await expect(app.top.getByRole('button', { name: '添加填表项' })).toHaveCount(0)
  await app.tap('修改')
  await app.top.getByPlaceholder('请输入').first().fill('妈妈')
  await app.back()
  await app.toast('当前有修改的内容未提交')
  school.terms.halt(term, 4)
  await app.tap('修改提交')
  await app.toast('该任务已被发布者停止')
  await app.open(pages.form, { isListJump: 1, commitId, termId: term.id, user: 'student', listType: 1 })
  await app.tap('修改')
  await app.toast('该任务已被发布者停止')
  expect(child.commit!.contents[0]!.value).toBe('爸爸')
})

test('a draft that does not come, and an answer that does not leave, lose nothing', async ({
  app,
  school,
}) => {
  const term = publishForm(school)
  const child = term.recipients.find(({ userName }) => userName === '许沐阳')!
  await app.as(school.people.parentOfOne)
  school.fail('api-infoGather/commit/selCacheCommit', { status: 500 })
  school.fail('api-infoGather/term/contents', { status: 500 })
  await app.open(pages.form, { termId: term.id, type: 'add', listType: 1 })
  await app.sees('网络或服务器出错')
  await expect(app.top.getByRole('button', { name: '提交' })).toHaveCount(0)
  await app.tap('重新加载')
  const texts = app.top.getByPlaceholder('请输入')
  await texts.first().fill('爸爸')
  await texts.nth(1).fill('138')
  await app.tap('参加')
  school.fail(handIn, { drop: true })
  await app.tap('提交')
  await app.toast('没有收到回应，可能已经成功，请核对后再试')
  await expect(texts.first()).toHaveValue('爸爸')
  // Whatever the service says is for the form to tell: nothing typed goes with an expired sign-in.
  school.fail(handIn, { code: 2001, msg: '登录已过期' })
  await app.tap('提交')
  await app.toast('登录已过期')
  school.fail(handIn, { status: 500, body: '{"code":0,"msg":"学校正在升级"}' })
  await app.tap('提交')
  await app.toast('学校正在升级')
  school.fail(handIn, { delay: 600 })
  await app.top.getByRole('button', { name: '提交' }).dblclick()
  await app.toast('提交成功')
  expect(child.commit!.contents[0]!.value).toBe('爸爸')
  expect(school.calls(handIn)).toHaveLength(1)
  const { headers } = school.calls(handIn)[0]!
  expect(headers).toMatchObject({
    'content-type': 'application/json;charset=UTF-8',
    token: expect.any(String),
  })
  expect(headers.cid).toBeUndefined()
})

test('a draft outlives lines that are slow, broken or silent', async ({ app, school }) => {
  const term = publishForm(school)
  const child = term.recipients.find(({ userName }) => userName === '许沐阳')!
  const texts = app.top.getByPlaceholder('请输入')
  await app.as(school.people.parentOfOne)
  await app.open(pages.list, { type: 1 })
  await app.tap('科技馆回执')
  await texts.first().fill('爸爸')
  school.fail(draft, { delay: 1500 })
  await app.back()
  await app.tap('科技馆回执')
  await expect(texts.first()).toHaveValue('爸爸')
  await expect.poll(() => child.draft).toBeDefined()
  await texts.nth(1).fill('138')
  school.fail(draft, { msg: '网络繁忙' })
  await app.back()
  await app.tap('科技馆回执')
  await expect(texts.nth(1)).toHaveValue('138')
  await texts.nth(1).fill('13800000000')
  await app.back()
  await expect.poll(() => JSON.stringify(child.draft)).toContain('13800000000')

  // Without its draft the form is empty, but does not take its place.
  await app.open(pages.list, { type: 1 })
  school.fail('api-infoGather/commit/selCacheCommit', { status: 500 })
  await app.tap('科技馆回执')
  await app.toast('上次填写的内容未能加载，请重新打开')
  await expect(texts.first()).toHaveValue('')
  await app.back()
  await app.tap('科技馆回执')
  await expect(texts.first()).toHaveValue('爸爸')

  // What has arrived without an answer is nobody else's.
  await texts.first().fill('妈')
  school.fail(draft, { lost: true })
  await show(app, false)
  await expect.poll(() => JSON.stringify(child.draft)).toContain('妈')
  await show(app, true)
  await texts.first().fill('妈妈')
  await app.tap('参加')
  await app.tap('提交')
  await app.toast('提交成功')
})

test('what came too late is there again when the deadline is put off', async ({ app, school }) => {
  const term = publishForm(school, { contents: everyKind.slice(0, 1) })
  const child = term.recipients.find(({ userName }) => userName === '许沐阳')!
  const { endDateTime } = term
  await app.as(school.people.parentOfOne)
  await app.open(pages.list, { type: 1 })
  await app.tap('科技馆回执')
  await app.top.getByPlaceholder('请输入').fill('爸爸')
  term.endDateTime = school.time()
  await app.tap('提交')
  await app.toast('该任务已截止')
  await app.back()
  await app.sees('暂无任务')
  await expect.poll(() => JSON.stringify(child.draft)).toContain('爸爸')
  term.endDateTime = endDateTime
  await app.open(pages.list, { type: 1 })
  await app.tap('科技馆回执')
  await expect(app.top.getByPlaceholder('请输入')).toHaveValue('爸爸')
})

test('who leaves while answers go out learns how it ended, and loses nothing of the next form', async ({
  app,
  school,
}) => {
  for (const name of ['回执一', '回执二']) publishForm(school, { name, contents: everyKind.slice(0, 1) })
  const photos = publishForm(school, { name: '照片', contents: numbered([question('合影', { type: 5 })]) })
  await app.as(school.people.parentOfOne)
  await app.open(pages.list, { type: 1 })
  const handInAndLeave = async (name: string) => {
    await app.tap(name)
    await app.top.getByPlaceholder('请输入').fill('妈妈')
    school.fail(handIn, { delay: 2500 })
    await app.tap('提交')
    await app.back()
    await app.toast('正在处理，再按一次退出')
    await app.back()
    await app.shows(pages.list)
  }
  await handInAndLeave('回执一')
  await app.toast('提交成功')
  await expect(app.top.getByText('回执一')).toHaveCount(0)

  await handInAndLeave('回执二')
  await app.tap('照片')
  school.fail('api-public/upload', { delay: 4000 })
  await addPicture(app, '合影.png')
  // The other parent adds one meanwhile.
  const theirs = { id: 1, fileName: '全家.png', fileUrl: '/全家.png' }
  photos.recipients.find(({ userName }) => userName === '许沐阳')!.draft = photos.contents.map(one => ({
    ...one,
    valueList: [{ title: one.title, submitData: [theirs] }],
  }))
  await app.toast('提交成功')
  for (const name of ['全家.png', '合影.png'])
    await expect(app.top.getByRole('button', { name, exact: true })).toBeVisible()
})

test('one parent hands in what the other has begun, pictures included', async ({ app, school }) => {
  const { directory, classes } = school
  const child = directory.studentsIn(classes.grade3class1).find(one => directory.parentsOf(one).length === 2)!
  const [one, other] = directory.parentsOf(child).map(({ telephone }) => directory.account(telephone)!)
  const term = publishForm(school, { contents: everyKind.slice(4) })
  await app.as(one!)
  await app.open(pages.list, { type: 1 })
  await app.tap('科技馆回执')
  school.fail('api-public/upload', { delay: 1000 })
  await addPicture(app, '回执.png')
  await app.sees('上传中')
  await app.back()
  await app.toast('正在处理，再按一次退出')
  await expect(app.top.getByRole('button', { name: '回执.png', exact: true })).toBeVisible()
  await app.back()
  const recipient = term.recipients.find(({ id }) => id === child.studentId)!
  await expect.poll(() => recipient.draftFiles).toHaveLength(1)

  const second = await app.another()
  await second.as(other!)
  await second.open(pages.list, { type: 1 })
  await second.tap('科技馆回执')
  await expect(second.top.getByRole('button', { name: '回执.png', exact: true })).toBeVisible()
  await second.tap('提交')
  await second.toast('提交成功')
})

const [phone, day] = [
  question('联系电话'),
  question('哪天', { type: 3, options: ['周六', '周日'], required: 0 }),
]
for (const [name, questions, kept, former] of [
  ['another question in its place', [question('过敏史'), day], [''], ['联系电话']],
  ['another order', [day, phone], ['13800001111'], []],
  [
    'other options',
    [phone, question('哪天', { type: 3, options: ['上午', '下午'], required: 0 })],
    ['13800001111'],
    ['哪天'],
  ],
  ['one question more', [phone, day, question('姓名')], ['13800001111', ''], []],
] as const) {
  test(`no answer lands where the form has got ${name}`, async ({ app, school }) => {
    const term = publishForm(school, { contents: numbered([phone, day]) })
    const child = term.recipients.find(({ userName }) => userName === '许沐阳')!
    const texts = app.top.getByPlaceholder('请输入')
    await app.as(school.people.parentOfOne)
    await app.open(pages.list, { type: 1 })
    await app.tap('科技馆回执')
    await texts.fill('13800001111')
    await app.tap('周六')
    term.contents = numbered([...questions])
    await app.tap('提交')
    await app.toast('填表项已更新，请核对后再提交')
    expect(child.commit).toBeUndefined()
    // What still has its question stays, and the rest can be read, here and the next time.
    const others = app.top.locator('.former h3')
    const fields = () => texts.evaluateAll(all => all.map(field => (field as HTMLInputElement).value))
    await expect.poll(fields).toEqual([...kept])
    await expect(others).toHaveText([...former])
    await app.back()
    await app.tap('科技馆回执')
    await expect.poll(fields).toEqual([...kept])
    await expect(others).toHaveText([...former])
  })
}

test('two parents fill one form, and neither wipes out what the other has put in', async ({
  app,
  school,
}) => {
  const { directory, classes } = school
  const child = directory.studentsIn(classes.grade3class1).find(one => directory.parentsOf(one).length === 2)!
  const [one, other] = directory.parentsOf(child).map(({ telephone }) => directory.account(telephone)!)
  const term = publishForm(school, { contents: everyKind.slice(0, 2) })
  const recipient = term.recipients.find(({ id }) => id === child.studentId)!
  const phones = [app, await app.another(), await app.another()]
  for (const [index, account] of [one!, other!, one!].entries()) {
    await phones[index]!.as(account)
    await phones[index]!.open(pages.list, { type: 1 })
    await phones[index]!.tap('科技馆回执')
    await expect(phones[index]!.top.getByPlaceholder('请输入')).toHaveCount(2)
  }
  const [father, mother, tablet] = phones
  const texts = (at: Phone) => at.top.getByPlaceholder('请输入')
  await texts(mother!).first().fill('妈妈')
  await mother!.back()
  await expect.poll(() => JSON.stringify(recipient.draft)).toContain('妈妈')
  // Looking at it is no change.
  await tablet!.back()
  await texts(father!).nth(1).fill('138')
  await father!.back()
  await expect.poll(() => JSON.stringify(recipient.draft)).toMatch(/妈妈.*138/)
  expect(school.calls(draft)).toHaveLength(2)

  await father!.tap('科技馆回执')
  await texts(father!).nth(1).fill('139')
  await mother!.tap('科技馆回执')
  await expect(texts(mother!).nth(1)).toHaveValue('138')
  school.fail(handIn, { lost: true })
  await mother!.tap('提交')
  await mother!.toast('提交成功')
  await father!.tap('提交')
  await father!.toast('这份表刚刚提交过，请核对后再提交')
  expect(recipient.commit!.contents[1]!.value).toBe('138')
  await expect(texts(father!).nth(1)).toHaveValue('139')
  await father!.tap('提交')
  await father!.toast('提交成功')
  expect(recipient.commit!.contents.map(({ value }) => value)).toEqual(['妈妈', '139'])
})

test('neither parent loses a word when the form changes between them, is handed in and sent back', async ({
  app: father,
  school,
}) => {
  const { directory, classes } = school
  const child = directory.studentsIn(classes.grade3class1).find(one => directory.parentsOf(one).length === 2)!
  const [one, other] = directory.parentsOf(child).map(({ telephone }) => directory.account(telephone)!)
  const diet = question('忌口')
  const term = publishForm(school, { contents: numbered([phone, diet]) })
  const recipient = term.recipients.find(({ id }) => id === child.studentId)!
  const mother = await father.another()
  const texts = (at: Phone) => at.top.getByPlaceholder('请输入')
  await father.as(one!)
  await father.open(pages.list, { type: 1 })
  await father.tap('科技馆回执')
  await texts(father).first().fill('13800001111')
  await texts(father).nth(1).fill('花生')

  term.contents = numbered([question('姓名'), diet, question('紧急联系电话')])
  await mother.as(other!)
  await mother.open(pages.list, { type: 1 })
  await mother.tap('科技馆回执')
  await texts(mother).first().fill('小明')
  await mother.back()
  await expect.poll(() => JSON.stringify(recipient.draft)).toContain('小明')
  // He has still got the former questions.
  await father.back()
  await expect.poll(() => JSON.stringify(recipient.draft)).toContain('花生')
  await mother.tap('科技馆回执')
  await expect(texts(mother).first()).toHaveValue('小明')
  await expect(texts(mother).nth(1)).toHaveValue('花生')
  await mother.sees('13800001111')

  await father.tap('科技馆回执')
  await texts(father).nth(1).fill('花生、虾')
  await father.back()
  await expect.poll(() => JSON.stringify(recipient.draft)).toContain('花生、虾')
  await father.tap('科技馆回执')
  await texts(father).nth(1).fill('虾')
  await texts(mother).first().fill('王小明')
  await texts(mother).nth(2).fill('13800001111')
  await mother.tap('提交')
  await mother.toast('这份表刚刚在别处填写过，请核对后再提交')
  await expect(texts(mother).nth(1)).toHaveValue('花生、虾')
  await mother.tap('提交')
  await mother.toast('提交成功')
  await father.back()
  await expect.poll(() => JSON.stringify(recipient.draft)).toContain('虾')
  recipient.commit!.status = 1
  await mother.open(pages.list, { type: 1 })
  await mother.tap('科技馆回执')
  // What he has only seen does not come back over what she has handed in.
  await expect(texts(mother).first()).toHaveValue('王小明')
  await expect(texts(mother).nth(1)).toHaveValue('虾')
  await expect(texts(mother).nth(2)).toHaveValue('13800001111')
})

test.describe('quick thumbs', () => {
  test.use({ hasty: true })

  test('one answer goes at a time', async ({ app, school }) => {
    const term = publishForm(school, { contents: everyKind.slice(0, 1) })
    await app.as(school.people.parentOfOne)
    await app.open(pages.form, { termId: term.id, type: 'add' })
    // By no finger: none rests where the answers move up.
    const more = app.top.getByRole('button', { name: '添加填表项' })
    for (let count = 0; count < 3; count++) await more.dispatchEvent('click')
    // A busy phone hears of both taps before the first one does anything.
    await app.page.evaluate(() => {
      const beBusy = () => {
        const until = performance.now() + 500
        while (performance.now() < until);
      }
      addEventListener('pointerdown', beBusy, { once: true })
    })
    await drum(app, app.top.getByLabel('删除同行的家长第2项'), 2, 100)
    await expect(app.top.getByPlaceholder('请输入')).toHaveCount(3)
  })

  test('two taps on an option do not take the answer back, and the next option is free', async ({
    app,
    school,
  }) => {
    const term = publishForm(school, { contents: everyKind.slice(2, 4) })
    const child = term.recipients.find(({ userName }) => userName === '许沐阳')!
    await app.as(school.people.parentOfOne)
    await app.open(pages.form, { termId: term.id, type: 'add' })
    await drum(app, app.top.getByRole('radio', { name: '不参加' }), 2, 200)
    await drum(app, app.top.getByRole('checkbox', { name: '午餐' }), 2, 200)
    const next = (await app.top.getByRole('checkbox', { name: '雨衣' }).boundingBox())!
    // By a thumb that comes down a little high.
    await app.page.touchscreen.tap(next.x + next.width / 2, next.y + 1)
    await app.tap('提交')
    await app.toast('提交成功')
    expect(child.commit!.contents.map(({ value }) => value)).toEqual([1, '0#1'])
  })
})

test('a change of one’s answers outlives an expired sign-in', async ({ app, school }) => {
  const term = publishForm(school)
  const child = term.recipients.find(({ userName }) => userName === '许沐阳')!
  school.formAnswers.handIn(term, child, ['爸爸', '138', 0, null, null])
  await app.as(school.people.parentOfOne)
  await app.open(pages.list, { type: 1 })
  await app.tap('已填写')
  await app.tap('科技馆回执')
  await app.tap('修改')
  await app.top.getByPlaceholder('请输入').first().fill('爷爷')
  school.fail('api-public/upload', { code: 2001 })
  await addPicture(app, '回执.png')
  await app.signInAgain()
  await app.shows(pages.form)
  await expect(app.top.getByPlaceholder('请输入').first()).toHaveValue('爷爷')
  await app.tap('修改提交')
  await app.toast('提交成功')
  expect(child.commit!.contents[0]!.value).toBe('爷爷')
})

test('the older page fills, shows and sends back the same forms', async ({ app, school }) => {
  const term = publishForm(school, { contents: everyKind.slice(0, 1).map(one => ({ ...one, required: 0 })) })
  const child = term.recipients.find(({ userName }) => userName === '许沐阳')!
  await app.as(school.people.parentOfOne)
  await app.open(pages.olderForm, { termId: term.id, type: 'add' })
  for (let more = 0; more < 3; more++) await app.tap('添加填表项')
  const texts = app.top.getByPlaceholder('请输入')
  await texts.first().fill('爸爸')
  await texts.nth(2).fill('外婆')
  await app.tap('删除同行的家长第4项')
  await app.tap('提交')
  await app.toast('提交成功')
  await app.shows('pages/tab/index/index')
  expect(child.commit!.contents).toEqual([{ number: 1, value: '爸爸**外婆' }])
  expect(school.calls(draft)).toHaveLength(0)

  const commitId = child.commit!.id
  const teacher = await app.another()
  await teacher.as(school.people.classTeacher)
  await teacher.open(pages.olderForm, { termId: term.id, user: 'teacher', id: child.id, commitId })
  await teacher.sees('外婆')
  await teacher.tap('驳回')
  await teacher.toast('已驳回')
  await teacher.shows('pages/tab/index/index')
  expect(child.commit!.status).toBe(1)
})

test('a message about one child opens nothing under the name of the other', async ({ app, school }) => {
  const term = publishForm(school, { toClassIds: [], toStudentIds: ['S20001'] })
  await app.as(school.people.parentOfTwo, 1)
  await app.open(pages.form, { termId: term.id, type: 'add', listType: 1 })
  await app.sees('请先切换到“林知夏的妈妈”，再查看这条内容')
  await expect(app.top.getByRole('button', { name: '提交' })).toHaveCount(0)
})

test('a list takes everybody once, and tells the publisher who has only read it', async ({ app, school }) => {
  const list = publishForm(school, { type: 11, name: '植树报名', contents: [] })
  await app.as(school.people.parentOfOne)
  await app.open(pages.list, { type: 11 })
  await app.tap('植树报名')
  await app.sees('已接(0)')
  await app.top.getByRole('button', { name: '接龙' }).dblclick()
  await app.toast('接龙成功')
  await app.shows(pages.list)
  await app.tap('已填写')
  await app.tap('植树报名')
  await app.sees('1.许沐阳')
  await expect(app.top.getByRole('button', { name: '已接龙' })).toBeDisabled()

  const other = await app.another()
  await other.as(school.people.parentOfTwo)
  await other.open(pages.form, { termId: list.id, type: 'add', listType: 11 })
  await other.sees('已接(1)')

  const teacher = await app.another()
  await teacher.as(school.people.classTeacher)
  school.fail('api-chains/store/SelChainsStore', { drop: true })
  await teacher.open(pages.tracking, { termId: list.id, listType: 11, isteacher: 1 })
  await teacher.tap('重新加载')
  await teacher.sees('01.许沐阳')
  await teacher.tap('未提交(35)')
  await teacher.tap('已读未参与(1)')
  await teacher.sees('林知夏')
  await teacher.tap('一键催交')
  await teacher.toast('一键催交成功')
  const [mother, father] = [school.people.parentOfTwo, school.people.parentOfOne].map(
    one => one.identities()[0]!,
  )
  expect(school.messages.unread(mother!)[0]).toMatchObject({ title: '接龙提醒' })
  expect(school.messages.of(father!).filter(({ title }) => title === '接龙提醒')).toEqual([])
})

test('the walk that begins at home leads through a form and a list, and ends at home', async ({
  app,
  school,
}) => {
  publishForm(school, { type: 11, name: '植树报名', contents: [] })
  publishForm(school, { contents: everyKind.slice(1, 2) })
  publishForm(school, { name: '以后再填' })
  await app.as(school.people.parentOfOne)
  await app.open(pages.list, { type: 1 })
  await app.page.evaluate(() => localStorage.removeItem('backlogshow'))
  await app.back()
  await app.tap('立即处理')
  await app.sees('以后再填')
  await app.top.getByPlaceholder('请输入').first().fill('还没想好')
  await app.tap('下一条')
  await app.sees('科技馆回执')
  await app.top.getByPlaceholder('请输入').fill('138')
  await app.tap('提交')
  await app.sees('植树报名')
  await app.tap('接龙')
  await app.shows('pages/tab/index/index')
  const [father] = school.people.parentOfOne.identities()
  expect(school.todos.of(father!)).toMatchObject([{ name: '以后再填' }])
})
