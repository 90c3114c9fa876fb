import { reactive, ref, type Ref, shallowRef } from 'vue'
import { type ApiResponse, succeeded } from '@/common/api/base-request'
import { tip } from '@/common/utils/tip'
import { useLatest } from './use-latest'

export interface LoadedRecord<T> {
  readonly data: T | undefined
  /** Why there is none; `<RecordMissing>` says so in its place. */
  readonly problem: string | undefined
  /** The service has answered, and said no. */
  readonly refused: boolean
  load(): Promise<void>
}

export const noData = '没有查询到数据'

/**
 * The one thing that a page is about: without it, there is nothing to do there.
 *
 *     const slip = useRecord(() => dataOf(api.selectLeaveDesc<LeaveSlip>({ data: { id } })))
 *     void slip.load()
 *
 * A refresh that fails takes nothing away: it is only said. `tell` gets the text of each failure, also
 * of the first.
 */
export function useRecord<T>(ask: () => Promise<T>, tell?: (text: string) => unknown): LoadedRecord<T> {
  const latest = useLatest()
  const data = shallowRef() as Ref<T | undefined>
  const problem = ref<string>()
  const refused = ref(false)

  async function load(): Promise<void> {
    try {
      const answer = await latest(ask())
      if (answer === undefined) return
      data.value = answer
      problem.value = undefined
    } catch (reason) {
      if (data.value === undefined) {
        problem.value = textOf(reason)
        refused.value = reason instanceof Refusal
        tell?.(textOf(reason, ''))
      } else (tell ?? tip.error)(textOf(reason, ''))
    }
  }

  return reactive({ data, problem, refused, load }) as LoadedRecord<T>
}

/** A no of the service; what fails on the way there is told by a text alone. */
export class Refusal {
  constructor(readonly text: string) {}
}

/** What a call brought; rejects with the reason why it brought nothing, of which `textOf` gives the text. */
export async function dataOf<T>(call: Promise<ApiResponse<T | null>>): Promise<T> {
  const answer = await call
  if (succeeded(answer) && typeof answer.data === 'object' && answer.data) return answer.data
  throw succeeded(answer) ? noData : new Refusal(answer.msg)
}

/** For whoever reads it; what the code did wrong is for its authors. */
export function textOf(reason: unknown, otherwise = '加载失败'): string {
  if (reason instanceof Error) reportError(reason)
  const text = reason instanceof Refusal ? reason.text : reason
  return (typeof text === 'string' && text) || otherwise
}
