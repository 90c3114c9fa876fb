import { watch } from 'vue'
import type { GotoPageRecord } from '@/common/api/base-request'
import { leadToSignIn } from '@/common/api/sign-in'
import { urlSettings } from '@/common/api/url-settings'
import type { Id } from '@/common/types'
import { onForeground } from '@/platform/foreground'
import { native } from '@/platform/native'
import { ask, showLoading } from '@/platform/overlay'
import { badge, configurePush, listenForPush, notify, type PushMessage } from '@/platform/push'
import { bringToFront, goTo, pages, pagesWait } from '@/platform/screen'
import { storage } from '@/platform/storage'
import { globalData } from './app'
import { homeStandsAlone } from './at-home'
import { store } from './store'
import { getUnReadMessage, setBottomMenuRedDot } from './unread'

export interface PushPayload {
  id?: Id
  /** The conversation that the message belongs to. */
  dialogId?: Id
  /** 1: no message of a conversation. */
  stat?: number | string
  /** "-1" signs this phone out. */
  logout?: number | string
  openPage?: string
  title?: string
  content?: string
}

const messagesTab = 2
const beforeHandling = 500
const beforeOpening = 300

/** While the open pages wait for somebody to sign in again, nobody is there. */
const isSomebody = () => store.userInfo !== null && !pagesWait()

/** Hears messages as long as somebody is signed in with an identity. */
export function setUniPush(): void {
  // Phones without push learn of news when their user looks; home asks by itself.
  onForeground(() => isSomebody() && !homeStandsAlone() && void getUnReadMessage())
  let stop: (() => void) | undefined
  watch(
    isSomebody,
    hasIdentity => {
      stop?.()
      configurePush(`${urlSettings.baseUrl}/push`)
      stop = hasIdentity
        ? listenForPush({ arrived, tapped: message => getPushDone(message, true) })
        : undefined
    },
    { immediate: true },
  )
}

/** What a page exposes that shows a conversation. */
interface ConversationPage {
  dialogId: Id | undefined
}

function arrived(message: PushMessage): boolean {
  const payload = payloadOf(message)
  const isRead = isInFront(payload.dialogId)
  // iOS shows nothing by itself while the app is in front; the app's own notification arrives here again.
  if (native === 'ios' && message.type === 'receive' && !isRead) {
    const { title = '', content = '' } = payload
    void notify({ title, content, payload: message.payload })
    return false
  }
  if (payload.dialogId !== undefined) globalData.haveNewMessageDialogId = payload.dialogId
  getPushDone(message, false)
  return isRead
}

function isInFront(dialogId: Id | undefined): boolean {
  return placeOf(dialogId) === pages().length - 1
}

/** Where on the stack the conversation is open; −1 when it is not. */
function placeOf(dialogId: Id | undefined): number {
  const isIt = (shown: Id | undefined) => shown !== undefined && String(shown) === String(dialogId)
  return pages<ConversationPage>().findLastIndex(({ page }) => isIt(page?.dialogId))
}

/** What can't be read is still news: the counts are loaded again. */
function payloadOf({ payload }: PushMessage): PushPayload {
  if (typeof payload !== 'string') return payload ?? {}
  try {
    const read: unknown = JSON.parse(payload)
    return read instanceof Object ? (read as PushPayload) : {}
  } catch {
    return {}
  }
}

export function getPushDone(message: PushMessage, tapped: boolean): void {
  const uncover = tapped ? showLoading('加载中') : undefined
  setTimeout(() => handle(payloadOf(message), uncover), beforeHandling)
}

/** `uncover`: for a message that was tapped, whose page is on its way. */
function handle(payload: PushPayload, uncover?: () => void): void {
  // Signed out meanwhile.
  if (!isSomebody()) return uncover && checkNeedToOtherPage(payload, uncover)
  if (Number(payload.stat) !== 1) setBottomMenuRedDot(messagesTab, 0, true)
  if (native === 'ios') void badge(1)
  if (Number(payload.logout) === -1) {
    uncover?.()
    return void signOut(payload)
  }
  if (!uncover) return void getUnReadMessage()
  setBottomMenuRedDot(messagesTab, 0, false)
  void badge(0)
  globalData.tappedDialogId = payload.dialogId
  checkNeedToOtherPage(payload, uncover)
}

let signingOut = false

/** There is nothing to choose: either button leads to sign-in. */
async function signOut({ title = '提示', content = '' }: PushPayload): Promise<void> {
  if (signingOut) return
  signingOut = true
  await ask({ title, content, ofApp: true })
  signingOut = false
  leadToSignIn()
}

export function checkNeedToOtherPage({ openPage, dialogId }: PushPayload, uncover: () => void): void {
  setTimeout(() => {
    uncover()
    if (!openPage) return
    // Whoever tapped it comes back first.
    if (pagesWait()) return void storage.set('gotoPage', { path: openPage } satisfies GotoPageRecord)
    if (!isSomebody() || isInFront(dialogId)) return
    const place = placeOf(dialogId)
    // What was being written there goes on, and what covers it stays.
    void (place > 0 ? bringToFront(place) : goTo(openPage))
  }, beforeOpening)
}
