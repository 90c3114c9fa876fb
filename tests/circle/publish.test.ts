/*
 * Checks which form fields the editor sends for each kind of author and choice of readers, and
 * what becomes of a text when sending goes wrong. Most of these tests open the editor with
 * `write`, choose people with `pick` and read the outgoing request with `sent`. Since `sent`
 * refuses the post in the service's place, the editor stays open and one test can go through
 * several choices in a row, each building on what the page still holds. The tests that need the
 * post to arrive tap the button themselves.
 */
import type { Route } from '@playwright/test'
import type { Account } from '../../school/records/types'
import { expect, type Phone, test } from '../fixtures'

const feed = 'pages_message/circle/circle'
const editor = 'pages_message/circle/addcircle/addcircle'
const publishing = '**/AddCircle'

/**
 * A field sent once is a plain string, a repeated one a list in the order sent.
 */
type Sent = Record<string, string | string[]>

/** What goes out as the page stands; the service refuses it, so that the page stays. */
async function sent(app: Phone): Promise<Sent> {
  // The refusal stays in force for the rest of the test, so after the first call no post of this
  // page reaches the service.
  await app.page.route(publishing, route => route.fulfill({ json: { code: 0, msg: '', data: null } }))
  const [request] = await Promise.all([app.page.waitForRequest(publishing), app.tap('发 布')])
  const fields = new URLSearchParams(request.postData() ?? '')
  return Object.fromEntries(
    [...new Set(fields.keys())].map(name => {
      // person_ids=1001&person_ids=1002 becomes ['1001', '1002'], while a lone remindUserList=1002
      // stays '1002'. Expectations have to follow this difference.
      const values = fields.getAll(name)
      return [name, values.length > 1 ? values : values[0]!]
    }),
  )
}

/**
 * Waits for the editor at the end, so `sent` can be called straight after it.
 */
async function pick(app: Phone, opener: string, names: string[]): Promise<void> {
  await app.tap(`选择${opener}`)
  await app.shows('pages/common_pages/select_person')
  for (const name of names) await app.tap(app.top.getByRole('checkbox').filter({ hasText: name }))
  await app.tap('确定')
  await app.shows(editor)
}

async function write(app: Phone, account: Account): Promise<void> {
  await app.as(account)
  await app.open(editor)
  await app.fill('请输入...', '你好')
}

test('the head writes to the school, to teachers, to classes or to some of their families', async ({
  app,
  school,
}) => {
  const post = { releaseText: '你好', openType: '1' }
  await write(app, school.people.head)
  await app.tap('家长')
  expect(await sent(app)).toEqual({ ...post, obj: '3', school_id: '101' })

  await app.tap('教师')
  await pick(app, '指定人：', ['陈静怡', '梁国平'])
  await pick(app, '提醒谁看：', ['梁国平'])
  expect(await sent(app)).toEqual({ ...post, obj: '2', person_ids: ['1001', '1002'], remindUserList: '1002' })

  await app.tap('班级')
  // Reminders are not offered for whole classes, and the 1002 chosen under teachers must be gone
  // from the next request.
  await expect(app.top.getByRole('group', { name: '提醒谁看：' })).toHaveCount(0)
  await pick(app, '指定班级：', ['三年级1班', '三年级2班'])
  expect(await sent(app)).toEqual({ ...post, obj: '3', class_ids: ['331', '332'] })
  // Takes the second class out again, which leaves one class to choose families from. The child's
  // id then goes out in place of the class: person_ids '20003' and no class_ids.
  await app.tap(app.top.getByRole('button', { name: '三年级2班' }))
  await app.tap('确定')
  await pick(app, '指定人：', ['许沐阳'])
  expect(await sent(app)).toEqual({ ...post, obj: '3', person_ids: '20003' })

  // What was chosen before does not leak into a post for oneself.
  await pick(app, '提醒谁看：', ['许沐阳'])
  await app.tap(app.top.getByRole('switch'))
  expect(await sent(app)).toEqual({ ...post, openType: '2' })
})

test('each writes as far as the circle’s rights reach', async ({ app, school }) => {
  const { gradeLeader, classTeacher, subjectTeacher } = school.people
  // The editor is sent untouched but for its text, so these are the defaults. The subject
  // teacher's equals what the head gets by turning the switch: a post for oneself, without any
  // readers.
  const cases: [Account, Sent][] = [
    [gradeLeader, { openType: '1', obj: '3', grade_ids: '3' }],
    [classTeacher, { openType: '1', obj: '3', class_ids: '331' }],
    [subjectTeacher, { openType: '2' }],
  ]
  for (const [account, expected] of cases) {
    await write(app, account)
    expect(await sent(app), account.userName).toEqual({ releaseText: '你好', ...expected })
  }
})

test('families write to their class, or to some of it and its teachers', async ({ app, school }) => {
  await write(app, school.people.parentOfOne)
  await app.sees(/本班老师依然可见/)
  expect(await sent(app)).toEqual({ releaseText: '你好', openType: '1', obj: '1', class_ids: '331' })
  await pick(app, '指定同学可见：', ['林知夏'])
  // Compares the named fields alone; what else goes along is left open here.
  expect(await sent(app)).toMatchObject({ obj: '1', person_ids: '20001' })
})

test('who reaches all schools chooses among them', async ({ app, school }) => {
  // Has to stand before `write`, which opens the editor and with it brings the request for the
  // rights.
  await app.page.route('**/getMenuLevel', route =>
    route.fulfill({ json: { code: 1, msg: '', data: { level: 100, add: true } } }),
  )
  await write(app, school.people.head)
  await app.tap('教师')
  // With no school chosen none is named. Naming one changes obj from 2 to 1 and adds schoolIdList.
  expect(await sent(app)).toEqual({ releaseText: '你好', openType: '1', obj: '2' })
  await app.tap('选择学校')
  await pick(app, '指定学校：', ['澄翊幼儿园'])
  expect(await sent(app)).toMatchObject({ obj: '1', schoolIdList: '102' })
})

test('nothing empty goes out, nothing written is lost, and what homework shares travels along', async ({
  app,
  school,
}) => {
  const shareList = [{ id: 71, userName: '许沐阳', userId: 20003 }]
  const [author] = school.people.classTeacher.identities()
  // An equal one from before is another one.
  school.circle.publish({ author: author!, text: '真棒', audience: [] })
  await app.as(school.people.classTeacher)
  await app.open(editor, {
    shareType: 1,
    shareTitle: '以下是 ‘口算 & 100%’ 获得优秀的同学',
    shareKeyId: 9,
    shareList,
  })
  await app.sees('提到的名单：')
  await app.fill('请输入...', '')
  await app.tap('发 布')
  await app.toast('请添加内容')
  // An ordinary space, a full-width one and a line break: the full-width space must count as blank
  // too.
  await app.fill('请输入...', ' 　\n')
  await app.tap('发 布')
  await app.toast('内容不能全是空格')
  await app.fill('请输入...', '真棒')

  const unplugged = (route: Route) => route.abort()
  // Cut off once, so this attempt never reaches the service, and the tap after the next goes
  // through.
  await app.page.route(publishing, unplugged, { times: 1 })
  await app.tap('发 布')
  await app.toast('没有收到回应，可能已经成功')
  await expect(app.top.getByPlaceholder('请输入...')).toHaveValue('真棒')
  await app.back()
  await app.toast(/退出会丢失修改的内容/)
  await app.shows(editor)

  // It arrives, though nobody hears so.
  const count = school.circleRecords.posts.length
  // Stored, but unanswered. The page has to find out by itself that the post is there, and must
  // not mistake the equal one from before for it.
  school.fail('api-Circle/AddCircle', { lost: true })
  await app.tap('发 布')
  // The feed was not open: home leads there.
  await app.shows(feed)
  // Two posts carry this text now. The newer one comes first, and it alone was given the shared
  // names.
  await expect(app.top.locator('article').filter({ hasText: '真棒' }).first()).toContainText('@许沐阳')
  expect(school.circleRecords.posts).toHaveLength(count + 1)
  expect(school.circleRecords.posts[0]).toMatchObject({ shareType: 1, shareKeyId: 9, shared: shareList })
})

test('what was written outlives an expired sign-in, with those whom it was meant for', async ({
  app,
  school,
}) => {
  await write(app, school.people.parentOfOne)
  await pick(app, '指定同学可见：', ['林知夏'])
  // This refusal leads to the sign-in page, and the text and the chosen classmate have to survive
  // the way there and back.
  school.fail('api-Circle/AddCircle', { code: 2001 })
  await app.tap('发 布')
  await app.signInAgain()
  await app.shows(editor)
  await expect(app.top.getByPlaceholder('请输入...')).toHaveValue('你好')
  expect(await sent(app)).toMatchObject({ person_ids: '20001' })
})

test('classmates whose list was lost come when somebody is to be reminded', async ({ app, school }) => {
  // Fails while the editor opens, hence the toast before anything is chosen. The choice below
  // works only if the list is asked for again.
  school.fail('api-public/getClassStu', { status: 500 })
  await write(app, school.people.parentOfOne)
  await app.toast('网络或服务器出错')
  await pick(app, '提醒谁看：', ['林知夏'])
  expect(await sent(app)).toMatchObject({ class_ids: '331', remindUserList: '20001' })
})
