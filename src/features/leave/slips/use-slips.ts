import {
  type LoadPage,
  type PagedList,
  silently,
  type TakingOptions,
  usePagedList,
} from '@/components/paged-list/use-paged-list'
import { usePage } from '@/platform/screen'
import type { LeaveSlip } from './slips'

/**
 * Slips come all at once, and anew when the user scrolls back up to their top. Only another question
 * that fails takes the old ones away.
 */
export function useSlips(
  load: LoadPage<LeaveSlip[]>,
  options: Partial<TakingOptions<LeaveSlip, LeaveSlip[]>>,
): PagedList<LeaveSlip> {
  let last = 0
  const slips = usePagedList<LeaveSlip, LeaveSlip[]>(
    (...asked) => {
      // Where new rows put the user at the top, nobody has scrolled.
      last = 0
      return load(...asked)
    },
    {
      size: Infinity,
      take: rows => rows,
      empty: silently,
      refused: silently,
      failed: silently,
      ...options,
    },
  )

  usePage().onScroll(top => {
    if (top <= 0 && last > 0) void slips.reload()
    last = top
  })

  return slips
}
