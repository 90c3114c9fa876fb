import { api } from '@/common/api/api'
import { quietly } from '@/common/utils/answers'
import { oneAtATime } from '@/common/utils/one-at-a-time'
import { tip } from '@/common/utils/tip'
import { device, openOutside } from '@/platform/device'
import { ask } from '@/platform/overlay'
import { open } from '@/platform/screen'
import { storage } from '@/platform/storage'
import { isAtHome } from './at-home'
import { leaveAccount } from './sign-out'

/** The newest edition of the app for one system. */
export interface Release {
  /** "android", "ios", or a phone brand in lower case. */
  system_type: string
  current_version: string
  /** Older editions than this one can't be used any more. */
  force_version?: string
  app_package_url: string
}

/** What people came to read comes first. */
const beforeChecking = 1000

let offered: Release[] = []

/** Offers a newer edition if there is one. Asked again while a check or its dialog is open, it waits for that. */
export const checkVersion = oneAtATime(checkVersionForPhone)

/** Only what the service offered last may be downloaded and installed, whoever names an address. */
export function isOfferedPackage(url: string): boolean {
  return url !== '' && offered.some(release => release.app_package_url === url)
}

async function checkVersionForPhone(): Promise<void> {
  await new Promise(passed => setTimeout(passed, beforeChecking))
  if (!storage.get('acctToken')) return
  // What tells the phone's kind is code of its own, and may not have come.
  const [phone, releases] = await Promise.all([device().catch(() => undefined), newestReleases()])
  if (!phone || !releases.length) return
  const { brand, appVersion } = phone
  offered = releases
  const own = releases.filter(release => isMadeFor(brand, release))
  for (const release of own) await updateAction(release, appVersion, false)
  const general = releases.findLast(({ system_type }) => system_type === 'android')
  if (!own.length && general) await updateAction(general, appVersion, true)
}

/** Nobody waits for this check: without an answer there is nothing to say. */
async function newestReleases(): Promise<Release[]> {
  return (await quietly(api.forceUpgrade<Release[] | null>({})))?.data ?? []
}

function isMadeFor(brand: string, { system_type, current_version }: Release): boolean {
  if (system_type === 'ios' && brand === 'apple') return true
  return system_type === brand && Boolean(current_version)
}

/** `inApp`: the address is a package, which the app downloads and installs itself. */
export async function updateAction(release: Release, installed: string, inApp: boolean): Promise<void> {
  const { current_version: newest, force_version: oldest, app_package_url: url } = release
  const forced = isNewer(oldest, installed)
  if (!forced && (!isNewer(newest, installed) || storage.get('updateVersion') === newest)) return
  if (!(await isAtHome())) return

  const update = await ask({
    title: '提示',
    content: forced ? '当前版本过低，需要更新到最新版本才能使用' : '有新版本，是否立即更新？',
    cancel: forced ? '退出程序' : '稍后更新',
    confirm: '立即更新',
    ofApp: true,
  })
  if (!update) return void (forced ? await leaveAccount() : storage.set('updateVersion', newest))
  if (inApp) return void (await open('/pages_other/about_us/app_download_progress', { url }))
  if (!(await openOutside(url))) tip.showNoneMessage('无法打开更新页面，请前往应用市场更新')
}

function isNewer(version: string | undefined, installed: string): boolean {
  return Boolean(version) && compareVersion(version!, installed) === 1
}

/** 1 when `a` is the newer one, −1 when `b` is, 0 when neither. */
export function compareVersion(a: string, b: string): 1 | 0 | -1 {
  const [left, right] = [a, b].map(version => version.split('.'))
  for (let index = 0; index < Math.max(left!.length, right!.length); index++) {
    const [one, other] = [Number(left![index] ?? 0), Number(right![index] ?? 0)]
    if (one > other) return 1
    if (one < other) return -1
  }
  return 0
}
