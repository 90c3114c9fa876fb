import { reactive } from 'vue'
import { type ApiResponse, listOf, succeeded } from '@/common/api/api'
import type { Id } from '@/common/types'
import type { ShownList } from '@/components/paged-list/use-paged-list'
import { useLatest } from '@/components/use-latest'
import { usePage } from '@/platform/screen'

/**
 * A list that one answer holds as a whole, and that is asked for anew when the user scrolls back up to
 * its top. What goes wrong leaves the rows as they are. `<PagedList>` draws it.
 */
export function useWholeList<T extends { id: Id }>(
  load: () => Promise<ApiResponse<T[] | null>> | undefined,
  { loaded = () => {}, failed = () => {} }: { loaded?(): unknown; failed?(): unknown } = {},
): ShownList<T> {
  const page = usePage()
  const latest = useLatest()
  const list = reactive({ rows: [], state: 'end', keyOf: (row: T) => row.id, reload, more: reload }) as {
    -readonly [Name in keyof ShownList<T>]: ShownList<T>[Name]
  }

  async function reload(): Promise<void> {
    const question = load()
    if (!question) return
    list.state = 'loading'
    try {
      const answer = await latest(question)
      if (!answer) return
      const rows = succeeded(answer) ? listOf(answer) : undefined
      list.state = rows ? 'end' : 'failed'
      if (!rows) return
      list.rows = rows
      loaded()
    } catch (problem) {
      if (problem instanceof Error) reportError(problem)
      list.state = 'failed'
      failed()
    }
  }

  let last = 0
  page.onScroll(top => {
    if (top <= 0 && last > 0) void reload()
    last = top
  })

  return list
}
