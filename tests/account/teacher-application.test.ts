import { expect, type Phone, test } from '../fixtures'
import type { School } from '../../school/school'
import { begin, choosePlace, home, pick } from './steps'

const list = 'pages_task/bindClassTeacher/bindClassTeacherApplyList'
const detail = 'pages_task/bindClassTeacher/bindClassTeacherApplyDetail'

/** Somebody's application, as if sent in earlier. */
function apply(school: School, userName: string, account = school.people.nobody) {
  return school.applications.submit(account, school.classes.grade1class2, school.directory.subjects[6], {
    userName,
    applyType: 2,
    applyText: 'null',
    scheduleName: '夏季作息',
  })
}

const row = (app: Phone, name: string) =>
  app.top.locator('.application').filter({ hasText: `申请人：${name}` })

async function hold(app: Phone, name: string, until: () => Promise<void>): Promise<void> {
  const { x, y, width, height } = (await row(app, name).boundingBox())!
  await app.page.mouse.move(x + width / 2, y + height / 2)
  await app.page.mouse.down()
  await until()
  await app.page.mouse.up()
}

test('somebody applies, the head approves, and the next home shows the teacher', async ({ app, school }) => {
  school.fail('api-Apply/SelSubjectManage', { status: 500 })
  await begin(app, school.people.nobody, '申请成为教师')
  await app.toast('网络或服务器出错')
  // The subjects that did not come are asked for again.
  await pick(app, '请选择科目', '音乐')
  await app.tap('提交申请')
  await app.toast('请完善信息')
  school.fail('api-Apply/SelScheduleList', { code: 0, msg: '' })
  await choosePlace(app, '澄翊实验小学', '一年级', '2班')
  await expect(app.top.getByText('作息')).toBeHidden()
  await choosePlace(app, '澄翊实验小学', '一年级', '2班')
  await app.fill('姓名', '江雨桐')
  await app.tap('提交申请')
  await app.toast('请完善信息')
  await pick(app, '请选择作息', '夏季作息')
  await app.tap(app.top.getByRole('switch'))
  await app.tap('提交申请')
  await app.toast('申请成功')
  await app.shows(list)
  await app.sees('班主任(音乐)')

  const office = await app.another()
  await office.as(school.people.head)
  await office.open(home)
  await office.tap('教师审批')
  await office.tap(row(office, '江雨桐'))
  await office.tap('驳回')
  await office.toast('请先输入审批内容')
  await office.tap('通过')
  await office.shows(list)
  await expect(row(office, '江雨桐')).toContainText('✅')

  await app.back()
  await app.back()
  await app.shows(home)
  await app.sees('江雨桐')
  await app.sees('教师办公')
  expect(school.people.nobody.identities()).toMatchObject([{ identity: 1, className: '2班' }])
})

test('only the decided row is loaded anew, from its own page', async ({ app, school }) => {
  for (let number = 12; number >= 0; number--) apply(school, `申请者${number}`)
  await app.as(school.people.head)
  await app.open(list)
  await app.sees('审批列表')
  await row(app, '申请者9').scrollIntoViewIfNeeded()
  await app.tap(row(app, '申请者12'))
  await app.fill('输入内容...', '材料不全')
  await expect(app.top.getByText('null')).toBeHidden()
  await app.tap('驳回')
  await expect(row(app, '申请者12')).toContainText('⛔')
  await expect(row(app, '申请者11')).toContainText('🟩')
  expect(school.calls('api-Apply/SelTeacherApply').at(-1)?.fields).toMatchObject({ page: '2', pagenum: '10' })
  expect(school.applications.all[12]).toMatchObject({ approvalType: 2, approvalText: '材料不全' })
})

test('an applicant takes back only what is their own and still waits', async ({ app, school }) => {
  const { parentOfOne, head } = school.people
  apply(school, '旧申请', parentOfOne).approvalType = 2
  const waiting = apply(school, '新申请', parentOfOne)
  await app.as(parentOfOne)
  await app.open(list, { type: 2 })
  await hold(app, '旧申请', () => app.page.waitForTimeout(600))
  await expect(app.page.getByText('取消申请')).toBeHidden()
  await hold(app, '新申请', () => app.sees('取消申请'))
  await app.tap('取消申请')
  await app.tap('确定')
  await expect(row(app, '新申请')).toContainText('已取消')
  await app.shows(list)

  // The head may still look at it, but not approve it.
  await app.as(head)
  await app.open(detail, { id: waiting.id })
  await app.tap('通过')
  await app.toast('申请已取消')
  expect(parentOfOne.identities()).toHaveLength(1)
})
