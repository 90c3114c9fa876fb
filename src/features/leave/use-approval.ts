import { computed, reactive, ref } from 'vue'
import { store } from '@/App/store'
import { type ApiResponse, listOf, succeeded } from '@/common/api/api'
import type { Id } from '@/common/types'
import { tip } from '@/common/utils/tip'
import { usePagedList } from '@/components/paged-list/use-paged-list'
import { newRange, rangeFields, type TimeRange } from '@/components/RangeChips.vue'
import { useOnce } from '@/components/use-once'
import { askReason } from '@/components/verdict/ask-reason'
import { awaitedId } from '@/components/verdict/leave-state'
import { usePage } from '@/platform/screen'
import type { LeaveFamily } from './family'
import type { LeaveCommit } from './requests'
import { copiesTell, requestsTell } from './tell'

/** A chip that narrows the lists to a class or a grade. */
export interface PlaceChip {
  text: string
  /** What the list requests send for it. */
  data: { classId?: Id; gradeNum?: Id }
  classId?: Id
}

export interface Approval<T> {
  family: LeaveFamily
  /** Classes or grades, from the service. */
  askPlaces(): Promise<ApiResponse<T[] | null>>
  chipsOf(places: T[]): PlaceChip[]
}

export const approvalTabs = ['待审批', '已处理', '抄送']
const [waiting, , copied] = [0, 1, 2]
const message = '加载中'
const size = 8

/** The page where somebody decides on the requests of others. `<LeaveApproval>` draws it. */
export function useApproval<T>({ family, askPlaces, chipsOf }: Approval<T>) {
  const { calls, folder } = family
  const isStaff = folder === 'teacherLeave'
  const page = usePage()
  const tab = ref(waiting)
  const places = ref<PlaceChip[]>([])
  const placeIndex = ref(0)
  /** 0 all, 1 agreed, 2 refused. */
  const status = ref(0)
  /** 0 leaves, 1 only make-up clock-ins. */
  const task = ref(0)
  const range = ref(newRange())
  const title = ref('')
  /** Kept for the next refusal. */
  let reason = ''

  const filters = (number: number) => ({
    page: number,
    pagenum: size,
    ...places.value[placeIndex.value]?.data,
    title: title.value || undefined,
    status: tab.value === waiting ? 0 : status.value || undefined,
    ...rangeFields(tab.value === waiting ? newRange() : range.value),
  })
  const requests = usePagedList<LeaveCommit>(
    number => calls.SelLeaveCommitList({ data: { ...filters(number), type: 2 }, message }),
    { size, of: () => filters(1), ...requestsTell },
  )
  const copies = usePagedList<LeaveCommit>(
    number => {
      const leaveType = isStaff && task.value === 1 ? 1 : undefined
      return calls.SelLeaveCommitCc({ data: { ...filters(number), leaveType }, message })
    },
    { size, of: () => [filters(1), task.value], ...copiesTell },
  )
  const list = computed(() => (tab.value === copied ? copies : requests))
  const reload = () => list.value.reload()

  async function start(): Promise<void> {
    const answer = await askPlaces().catch(() => undefined)
    // Requests wait also where nobody can say of which classes.
    places.value = answer && succeeded(answer) ? chipsOf(listOf(answer) ?? []) : []
    const own = store.userInfo?.classId
    const at = places.value.findIndex(({ classId }) => own != null && String(classId) === String(own))
    placeIndex.value = Math.max(at, 0)
    await reload()
  }

  /** The detail page calls it too, after a decision. */
  function tagClick(index: number): void {
    tab.value = index
    void reload()
  }

  function filter(which: 'placeIndex' | 'status' | 'task', index: number): void {
    ;({ placeIndex, status, task })[which].value = index
    void reload()
  }

  function setRange(next: TimeRange): void {
    range.value = next
    void reload()
  }

  function search(text: string): void {
    title.value = text
    void reload()
  }

  function openRow({ id }: LeaveCommit, index: number): void {
    list.value.opened = index
    const isTeacher = tab.value === copied ? 2 : 1
    void page.open(`/pages_manage/${folder}/leaveDetail`, { id, isTeacher, isListJump: 1 })
  }

  function decide(row: LeaveCommit, verdict: Record<string, unknown>) {
    const data = { id: [awaitedId(row)], ...verdict }
    return calls.SelLeaveCommitRevoke({ data, message: '提交中' })
  }

  const approve = useOnce(async (row: LeaveCommit, index: number) => {
    requests.opened = index
    const answer = await decide(row, { status: 1, reportFlag: 0 })
    if (succeeded(answer)) requests.remove(index)
    else tip.error(answer.msg)
  })

  async function reject(row: LeaveCommit, index: number): Promise<void> {
    requests.opened = index
    reason = await askReason(reason, async text => {
      requests.opened = undefined
      try {
        const answer = await decide(row, { status: 2, reject: text })
        if (succeeded(answer)) void reload()
        else tip.error(answer.msg)
      } catch (problem) {
        tip.error(problem)
      }
    })
  }

  void start()
  page.onPullDown(() => (places.value.length ? reload() : start()))
  page.onReachBottom(() => list.value.more())
  page.onShow(() => {
    if (list.value.opened === undefined) return
    return tab.value === copied ? reload() : requests.refreshRow()
  })

  return reactive({
    isStaff,
    tab,
    isWaiting: computed(() => tab.value === waiting),
    isCopied: computed(() => tab.value === copied),
    placeTexts: computed(() => places.value.map(({ text }) => text)),
    placeIndex,
    status,
    task,
    range,
    title,
    list,
    reload,
    tagClick,
    filter,
    setRange,
    search,
    openRow,
    approve,
    reject,
  })
}

export type ApprovalState = ReturnType<typeof useApproval>
