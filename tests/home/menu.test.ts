/*
 * Checks how home draws the menu the school sends, where its entries lead, and what remains when
 * an answer is late, empty or refused. Tests either replace the menu on the simulated school or
 * let a request fail, then open home or dispatch visibilitychange to have it fetched. Some follow
 * the menu's effects further, to the tabs, to counters on entries and to a page left in storage
 * for later.
 */
import type { School } from '../../school/school'
import { expect, type Phone, test } from '../fixtures'

const home = 'pages/tab/index/index'
const menuList = '/pages/tab/index/menuList'

interface Entry {
  menuId?: number
  menuName: string
  menuKey?: string
  path?: string
  data?: unknown
}

/** The school composes this menu for everybody; the first two groups stay empty unless given. */
function compose(school: School, groups: Record<string, Entry[]>) {
  // Replaces the menu for whoever asks, whatever the identity. Entries are numbered by their
  // position unless they bring a menuId, since the spread comes second and wins.
  school.home.menu = () =>
    Object.entries(groups).map(([groupName, menuList]) => ({
      groupName,
      type: 1,
      menuList: menuList.map((entry, menuId) => ({ menuId, ...entry })),
    })) as ReturnType<School['home']['menu']>
}

/**
 * Reads the parameters from the part of the hash behind the question mark, decoded. A page without
 * any gives an empty object, so callers can poll while the route is still changing.
 */
const parameters = (app: Phone) =>
  app.page.evaluate(() => Object.fromEntries(new URLSearchParams(location.hash.split('?')[1])))

test('entries open their pages with id and name, whatever path and name hold', async ({ app, school }) => {
  // The awkward cases are an ampersand in a name, a path that already has parameters with a
  // doubled ampersand, a bare percent sign that strict decoding would reject, and an entry without
  // a path. The group called hidden checks that not every group is drawn.
  compose(school, {
    row: [
      { menuId: 2040, menuName: '音乐&美术', path: menuList },
      { menuId: 2041, menuName: '更多', path: `${menuList}?list=[]&&name=100%` },
      { menuName: '新功能' },
    ],
    hidden: [{ menuName: '不显示', menuKey: 'Shop', path: '/pages/tab/shoppingMall/index' }],
  })
  await app.as(school.people.parentOfOne)
  await app.open(home)
  await app.tap('音乐&美术')
  await app.shows(menuList)
  // The ampersand in the name must arrive as part of title instead of starting another parameter.
  await expect.poll(() => parameters(app)).toEqual({ menuId: '2040', title: '音乐&美术' })
  await app.back()
  await app.tap('更多')
  await app.sees('100%')
  await expect
    .poll(() => parameters(app))
    .toEqual({ list: '[]', name: '100%', menuId: '2041', title: '更多' })
  await app.back()
  await app.tap('新功能')
  await app.sees('此功能开发中')
  await expect(app.top.getByText('不显示')).toBeHidden()
})

test('only kindergartens see what is made for them', async ({ app, school }) => {
  const entries = [
    { menuName: '接送人', menuKey: 'kindergarten' },
    { menuName: '接送记录', menuKey: 'BabyAttendanceRecord' },
    { menuName: '学生签到', menuKey: 'BabySignInStatistics' },
    { menuName: '给所有人' },
  ]
  // Both teachers are sent the same four entries, so the difference between the two lists is made
  // by the app.
  compose(school, { row: entries })
  await app.as(school.people.kindergartenTeacher)
  await app.open(home)
  // Given an array, toHaveText compares number and order as well, so an additional entry would
  // fail here.
  await expect(app.top.locator('.row li')).toHaveText(entries.map(({ menuName }) => menuName))
  await app.as(school.people.classTeacher)
  await app.open(home)
  await expect(app.top.locator('.row li')).toHaveText(['给所有人'])
})

test('cards tell the attendance and the newest announcement', async ({ app, school }) => {
  // The rate is cut, not rounded: 94.7 has to appear as 94%. The number of absences is left out on
  // purpose of the data and must read 0.
  const figures = { leavePeopleNum: 2, latePeopleNum: 0, attendanceRate: '94.7' }
  school.cards.fill('AttendanceStatistics', () => ({ CountData: [figures] }))
  school.cards.fill('CampusAnnouncement', () => ({ content: '周五下午召开家长会' }))
  await app.as(school.people.classTeacher)
  await app.open(home)
  await expect(app.top.getByRole('button', { name: '考勤统计' })).toContainText(
    /出勤率\s*94%\s*2\s*请假\(次\)\s*0\s*迟到\(次\)\s*0\s*缺勤\(次\)/,
  )
  await app.sees('周五下午召开家长会')
})

test('home counts the colleagues who wait for a decision, until it is given', async ({ app, school }) => {
  const { gradeLeader, subjectTeacher } = school.people
  school.staffLeave.file({ by: subjectTeacher.identities()[0]!, form: '病假', matter: '感冒' })
  await app.as(gradeLeader)
  await app.open(home)
  const entry = app.top.locator('.row li').filter({ hasText: '教师假审批' })
  await expect(entry).toHaveText(/1/)
  await app.tap(entry)
  await app.tap(app.top.getByText('感冒'))
  await app.shows('pages_manage/teacherLeave/leaveDetail')
  await app.sees('审批中')
  await app.back()
  await app.back()
  // Looking at the request decides nothing, so the count stays at 1 after two steps back.
  await expect(entry).toHaveText(/1/)
  await app.tap(entry)
  await app.tap('同意')
  await app.sees('没有更多数据')
  await app.back()
  // A plain string must match the whole text, so this also proves that the number is gone.
  await expect(entry).toHaveText('教师假审批')
})

test('a menu that does not come can be asked for again, and a drawn one stays', async ({ app, school }) => {
  // One answer is refused, so the retry below succeeds. The school's own message must not appear;
  // home shows its general text with a button instead.
  school.fail('api-home/selHome', { code: 0, msg: '稍后再试' })
  await app.as(school.people.parentOfOne)
  await app.open(home)
  await app.sees('加载失败')
  await expect(app.page.getByText('稍后再试')).toHaveCount(0)
  await app.tap('重新加载')
  await app.sees('孩子今天')
  // This time a menu is already drawn: the failure may be reported in a toast but must not replace
  // what is there.
  school.fail('api-home/selHome', { status: 500 })
  await app.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await app.toast('网络或服务器出错')
  await app.sees('孩子今天')
})

test('whoever signs in on a bad line reads that nothing came, and tries again', async ({ app, school }) => {
  const { telephone } = school.people.parentOfOne
  await app.start({ launchflag: true, account: telephone })
  // Set after the app has started and before signing in, so that it hits the list of identities
  // this sign-in asks for.
  school.fail('api-user/getUserRole', { drop: true })
  await app.signIn()
  await app.sees('加载失败')
  await app.tap('重新加载')
  await app.sees('孩子今天')
})

test('an answer without a menu says so; an entry without a path stops nothing', async ({ app, school }) => {
  await app.as(school.people.parentOfOne)
  // Bound, because the method is replaced further down and the replacement still needs the real
  // menu.
  const menu = school.home.menu.bind(school.home)
  // Four successful answers (code 1) that hold no menu. They must be told apart from a failure,
  // which reads 加载失败.
  for (const data of [null, [], {}, { data: [] }]) {
    school.fail('api-home/selHome', { body: JSON.stringify({ code: 1, msg: '', data }) })
    await app.open(home)
    await app.sees('暂时没有可用的菜单')
  }
  // Spoils just the first entry of the first group; the others still have to be drawn.
  school.home.menu = identity => {
    const groups = menu(identity)
    Object.assign(groups[0]!.menuList[0]!, { path: null })
    return groups
  }
  await app.tap('重新加载')
  await app.sees('孩子今天')
})

test('the tabs follow the menu, wherever the user is when it comes', async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  // The delay leaves time to go to another tab before the menu comes, so the button for homework
  // has to appear away from home.
  school.fail('api-home/selHome', { delay: 1500 })
  await app.open(home)
  await app.tap('我的')
  await app.shows('pages/tab/my/my')
  await app.sees('发布作业')
  // A menu that fails later takes nothing away.
  school.fail('api-home/selHome', { status: 500 })
  await app.tap('首页')
  await app.toast('网络或服务器出错')
  await app.tap('我的')
  await app.sees('发布作业')
  await expect(app.top.getByRole('button', { name: /积分$/ })).toBeVisible()
})

test('what the menu has switched on stays so over a reload away from home', async ({ app, school }) => {
  await app.as(school.people.parentOfOne)
  await app.open(home)
  await app.sees('孩子今天')
  await app.tap('我的')
  await app.shows('pages/tab/my/my')
  // The reload happens on the tab itself, so what the menu switched on cannot come from memory or
  // from home being drawn first.
  await app.reload()
  await expect(app.top.getByRole('button', { name: /积分$/ })).toBeVisible()
  await app.tap('商城')
  await app.tap('购物车')
  await app.shows('pages/tab/shoppingMall/cartList')
})

test('every entry of every identity leads to a page of the app', async ({ school }) => {
  const { pages } = await import('../../src/pages')
  // Paths are cut to the form in which pages are keyed: "/pages/tab/index/menuList?list=…" becomes
  // "pages/tab/index/menuList".
  const paths = Object.values(school.people)
    .flatMap(account => account.identities())
    .flatMap(identity => school.home.menu(identity))
    .flatMap(({ menuList }) => menuList.map(({ path }) => path.split('?')[0]!.slice(1)))
  // Guards the next check, which would also pass with an empty list.
  expect(paths.length).toBeGreaterThan(100)
  expect(paths.filter(path => !(path in pages))).toEqual([])
})

test('a page that was left for later opens above home, once', async ({ app, school }) => {
  await app.as(school.people.parentOfOne)
  await app.open(home)
  // The record must be stored before the event, which is what makes home look for it. Of its data,
  // the value under the empty key is dropped and the number 7 arrives as text.
  await app.page.evaluate(
    record => {
      localStorage.setItem('gotoPage', JSON.stringify(record))
      document.dispatchEvent(new Event('visibilitychange'))
    },
    { path: menuList, data: { name: '稍后', '': 3, id: 7 } },
  )
  await app.shows(menuList)
  await expect.poll(() => parameters(app)).toEqual({ name: '稍后', id: '7' })
  await app.back()
  await app.shows(home)
  // The record is used up by opening the page; left in storage, it could open again at the next
  // return to home.
  expect(await app.page.evaluate(() => localStorage.getItem('gotoPage'))).toBeNull()
})

test('the classroom screen is signed out from home', async ({ app, school }) => {
  await app.as(school.people.gradeLeader)
  await app.open(home)
  await app.tap(app.top.getByRole('button', { name: '大屏端' }))
  await app.tap('确定')
  await expect(app.top.getByRole('button', { name: '大屏端' })).toBeHidden()
})
