/*
 * Feeds a paged list of leave requests, reading the filter anew for each page it asks for.
 */
import { usePagedList } from '@/components/paged-list/use-paged-list'
import type { LeaveFamily } from './family'
import type { LeaveCommit } from './requests'
import { requestsTell } from './tell'

/** Texts of the filter; its position is `status`. */
export const statusTexts = ['全部', '待审批', '审批通过', '审批拒绝']

/** What the signed-in identity has filed. */
export function useOwnRequests(
  { calls }: LeaveFamily,
  filters: () => { status: number; leaveType?: 1 | undefined },
) {
  return usePagedList<LeaveCommit>(
    page => {
      const { status, leaveType } = filters()
      // Position 0 asks for all and sends no status; the others move down by one, so 2 (审批通过)
      // sends 1. The 10 here and `size` below belong together.
      const data = { type: 1, page, pagenum: 10, leaveType, status: status ? status - 1 : undefined }
      return calls.SelLeaveCommitList({ data, message: '加载中' })
    },
    { size: 10, of: filters, ...requestsTell },
  )
}
