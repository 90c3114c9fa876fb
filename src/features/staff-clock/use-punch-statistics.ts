import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { teacherClockApi } from '@/common/api/teacher-clock-api'
import { dataOf } from '@/common/utils/answers'
import { today } from '@/common/utils/dates'
import { tip } from '@/common/utils/tip'
import { periodKinds } from '@/components/periods/periods'
import { useRecord } from '@/components/use-record'
import { usePage } from '@/platform/screen'
import type { ClockCounts } from './clock-days'
import { teamStates } from './team-counts'
import { rangeAsked, useClockPeriod } from './use-clock-period'
import { useOwnFigures, type ViewedGroup } from './use-own-figures'

/** One's own figures, and those of the groups that one may look at. `ownGroup` is the name of one's own. */
export function usePunchStatistics(ownGroup: () => string | undefined) {
  const page = usePage()
  const headIndex = ref(0)
  const gradeIndex = ref(0)
  const storeList = shallowRef<readonly ViewedGroup[]>([])
  let begun = false

  const { period, begin, show } = useClockPeriod(load, () => (headIndex.value ? undefined : today()))
  const own = useOwnFigures(() => period.current)
  const question = () => {
    const store = storeList.value[gradeIndex.value]
    if (!store || !period.current) return undefined
    const { start, end } = rangeAsked(period.current)
    return { id: store.id, startTime: start, endTime: end }
  }
  const group = useRecord(
    () => dataOf(teacherClockApi.getTeamInformation<ClockCounts>({ data: question(), message: '查询中' })),
    { of: question, refused: tip.error },
  )

  async function load(): Promise<void> {
    if (headIndex.value && question()) await group.load()
    else await own.load()
  }

  function keepGroups(groups: readonly ViewedGroup[] | undefined): void {
    if (!groups) return
    const chosen = storeList.value[gradeIndex.value]?.id
    storeList.value = groups
    gradeIndex.value = Math.max(
      0,
      groups.findIndex(({ id }) => id === chosen),
    )
    if (!groups.length) headIndex.value = 0
  }
  watch(() => own.groups, keepGroups, { flush: 'sync' })

  /** Nobody tells the hours of a group but to those who belong to it. */
  const shift = computed(() => {
    const belongs = storeList.value[gradeIndex.value]?.title === ownGroup()
    return belongs && period.kind === 'day' ? own.day?.store : undefined
  })

  /** The groups may be others by now, whichever figures are in sight. */
  async function enter(): Promise<void> {
    void period.loadSemesters()
    if (!begun) {
      begun = true
      return begin()
    }
    if (headIndex.value && period.current) await own.load()
    return period.reload()
  }

  function tabClick(index: number): void {
    headIndex.value = index
    void period.reload()
  }

  function ontabtap(index: number): void {
    gradeIndex.value = index
    void period.reload()
  }

  /** Of a day the late ones are that day's, though the counts are its month's. */
  function selectType(): void {
    const { id } = question() ?? {}
    const { start: startTime, end: endTime } = period.current!
    const leftIndex = periodKinds.indexOf(period.kind)
    void page.open('/pages_attendance/Administrator/checkStatisticsDetailForOtherType', {
      startTime,
      endTime,
      state: teamStates.late,
      tabindex: 2,
      leftIndex,
      id,
    })
  }

  function detail(): void {
    const { start: startTime, end: endTime } = period.current!
    const tabindex = periodKinds.indexOf(period.kind)
    void page.open('/pages_attendance/teacher/statisticalDetails', { tabindex, startTime, endTime })
  }

  return reactive({
    headIndex,
    gradeIndex,
    storeList,
    period,
    own,
    shift,
    group: computed(() => group.list(group.data ? [group.data] : [], () => 'group')),
    enter,
    show,
    tabClick,
    ontabtap,
    selectType,
    detail,
  })
}
