import { reactive, ref } from 'vue'
import { listOf, succeeded } from '@/common/api/api'
import type { Id } from '@/common/types'
import { tip } from '@/common/utils/tip'
import { useToDoWalk } from '@/components/backlog-view/use-to-do-walk'
import { useOnce } from '@/components/use-once'
import { pages, usePage } from '@/platform/screen'
import type { CommitRecord, DetailFamily } from './detail'
import type { LeaveTypeItem } from './use-filing'

interface Decidable {
  isTeacher: number
  target(): Id
  reload(): Promise<unknown>
}

/** What lists and details of requests offer to the pages above them. */
interface RequestsBelow {
  tagClick(tab: number): void
  SelLeaveCommitOne(): unknown
}

const decided = 1

/** Agreeing, refusing and withdrawing from a request's own page, and where the user goes from there. */
export function useDecision(family: DetailFamily, { isTeacher, target, reload }: Decidable) {
  const { calls, folder } = family
  const page = usePage()
  const walk = useToDoWalk({ refresh: true })
  const lists = [`pages_manage/${folder}/leaveApplyIndex`, `pages_manage/${folder}/leaveApprovalIndex`]
  const reason = ref('')
  const offersReports = ref(false)
  const wantsReport = ref(false)
  const reportTypes = ref<LeaveTypeItem[]>([])
  const reportIndex = ref(0)

  async function offerReports({ replyType }: CommitRecord): Promise<void> {
    // Loaded anew, the page keeps what the approver has set.
    if (!offersReports.value) wantsReport.value = Number(replyType) === 1
    offersReports.value = true
    const answer = await calls
      .SelLeaveType<LeaveTypeItem[]>({ data: { type: 2 }, message: '加载中' })
      .catch(() => undefined)
    if (!answer) return
    if (succeeded(answer)) reportTypes.value = listOf(answer) ?? []
    else tip.error(answer.msg)
  }

  /** 1 agrees, 2 refuses, 3 withdraws. */
  async function send(status: 1 | 2 | 3): Promise<boolean | void> {
    if (status === 2 && !reason.value.trim()) return tip.error('请填写驳回理由')
    const data = {
      id: [target()],
      status,
      ...(status === 1 && condition()),
      ...(status === 2 && { reject: reason.value }),
    }
    const answer = await calls.SelLeaveCommitRevoke({ data, message: '提交中' })
    return succeeded(answer) ? goOn() : tip.error(answer.msg)
  }

  function condition() {
    if (!wantsReport.value) return { reportFlag: 0 }
    const type = reportTypes.value[reportIndex.value]
    return { reportFlag: 1, reportModelId: type?.id, reportTitle: type?.title }
  }

  /**
   * The page below shows the news, and the user goes on: to the next to-do item, or back to where the
   * page was opened. Only who came from nowhere ends at home. `true` when the page is left.
   */
  async function goOn(): Promise<boolean> {
    if (!(await page.inFront())) return false
    const stack = pages<RequestsBelow>()
    const below = stack.length > 2 ? stack.at(-2) : undefined
    const isList = lists.some(route => route === below?.route)
    const isDetail = below?.route === `pages_manage/${folder}/leaveDetail`
    if (isList) below?.page?.tagClick?.(isTeacher ? decided : family.ownTab)
    if (isDetail) void below?.page?.SelLeaveCommitOne?.()

    if (walk.bar || !(walk.fromList || isList || isDetail)) return walk.finished()
    if (walk.fromList && (isList || !below)) {
      void reload()
      return false
    }
    return page.back()
  }

  function previewReport(): void {
    const { id, title } = reportTypes.value[reportIndex.value]!
    void page.open(`/pages_manage/${folder}/leaveOtherModelDetail`, { title, nesting: 2, id, isPreView: 1 })
  }

  return reactive({
    reason,
    offersReports,
    wantsReport,
    reportTypes,
    reportIndex,
    bar: walk.bar,
    next: walk.next,
    send: useOnce(send),
    offerReports,
    previewReport,
  })
}
