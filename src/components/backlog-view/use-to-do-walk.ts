import { globalData } from '@/App/app'
import { getBacklogList, nextBacklogBtnClick } from '@/App/todo-walk'
import { usePage } from '@/platform/screen'

interface WalkOptions {
  /** Milliseconds between the user's success and the next page, so that they can see it. */
  delay?: number
  /** Load the to-do list anew when the page was opened neither in the walk nor from a list. */
  refresh?: boolean
}

const endOfWalk = 3

/**
 * A page's part in the to-do walk. Its parameters tell how it was opened: `isBacklog` 1 in the walk,
 * 2 from the to-do list among the messages; `isListJump` 1 from a list of its own; or alone, by a push.
 *
 * ```vue
 * const walk = useToDoWalk()
 * <BacklogView v-if="walk.bar" v-bind="walk.bar" @backlog-next-btn-click="walk.next" />
 * ```
 */
export function useToDoWalk({ delay = 0, refresh = false }: WalkOptions = {}) {
  const page = usePage<{ isBacklog: string; isListJump: string }>()
  const kind = Number(page.parameters.isBacklog) || 0
  const { backlogList = [], backlogIndex } = globalData
  const inWalk = kind > 0 && backlogIndex in backlogList
  const fromList = kind > 0 || Number(page.parameters.isListJump) === 1
  if (refresh && !fromList) void getBacklogList(false)
  let done = false

  function goOn(stay: () => unknown) {
    if (inWalk) return nextBacklogBtnClick(kind, true)
    return fromList ? stay() : nextBacklogBtnClick(endOfWalk)
  }

  return {
    /** What `BacklogView` takes; nothing outside the walk. */
    bar: inWalk ? { count: backlogList.length, currentIndex: backlogIndex } : undefined,
    fromList,
    /** "下一条": skips the item unless the user has dealt with it here. */
    next: () => nextBacklogBtnClick(kind, done),
    /**
     * The user has dealt with the item: the walk goes on, or ends at home. `stay`: what a page does
     * that was opened from a list.
     */
    finished(stay: () => unknown = () => undefined) {
      done = true
      if (delay) page.later(delay, () => void goOn(stay))
      else void goOn(stay)
    },
  }
}
