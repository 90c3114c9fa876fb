import { openSettings } from '@/platform/device'
import { native } from '@/platform/native'
import { ask } from '@/platform/overlay'
import { askRight, hasRight, locationServiceOn, type RightAnswer } from '@/platform/rights'
import { back } from '@/platform/screen'
import { tip } from './tip'

export const location_tool = {
  /**
   * Resolves when the phone may tell its exact place, rejects with a text when the user refused. With
   * the location service off it leads to the settings, leaves the page and never settles.
   */
  async checkLocationIsOpen(): Promise<void> {
    if (await mayLocate()) return location_tool.checkLocationAuthorize()
    const agreed = await ask({ title: '提示', content: '请打开手机定位服务功能', cancel: false })
    if (agreed) await openSettings('location')
    await back()
    return new Promise(() => {})
  },

  async checkLocationAuthorize(): Promise<void> {
    // The system's question must not stand behind a waiting cover.
    tip.loaded()
    if (native === 'ios') return authorizeOnIos()
    const answer = await askRight('ACCESS_FINE_LOCATION').catch(() =>
      refused('拉起获取位置授权失败', '授权失败'),
    )
    if (answer !== 1) refused(refusals[answer], '授权被拒绝')
  },
}

const refusals: Record<Exclude<RightAnswer, 1>, string> = {
  [-1]: '您已经永久拒绝获取位置权限，请在应用设置中手动打开后重新刷新页面',
  0: '您拒绝了获取位置授权',
}

/** iOS keeps the app's own switch on the screen of the location service. */
async function mayLocate(): Promise<boolean> {
  return (await locationServiceOn()) && (native !== 'ios' || hasRight('location'))
}

async function authorizeOnIos(): Promise<void> {
  if (!(await hasRight('location')))
    refused('您拒绝了获取位置授权，请在应用设置中手动打开后刷新页面', '授权被拒绝')
}

function refused(told: string, reason: string): never {
  tip.showNoneMessage(told)
  throw reason
}
