import type { ApiResponse } from '@/common/api/base-request'
import type { Id } from '@/common/types'
import { sent } from '@/common/utils/answers'
import { surely } from '@/common/utils/surely'

/**
 * For what adds a row to a list, and must not do it twice where the answer gets lost: a row that has come
 * since, and is like what was sent, says that it has arrived. `answerOf` gives then what the call would have.
 *
 *     const add = addOnce(loadRecords, (row, { taskName }) => (row.taskName === taskName ? row : undefined))
 *     const { data } = await add(record, () => api.addHomeworkRecord({ data: record }))     // within `useOnce`
 */
export function addOnce<Row extends { id: Id }, D, T>(
  load: (data: D) => Promise<Row[]>,
  answerOf: (row: Row, data: D) => T | undefined,
) {
  let tried: { data: D; before: Row[] }

  const add = surely<T>(async () => {
    const { data, before } = tried
    const fresh = (await load(data)).filter(({ id }) => !before.some(row => row.id === id))
    return fresh.map(row => answerOf(row, data)).find(answer => answer !== undefined)
  })

  return async (data: D, write: () => Promise<ApiResponse<T>>): Promise<ApiResponse<T>> => {
    // Nothing goes out before that is known: afterwards nobody could tell new from old.
    const before = await load(data)
    const call = add(() => {
      tried = { data, before }
      return write()
    })
    return sent(call)
  }
}
