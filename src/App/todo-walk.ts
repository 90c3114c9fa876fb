import { api } from '@/common/api/api'
import { session } from '@/common/api/session'
import type { BacklogItem } from '@/common/types'
import { quietly } from '@/common/utils/answers'
import { ask } from '@/platform/overlay'
import { goTo, open, type Page } from '@/platform/screen'
import { storage } from '@/platform/storage'
import { globalData, setNowDateStr } from './app'
import { homeStandsAlone, isAtHome } from './at-home'

/**
 * The to-do walk: what waits for the user, one page after the other. The pages of the walk take part
 * with `useToDoWalk`.
 */

const beforeNext = 500

/** How the page of an item was opened: by the walk, or from the to-do list among the messages. */
type WalkKind = 1 | 2

/**
 * What the to-do list among the messages exposes. When it shows again with `isGotoNext`, it loads anew
 * and opens the item at `currentIndex`.
 */
interface ToDoList {
  isGotoNext: boolean
  currentIndex: number | undefined
}

/** `prompt`: asks the user whether they want to set out. */
export async function getBacklogList(prompt: boolean): Promise<void> {
  const asked = session.tokens()
  const answer = await quietly(api.backlogList<BacklogItem[] | null>({}))
  if (!answer || !session.isCurrent(asked)) return
  globalData.backlogList = answer.data ?? []
  globalData.backlogIndex = 0
  // It may take a while until nothing else is asked, and another child may be chosen by then.
  if (!prompt || !(await isAtHome()) || !session.isCurrent(asked)) return
  // Home may have been opened anew meanwhile, and has asked for itself.
  if (storage.get('backlogshow') !== setNowDateStr()) await showBacklogAction(true)
}

/** Opens the item at which the walk stands; with `prompt` the user decides. */
export async function showBacklogAction(prompt = false): Promise<void> {
  const count = globalData.backlogList?.length
  if (!count) return
  if (!prompt) return openCurrent()
  const now = await ask({
    title: '提示',
    content: `您还有${count}条事项待处理，是否前往处理？`,
    cancel: '明天提醒',
    confirm: '立即处理',
  })
  storage.set('backlogshow', setNowDateStr())
  if (now) return openCurrent()
  globalData.backlogIndex = -1
}

/** An item whose page can't be opened gives way to the next: the user has been told. */
async function openCurrent(): Promise<void> {
  const { backlogList = [], backlogIndex } = globalData
  const item = backlogList[backlogIndex]
  if (!item || (await backlogItemClick(item)) || !homeStandsAlone()) return
  globalData.backlogIndex++
  await openCurrent()
}

/** `by`: the list whose item it is, which opens nothing once it is left. `false` when its page can't be opened. */
export function backlogItemClick(
  { id, pagePath }: BacklogItem,
  kind: WalkKind = 1,
  by: Pick<Page, 'open' | 'goTo'> = { open, goTo },
): Promise<boolean> {
  if (!pagePath) return by.open('/pages_message/sys_msg/sys_msg_detail', { id })
  // Only tells the service that the item was opened.
  void quietly(api.sysMsgDetail({ data: { id }, method: 'post' }))
  return by.goTo(pagePath, { isBacklog: kind }, { animated: kind === 1 })
}

/**
 * Goes on from the page of an item. Any `kind` but those of the walk ends it: back to where the user
 * was, or home. `done`: the user has dealt with the item. `false` when they have left the page already.
 */
export async function nextBacklogBtnClick(page: Page, kind: number, done = false): Promise<boolean> {
  if (kind === 1) return nextInWalk(page)
  if (kind === 2) return nextInToDoList(page, done)
  if (!(await page.inFront())) return false
  // Home then offers what is left.
  storage.remove('backlogshow')
  return page.back()
}

async function nextInWalk(page: Page): Promise<boolean> {
  if (!(await page.back())) return false
  globalData.backlogIndex++
  setTimeout(() => homeStandsAlone() && void showBacklogAction(), beforeNext)
  return true
}

async function nextInToDoList(page: Page, done: boolean): Promise<boolean> {
  if (!(await page.inFront())) return false
  const list = page.below<ToDoList>()
  if (list && 'isGotoNext' in list) {
    list.isGotoNext = true
    // A finished item leaves the list, and the next one takes its place.
    if (!done) list.currentIndex = (list.currentIndex ?? 0) + 1
  }
  return page.back(1, { animated: false })
}
