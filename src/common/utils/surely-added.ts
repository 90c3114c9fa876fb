import type { ApiResponse } from '@/common/api/base-request'
import { attempt, silently } from './answers'
import { surely } from './surely'

/**
 * `surely` for what joins a list: a row that was not there when the page was opened, and looks like what was
 * sent. Another one may have had the same name before.
 *
 *     const add = surelyAdded(askGroups, ({ id }) => id, ({ title }) => title === form.title)
 */
export function surelyAdded<R>(
  ask: () => Promise<R[]>,
  keyOf: (row: R) => unknown,
  isSent: (row: R) => boolean,
): (write: () => Promise<ApiResponse>) => Promise<ApiResponse<unknown>> {
  const known = attempt(ask(), silently)
  return surely<unknown>(async () => {
    const [now, before] = await Promise.all([ask(), known])
    const isNew = (row: R) => before?.every(one => keyOf(one) !== keyOf(row))
    return now.find(row => isNew(row) && isSent(row))
  })
}
