import { api } from '@/common/api/api'
import { session } from '@/common/api/session'
import type { DialogItem } from '@/common/types'
import { noConnection, silently, told } from '@/common/utils/answers'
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
  const none = () => isLate() || (globalData.circleUnReadNum = 0)
  const answer = await told(api.selRemindUserUnreadNumber<number>({ method: 'get' }), none, complain)
  if (answer && !isLate()) globalData.circleUnReadNum = answer.data > 0 ? answer.data : 0
}

interface Counters extends Record<string, unknown> {
  flag: number
  listSize: number
}

async function countSystemMessages(): Promise<void> {
  const isLate = questionOfNow()
  const none = () => isLate() || setBottomMenuRedDot(myTab, 0, false)
  // The conversations that follow tell of a failure.
  const answer = await told(api.getSysMsg<Counters | null>({ method: 'post' }), none, silently)
  if (!answer || isLate()) return
  setMenuRedDots({ ...answer.data, SysMsg: answer.data?.listSize })
  setBottomMenuRedDot(myTab, 0, Number(answer.data?.flag) === 1)
}

export async function getDialogList(): Promise<void> {
  const isLate = questionOfNow()
  const answer = await told(api.msgDialogList<DialogItem[] | null>({ method: 'post' }), silently, complain)
  if (!answer || isLate()) return
  const dialogs = answer.data ?? []
  globalData.dialogList = dialogs.map(dialog => ({
    ...dialog,
    time: dialog.updateTime ? timeTools.getDateBeforeNow(dialog.updateTime) : '',
  }))
  const me = storage.get('account')
  const unread = dialogs.filter(({ readFlag, sendTelephone }) => readFlag && sendTelephone !== me)
  setBottomMenuRedDot(messagesTab, unread.length, unread.length > 0)
}

/** Nobody has asked for the counts: without a connection there is no word about them. */
function complain(text: string): void {
  if (text !== noConnection) tip.error(text)
}

/** Counts belong to an identity: what was asked for the former one must not show for the next. */
function questionOfNow(): () => boolean {
  const asked = session.tokens()
  return () => !session.isCurrent(asked)
}
