import { computed, reactive, ref } from 'vue'
import type { Id } from '@/common/types'
import { listOf, silently } from '@/common/utils/answers'
import { tip } from '@/common/utils/tip'
import { useToDoWalk } from '@/components/backlog-view/use-to-do-walk'
import { useOnce } from '@/components/use-once'
import { useRecord } from '@/components/use-record'
import { pages, usePage } from '@/platform/screen'
import type { CommitRecord, DetailFamily } from './detail'
import { settle, type Verdict } from './settle'
import type { LeaveTypeItem } from './use-filing'

interface Decidable {
  isTeacher: number
  target(): Id
  reload(): Promise<unknown>
}

/** What lists of requests offer to the pages above them. */
interface RequestsBelow {
  tagClick(tab: number): void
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
  const reports = useRecord(askReportTypes, { refused: tip.error, failed: silently })
  const reportTypes = computed(() => reports.data ?? [])
  const reportIndex = ref(0)

  function askReportTypes(): Promise<LeaveTypeItem[]> {
    const call = calls.SelLeaveType<LeaveTypeItem[]>({ data: { type: 2 }, message: '加载中' })
    return listOf(call)
  }

  /** Loaded anew, the page keeps what the approver has set. */
  function offerReports({ replyType }: CommitRecord): void {
    if (offersReports.value) return
    offersReports.value = true
    wantsReport.value = Number(replyType) === 1
    void reports.load()
  }

  async function send(status: Verdict['status']): Promise<boolean | void> {
    if (status === 2 && !reason.value.trim()) return tip.error('请填写驳回理由')
    await settle(family, page, target(), {
      status,
      ...(status === 1 && condition()),
      ...(status === 2 && { reject: reason.value }),
    })
    return goOn()
  }

  function condition(): Partial<Verdict> {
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
    const isDetail = below?.route === page.route
    if (isList) below?.page?.tagClick?.(isTeacher ? decided : family.ownTab)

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
