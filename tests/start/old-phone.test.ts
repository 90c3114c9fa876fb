/*
 * Runs the app in a browser stripped of newer built-ins, and checks that it copes with what grow
 * removes and stops with a notice when something more basic is gone. The stripping is registered
 * as an init script before the app starts, so it runs ahead of the page's own scripts on each
 * load. The first test then goes through sign-in, a session refused halfway, a framed web page and
 * sign-out.
 */
import { expect, test } from '../fixtures'

/** A phone of five years: what its web view doesn't have yet is taken out of the browser. */
function grow(): void {
  const newer: [owner: object | undefined, names: string[]][] = [
    [Array, ['fromAsync']],
    [Array.prototype, ['findLast', 'findLastIndex', 'toReversed', 'toSorted', 'toSpliced', 'with']],
    [String.prototype, ['isWellFormed', 'toWellFormed']],
    [Object, ['groupBy', 'hasOwn']],
    [Map, ['groupBy']],
    [Set.prototype, ['union', 'intersection', 'difference', 'isSubsetOf', 'isSupersetOf']],
    [Promise, ['withResolvers', 'try']],
    [URL, ['canParse', 'parse']],
    [AbortSignal, ['any', 'timeout']],
    [AbortSignal.prototype, ['throwIfAborted']],
    [
      Object.getPrototypeOf(Object.getPrototypeOf([].values())) as object,
      ['map', 'filter', 'toArray', 'some'],
    ],
    [window, ['structuredClone', 'Iterator', 'reportError']],
  ]
  // A name the browser doesn't have does no harm, since deleteProperty returns true for it. An
  // undefined owner would throw, so the objects listed must exist.
  for (const [owner, names] of newer) for (const name of names) Reflect.deleteProperty(owner!, name)
}

test('an older web view signs in, out, and in again, and opens the web pages of the menu', async ({
  app,
  school,
}) => {
  const { classTeacher } = school.people
  await app.page.addInitScript(grow)
  await app.start({ launchflag: true })
  await app.signIn(classTeacher.telephone)
  await app.sees(classTeacher.identities()[0]!.userName)
  const first = app.top.getByRole('button').filter({ hasText: '班级通知' }).first()
  // Set before the tap, so that the list it asks for is refused and sign-in comes back. Afterwards
  // the app must go on to the page first wanted.
  school.fail('api-notice/class/classNoticeList', { code: 2001 })
  await app.tap(first)
  await app.signIn(classTeacher.telephone)
  await app.shows('pages_notice/classinform/teacher/teacherform')
  await app.sees('已接收')
  // Proves that the stripping took hold; otherwise the steps above would pass on a current browser
  // and show nothing.
  expect(await app.page.evaluate(() => 'canParse' in URL)).toBe(false)

  await app.open('pages_other/weike_webview/weike_webview', {
    path: 'https://lessons.example/1',
    title: '微课',
  })
  await expect(app.top.locator('iframe')).toHaveAttribute('src', /^https:\/\/lessons\.example\/1/)
  await app.open('pages_other/setting/setting')
  await app.tap('退出登录')
  await app.tap('确定')
  await app.shows('pages_other/login/login')
})

test('a web view that is too old is told so', async ({ app }) => {
  // Without this one the app is not expected to start at all.
  await app.page.addInitScript(() => Reflect.deleteProperty(Array.prototype, 'at'))
  await app.start()
  await expect(app.page.getByText('请更新手机系统')).toBeVisible()
})
