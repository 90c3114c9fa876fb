/*
 * Drives one page of sample widgets in the browser and checks it through what a user sees and
 * through its `heard` element, where the page writes down what it was told to do. Before each test
 * the class teacher signs in and the page is opened. Some steps are taps and typing; others use
 * `hands.topmost` inside the browser to settle a pending write, swap the students or call a method
 * of the page. Such callbacks run in the page and cannot see the test's variables, so the route
 * and other values are handed over as arguments.
 */
import { expect, type Phone, test } from '../fixtures'
import { show } from '../frame/hands'
import type { Hands } from '../harness/main'

declare const hands: Hands

/**
 * The members the tests reach for inside the page. Nothing checks this shape against the page
 * itself, so a member renamed there shows up only when a test runs.
 */
interface Offer {
  students: { name: string }[]
  answers: ((outcome: unknown) => void)[]
  sending(files: Promise<void>): unknown
  returnTo(route: string, how: object): Promise<void>
}

const route = 'try/kit/widgets'

const heard = (app: Phone) => app.top.getByTestId('heard')

/** Ends the oldest write that is still under way. */
function finish(app: Phone, outcome?: boolean): Promise<void> {
  // `shift` takes the answer from the front of the queue, so each call ends one write. With none
  // pending the call throws inside the page and the test fails. The tests pass `true` for a
  // success and leave `outcome` out for a refusal.
  return app.page.evaluate(
    ([route, outcome]) => hands.topmost<Offer>(route as never)!.answers!.shift()!(outcome),
    [route, outcome] as const,
  )
}

test.beforeEach(async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  await app.openTry(route)
})

test('a double tap writes once; after a refusal one can try again, after success no more', async ({
  app,
}) => {
  // Its word gives way to a spinner.
  const publish = app.top.locator('.bottom-bar button').last()
  // Both clicks happen in one go inside the page, so no deferred render can disable the button
  // between them. A single `save` therefore shows that the second click was held off by more than
  // the disabled state.
  await publish.evaluate((button: HTMLElement) => {
    button.click()
    button.click()
  })
  await expect(heard(app)).toHaveText('save')
  await expect(publish).toBeDisabled()
  await finish(app)
  await expect(publish).toBeEnabled()

  // The answer comes while another app is in front.
  await publish.tap()
  await show(app, false)
  await finish(app, true)
  await show(app, true)
  await expect(heard(app)).toHaveText('save\nsave')
  await expect(publish).toBeDisabled()
  // Hiding and showing the app must not free the button again; only covering the page and coming
  // back to it does, as `lookAway` shows next.
  await show(app, false)
  await show(app, true)
  await expect(publish).toBeDisabled()

  // Back on the page after all: it works as before.
  const lookAway = async () => {
    await app.page.evaluate(() => hands.open('/try/kit/paged-list' as never))
    await app.back()
    await app.shows(route)
  }
  await lookAway()
  await expect(publish).toBeEnabled()

  // Whoever looks elsewhere while it is sent finds the page about to leave.
  await publish.tap()
  // Here the look away comes before the answer, so the success arrives on a page that is already
  // back in front and must still lock it.
  await lookAway()
  await finish(app, true)
  await expect(publish).toBeDisabled()
})

test('nothing goes out while a file is still on its way', async ({ app }) => {
  await app.page.evaluate(route => {
    // This promise never settles, so the file stays on its way for the whole test.
    void hands.topmost<Offer>(route as never)!.sending!(new Promise(() => {}))
  }, route)
  await app.tap('直接发布')
  await app.toast('文件还在上传，请稍候')
  await expect(heard(app)).toHaveText('')
})

test('a period whose start lies behind its end is refused and changes nothing', async ({ app }) => {
  // The `sv` locale writes the local day as 2026-03-04, the form the page shows; `toISOString`
  // would give the UTC day instead.
  const today = new Date().toLocaleDateString('sv')
  const year = Number(today.slice(0, 4))
  await app.tap('自定义')
  await expect(heard(app)).toHaveText(`range 自定义 ${today} ${today}`)

  const days = app.top.getByRole('button', { name: today })
  // In 2026 the start is moved to 2027, then the end to 2025. Both buttons must still bear today's
  // date after the first refusal, or `nth(1)` would find nothing in the second round.
  const cases = [
    [0, year + 1, '开始时间不能大于结束时间'],
    [1, year - 1, '结束时间不能小于开始时间'],
  ] as const
  for (const [field, wrong, refusal] of cases) {
    await days.nth(field).tap()
    await app.tap(app.top.locator('.van-picker-column').first().getByText(String(wrong)))
    await app.tap('确定')
    await app.toast(refusal)
  }
  await expect(days).toHaveCount(2)
  await expect(heard(app)).toHaveText(`range 自定义 ${today} ${today}`)
})

test('names are found by their initials, and marks hold while the search narrows the rows', async ({
  app,
}) => {
  const students = app.top.locator('label')
  await app.fill('学生首字母', 'zsf')
  await expect(students).toHaveText(['张三丰'])
  // Whoever has found him and sent him elsewhere needs no word about it.
  await app.page.evaluate(route => {
    const page = hands.topmost<Offer>(route as never)!
    page.students = page.students!.slice(0, -1)
  }, route)
  await expect(students).toHaveCount(0)
  await expect(app.page.locator('.toast')).toHaveCount(0)

  await app.fill('学生首字母', 'hmm')
  await expect(students).toHaveText(['韩梅梅'])
  // One row is showing, so selecting all marks 韩梅梅 alone. `HMM` then finds nobody, since the
  // search minds upper and lower case, and her mark must survive that empty result.
  await app.tap('全选')
  await app.fill('学生首字母', 'HMM')
  await app.toast('没有数据')
  await expect(students).toHaveCount(0)
  await app.fill('学生首字母', '')
  await expect(students).toHaveCount(4)
  await expect(app.top.getByTestId('marked')).toHaveText('韩梅梅')
})

test('whoever types before the list has come is told as well that nobody is found', async ({ app }) => {
  const come = (names: string[]) =>
    app.page.evaluate(
      ([route, names]) => {
        hands.topmost<Offer>(route as never)!.students = names.map(name => ({ name }))
      },
      [route, names] as const,
    )
  await come([])
  await app.fill('学生首字母', 'zsf')
  await come(['李雷'])
  await app.toast('没有数据')
})

test('back closes the sheet, then leaves the page', async ({ app }) => {
  await app.tap('筛选')
  const sheet = app.page.getByRole('dialog', { name: '筛选' })
  await expect(sheet).toBeVisible()
  await app.back()
  await expect(sheet).toBeHidden()
  await app.shows(route)
  await app.back()
  await app.shows('pages/tab/index/index')
})

test('an empty reason stays in the dialog, and a typed one is there the next time', async ({ app }) => {
  const dialog = app.page.getByRole('dialog')
  await app.tap('驳回')
  await app.fill('请输入驳回理由...', '  ')
  await app.tap('确定')
  await app.toast('请填写驳回理由')
  await expect(dialog).toBeVisible()
  await app.fill('请输入驳回理由...', '材料不全')
  await app.back()
  await expect(dialog).toHaveCount(0)
  await app.shows(route)

  await app.tap('驳回')
  // As a message from the system does it.
  await app.page.evaluate(() => hands.open('/try/moves' as never))
  await expect(dialog).toBeHidden()
  await app.back()
  // Nothing is typed again before confirming, so the reason in `heard` proves that the text
  // outlived both the closing of the dialog and the page opened over it.
  await app.tap('确定')
  await expect(dialog).toHaveCount(0)
  await expect(heard(app)).toHaveText('refuse 材料不全')
})

test('after a success the list below shows it, or home opens the list', async ({ app }) => {
  const publish = () =>
    app.page.evaluate(route => {
      const { returnTo } = hands.topmost<Offer>(route as never)!
      void returnTo!('try/kit/paged-list', {
        done: '发布成功',
        call: (page: { list: { reload(): void } }) => page.list.reload(),
      })
    }, route)

  await publish()
  await app.sees('发布成功，跳转处理中')
  await app.shows('try/kit/paged-list')
  await app.back()
  await app.shows('pages/tab/index/index')

  await app.openTry('try/kit/paged-list')
  // Puts the list two pages below the widgets. `returnTo` must go back to that one and run `call`
  // on it, whereas in the first half no list lay below and one was opened.
  await app.page.evaluate(async () => {
    await hands.open('/try/moves' as never)
    await hands.open('/try/kit/widgets' as never)
  })
  await publish()
  await app.shows('try/kit/paged-list')
  const asked = () =>
    app.page.evaluate(() => hands.topmost<{ asked: unknown[] }>('try/kit/paged-list' as never)!.asked!.length)
  await expect.poll(asked).toBe(1)
})
