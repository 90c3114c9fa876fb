import { api } from '@/common/api/api'
import { succeeded } from '@/common/api/base-request'
import { session } from '@/common/api/session'
import type { DialogItem } from '@/common/types'
import { timeTools } from '@/common/utils/date-tools'
import { tip } from '@/common/utils/tip'
import { storage } from '@/platform/storage'
import { globalData } from './app'
import { setMenuRedDots, setTabBarRedDots, store } from './store'

export interface TabItem {
  id: number
  text: string
  pagePath?: string
  iconPath?: string
  selectedIconPath?: string
  /** The raised button in the middle. */
  bulge?: boolean
  selctedColor?: string
}

const messagesTab = 2
const myTab = 4

const home = tab(1, '首页', 'index/index', 'index')
const messages = tab(messagesTab, '澄聊', 'message/message', 'message')
const publish: TabItem = { id: 5, text: '发布作业', bulge: true }
const shop = { ...tab(6, '商城', 'shoppingMall/index', 'shop'), selctedColor: '#FEB483' }
const mine = tab(myTab, '我的', 'my/my', 'my')

function tab(id: number, text: string, page: string, icon: string): TabItem {
  return {
    id,
    text,
    pagePath: `/pages/tab/${page}`,
    iconPath: `/static/img/tab/${icon}.png`,
    selectedIconPath: `/static/img/tab/${icon}1.png`,
  }
}

/** The tabs at the bottom; only who gives homework has the button in the middle. */
export function getBottomMenus(): TabItem[] {
  // Before the menu has come, what it said the last time holds.
  const middle = (store.givesHomework ?? storage.get<boolean>('Training')) ? [publish] : []
  return [home, messages, ...middle, shop, mine].map(item => ({ ...item }))
}

/** Puts a dot on a tab or takes it off. A count of 0 leaves the number that stands there. */
export function setBottomMenuRedDot(id: number, count: number, show: boolean): void {
  const dots = store.tabBarRedDots ?? []
  const there = dots.find(dot => dot.id === id)
  const others = dots.filter(dot => dot !== there)
  if (!show) return setTabBarRedDots(others)
  setTabBarRedDots([...others, { id, count: count > 0 ? count : (there?.count ?? 0) }])
}

/** Loads everything that is counted for the user: class circle, system messages, conversations. */
export async function getUnReadMessage(): Promise<void> {
  const isLate = questionOfNow()
  const dialogs = countSystemMessages().then(() => (isLate() ? undefined : getDialogList()))
  await Promise.all([selRemindUserUnreadNumber(), dialogs])
}

export async function selRemindUserUnreadNumber(): Promise<void> {
  const isLate = questionOfNow()
  try {
    const answer = await api.selRemindUserUnreadNumber<number>({ method: 'get' })
    if (isLate()) return
    globalData.circleUnReadNum = succeeded(answer) && answer.data > 0 ? answer.data : 0
  } catch (problem) {
    tip.error(problem)
  }
}

interface Counters extends Record<string, unknown> {
  flag: number
  listSize: number
}

async function countSystemMessages(): Promise<void> {
  const isLate = questionOfNow()
  try {
    const answer = await api.getSysMsg<Counters>({ method: 'post' })
    if (isLate()) return
    if (!succeeded(answer)) return setBottomMenuRedDot(myTab, 0, false)
    setMenuRedDots({ ...answer.data, SysMsg: answer.data.listSize })
    setBottomMenuRedDot(myTab, 0, Number(answer.data.flag) === 1)
  } catch {
    // The dot stays as it was; the conversations that follow tell of a failure.
  }
}

export async function getDialogList(): Promise<void> {
  const isLate = questionOfNow()
  try {
    const answer = await api.msgDialogList<DialogItem[] | null>({ method: 'post' })
    if (isLate() || !succeeded(answer)) return
    const dialogs = answer.data ?? []
    globalData.dialogList = dialogs.map(dialog => ({
      ...dialog,
      time: dialog.updateTime ? timeTools.getDateBeforeNow(dialog.updateTime) : '',
    }))
    const me = storage.get('account')
    const unread = dialogs.filter(({ readFlag, sendTelephone }) => readFlag && sendTelephone !== me)
    setBottomMenuRedDot(messagesTab, unread.length, unread.length > 0)
  } catch (problem) {
    tip.error(problem)
  }
}

/** Counts belong to an identity: what was asked for the former one must not show for the next. */
function questionOfNow(): () => boolean {
  const asked = session.tokens()
  return () => !session.isCurrent(asked)
}
