import type { Component } from 'vue'
import type { GotoPageRecord } from '@/common/api/base-request'
import { startUrlSettings } from '@/common/api/url-settings'
import type { UserRole } from '@/common/types'
import { lookAtClock } from '@/common/utils/dates'
import { pages, type Page } from '@/pages'
import { leaveApp, lockPortrait, onBackKey } from '@/platform/device'
import { onForeground } from '@/platform/foreground'
import { ask, showLoading, toast } from '@/platform/overlay'
import { forgetFiles } from '@/platform/phone-file'
import { badge, keepClientId } from '@/platform/push'
import { type ScreenSetup, startScreen, systemBack } from '@/platform/screen'
import { openStorage, storage } from '@/platform/storage'
import { configureWechat } from '@/platform/wechat'
import { settings } from '@/settings'
import { getNavBarMaxY } from './app'
import { askForFirstMenu } from './first-menu'
import { setUniPush } from './push'
import { setHaveScoreMenu, setHaveShopMenu, setUserInfo } from './store'
import { checkVersion } from './version'

declare module '@/platform/screen/types' {
  // eslint-disable-next-line @typescript-eslint/no-empty-object-type
  interface Routes extends Record<Page, true> {}
}

const home = 'pages/tab/index/index'
const guide = 'pages/guideindex/index'
const signIn = 'pages_other/login/login'
const beforeClientId = 1000

const files = import.meta.glob<{ default: Component }>('../pages*/**/*.vue')
const code = Object.fromEntries(
  Object.entries(files).map(([file, load]) => [file.slice('../'.length, -'.vue'.length), load]),
)

const losses = {
  reload: { content: '需要重新加载才能打开这个页面，未提交的内容会丢失', confirm: '重新加载' },
  leave: { content: '退出后，未提交的内容会丢失', confirm: '退出' },
  tab: { content: '打开后会离开当前页面，未提交的内容会丢失', confirm: '打开' },
}

const whyMissing = {
  unknown: '页面不存在',
  unbuilt: '该功能暂未开放',
  failed: '页面加载失败，请检查网络后重试',
}

/** `more`: pages that only tests have. */
export async function launch(
  more: Pick<ScreenSetup, 'pages' | 'code'> = { pages: {}, code: {} },
): Promise<void> {
  // Calls and questions reject with texts and answers, which are no faults of the program.
  addEventListener('unhandledrejection', event => {
    if (!(event.reason instanceof Error)) event.preventDefault()
  })
  await openStorage()
  startUrlSettings()
  getNavBarMaxY()
  configureWechat({
    ...settings.wechat,
    cashier: async order => (await import('@/common/utils/cashier')).cashier(order),
  })
  onForeground(lookAtClock)
  setInterval(lookAtClock, 60_000)
  const first = firstPage()
  introducePhone()
  void forgetFiles()
  clearBadge()
  onForeground(clearBadge)
  await startScreen(
    {
      pages: { ...pages, ...more.pages },
      code: { ...code, ...more.code, [home]: homeWithMenu },
      home,
      entrances: [guide, signIn, 'pages_other/login/reg', 'pages_other/login/forgetPassword'],
      user,
      missing: (_route, why) => toast(whyMissing[why]),
      waiting: () => showLoading(),
      postpone: (path, data) => void storage.set('gotoPage', { path, data } satisfies GotoPageRecord),
      mayLose: by => ask({ ...losses[by], grave: true, ofApp: true }),
      leaveApp: () => void leaveApp(),
    },
    first,
  )
  document.getElementById('launch')?.remove()
  setUniPush()
  void onBackKey(systemBack)
  // Home has asked already when it is the first page; both are one check.
  await checkVersion()
}

async function homeWithMenu(): Promise<{ default: Component }> {
  await askForFirstMenu()
  return code[home]!()
}

/** Every call carries the push service's name for this phone. */
function introducePhone(): void {
  if (!storage.get('clientid')) void lockPortrait()
  setTimeout(() => void keepClientId(), beforeClientId)
}

const clearBadge = () => void badge(0)

/** One identity of one account. */
function user(): string {
  const now = storage.get<UserRole>('userInfo')
  return [now?.userId, now?.identity, now?.id].join()
}

/** Decided before anything is drawn: nobody sees a page that is not for them. */
function firstPage(): Page {
  if (!storage.get('launchflag')) return guide
  if (!storage.get('token')) return signIn
  setUserInfo(storage.get<UserRole>('userInfo') ?? null)
  // A reload may begin on a page above home: what its menu said the last time holds until it comes again.
  setHaveShopMenu(storage.get<boolean>('haveShopMenu') ?? false)
  setHaveScoreMenu(storage.get('scoreUrl') !== undefined)
  return home
}
