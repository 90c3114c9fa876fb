import { openSettings } from '@/platform/device'
import { native } from '@/platform/native'
import { toast } from '@/platform/overlay'
import { askRight, hasRight, type Right } from '@/platform/rights'
import { tip } from './tip'

export const settingAuth = {
  /** Resolves with true once the right is there, and never otherwise: the user has then been told why. */
  async getAuthOnSetting(
    right: Right,
    kind: 'camera' | 'record' | 'location',
    _name: string,
    label: string,
  ): Promise<true> {
    return (await settingAuth.granted(right, kind, label)) || new Promise(() => {})
  },

  /** The same for whoever goes on without the right. */
  granted(right: Right, kind: 'camera' | 'record' | 'location', label: string): Promise<boolean> {
    return native === 'ios' ? grantedOnIos(kind, label) : grantedNow(right, label)
  },

  async gotoSetting(label: string): Promise<void> {
    const text = `您已经永久拒绝${label}权限，请在应用设置中手动打开`
    const agreed = await tip.customConfirm(text, '取消', '前往设置').then(
      () => true,
      () => false,
    )
    if (agreed) await openSettings('rights')
  },
}

async function grantedOnIos(kind: Parameters<typeof hasRight>[0], label: string): Promise<boolean> {
  const granted = await hasRight(kind)
  if (!granted) void settingAuth.gotoSetting(label)
  return granted
}

async function grantedNow(right: Right, label: string): Promise<boolean> {
  try {
    const answer = await askRight(right)
    if (answer === 0) toast(`您拒绝了${label}授权`)
    if (answer === -1) void settingAuth.gotoSetting(label)
    return answer === 1
  } catch (problem) {
    toast(`拉起${label}授权失败${problem instanceof Error ? problem.message : ''}`)
    return false
  }
}
