/*
 * Taps faster, or more often, than one intention needs, on buttons, questions, sliding pages and
 * rows that move, and checks that each intention has one effect. Every test starts with the class
 * teacher signed in; two of them act as a parent later on or use a second person's records. The
 * taps come from the helpers in ./hands, while `hands` is reached inside the page through
 * evaluate. What came of them is read from the screen, from the stack of routes and from the calls
 * and records that the school keeps, since a screen alone could hide a second request.
 */
import { setTimeout as wait } from 'node:timers/promises'
import { expect, type Phone, test } from '../fixtures'
import { comment, wipePoints } from '../class-life/points'
import { addQuestion, card } from '../gathering/forms'
import type { Hands } from '../harness/main'
import { press } from '../media/hand'
import { drum, rest, show, touch } from './hands'

/**
 * Exists in the browser only. The declaration gives the callbacks of page.evaluate their types;
 * used outside such a callback it would compile and then fail as undefined.
 */
declare const hands: Hands

test.use({ hasty: true })

const classList = 'pages_notice/classinform/teacher/teacherform'
const editor = 'pages_notice/Campusbulletin/uploadcampusbulletin'
const release = 'api-notice/class/release'

const button = (app: Phone, name: string) => app.top.getByRole('button', { name, exact: true })
/**
 * The routes from the bottom of the stack up, so the tab page comes first and the page in front
 * comes last.
 */
const stack = (app: Phone) => app.page.evaluate(() => hands.pages().map(({ route }) => route))

/** A class notice, written so far that one tap publishes it. */
async function write(app: Phone): Promise<void> {
  await app.openTry(classList, { menuId: 2008 })
  await app.tap('添加')
  await app.tap('新建')
  await app.shows(editor)
  await app.fill('输入标题', '周四秋游')
  await app.fill('请输入...', '8:00 校门口集合')
}

async function attach(app: Phone, names: string[]): Promise<void> {
  await app.choosePictures(['上传文件', '相册', '图片'], names)
  // Counts the success texts of the whole top page, so this fits an editor that shows none yet.
  // Going on sooner would let a test tap on files that are still on their way.
  await expect(app.top.getByText('上传成功')).toHaveCount(names.length)
}

test.beforeEach(async ({ app, school }) => {
  await app.as(school.people.classTeacher)
})

// The pause is part of the title because Playwright refuses two tests of the same title in one
// file.
for (const pause of [100, 300]) {
  test(`the second of two taps, ${pause} ms later, does nothing to what lies under the first`, async ({
    app,
    school,
  }) => {
    await write(app)
    await attach(app, ['路线.png', '菜单.png'])
    await drum(app, button(app, '确定'), 2, pause)
    // Still the editor with both files: neither tap has published the notice or taken out an
    // attachment.
    await app.shows(editor)
    await expect(app.top.getByRole('listitem')).toHaveCount(2)

    // One of two files goes. Had the second tap counted for the row that moved up, none would be
    // left; the single delAttachment call below confirms it from the school's side.
    await drum(app, app.top.getByLabel(/删除/).first(), 2, pause)
    await expect(app.top.getByRole('listitem')).toHaveCount(1)

    // The first one is held for the sake of the text; so the second must not leave.
    await drum(app, app.top.getByLabel('返回'), 2, pause)
    await app.toast(/未提交/)
    expect(await app.top.getByPlaceholder('输入标题').inputValue()).toBe('周四秋游')
    expect(school.calls(release)).toEqual([])
    expect(school.calls('api-public/delAttachment')).toHaveLength(1)
  })
}

test('however quick the taps, they agree to one request and answer one question', async ({ app, school }) => {
  const by = school.people.parentOfTwo.identities()[0]!
  const filed = Array.from({ length: 5 }, (_, n) => school.leave.file({ by, matter: `第${n + 1}条` }))
  await app.openTry('pages_manage/leave/leaveApprovalIndex')
  await expect(app.top.getByRole('article')).toHaveCount(5)
  // Each round may agree to one request: five are filed, four are left after two taps, three after
  // twenty more. The second round builds on the first, so their order matters.
  for (const [taps, pause, left] of [
    [2, 300, 4],
    [20, 50, 3],
  ] as const) {
    await drum(app, button(app, '同意').first(), taps, pause)
    await expect(app.top.getByRole('article')).toHaveCount(left)
    // Whatever has not reached status 1 counts as still open, so the records have to agree with
    // the number of articles on the screen.
    expect(filed.filter(({ status }) => status !== 1)).toHaveLength(left)
  }

  // Kept and not awaited, because the questions wait for the taps below. If both were answered
  // within the two seconds, the race would give an array; the text shows that the second question
  // was still open.
  const answers = app.page.evaluate(() =>
    Promise.race([
      Promise.all(['甲', '乙'].map(name => hands.tip.confirm(`删除${name}？`))),
      new Promise(settled => setTimeout(() => settled('one is open'), 2000)),
    ]),
  )
  await app.sees('删除甲？')
  await drum(app, app.page.getByText('确定', { exact: true }), 10)
  await app.sees('删除乙？')
  expect(await answers).toBe('one is open')
})

// Each row names the button, the route that must be in front afterwards and the call that may be
// made once.
for (const [name, list, calls] of [
  ['直接发布', classList, release],
  ['储存草稿', 'pages_notice/classinform/teacher/informdraft', 'api-notice/class/saveDraft'],
  ['储存模板', 'pages_notice/classinform/teacher/infordemobase', 'api-notice/class/saveModel'],
] as const) {
  test(`a storm of taps on ${name} sends one request and closes one page`, async ({ app, school }) => {
    const to = school.classes.grade3class1
    // Gives the list rows, so that a tap that outlives the editor has something to land on.
    for (let n = 1; n <= 8; n++) school.notices.publish({ to, title: `通知${n}号` })
    await write(app)
    await drum(app, button(app, name), 60)
    // Closing one page too many would take the list from the stack as well, so the whole stack is
    // compared and not just its length.
    await expect.poll(() => stack(app)).toEqual(['pages/tab/index/index', list])
    expect(school.calls(calls)).toHaveLength(1)
    expect(await app.page.locator('.dialog, .sheet').count()).toBe(0)
  })
}

test('while pages slide, no tap reaches any of them', async ({ app }) => {
  // Asks for motion, since the test has to catch a page in the middle of its slide.
  await app.page.emulateMedia({ reducedMotion: 'no-preference' })
  await app.openTry('try/moves')
  // Starts the move without awaiting it, lets one frame pass and looks at the point 20, 400. It
  // gives true when a section is sliding and that point hits no section; without the first half, a
  // move with no slide at all would pass.
  const safe = (move: 'open' | 'back') =>
    app.page.evaluate(async move => {
      void (move === 'open' ? hands.open('/try/moves' as never) : hands.back())
      await new Promise(requestAnimationFrame)
      const sliding = document.querySelector('section.enter, section.leave')
      return Boolean(sliding) && !document.elementFromPoint(20, 400)?.closest('section')
    }, move)
  expect(await safe('open')).toBe(true)
  // The opening has to be over, or the check of the way back could find the section that is still
  // entering.
  await expect(app.page.locator('section.enter')).toHaveCount(0)
  // Puts the focus into the page that is about to go, so that the last line can tell whether any
  // section still holds it.
  await app.top.getByLabel('返回').focus()
  expect(await safe('back')).toBe(true)
  await expect(app.page.locator('section :focus')).toHaveCount(0)
})

test('two backs in one breath are one: nobody has read yet what would be lost', async ({ app }) => {
  await app.openTry('try/moves')
  await app.page.evaluate(() => hands.open('/try/slow' as never))
  await app.fill('事由', '看望外婆')
  // Both backs run in one evaluate, with no round trip to the test between them. The first brings
  // the warning; the second must not count as the answer to it, so the page stays.
  await app.page.evaluate(async () => {
    await hands.systemBack()
    await hands.systemBack()
  })
  await app.toast(/未提交/)
  await app.shows('try/slow')
  // The thumb has rested once a tap counts again.
  await button(app, '筛选').tap({ trial: true })
  // By now the warning has been there to read, so this back is taken at its word and leaves.
  await app.page.evaluate(() => hands.systemBack())
  await app.shows('try/moves')
})

/** Two rows that can be deleted: each goes so many milliseconds after its tap. Gives which have been tapped. */
async function putRows(app: Phone, later: number) {
  await app.openTry('try/moves')
  await app.page.evaluate(later => {
    const list = document.createElement('div')
    // The rows above the one that goes would else come down in place of the next.
    list.style.cssText = 'position: absolute; top: 300px'
    for (const name of ['甲', '乙']) {
      const row = document.createElement('button')
      row.textContent = `删除${name}`
      row.style.cssText = 'display: block; height: 44px'
      // The name is noted with each click, before the row goes. A row that took two taps would
      // therefore show up as 甲甲.
      row.onclick = () => {
        list.dataset.gone = (list.dataset.gone ?? '') + name
        setTimeout(() => row.remove(), later)
      }
      list.append(row)
    }
    document.querySelector('section.top .page-body')!.append(list)
  }, later)
  // Call this after the first tap has landed: until then no element carries data-gone and the
  // query finds null.
  return () => app.page.evaluate(() => document.querySelector<HTMLElement>('[data-gone]')!.dataset.gone)
}

/** Waits until the first of these holds this text. Gives the time, for taps that come right then. */
async function comes(app: Phone, first: string, text: string): Promise<number> {
  // The time is taken in the page at the moment the text is found, so the trip back to the test is
  // not counted in it. Until then the expression is falsy and the polling goes on. Since the first
  // match alone is looked at, `[data-gone] button` holds 乙 only when 甲 has gone.
  const time = await app.page.waitForFunction(
    ([first, text]) => document.querySelector(first!)?.textContent.includes(text!) && Date.now(),
    [first, text],
  )
  return Number(await time.jsonValue())
}

test('what is being sent can be left as soon as the word about it can be read', async ({ app, school }) => {
  // Twenty seconds keep the write under way while the test leaves.
  school.fail('api-user/updatePassword', { delay: 20_000 })
  await app.openTry('try/write')
  await app.fill('新密码', '654321')
  await rest(app)
  // So that the arrow is the first place that is tapped.
  await button(app, '提交').press('Enter')
  await app.sees('操作中')
  const arrow = app.top.getByLabel('返回')
  await touch(app, arrow)
  // Timed from the word and not from the first tap: 420 ms after the toast can be read, a tap on
  // the same arrow has to count.
  await touch(app, arrow, 1, 0, 420 + (await comes(app, '.toast', '再按一次退出')))
  await app.shows('pages/tab/index/index')
})

test('what moves up under the resting finger takes no tap, however late it moves', async ({ app }) => {
  const gone = await putRows(app, 1000)
  const first = app.top.getByRole('button', { name: /删除/ }).first()
  await drum(app, first, 1)
  // The second tap falls at the moment 乙 has moved into the place of 甲. It would be noted as 甲乙 if
  // it got through.
  await touch(app, first, 1, 0, await comes(app, '[data-gone] button', '乙'))
  expect(await gone()).toBe('甲')
  // The thumb has rested, and means this row.
  await first.tap()
  expect(await gone()).toBe('甲乙')
})

test('what a panel uncovers as it closes takes no second tap', async ({ app }) => {
  const gone = await putRows(app, 200)
  await app.page.evaluate(() => {
    // Traced: the click opens a question, a system back closes it 100 ms later, and the row 甲 goes
    // at 200 ms. The second tap at 600 ms thus finds 乙 uncovered under the finger. Listening once
    // keeps a later click from asking again.
    const askInVain = () => {
      void hands.tip.confirm('还要继续吗？')
      setTimeout(hands.systemBack, 100)
    }
    addEventListener('click', askInVain, { once: true })
  })
  await drum(app, app.top.getByRole('button', { name: /删除/ }).first(), 2, 600)
  expect(await gone()).toBe('甲')
})

test('the way back lies in one place, and is taken page after page', async ({ app }) => {
  await app.openTry('try/moves')
  await app.page.evaluate(() => hands.open('/try/moves' as never))
  await drum(app, app.top.getByLabel('返回'), 1)
  await expect.poll(() => stack(app)).toHaveLength(2)
  // The arrow of the next page lies where the last one did, yet half a second later it must be
  // heard, unlike a row that has moved up.
  await touch(app, app.top.getByLabel('返回'), 1, 0, Date.now() + 500)
  await expect.poll(() => stack(app)).toEqual(['pages/tab/index/index'])
})

test('a row that has just moved under the finger is not opened, while the way back is free', async ({
  app,
  school,
}) => {
  const { grade3class1 } = school.classes
  const [first, second] = school.directory.studentsIn(grade3class1)
  // Without numbers a class stands by points.
  first!.number = 0
  wipePoints(school)
  comment(school, { student: first!, type: '积极发言' })
  await app.open('pages_class/teacherClass/studentList', { classId: grade3class1.classId })
  const row = app.top.getByRole('listitem').first()
  await expect(row).toContainText(first!.userName)
  await rest(app)

  // Given while the list is open, so the page still shows the old order. Being hidden and shown
  // again makes the second student come up first.
  comment(school, { student: second!, type: '进步明显' })
  await show(app, false)
  await show(app, true)
  const moved = await comes(app, '.top li', second!.userName)
  await touch(app, row, 1, 0, moved)
  // Had the tap on the row opened something, this arrow would lead back to the list and not to the
  // tab page.
  await touch(app, app.top.getByLabel('返回'), 1, 0, moved + 100)
  await app.shows('pages/tab/index/index')
})

test('an answer that is quicker than a double tap lets nobody send twice', async ({ app, school }) => {
  const write = 'api-user/updatePassword'
  // One refusal more than the two requests that are expected.
  school.fail(write, { msg: '旧密码不对', times: 3 })
  await app.openTry('try/write')
  await app.fill('新密码', '654321')
  let sent = 0
  // Counted as the browser sends them, whatever the service answers.
  app.page.on('request', request => void (sent += Number(request.url().endsWith(write))))
  await drum(app, button(app, '提交'), 2, 300)
  await app.toast('旧密码不对')
  // The thumb has rested, and means it.
  await button(app, '提交').tap()
  // One request for the double tap and one for the tap that followed.
  await expect.poll(() => sent).toBe(2)
})

test('only the place of the last tap is held: who taps on elsewhere is heard', async ({ app, school }) => {
  await app.page.setViewportSize({ width: 375, height: 900 })
  await app.open('pages_task/informationGathering/creation/Createfeedback')
  await addQuestion(app, '单选', '去不去')
  const options = card(app, 1).getByPlaceholder(/^选项/)
  const before = await options.count()
  const more = card(app, 1).getByText('添加选项')
  // A trial waits until the text could be tapped but does not tap it, so no option is added before
  // the counting starts.
  await more.tap({ trial: true })
  for (let taps = 1; taps <= 6; taps++) {
    await touch(app, more)
    await expect(options).toHaveCount(before + taps)
    await wait(400)
  }

  await app.as(school.people.parentOfTwo)
  await app.open('pages/tab/message/message')
  await app.tap('联系孩子')
  await drum(app, app.top.getByLabel('语音输入'), 1)
  await wait(400)
  // The finger stays down until release. That the page then offers to send shows that the hold was
  // heard, 400 ms after the tap that brought the button.
  const finger = await press(app.page, app.top.getByRole('button', { name: '按住 说话' }))
  await app.sees('松开 发送')
  await finger.release()
})

test('who goes on tapping is let through once the change can be seen', async ({ app }) => {
  await app.openTry('try/moves')
  await app.page.evaluate(() => hands.open('/try/slow' as never))
  // Eight taps, 200 ms apart, begin while the page may still be coming. The early ones may go
  // unheard, but one of the later ones must open the list.
  await touch(app, button(app, '筛选'), 8, 200)
  await app.sees('全部类型')
})
