import { native } from './native'
import { toast } from './overlay'
import { readUrl } from './web-address'

declare const __APP_VERSION__: string

export interface Device {
  platform: 'android' | 'ios' | 'web'
  /** Lower case, as "huawei" or "apple". */
  brand: string
  appVersion: string
}

export async function device(): Promise<Device> {
  const { Device: plugin } = await import('@capacitor/device')
  const { platform, manufacturer } = await plugin.getInfo()
  return {
    platform,
    brand: manufacturer.toLowerCase(),
    appVersion: native ? await installedVersion() : __APP_VERSION__,
  }
}

async function installedVersion(): Promise<string> {
  const { App } = await import('@capacitor/app')
  return (await App.getInfo()).version
}

/** In CSS pixels; 0 where the system keeps its bar to itself. */
export function statusBarHeight(): number {
  return parseFloat(getComputedStyle(document.documentElement).getPropertyValue('--safe-top')) || 0
}

/**
 * The clock and its neighbours lie over the page, and are written as its title is. Older web views leave
 * them a pale strip of their own.
 */
export async function writeStatusBar(text: 'white' | 'black' = 'white'): Promise<void> {
  if (!native) return
  const { SystemBars, SystemBarsStyle, SystemBarType } = await import('@capacitor/core')
  const style = text === 'white' && statusBarHeight() > 0 ? SystemBarsStyle.Dark : SystemBarsStyle.Light
  await SystemBars.setStyle({ bar: SystemBarType.StatusBar, style })
}

/** A browser's window is turned by its user alone. */
export async function lockPortrait(): Promise<void> {
  if (!native) return
  const { ScreenOrientation } = await import('@capacitor/screen-orientation')
  await ScreenOrientation.lock({ orientation: 'portrait-primary' })
}

/** For a video over the whole screen; a device that does not turn stays as it is. */
export async function turnScreen(orientation: 'landscape' | 'any'): Promise<void> {
  const { ScreenOrientation } = await import('@capacitor/screen-orientation')
  await ScreenOrientation.lock({ orientation }).catch(() => undefined)
}

const neverOutside = new Set([
  'javascript',
  'vbscript',
  'data',
  'file',
  'filesystem',
  'blob',
  'content',
  'about',
])

/**
 * Hands the address to the system: its browser, or the app that the address belongs to (phone brands
 * have market schemes of their own). False when it is unsafe or nothing opens it.
 */
export async function openOutside(url: string): Promise<boolean> {
  const scheme = readUrl(url)?.protocol.slice(0, -1)
  if (!scheme || neverOutside.has(scheme)) return false
  if (!native) return /^https?$/.test(scheme) && openWindow(url)
  const { AppLauncher } = await import('@capacitor/app-launcher')
  return AppLauncher.openUrl({ url }).then(
    ({ completed }) => completed,
    () => false,
  )
}

function openWindow(url: string): boolean {
  const opened = window.open(url, '_blank')
  // With "noopener" the browser would not say whether it opened anything.
  if (opened) opened.opener = null
  return Boolean(opened)
}

/** Android's back key, which without a listener does nothing on the first page. A video over the whole screen has it first. */
export async function onBackKey(pressed: () => void): Promise<void> {
  if (native !== 'android') return
  const { App } = await import('@capacitor/app')
  await App.addListener('backButton', () =>
    document.fullscreenElement ? void document.exitFullscreen() : pressed(),
  )
}

export async function leaveApp(): Promise<void> {
  // iOS lets no app end itself.
  if (native === 'ios') return toast('请直接返回手机主屏幕')
  if (native) {
    const { App } = await import('@capacitor/app')
    return App.exitApp()
  }
  window.close()
  if (!window.closed) toast('请直接关闭浏览器窗口')
}

/** Apple lets apps open their own screens alone; the one of their rights leads to the location service, too. */
const screens = {
  rights: ['application_details', 'app'],
  notifications: ['app_notification', 'appNotification'],
  location: ['location', 'app'],
} as const

/** Opens the system's settings: the app's rights, its notifications, or the location service. */
export async function openSettings(screen: keyof typeof screens): Promise<void> {
  if (!native) return toast('请在浏览器的网站设置中修改')
  const { NativeSettings } = await import('capacitor-native-settings')
  const [optionAndroid, optionIOS] = screens[screen]
  await NativeSettings.open({ optionAndroid, optionIOS } as Parameters<typeof NativeSettings.open>[0])
}
