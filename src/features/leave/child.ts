import { store } from '@/App/store'
import type { UserRole } from '@/common/types'
import { storage } from '@/platform/storage'
import type { LeaveFamily } from './family'

/** Whom a parent of several children asks for: a leave for the wrong one is soon filed. */
export function childOf({ folder }: LeaveFamily): string | undefined {
  if (folder !== 'leave' || store.userInfo?.identity !== 2) return undefined
  const children = storage.get<UserRole[]>('roleList')?.filter(({ identity }) => identity === 2) ?? []
  return children.length > 1 ? store.userInfo.userName : undefined
}
