/*
 * Works through system messages and open tasks as staff members see them. Each test first fills
 * the school object with messages, notices or leave requests, then handles them on the phone.
 * Lists shrink as entries are read or settled and grow when others publish, so most checks concern
 * order, paging and what comes next. The service's own records confirm some of the results.
 */
import type { School } from '../../school/school'
import { expect, type Phone, test } from '../fixtures'

const list = 'pages_message/sys_msg/sys_msg_list'
const detail = 'pages_message/sys_msg/sys_msg_detail'
const notice = 'pages_notice/campusAdministration/detail'
const leaveDetail = 'pages_manage/leave/leaveDetail'
const messages = (app: Phone) => app.top.locator('.message')
const cards = (app: Phone) => app.top.getByRole('article')

function someone(school: School, name: keyof School['people']) {
  return school.people[name].identities()[0]!
}

test('messages are read one by one, and none is missed or comes twice', async ({ app, school }) => {
  const to = someone(school, 'head')
  // Counts down because the newest stands on top: number 1 is sent last, and the first page holds
  // 1 to 20.
  for (let number = 45; number > 0; number--) school.messages.send({ to, title: '', body: `第${number}条。` })
  await app.as(school.people.head)
  await app.open(list)
  await expect(messages(app)).toHaveCount(20)
  await app.tap(messages(app).getByText('第3条。'))
  await app.shows(detail)
  await app.sees('第3条。')
  await app.back()
  await expect(messages(app).getByText('第3条。')).toHaveCount(0)
  // Reading number 3 takes it off the unread list and shifts the rest. Simply asking for the
  // second page of 20 would now begin at number 22 and skip 21. Of 45 messages 44 remain, so the
  // list must grow to 40 and then to 44.
  for (const count of [40, 44]) {
    await messages(app).last().scrollIntoViewIfNeeded()
    await app.page.mouse.wheel(0, 9000)
    await expect(messages(app)).toHaveCount(count)
  }
  // A set drops repeats, so 44 different texts mean that none came twice.
  expect(new Set(await messages(app).allTextContents()).size).toBe(44)

  await app.tap('已读')
  await expect(messages(app)).toHaveText(['第3条。'])
  await app.tap('未读')
  await expect(messages(app)).toHaveCount(20)
  await app.tap('清除未读')
  await app.toast('没有更多数据了')
  await expect(messages(app)).toHaveCount(0)
  await app.sees('已到底部……')
  expect(school.messages.unread(to)).toEqual([])
})

test('a message leads to its page, and nowhere else', async ({ app, school }) => {
  const to = someone(school, 'classTeacher')
  const { id } = school.notices.publish({ to: { schoolId: to.schoolId }, family: 'school', title: '教研' })
  // This target is no page of the app, so the tap must end in a message and leave the list open.
  school.messages.send({ to, title: '', body: '坏链接', openPage: 'https://elsewhere.example' })
  await app.as(school.people.classTeacher)
  await app.open(list)
  await app.tap('坏链接')
  await app.toast('页面不存在')
  await app.tap(messages(app).filter({ hasText: '教研' }))
  await app.shows(notice)
  // The function runs in the browser, where the test's variables do not exist; the id is therefore
  // handed over as an argument.
  await app.page.waitForFunction(id => location.hash.includes(`id=${id}`), id)
})

test('the walk goes through the list until it is done', async ({ app, school }) => {
  const to = someone(school, 'classTeacher')
  const publish = (title: string) =>
    school.notices.publish({
      to: { schoolId: to.schoolId },
      family: 'school',
      receipt: 'confirmation',
      title,
    })
  // Published in reverse, since the newest comes first: the list reads 甲, 乙, 丙, with the later
  // leave request above them.
  for (const title of ['丙', '乙', '甲']) publish(title)
  school.leave.file({ by: someone(school, 'parentOfOne'), matter: '看牙' })
  await app.as(school.people.classTeacher)
  await app.open(list, { type: 2 })
  await expect(cards(app)).toHaveText([/看牙/, /甲/, /乙/, /丙/])
  await app.tap(app.top.getByText('看牙'))
  await app.shows(leaveDetail)
  await app.tap('通过')
  for (const title of ['甲', '乙', '丙']) {
    await app.shows(notice)
    await app.sees(title)
    if (title !== '乙') await app.tap('确认')
    else {
      // It comes to stand above the others, and moves them.
      publish('丁')
      // With 甲 confirmed and 丁 added, the list is 丁, 乙, 丙. Counting by position would lead from 乙
      // back to 乙; the walk has to reach 丙.
      await app.tap('下一条')
    }
  }
  // What was skipped and what is new are left.
  for (const title of ['乙', '丁']) {
    await app.sees(title)
    await app.tap('确认')
  }
  await app.shows(list)
  await expect(cards(app)).toHaveCount(0)
  await app.sees('已到底部……')
})

test('leave is settled in place, by the first who decides', async ({ app, school }) => {
  const { leave } = school
  const file = (name: 'parentOfOne' | 'parentOfTwo', matter: string) =>
    leave.file({ by: someone(school, name), matter })
  const [first, second] = [file('parentOfOne', '看牙'), file('parentOfTwo', '探亲')]
  // A task that is no leave request: the filter must hide it, and it must still be there under 全部
  // at the end.
  school.todos.add({ to: someone(school, 'classTeacher'), id: 1, type: 4, pagePath: '', name: '春游报名' })
  await app.as(school.people.classTeacher)
  await app.open(list, { type: 2 })
  await app.tap('请假审批')
  await expect(cards(app)).toHaveText([/探亲/, /看牙/])

  const reject = (text: string) =>
    app.tap(cards(app).filter({ hasText: text }).getByText('驳回', { exact: true }))
  const reason = app.page.getByRole('dialog').getByPlaceholder('请输入驳回理由...')
  const confirm = () => app.tap(app.page.getByRole('dialog').getByText('确定'))
  await reject('探亲')
  await confirm()
  await app.toast('请填写驳回理由')
  await reason.fill('请写明日期')
  // The rejection fails after its reason was written, so that reason must not be lost.
  school.fail('api-leave/Commit/SelLeaveCommitRevoke', { status: 500 })
  await confirm()
  await app.toast('网络或服务器出错')
  await reject('看牙')
  // A reason belongs to one request. The other one opens empty, and 探亲 gets its own text back
  // afterwards.
  await expect(reason).toHaveValue('')
  await app.back()
  await reject('探亲')
  await expect(reason).toHaveValue('请写明日期')
  await confirm()
  await expect(cards(app)).toHaveText([/看牙/])
  expect(second).toMatchObject({ status: 2, reject: '请写明日期' })

  // Somebody else decides while the card is still on this phone. The late tap must report that and
  // remove the card.
  school.leaveDecisions.decide(leave, first, first.one[0]!, { status: 1 })
  await app.tap('同意')
  await app.toast(/已由.*审批/)
  await expect(cards(app)).toHaveCount(0)
  await app.tap('全部')
  await expect(cards(app)).toHaveText([/春游报名/])
})
