import { store } from '@/App/store'
import type { GotoPageRecord } from '@/common/api/base-request'
import type { Id } from '@/common/types'
import { readJson } from '@/common/utils/read-json'
import { type Route, usePage } from '@/platform/screen'

interface Written<T> {
  /** The identity that wrote it; somebody else may sign in next. */
  by?: Id
  words: T
}

/**
 * Keeps words over an expired sign-in. `asWritten` goes along with the call as its `storage`: after a new
 * sign-in the page opens with them again.
 */
export function useWritten<T extends object>(route: Route, words: T) {
  const { written, ...others } = usePage().parameters
  const kept = readJson<Written<T>>(written)
  const isOwn = kept !== undefined && kept.by === store.userInfo?.id
  if (isOwn) Object.assign(words, kept.words)

  return {
    restored: isOwn,
    asWritten(): GotoPageRecord {
      const record: Written<T> = { by: store.userInfo?.id, words }
      return { path: `/${route}`, data: { ...others, written: record } }
    },
  }
}
