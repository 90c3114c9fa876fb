import dayjs from 'dayjs'
import type { School } from '../../school/school'
import { signStrip } from '../../src/features/points/sign-strip'
import { expect, type Phone, test } from '../fixtures'

const score = 'pages_other/integral/score'
const cells = (app: Phone) => app.top.locator('.sign-in li')

const strips: [name: string, streak: number, signed: boolean, lit: number, today: number, first: string][] = [
  ['nobody has signed yet', 0, false, 0, 1, '2026-03-01'],
  ['three days, today open', 3, false, 3, 4, '2026-02-26'],
  ['three days, today signed', 3, true, 3, 3, '2026-02-27'],
  ['a full week, today open', 7, false, 0, 1, '2026-03-01'],
  ['a full week, today signed', 14, true, 7, 7, '2026-02-23'],
  ['the week after', 8, true, 1, 1, '2026-03-01'],
]

test('the strip shows where in its seven days a streak is', () => {
  for (const [name, streak, signed, lit, today, first] of strips) {
    const strip = signStrip(streak, signed, '2026-03-01')
    expect(
      strip.filter(cell => cell.lit),
      name,
    ).toHaveLength(lit)
    expect(strip.findIndex(cell => cell.today) + 1, name).toBe(today)
    expect(strip[0]!.day, name).toBe(first)
  }
})

/** A teacher who has signed in for so many days, up to yesterday. */
function signedIn(school: School, days: number) {
  const monday = dayjs('2031-03-03 08:00:00')
  school.now = () => monday.toDate()
  const [teacher] = school.people.classTeacher.identities()
  for (let day = 1; day <= days; day++) {
    school.points.add(teacher!, 1, '每日签到', monday.subtract(day, 'day').format('YYYY-MM-DD HH:mm:ss'))
  }
  return { teacher: teacher!, monday }
}

test('the seventh day in a row pays the bonus, once, whatever the clock of the phone says', async ({
  app,
  school,
}) => {
  const { teacher, monday } = signedIn(school, 6)
  const before = school.points.of(teacher)
  await app.as(school.people.classTeacher)
  await app.open(score)
  await app.tap('立即签到')
  await app.sees('已经连续签到 7 天')
  expect(school.points.of(teacher)).toBe(before + 6)
  await app.back()
  await expect(cells(app).filter({ hasText: '今天' })).toHaveText('+1今天')
  await expect(app.top.locator('.sign-in .lit')).toHaveCount(7)

  await app.tap('已签到')
  await app.page.clock.setFixedTime(monday.add(1, 'day').toDate())
  await app.open(score)
  await app.tap('已签到')
  await app.settles()
  expect(school.calls('api-Integral/SignIn/Sign')).toHaveLength(1)

  school.now = () => monday.add(1, 'day').toDate()
  await app.open(score)
  await expect(cells(app)).toHaveCount(7)
  await expect(app.top.locator('.sign-in .lit')).toHaveCount(0)
  await app.tap('立即签到')
  await app.sees('已经连续签到 8 天')
  expect(school.points.of(teacher)).toBe(before + 7)
})

test('a day signed on another phone meanwhile is said in the words of the school', async ({
  app,
  school,
}) => {
  const { teacher } = signedIn(school, 0)
  await app.as(school.people.classTeacher)
  await app.open(score)
  await expect(app.top.getByText('立即签到')).toBeVisible()
  await app.settles()
  school.points.add(teacher, 1, '每日签到')
  await app.tap('立即签到')
  await app.toast('今天已经签到过了')
  await app.sees('已签到')
  await expect(app.page.getByText('恭喜你！')).toBeHidden()
})

test('colleagues are ranked by name, strangers by what the school tells of their numbers', async ({
  app,
  school,
}) => {
  const { teacher } = signedIn(school, 0)
  school.points.add(teacher, 5000)
  const [equal] = school.people.gradeLeader.identities()
  school.points.add(equal!, school.points.of(teacher) - school.points.of(equal!))
  await app.as(school.people.classTeacher)
  await app.open(score)
  const rows = app.top.locator('.ranking .row')
  const first = rows.first()
  await expect(first).toHaveText(`NO.1${teacher.userName}${school.points.of(teacher)}积分`)
  await expect(rows.nth(1)).toHaveText(`NO.1${equal!.userName}${school.points.of(teacher)}积分`)
  await expect(rows.nth(2)).toContainText('NO.3')
  await app.tap('全部')
  await expect(first).toContainText('100****0001')
  expect(await first.locator('svg').count()).toBe(1)
  await expect(rows.nth(5).locator('svg')).toHaveCount(0)

  school.fail('api-Integral/SelIntegralRanking', { code: 0, msg: '排名正在计算' })
  await app.tap('本校')
  await app.toast('排名正在计算')
  await expect(app.top.getByText('重新加载')).toBeVisible()
})

test('a child has a balance and a way to the shop, but nothing to sign', async ({ app, school }) => {
  const [child] = school.people.parentOfTwo.identities()
  await app.as(school.people.parentOfTwo)
  await app.open('pages_stushop/student/score')
  await app.sees(String(school.points.of(child!)))
  await expect(app.top.locator('.sign-in, .ranking')).toHaveCount(0)
  await app.tap('积分商城')
  await app.shows('pages/tab/shoppingMall/index')
})
