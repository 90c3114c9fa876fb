import { onScopeDispose } from 'vue'
import { dayText } from '@/common/utils/date-tools'
import type { BacklogItem, DialogItem, Id } from '@/common/types'
import { statusBarHeight } from '@/platform/device'

/** Values that outlive a page. They are gone with the run of the app. */
interface GlobalData {
  dialogList: DialogItem[] | undefined
  /** The conversation that the last message by push belongs to. */
  haveNewMessageDialogId: Id | undefined
  /** That of the message by push that was tapped last. */
  tappedDialogId: Id | undefined
  circleUnReadNum: number | undefined
  /** Bottom edge of a title bar that a page draws itself. */
  navBarMaxY: number
  /** What waits for the user, and how far they are with it; −1 when they put it off. */
  backlogList: BacklogItem[] | undefined
  backlogIndex: number
}

const ownBarHeight = 35

export const globalData: GlobalData = {
  dialogList: undefined,
  haveNewMessageDialogId: undefined,
  tappedDialogId: undefined,
  circleUnReadNum: undefined,
  navBarMaxY: 0,
  backlogList: undefined,
  backlogIndex: 0,
}

const watchers = new Map<keyof GlobalData, Set<(value: never) => void>>()

/**
 * From now on each assignment to the field also calls `callback` with the value, until the component that
 * asked for it has gone or the returned function is called.
 */
export function watch<Field extends keyof GlobalData>(
  callback: (value: GlobalData[Field]) => void,
  field: Field,
): () => void {
  const all = watchers.get(field) ?? announce(field)
  all.add(callback)
  const end = () => void all.delete(callback)
  onScopeDispose(end, true)
  return end
}

function announce(field: keyof GlobalData): Set<(value: never) => void> {
  const all = new Set<(value: never) => void>()
  let value = globalData[field]
  watchers.set(field, all)
  Object.defineProperty(globalData, field, {
    configurable: true,
    enumerable: true,
    get: () => value,
    set(next: never) {
      value = next
      for (const callback of [...all]) callback(next)
    },
  })
  return all
}

export function getNavBarMaxY(): void {
  globalData.navBarMaxY = statusBarHeight() + ownBarHeight
}

export function getNavInfo(): { navBarMaxY: number; statusBarH: number; navBarH: number } {
  const statusBarH = statusBarHeight()
  return { navBarMaxY: statusBarH + ownBarHeight, statusBarH, navBarH: 45 }
}

/** Today, as the service writes it. */
export function setNowDateStr(): string {
  return dayText(new Date())
}
