import { expect, test } from '../fixtures'
import { press } from '../media/hand'
import { pages, sendPictures, workOf } from './pages'

const submit = 'api-homework/updateStudentTaskSubmit'

test('a family hands in, gets it back with a reason, and hands in again', async ({ app, school }) => {
  const { people, classes } = school
  const homework = school.homework.give({ to: [classes.grade3class1], taskName: '竖式练习' })
  const work = workOf(school, homework, '许沐阳')
  const [father] = people.parentOfOne.identities()
  await app.as(people.parentOfOne)
  await app.open(pages.tasks)
  await app.tap(app.top.getByRole('button', { name: /立即提交/ }))
  await app.shows(pages.work)
  await app.tap('提交')
  await app.toast('提交内容不能为空')

  await sendPictures(app, '添加图片', ['一.png', '二.png'])
  await app.shows(pages.work)
  await app.tap('删除二.png')
  await expect.poll(() => school.calls('api-public/delAttachment').length).toBe(1)
  await app.back()
  await app.toast('当前有修改的内容未提交')
  school.fail(submit, { msg: '网络繁忙' })
  await app.tap('提交')
  await app.tap('确定')
  await app.toast('网络繁忙')
  await app.tap('提交')
  await app.sees('确定提交作业')
  await app.tap('确定')
  await app.shows(pages.tasks)
  await expect(app.top.getByRole('article').first()).toContainText('批阅中')
  expect(work.files.map(({ fileName }) => fileName)).toEqual(['一.png'])
  expect(school.todos.of(father!)).toEqual([])

  const teacher = await app.another()
  await teacher.as(people.classTeacher)
  await teacher.open(pages.work, {
    studentHomeworkId: work.id,
    list: [{ detailNo: work.id }],
    currentIndex: 0,
  })
  await teacher.tap('驳回')
  await teacher.tap('确定')
  await teacher.toast('请输入驳回理由')
  await teacher.tap('驳回')
  await teacher.fill('请输入驳回理由...', '第二题漏了')
  await teacher.tap('确定')
  await teacher.sees('已驳回')
  expect(school.todos.of(father!)).toMatchObject([{ type: 2, content: '竖式练习', reject: '第二题漏了' }])

  await app.tap(app.top.getByRole('button', { name: /批阅中/ }).first())
  await app.sees('第二题漏了')
  // What was handed in before stays there until it is handed in anew.
  await app.tap('删除一.png')
  await expect.poll(() => school.calls('api-public/delAttachment')).toHaveLength(1)
  await sendPictures(app, '添加图片', ['三.png'])
  await app.tap('重新提交')
  await app.sees('确定重新提交作业')
  await app.tap('确定')
  await app.shows(pages.tasks)
  expect(work.files.map(({ fileName }) => fileName)).toEqual(['三.png'])
})

test('who is too late reads so, and reading is enough where nothing is asked for', async ({
  app,
  school,
}) => {
  const { people, classes } = school
  const [father] = people.parentOfOne.identities()
  const reading = school.homework.give({ to: [classes.grade3class1], taskName: '读课文', releaseType: 0 })
  const late = school.homework.give({ to: [classes.grade3class1], taskName: '抄写', reminds: true })
  workOf(school, late, '许沐阳').status = 5
  await app.as(people.parentOfOne)
  await app.open(pages.tasks)
  await app.tap(app.top.getByRole('button', { name: /立即查看/ }))
  await app.sees('读课文')
  await expect(app.top.getByRole('button', { name: '提交' })).toHaveCount(0)
  await expect.poll(() => workOf(school, reading, '许沐阳').status).toBe(1)
  expect(school.todos.of(father!)).toMatchObject([{ content: '抄写' }])
  await app.back()
  await app.tap(app.top.getByRole('button', { name: /超时未提交/ }))
  await app.sees('超时未提交')
  await expect(app.top.getByText('提交的内容:')).toHaveCount(0)
})

test('a family reads no other family’s work unless it was shared with it', async ({ app, school }) => {
  const { people, homeworkRecords, circleRecords, classes } = school
  const [excellent] = homeworkRecords.works(
    ({ status, student, files }) => status === 4 && student.userName === '林知夏' && files.length > 0,
  )
  const { id, student } = excellent!
  await app.as(people.parentOfOne)
  await app.open(pages.work, { id })
  await app.sees('这不是您孩子的作业')
  circleRecords.posts.unshift({
    ...circleRecords.posts[0]!,
    audience: school.audience.children(classes.grade3class1),
    shared: [{ id, userName: student.userName, userId: student.studentId }],
  })
  await app.tap('重新加载')
  await app.sees('优秀作业')
  await expect(app.top.getByRole('button', { name: /^删除|提交$/ })).toHaveCount(0)
})

test('the way on to the next thing costs nothing that was written', async ({ app, school }) => {
  const { people, classes } = school
  for (const [taskName, releaseType] of [['抄写', 1] as const, ['日记', 3] as const])
    school.homework.give({ to: [classes.grade3class1], taskName, releaseType })
  await app.as(people.parentOfOne)
  await app.open(pages.tasks)
  await app.page.evaluate(() => localStorage.removeItem('backlogshow'))
  await app.back()
  await app.tap('立即处理')
  for (const [way, text] of [
    ['下一条', '今天下雪了'],
    ['待办事项', '今天下雪了，我堆了雪人'],
  ] as const) {
    await app.fill('请输入...', text)
    await app.tap(app.top.getByRole('button', { name: way }))
    await app.toast('当前有修改的内容未提交')
    await expect(app.top.getByPlaceholder('请输入...')).toHaveValue(text)
  }
})

test('what a child writes while the work is loaded anew stays, and is not lost by going back', async ({
  app,
  school,
}) => {
  const { people, classes } = school
  const homework = school.homework.give({ to: [classes.grade3class1], taskName: '日记', releaseType: 3 })
  await app.as(people.parentOfOne)
  await app.open(pages.work, { id: workOf(school, homework, '许沐阳').id, isListJump: 1 })
  const field = app.top.getByPlaceholder('请输入...')
  await field.tap()
  const read = 'api-homework/getStudentTaskDesc'
  school.fail(read, { delay: 1000 })
  const finger = await press(app.page, app.top.getByText('日记'))
  for (const pixels of [20, 100, 250]) await finger.slideUp(-pixels)
  await finger.release()
  await app.sees('加载中')
  await app.page.keyboard.insertText('今天下雪了')
  await expect(app.page.getByText('加载中')).toHaveCount(0)
  expect(school.calls(read)).toHaveLength(2)
  await expect(field).toHaveValue('今天下雪了')
  await app.back()
  await app.toast('当前有修改的内容未提交')
})

test('what a child has written outlives an expired sign-in', async ({ app, school }) => {
  const { people, classes } = school
  const homework = school.homework.give({ to: [classes.grade3class1], taskName: '日记', releaseType: 3 })
  const work = workOf(school, homework, '许沐阳')
  await app.as(people.parentOfOne)
  await app.open(pages.work, { id: work.id, isListJump: 1 })
  await app.fill('请输入...', '今天下雪了')
  school.fail(submit, { code: 2001 })
  await app.tap('提交')
  await app.tap('确定')
  await app.signInAgain()
  await app.shows(pages.work)
  await expect(app.top.getByPlaceholder('请输入...')).toHaveValue('今天下雪了')
  await app.tap('提交')
  await app.tap('确定')
  await expect.poll(() => work.text).toBe('今天下雪了')
})

test('who leaves while the work is on its way finds it handed in', async ({ app, school }) => {
  const { people, classes } = school
  school.homework.give({ to: [classes.grade3class1], taskName: '日记', releaseType: 3 })
  await app.as(people.parentOfOne)
  await app.open(pages.tasks)
  await app.tap(app.top.getByRole('button', { name: /立即提交/ }))
  await app.fill('请输入...', '今天下雪了')
  school.fail(submit, { delay: 3000 })
  await app.tap('提交')
  await app.tap('确定')
  await expect.poll(() => school.calls('api-homework/getStudentTaskDesc').length).toBe(2)
  await app.back()
  await app.toast('正在处理，再按一次退出')
  await app.back()
  await app.shows(pages.tasks)
  await app.toast('提交成功')
  await expect(app.top.getByRole('article').first()).toContainText('批阅中')
})

test('two parents who hand in at once lose nothing of each other’s', async ({ app, school }) => {
  const { people, classes } = school
  const homework = school.homework.give({ to: [classes.grade3class1], taskName: '画一画' })
  const work = workOf(school, homework, '许沐阳')
  await app.as(people.parentOfOne)
  await app.open(pages.work, { id: work.id, isListJump: 1 })
  await sendPictures(app, '添加图片', ['妈妈拍的.png'])
  const [theirs] = school.homeworkRecords.works(({ files }) => files.length > 0)[0]!.files
  Object.assign(work, { status: 1, files: [theirs] })
  await app.tap('提交')
  await app.tap('确定')
  await app.toast('作业状态已变化，请核对后再操作')
  await expect(app.top.getByRole('button', { name: /^删除/ })).toHaveCount(2)
  await app.tap('重新提交')
  await app.tap('确定')
  await expect.poll(() => work.files.length).toBe(2)

  const diary = school.homework.give({ to: [classes.grade3class1], taskName: '日记', releaseType: 3 })
  const written = workOf(school, diary, '许沐阳')
  await app.open(pages.work, { id: written.id, isListJump: 1 })
  await app.fill('请输入...', '妈妈写的')
  Object.assign(written, { status: 1, text: '爸爸写的' })
  await app.tap('提交')
  await app.tap('确定')
  await app.toast('作业状态已变化，请核对后再操作')
  await expect(app.top.getByPlaceholder('请输入...')).toHaveValue('爸爸写的\n妈妈写的')
})

test('what was written when the time ran out can still be read', async ({ app, school }) => {
  const { people, classes } = school
  const homework = school.homework.give({ to: [classes.grade3class1], taskName: '日记', releaseType: 3 })
  const work = workOf(school, homework, '许沐阳')
  await app.as(people.parentOfOne)
  await app.open(pages.work, { id: work.id, isListJump: 1 })
  await app.fill('请输入...', '今天下雪了')
  work.status = 5
  await app.tap('提交')
  await app.tap('确定')
  await app.toast('作业状态已变化，请核对后再操作')
  await app.sees('超时未提交')
  await app.sees('没有交上的内容：')
  await app.sees('今天下雪了')
  await app.back()
  await app.toast('当前有修改的内容未提交')
})

test('chosen pictures are not dropped at the first back while they are prepared', async ({ app, school }) => {
  const { people, classes } = school
  const homework = school.homework.give({ to: [classes.grade3class1], taskName: '画一画' })
  await app.as(people.parentOfOne)
  await app.open(pages.work, { id: workOf(school, homework, '许沐阳').id, isListJump: 1 })
  await app.page.evaluate(() => {
    window.createImageBitmap = () => new Promise((_, failed) => setTimeout(failed, 3000))
  })
  await app.choosePictures(['添加图片', '相册'], ['照片.png'], Buffer.alloc(1_500_000))
  await app.tap('压缩图片')
  await app.sees('图片处理中')
  await app.back()
  await app.toast('正在处理，再按一次退出')
  await app.shows('pages/common_pages/upload_list')
  await app.sees('照片.png')
})

test.describe('recordings', () => {
  test('outlive a sign-in that ends while they run or are sent', async ({ app, school }) => {
    const { people, classes } = school
    const to = [classes.grade3class1]
    const work = workOf(school, school.homework.give({ to, taskName: '背诵', releaseType: 4 }), '许沐阳')
    await app.as(people.parentOfOne)
    await app.open(pages.work, { id: work.id, isListJump: 1 })
    await app.tap('点击开始录音')
    await app.sees('剩余：9分58秒')
    school.push.send(people.parentOfOne, { logout: '-1', title: '下线通知', content: '已在另一台手机登录' })
    await app.tap(app.page.getByRole('dialog').getByText('确定'))
    await app.signInAgain()
    await app.shows(pages.work)
    school.fail('api-public/upload', { code: 2001 })
    await app.tap('发送')
    await app.signInAgain()
    await app.shows(pages.work)
    // It is nobody's yet: going back would lose it.
    await app.back()
    await app.toast('当前有修改的内容未提交')
    await app.tap('发送')
    await app.tap(app.top.getByRole('button', { name: '提交' }))
    await app.tap('确定')
    await expect.poll(() => work.files).toHaveLength(1)
  })

  test('are sent, renamed and handed in, and count as unsent while they run', async ({ app, school }) => {
    const { people, classes } = school
    const [file] = school.homeworkRecords.works(({ files }) => files.length > 0)[0]!.files
    const files = [{ ...file!, fileName: '第三单元需要背诵的全部古诗词和课文片段（完整版）.jpg' }]
    const to = [classes.grade3class1]
    const homework = school.homework.give({ to, taskName: '背诵', releaseType: 4, files })
    const work = workOf(school, homework, '许沐阳')
    await app.as(people.parentOfOne)
    await app.open(pages.work, { id: work.id, isListJump: 1 })
    await app.tap('点击开始录音')
    await app.sees('剩余：9分58秒')
    await app.back()
    await app.toast('当前有修改的内容未提交')
    school.fail('api-public/upload', { msg: '空间不足' })
    await app.tap('点击结束录音')
    await app.toast('空间不足')
    await app.tap('提交')
    await app.toast('还有未发送的录音')
    await app.tap('发送')
    // A long name above must not push it off the screen.
    const mark = await app.top.getByRole('button', { name: /^删除录音/ }).boundingBox()
    expect(mark!.x + mark!.width).toBeLessThan(375)
    await app.tap(app.top.getByRole('button', { name: /^重命名录音/ }))
    await app.fill('请输入标题', '')
    await app.tap('确认')
    await app.toast('录音名称不能为空')
    await app.tap(app.top.getByRole('button', { name: /^重命名录音/ }))
    await app.fill('请输入标题', '第一段')
    await app.tap('确认')
    await app.tap(app.top.getByRole('button', { name: '提交' }))
    await app.tap('确定')
    await expect.poll(() => work.status).toBe(1)
    expect(work.files).toMatchObject([{ fileName: '第一段' }])
  })
})
