import type { GotoPageRecord } from '@/common/api/base-request'
import { tip } from '@/common/utils/tip'
import { showLoading } from '@/platform/overlay'
import { type Offered, type Page, pages, type Route } from '@/platform/screen'
import { storage } from '@/platform/storage'

export interface Return<T> {
  /** What has succeeded, for example "发布成功": covers the screen on the way, and tells whoever has left. */
  done?: string
  /** Done to the page once it shows again. */
  call?(page: Offered<T>): unknown
  /** What the tab page opens when the page is not on the stack: by default the route alone. */
  otherwise?: GotoPageRecord
  /** Milliseconds until the tab page shows. */
  wait?: number
  tab?: Route
}

/**
 * After a success: back to the page that shows it, over whatever lies between. Where that page is not
 * on the stack, the tab page opens it anew. Whoever has left the asking page is led nowhere.
 *
 *     await returnTo<NoticeList>(page, 'pages_notice/campusAdministration/list', {
 *       done: '发布成功',
 *       call(list) {
 *         list.tabIndex = 1
 *         list.jumpToList?.()
 *       },
 *     })
 */
export async function returnTo<T>(page: Page, route: Route, how: Return<T> = {}): Promise<void> {
  if (!(await isThere(page, how.done))) return
  const above = [...pages()].reverse().findIndex(entry => entry.route === route)
  if (above < 0) return openOverTab(page, how.otherwise ?? { path: `/${route}` }, how)
  const uncover = coverWith(how.done)
  if (above > 0) await page.back(above)
  uncover?.()
  const target = pages<T>().at(-1)?.page
  if (target) await how.call?.(target)
}

/** The tab page shows after a while, and opens what is left for it. */
export async function openOverTab(
  page: Page,
  pending: GotoPageRecord,
  { done, wait = 1500, tab = 'pages/tab/index/index' }: Pick<Return<unknown>, 'done' | 'wait' | 'tab'> = {},
): Promise<void> {
  if (!(await isThere(page, done))) return
  const uncover = coverWith(done)
  await page.pause(wait)
  if (await page.inFront()) {
    storage.set('gotoPage', pending)
    await page.switchTab(`/${tab}`)
  }
  uncover?.()
}

/** Whoever has left the page reads where they are what has succeeded. */
async function isThere(page: Page, done: string | undefined): Promise<boolean> {
  const there = await page.inFront()
  if (!there && done) void tip.success(done)
  return there
}

const coverWith = (done: string | undefined) =>
  done === undefined ? undefined : showLoading(`${done}，跳转处理中`)
