import { expect, type Phone, test } from '../fixtures'
import { pages, sendPictures } from './pages'

const create = 'api-homework/createStudentTask'

const field = (app: Phone, name: string) => app.top.getByLabel(name, { exact: true })

test('homework reaches the children it is for, and nobody else', async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  await app.open(pages.list)
  await app.tap('添加')
  await app.shows(pages.editor)
  await expect(field(app, '作业名称：')).toHaveValue(/数学家庭作业$/)
  await app.fill('作业名称：', '口算 & 竖式 100%')
  await app.tap('录音')
  await sendPictures(app, '上传文件', ['一.png', '二.png', '三.png'], true)
  await app.shows(pages.editor)

  await app.tap('范围：')
  await app.tap(app.top.getByRole('checkbox', { name: '三年级1班' }))
  await app.tap('展开三年级1班')
  await app.tap(app.top.getByRole('checkbox').filter({ hasText: '许沐阳' }))
  await app.tap('确定')
  await app.sees('已选择35人')
  await app.tap('发布')

  // The list opens what it has just got.
  await app.shows(pages.detail)
  await app.sees('共35个学生')
  const [sent] = school.calls(create)
  expect(sent!.fields).toMatchObject({
    taskName: '口算 & 竖式 100%',
    releaseType: '4',
    course: '数学',
    content: '今次作业如下',
    excellentNum: '3',
    autoCal: '1',
    endTime: expect.stringMatching(/ 22:00:00$/),
  })
  expect(sent!.fields).not.toHaveProperty('autoSend')
  expect(sent!.fields.usersId).toHaveLength(35)

  const mother = await app.another()
  await mother.as(school.people.parentOfTwo)
  await mother.open(pages.tasks)
  await mother.sees('口算 & 竖式 100%')
  const father = await app.another()
  await father.as(school.people.parentOfOne)
  await father.open(pages.tasks)
  await father.sees('口算练习第12页')
  await expect(father.top.getByText('口算 & 竖式 100%')).toHaveCount(0)
  const todos = (account: typeof school.people.head) => school.todos.of(account.identities()[0]!)
  expect(todos(school.people.parentOfTwo)).toMatchObject([{ type: 2, content: '口算 & 竖式 100%' }])
  expect(todos(school.people.parentOfOne)).toEqual([])
})

test('a form keeps what was typed, whatever comes late or fails', async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  school.fail('api-homework/getSubjectOptionSynchronized', { delay: 1500 })
  await app.open(pages.editor, { index: '0' })
  await app.fill('作业名称：', '我的作业')
  await app.sees('数学')
  await expect(field(app, '作业名称：')).toHaveValue('我的作业')

  await app.back()
  await app.toast('当前有修改的内容未提交')
  await app.shows(pages.editor)

  school.fail(create, { msg: '网络繁忙' })
  await app.tap('发布')
  await app.toast('网络繁忙')
  await expect(field(app, '作业名称：')).toHaveValue('我的作业')

  await app.fill('评优名额：', '3个')
  await field(app, '评优名额：').blur()
  await app.toast('不能包含除数字以外的字符')
  await expect(field(app, '评优名额：')).toHaveValue('3')
  await app.fill('评优名额：', '５')
  await field(app, '评优名额：').blur()
  await expect(field(app, '评优名额：')).toHaveValue('5')
  // The tap that leaves the field publishes nothing either.
  await app.fill('评优名额：', '8个')
  await app.tap('发布')
  await expect(field(app, '评优名额：')).toHaveValue('5')

  await app.tap(app.top.getByRole('switch', { name: '定时发布' }))
  await app.tap('发布')
  await app.toast('请选择定时发布时间')
  await app.tap(app.top.getByRole('switch', { name: '定时发布' }))
  await app.tap('删除三年级1班')
  await app.tap('删除三年级2班')
  await app.tap('发布')
  await app.toast('请选择范围')
  await app.fill('作业名称：', ' ')
  await app.tap('发布')
  await app.toast('请输入作业名称')
  expect(school.calls(create)).toHaveLength(0)
})

test('what did not come at first is asked for again where it is missing', async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  school.fail('api-homework/selectCreateModel', { status: 500 })
  await app.open(pages.templates)
  await app.tap('重新加载')
  await app.sees('整理书包')

  school.fail('api-homework/getSubjectOptionSynchronized', { status: 500 })
  school.fail('api-homework/getTeacherBeltStudent', { status: 500 })
  await app.tap('自定义创建')
  await app.tap(app.top.getByRole('button', { name: '请选择', exact: true }))
  await app.tap(app.page.getByRole('option', { name: '数学' }))
  await expect(field(app, '作业名称：')).toHaveValue(/数学家庭作业$/)
  await app.tap('范围：')
  await app.shows('pages/common_pages/select_person')
  await app.back()
  await expect(app.top.getByRole('button', { name: /^删除三年级/ })).toHaveCount(2)
})

test.describe('with a quick thumb', () => {
  test.use({ hasty: true })

  test('a double tap takes away one class, not the next one too', async ({ app, school }) => {
    await app.as(school.people.classTeacher)
    await app.open(pages.editor)
    await app.top.getByRole('button', { name: '删除三年级1班' }).dblclick({ delay: 20 })
    await app.tap('发布')
    await expect.poll(() => school.calls(create)).toHaveLength(1)
    const classes = JSON.parse(String(school.calls(create)[0]!.fields.taskList)) as { className: string }[]
    expect(classes.map(({ className }) => className)).toEqual(['2班'])
  })
})

test('whom homework is for outlives an expired sign-in', async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  for (const [page, given] of [
    [pages.editor, { index: '1' }],
    [pages.secondStep, { data: { taskName: '每日阅读', releaseType: 1 } }],
  ] as const) {
    await app.open(page, given)
    await app.tap('范围：')
    await app.tap('展开三年级1班')
    await app.tap(app.top.getByRole('checkbox').filter({ hasText: '许沐阳' }))
    await app.tap('确定')
    await app.sees('已选择1人')
    await app.tap(app.top.getByRole('switch', { name: '自动催收' }))
    school.fail(create, { code: 2001 })
    await app.tap('发布')
    await app.signInAgain()
    await app.shows(page)
    await app.sees('已选择1人')
    const before = school.calls(create).length
    await app.tap('发布')
    await expect.poll(() => school.calls(create).length).toBe(before + 1)
    const { fields } = school.calls(create).at(-1)!
    expect(fields).toMatchObject({ releaseType: '1', autoCal: '0' })
    expect([fields.usersId].flat()).toHaveLength(1)
  }
})

test('a photo of the exercise is homework in a few taps', async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  await app.open('pages/tab/index/index')
  await app.choosePictures(['发布作业'], ['练习.png'])
  await app.shows(pages.editor)
  await app.sees('练习.png')
  await app.tap('发布')
  await app.shows(pages.detail)
  await app.sees('练习.png')
  expect(school.calls(create)[0]!.fields.releaseType).toBe('0')
})

test('a photo that did not get through waits for another try, and nothing goes out without it', async ({
  app,
  school,
}) => {
  await app.as(school.people.classTeacher)
  await app.open('pages/tab/index/index')
  school.fail('api-public/upload', { status: 502 })
  await app.choosePictures(['发布作业'], ['练习.png'])
  await app.shows(pages.editor)
  await app.toast('未知错误')
  await app.tap('发布')
  await app.toast('照片还没有上传成功，请重新上传或移除')
  expect(school.calls(create)).toHaveLength(0)
  await app.tap(app.top.getByRole('button', { name: '重新上传' }))
  await app.tap(app.top.getByRole('button', { name: '重命名练习.png' }))
  await app.tap('取消')
  await app.tap('发布')
  await app.shows(pages.detail)
  await app.sees('练习.png')
})

test('homework whose answer was lost is not set twice', async ({ app, school }) => {
  const { classes, people, homeworkRecords } = school
  const [author] = people.classTeacher.identities()
  const set = () => homeworkRecords.homework.filter(({ taskName }) => taskName === '口算').length
  school.homework.give({
    to: [classes.grade3class1],
    author,
    taskName: '口算',
    releaseType: 0,
    course: '数学',
  })
  await app.as(people.classTeacher)
  await app.open(pages.list)
  await app.tap('添加')
  await app.sees('数学')
  await app.fill('作业名称：', '口算')
  school.fail(create, { lost: true })
  await app.tap('发布')
  await app.shows(pages.detail)
  await app.sees('共69个学生')
  expect(set()).toBe(2)

  // Nor where the line stays broken for a while, and the teacher tries again.
  await app.open(pages.editor)
  await app.sees('数学')
  await app.fill('作业名称：', '口算')
  const list = 'api-homework/getTeacherReleaseTaskPage'
  school.fail(create, { lost: true })
  school.fail(list, { delay: 1 })
  school.fail(list, { drop: true })
  await app.tap('发布')
  await app.toast('没有收到回应，可能已经成功，请核对后再试')
  await app.tap('发布')
  await app.shows(pages.detail)
  expect(school.calls(create)).toHaveLength(2)
  expect(set()).toBe(3)

  // What stands there must be known first: without it nothing goes out.
  await app.open(pages.editor)
  await app.sees('数学')
  await app.fill('作业名称：', '口算')
  school.fail(list, { drop: true })
  await app.tap('发布')
  await app.toast('网络连接失败，请稍后重试')
  expect(school.calls(create)).toHaveLength(2)
  await app.tap('发布')
  await app.shows(pages.detail)
  expect(set()).toBe(4)
})

test('homework that waits for its time is its teacher’s alone until then', async ({ app, school }) => {
  const { classes, people } = school
  const tomorrow = new Date(school.now().getTime() + 86_400_000)
  const autoSend = `${tomorrow.toLocaleDateString('sv')} 07:00`
  const endTime = `${tomorrow.toLocaleDateString('sv')} 22:00:00`
  const [author] = people.classTeacher.identities()
  school.homework.give({ to: [classes.grade3class1], author, taskName: '明天的作业', autoSend, endTime })
  await app.as(people.classTeacher)
  await app.open(pages.list)
  await expect(app.top.getByRole('article').filter({ hasText: '明天的作业' })).toContainText('定时发布中')
  await app.as(people.parentOfOne)
  await app.open(pages.tasks)
  await app.sees('口算练习第12页')
  await expect(app.top.getByText('明天的作业')).toHaveCount(0)
})

test('a template fills the form, and stays as it is for the next one', async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  await app.open(pages.templates)
  await app.tap('图片')
  await app.fill('搜索模板', '口算')
  await expect(app.top.getByRole('listitem')).toHaveCount(2)
  await app.tap('口算练习一页')
  await app.shows(pages.editor)
  await expect(field(app, '作业名称：')).toHaveValue('口算练习一页')
  await app.tap('删除口算练习一页.txt')
  await expect(app.top.getByText('口算练习一页.txt')).toHaveCount(0)
  await app.back()
  await app.toast('当前有修改的内容未提交')
  await app.back()
  await app.shows(pages.templates)
  // The search does not outlive the visit.
  await app.sees('练字一页')
  await app.tap('口算练习一页')
  await app.sees('口算练习一页.txt')
})

test('what was prepared elsewhere goes to everybody, and is withdrawn again', async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  await app.open(pages.secondStep, { data: { taskName: '每日阅读', content: '二十分钟', releaseType: 0 } })
  await app.sees('默认全部人')
  const reminds = app.top.getByRole('switch', { name: '自动催收' })
  await app.tap(reminds)
  await app.tap('上一步')
  await app.toast('当前有修改的内容未提交')
  await app.tap(reminds)
  await app.tap('发布')
  await app.shows(pages.list)
  await expect(app.top.getByRole('article').first()).toContainText('查阅统计：0/36')
  expect(school.calls(create)[0]!.fields).toMatchObject({ content: '二十分钟', excellentNum: '3' })
  expect(school.calls(create)[0]!.fields).not.toHaveProperty('usersId')

  await app.tap(app.top.getByRole('button', { name: /提交类型：无需线上提交/ }).first())
  await app.sees('共69个学生')
  await app.tap('撤回')
  await app.tap('确定')
  await app.shows(pages.list)
  await app.sees('口算练习第12页')
  await expect(app.top.getByText('每日阅读')).toHaveCount(0)
  expect(school.todos.of(school.people.parentOfOne.identities()[0]!)).toEqual([])
})
