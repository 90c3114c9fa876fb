import type { ApiResponse } from '@/common/api/base-request'
import { Missing, reasonOf } from './answers'
import { surely } from './surely'

/** What is on its way: to be remembered where a reload may take its answer. */
export interface Unheard<D> {
  sent: D
  /** The keys of the rows that were there already, as far as the list could be read. */
  before?: unknown[]
}

type WriteAfter<T, D> = (unheard: Unheard<D>) => Promise<ApiResponse<T>>

/**
 * `surely` for what joins a list: a row that was not there before, and looks like what was sent. Another one
 * may have had the same name. The answer is what the service gave, or that row.
 *
 *     const add = surelyAdded(askGroups, ({ id }) => id, ({ title }, sent) => title === sent.title)
 *     await sent(add(() => api.addGroup({ data }), data))
 */
export function surelyAdded<R, D extends object>(
  ask: (data: D) => Promise<R[]>,
  keyOf: (row: R) => unknown,
  isSent: (row: R, sent: D) => boolean,
  /** From before a reload. */
  unheard?: Unheard<D>,
): <T>(write: WriteAfter<T, D>, data: D) => Promise<ApiResponse<T | R>> {
  let before = unheard?.before
  const once = surely<unknown, D>(
    async sent => before && (await ask(sent)).find(row => !before!.includes(keyOf(row)) && isSent(row, sent)),
    unheard?.sent,
  )

  return <T>(write: WriteAfter<T, D>, data: D) => {
    const call = once(async () => {
      // Afterwards nobody could tell new from old.
      before = await ask(data).then(rows => rows.map(keyOf), unlessRefused)
      return write({ sent: data, before })
    }, data)
    return call as Promise<ApiResponse<T | R>>
  }
}

/** A list that can't be read keeps nothing back: only a lost answer then stays in doubt. */
function unlessRefused(problem: unknown): undefined {
  const { why } = reasonOf(problem)
  if (why === 'unanswered' || why === 'interrupted') notBegun(problem)
}

/** Nothing has been sent yet that may have arrived. */
export function notBegun(problem: unknown): never {
  const { text, why } = reasonOf(problem)
  throw new Missing(text, why === 'unanswered' ? 'failed' : why)
}
