import type { ApiResponse } from '@/common/api/base-request'
import { isUnheard, Missing } from './answers'

export type Write<T> = () => Promise<ApiResponse<T>>

/**
 * For writes that do harm when they are done twice. Where no answer has come, `find` looks whether the
 * service has done it all the same: at once, and again before the next try. What it finds is the answer.
 *
 *     const publish = surely(() => findPublished(form))       // its data, or nothing; rejects when it can't look
 *     const answer = await sent(publish(() => api.publish({ data, message: '发布中' }), data))
 *
 * With `data`, whoever has changed something since learns that it is the former that has arrived.
 */
export function surely<T, D = void>(
  find: (sent: D) => Promise<T | undefined>,
  /** From before a reload. */
  isDoubtful = false,
): (write: Write<T>, data: D) => Promise<ApiResponse<T>> {
  let tried: D
  /** Its words: the form in which they stand may change. */
  let triedText: string | undefined

  async function found(): Promise<ApiResponse<T> | undefined> {
    const data = await find(tried)
    if (data === undefined) return undefined
    isDoubtful = false
    return { code: 1, msg: '', data }
  }

  return async (write, data) => {
    const earlier = isDoubtful && (await found())
    const text = JSON.stringify(data)
    if (earlier && text === triedText) return earlier
    if (earlier) throw new Missing('上次提交的内容已经成功，请核对后再提交')
    tried = data
    triedText = text
    try {
      const answer = await write()
      isDoubtful = false
      return answer
    } catch (problem) {
      isDoubtful = isUnheard(problem)
      const arrived = isDoubtful && (await found().catch(() => undefined))
      if (arrived) return arrived
      throw problem
    }
  }
}
