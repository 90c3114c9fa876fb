import { api } from '@/common/api/api'
import { succeeded } from '@/common/api/base-request'
import { session } from '@/common/api/session'
import type { BacklogItem } from '@/common/types'
import { ask } from '@/platform/overlay'
import { back, goTo, open, pages, relaunch } from '@/platform/screen'
import { storage } from '@/platform/storage'
import { globalData, setNowDateStr } from './app'
import { isAtHome } from './at-home'

/**
 * The to-do walk: what waits for the user, one page after the other. The pages of the walk take part
 * with `useToDoWalk`.
 */

const beforeNext = 500
const messageList = 'pages_message/sys_msg/sys_msg_list'
const home = '/pages/tab/index/index'

/** The list of system messages, from which items can be opened one by one too. */
interface MessageList {
  isGotoNext: boolean
  currentIndex: number
}

/** `prompt`: asks the user whether they want to set out. */
export async function getBacklogList(prompt: boolean): Promise<void> {
  const asked = session.tokens()
  const answer = await api.backlogList<BacklogItem[] | null>({}).catch(() => undefined)
  if (!answer || !succeeded(answer) || !session.isCurrent(asked)) return
  globalData.backlogList = answer.data ?? []
  globalData.backlogIndex = 0
  if (!prompt || !(await isAtHome())) return
  // Home may have been opened anew meanwhile, and has asked for itself.
  if (storage.get('backlogshow') !== setNowDateStr()) await showBacklogAction(true)
}

/** Opens the item at which the walk stands; with `prompt` the user decides. */
export async function showBacklogAction(prompt = false): Promise<void> {
  const { backlogList = [], backlogIndex } = globalData
  if (!backlogList.length) return
  const item = backlogList[backlogIndex]
  if (!prompt) return item && backlogItemClick(item)
  const now = await ask({
    title: '提示',
    content: `您还有${backlogList.length}条事项待处理，是否前往处理？`,
    cancel: '明天提醒',
    confirm: '立即处理',
  })
  storage.set('backlogshow', setNowDateStr())
  if (now && item) return backlogItemClick(item)
  globalData.backlogIndex = -1
}

export async function backlogItemClick({ id, pagePath }: BacklogItem): Promise<void> {
  if (!pagePath) return void (await open('/pages_message/sys_msg/sys_msg_detail', { id }))
  // Only tells the service that the item was opened.
  api.sysMsgDetail({ data: { id }, method: 'post' }).catch(() => undefined)
  await goTo(pagePath, { isBacklog: 1 })
}

/**
 * Goes on from an item. `kind` is how its page was opened: 1 in the walk, 2 from the list of messages;
 * anything else ends the walk at home. `done`: the user has dealt with the item.
 */
export async function nextBacklogBtnClick(kind: number | string, done = false): Promise<void> {
  if (Number(kind) === 1) return nextInWalk()
  if (Number(kind) === 2) return nextInMessageList(done)
  storage.remove('backlogshow')
  await relaunch(home)
}

async function nextInWalk(): Promise<void> {
  globalData.backlogIndex++
  await back()
  setTimeout(() => void showBacklogAction(), beforeNext)
}

async function nextInMessageList(done: boolean): Promise<void> {
  const below = pages<MessageList>().at(-2)
  if (!below) return void (await relaunch(home))
  if (below.route === messageList && below.page) {
    below.page.isGotoNext = true
    // A finished item leaves the list, and the next one takes its place.
    if (!done) below.page.currentIndex = (below.page.currentIndex ?? 0) + 1
  }
  await back(1, { animated: false })
}
