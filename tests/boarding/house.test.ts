import type { Dormitory } from '../../school/boarding/house'
import { expect, type Phone, test } from '../fixtures'

const home = 'pages/tab/index/index'
const folder = 'pages_manage/dormitorymanag'
const list = `${folder}/supervisor/Attendancelist`
const supervisors = `${folder}/admin/modificationadmin`
const members = `${folder}/supervisor/setstudent`

const row = (app: Phone, name: string) => app.top.locator('.row', { hasText: name })

async function set(app: Phone, name: string, action: string) {
  await app.tap(row(app, name).getByText('设置'))
  await app.tap(app.page.getByRole('menuitem', { name: action, exact: true }))
}

/** As a thumb does: the caret may come to stand before what is there. */
async function typePlaces(app: Phone, places: string) {
  await app.tap(app.top.getByLabel('宿舍人数'))
  await app.page.keyboard.type(places)
}

test('a dormitory is created, given a supervisor and deleted', async ({ app, school }) => {
  await app.as(school.people.head)
  await app.open(list)
  await app.tap('创建宿舍')
  await app.shows(`${folder}/admin/uploaddormitory`)
  for (const [missing, fill] of [
    ['请选择宿舍楼层', () => app.tap('2号楼三层')],
    ['宿舍人数不能为0', () => typePlaces(app, '4567')],
    ['请填写宿舍名称', () => app.fill('宿舍名称', '2-304')],
  ] as const) {
    await app.tap('确定')
    await app.toast(missing)
    await fill()
  }
  school.fail('api-dorm/createdorm', { code: 1, msg: '楼层已满' })
  await app.tap('确定')
  await app.toast('楼层已满')
  await app.tap('确定')
  await app.toast('创建成功')
  await app.shows(list)
  // What is stored is what could be read.
  expect(school.boarding.house.dormitories.at(-1)).toMatchObject({ dormName: '2-304', users: 456 })

  await expect(row(app, '2-304')).toContainText('暂无分配管理员')
  await set(app, '2-304', '修改宿舍信息')
  await app.tap('确定')
  await app.toast('请选择宿管')
  await app.tap(app.top.getByRole('button', { name: '选择宿管' }))
  await app.tap(app.page.getByRole('option', { name: '何俊峰' }))
  await app.tap('确定')
  await app.toast('修改成功')
  await expect(row(app, '2-304')).toContainText('何俊峰')

  // Somebody sleeps in this one: it stays where it is.
  await set(app, '1-101', '删除宿舍')
  await app.tap('确定')
  await app.toast('宿舍内还有学生')
  await expect(row(app, '1-101')).toHaveCount(1)
  // The list comes anew while the question stands: the right one goes all the same.
  await set(app, '1-303', '删除宿舍')
  const anew = app.page.waitForResponse(/getLookUpAmdinToDormName/)
  await app.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await anew
  await app.tap('确定')
  await app.toast('删除成功')
  await expect(row(app, '1-303')).toHaveCount(0)
  await expect(row(app, '2-304')).toHaveCount(1)
  await set(app, '2-304', '删除宿舍')
  await app.tap('确定')
  await app.toast('删除成功')
  await expect(row(app, '2-304')).toHaveCount(0)
})

test('a supervisor gets other dormitories, and is dismissed', async ({ app, school }) => {
  const { house } = school.boarding
  const [{ id }] = school.people.subjectTeacher.identities()
  const his = () =>
    house.dormitories.filter(({ managerId }) => managerId === id).map(({ dormName }) => dormName)
  const before = his()
  await app.as(school.people.head)
  await app.open(supervisors)
  await set(app, '何俊峰', '设置宿舍')
  const box = (name: string) => app.top.getByRole('checkbox', { name })
  await expect(app.top.getByRole('checkbox', { checked: true })).toHaveText(before)
  for (const name of before) await app.tap(box(name))
  await expect(app.top.getByText('已选宿舍')).toHaveCount(0)
  await app.tap('确定')
  await app.toast('请先选择宿舍')
  // Somebody else looks after the second one.
  const other = house.dormitories.find(({ managerId }) => managerId && managerId !== id)!
  for (const name of ['1-301', other.dormName]) await app.tap(box(name))
  await app.sees('1号楼三层1-301')
  await app.tap('确定')
  await app.sees(`${other.dormName}（曹亚楠）已有宿管，保存后原宿管不再负责，确定吗？`)
  await app.tap(app.page.getByRole('dialog').getByText('取消'))
  await app.settles()
  expect(his()).toEqual(before)
  await app.tap(box(other.dormName))
  await app.tap('确定')
  await app.toast('修改成功')
  expect(his()).toEqual(['1-301'])

  await app.shows(supervisors)
  await set(app, '何俊峰', '删除')
  await app.tap('确定')
  await app.toast('删除成功')
  await expect(row(app, '何俊峰')).toHaveCount(0)
  expect(his()).toEqual([])
})

test('two heads change one dormitory, or whose it is: the second reads what the first did', async ({
  app,
  school,
}) => {
  const { house } = school.boarding
  const [dormitory, next] = house.dormitories as [Dormitory, Dormitory]
  const [{ id }] = school.people.subjectTeacher.identities()
  await app.as(school.people.head)
  await app.open(`${folder}/admin/editdormitory`, { id: dormitory.id })
  await app.fill('宿舍名称', '桃园')
  Object.assign(dormitory, { dormName: '梅园', users: 8 })
  await app.tap('确定')
  await app.toast(/宿舍刚被他人修改（梅园，8人，.+），请核对后再保存/)
  await expect(app.top.getByLabel('宿舍人数')).toHaveValue('8')
  await app.tap('确定')
  await app.toast('修改成功')
  expect(dormitory).toMatchObject({ dormName: '桃园', users: 8 })
  await app.shows(home)

  for (const one of [dormitory, next]) one.managerId = 0
  await app.open(`${folder}/admin/setdormitory`, { id })
  await app.tap(app.top.getByRole('checkbox', { name: '桃园' }))
  next.managerId = id
  await app.tap('确定')
  await app.toast('宿舍分配刚被他人修改，请核对后再保存')
  await expect(app.top.getByRole('checkbox', { name: next.dormName })).toBeChecked()
  await app.tap('确定')
  await app.toast('修改成功')
  expect([dormitory.managerId, next.managerId]).toEqual([id, id])
  await app.shows(home)

  // A child that was moved meanwhile keeps the new bed.
  await app.open(members, { dormId: dormitory.id, dortext: '桃园' })
  const [child] = house.members(dormitory)
  const remove = row(app, child!.userName).getByText('移除')
  await expect(remove).toBeVisible()
  house.place(child!, house.dormitories.at(-1)!)
  await app.tap(remove)
  await app.tap('确定')
  await app.toast(`${child!.userName}已不在本宿舍`)
  expect(house.beds.get(child!.studentId)).toBe(house.dormitories.at(-1))
})

test.describe('with a quick thumb', () => {
  test.use({ hasty: true })

  test('the first dormitory that is chosen takes no other one along', async ({ app, school }) => {
    const [{ id }] = school.people.subjectTeacher.identities()
    for (const one of school.boarding.house.dormitories) one.managerId = 0
    await app.as(school.people.head)
    await app.open(`${folder}/admin/setdormitory`, { id })
    await app.top.getByRole('checkbox', { name: '1-201' }).dblclick({ delay: 20 })
    await app.tap('确定')
    await app.toast('修改成功')
    expect(school.calls('api-dorm/updatedormtomanage')).toHaveLength(1)
    expect(school.boarding.house.dormitories.filter(one => one.managerId === id)).toHaveLength(1)
  })
})

test('who gets a bed from somebody else is chosen no longer, and the others are', async ({ app, school }) => {
  const { house } = school.boarding
  const dormitory = house.dormitories.find(one => !house.members(one).length)!
  await app.as(school.people.head)
  await app.open(`${folder}/supervisor/select_manag`, { dormId: dormitory.id })
  await app.tap('三年级')
  await app.tap('1班')
  for (const name of ['魏乐瑶', '许沐阳']) await app.tap(app.top.getByRole('checkbox', { name }))
  const child = school.directory.students.find(({ userName }) => userName === '魏乐瑶')!
  house.beds.set(child.studentId, house.dormitories[0]!)
  await app.tap('确认')
  await app.toast('魏乐瑶已有宿舍')
  await expect(app.top.getByRole('checkbox', { checked: true })).toHaveText(['许沐阳'])
  await app.tap('确认')
  await app.toast('添加成功')
  expect(house.members(dormitory).map(({ userName }) => userName)).toEqual(['许沐阳'])
})

test('members join, move and leave', async ({ app, school }) => {
  const { house } = school.boarding
  const names = (dormName: string) =>
    house.members(house.dormitories.find(one => one.dormName === dormName)!).map(({ userName }) => userName)
  await app.as(school.people.head)
  await app.open(list)
  school.fail('api-dorm/getDormNameList', { code: 0, msg: '服务繁忙' })
  await set(app, '1-303', '查看宿舍人员')
  await app.shows(members)
  await app.sees('还没有宿舍成员')
  // The names of the dormitories did not come: a tap asks for them again.
  await app.tap(app.top.locator('.shown').getByText('1-303宿舍'))
  await app.tap(app.page.getByRole('option', { name: '1-303宿舍' }))
  await app.settles()
  expect(school.calls('api-dorm/getfinddormfame').at(-1)?.fields).toMatchObject({ signTime: '' })

  await app.tap('添加成员')
  await app.tap('确认')
  await app.toast('请选择学生')
  await app.tap('三年级')
  await app.tap('1班')
  const tile = (name: string) => app.top.getByRole('checkbox', { name })
  await app.tap(tile('魏乐瑶'))
  await app.tap(tile('许沐阳'))
  await app.tap('1班')
  await app.tap('1班')
  await expect(tile('许沐阳')).toBeChecked()
  await app.tap('确认')
  await app.toast('添加成功')
  await app.shows(members)
  await expect(row(app, '魏乐瑶')).toContainText('三年级1班')
  const [, second] = school.calls('api-dorm/studentDorm').at(-1)!.fields.ids as string[]
  expect(school.directory.student(Number(second))?.userName).toBe('许沐阳')

  await app.tap(row(app, '许沐阳').getByText('移动'))
  await app.tap(app.page.getByRole('option', { name: '2-303' }))
  await app.sees('确定将该学生移动到2-303宿舍吗？')
  await app.tap('确定')
  await app.toast('移动成功')
  await expect(row(app, '许沐阳')).toHaveCount(0)
  expect(names('2-303')).toEqual(['许沐阳'])

  school.fail('api-signIn/remove', { code: 1, msg: '未能移除' })
  for (const said of ['未能移除', '删除成功']) {
    await expect(row(app, '魏乐瑶')).toHaveCount(1)
    await app.tap(row(app, '魏乐瑶').getByText('移除'))
    await app.tap('确定')
    await app.toast(said)
  }
  await expect(row(app, '魏乐瑶')).toHaveCount(0)

  await app.tap(app.top.locator('.shown').getByText('1-303宿舍'))
  await app.tap(app.page.getByRole('option', { name: '2-303宿舍' }))
  await expect(row(app, '许沐阳')).toHaveCount(1)
})
