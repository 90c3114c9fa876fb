import type { ApiResponse } from '@/common/api/base-request'
import { surely } from './surely'

type Write<T> = () => Promise<ApiResponse<T>>

/**
 * As `surely`, on a page that stays open, and where entries may be equal: the same again after a lost answer is
 * a second try, anything else a write of its own. `begin` notes what stands there before, and gives `find`.
 *
 *     const say = surelyNew((text: string) => findBehind(messages.value.length, text))
 *     const answer = await sent(say(text, () => api.sendMsg({ data })))
 */
export function surelyNew<W, T>(begin: (what: W) => () => Promise<T | undefined>) {
  let last: { name: string; send: (write: Write<T>) => Promise<ApiResponse<T>> } | undefined

  return async (what: W, write: Write<T>): Promise<ApiResponse<T>> => {
    const name = JSON.stringify(what)
    if (last?.name !== name) last = { name, send: surely(begin(what)) }
    const answer = await last.send(write)
    last = undefined
    return answer
  }
}
