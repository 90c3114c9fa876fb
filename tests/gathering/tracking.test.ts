import { strFromU8, unzipSync } from 'fflate'
import { answerSeparator } from '../../school/gathering/encoding'
import { numbered, question } from '../../school/gathering/questions'
import { expect, type Phone, test } from '../fixtures'
import { pages, publishForm } from './forms'

/** Copies an export's address, and reads what lies there as anybody who has got the link. */
async function exported(app: Phone, heading: string, operation: string) {
  const answer = app.page.waitForResponse(response => response.url().includes(operation))
  const section = app.top.locator('section').filter({ hasText: heading })
  await app.tap(section.getByRole('button', { name: '复制下载链接' }))
  const { data: url } = (await (await answer).json()) as { data: string }
  const response = await fetch(url)
  const files = unzipSync(new Uint8Array(await response.arrayBuffer()))
  return Object.entries(files).map(([name, bytes]) => ({ name, text: strFromU8(bytes) }))
}

test('the answers to each question leave nobody out', async ({ app, school }) => {
  const questions = Array.from({ length: 20 }, (_, index) => question(`第${index + 1}问`))
  const term = publishForm(school, { contents: numbered(questions) })
  for (const recipient of term.recipients)
    school.formAnswers.handIn(
      term,
      recipient,
      questions.map(() => '花生'),
    )
  await app.as(school.people.classTeacher)
  await app.open(pages.tracking, { termId: term.id, isteacher: 1 })
  await app.tap('统计结果')
  await expect(app.top.getByRole('cell', { name: '花生' })).toHaveCount(20 * 36)
})

test('counts, answers and exported files agree, class by class', async ({ app, school }) => {
  const { people, classes } = school
  const term = publishForm(school, {
    publisher: people.head.identities()[0],
    toGradeNums: [classes.grade3class1.gradeNum],
    toClassIds: [],
    toStudentIds: ['T1001'],
  })
  const person = (name: string) => term.recipients.find(({ userName }) => userName === name)!
  const file = { name: '../回执.png', type: 'image/png', bytes: Buffer.from('picture') }
  const picture = school.attachments.add(people.parentOfOne, file)
  const texts = ['爸爸', '=1+1 <b>&\u0002'].join(answerSeparator)
  school.formAnswers.handIn(term, person('许沐阳'), [texts, '00123', 1, '0#2', picture.id])
  school.formAnswers.handIn(term, person('顾书瑶'), ['妈妈', '456', 0, null, null])

  await app.as(people.head)
  await app.open(pages.tracking, { termId: term.id, isteacher: 1 })
  await app.sees('(2/70)')
  await app.sees('已提交(2)')
  await app.sees('未提交(68)')
  await app.tap('三年级(2/69)')
  await expect(app.top.getByText('三年级(1)班')).toHaveText('三年级(1)班1/36')
  // Nobody's names stand under another class.
  school.fail('api-infoGather/commit/list', { msg: '网络繁忙' })
  await app.tap('选择班级')
  await app.tap('三年级2班')
  await app.toast('网络繁忙')
  await app.sees('(2/70)')
  school.fail('api-infoGather/commit/commitDetails', { msg: '还是繁忙' })
  await app.tap('选择班级')
  await app.tap('三年级1班')
  await app.sees('(1/37)')
  await expect(app.top.getByText('还没有人提交')).toHaveCount(0)
  await app.tap('重新加载')
  await app.sees('已提交(1)')
  await expect(app.top.getByText('1.许沐阳')).toBeVisible()
  await expect(app.top.getByText('顾书瑶')).toHaveCount(0)
  await app.tap('统计结果')
  await expect(app.top.getByRole('row').filter({ hasText: '许沐阳' }).first()).toContainText('爸爸=1+1 <b>&')
  await app.tap('未提交(36)')
  await app.tap('一键催交')
  await app.toast('一键催交成功')
  const reminded = (name: string) =>
    school.audience
      .readers(person(name))
      .some(one => school.messages.of(one).some(({ title }) => title === '信息收集提醒'))
  expect(['林知夏', '陈静怡', '许沐阳', '顾书瑶'].map(reminded)).toEqual([true, true, false, false])

  await app.tap('导出')
  await app.shows(pages.export)
  const table = await exported(app, 'Excel表格', 'exportExcelUrl')
  const cells = table.map(({ text }) => text).join()
  for (const text of ['三年级2班', '顾书瑶', '=1+1 &lt;b&gt;&amp;', '00123', '午餐、晕车药', '../回执.png'])
    expect(cells).toContain(text)
  expect(cells).not.toContain('\u0002')
  const archive = await exported(app, '文件压缩包', 'exportZipUrl')
  expect(archive).toEqual([
    { name: expect.stringMatching(/^三年级1班\/许沐阳-\d+\/1-[^./\\]+\.png$/), text: 'picture' },
  ])
  await app.tap(app.top.locator('section').filter({ hasText: 'Excel表格' }).getByText('复制下载链接'))
  await app.toast(/复制下载链接/)
  expect(school.calls('api-infoGather/commit/exportExcelUrl')).toHaveLength(1)
  await app.tap('查看')
  await app.tap('三年级')
  await app.tap('三年级1班')
  await expect(app.top.getByRole('button', { name: '图片' })).toHaveCount(1)
  await app.fill('请输入学生的姓名', '林')
  await app.toast('没有数据')
  await app.fill('请输入学生的姓名', '')
  await expect(app.top.getByRole('button', { name: '图片' })).toHaveCount(1)
})

test('answers are read one after the other, each under its own name', async ({ app, school }) => {
  const term = publishForm(school)
  const people = ['林知夏', '许沐阳', '魏乐瑶'].map(name =>
    term.recipients.find(one => one.userName === name)!,
  )
  people.forEach((one, index) => school.formAnswers.handIn(term, one, [`家长${index}`, '1', 0, null, null]))
  await app.as(school.people.classTeacher)
  await app.open(pages.tracking, { termId: term.id, isteacher: 1 })
  await app.tap(app.top.getByRole('button', { name: /许沐阳/ }))
  await app.sees('家长1')
  await expect(app.top.getByRole('button', { name: '上一位' })).toHaveCount(0)
  await app.tap('下一位')
  await app.sees('家长0')
  school.fail('api-infoGather/commit/contents', { status: 500 })
  await app.tap('下一位')
  await app.toast('网络或服务器出错')
  await app.fill('请输入驳回理由', '请写全名')
  await app.tap('驳回')
  await app.sees('已驳回')
  expect(people.map(({ commit }) => commit!.status)).toEqual([1, 0, 0])
  await app.tap('下一位')
  await app.sees('家长2')
  await expect(app.top.getByRole('button', { name: '下一位' })).toHaveCount(0)
  await app.back()
  await app.sees('(2/36)')
  await app.tap('未提交(33)')
  await app.sees('已驳回，等待重新提交')
  await app.tap(app.top.getByRole('button', { name: '提交情况' }))
  await app.tap('未阅')
  await expect(app.top.getByRole('button', { name: /林知夏|许沐阳|魏乐瑶/ })).toHaveCount(0)
})

test('nobody is sent back for answers that the teacher has not seen', async ({ app, school }) => {
  const term = publishForm(school)
  const child = term.recipients.find(({ userName }) => userName === '林知夏')!
  const correct = (phone: string) => school.formAnswers.handIn(term, child, ['妈妈', phone, 0, null, null])
  correct('138')
  await app.as(school.people.classTeacher)
  await app.open(pages.tracking, { termId: term.id, isteacher: 1 })
  await expect(app.top.getByRole('button', { name: /林知夏/ })).toBeVisible()
  correct('1380')
  await app.tap(app.top.getByRole('button', { name: /林知夏/ }))
  await app.sees('1380')
  await app.fill('请输入驳回理由', '号码不全')
  correct('13800001111')
  await app.tap('驳回')
  await app.toast('这份答卷已有改动，请重新查看')
  await app.sees('13800001111')
  expect(child.commit!.status).toBe(0)
  await expect(app.top.getByPlaceholder('请输入驳回理由')).toHaveValue('号码不全')
})

test('somebody who takes part gets to the form at once, and sees nobody’s answers', async ({
  app,
  school,
}) => {
  const { people, classes } = school
  const term = publishForm(school, {
    publisher: people.head.identities()[0],
    toGradeNums: [classes.grade3class1.gradeNum],
    toClassIds: [],
  })
  const child = term.recipients.find(({ userName }) => userName === '林知夏')!
  school.formAnswers.handIn(term, child, ['家长', '1', 0, null, null])
  await app.as(people.parentOfOne)
  await app.open('pages/tab/index/index')
  // Its own page may be gone before anybody has seen it.
  await app.page.evaluate(address => (location.hash = address), `${pages.tracking}?termId=${term.id}`)
  await app.shows(pages.form)
  await app.back()
  await app.shows(pages.tracking)
  await app.sees('我需提交')
  await app.tap('林知夏')
  await expect(app.top.getByText('导出')).toHaveCount(0)
  await expect(app.top.getByText('未提交')).toHaveCount(0)
  await app.shows(pages.tracking)
})

test('answers, files and decisions are for those whom they concern', async ({ school }) => {
  const { people } = school
  const term = publishForm(school)
  const child = term.recipients.find(({ userName }) => userName === '许沐阳')!
  school.formAnswers.handIn(term, child, ['家长', '1', 0, null, null])
  const commitId = child.commit!.id
  const ask = async (who: typeof people.head, path: string, fields: Record<string, unknown>) => {
    const { acctToken } = school.sessions.start(who)
    const headers = { accttoken: acctToken, token: who.identities()[0]!.token }
    return school.answer({ path: `api-infoGather/${path}`, entries: Object.entries(fields), headers })
  }
  const contents = [{ number: 1, value: '别人' }]
  const refused: [typeof people.head, string, Record<string, unknown>][] = [
    [people.parentOfTwo, 'commit/contents', { commitId }],
    [people.parentOfTwo, 'commit/addCommit', { termId: term.id, identityId: child.id, contents }],
    [people.parentOfTwo, 'commit/reject', { commitId, reason: '不好' }],
    [people.parentOfTwo, 'commit/readListInfo', { termId: term.id, readStatus: 1 }],
    [people.gradeLeader, 'commit/commitDetails', { termId: term.id }],
    [people.gradeLeader, 'commit/exportExcelUrl', { termId: term.id }],
    [people.gradeLeader, 'term/stopTerm', { id: term.id }],
    [people.gradeLeader, 'term/batchDelete', { ids: [term.id], chainsIds: [] }],
    [people.kindergartenParent, 'term/termInfo', { termId: term.id }],
  ]
  for (const [who, path, fields] of refused) expect((await ask(who, path, fields)).code, path).toBe(0)
  expect(child.commit).toMatchObject({ status: 0, contents: [{ value: '家长' }, {}, {}, {}, {}] })
  child.commit!.status = 1
  const [own, others] = await Promise.all(
    [people.classTeacher, people.parentOfTwo].map(who => ask(who, 'commit/list', { termId: term.id })),
  )
  expect(JSON.stringify(own!.data)).toContain('"status":1')
  expect(JSON.stringify(others!.data)).not.toContain('"status"')
  expect((await ask(people.parentOfOne, 'commit/contents', { commitId })).code).toBe(1)
})
