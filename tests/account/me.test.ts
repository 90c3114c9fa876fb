import type { School } from '../../school/school'
import { expect, type Phone, test } from '../fixtures'

const me = 'pages/tab/my/my'
const pointsPage = '/pages/tab/index/menuList'
const pointsFigure = 'api-home/SelUser'

const pointsControl = (app: Phone) => app.top.getByRole('button', { name: /积分$/ })

function composeMenu(school: School, withPoints: boolean) {
  const points = {
    menuId: 1,
    menuName: '积分',
    menuKey: 'StudentIntegral',
    path: `${pointsPage}?list=[]&name=积分页`,
  }
  const groups = [{ groupName: '常用', type: 1, menuList: withPoints ? [points] : [] }]
  school.home.menu = () => groups as unknown as ReturnType<School['home']['menu']>
}

test('the card tells class, grade or post, whichever says most', async ({ app, school }) => {
  const { classTeacher, gradeLeader, head } = school.people
  const leader = school.directory.staff.find(({ account }) => account === gradeLeader)!
  leader.posts = leader.posts.filter(({ kind }) => kind === 'gradeLeader')
  for (const [account, label, text] of [
    [classTeacher, '班级', '三年级1班'],
    [gradeLeader, '年级', '三年级'],
    [head, '职务', '校长'],
  ] as const) {
    await app.as(account)
    await app.open(me)
    await expect(app.top.locator('dl')).toHaveText(`${label}${text}学校名称澄翊实验小学`)
  }
})

test('points show once they are known, and lead to the page that the menu names', async ({ app, school }) => {
  const { parentOfOne } = school.people
  composeMenu(school, true)
  school.fail(pointsFigure, { code: 0, msg: '积分暂时查不到' })
  await app.as(parentOfOne)
  await app.open(me)
  await app.toast('积分暂时查不到')
  await expect(pointsControl(app)).toHaveText('积分')

  school.points.add(parentOfOne.identities()[0]!, 1000)
  await app.tap(pointsControl(app))
  await app.shows(pointsPage)
  await app.sees('积分页')
  await app.back()
  await expect(pointsControl(app)).toHaveText(
    String(school.points.of(parentOfOne.identities()[0]!)) + ' 积分',
  )

  composeMenu(school, false)
  await app.tap('首页')
  await app.tap('我的')
  await app.shows(me)
  await expect(pointsControl(app)).toBeHidden()
})

test('a message that arrives puts a dot on the message centre at once', async ({ app, school }) => {
  const { parentOfOne } = school.people
  await app.as(parentOfOne)
  await app.open(me)
  const dot = app.top.locator('.dotted')
  await app.sees('消息中心')
  await expect(dot).toBeHidden()
  school.messages.send({ to: parentOfOne.identities(), title: '通知', body: '明天春游' })
  await expect(dot).toBeVisible()
})

test('every entry leads somewhere, and no picture is missing', async ({ app, school }) => {
  await app.as(school.people.parentOfOne)
  await app.open(me)
  for (const [entry, route] of [
    ['相关产品', 'pages_other/relevant_recommendation/relevant_recommendation'],
    ['孩子列表', 'pages_other/setting/childrenList'],
    ['设置', 'pages_other/setting/setting'],
    ['下载', 'pages_other/about_us/app_download_progress'],
    ['修改个人信息', 'pages_other/setting/userInfo'],
  ]) {
    await app.tap(entry!)
    await app.shows(route!)
    await expectPictures(app)
    await app.back()
    await app.shows(me)
  }
  await expectPictures(app)
  await app.tap('微信客服')
  await app.tap('同意')
  await app.sees('当前环境不支持微信操作!')
})

test('the pages about the app are complete', async ({ app, school }) => {
  await app.as(school.people.parentOfOne)
  await app.open('pages_other/about_us/about_us')
  await app.sees(/^当前版本：\d/)
  for (const row of ['公司简介', '联系我们', 'APP下载', '《隐私政策》']) {
    await app.tap(row)
    await expect(app.top).not.toHaveAttribute('data-route', 'pages_other/about_us/about_us')
    await expectPictures(app)
    await app.back()
    await app.shows('pages_other/about_us/about_us')
  }
})

test('the related products go round and round', async ({ app, school }) => {
  await app.as(school.people.parentOfOne)
  await app.open('pages_other/relevant_recommendation/relevant_recommendation')
  const front = app.top.locator('[aria-hidden=false]')
  const strip = app.top.locator('.carousel')
  const swipeBack = () => strip.evaluate(element => element.scrollBy({ left: -0.91 * element.clientWidth }))

  await expect(front).toContainText('澄翊平安校门')
  for (const name of ['同步作业', '互动课堂', '电子班牌', '书香校园', '营养食堂', '平安校门', '同步作业']) {
    await swipeBack()
    await expect(front).toContainText(`澄翊${name}`)
  }
  await app.tap(front.getByText('更多了解'))
  await app.sees(/^功能正在开发中，敬请期待！/)
})

async function expectPictures(app: Phone) {
  const broken = () =>
    app.top
      .locator('img')
      .evaluateAll(images =>
        (images as HTMLImageElement[])
          .filter(({ complete, naturalWidth }) => !complete || !naturalWidth)
          .map(({ src }) => src),
      )
  await expect.poll(broken).toEqual([])
}
