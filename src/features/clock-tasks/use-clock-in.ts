import { computed } from 'vue'
import { api } from '@/common/api/api'
import { succeeded } from '@/common/api/base-request'
import type { Id } from '@/common/types'
import { tip } from '@/common/utils/tip'
import { useToDoWalk } from '@/components/backlog-view/use-to-do-walk'
import { useOnce } from '@/components/use-once'
import { toast } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import { again, dayTypes, kinds, routes } from './clock-tasks'
import type { useTaskDays } from './use-task-days'

/** What a family can do for the day that it looks at. */
export function useClockIn({ record, chip, day, isWindowOpen }: ReturnType<typeof useTaskDays>) {
  const page = usePage<{ id: string }>()
  const { id } = page.parameters
  const walk = useToDoWalk({ refresh: true })
  const kind = computed(() => Number(record.data?.type))
  const chipType = computed(() => Number(chip.value?.type))
  const own = computed(() => (day.value?.detailId === undefined ? undefined : day.value))

  /** Missed days are not made up. */
  const isOwed = computed(() => Number(own.value?.status) === 0 && chipType.value !== dayTypes.past)
  const isOpen = computed(() => isWindowOpen.value && chipType.value === dayTypes.today)
  const mayResubmit = computed(() => {
    if (Number(own.value?.status) !== 1 || kind.value === kinds.tap) return false
    const when = Number(record.data?.resubmitType)
    const isPast = chipType.value === dayTypes.past
    return chipType.value === dayTypes.today ? when > again.never : isPast && when === again.always
  })

  const look = (entry: { commitId: Id } | { seeCommitId: Id }) =>
    page.open(`/${routes.clockIn}`, { type: kind.value, ...entry, id })

  const clockIn = useOnce(async () => {
    if (!isOpen.value) return toast('打卡未开始')
    const commitId = own.value!.detailId!
    if (kind.value !== kinds.tap) {
      walk.rest()
      return look({ commitId })
    }
    const answer = await api.clockCommitDetail<string>({ data: { id: commitId }, message: '加载中' })
    if (!succeeded(answer)) return tip.error(answer.msg)
    toast(answer.data)
    return walk.finished(page.back)
  })

  return {
    kind,
    own,
    isOwed,
    isOpen,
    mayResubmit,
    clockIn,
    resubmit: () => look({ commitId: own.value!.detailId! }),
    /** Nothing was handed in where only a tap is asked for. */
    lookAt: computed(() =>
      kind.value === kinds.tap ? undefined : ({ id }: { id: Id }) => look({ seeCommitId: id }),
    ),
    walk,
  }
}
