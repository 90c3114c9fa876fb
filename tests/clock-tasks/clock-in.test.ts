/*
 * Follows a child's clock-in task from the parent's phone: when it may be done, when it may be
 * done again, and what a lost answer, an expired sign-in or midnight does to it. Each test
 * publishes a task through ask, moves the shared clock with setTime, acts on the page, and reads
 * the result from the entries, which the school itself changes. The last test leaves out the phone
 * and sends requests directly, so that the school's own rules are tested as well.
 */
import type { NewClockTask } from '../../school/clock-tasks/task'
import type { School } from '../../school/school'
import type { Phone } from '../fixtures'
import { choosePictures, expect, pages, test } from './day'

const commit = 'api-clock/in/commitDetail'
const button = (app: Phone, name: RegExp | string) => app.top.getByRole('button', { name })

/** A task that asks 许沐阳 each evening of the week; the clocks stand on its Tuesday. */
function ask(school: School, given: Partial<NewClockTask> = {}) {
  // What a test gives comes last and so replaces the defaults: a text task from Monday to Friday,
  // open in the evening.
  const task = school.clockTasks.publish({
    to: school.classes.grade3class1,
    title: '今日好句',
    kind: 5,
    start: '2026-09-07',
    end: '2026-09-11',
    window: { startTime: '18:00', endTime: '21:00' },
    ...given,
  })
  // One entry for each day of the task, in order: index 0 is Monday, 1 is today's Tuesday, 2 is
  // Wednesday.
  const entries = task.days.map(({ entries }) => entries.find(one => one.student.userName === '许沐阳')!)
  return { task, entries }
}

test('one clocks in on the day itself, within its hours', async ({ app, school, setTime }) => {
  const { task, entries } = ask(school)
  await app.as(school.people.parentOfOne)
  // Both edges are closed: 18:00 is still too early and 21:00 already too late, while the minutes
  // 18:01 and 20:59 count.
  for (const [time, text] of [
    ['18:00', '打卡未开始'],
    ['18:01', '打卡'],
    ['20:59', '打卡'],
    ['21:00', '打卡未开始'],
  ]) {
    await setTime(`2026-09-08T${time}:00`)
    await app.open(pages.task, { id: task.id, isListJump: 1 })
    // The text is compared in full, so 打卡未开始 can't pass for 打卡.
    await expect(button(app, /18:00 - 21:00/), `at ${time}`).toHaveText(`${text} 18:00 - 21:00`)
  }
  // The loop ended at 21:00, so this tap is refused. The pattern fits both labels, as both begin
  // with 打卡.
  await app.tap(button(app, /^打卡/))
  await app.toast('打卡未开始')
  await app.tap('09月09日')
  await expect(button(app, /^打卡未开始/)).toBeVisible()
  // A past day has no button at all, unlike a day to come, which shows one that is not open yet.
  await app.tap('09月07日')
  await expect(button(app, /^打卡/)).toHaveCount(0)

  // A page that was opened outside of the hours takes a tap within them.
  await app.tap('今天')
  // The page has to finish with the old time before the clock moves, or it might draw the button
  // anew.
  await app.settles()
  await setTime('2026-09-08T20:59:00')
  // The label is outdated by now; the tap has to go by the time at which it happens.
  await app.tap(button(app, /^打卡未开始/))
  // Whoever began in time may be late all the same.
  await app.tap('提交')
  await app.toast('请输入签到内容')
  await app.fill('请输入文字内容', '山重水复疑无路')
  // The time counts again when handing in, not just when the form was opened.
  await setTime('2026-09-08T21:00:00')
  await app.tap('提交')
  await app.toast('打卡时段为18:00至21:00')
  // The text is still in its field, and half a minute before nine belongs to 20:59.
  await setTime('2026-09-08T20:59:30')
  await app.tap('提交')
  await app.toast('打卡成功')
  await app.shows(pages.task)
  await app.sees('提交情况')
  await app.sees('山重水复疑无路')
  await expect(button(app, '重新提交')).toHaveCount(0)
  expect(entries[1]).toMatchObject({ done: true, content: '山重水复疑无路' })
})

test('one hands in again exactly as the task allows it, at any hour', async ({ app, school, setTime }) => {
  // Outside the hours of 18:00 to 21:00, which bind the first time but not a repetition.
  await setTime('2026-09-08T23:00:00')
  await app.as(school.people.parentOfOne)
  // Numbers of buttons expected for today and for Monday. Kind 1 has none even with always, as it
  // holds no content that could be replaced.
  for (const { again, kind = 5, today, yesterday } of [
    { today: 0, yesterday: 0 },
    { again: 'sameDay', today: 1, yesterday: 0 },
    { again: 'always', today: 1, yesterday: 1 },
    { again: 'always', kind: 1, today: 0, yesterday: 0 },
  ] as const) {
    const { task, entries } = ask(school, { again, kind })
    // Marks Monday and Tuesday as done directly, without going through the page and its hours.
    for (const entry of entries.slice(0, 2)) entry.done = true
    const told = `${again} ${kind}`
    await app.open(pages.task, { id: task.id, isListJump: 1 })
    await app.sees('提交情况')
    await expect(button(app, '重新提交'), told).toHaveCount(today)
    await app.tap('09月07日')
    // Until the other day is really chosen, the count below could still be that of today.
    await expect(app.top.locator('[aria-pressed="true"]')).toContainText('09月07日')
    await expect(button(app, '重新提交'), told).toHaveCount(yesterday)
  }
})

test('what waits for a child leads to today, and is gone when it is done or the day is over', async ({
  app,
  school,
  setTime,
}) => {
  const { entries } = ask(school, { kind: 1, title: '早睡早起' })
  const [father] = school.people.parentOfOne.identities()
  const [mother] = school.people.parentOfTwo.identities()
  // Read afresh from the school at each call; without an argument it is the first child's father.
  const waiting = (one = father!) => school.todos.of(one).map(({ name }) => name)
  await app.as(school.people.parentOfOne)
  await app.open('pages_message/sys_msg/sys_msg_list', { type: 2 })
  await app.tap('早睡早起')
  await app.shows(pages.task)
  await expect(app.top.locator('[aria-pressed="true"]')).toContainText('今天')
  // A refused attempt must leave the page usable, so that the same button works the second time.
  school.fail(commit, { msg: '网络繁忙' })
  await app.tap(button(app, /^打卡/))
  await app.toast('网络繁忙')
  await app.tap(button(app, /^打卡/))
  await app.toast('打卡成功')
  await app.shows('pages_message/sys_msg/sys_msg_list')
  expect(entries[1]!.done).toBe(true)
  expect(waiting()).toEqual([])
  // Each family has its own entry: the other child's is still open.
  expect(waiting(mother)).toEqual(['早睡早起'])

  await setTime('2026-09-09T00:00:00')
  // Moving the time changes nothing by itself; the school takes up the new day when it looks at
  // its clock.
  school.lookAtClock()
  expect(waiting()).toEqual(['早睡早起'])
  expect(waiting(mother)).toEqual(['早睡早起'])
  // A Saturday, the day after the task's last one, so even what was never done stops waiting.
  await setTime('2026-09-12T00:00:00')
  school.lookAtClock()
  expect(waiting()).toEqual([])
  expect(waiting(mother)).toEqual([])
})

test('a day that was written about leaves the rest of the walk to home', async ({ app, school }) => {
  ask(school, { title: '早睡早起', kind: 1 })
  // Of two tasks the written one comes first in the walk, and the other has to remain.
  ask(school)
  await app.as(school.people.parentOfOne)
  await app.open(pages.childList)
  // Has to be gone before home comes back into view, where the question about waiting items then
  // appears again.
  await app.page.evaluate(() => localStorage.removeItem('backlogshow'))
  await app.back()
  await app.tap('立即处理')
  await app.shows(pages.task)
  await app.tap(button(app, /^打卡/))
  await app.fill('请输入文字内容', '山重水复疑无路')
  await app.tap('提交')
  await app.sees('提交情况')
  await app.back()
  // Finishing a written day ends on its own page, not at the next task. Going back leads home,
  // which still counts the other one.
  await app.sees('您还有1条事项待处理，是否前往处理？')
})

test('chosen pictures outlive an expired sign-in, and are handed in once though no answer comes', async ({
  app,
  school,
}) => {
  const pictures = ask(school, { kind: 2 })
  await app.as(school.people.parentOfOne)
  // Opens the form directly, for Tuesday's entry.
  await app.open(pages.clockIn, { type: 2, id: pictures.task.id, commitId: pictures.entries[1]!.id })
  await choosePictures(app, 2)
  // The answer to the upload says that the session has ended, which sends the app to the sign-in
  // before anything is handed in.
  school.fail('api-public/upload', { code: 2001 })
  await app.tap('提交')
  await app.signInAgain()
  await app.shows(pages.clockIn)
  // Set after the new sign-in, so that it meets the second attempt, the first to get as far as
  // handing in.
  school.fail(commit, { lost: true })
  await app.tap('提交')
  await app.toast('提交成功')
  expect(pictures.entries[1]!.files).toHaveLength(2)
  // The lost answer was cleared up by looking, not by sending the pictures again.
  expect(school.calls(commit)).toHaveLength(1)
})

test.describe('with a quick thumb', () => {
  test.use({ hasty: true })

  test('one tap too many clocks in once, and opens nothing else', async ({ app, school }) => {
    ask(school, { kind: 1, title: '早睡早起' })
    await app.as(school.people.parentOfOne)
    await app.open(pages.childList)
    // The second click can land on the page that has just come up, and must not press anything
    // there.
    await app.top.getByRole('link').first().dblclick({ delay: 20 })
    await app.shows(pages.task)
    // The answer is held back long enough for the second click to fall while the first is still
    // waiting for it.
    school.fail(commit, { delay: 300 })
    await button(app, /^打卡/).dblclick({ delay: 20 })
    await app.shows(pages.childList)
    await app.sees('已打卡')
    expect(school.calls(commit)).toHaveLength(1)
  })
})

test('a refused tap shows the new day, also in the second year of a task', async ({
  app,
  school,
  setTime,
}) => {
  await setTime('2026-09-08T23:50:00')
  const window = { startTime: '00:00', endTime: '23:59' }
  // From September 2025 to September 2026, so 09-08 and 09-09 occur twice and a date without its
  // year would be ambiguous.
  const { task } = ask(school, { kind: 1, window, start: '2025-09-07', end: '2026-09-10' })
  const entries = task.days.map(day => day.entries.find(({ student }) => student.userName === '许沐阳')!)
  await app.as(school.people.parentOfOne)
  await app.open(pages.task, { id: task.id, isListJump: 1 })
  const today = app.top.locator('[aria-pressed="true"]')
  await expect(today).toContainText('今天')
  // Midnight passes while the page is open, so it still holds the entry of the 8th.
  await setTime('2026-09-09T00:05:00')
  await app.tap(button(app, /^打卡/))
  await app.toast('已过打卡日期，不能补打卡')
  school.fail(commit, { lost: true })
  // After the refusal the page has moved on to the 9th, and this tap is meant for the new day.
  await app.tap(button(app, /^打卡/))
  await app.toast('没有收到回应，可能已经成功，请核对后再试')
  await expect(today).toHaveText('今天')
  await expect(today.getByLabel('已打卡')).toBeVisible()
  await expect(button(app, /^打卡/)).toHaveCount(0)
  // Days not done fall out as empty lists. What remains must be this year's 9th, neither last
  // year's nor the 8th.
  expect(entries.flatMap(({ done, day }) => (done ? day.date : []))).toEqual(['2026-09-09'])
})

test('who replaces what the other parent has just handed in is asked first', async ({ app, school }) => {
  const { task, entries } = ask(school, { again: 'always' })
  await app.as(school.people.parentOfOne)
  await app.open(pages.clockIn, { type: 5, id: task.id, commitId: entries[1]!.id })
  await app.fill('请输入文字内容', '山重水复疑无路')
  // Handed in after the form was opened, so the page can learn of it only when it asks again
  // before sending.
  school.clockTasks.settle(entries[1]!, { files: [], content: '柳暗花明又一村' })
  await app.tap('提交')
  await app.sees('这一天刚有打卡内容提交，确定用现在的内容替换吗？')
  await app.tap('取消')
  // Without this pause a request on its way would not be counted yet.
  await app.settles()
  expect(school.calls(commit)).toHaveLength(0)
  await expect(app.top.getByPlaceholder('请输入文字内容')).toHaveValue('山重水复疑无路')
})

test('a message about one child says so where the other is chosen', async ({ app, school }) => {
  const { task } = ask(school)
  // Signs in with the second child chosen, whereas the task is for 林知夏's class.
  await app.as(school.people.parentOfTwo, 1)
  await app.open(pages.task, { id: task.id })
  await app.sees('请先切换到“林知夏的妈妈”，再查看这条内容')
})

test('the service keeps to the rules, whatever a phone sends', async ({ school, setTime }) => {
  const { people } = school
  const { task, entries } = ask(school, { shared: false })
  const { acctToken } = school.sessions.start(people.parentOfOne)
  const [father] = people.parentOfOne.identities()
  // Each call bears the father's own valid session, so what is refused below is refused for its
  // content.
  const call = (path: string, fields: Record<string, unknown>) =>
    school.answer({
      path: `api-clock/in/${path}`,
      entries: Object.entries(fields),
      headers: { token: father!.token, accttoken: acctToken },
    })
  const send = async (id: number) => (await call('commitDetail', { id, content: '好句' })).msg
  const classmate = task.days[1]!.entries.find(({ student }) => student.userName === '林知夏')!
  school.clockTasks.settle(classmate, { files: [], content: '悄悄话' })

  // Three refusals at a time when today's own entry would be open: another child's, yesterday's
  // and tomorrow's.
  expect(await send(classmate.id)).toBe('只能为当前的孩子打卡')
  expect(await send(entries[0]!.id)).toBe('已过打卡日期，不能补打卡')
  expect(await send(entries[2]!.id)).toBe('打卡未开始')
  await setTime('2026-09-08T21:00:00')
  expect(await send(entries[1]!.id)).toBe('打卡时段为18:00至21:00')
  await setTime('2026-09-08T18:30:00')
  expect(await send(entries[1]!.id)).toBe('操作成功')
  // The task allows no repetition, so the second attempt is refused even within the hours.
  expect(await send(entries[1]!.id)).toBe('已经打过卡了')
  // The whole answer is searched, since a classmate's text may not hide in any of its fields.
  expect(JSON.stringify(await call('getDetailByStoreId', { id: task.days[1]!.id }))).not.toContain('悄悄话')
  expect(await call('selMyDetail', { id: classmate.id })).toMatchObject({ msg: '您不能查看这条打卡' })
  expect(await call('delModelById', { id: task.id })).toMatchObject({ msg: '只能删除自己发布的打卡任务' })
  const publish = async (startTime: string, endTime: string) =>
    (await call('addModelStor', { startTime, endTime, weeks: '1,2,3,4,5' })).msg
  expect(await publish('2026-09-08', '2026-09-07')).toBe('结束日期不能早于开始日期')
  // It is the 8th by now: the range does contain weekdays, but they have all passed.
  expect(await publish('2026-09-01', '2026-09-07')).toBe('所选周期内没有打卡日，请调整打卡周期')
})
