/*
 * Plays the teacher's side of after-school care through the app: giving a lesson away, signing in
 * and taking the roll. School and phones share a clock that setTime moves, and what may be done
 * depends on the day it shows. The tests change the school's records directly or let the next
 * answer to a request fail, then check both what the page shows and what the school has kept.
 * Where a second person is needed, another() supplies a second phone.
 */
import { expect, test } from '../clock-tasks/day'
import { courseOf, pages } from './term'

test('a lesson goes to a colleague who agrees, and signs in there as a substitute', async ({
  app,
  another,
  school,
  setTime,
}) => {
  await setTime('2026-09-08T12:00:00')
  await app.as(school.people.subjectTeacher)
  await app.open(pages.teacher)
  // The code 2001 sends the user to sign in again. Afterwards the form has to be usable without a
  // second tap on 调课.
  school.fail('trusteeship-adjust/getTrusteeshipType', { code: 2001 })
  await app.tap('调课')
  await app.signInAgain()
  await app.tap('提交')
  await app.toast('请选择被调课老师')
  await app.fill('请输入姓名', '陈静')
  await app.tap('陈静怡')
  await app.tap('提交')
  await app.toast('请选择调课课程')
  await app.tap(app.top.getByRole('button', { name: '2026-09-09' }))
  await app.tap('提交')
  await app.sees('申请中')

  const colleague = await another()
  await colleague.as(school.people.classTeacher)
  // The colleague arrives by way of the message the school sent: the part of pagePath behind the
  // question mark holds the course id, which is handed to the page.
  const { pagePath } = school.messages.of(school.people.classTeacher.identities()[0]!)[0]!
  await colleague.open(pages.exchange, { course: new URLSearchParams(pagePath.split('?')[1]).get('course') })
  await colleague.sees('调课课室')
  // Whoever is asked can agree or refuse but not withdraw. The absence is checked only after 调课课室
  // is visible, since an empty page would pass as well.
  await expect(colleague.top.getByText('撤销申请')).toHaveCount(0)
  await colleague.tap('同意调课')
  await colleague.sees('已同意')
  await expect(colleague.top.getByText('拒绝调课')).toHaveCount(0)

  // It has left the one who gave it away.
  await app.tap('待调课')
  await app.sees('暂无调课申请')
  const lesson = courseOf(school, '英语戏剧社').lessons.find(({ day }) => day === '2026-09-09')!
  await app.open(pages.lesson, { classId: lesson.id })
  await app.sees('只能查看自己的托管课堂')

  // Signing in works only on the day of the lesson, so the clock moves from the 8th to the 9th
  // before the colleague tries.
  await setTime('2026-09-09T17:30:00')
  await colleague.open(pages.teacher)
  await colleague.tap('课堂点名')
  await colleague.tap(colleague.top.getByRole('button', { name: '英语戏剧社' }))
  await colleague.tap('未签到')
  await colleague.sees('代课签到')
})

test('a child who has left the course counts as present for nobody', async ({
  app,
  another,
  school,
  setTime,
}) => {
  await setTime('2026-09-08T16:20:00')
  const basic = courseOf(school, '三年级晚托班')
  const place = school.care.registrations.find(
    ({ course, student }) => course === basic && student.userName === '许沐阳',
  )!
  place.status = 4
  // The child leaves from the very day of the lesson, so this also checks the boundary: on that
  // day the child is already gone, in the teacher's roll as in the parent's timetable.
  place.dropOut = { from: '2026-09-08', createTime: '2026-09-07 20:00:00', amount: 0 }

  await app.as(school.people.classTeacher)
  const lesson = basic.lessons.find(({ day }) => day === '2026-09-08')!
  await app.open(pages.lesson, { classId: lesson.id })
  await app.tap('许沐阳到课')
  await app.tap('点名')
  await app.sees('修改点名')
  await expect(app.top.getByLabel('许沐阳退课')).toBeChecked()

  const parent = await another()
  await parent.as(school.people.parentOfOne)
  await parent.open(pages.home)
  await parent.tap('我的课表')
  await parent.sees('本日上0节托管课')

  // Whoever leaves the school after the lesson was there all the same.
  await setTime('2026-09-08T18:00:00')
  // Mark 0 stands for present. The pupil is picked from the finished roll, then released, and the
  // mark must outlive that.
  const [pupil] = [...school.care.roll(lesson)].find(([, mark]) => mark === 0)!
  school.directory.release(pupil)
  expect(school.care.roll(lesson).get(pupil)).toBe(0)
})

test('the roll can be taken on the day of the lesson only', async ({ app, school, setTime }) => {
  await setTime('2026-09-08T16:20:00')
  await app.as(school.people.classTeacher)
  const lessons = courseOf(school, '三年级晚托班').lessons
  const on = (wanted: string) => lessons.find(({ day }) => day === wanted)!

  await app.open(pages.lesson, { classId: on('2026-09-09').id })
  await app.tap('未签到')
  await app.toast('未到或已过签到日期')
  await app.tap('林知夏缺课')
  // On another day's lesson the tap on 缺课 changes nothing, so the radio for present stays checked.
  await expect(app.top.getByLabel('林知夏到课')).toBeChecked()
  await expect(app.top.getByRole('button', { name: '点名' })).toHaveCount(0)

  const today = on('2026-09-08')
  const unmarked = school.directory.students.find(({ userName }) => userName === '许沐阳')!
  // An empty mark is not one of the typed values, hence the cast. It stands for a child about whom
  // nothing has been said, and must not turn into "present" on the way.
  today.marks.set(unmarked, '' as never)
  await app.open(pages.lesson, { classId: today.id })
  // The sign-in arrives, but no answer comes back.
  await app.page.route('**/postClock', line => line.fetch().then(() => line.abort()), { times: 1 })
  await app.tap('未签到')
  // The answer to the sign-in was cut off, so the page can show this only by finding out from the
  // school that the sign-in got through.
  await app.sees('已签到')
  await app.tap('林知夏缺课')
  school.fail('api-trusteeship/postRegistration', { msg: '网络繁忙' })
  await app.tap('点名')
  await app.toast('网络繁忙')
  await expect(app.top.getByLabel('林知夏缺课')).toBeChecked()
  school.fail('api-trusteeship/postRegistration', { code: 2001 })
  await app.tap('点名')
  await app.signInAgain()
  await expect(app.top.getByLabel('林知夏缺课')).toBeChecked()
  // Who has asked for leave, or was marked on another phone meanwhile, is not sent as it was here.
  const [seen, away] = [...school.care.roll(today)].flatMap(([one, mark]) => (mark ? [] : [one])).slice(-2)
  // One child is changed here and the other left alone, then both are put on leave at the school.
  // The page has to name both, and the school's mark replaces the local 缺课 too.
  await app.tap(`${seen!.userName}缺课`)
  for (const one of [seen!, away!]) today.marks.set(one, 1)
  await app.tap('点名')
  await app.toast(`${seen!.userName}、${away!.userName}的点名有变化，请核对后再提交`)
  for (const { userName } of [seen!, away!]) await expect(app.top.getByLabel(`${userName}请假`)).toBeChecked()
  // What was not sent is not lost at the first back.
  await app.back()
  await app.toast(/再按一次退出/)
  await app.tap('点名')
  await app.sees('修改点名')
  // Nobody has said that this one was there.
  await expect(app.top.getByRole('radio', { name: /^许沐阳/, checked: true })).toHaveCount(0)
  expect(today.marks.get(unmarked)).toBe('')
  await app.tap('点名详情')
  // Only 林知夏 counts as absent, which gives 1 of 24: the other child tapped as absent was on leave
  // by the time the roll was sent.
  await app.sees('缺课(1/24)')
})

// The index doubles as a number: looks is 0 when the look before sending is held up, and 1 when it
// is the look after sending.
for (const [looks, when] of ['before it is sent', 'afterwards'].entries())
  test(`whoever leaves while the app looks at the roll ${when} reads that it went out`, async ({
    app,
    school,
    setTime,
  }) => {
    const look = 'api-trusteeship/selPostRegistration'
    await setTime('2026-09-08T16:20:00')
    await app.as(school.people.classTeacher)
    const today = courseOf(school, '三年级晚托班').lessons.find(({ day }) => day === '2026-09-08')!
    const absent = school.directory.students.find(({ userName }) => userName === '林知夏')!
    await app.open(pages.lesson, { classId: today.id })
    await app.tap('林知夏缺课')
    // Prepared failures are used up in order. With looks at 1 the first look passes after 1 ms and
    // the second hangs for two seconds; with 0 the first one hangs.
    if (looks) school.fail(look, { delay: 1 })
    school.fail(look, { delay: 2000 })
    // Starting at -1 makes this the index of the latest look: the first request gives 0, the
    // second 1. It then equals looks exactly when the slow one is under way.
    let asked = -1
    app.page.on('request', request => (asked += Number(request.url().endsWith(look))))
    await app.tap('点名')
    await expect.poll(() => asked).toBe(looks)
    await app.back()
    await app.toast('正在处理，再按一次退出')
    await app.back()
    await app.shows('pages/tab/index/index')
    await app.toast('操作成功')
    expect(today.marks.get(absent)).toBe(2)
  })
