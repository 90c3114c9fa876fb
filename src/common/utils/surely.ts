import type { ApiResponse } from '@/common/api/base-request'
import { isUnheard } from './answers'

type Write<T> = () => Promise<ApiResponse<T>>

/**
 * For writes that do harm when they are done twice. Where no answer has come, `find` looks whether the
 * service has done it all the same: at once, and again before the next try. What it finds is the answer.
 *
 *     const publish = surely(() => findPublished(form))       // its data, or nothing; rejects when it can't look
 *     const answer = await sent(publish(() => api.publish({ data, message: '发布中' })))
 */
export function surely<T>(
  find: () => Promise<T | undefined>,
  /** From before a reload. */
  isDoubtful = false,
): (write: Write<T>) => Promise<ApiResponse<T>> {
  async function found(): Promise<ApiResponse<T> | undefined> {
    const data = await find()
    if (data === undefined) return undefined
    isDoubtful = false
    return { code: 1, msg: '', data }
  }

  return async write => {
    const earlier = isDoubtful && (await found())
    if (earlier) return earlier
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
