import { computed, reactive, ref, shallowRef } from 'vue'
import { teacherClockApi } from '@/common/api/teacher-clock-api'
import type { Id } from '@/common/types'
import { dateTools } from '@/common/utils/date-tools'
import { tip } from '@/common/utils/tip'
import { told } from '@/common/utils/answers'
import { useEvery } from '@/components/use-every'
import { useLatest } from '@/components/use-latest'
import { useOnce } from '@/components/use-once'
import { usePage } from '@/platform/screen'
import { type ClockRange, isInside, type Point } from './range'
import { type DayPunches, type Shift, type Slot, slots } from './shifts'
import { useWhereabouts } from './use-whereabouts'

/** What one of the staff has to do today. */
export interface ClockTask extends Shift, ClockRange, Partial<Record<`${Slot}Type`, Id | null>> {
  /** The group's name. */
  title?: string
  /** 1: today is a day to clock in on. */
  todayType?: Id
  /** Work takes the teacher elsewhere today. */
  chuchai?: boolean | null
  clockCommit?: DayPunches | null
}

/** Slots open and close while the page is covered. */
const fresh = 60_000

/** `isShown`: the figures on the same page ask for no place. */
export function usePunching(isShown: () => boolean) {
  const page = usePage()
  const latest = useLatest()
  /** Nothing until it has been loaded, null for whoever has none. */
  const taskList = shallowRef<ClockTask | null>()
  /** Why there is none. */
  const problem = ref<string>()
  const date = ref(new Date())
  let loadedAt = 0
  let covered = false

  const inside = (point: Point | undefined) => isInside(point, taskList.value ?? {})
  const whereabouts = useWhereabouts(inside)
  /** "08:05:10" */
  const clock = computed(() => dateTools.format(date.value, '-').slice(11))
  const isOpen = (slot: Slot) =>
    Number(taskList.value?.todayType) === 1 && Number(taskList.value?.[`${slot}Type`]) === 1

  async function selClockCommit(): Promise<void> {
    whereabouts.end()
    const call = teacherClockApi.selClockCommit<ClockTask | null>({ method: 'get', message: '查询中' })
    problem.value = undefined
    const answer = await told(latest(call), text => {
      problem.value = text || '加载失败'
      tip.error(text)
    })
    if (answer) {
      taskList.value = answer.data ?? null
      loadedAt = Date.now()
    }
    checkIsNeedToSelAddress()
  }

  function checkIsNeedToSelAddress(): void {
    if (!covered && slots.some(isOpen)) void whereabouts.follow()
  }

  page.onHide(() => (covered = true))
  page.onShow(() => {
    if (!covered) return
    covered = false
    // Whoever comes back to it from the figures loads it anew.
    if (!isShown()) return
    if (Date.now() - loadedAt > fresh) void selClockCommit()
    else checkIsNeedToSelAddress()
  })

  const punch = useOnce(async () => {
    const { position, address } = whereabouts
    if (!position || !address) {
      // A phone that lies still does not tell its place again.
      if (position) void whereabouts.arrive(position)
      return tip.showNoneMessage('打卡地址异常，请稍后重试')
    }
    const data = {
      thisLongitude: position.longitude,
      thisLatitude: position.latitude,
      locationList: address,
      latitudeType: inside(position) ? 1 : 0,
    }
    if (!(await told(teacherClockApi.addClockCommit({ data, message: '打卡中' }), tip.error))) return
    tip.showNoneMessage('打卡成功')
    page.later(1000, () => void selClockCommit())
  })

  useEvery(1000, () => (date.value = new Date()))
  return reactive({ taskList, problem, clock, isOpen, inside, whereabouts, selClockCommit, punch })
}
