import { computed, reactive, ref, watch } from 'vue'
import { api } from '@/common/api/api'
import { rowsOf } from '@/common/api/as-agreed'
import type { Id } from '@/common/types'
import { tip } from '@/common/utils/tip'
import { dataOf, silently } from '@/common/utils/answers'
import {
  type DaySlot,
  daySlots,
  daySlotsByCount,
  kindAt,
  periodKinds,
  periodWords,
  slotStatus,
} from '@/components/periods/periods'
import { useHalfDay } from '@/components/periods/use-half-day'
import { usePeriod } from '@/components/periods/use-period'
import { useRecord } from '@/components/use-record'
import { useSearch } from '@/components/use-search'
import { usePage } from '@/platform/screen'
import type { AttendanceCount } from './counts'
import {
  isStudent,
  type CountEntry,
  nameOfPart,
  readStatistics,
  type StatisticsAnswer,
  type StatisticsRoles,
  unitOf,
  unitOfCount,
} from './statistics'

interface DrillDown {
  startTime: string
  endTime: string
  id: Id
  tabindex: number
  type: number
  leftIndex: number
  schoolId: Id
  tablistLength: number
}

/**
 * The attendance of one unit and its parts: at the top one of those that the user may look at, further
 * down the one that the page was opened for.
 */
export function useStatistics() {
  const page = usePage<DrillDown>()
  const given = page.parameters
  const isTop = !given.id
  const roldSelIndex = ref(0)
  const tablist = ref<readonly DaySlot[]>(daySlotsByCount(given.tablistLength))
  const sortType = ref(0)
  /** As sorted by hand; new figures come in the service's order. */
  const order = ref(0)

  const roles = useRecord(async () => {
    const { userBeanList, restType } = await dataOf(
      api.pulldownRoleSel<StatisticsRoles>({ message: '加载中' }),
    )
    return { units: rowsOf(userBeanList), restType }
  }, tip.error)
  const roldList = computed(() => roles.data?.units ?? [])
  const unit = computed(() => {
    const role = roldList.value[roldSelIndex.value]
    return isTop ? role && unitOf(role) : { type: Number(given.type), id: given.id }
  })
  const period = usePeriod(getData, {
    kind: isTop ? 'day' : kindAt(given.leftIndex),
    range: isTop ? undefined : { start: given.startTime ?? '', end: given.endTime ?? '' },
    together: ['day', 'week', 'month'],
    none: ({ show }) => show('day'),
  })
  const tabindex = useHalfDay(() => period.chosenDay, {
    given: isTop ? undefined : Number(given.tabindex) || 0,
  })

  const question = () => ({
    start_time: period.current?.start,
    end_time: period.current?.end,
    ...unit.value,
    status: slotStatus(tablist.value, tabindex.value),
    school_id: given.schoolId || undefined,
  })
  const answer = useRecord(
    async () =>
      readStatistics(
        await dataOf(api.getAttendanceCount<StatisticsAnswer>({ data: question(), message: '加载中' })),
      ),
    { of: question, refused: tip.showNoneMessage },
  )
  const partType = computed(() => answer.data?.partType ?? NaN)
  const nameOf = (count: AttendanceCount) => nameOfPart(partType.value, count)
  const filter = useSearch(() => answer.data?.parts ?? [], nameOf, { anew: true, noMatch: silently })
  const sorted = computed(() => {
    const sign = [0, -1, 1][order.value]!
    const lack = ({ lackPeopleNum }: AttendanceCount) => Number(lackPeopleNum) || 0
    return [...filter.rows].sort((a, b) => sign * (lack(a) - lack(b)))
  })
  watch(
    () => answer.data,
    () => (order.value = 0),
  )

  function useSlots(restType: StatisticsAnswer['restType']): void {
    tablist.value = daySlots(restType)
    if (!(tabindex.value in tablist.value)) tabindex.value = 0
  }

  async function getData(): Promise<void> {
    if (!unit.value) return
    const { status } = question()
    if (!(await answer.load())) return
    useSlots(answer.data?.restType)
    // The school has other parts of the day than we thought: these figures are of none that is shown.
    if (question().status !== status) await answer.load()
  }

  async function pulldownRoleSel(): Promise<boolean> {
    if (!(await roles.load())) return false
    if (!(roldSelIndex.value in roldList.value)) roldSelIndex.value = 0
    useSlots(roles.data?.restType)
    await period.show(period.kind)
    return true
  }

  const refresh = () => (isTop ? pulldownRoleSel() : period.reload())

  async function roldChange(index: number): Promise<void> {
    const before = roldSelIndex.value
    roldSelIndex.value = index
    const came = await pulldownRoleSel()
    // The figures in sight are still those of the unit before.
    if (!came && roldSelIndex.value === index) roldSelIndex.value = before
  }

  function tabclick(index: number): void {
    tabindex.value = index
    void period.reload()
  }

  function sortClick(): void {
    order.value = sortType.value = (sortType.value + 1) % 3
    if (!sortType.value) void period.reload()
  }

  const where = () => ({
    startTime: period.current?.start,
    endTime: period.current?.end,
    tabindex: tabindex.value,
    leftIndex: periodKinds.indexOf(period.kind),
    tablistLength: tablist.value.length,
  })

  function itemClick({ id, schoolId }: AttendanceCount): void {
    const next = { ...where(), id, type: partType.value, schoolId }
    void page.open('/pages_manage/checkingIn/checkstatistics', next)
  }

  function otherTypeClick({ count, isWhole }: CountEntry, state: number): void {
    const of = unitOfCount(partType.value + Number(isWhole), count)
    const next = { ...where(), ...of, state, schoolId: count.schoolId }
    void page.open('/pages_manage/checkingIn/checkStatisticsDetailForOtherType', next)
  }

  void period.loadSemesters()
  void refresh()

  return reactive({
    isTop,
    roldList,
    roldSelIndex,
    rolesAwaited: computed(() => roles.list([], String).state === 'loading'),
    tabTexts: computed(() => tablist.value.map(({ text }) => text)),
    tabindex,
    period,
    title: computed(() => {
      const slot = isTop ? '' : (tablist.value[tabindex.value]?.text ?? '')
      return `${periodWords[period.kind]}${slot}统计`
    }),
    sortType,
    filter,
    ofStudent: computed(() => Boolean(unit.value && isStudent(unit.value))),
    partType,
    list: computed(() => {
      const whole = answer.data?.whole ?? []
      const entries: CountEntry[] = [
        ...whole.map(count => ({ count, isWhole: true })),
        ...sorted.value.map(count => ({ count, isWhole: false })),
      ]
      return unit.value
        ? period.list(answer.list(entries, keyOf))
        : { ...roles.list(entries, keyOf), reload: refresh }
    }),
    refresh,
    roldChange,
    tabclick,
    sortClick,
    itemClick,
    otherTypeClick,
  })
}

function keyOf({ count, isWhole }: CountEntry): string {
  return isWhole ? `whole ${count.id}` : String(count.signTime ?? count.id)
}
