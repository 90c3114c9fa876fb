import { computed, ref, shallowRef } from 'vue'
import { api } from '@/common/api/api'
import { succeeded } from '@/common/api/base-request'
import type { Id } from '@/common/types'
import { dateTools } from '@/common/utils/date-tools'
import { tip } from '@/common/utils/tip'
import { useLatest } from '@/components/use-latest'
import { dataOf, Missing } from '@/common/utils/answers'
import { useRecord } from '@/components/use-record'
import { usePage } from '@/platform/screen'
import { type ClockEntryItem, type ClockLists, type ClockTaskDetail, todayIndex } from './clock-tasks'

/** A grade, or a class below one, as heads and grade leaders follow it. */
export interface TreeRow {
  name: string
  isId: Id
  type: number
  ttNum: number
  ccNum: number
  open?: boolean
  /** What lies below has come, be it nothing. */
  loaded?: boolean
  classes?: TreeRow[]
  students?: ClockEntryItem[]
}

/** A child's own day has a `detailId`, a teacher's a `role`. */
interface ClockDayResult extends ClockLists {
  detailId?: Id
  /** 1: the child has clocked in. */
  status?: number | string
  studentMap?: ClockEntryItem
  /** 1 the grades, 2 the teacher's classes. */
  role?: number | string
  data?: unknown[] | null
}

/** A task and its days, one of which is looked at. */
export function useTaskDays() {
  const page = usePage<{ id: string; studentId: string }>()
  const { id, studentId } = page.parameters
  const latest = useLatest()
  const record = useRecord(askTask)
  const chosen = ref(0)
  const isWindowOpen = ref(false)
  const day = shallowRef<ClockDayResult>()
  /** Whose answer `day` is. */
  let answered: Id | undefined
  /** Whom the service takes the user for; unknown until a day has come. */
  const isChild = ref<boolean>()
  const isLost = ref(false)
  const grades = ref<TreeRow[]>([])
  const chip = computed(() => record.data?.storeList?.[chosen.value])

  /** A later refusal takes away nothing that stands there. */
  async function askTask(): Promise<ClockTaskDetail> {
    const call = api.getModelStoreDetail<ClockTaskDetail>({ data: { id, studentId }, message: '加载中' })
    return dataOf(call).catch(reason => {
      if (reason instanceof Missing && record.data) return record.data
      throw reason
    })
  }

  function askDay(row?: TreeRow) {
    const data = { id: chip.value?.id, studentId, isId: row?.isId, type: row?.type }
    return api.getDetailByStoreId<ClockDayResult | null>({ data, message: '加载中' })
  }

  async function loadTask(): Promise<void> {
    await record.load()
    if (!record.data) return
    const { startTime, endTime } = record.data
    const now = dateTools.format(new Date(), '-').slice(11, 16)
    isWindowOpen.value = startTime < now && now < endTime
  }

  async function loadDay(): Promise<void> {
    const wanted = chip.value?.id
    if (!wanted) return
    try {
      const answer = await latest(askDay())
      if (!answer) return
      if (succeeded(answer) && answer.data) show(answer.data, wanted)
    } catch (problem) {
      tip.error(problem)
    }
    // What another day has brought must not stand under this one.
    isLost.value = answered !== wanted
    if (isLost.value) day.value = answered = undefined
  }

  function show(result: ClockDayResult, of: Id): void {
    day.value = result
    isChild.value = result.detailId !== undefined
    answered = of
    grades.value = isTree(result) ? ((result.data ?? []) as TreeRow[]) : []
  }

  /** The first day, where today is none of them. */
  async function showToday(): Promise<void> {
    await loadTask()
    const now = record.data ? todayIndex(record.data) : -1
    if (now >= 0) chosen.value = now
    await loadDay()
  }

  async function showDay(index: number): Promise<void> {
    chosen.value = index
    await loadTask()
    await loadDay()
  }

  async function fold(row: TreeRow): Promise<void> {
    row.open = !row.open
    if (row.classes?.length || row.students?.length) return
    try {
      const answer = await askDay(row)
      row.loaded = succeeded(answer)
      row.classes = (answer.data?.data ?? []) as TreeRow[]
      row.students = answer.data?.trueList ?? []
    } catch (problem) {
      tip.error(problem)
    }
    if (!row.loaded) row.open = false
  }

  return { record, chosen, chip, isWindowOpen, day, isChild, isLost, grades, showToday, showDay, fold }
}

function isTree({ detailId, role }: ClockDayResult): boolean {
  return detailId === undefined && Number(role) === 1
}
