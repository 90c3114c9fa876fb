import type { GotoPageRecord } from '@/common/api/base-request'
import { goTo } from '@/platform/screen'
import { storage } from '@/platform/storage'

/** Opens the page that somebody left for the next tab page to open; one that can't be opened is not tried again. */
export function openPendingPage(): void {
  const pending = storage.get<GotoPageRecord>('gotoPage')
  storage.remove('gotoPage')
  if (pending?.path) void goTo(pending.path, pending.data)
}
