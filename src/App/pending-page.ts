import type { GotoPageRecord } from '@/common/api/base-request'
import { session } from '@/common/api/session'
import { type Page, pages, readAddress, resume } from '@/platform/screen'
import { storage } from '@/platform/storage'

/**
 * Opens the page that somebody left for this tab page to open, once it is in front; one that can't be
 * opened is not tried again. Without an identity it would be blank, and waits.
 */
export async function openPendingPage(tab: Page): Promise<void> {
  if (!(await tab.inFront()) || !session.tokens().token) return
  const pending = storage.get<GotoPageRecord>('gotoPage')
  storage.remove('gotoPage')
  if (pending?.path) await tab.goTo(pending.path, pending.data)
}

/**
 * The pages that have waited for their user lie over the tab page again, as they were. One of them may have
 * been left to be opened, too.
 */
export async function resumePages(tab: Page): Promise<void> {
  if (!(await tab.inFront())) return
  await resume()
  const pending = storage.get<GotoPageRecord>('gotoPage')
  if (!pending?.path) return
  const { target } = readAddress(pending.path)
  if (pages().some(({ route }) => `/${route}` === target)) storage.remove('gotoPage')
}
