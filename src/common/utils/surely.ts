import type { ApiResponse } from '@/common/api/base-request'
import { isUnheard, Missing } from './answers'

export type Write<T> = () => Promise<ApiResponse<T>>

/**
 * For writes that do harm when they are done twice. Where no answer has come, `find` looks whether the
 * service has done it all the same: at once, and again before the next try. What it finds is the answer.
 *
 *     const publish = surely((form: Form) => findPublished(form))  // its data, or nothing; rejects when it can't look
 *     const answer = await sent(publish(() => api.publish({ data, message: '发布中' }), data))
 *
 * Whoever sends something else than before learns that the former has arrived; the same again is a success.
 */
export function surely<T, D extends object | string>(
  find: (sent: D) => Promise<T | undefined>,
  /** What was sent before a reload, and may have arrived. */
  before?: D,
): (write: Write<T>, data: D) => Promise<ApiResponse<T>> {
  /** What nobody has answered. In words: the form that they were taken from may change. */
  let unheard = before && JSON.stringify(before)

  async function found(words: string): Promise<ApiResponse<T> | undefined> {
    const data = await find(JSON.parse(words) as D)
    if (data === undefined) return undefined
    unheard = undefined
    return { code: 1, msg: '', data }
  }

  return async (write, data) => {
    const words = JSON.stringify(data)
    const isSame = words === unheard
    const earlier = unheard && (await found(unheard))
    if (earlier && isSame) return earlier
    if (earlier) throw new Missing('上次提交的内容已经成功，请核对后再提交')
    try {
      const answer = await write()
      unheard = undefined
      return answer
    } catch (problem) {
      unheard = isUnheard(problem) ? words : undefined
      const arrived = unheard && (await found(words).catch(() => undefined))
      if (arrived) return arrived
      throw problem
    }
  }
}
