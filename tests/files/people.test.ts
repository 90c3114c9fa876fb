/*
 * Drives the person picker over the harness page `try/files`, whose `received` element shows what
 * the picker handed back. `openPicker` puts both pages in place; the tests then search, tick and
 * leave, and read that element for the outcome.
 */
import { expect, type Phone, test } from '../fixtures'
import type { Hands } from '../harness/main'

declare const hands: Hands

interface Person {
  userName: string
  id: number
  select?: boolean
}

/**
 * Ids are positions, so they start at 0 in each list and repeat between sections: 王小美 and 赵一 both
 * have 1. A choice kept by id alone would mix them up.
 */
const people = (names: string): Person[] => names.split(' ').map((userName, id) => ({ userName, id }))

async function openPicker(app: Phone, given: Record<string, unknown>): Promise<void> {
  // `given` comes last, so a test can override a default, even with `undefined`. The list key goes
  // to both pages, which have to read the same field.
  const record = { isMore: true, sectionKey: 'name', itemKey: 'userName', itemListKey: 'list', ...given }
  await app.openTry('try/files', { itemListKey: record.itemListKey })
  await app.page.evaluate(
    record => void hands.open('/pages/common_pages/select_person' as never, record),
    record,
  )
  await app.shows('pages/common_pages/select_person')
}

const received = (app: Phone) => app.top.getByTestId('received')
/**
 * Without `exact`, 王1号1 would also match 王1号10 to 王1号19.
 */
const box = (app: Phone, name: string) => app.top.getByRole('checkbox', { name, exact: true })
const search = (app: Phone, text: string) => app.fill('按姓名首字母搜索', text)

test.beforeEach(async ({ app, school }) => {
  await app.as(school.people.classTeacher)
})

test('persons found by their initials are ticked in the whole list, and its sections tell the truth', async ({
  app,
}) => {
  // `fold: true` leaves a section open; the second has no such field and must be tapped open. The
  // `null` at the head must neither get a box nor count as a person.
  const first = { name: '三年级1班', value: [null, ...people('单小明 王小美 李子涵 欧阳雪')], fold: true }
  const second = { name: '三年级2班', value: people('王晓敏 赵一') }
  await openPicker(app, { list: [first, second], itemListKey: 'value' })
  await app.tap('点击显示2个')
  await expect(box(app, '赵一')).toBeVisible()

  await search(app, 'XM')
  await expect(app.top.getByRole('checkbox')).toHaveCount(0)
  // Initials match in the middle too, 单小明 being s-x-m, but capitals find nothing.
  await search(app, 'xm')
  await expect(app.top.getByRole('checkbox')).toHaveText([
    '三年级1班',
    '单小明',
    '王小美',
    '三年级2班',
    '王晓敏',
  ])
  // All that is shown of it: the section's box here, but not in the whole list.
  await app.tap(box(app, '三年级1班'))
  // The section's box ticks just the two persons found, so with four in the whole list it is
  // unticked again once the search is cleared.
  await expect(box(app, '王小美')).toBeChecked()
  await search(app, 's')
  await expect(app.top.getByRole('checkbox')).toHaveText(['三年级1班', '单小明'])

  await search(app, '')
  await expect(box(app, '三年级1班')).not.toBeChecked()
  await app.tap(box(app, '李子涵'))
  await app.tap(box(app, '欧阳雪'))
  await expect(box(app, '三年级1班')).toBeChecked()
  await app.tap(box(app, '王小美'))
  await expect(box(app, '三年级1班')).not.toBeChecked()
  await app.tap(box(app, '三年级2班'))

  await app.tap('确定')
  await app.shows('try/files')
  await expect(received(app)).toHaveText(
    '{"isMore":true,"names":["单小明","李子涵","欧阳雪","王晓敏","赵一"]}',
  )
})

test('one person is handed over at once; leaving hands over nothing', async ({ app }) => {
  const list = [
    { name: '一组', list: people('王一') },
    { name: '二组', list: people('李二 张三'), fold: true },
  ]
  // An explicit `undefined` replaces the default `true`, and the picker then takes one person, as
  // it does with `false`.
  await openPicker(app, { list, isMore: undefined })
  await expect(app.top.getByText('确定')).toHaveCount(0)
  await app.back()
  await app.shows('try/files')
  await expect(received(app)).toBeEmpty()

  await openPicker(app, { list, isMore: false })
  await search(app, 'zs')
  await app.tap(app.top.getByRole('radio', { name: '张三' }))
  await app.shows('try/files')
  // `pindex` is the section's place in the whole list: 二组 is 1, though it stands first among what
  // was found.
  await expect(received(app)).toContainText('"pindex":1,"item":{"userName":"张三","id":1')
})

test('of three thousand persons only those near the window are drawn', async ({ app }) => {
  const list = Array.from({ length: 60 }, (_, section) => ({
    name: `第${section + 1}班`,
    fold: true,
    list: Array.from({ length: 50 }, (_, n) => ({ userName: `王${section + 1}号${n + 1}`, id: n })),
  }))
  await openPicker(app, { list })
  await expect(box(app, '王1号1')).toBeVisible()
  // `count()` does not wait, so the first row has to be visible before. All drawn at once would be
  // 60 × 50 persons and 60 sections, 3060 boxes.
  expect(await app.top.getByRole('checkbox').count()).toBeLessThan(60)

  await app.top.locator('.long-list').evaluate(rows => rows.scrollTo(0, rows.scrollHeight))
  await expect(box(app, '王60号50')).toBeInViewport()
  await app.tap(box(app, '王60号50'))
  await search(app, 'w2')
  // The list was scrolled to its end, yet the results must show from their start. The tick on
  // 王60号50 outlasts its row being taken away.
  await expect(box(app, '第2班')).toBeInViewport()
  await expect(box(app, '第1班')).toHaveCount(0)

  await app.tap('确定')
  await expect(received(app)).toHaveText('{"isMore":true,"names":["王60号50"]}')
})
