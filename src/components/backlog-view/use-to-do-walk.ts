import { globalData } from '@/App/app'
import { getBacklogList, nextBacklogBtnClick } from '@/App/todo-walk'
import { type Page, pages, usePage } from '@/platform/screen'
import { storage } from '@/platform/storage'

interface WalkOptions {
  /** Milliseconds between the user's success and the next page, so that they can see it. */
  delay?: number
  /** Load the to-do list anew when the page was opened neither in the walk nor from a list. */
  refresh?: boolean
}

const endOfWalk = 3

/** Pages on which the bar shows the way on. */
export const leading = new WeakSet<Page>()

/**
 * Where the user goes from a page that a to-do item, a message or a list has opened: on to the next item,
 * or back to where they were, with all that they had typed there. The page's parameters tell how it was
 * opened: `isBacklog` 1 in the to-do walk, 2 from the to-do list among the messages; `isListJump` 1 from a
 * list of its own; none of them by a message.
 *
 * ```vue
 * const page = usePage()
 * const walk = useToDoWalk({ refresh: true })
 *
 * const submit = useOnce(async () => {
 *   await sent(api.updateStudentTaskSubmit({ … }))
 *   tip.success('提交成功')
 *   return walk.finished(page.back)
 * })
 *
 * <BacklogView v-if="walk.bar" v-bind="walk.bar" @backlog-next-btn-click="walk.next" />
 * ```
 */
export function useToDoWalk({ delay = 0, refresh = false }: WalkOptions = {}) {
  const page = usePage<{ isBacklog: string; isListJump: string }>()
  const kind = Number(page.parameters.isBacklog) || 0
  const { backlogList = [], backlogIndex } = globalData
  const inWalk = kind > 0 && backlogIndex in backlogList
  const fromList = kind > 0 || Number(page.parameters.isListJump) === 1
  // What lies over other pages may have been opened from an item: the walk stays where it is.
  if (refresh && !fromList && pages().length <= 2) void getBacklogList(false)
  let done = false
  let goesOn = false

  // Somebody else was quicker, or the item is gone: no bar leads on from there, but home offers what is left.
  page.onClose(() => {
    if (kind === 1 && !goesOn && !leading.has(page)) storage.remove('backlogshow')
  })

  async function next(): Promise<boolean> {
    goesOn = true
    return nextBacklogBtnClick(page, kind, done)
  }

  return {
    /** What `BacklogView` takes; nothing outside the walk. */
    bar: inWalk ? { count: backlogList.length, currentIndex: backlogIndex } : undefined,
    fromList,
    /** "下一条": skips the item unless the user has dealt with it here. */
    next,
    /** The item is dealt with on a page above, which leads back here without a bar: home offers what is left. */
    rest: () => void (inWalk && storage.remove('backlogshow')),
    /**
     * The user has dealt with the item. `atList` is what the page does when a list of its own has opened
     * it: it stays, or goes back with `page.back`. Gives `true` when the page leaves, for `useOnce`.
     */
    async finished(atList: () => boolean | Promise<boolean> = () => false): Promise<boolean> {
      done = true
      if (delay) await page.pause(delay)
      if (inWalk) return next()
      return fromList ? atList() : nextBacklogBtnClick(page, endOfWalk)
    },
  }
}
