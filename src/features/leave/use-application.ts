import { computed, reactive, ref } from 'vue'
import type { Id } from '@/common/types'
import { quietly, type Tell } from '@/common/utils/answers'
import { readJson } from '@/common/utils/read-json'
import { usePagedList } from '@/components/paged-list/use-paged-list'
import { usePage } from '@/platform/screen'
import { childOf } from './child'
import type { LeaveFamily } from './family'
import type { LeaveCommit } from './requests'
import { copiesTell } from './tell'
import { useOwnRequests } from './use-own-requests'
import { useFiling } from './use-filing'

interface ApplicationTab {
  text: string
  /** A form to fill in: 1 leaves, 2 reports. */
  type?: 1 | 2
  /** Names the choice of the type. */
  label?: string
  /** A list: one's own requests, or those that one gets a copy of. */
  list?: 'own' | 'copied'
}

export interface Application {
  family: LeaveFamily
  tabs: ApplicationTab[]
  /** The service gave no form; gets its text. */
  formless: Tell
}

const message = '加载中'

/** The page where one files requests and follows them. `<LeaveApplication>` draws it. */
export function useApplication({ family, tabs, formless }: Application) {
  const page = usePage<{ student?: string; typeId?: string; fixedFormwork?: string }>()
  const { typeId, fixedFormwork = '' } = page.parameters
  const student = readJson<{ id: Id; name: string }>(page.parameters.student)
  const { calls, folder } = family

  const tabIndex = ref(0)
  const tab = computed(() => tabs[tabIndex.value]!)
  const status = ref(0)
  /** 0 leaves, 1 only make-up clock-ins. */
  const task = ref(0)
  const reportCount = ref(0)
  const leaveType = () => (task.value === 1 ? 1 : undefined)

  const own = useOwnRequests(family, () => ({ status: status.value, leaveType: leaveType() }))
  const copied = usePagedList<LeaveCommit>(
    number =>
      calls.SelLeaveCommitCc({ data: { page: number, pagenum: 10, leaveType: leaveType() }, message }),
    { size: 10, of: leaveType, ...copiesTell },
  )
  const list = computed(() => (tab.value.list === 'copied' ? copied : own))

  const filing = useFiling(family, {
    student,
    only: typeId ? { id: typeId, title: fixedFormwork } : undefined,
    formless,
    filed: () => (student ? returnToRoll() : tagClick(tabs.findIndex(one => one.list === 'own'))),
  })

  async function returnToRoll(): Promise<boolean> {
    const roll = page.below<{ refreshBtnClick(): void }>()
    const left = await page.back()
    if (left) roll?.refreshBtnClick?.()
    return left
  }

  async function load(): Promise<void> {
    const { type } = tab.value
    if (!type) return void (await list.value.reload())
    if (typeId) {
      page.title = '补卡申请'
      task.value = 1
    }
    await Promise.all([filing.load(type), countReports()])
  }

  /** How many agreed leaves still need a report. */
  async function countReports(): Promise<void> {
    if (tab.value.type !== 2) return
    const answer = await quietly(calls.SelNewReportNum<number>({ data: { type: 1 }, message }))
    if (answer) reportCount.value = Number(answer.data)
  }

  function tagClick(index: number): void {
    tabIndex.value = index
    void load()
  }

  /** For the pages above, after a decision: a form that is being filled in stays in front. */
  function showList(index: number): void {
    if (tab.value.list) tagClick(index)
  }

  function filter(which: 'status' | 'task', index: number): void {
    ;({ status, task })[which].value = index
    void load()
  }

  function openRow({ id }: LeaveCommit, index: number): void {
    if (tab.value.list === 'own') own.opened = index
    void page.open(`/pages_manage/${folder}/leaveDetail`, {
      id,
      isTeacher: tab.value.list === 'copied' ? 2 : undefined,
    })
  }

  void load()
  page.onShow(() => (tab.value.list === 'own' ? own.refreshRow() : countReports()))
  page.onPullDown(() => (tab.value.list ? list.value.reload() : undefined))
  page.onReachBottom(() => (tab.value.list ? list.value.more() : undefined))

  return reactive({
    isStaff: folder === 'teacherLeave',
    tabs,
    tab,
    tabIndex,
    student,
    child: student ? undefined : childOf(family),
    status,
    task,
    list,
    reportCount,
    filing,
    tagClick,
    showList,
    filter,
    openRow,
    openReports: () => page.open(`/pages_manage/${folder}/leaveReportMsgList`),
  })
}

export type ApplicationState = ReturnType<typeof useApplication>
