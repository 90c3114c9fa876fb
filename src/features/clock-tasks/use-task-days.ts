import { computed, ref, watch } from 'vue'
import { api } from '@/common/api/api'
import type { Id } from '@/common/types'
import { dataOf, told } from '@/common/utils/answers'
import { present } from '@/common/utils/date-tools'
import { tip } from '@/common/utils/tip'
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
  const { id, studentId } = usePage<{ id: string; studentId: string }>().parameters
  const task = useRecord(async () => {
    const data = { id, studentId }
    const detail = await dataOf(api.getModelStoreDetail<ClockTaskDetail>({ data, message: '加载中' }))
    const now = present().slice(11, 16)
    return { ...detail, isWindowOpen: detail.startTime < now && now < detail.endTime }
  })
  const today = computed(() => (task.data ? todayIndex(task.data) : -1))
  /** Without it today is looked at, whichever day that is by now; or the first one. */
  const tapped = ref<number>()
  const chosen = computed(() => tapped.value ?? Math.max(0, today.value))
  const chip = computed(() => task.data?.storeList?.[chosen.value])
  const day = useRecord(() => dataOf(askDay()), { of: () => chip.value?.id })
  /** Whom the service takes the user for; unknown until a day has come. */
  const isChild = ref<boolean>()
  const grades = ref<TreeRow[]>([])

  function askDay(row?: TreeRow) {
    const data = { id: chip.value?.id, studentId, isId: row?.isId, type: row?.type }
    return api.getDetailByStoreId<ClockDayResult>({ data, message: '加载中' })
  }

  watch(
    () => task.data,
    () => chip.value && void day.load(),
  )
  watch(
    () => day.data,
    result => {
      if (!result) return
      isChild.value = result.detailId !== undefined
      const isTree = !isChild.value && Number(result.role) === 1
      grades.value = isTree ? ((result.data ?? []) as TreeRow[]) : []
    },
  )

  function showToday(): Promise<unknown> {
    if (today.value >= 0) tapped.value = undefined
    return task.load()
  }

  /** What another day has brought must not stand under this one, whatever becomes of the task. */
  async function showDay(index: number): Promise<void> {
    tapped.value = index === today.value ? undefined : index
    if (!(await task.load())) await day.load()
  }

  async function fold(row: TreeRow): Promise<void> {
    row.open = !row.open
    if (row.classes?.length || row.students?.length) return
    const answer = await told(askDay(row), tip.error)
    row.loaded = Boolean(answer)
    row.classes = (answer?.data?.data ?? []) as TreeRow[]
    row.students = answer?.data?.trueList ?? []
    if (!answer) row.open = false
  }

  return { task, chosen, chip, day, isChild, grades, showToday, showDay, fold }
}
