import { silently } from '@/common/utils/answers'
import {
  type LoadPage,
  type PagedList,
  type TakingOptions,
  useWholeList,
} from '@/components/paged-list/use-paged-list'
import { useReloadAtTop } from '@/components/use-reload-at-top'
import type { LeaveSlip } from './slips'

/**
 * Slips come all at once, and anew when the user scrolls back up to their top. Only another question
 * that fails takes the old ones away.
 */
export function useSlips(
  load: LoadPage<LeaveSlip[]>,
  options: Partial<TakingOptions<LeaveSlip, LeaveSlip[]>>,
): PagedList<LeaveSlip> {
  const slips = useWholeList<LeaveSlip, LeaveSlip[]>(load, {
    take: rows => rows,
    refused: silently,
    failed: silently,
    ...options,
  })
  useReloadAtTop(slips.reload, () => slips.rows)
  return slips
}
