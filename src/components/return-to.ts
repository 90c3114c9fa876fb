import type { GotoPageRecord } from '@/common/api/base-request'
import { tip } from '@/common/utils/tip'
import { back, type Offered, pages, type Route, switchTab } from '@/platform/screen'
import { storage } from '@/platform/storage'

export interface Return<T> {
  /** Covers the screen on the way, for example "发布成功，跳转处理中". */
  text?: string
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
 * on the stack, the tab page opens it anew.
 *
 *     await returnTo<NoticeList>('pages_notice/campusAdministration/list', {
 *       text: '发布成功，跳转处理中',
 *       call(list) {
 *         list.tabIndex = 1
 *         list.jumpToList?.()
 *       },
 *     })
 */
export async function returnTo<T>(route: Route, how: Return<T> = {}): Promise<void> {
  const { text, call, otherwise = { path: `/${route}` }, wait = 1500, tab = 'pages/tab/index/index' } = how
  if (text) tip.loading(text)
  const above = [...pages()].reverse().findIndex(entry => entry.route === route)
  if (above >= 0) {
    await back(above)
    tip.loaded()
    const page = pages<T>().at(-1)?.page
    if (page) await call?.(page)
    return
  }
  storage.set('gotoPage', otherwise)
  await new Promise(settled => setTimeout(settled, wait))
  tip.loaded()
  await switchTab(`/${tab}`)
}
