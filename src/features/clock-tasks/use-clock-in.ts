import { computed } from 'vue'
import { api } from '@/common/api/api'
import type { Id } from '@/common/types'
import { sent } from '@/common/utils/answers'
import { useToDoWalk } from '@/components/backlog-view/use-to-do-walk'
import { useOnce } from '@/components/use-once'
import { toast } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import { again, dayTypes, kinds, routes } from './clock-tasks'
import type { useTaskDays } from './use-task-days'

/** What a family can do for the day that it looks at. */
export function useClockIn({ task, chip, day }: ReturnType<typeof useTaskDays>) {
  const page = usePage<{ id: string }>()
  const { id } = page.parameters
  const walk = useToDoWalk({ refresh: true })
  const kind = computed(() => Number(task.data?.type))
  const chipType = computed(() => Number(chip.value?.type))
  const own = computed(() => (day.data?.detailId === undefined ? undefined : day.data))

  /** Missed days are not made up. */
  const isOwed = computed(() => Number(own.value?.status) === 0 && chipType.value !== dayTypes.past)
  const isOpen = computed(() => Boolean(task.data?.isWindowOpen) && chipType.value === dayTypes.today)
  const mayResubmit = computed(() => {
    if (Number(own.value?.status) !== 1 || kind.value === kinds.tap) return false
    const when = Number(task.data?.resubmitType)
    const isPast = chipType.value === dayTypes.past
    return chipType.value === dayTypes.today ? when > again.never : isPast && when === again.always
  })

  const look = (entry: { commitId: Id } | { seeCommitId: Id }) =>
    page.open(`/${routes.clockIn}`, { type: kind.value, ...entry, id })

  const clockIn = useOnce(async () => {
    // Its hour may have come since the page was loaded.
    if (!isOpen.value) await task.now()
    if (!isOpen.value) return toast('打卡未开始')
    const commitId = own.value!.detailId!
    if (kind.value !== kinds.tap) {
      walk.rest()
      return look({ commitId })
    }
    const answer = await sent(api.clockCommitDetail<string>({ data: { id: commitId }, message: '加载中' }))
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
