import { computed, reactive, ref, watch } from 'vue'
import { teacherClockApi } from '@/common/api/teacher-clock-api'
import type { Id } from '@/common/types'
import { answerTo, sent } from '@/common/utils/answers'
import { dateTools } from '@/common/utils/date-tools'
import { tip } from '@/common/utils/tip'
import { useEvery } from '@/components/use-every'
import { useOnce } from '@/components/use-once'
import { useRecord } from '@/components/use-record'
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
  /** Null for whoever has none. */
  const taskList = useRecord(async () => {
    const call = teacherClockApi.selClockCommit<ClockTask | null>({ method: 'get', message: '查询中' })
    const { data } = await answerTo(call)
    loadedAt = Date.now()
    return data ?? null
  }, tip.error)
  const date = ref(new Date())
  let loadedAt = 0
  let covered = false

  const inside = (point: Point | undefined) => isInside(point, taskList.data ?? {})
  const whereabouts = useWhereabouts(inside)
  /** "08:05:10" */
  const clock = computed(() => dateTools.format(date.value, '-').slice(11))
  const isOpen = (slot: Slot) =>
    Number(taskList.data?.todayType) === 1 && Number(taskList.data?.[`${slot}Type`]) === 1

  function checkIsNeedToSelAddress(): void {
    whereabouts.end()
    if (!covered && slots.some(isOpen)) void whereabouts.follow()
  }
  watch(() => taskList.data, checkIsNeedToSelAddress)

  page.onHide(() => (covered = true))
  page.onShow(() => {
    if (!covered) return
    covered = false
    // Whoever comes back to it from the figures loads it anew.
    if (!isShown()) return
    if (Date.now() - loadedAt > fresh) void taskList.load()
    else checkIsNeedToSelAddress()
  })

  /** The button says what is recorded, and the service decides: a slot may have closed under the finger. */
  const punch = useOnce(async (slot: Slot) => {
    const { position, address } = whereabouts
    if (!position || !address) {
      // A phone that lies still does not tell its place again.
      if (position) void whereabouts.arrive(position)
      return tip.showNoneMessage('打卡地址异常，请稍后重试')
    }
    await taskList.now()
    if (!isOpen(slot)) return tip.showNoneMessage('打卡时段已变化，请核对后再打卡')
    const data = {
      thisLongitude: position.longitude,
      thisLatitude: position.latitude,
      locationList: address,
      latitudeType: inside(position) ? 1 : 0,
    }
    await sent(teacherClockApi.addClockCommit({ data, message: '打卡中' }))
    tip.showNoneMessage('打卡成功')
    await page.pause(1000)
    await taskList.load()
  })

  useEvery(1000, () => (date.value = new Date()))
  return reactive({ taskList, clock, isOpen, inside, whereabouts, punch })
}
