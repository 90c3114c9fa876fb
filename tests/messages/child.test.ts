/*
 * Follows the talk between parents and a child, first with one parent of two children, then with
 * two parents of one child on separate phones. The school object plays the service: it puts
 * messages in, delays or fails calls, and shows what was stored. Written drafts, shown messages
 * and the chosen child have to stay in step while answers arrive late or not at all.
 */
import { expect, type Phone, test } from '../fixtures'
import { press } from '../media/hand'

const home = 'pages/tab/index/index'
const tab = 'pages/tab/message/message'
const field = '输入消息'
const bubbles = (app: Phone) => app.top.locator('.chat-text')

test('what is written and said to one child stays with that child', async ({ app, school }) => {
  const [first, second] = school.people.parentOfTwo.identities()
  const { telephone } = school.people.parentOfTwo
  school.childLine.say({ studentId: first!.id }, telephone, { content: '放学在东门等' })
  await app.as(school.people.parentOfTwo)
  await app.open(tab)
  await app.tap('联系孩子')
  await expect(bubbles(app)).toHaveText(['放学在东门等'])
  await app.fill(field, '带上水杯')

  // The first child's talk comes late, when the other one has been chosen.
  school.fail('api-cfm/msgList', { delay: 1500 })
  // Both children are asked for through the same call, so the student id in the request tells them
  // apart. The wait starts before the tap that causes the request.
  const late = app.page.waitForResponse(response =>
    Boolean(response.request().postData()?.includes(`studentId=${first!.id}`)),
  )
  await app.tap(first!.userName)
  // A dispatched event skips the checks a normal click waits for, so the switch happens within the
  // 1.5 seconds of the delay.
  await app.page.getByRole('tab', { name: second!.userName }).dispatchEvent('click')
  await expect(app.top.getByPlaceholder(field)).toHaveValue('')
  await app.fill(field, '记得吃药')
  await app.tap('发送')
  await expect(bubbles(app)).toHaveText(['记得吃药'])
  await late
  // The same check as before the wait, but now the first child's answer has arrived and could have
  // replaced these lines.
  await expect(bubbles(app)).toHaveText(['记得吃药'])
  expect(school.childLine.of({ studentId: second!.id })).toMatchObject([{ content: '记得吃药' }])

  await app.tap(first!.userName)
  await expect(bubbles(app)).toHaveText(['放学在东门等'])
  // The draft typed before the switch was kept for this child; the other one saw an empty field.
  await expect(app.top.getByPlaceholder(field)).toHaveValue('带上水杯')

  // Who changes at home finds the other child here.
  await app.tap('首页')
  await app.shows(home)
  await app.tap(first!.userName)
  await app.tap(app.page.getByRole('dialog').getByText(second!.userName))
  await app.tap('澄聊')
  await app.shows(tab)
  await expect(app.top.getByRole('tab', { name: second!.userName })).toHaveAttribute('aria-selected', 'true')
  await expect(bubbles(app)).toHaveText(['记得吃药'])
})

test('a spoken message stands in the talk and can be heard; one that failed waits', async ({
  app,
  school,
}) => {
  const father = await app.another()
  const child = school.directory.students.find(one => school.directory.parentsOf(one).length === 2)!
  const [one, other] = school.directory.parentsOf(child)
  await father.as(school.directory.account(other!.telephone)!)
  await father.open(tab)
  await app.as(school.directory.account(one!.telephone)!)
  await app.open(tab)
  await app.tap('联系孩子')
  await app.fill(field, '妈妈说两句')
  await app.tap('发送')
  await expect(bubbles(app)).toHaveText(['妈妈说两句'])
  // The notice leads to where it can be read.
  await father.tap(father.page.getByRole('alert').getByText(/的留言/))
  await expect(bubbles(father)).toHaveText('妈妈说两句')

  await app.tap('语音输入')
  // The name changes while the button is held, so the pattern covers both states and the locator
  // keeps matching.
  const button = app.top.getByRole('button', { name: /^(按住|松开)/ })
  school.fail('api-public/upload', { status: 500 })
  const finger = await press(app.page, button)
  // Holding on until two seconds are shown gives the recording a known minimum length. Releasing
  // takes a moment more, hence the 2 to 4 seconds accepted below.
  await app.sees('2″')
  await finger.release()
  await app.toast('发送失败')
  // The recording was kept after the failed upload, so it can be sent without being spoken again.
  await app.tap(app.top.getByRole('button', { name: '发送', exact: true }))
  const sound = app.top.getByRole('button', { name: /^播放语音 [234]"$/ })
  await app.tap(sound)
  await app.top.getByRole('button', { name: /^停止语音/ }).waitFor()
  // The play label comes back without a tap, once the sound has run to its end.
  await sound.waitFor()
  await expect(father.top.getByRole('button', { name: /^播放语音/ })).toBeVisible()
})
