/*
 * Tests a list that loads page by page, with the test itself in the place of the service. Each
 * question the list asks stays open in `asked` until `answer` settles it, so answers can come
 * late, out of order or as failures. `list` and `show` set things off in the browser without
 * waiting, because their promises may depend on an answer the test has yet to give. At the end,
 * the page numbers asked for show whether the list asked too often or for the wrong page.
 */
import { expect, type Phone, test } from '../fixtures'
import type { Hands } from '../harness/main'

declare const hands: Hands

interface Row {
  id: number
  text: string
}

interface Offer {
  /**
   * In the order they were asked, and kept after being answered. The place here is therefore not
   * the page number: a page asked for twice has two places.
   */
  asked: { page: number; resolve(answer: unknown): void; reject(text?: string): void }[]
  list: {
    opened: number | undefined
    reload(): Promise<boolean>
    more(): Promise<boolean>
    reloadTo(count: number): Promise<boolean>
    reloadFrom(index: number): Promise<boolean>
    refreshRow(): Promise<void>
    remove(index: number): void
  }
  tab: number
  filtering: boolean
}

const route = 'try/kit/paged-list'

/** Rows as the service would number them, `first` and `last` included. */
function rows(first: number, last: number, word = '通知'): Row[] {
  return Array.from({ length: last - first + 1 }, (_, at) => ({
    id: first + at,
    text: `${word}${first + at}`,
  }))
}

/** Does something to the list that a page would do; what it sets off is not waited for. */
function list<A>(app: Phone, act: (list: Offer['list'], given: A) => unknown, given?: A): Promise<void> {
  return app.page.evaluate(
    ([route, act, given]) => {
      const { list } = hands.topmost<Offer>(route as never)!
      // A function cannot be handed to the browser, so its text is sent and evaluated there. It
      // must use nothing but its two parameters. `void` drops its promise; waiting for a reload
      // here would block the test before it could answer.
      void (0, eval)(`(${act})`)(list, given)
    },
    [route, String(act), given] as const,
  )
}

/** Waits for the question at this place, then answers it; a text is a rejection. */
async function answer(app: Phone, at: number, with_: unknown[] | string): Promise<void> {
  // Place 2 exists once three questions have been asked, hence greater than and not equal.
  await expect.poll(async () => (await asked(app)).length, 'The list should have asked').toBeGreaterThan(at)
  await app.page.evaluate(
    ([route, at, answer]) => {
      const question = hands.topmost<Offer>(route as never)!.asked![at]!
      if (typeof answer === 'string') question.reject(answer)
      else question.resolve({ code: 1, msg: '', data: answer })
    },
    [route, at, with_] as const,
  )
}

/** What the page is about changes, and the list is asked for anew. */
function show(app: Phone, what: Partial<Pick<Offer, 'tab' | 'filtering'>>): Promise<void> {
  return app.page.evaluate(
    ([route, what]) => {
      const page = hands.topmost<Offer>(route as never)!
      Object.assign(page, what)
      void page.list!.reload()
    },
    [route, what] as const,
  )
}

const textsOf = (...parts: Row[][]) => parts.flat().map(row => row.text)

const asked = (app: Phone) =>
  app.page.evaluate(route => hands.topmost<Offer>(route as never)!.asked!.map(({ page }) => page), route)

const shown = (app: Phone) => app.top.locator('article h3')

const scrollDown = (app: Phone) =>
  app.top.locator('.page-body').evaluate(body => body.scrollTo(0, body.scrollHeight))

test.beforeEach(async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  await app.openTry(route)
})

test('pages follow each other once, a lost one can be asked for again, and the end is told', async ({
  app,
}) => {
  // Nobody knows yet whether there are any.
  await expect(app.top.getByLabel('加载中')).toBeVisible()
  await expect(app.top.getByText('没有更多数据')).toHaveCount(0)
  await list(app, list => list.reload())
  await answer(app, 0, rows(1, 10))
  await expect(shown(app)).toHaveCount(10)

  await scrollDown(app)
  // Scrolling twice while page 2 is on its way must ask for it once; the list of questions at the
  // end has just one more, from the retry.
  await scrollDown(app)
  await answer(app, 1, '网络或服务器出错')
  await app.toast('网络或服务器出错')
  await expect(shown(app)).toHaveCount(10)
  await app.tap('加载失败，点击重试')
  await answer(app, 2, rows(11, 20))
  await expect(shown(app)).toHaveCount(20)

  await scrollDown(app)
  await answer(app, 3, [])
  await app.toast('没有更多数据了')
  await expect(shown(app)).toHaveCount(20)
  await app.sees('没有更多了')
  expect(await asked(app)).toEqual([1, 2, 2, 3])
})

test('a list that ends within the window says so by itself, without another word', async ({ app }) => {
  // Ten rows do not fill this height, so the second page is asked for without scrolling. As nobody
  // scrolled, its emptiness is not announced by a toast.
  await app.page.setViewportSize({ width: 375, height: 2000 })
  await list(app, list => list.reload())
  await answer(app, 0, rows(1, 10))
  await answer(app, 1, [])
  await app.sees('没有更多了')
  await expect(app.page.locator('.toast')).toHaveCount(0)
})

test('only the last of several quick reloads counts, whatever the others still bring', async ({ app }) => {
  await list(app, list => list.reload())
  await list(app, list => list.reload())
  await list(app, list => list.reload())
  // The last question is answered first. The rows of the first and the failure of the second come
  // afterwards and must change nothing, nor raise a toast.
  await answer(app, 2, rows(1, 3, '待发送'))
  await expect(shown(app)).toHaveText(['待发送1', '待发送2', '待发送3'])
  await answer(app, 0, rows(1, 10, '已发送'))
  await answer(app, 1, '未知错误')
  await expect(shown(app)).toHaveText(['待发送1', '待发送2', '待发送3'])
  await expect(app.page.locator('.toast')).toHaveCount(0)
})

test('a failed first page can be loaded again from the page itself', async ({ app }) => {
  await list(app, list => list.reload())
  await answer(app, 0, '网络或服务器出错')
  await app.tap('重新加载')
  await answer(app, 1, rows(1, 2))
  await expect(shown(app)).toHaveCount(2)
})

test('what arrives while one scrolls makes no row show twice, however much it is', async ({ app }) => {
  await list(app, list => list.reload())
  await answer(app, 0, rows(21, 30))
  await expect(shown(app)).toHaveCount(10)
  // One more above: the last row of the first page is now the first of the second.
  await scrollDown(app)
  await answer(app, 1, rows(30, 39))
  // Row 30 came twice, so ten and ten make nineteen rows.
  await expect(shown(app)).toHaveText(textsOf(rows(21, 39)))
  // Ten more: all of the third page is known already, and the list goes on behind it.
  await scrollDown(app)
  await answer(app, 2, rows(30, 39))
  // Asked for without another scroll, because the third page brought nothing new. Its four rows
  // are less than a page of ten, so the list ends without a fifth question.
  await answer(app, 3, rows(40, 43))
  await expect(shown(app)).toHaveText(textsOf(rows(21, 43)))
  await app.sees('没有更多了')
  expect(await asked(app)).toEqual([1, 2, 3, 4])
})

test('a service that gives the same rows for every page is not asked for ever', async ({ app }) => {
  await list(app, list => list.reload())
  await answer(app, 0, rows(1, 10))
  await expect(shown(app)).toHaveCount(10)
  await scrollDown(app)
  await answer(app, 1, rows(1, 10))
  // One page of known rows is passed over, but after a second in a row the list takes it for the
  // end.
  await answer(app, 2, rows(1, 10))
  await app.sees('没有更多了')
  await expect(shown(app)).toHaveCount(10)
})

test('a refresh that fails takes nothing away; rows of another question never stay', async ({ app }) => {
  await list(app, list => list.reloadTo(20))
  await answer(app, 0, rows(1, 10))
  await answer(app, 1, rows(11, 20))
  await expect(shown(app)).toHaveCount(20)
  await list(app, list => list.reload())
  await answer(app, 2, '网络或服务器出错')
  await app.toast('网络或服务器出错')
  await expect(shown(app)).toHaveCount(20)
  await scrollDown(app)
  // The failed reload also left the position alone: with twenty rows still there, page 3 is next.
  await answer(app, 3, rows(21, 25))
  await expect(shown(app)).toHaveCount(25)

  // Another tab is another question. Its failure has to clear the twenty-five rows, which would
  // otherwise stand under the wrong tab.
  await show(app, { tab: 1 })
  await answer(app, 4, '网络或服务器出错')
  await app.sees('加载失败')
  await expect(shown(app)).toHaveCount(0)
  expect(await asked(app)).toEqual([1, 2, 1, 3, 1])
})

test('a filter without rows can leave the list as it is', async ({ app }) => {
  await list(app, list => list.reload())
  await answer(app, 0, rows(1, 10))
  await expect(shown(app)).toHaveCount(10)
  // While filtering, an empty answer is only announced and the ten rows stay. Without filtering,
  // the same answer empties the list.
  await show(app, { tab: 1, filtering: true })
  await answer(app, 1, [])
  await app.toast('没有更多数据了')
  await expect(shown(app)).toHaveCount(10)
  await show(app, { tab: 0, filtering: false })
  await answer(app, 2, [])
  await expect(shown(app)).toHaveCount(0)
})

test.describe('a broken row', () => {
  // The row whose text is null raises an error in the page, which is expected here.
  test.use({ tolerated: [/trim/] })

  test('leaves the others as they are', async ({ app }) => {
    await list(app, list => list.reload())
    await answer(app, 0, [{ id: 1, text: '通知1' }, null, { id: 2, text: null }, { id: 3, text: '通知3' }])
    await expect(shown(app)).toHaveText(['通知1', '通知3'])
  })
})

test('rows that were dealt with leave no gap behind them', async ({ app }) => {
  await list(app, list => list.reloadTo(20))
  await answer(app, 0, rows(1, 10))
  await answer(app, 1, rows(11, 20))
  await expect(shown(app)).toHaveCount(20)

  // The service's second page now begins with what was the twelfth row, and ends with the 21st.
  await list(app, list => list.remove(4))
  await scrollDown(app)
  // Nineteen rows are left, one full page and nine, so page 2 is asked for again. Page 3 would
  // begin with row 22 and row 21 would be missed.
  await answer(app, 2, rows(12, 21))
  await expect(shown(app)).toHaveCount(20)
  await expect(shown(app).last()).toHaveText('通知21')
  expect(await asked(app)).toEqual([1, 2, 2])
})

test('a list that is worked off fills up by itself, and ends without a word', async ({ app }) => {
  await list(app, list => list.reload())
  await answer(app, 0, rows(1, 10))
  await expect(shown(app)).toHaveCount(10)
  // Five rows are left, less than one page, so the list asks for page 1 by itself.
  await list(app, list => [1, 2, 3, 4, 5].forEach(() => list.remove(0)))
  await answer(app, 1, rows(6, 15))
  await expect(shown(app)).toHaveText(rows(6, 15).map(row => row.text))

  await list(app, list => [1, 2, 3, 4, 5].forEach(() => list.remove(0)))
  // Only five rows come, which is the end. It is written below the list but not announced, as
  // nobody asked for more.
  await answer(app, 2, rows(11, 15))
  await app.sees('没有更多了')
  await expect(shown(app)).toHaveCount(5)
  await expect(app.page.locator('.toast')).toHaveCount(0)
  expect(await asked(app)).toEqual([1, 1, 1])
})

test('a row that leaves while the next page is on its way takes none of that page along', async ({ app }) => {
  await list(app, list => list.reload())
  await answer(app, 0, rows(1, 10))
  await expect(shown(app)).toHaveCount(10)
  await list(app, list => void list.more())
  await list(app, list => list.remove(0))
  // This page was asked for before the row left. Row 11 has since moved up to page 1, so taking
  // these rows would lose it; the list drops them and reads page 1 again.
  await answer(app, 1, rows(12, 21))
  await answer(app, 2, rows(2, 11))
  await expect(shown(app)).toHaveText(textsOf(rows(2, 11)))
})

test('the page of the row that was opened is brought up to date, wherever the row now stands', async ({
  app,
}) => {
  await list(app, list => list.reloadTo(20))
  await answer(app, 0, rows(1, 10))
  await answer(app, 1, rows(11, 20))
  // Opening the row is what tells the list which one to refresh. Row 13 stands on page 2, so only
  // that page is read.
  await app.tap('通知13')
  await list(app, list => list.refreshRow())
  await answer(app, 2, rows(11, 20, '已读'))
  await expect(shown(app)).toHaveText(textsOf(rows(1, 10), rows(11, 20, '已读')))

  // It is gone from its page: the service's list has changed, and all of it is asked for that one has read.
  await app.tap('已读14')
  await list(app, list => list.refreshRow())
  // Row 14 is missing from its page, which means the rows have shifted. Pages 1 and 2 are then
  // both read again, as twenty rows had been loaded.
  await answer(app, 3, rows(15, 24))
  await answer(app, 4, rows(5, 14, '新'))
  await answer(app, 5, rows(15, 24, '新'))
  await expect(shown(app)).toHaveText(textsOf(rows(5, 24, '新')))
  await expect(app.top.getByText('新15'), 'The reader stays where they were').toBeInViewport()
  expect(await asked(app)).toEqual([1, 2, 2, 2, 1, 2])
})

test('the length of a page is learnt anew with each list', async ({ app }) => {
  await app.openTry(route, { size: 0 })
  await list(app, list => list.reload())
  // The first answer sets the length of a page, here a single row.
  await answer(app, 0, rows(1, 1, '待发送'))
  await answer(app, 1, [])
  await app.sees('没有更多了')

  await show(app, { tab: 1 })
  await answer(app, 2, rows(1, 10))
  await expect(shown(app)).toHaveCount(10)
  await scrollDown(app)
  await answer(app, 3, rows(11, 20))
  // Had the length of one been kept, row 13 would be looked for on page 13. With ten learnt from
  // the new list it is on page 2.
  await app.tap('通知13')
  await list(app, list => list.refreshRow())
  await answer(app, 4, rows(11, 20, '已读'))
  await app.sees('已读13')
  expect(await asked(app)).toEqual([1, 2, 1, 2, 2])
})

test('a list can be loaded anew from the page of a row', async ({ app }) => {
  await list(app, list => list.reloadTo(30))
  for (const page of [0, 1, 2]) await answer(app, page, rows(page * 10 + 1, page * 10 + 10))
  await expect(shown(app)).toHaveCount(30)
  // Index 14 is row 15, on page 2. That page is read anew and the rows behind it go, so twenty are
  // left and page 3 follows on the next scroll.
  await list(app, list => list.reloadFrom(14))
  await answer(app, 3, rows(11, 20, '已取消'))
  await expect(shown(app)).toHaveText(textsOf(rows(1, 10), rows(11, 20, '已取消')))
  await scrollDown(app)
  await answer(app, 4, rows(21, 30))
  await expect(shown(app)).toHaveCount(30)
  expect(await asked(app)).toEqual([1, 2, 3, 2, 3])
})
