import type { Student } from '../../school/records/types'
import { rosterTabs, sortRoster } from '../../src/features/roster/roster'
import { expect, type Phone, test } from '../fixtures'
import { test as schoolTest } from '../school/client'

const list = 'pages_manage/studentManagement/Managementindex'
const form = 'pages_manage/studentManagement/modifymessage'
const preview = 'pages_manage/studentManagement/studentInfoPreviewImage'
const facePhoto = 'pages_other/updata_photo/updata_photo'

const png = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNkYPhfDwAChwGA60e6kgAAAABJRU5ErkJggg==',
  'base64',
)

/** Chooses a picture from the album, once its sheet is open. */
const fromAlbum = (app: Phone) => app.choosePictures(['相册'], ['picture.png'], png)

/** Answers a question; the page below it has buttons of the same names. */
const answer = (app: Phone, word: string) =>
  app.tap(app.page.locator('.overlays footer').getByText(word, { exact: true }))

async function choose(app: Phone, field: string, item: string) {
  await app.tap(app.top.getByText(field, { exact: true }).locator('..').getByRole('button').last())
  await app.tap(app.page.getByRole('option', { name: item }))
}

test('tabs count the bound ones and the photographed ones, among those who are searched', () => {
  const students = Array.from({ length: 10 }, (_, studentId) => ({
    studentId,
    userName: studentId < 4 ? '张三' : '李四',
    personCode: '',
    isBind: [1, '1', 0, '0', null][studentId % 5] as number,
    image: studentId % 3 ? 'photo.png' : ['', null][studentId % 2],
  }))
  const counts = (text: string) => sortRoster(students, text).map(({ length }) => length)
  expect(rosterTabs.map(({ text }) => text)).toEqual(['全部', '已绑定', '未绑定', '有照片', '没照片'])
  expect(counts('')).toEqual([10, 4, 6, 6, 4])
  expect(counts('三')).toEqual([4, 2, 2, 2, 2])
  expect(counts('王')).toEqual([0, 0, 0, 0, 0])
})

test('a new child is entered, found, photographed, given a class, changed and deleted', async ({
  app,
  school,
}) => {
  const { directory, classes, people } = school
  const count = directory.studentsIn(classes.grade3class1).length
  const row = app.top.locator('.student', { hasText: '白小满' })
  const act = async (action: string) => {
    await app.tap('操作白小满')
    await app.tap(action)
  }
  await app.as(people.classTeacher)
  await app.open(list)
  await app.sees(`全部(${count})`)
  await app.tap('添加学生')
  await app.shows(form)
  await app.tap('确定')
  await app.toast('请输入姓名')
  await app.fill('请输入姓名', '白小满')
  await app.tap('确定')
  await app.toast('请选择作息')
  await choose(app, '作息类型：', '住校生作息')
  for (const way of ['上传核酸码', '重新上传']) {
    await app.tap(way)
    await fromAlbum(app)
    await expect(app.top.getByLabel('查看核酸码')).toBeVisible()
  }
  await expect.poll(() => school.calls('api-public/upload').length).toBe(2)
  school.fail('api-student/createStudents', { code: 0, msg: '名单正在导入，请稍后再试' })
  await app.tap('确定')
  await app.sees('名单正在导入，请稍后再试')
  await answer(app, '确定')
  expect(await app.top.getByPlaceholder('请输入姓名').inputValue()).toBe('白小满')
  await app.tap(app.top.getByRole('button', { name: '确定' }))
  await app.shows(list)
  await app.toast('操作成功')
  const { fields } = school.calls('api-student/createStudents').at(-1)!
  expect(Object.keys(fields).sort()).toEqual(['attId', 'rest_id', 'school_id', 'user_name'])

  await app.sees(`全部(${count + 1})`)
  await app.fill('请输入名称', '小满')
  await app.sees('全部(1)')
  await app.tap('白小满的照片')
  await app.tap('确认开始上传')
  await app.tap('相册')
  await fromAlbum(app)
  await app.sees('设置成功')
  await app.tap('确定')
  await app.tap('返回')
  await app.sees('有照片(1)')

  await act('修改学生信息')
  await app.sees('住校生作息')
  await choose(app, '班级：', '三年级1班')
  await app.tap('确定')
  await app.shows(list)
  const child = directory.studentsIn(classes.grade3class1).at(-1)!
  expect(child).toMatchObject({
    userName: '白小满',
    image: expect.stringMatching(/^\/schoolApp\/files\//) as unknown,
  })

  await act('删除学生')
  await app.sees('确定要把该学生从班级中删除？')
  await answer(app, '取消')
  await expect(row).toHaveCount(1)
  await act('删除学生')
  await answer(app, '确定')
  await app.sees('全部(0)')
  await app.tap(app.top.getByRole('button', { name: '取消' }))
  await app.sees(`全部(${count})`)
  expect(directory.student(child.studentId)).toBeUndefined()
})

test('a photo taken while the form is open is shown there, and stays', async ({ app, school }) => {
  const [student] = school.directory.studentsIn(school.classes.grade3class1)
  const before = student!.image
  await app.page.context().grantPermissions(['camera'])
  await app.as(school.people.classTeacher)
  await app.open(list)
  await app.tap(`操作${student!.userName}`)
  await app.tap('修改学生信息')
  await app.fill('请输入姓名', '林知秋')
  await app.tap(app.top.locator('.photo').getByText('重新上传'))
  await app.shows(facePhoto)
  await app.tap('重新上传')
  await app.tap('相册')
  await fromAlbum(app)
  await app.sees('设置成功')
  await app.tap('确定')
  await app.tap('返回')
  await app.shows(form)
  await expect(app.top.getByLabel('查看照片').locator('img')).toHaveAttribute('src', /\/files\//)
  // And another one, on a colleague's phone.
  student!.image = '/schoolApp/images/people/woman.svg'
  await app.tap('确定')
  await app.shows(list)
  expect(student).toMatchObject({ userName: '林知秋', image: '/schoolApp/images/people/woman.svg' })
  expect(student!.image).not.toBe(before)
})

test('three thousand children are searched at once, and the list stays where it was left', async ({
  app,
  school,
}) => {
  const { directory, classes } = school
  const [first] = directory.studentsIn(classes.grade1class1)
  for (let at = 1; at <= 3000; at++) {
    const more: Partial<Student> = {
      studentId: 50_000 + at,
      personCode: `N${at}`,
      userName: `新生${at}`,
      number: 100 + at,
    }
    directory.students.push({ ...first!, ...more })
  }
  await app.as(school.people.head)
  await app.open(list)
  const rows = app.top.locator('.student')
  const scroller = app.top.locator('.list')
  await app.sees('林致远')
  await scroller.evaluate(body => body.scrollTo(0, 1500 * 68))
  await expect(rows.nth(15)).toContainText('新生')
  expect(await rows.count()).toBeLessThan(60)
  const name = (await rows.nth(15).textContent())!.replace('操作', '')
  await app.tap(`操作${name}`)
  await app.tap('修改学生信息')
  await app.shows(form)
  await app.tap('查看照片')
  await app.shows(preview)
  await expect(app.top.locator('[aria-hidden=false] h1')).toHaveText(name)
  expect(await app.top.locator('article').count()).toBeLessThan(12)
  await app.back()
  await app.back()
  await app.shows(list)
  await expect(app.top.getByText(name, { exact: true })).toBeInViewport()
  expect(await scroller.evaluate(body => body.scrollTop)).toBe(1500 * 68)

  await app.fill('请输入名称', '新生2999')
  await expect(rows).toHaveText(['新生2999操作'])
  await app.tap(app.top.getByRole('tab', { name: '没照片(0)' }))
  await app.toast('没有数据')
  await app.sees('没有更多数据')
})

test('pictures are looked through around the end of the list', async ({ app, school }) => {
  const students = school.directory.studentsIn(school.classes.grade3class1).slice(0, 5)
  await app.as(school.people.classTeacher)
  const codes = { imageKey: 'fileUrl', objectKey: 'attachmentList' }
  await app.open(preview, { list: students, currentIndex: 2, ...codes })
  const card = app.top.locator('[aria-hidden=false] article')
  await expect(card).toHaveText(students[2]!.userName)
  const swipe = () =>
    app.top
      .locator('.carousel')
      .evaluate(strip => strip.scrollBy({ left: strip.clientWidth * 0.9, behavior: 'smooth' }))
  for (const next of [3, 4, 0]) {
    await swipe()
    // The fourth of a class has no test code.
    await expect(card).toHaveText(students[next]!.userName + (next === 3 ? '没有数据可预览' : ''))
  }
})

test('a child that is gone leads back to the roster', async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  await app.open(list)
  school.fail('api-student/getStudent', { code: 0, msg: '没有找到该学生' })
  await app.tap('操作林知夏')
  await app.tap('修改学生信息')
  await app.toast('没有找到该学生')
  await app.shows(list)
})

test('classes and rests that did not come are asked for again by a tap', async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  await app.open(list)
  school.fail('api-public/getClassList', { status: 500 })
  school.fail('api-student/selSchoolRest', { status: 500 })
  await app.tap('操作林知夏')
  await app.tap('修改学生信息')
  await app.toast('网络或服务器出错')
  await choose(app, '班级：', '三年级2班')
  await choose(app, '作息类型：', '走读生作息')
  await app.tap('确定')
  await app.shows(list)
  expect(school.directory.studentsIn(school.classes.grade3class2).at(-1)!.userName).toBe('林知夏')
})

schoolTest(
  'a deleted child frees its place in after-school care, and was there all the same',
  async ({ client, server }) => {
    const { care, people, classes } = server.school
    const { student, course } = care.registrations.find(
      one => one.status === 2 && one.student.classId === classes.grade3class1.classId,
    )!
    const places = care.taken(course).length
    const marks = () => course.lessons.map(lesson => care.roll(lesson).get(student))
    const before = marks()
    await client.as(people.classTeacher)
    await client.ask('api-student/delStu', { student_id: String(student.studentId) })
    expect(care.taken(course)).toHaveLength(places - 1)
    const gone = course.lessons.findIndex(({ day }) => day >= server.school.today())
    expect(before.slice(0, gone)).toContain(0)
    expect(marks()).toEqual(before.map((mark, at) => (at < gone ? mark : 3)))
  },
)

schoolTest('the roster is for those who lead the children', async ({ client, server }) => {
  const { people, classes, directory } = server.school
  const [student] = directory.studentsIn(classes.grade3class1)
  const id = String(student!.studentId)
  const change = {
    student_id: id,
    user_name: '别人',
    rest_id: '1',
    class_id: '331',
    image: 'https://example.com/x.png',
  }
  const cases = [
    ['classTeacher', 36, 1],
    ['gradeLeader', 69, 1],
    ['head', 135, 1],
    ['teacherAndParent', 32, 0],
    ['subjectTeacher', undefined, 0],
    ['parentOfTwo', undefined, 0],
    ['kindergartenTeacher', 30, 0],
  ] as const
  for (const [who, size, code] of cases) {
    await client.as(people[who])
    const roster = await client.ask<unknown[] | null>('api-student/isYesOrNoBind', {
      schoolId: '101',
      status: '3',
    })
    expect(roster.data?.length, who).toBe(size)
    expect(await client.ask('api-student/getStudent', { id }), who).toMatchObject({ code })
    expect(await client.ask('api-student/updateStudent', change), who).toMatchObject({ code })
    if (!code) expect(await client.ask('api-student/delStu', { student_id: id }), who).toMatchObject({ code })
  }
  expect(student!.image).toMatch(/^\/schoolApp\/images/)

  await client.as(people.classTeacher)
  const elsewhere = { ...change, user_name: '半途', class_id: String(classes.kindergarten1.classId) }
  expect(await client.ask('api-student/updateStudent', elsewhere)).toMatchObject({ code: 0 })
  expect(student!.userName).toBe('别人')
})

test('a child whose answer got lost stands in the roster once, also beside a namesake', async ({
  app,
  school,
}) => {
  const [namesake] = school.directory.studentsIn(school.classes.grade3class1)
  await app.as(school.people.classTeacher)
  await app.open(list)
  await app.sees(namesake!.userName)
  // From any of the tabs.
  await app.tap(app.top.getByRole('tab', { name: /未绑定/ }))
  await app.tap('添加学生')
  await app.fill('请输入姓名', namesake!.userName)
  await choose(app, '作息类型：', '走读生作息')
  const rows = () => app.top.locator('.student', { hasText: namesake!.userName })

  // It has not arrived, and an older child of this name is another one.
  school.fail('api-student/createStudents', { drop: true })
  await app.tap('确定')
  await app.toast('没有收到回应，可能已经成功，请核对后再试')
  school.fail('api-student/createStudents', { lost: true })
  await app.tap('确定')
  await app.shows(list)
  await app.tap(app.top.getByRole('tab', { name: /全部/ }))
  await expect(rows()).toHaveCount(2)
  expect(school.calls('api-student/createStudents')).toHaveLength(1)
})

test('two who change one child both have their way, and nobody is overruled unseen', async ({
  app,
  school,
}) => {
  const [child] = school.directory.studentsIn(school.classes.grade3class1)
  await app.as(school.people.gradeLeader)
  await app.open(list)
  await app.tap(`操作${child!.userName}`)
  await app.tap('修改学生信息')
  await app.fill('请输入姓名', '林知秋')
  const { classId } = school.classes.grade3class2
  Object.assign(child!, { userName: '林小夏', classId })
  await app.tap('确定')
  await app.toast('资料刚被他人修改（林小夏，三年级2班），请核对后再保存')
  await app.tap('确定')
  await app.shows(list)
  expect(child).toMatchObject({ userName: '林知秋', classId })
})
