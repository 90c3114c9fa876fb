import { reactive, ref } from 'vue'
import { type ApiResponse, listOf, succeeded } from '@/common/api/api'
import type { Id } from '@/common/types'
import { useLatest } from '@/components/use-latest'
import { usePage } from '@/platform/screen'
import type { LeaveFamily } from './family'

/** A leave whose report is still to be filed, or to be filed again. */
export interface OwedRow {
  id: Id
  reportId?: Id | null
  reportReject?: string
  approveTime?: string
}

/** The reports that the applicant owes. `<OwedReports>` draws them. */
export function useOwedReports({ calls, folder }: LeaveFamily) {
  const page = usePage()
  const latest = useLatest()
  const rows = ref<OwedRow[]>([])
  const failed = ref(false)

  async function load(): Promise<void> {
    // By another type it counts them.
    const question = calls.SelNewReportNum<unknown>({ data: { type: 2 }, message: '加载中' }) as Promise<
      ApiResponse<OwedRow[] | null>
    >
    const answer = await latest(question.catch(() => null))
    if (answer === undefined) return
    const owed = answer && succeeded(answer) ? listOf(answer) : undefined
    failed.value = !owed
    if (owed) rows.value = owed
  }

  page.onShow(load)
  page.onPullDown(load)

  return reactive({
    rows,
    failed,
    load,
    open: ({ id }: OwedRow) => page.open(`/pages_manage/${folder}/leaveDetail`, { isLeaveReport: 1, id }),
  })
}

export type OwedReportsState = ReturnType<typeof useOwedReports>
