import { reactive, ref, toRef } from 'vue'
import type { ApiResponse } from '@/common/api/base-request'
import { sent, type Tell } from '@/common/utils/answers'
import { tip } from '@/common/utils/tip'
import { ask, type Question } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import type { PagedList } from '../paged-list/use-paged-list'
import { type Marks, useMarks } from '../use-marks'
import { useOnce } from '../use-once'

interface MarkedListOptions<T, R> {
  /** Asked before anything is sent; by a function that knows the rows, or asks nothing. */
  question: Question | ((rows: T[]) => Question | false)
  /** One call for all of them. */
  send(rows: T[]): Promise<ApiResponse<R>>
  /** Says that it has been done. */
  done?(answer: ApiResponse<R>): unknown
  /** Milliseconds from then on until the list comes anew. */
  pause?: number
  /** Said in place of sending when nothing is marked. */
  none?: string
  /** The service said no; gets its text. */
  refused?: Tell
  /** The call was rejected; gets the text, if there is one. */
  failed?: Tell
  /** Rows that can be marked; all without it. */
  markable?(row: T): boolean
  /** The rows can be marked all the time: there is no other use of them. */
  always?: boolean
}

export interface MarkedList<T> {
  readonly list: PagedList<T>
  readonly marks: Marks<T>
  /** Marks can be set. */
  readonly on: boolean
  readonly always: boolean
  markable(row: T): boolean
  start(): void
  /** The marks are still there when it starts again. */
  stop(): void
  readonly busy: boolean
  /** Asks, sends and loads the list anew: the marked rows, or those that are given. */
  act(rows?: T[]): Promise<void>
}

/**
 * Rows of a list that are marked and then dealt with together. `<MarkedList>` draws them.
 *
 *     const files = useMarkedList(list, {
 *       question: { title: '删除', content: '确定删除所选中的图片吗？' },
 *       send: rows => api.delShareFilesList({ data: { ids: rows.map(row => row.id) }, message: '删除中' }),
 *       done: () => toast('删除成功'),
 *     })
 */
export function useMarkedList<T, R>(
  list: PagedList<T>,
  {
    question,
    send,
    done = () => {},
    pause = 1000,
    none,
    refused = tip.error,
    failed = tip.error,
    markable = () => true,
    always = false,
  }: MarkedListOptions<T, R>,
): MarkedList<T> {
  const page = usePage()
  const marks = useMarks(() => list.rows.filter(markable), list.keyOf)
  const on = ref(always)

  const sending = useOnce(async (rows: T[]) => {
    const answer = await sent(send(rows), refused, failed)
    marks.clear()
    done(answer)
    // Until then the rows stand there as if nothing had happened to them.
    await page.pause(pause)
    void list.reload()
  })

  async function act(rows: T[] = marks.rows): Promise<void> {
    if (sending.busy) return
    const asked = typeof question === 'function' ? question(rows) : question
    if (asked && !(await ask(asked))) return
    if (none && !rows.length) return tip.error(none)
    await sending.run(rows)
  }

  return reactive({
    list,
    marks,
    on,
    always,
    markable,
    busy: toRef(sending, 'busy'),
    start: () => (on.value = true),
    stop: () => (on.value = false),
    act,
  }) as MarkedList<T>
}
