import { reactive, ref, type Ref, shallowRef } from 'vue'
import { type ApiResponse, succeeded } from '@/common/api/base-request'
import { useLatest } from './use-latest'

export interface LoadedRecord<T> {
  readonly data: T | undefined
  /** Why there is none; `<RecordMissing>` says so in its place. */
  readonly problem: string | undefined
  load(): Promise<void>
}

export const noData = '没有查询到数据'

/**
 * The one thing that a page is about: without it, there is nothing to do there.
 *
 *     const slip = useRecord(() => dataOf(api.selectLeaveDesc<LeaveSlip>({ data: { id } })))
 *     void slip.load()
 *
 * `tell` also gets the text of a failure.
 */
export function useRecord<T>(
  ask: () => Promise<T>,
  tell: (text: unknown) => unknown = () => {},
): LoadedRecord<T> {
  const latest = useLatest()
  const data = shallowRef() as Ref<T | undefined>
  const problem = ref<string>()

  async function load(): Promise<void> {
    try {
      const answer = await latest(ask())
      if (answer === undefined) return
      data.value = answer
      problem.value = undefined
    } catch (reason) {
      data.value = undefined
      problem.value = textOf(reason)
      tell(reason)
    }
  }

  return reactive({ data, problem, load }) as LoadedRecord<T>
}

/** What a call brought; rejects with the text that says why it brought nothing. */
export async function dataOf<T>(call: Promise<ApiResponse<T | null>>): Promise<T> {
  const answer = await call
  if (succeeded(answer) && answer.data != null) return answer.data
  throw succeeded(answer) ? noData : answer.msg
}

/** For whoever reads it; what the code did wrong is for its authors. */
export function textOf(reason: unknown): string {
  if (reason instanceof Error) reportError(reason)
  return (typeof reason === 'string' && reason) || '加载失败'
}
