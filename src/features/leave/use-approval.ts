import { computed, reactive, ref } from 'vue'
import { store } from '@/App/store'
import type { ApiResponse } from '@/common/api/api'
import type { Id } from '@/common/types'
import { quietly } from '@/common/utils/answers'
import { usePagedList } from '@/components/paged-list/use-paged-list'
import { newRange, rangeFields, type TimeRange } from '@/components/RangeChips.vue'
import { useOnce } from '@/components/use-once'
import { askReason } from '@/components/verdict/ask-reason'
import { awaitedId } from '@/components/verdict/leave-state'
import { usePage } from '@/platform/screen'
import type { LeaveFamily } from './family'
import type { LeaveCommit } from './requests'
import { settle } from './settle'
import { copiesTell, requestsTell } from './tell'

/** A chip that narrows the lists to a class or a grade. */
interface PlaceChip {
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
const waiting = 0
const copied = 2
const message = '加载中'
const size = 8

/** The page where somebody decides on the requests of others. `<LeaveApproval>` draws it. */
export function useApproval<T>({ family, askPlaces, chipsOf }: Approval<T>) {
  const { calls, folder } = family
  const isStaff = folder === 'teacherLeave'
  const page = usePage()
  const tab = ref(waiting)
  /** Nothing as long as nobody has said which there are. */
  const places = ref<PlaceChip[]>()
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
    ...places.value?.[placeIndex.value]?.data,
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
    const answer = await quietly(askPlaces())
    if (answer) {
      places.value = chipsOf(answer.data ?? [])
      const own = store.userInfo?.classId
      const at = places.value.findIndex(({ classId }) => own != null && String(classId) === String(own))
      placeIndex.value = Math.max(at, 0)
    }
    // Requests wait also where nobody can say of which classes.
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

  const approve = useOnce(async (row: LeaveCommit, index: number) => {
    requests.opened = index
    await settle(family, page, awaitedId(row), { status: 1, reportFlag: 0 })
    // The list may have come anew meanwhile.
    const at = requests.rows.findIndex(({ id }) => id === row.id)
    if (at >= 0) requests.remove(at)
  })

  const refuse = useOnce(async (row: LeaveCommit, text: string) => {
    requests.opened = undefined
    await settle(family, page, awaitedId(row), { status: 2, reject: text })
    void reload()
  })

  async function reject(row: LeaveCommit, index: number): Promise<void> {
    requests.opened = index
    reason = await askReason(reason, text => refuse.run(row, text))
  }

  page.onPullDown(() => (places.value?.length ? reload() : start()))
  page.onReachBottom(() => list.value.more())
  page.onShow(() => {
    if (!places.value) return start()
    if (list.value.opened === undefined) return
    return tab.value === copied ? reload() : requests.refreshRow()
  })

  return reactive({
    isStaff,
    tab,
    isWaiting: computed(() => tab.value === waiting),
    isCopied: computed(() => tab.value === copied),
    placeTexts: computed(() => places.value?.map(({ text }) => text) ?? []),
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
