import { computed, reactive } from 'vue'
import { type ApiResponse } from '@/common/api/api'
import { toast } from '@/platform/overlay'
import { type PagedListOptions, type ShownList, usePagedList } from './paged-list/use-paged-list'
import { noData } from '@/common/utils/answers'

export interface LoadedAnswer<T> {
  /** Nothing until it has come, and once something else is asked for in vain. */
  readonly data: T | undefined
  /** Settles with `true` when a new one came. */
  load(): Promise<boolean>
  /** Rows out of the answer, for `<PagedList>`. */
  list<R>(rows: readonly R[] | null | undefined, keyOf: (row: R) => unknown): ShownList<R>
}

/**
 * An answer that holds figures and their rows together. It stays in sight until the next one is there;
 * what was asked for another day or class never stands under the new one's name.
 */
export function useAnswer<T>(
  ask: () => Promise<ApiResponse<T | null>>,
  { of, refused, failed }: Pick<PagedListOptions<T>, 'refused' | 'failed'> & { of(): unknown },
): LoadedAnswer<T> {
  const answers = usePagedList<T, T | null>(ask, {
    size: Infinity,
    of,
    missing: () => toast(noData),
    refused,
    failed,
    key: () => 'answer',
    take: data => [data!],
  })
  return reactive({
    data: computed(() => answers.rows[0]),
    load: answers.reload,
    list: <R>(rows: readonly R[] | null | undefined, keyOf: (row: R) => unknown): ShownList<R> => ({
      ...answers,
      rows: [...(rows ?? [])],
      keyOf,
    }),
  }) as LoadedAnswer<T>
}
