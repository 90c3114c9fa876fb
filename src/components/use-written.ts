import { onScopeDispose } from 'vue'
import { store } from '@/App/store'
import { keepOverSignIn } from '@/common/api/unsent'
import type { Id } from '@/common/types'
import { readJson } from '@/common/utils/read-json'
import { usePage } from '@/platform/screen'

interface Written<T> {
  /** The identity that wrote it; somebody else may sign in next. */
  by?: Id
  words: T
}

/**
 * Keeps what was put in over an expired sign-in, whichever call notices that: after a new sign-in the page
 * opens again, and this gives back what `read` gave then. It gives nothing while nothing would be lost.
 *
 *     const written = useWritten(() => (text.value ? { text: text.value } : undefined))
 *     if (written) text.value = written.text
 */
export function useWritten<T extends object>(read: () => T | undefined): T | undefined {
  const page = usePage()
  const { written, ...others } = page.parameters
  const kept = readJson<Written<T>>(written)
  const holder = () => {
    const words = read()
    const record: Written<T> | undefined = words && { by: store.userInfo?.id, words }
    return record && { path: `/${page.route}`, data: { ...others, written: record } }
  }
  onScopeDispose(keepOverSignIn(holder))
  return kept && kept.by === store.userInfo?.id ? kept.words : undefined
}
