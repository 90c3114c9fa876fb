/*
 * Plays the cook's work on the canteen pages: writing menus, adding late meals and reading the
 * counts. What the screen says is held against `school.meals`, whose menus and orders the tests
 * also change directly, as a colleague would. `setTime` followed by `show` stands for a page that
 * was left open and is looked at again later. Lost answers, the back key and colleagues in between
 * must neither double a meal nor overwrite one unseen.
 */
import { show } from '../frame/hands'
import { clearTables, cookOf, expect, pages, test, tickOf } from './days'

const friday = '2026-09-11'

test.beforeEach(async ({ school, setTime }) => {
  // Thursday morning, so `friday` is the next day, for which the menus page opens. The orders are
  // cleared because several tests compare the whole list of them.
  await setTime('2026-09-10T10:00:00')
  clearTables(school)
})

test('menus are written once a package, changed, and kept while somebody has ordered them', async ({
  app,
  school,
}) => {
  const offered = () =>
    school.meals.menus.filter(({ dateTime, schoolId }) => dateTime === friday && schoolId === 101)
  const [first, second] = offered()
  await app.as(cookOf(school))
  await app.open(pages.menus)
  await app.tap('更多')
  await app.tap('新建')
  await app.tap('确定')
  await app.toast('请选择套餐名称')
  await app.tap('请选择套餐名')
  // The taken package is reported twice: as a hint when it is picked, and as a refusal when the
  // form is confirmed.
  await app.tap(app.page.getByRole('option', { name: first!.packageTitle }))
  await app.toast('当前套餐已存在')
  await app.tap('确定')
  await app.toast('当前套餐已存在，请选择其他套餐名')
  await app.tap('取消')

  await app.tap('更多')
  await app.tap('编辑')
  await app.tap(`编辑${first!.packageTitle}`)
  await app.fill('输入菜单内容', '炖羊肉\n白菜')
  // The refusal leaves the form open with its text, so a second 确定 is enough to save the change.
  school.fail('api-Order/Menu/EditOrderMenu', { msg: '食堂正在结算' })
  await app.tap('确定')
  await app.toast('食堂正在结算')
  await app.tap('确定')
  await app.toast('修改成功！')
  // It fades away as what it was, not as a new one.
  await expect(app.page.getByRole('dialog', { includeHidden: true })).toContainText(first!.packageTitle)
  await expect(app.top.getByText('炖羊肉')).toBeVisible()

  // One order on the second menu blocks the deletion of both, as they are ticked together: 2 are
  // still offered afterwards. With the second unticked, the first can go.
  school.meals.order(school.people.classTeacher.identities()[0]!.id, second!)
  await app.tap('更多')
  await app.tap('管理')
  await app.tap('全选')
  await app.tap('删除')
  await app.tap('确定')
  await app.toast(`${second!.packageTitle}已有人报餐，不能删除`)
  expect(offered()).toHaveLength(2)
  await app.tap(tickOf(app, second!.packageTitle))
  await app.tap('删除')
  await app.tap('确定')
  await app.toast('删除成功！')
  expect(offered()).toEqual([second])
})

test('a late meal changes its portions and its eater, never its package', async ({ app, school }) => {
  const [menu, other] = school.meals.menus.filter(
    ({ dateTime, schoolId }) => dateTime === school.today() && schoolId === 101,
  )
  const teacher = school.people.classTeacher.identities()[0]!
  const order = school.meals.order(teacher.id, menu!, 2, 1)
  await app.as(cookOf(school))
  await app.open(pages.supplements)
  await app.sees(`${menu!.packageTitle}x2`)
  await app.tap('管理')
  await app.tap('编辑')
  await app.tap('编辑陈静怡')
  await app.tap(tickOf(app, menu!.packageTitle))
  // Ticking another package in place of the meal's own does not count as a choice, so 下一步 is
  // refused until the former one is ticked again.
  await app.tap(tickOf(app, other!.packageTitle))
  await app.tap('下一步')
  await app.toast('请选择套餐！')
  await app.tap(tickOf(app, menu!.packageTitle))
  // One more on top of the 2 ordered makes the x3 that is expected below.
  await app.tap(app.page.getByRole('button', { name: '增加' }).first())
  await app.tap('下一步')
  await app.fill('请输入姓名', '没有这个人')
  await app.toast('没有数据')
  await app.fill('请输入姓名', '')
  await app.tap(app.page.getByRole('option', { name: '梁国平' }))
  await app.tap('确定')
  await app.sees(`${menu!.packageTitle}x3`)
  expect(school.meals.orders).toEqual([{ ...order, userId: 1002, orderNum: 3 }])

  await app.tap('管理')
  await app.tap('删除')
  await app.tap('删除梁国平')
  await app.tap('确定')
  await app.sees('暂无数据')
  expect(school.meals.orders).toEqual([])
})

test('the cut-off moves, and the term is counted', async ({ app, school }) => {
  await app.as(cookOf(school))
  await app.open(pages.canteen)
  await app.sees('当前截止时间：16:00')
  await app.tap('修改截止时间')
  await app.tap('确定')
  await app.sees('当前截止时间：12:01')
  // Five portions on an earlier day of the term. They belong to the term's count, though the day
  // shown is another.
  school.meals.order(
    1001,
    school.meals.menus.find(({ dateTime }) => dateTime === '2026-09-01')!,
    5,
  )
  await app.tap('学期')
  await app.sees('统计：学期报餐数5次。')
  await expect(app.top.getByText('补餐')).toHaveCount(0)
})

test('a late meal counts once, whatever the line and the back key do meanwhile', async ({ app, school }) => {
  const add = 'api-Order/AddOrder'
  const rows = app.top.locator('.paged-list .line')
  await app.as(cookOf(school))
  await app.open(pages.supplements)
  const fillIn = async (name: string) => {
    await app.tap('管理')
    await app.tap('新增')
    await app.tap(tickOf(app, '荤素套餐'))
    await app.tap('下一步')
    await app.tap(app.page.getByRole('option', { name }))
    await app.tap('确定')
  }

  await fillIn('陈静怡')
  await app.toast('补餐成功！')
  await app.back()
  await expect(rows).toHaveText([/陈静怡/])

  // The answer takes long enough for the cook to go back first. When the refusal comes, the form
  // has to return with the person still chosen, so that 确定 can simply be tapped again.
  school.fail(add, { delay: 800, msg: '食堂正在结算' })
  await fillIn('梁国平')
  await app.sees('操作中')
  await app.back()
  await app.toast('食堂正在结算')
  await expect(app.page.getByRole('option', { name: '梁国平' })).toHaveAttribute('aria-selected', 'true')

  // The answer gets lost, but not the meal.
  school.fail(add, { lost: true })
  await app.tap('确定')
  await app.toast('没有收到回应，可能已经成功，请核对后再试')
  // The meal was stored the first time, so the service turns the repetition down. Two orders
  // remain, one for each person.
  await app.tap('确定')
  await app.toast(/已报过荤素套餐/)
  expect(school.meals.orders).toHaveLength(2)

  // Nor does it by going over from one person to another.
  await app.back()
  await app.tap('管理')
  await app.tap('编辑')
  await app.tap('编辑陈静怡')
  // Handing 陈静怡's meal to 梁国平 would give him the same package twice. It is refused as a new order
  // would be, and both keep their own.
  await app.tap('下一步')
  await app.tap(app.page.getByRole('option', { name: '梁国平' }))
  await app.tap('确定')
  await app.toast(/已报过荤素套餐/)
  expect(new Set(school.meals.orders.map(({ userId }) => userId)).size).toBe(2)
})

test('a cook who left the page open reads in the morning what to cook that day', async ({
  app,
  school,
  setTime,
}) => {
  // Different numbers for the two days, 3 and 2, so the count on the screen tells which day it
  // belongs to.
  for (const [day, portions] of Object.entries({ [school.today()]: 3, [friday]: 2 })) {
    const menu = school.meals.menus.find(({ dateTime, schoolId }) => dateTime === day && schoolId === 101)
    school.meals.order(1001, menu!, portions)
  }
  await app.as(cookOf(school))
  await app.open(pages.canteen)
  await app.sees('统计：天报餐数3次。')
  await setTime(`${friday}T06:30:00`)
  // The clock alone changes nothing on the page here; it is looked at again after the time has
  // moved, and then has to ask for the new day.
  await show(app, true)
  await app.sees('统计：天报餐数2次。')
})

test('a tablet that lay open over night adds no late meal to yesterday', async ({ app, school, setTime }) => {
  await app.as(cookOf(school))
  await app.open(pages.supplements)
  await app.tap('管理')
  await app.tap('新增')
  await app.sees('选择补餐菜品及份数')
  await setTime('2026-09-11T08:00:00')
  await show(app, true)
  // The half-filled form of the day before has given way to the list of the new day, which is
  // still empty. The meal added next must hang on a menu of the 11th.
  await app.sees('暂无数据')
  await app.tap('管理')
  await app.tap('新增')
  await app.tap(tickOf(app, '荤素套餐'))
  await app.tap('下一步')
  await app.tap(app.page.getByRole('option', { name: '陈静怡' }))
  await app.tap('确定')
  await app.toast('补餐成功！')
  expect(school.meals.orders.map(({ menu }) => menu.dateTime)).toEqual(['2026-09-11'])
})

test('a form that was opened for one day writes no menu for the next', async ({ app, school, setTime }) => {
  await app.as(cookOf(school))
  await app.open(pages.menus)
  await app.sees(`${friday} 周五`)
  await app.tap('更多')
  await app.tap('新建')
  const form = app.page.getByPlaceholder('输入菜单内容')
  await expect(form).toBeVisible()
  await setTime(`${friday}T06:30:00`)
  await show(app, true)
  await app.sees('2026-09-12 周六')
  // The page now stands for Saturday, while the form was opened for Friday. Were it still there,
  // its text would be saved for the wrong day.
  await expect(form).toBeHidden()
})

test('a menu that a colleague has just changed is not written over unseen', async ({ app, school }) => {
  const [menu] = school.meals.menus.filter(
    ({ dateTime, schoolId }) => dateTime === friday && schoolId === 101,
  )
  await app.as(cookOf(school))
  await app.open(pages.menus)
  await app.tap('更多')
  await app.tap('编辑')
  await app.tap(`编辑${menu!.packageTitle}`)
  await app.fill('输入菜单内容', '炖羊肉')
  // Changed at the service while the form is open, so the app still believes in the old text. The
  // first 确定 shows the new one and writes nothing; the second replaces it knowingly.
  menu!.menuBody = '清蒸鱼'
  await app.tap('确定')
  await app.toast('菜单刚刚被改为“清蒸鱼”')
  expect(menu!.menuBody).toBe('清蒸鱼')
  await app.tap('确定')
  await app.toast('修改成功！')
  expect(menu!.menuBody).toBe('炖羊肉')
})

test('two colleagues at one late meal overrule each other only knowingly', async ({
  app,
  another,
  school,
}) => {
  const [menu] = school.meals.menus.filter(
    ({ dateTime, schoolId }) => dateTime === school.today() && schoolId === 101,
  )
  const order = school.meals.order(school.people.classTeacher.identities()[0]!.id, menu!, 2, 1)
  const other = await another()
  // Both phones load the meal with 2 portions and raise it to 3 before either saves. The first to
  // confirm wins, and the other has to be told.
  for (const cook of [app, other]) {
    await cook.as(cookOf(school))
    await cook.open(pages.supplements)
    await cook.tap('管理')
    await cook.tap('编辑')
    await cook.tap('编辑陈静怡')
    await cook.tap(cook.page.getByRole('button', { name: '增加' }).first())
    await cook.tap('下一步')
  }
  await other.tap(other.page.getByRole('option', { name: '梁国平' }))
  await other.tap('确定')
  await other.toast('补餐成功！')
  await app.tap('确定')
  await app.toast(`刚刚被改为梁国平的${menu!.packageTitle}x3`)
  expect(order).toMatchObject({ userId: 1002, orderNum: 3 })
  await app.tap('确定')
  await app.toast('补餐成功！')
  // The eater is 1001 again and the portions are 3, not 4: the form's own number is written and
  // not added to the colleague's.
  expect(order).toMatchObject({ userId: 1001, orderNum: 3 })

  // Nor does anybody cancel what stands there by now.
  await other.tap('管理')
  await other.tap('删除')
  await other.tap('删除梁国平')
  // This list still shows the meal as 梁国平's, but it has gone back to 陈静怡. The deletion is turned
  // down, and the list then shows whose meal it is.
  await other.tap('确定')
  await other.toast(`刚刚被改为陈静怡的${menu!.packageTitle}x3`)
  await expect(other.top.getByRole('button', { name: '删除陈静怡' })).toBeVisible()
  expect(school.meals.orders).toEqual([order])
})

test('a menu that was written is kept over back and a new sign-in', async ({ app, school }) => {
  await app.as(cookOf(school))
  await app.open(pages.menus)
  await app.tap('更多')
  await app.tap('新建')
  await app.fill('输入菜单内容', '炖羊肉')
  await app.back()
  // The first step back closed the form; this one would leave the page and is held up, because the
  // text is still unsaved.
  await app.back()
  await app.toast(/当前有修改的内容未提交/)
  await app.tap('更多')
  await app.tap('新建')
  await app.tap('请选择套餐名')
  await app.tap(app.page.getByRole('option', { name: '素食套餐' }))
  // Ends the sign-in at the moment of saving. Text and package must both be there afterwards,
  // since nothing but 确定 is tapped again.
  school.fail('api-Order/Menu/AddOrderMenu', { code: 2001 })
  await app.tap('确定')
  await app.signInAgain()
  await app.shows(pages.menus)
  await app.tap('确定')
  await app.toast('添加成功！')
  await app.sees('炖羊肉')
})

test('a cook who leaves while the app still looks overrules nobody', async ({ app, school }) => {
  const menu = school.meals.menus.find(({ dateTime, schoolId }) => dateTime === friday && schoolId === 101)!
  await app.as(cookOf(school))
  await app.open(pages.menus)
  await app.tap('更多')
  await app.tap('编辑')
  await app.tap(`编辑${menu.packageTitle}`)
  await app.fill('输入菜单内容', '炖羊肉')
  menu.menuBody = '清蒸鱼'
  // Slows down the look at the current menu that comes before saving, which leaves time to walk
  // away while the change is still undecided.
  school.fail('api-Order/Menu/SelOrderMenu', { delay: 3000 })
  await app.tap('确定')
  // The first one closes the form.
  await app.back()
  await app.back()
  await app.toast('正在处理，再按一次退出')
  await app.back()
  await app.shows('pages/tab/index/index')
  await app.toast('菜单刚刚被改为“清蒸鱼”')
  // The answer finds the cook on another page. The colleague's text stands, because nobody was
  // there to confirm over it.
  expect(menu.menuBody).toBe('清蒸鱼')
})
