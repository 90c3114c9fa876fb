/*
 * Drives the home page in a browser while the set of identities behind an account changes: chosen,
 * removed, added, absent or altered from another window. The tests sign an account in against a
 * simulated school, change that school's directory or answers directly, and then compare what the
 * page shows with localStorage and with the token the requests carried. A change to the school has
 * to come before the step that makes the app ask for it. Where home is already open, a dispatched
 * visibilitychange event makes it ask again.
 */
import { expect, test } from '../fixtures'

const home = 'pages/tab/index/index'

test('another identity leaves nothing of the former one', async ({ app, school }) => {
  const account = school.people.teacherAndParent
  const [teacher, parent] = account.identities()
  // Goes to the teacher alone, so the badge reads 1 for the teacher and has to be gone for the
  // parent.
  school.messages.send({ to: teacher, title: '通知', body: '请查收', menuKey: 'ClassNotice' })
  await app.as(account)
  await app.open(home)
  await app.sees('晨检午检')
  await expect(app.top.locator('.row .badge').first()).toHaveText('1')
  await app.sees('发布作业')

  // An answer for the teacher that is still on its way must not come to the parent.
  school.fail('api-home/selHome', { delay: 600 })
  // Listening starts before the event that causes the request; started afterwards, it could miss
  // it and wait until the test times out.
  const late = app.page.waitForRequest(/selHome/)
  await app.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await app.tap(teacher.userName)
  await app.tap(app.page.getByRole('dialog').getByText(parent.userName))
  await app.sees('孩子今天')
  // Waits until the delayed answer has arrived in full. Without this the checks below would pass
  // merely because the teacher's menu was not there yet.
  await (await (await late).response())?.finished()
  await expect(app.top.getByText('晨检午检')).toBeHidden()
  await expect(app.top.getByText('发布作业')).toBeHidden()
  await expect(app.top.locator('.badge')).toHaveCount(0)
  expect(school.calls('api-home/selHome').at(-1)?.headers.token).toBe(parent.token)

  // After a reload nothing is left in memory, so the parent can come back only from what was
  // stored.
  await app.reload()
  await app.sees('孩子今天')
  await app.sees(parent.userName)
})

test('who is chosen while the list is on its way keeps the menu that has come', async ({ app, school }) => {
  const account = school.people.parentOfTwo
  const [first, second] = account.identities()
  // The promise runs its callback at once, so arrive is the real resolver before anybody calls it;
  // the empty function just gives it a value to start with.
  let arrive = () => {}
  const held = new Promise<void>(settled => (arrive = settled))
  // Keeps the list of identities from coming until arrive() is called, so the choice below is made
  // from what the app already knows.
  await app.page.route('**/getUserRole', async route => {
    await held
    await route.continue()
  })
  await app.as(account)
  await app.open(home)
  await app.tap(first!.userName)
  await app.tap(app.page.getByRole('dialog').getByText(second!.userName))
  // A handle stays bound to this one element, whereas a locator would also find a card drawn anew
  // in its place. That is how isConnected below can tell a kept menu from a redrawn one.
  const card = await app.top.getByText('孩子今天').elementHandle()
  arrive()
  // Asked for the choice, and for the list once it has come.
  await expect.poll(() => school.calls('api-home/getMenuByPhotograph').length).toBe(2)
  expect(await card!.evaluate(({ isConnected }) => isConnected)).toBe(true)
})

test('a place in the list that is gone gives way to the first identity', async ({ app, school }) => {
  const account = school.people.parentOfTwo
  const [first] = account.identities()
  // Signs in with place 1 chosen. The second child is removed before home opens, so the remembered
  // place points past a list that now has one entry, and home has to fall back to place 0.
  await app.as(account, 1)
  school.directory.guardians.splice(
    school.directory.guardians.findIndex(({ student }) => student.studentId === account.identities()[1]!.id),
    1,
  )
  await app.open(home)
  await expect(app.top.locator('.bar .who')).toContainText(first!.userName)
  expect(await app.page.evaluate(() => localStorage.getItem('roleSelIndex'))).toBe('0')
})

test('who is current stays so when others go, and is nobody once the last child has gone', async ({
  app,
  school,
}) => {
  const account = school.people.parentOfTwo
  const { guardians } = school.directory
  const child = school.directory.studentsIn(school.classes.grade1class2)[0]!
  // Adds a third identity behind the two, so that one can go first and the list still holds two.
  guardians.push({ account, student: child, relation: '妈妈' })
  const [first, second] = account.identities()
  const name = app.top.locator('.bar .who')
  const showAgain = () => app.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  // Takes away this account's tie to one child. The tie must still exist: findIndex would
  // otherwise give -1, and splice would remove the last guardian of the school instead.
  const release = (id: number) =>
    guardians.splice(
      guardians.findIndex(one => one.account === account && one.student.studentId === id),
      1,
    )
  await app.as(account, 1)
  await app.open(home)
  await expect(name).toContainText(second!.userName)
  // Requests from opening the page have to be over before the counter below starts, or one of them
  // would be taken for the first list.
  await app.settles()

  // The older of two lists comes last: it says nothing about now.
  const roles = 'api-user/getUserRole'
  // The replacement below still calls the real answer, which needs its school as this.
  const answer = school.answer.bind(school)
  let asked = 0
  let arrive = () => {}
  const held = new Promise<void>(settled => (arrive = settled))
  // The answer is worked out before the wait, so the held list still names three identities
  // although the first has been released by the time it arrives. The counter rises only for the
  // list of roles; other requests pass without delay.
  school.answer = async given => {
    const told = await answer(given)
    if (given.path === roles && ++asked === 1) await held
    return told
  }
  await showAgain()
  await expect.poll(() => asked).toBe(1)
  release(first!.id)
  await showAgain()
  // With the first child gone the second moves from place 1 to place 0. Seeing 0 in storage proves
  // that the newer list has been taken in before the older one is let go.
  await expect.poll(() => app.page.evaluate(() => localStorage.getItem('roleSelIndex'))).toBe('0')
  arrive()
  await expect(name).toContainText(second!.userName)
  await app.sees('孩子今天')
  // Three identities less the released one. A 3 here would mean that the late list had overwritten
  // the newer.
  expect(await app.page.evaluate(() => JSON.parse(localStorage.getItem('roleList')!).length)).toBe(2)

  // Removing both remaining children leaves the account without identity; the stored token has to
  // go as well, not just the name on the page.
  release(second!.id)
  release(child.studentId)
  await showAgain()
  await app.sees('当前账号还没完善用户资料，请先前往设置完善')
  await expect(name).toHaveText('用户')
  await expect(app.top.getByText('孩子今天')).toHaveCount(0)
  expect(await app.page.evaluate(() => localStorage.getItem('token'))).toBeNull()
})

test('whoever is chosen in another window of the browser acts there alone, and signs out everywhere', async ({
  app,
  school,
}) => {
  const [first, second] = school.people.parentOfTwo.identities()
  await app.as(school.people.parentOfTwo)
  await app.open('pages_message/sys_msg/sys_msg_list')
  const other = await app.page.context().newPage()
  // Any address of the same origin shares localStorage with the app. A stylesheet does so without
  // starting a second app that would write there itself.
  await other.goto(new URL('/documents/document.css', app.page.url()).href)
  // Stored values are JSON, so the token is written with its quotes.
  await other.evaluate(token => localStorage.setItem('token', JSON.stringify(token)), second!.token)
  await app.tap('已读')
  const asked = () => school.calls('api-msg/msgStatus').at(-1)
  // Storage now holds the second identity's token, yet the request from this window must still
  // carry the first one's.
  await expect.poll(asked).toMatchObject({ fields: { status: '1' }, headers: { token: first!.token } })

  // Unlike the choice of identity, the sign-in is shared: once acctToken is gone, the next tap in
  // this window ends at the login page.
  await other.evaluate(() => localStorage.removeItem('acctToken'))
  await app.tap('未读')
  await app.shows('pages_other/login/login')
})

test('twenty identities can be reached, and a tap below them changes nothing', async ({ app, school }) => {
  const account = school.people.parentOfOne
  // Nineteen children besides the account's own make twenty identities.
  const more = school.directory.studentsIn(school.classes.grade1class2).slice(0, 19)
  more.forEach(student => school.directory.guardians.push({ account, student, relation: '爸爸' }))
  await app.as(account)
  await app.open(home)
  await app.tap(app.top.locator('.bar .who'))
  await app.sees('请选择您要使用的身份')
  await app.page.touchscreen.tap(180, 650)
  await expect(app.page.getByText('请选择您要使用的身份')).toBeHidden()
  await app.tap(app.top.locator('.bar .who'))
  // The last entry is the furthest down the list, so reaching it shows that the dialog scrolls.
  await app.tap(app.page.getByRole('dialog').getByText(more.at(-1)!.userName))
  await expect(app.top.locator('.bar .who')).toContainText(more.at(-1)!.userName)
})

test('an account without identity is led on or out', async ({ app, school }) => {
  await app.start({ launchflag: true })
  await app.signIn(school.people.nobody.telephone)
  await app.sees('当前账号还没完善用户资料，请先前往设置完善')
  await app.tap('立即前往')
  await app.sees('申请成为教师')
  await app.tap('取消')
  await app.shows('pages_other/login/login')
})

// Both children lose their photo, so the school they attend is what makes the difference. The
// kindergarten's menu is awaited before the check for silence, which would otherwise pass on an
// empty page.
test('whoever lacks a face photo is asked for one, but not at the kindergarten', async ({ app, school }) => {
  const { parentOfOne, kindergartenParent } = school.people
  for (const { account, student } of school.directory.guardians) {
    if (account === parentOfOne || account === kindergartenParent) student.image = ''
  }
  await app.as(parentOfOne)
  await app.open(home)
  await app.sees('当前账号还没设置人脸照片')
  await app.tap('暂不设置')
  await app.as(kindergartenParent)
  await app.open(home)
  await app.sees('接送记录')
  await expect(app.page.getByText('当前账号还没设置人脸照片')).toBeHidden()
})

test('what home has to ask waits until the user is back there, and comes once', async ({ app, school }) => {
  const { clock } = app.page
  const dialog = app.page.getByRole('dialog')
  const { parentOfOne } = school.people
  for (const { account, student } of school.directory.guardians)
    if (account === parentOfOne) student.image = ''
  // A newer release gives home a second question next to the missing photo.
  school.releases.publish('2.0.0')
  // Installed before the app loads, so that its timers run on this clock and five seconds can pass
  // at once.
  await clock.install()
  await app.as(parentOfOne)
  await app.open('pages/tab/index/menuList')
  // The question about the release must have been answered before time is moved on; otherwise the
  // absence of a dialog would prove little.
  await expect.poll(() => school.calls('api-public/forceUpgrade').length).toBeGreaterThan(0)
  await clock.runFor(5_000)
  await expect(dialog).toHaveCount(0)

  await app.back()
  await app.shows(home)
  const refusal = dialog.getByText(/暂不设置|稍后更新/)
  const asked: string[] = []
  // Takes the two questions in whichever order they come. Refusing one must make its text
  // disappear before the loop reads the next, or the same question could be noted twice.
  while (asked.length < 2) {
    const text = await refusal.innerText()
    asked.push(text)
    await refusal.tap()
    // On a busy machine the next question is there before anybody sees that there was none.
    await expect(dialog.getByText(text)).toHaveCount(0)
  }
  expect(asked.sort()).toEqual(['暂不设置', '稍后更新'])
  // Another five seconds give a repeated question the chance to show up.
  await clock.runFor(5_000)
  await expect(dialog).toHaveCount(0)
})
