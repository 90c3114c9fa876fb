import type { ApiResponse } from '@/common/api/base-request'
import { Missing, reasonOf } from './answers'
import { surely } from './surely'

/** Gets the keys of the rows that are there already. */
type WriteAfter<T> = (before: unknown[]) => Promise<ApiResponse<T>>

/**
 * `surely` for what joins a list: a row that was not there before, and looks like what was sent. Another one
 * may have had the same name. The answer is what the service gave, or that row.
 *
 *     const add = surelyAdded(askGroups, ({ id }) => id, ({ title }, sent) => title === sent.title)
 *     await sent(add(() => api.addGroup({ data }), data))
 */
export function surelyAdded<R, D>(
  ask: (data: D) => Promise<R[]>,
  keyOf: (row: R) => unknown,
  isSent: (row: R, sent: D) => boolean,
  /** What a `write` was given whose answer may have been lost in a reload. What it sent is then unknown. */
  before?: unknown[],
): <T>(write: WriteAfter<T>, data: D) => Promise<ApiResponse<T | R>> {
  const once = surely<unknown, D>(
    async sent => (await ask(sent)).find(row => !before?.includes(keyOf(row)) && isSent(row, sent)),
    Boolean(before),
  )

  return <T>(write: WriteAfter<T>, data: D) => {
    const call = once(async () => {
      // Nothing goes out before that is known: afterwards nobody could tell new from old.
      before = (await ask(data).catch(notBegun)).map(keyOf)
      return write(before)
    }, data)
    return call as Promise<ApiResponse<T | R>>
  }
}

/** Nothing has been sent yet that may have arrived. */
export function notBegun(problem: unknown): never {
  const { text, why } = reasonOf(problem)
  throw new Missing(text, why === 'unanswered' ? 'failed' : why)
}
