import { type ApiResponse, unknownProblem } from '@/common/api/base-request'
import { signInFirst } from '@/common/api/sign-in'
import { toast } from '@/platform/overlay'
import { tip } from './tip'

/**
 * The one way to ask the service: a page gets the answer of a call, or the reason why there is none.
 *
 *     const answer = await told(api.getSchoolList<SchoolItem[]>({}))      // else the user has read why not
 *     const answer = await quietly(api.getSchoolList<SchoolItem[]>({}))   // else nobody is told
 *     const slip = useRecord(() => dataOf(api.selectLeaveDesc<Slip>({}))) // else its place says why not
 *     const save = useOnce(async () => {
 *       await sent(api.updateRecord({ data, message: '保存中' }))           // else the action ends here
 *       return page.back()
 *     })
 */

/** A function of `tip`, one of the page's own, or `silently`. */
export type Tell = (text: string) => unknown
export const silently: Tell = () => {}

/** Why a call has brought nothing. */
export class Missing {
  constructor(
    readonly text: string,
    /**
     * `refused`: the service says no, in these words. `unanswered`: nobody knows whether it has heard.
     * `interrupted`: the sign-in has ended, which the user sees.
     */
    readonly why: 'refused' | 'unanswered' | 'failed' | 'interrupted' = 'refused',
    readonly tell: Tell = tip.error,
  ) {}
}

export const noConnection = '网络连接失败，请稍后重试'
export const noData = '没有查询到数据'
const noReason = '加载失败'
const mayHaveArrived = '没有收到回应，可能已经成功，请核对后再试'

type Call<T> = Promise<ApiResponse<T>>
/** What `useLatest` leaves of a call: nothing, where something else is asked by now. */
type Wanted<T> = Promise<ApiResponse<T> | undefined>

/** A call's answer if it is a success; rejects with the reason why there is none: `reasonOf`. */
export async function answerTo<A extends ApiResponse | undefined>(call: Promise<A>): Promise<A> {
  const answer = await call
  if (!answer || Number(answer.code) === 1) return answer
  throw new Missing(answer.msg || noReason)
}

/** Why something was not brought; what the code did wrong is for its authors. */
export function reasonOf(problem: unknown): Missing {
  if (problem instanceof Missing) return problem
  if (problem === undefined) return new Missing(noConnection, 'unanswered')
  if (problem instanceof Error) reportError(problem)
  const text = typeof problem === 'string' && problem ? problem : noReason
  const why = text === signInFirst ? 'interrupted' : isUnheard(text) ? 'unanswered' : 'failed'
  return new Missing(text, why)
}

/** Nobody knows whether the service has done what was asked. */
export function isUnheard(problem: unknown): boolean {
  return problem === undefined || problem === unknownProblem
}

/**
 * The answer; else the user reads why there is none. `tellFailed` is for pages that tell it differently
 * when the service has said nothing at all.
 */
export function told<T>(call: Wanted<T>, tell?: Tell, tellFailed = tell): Wanted<T> {
  return attempt(answerTo(call), tell, tellFailed)
}

/** As `told`, for whatever is made of calls: an upload, a list put together. */
export async function attempt<T>(
  task: Promise<T>,
  tell: Tell = text => toast(text),
  tellFailed = tell,
): Promise<T | undefined> {
  try {
    return await task
  } catch (problem) {
    const { text, why } = reasonOf(problem)
    if (why === 'refused') tell(text)
    else if (why !== 'interrupted') tellFailed(text)
    return undefined
  }
}

/** For what the user neither asked for nor misses. */
export function quietly<T>(call: Wanted<T>): Wanted<T> {
  return told(call, silently)
}

/** What a call brought; an answer without data is none. */
export async function dataOf<T extends object>(call: Call<T | null>): Promise<T> {
  const { data } = await answerTo(call)
  if (typeof data === 'object' && data) return data
  throw new Missing(noData, 'failed')
}

/** The rows that a call brought; where the answer has none, there are none. */
export async function listOf<T>(call: Call<T[] | null>): Promise<T[]> {
  return (await answerTo(call)).data ?? []
}

/** When the last write was known to have arrived: what was asked for since then shows it. */
export let lastArrival = 0

/**
 * A write that the user has asked for, within `useOnce`: what is no success ends the action there, is told
 * in this way, and the page asks anew how things stand. Without an answer it may have arrived all the same.
 */
export async function sent<T>(call: Call<T>, tell: Tell = tip.error, tellFailed = tell): Call<T> {
  try {
    const answer = await answerTo(call)
    lastArrival = performance.now()
    return answer
  } catch (problem) {
    const { text, why } = reasonOf(problem)
    if (why === 'unanswered')
      throw new Missing(mayHaveArrived, why, text => toast(text, { milliseconds: 3000 }))
    throw new Missing(text === noReason ? '操作失败' : text, why, why === 'refused' ? tell : tellFailed)
  }
}
