import { openMiniProgram } from '@/platform/wechat'
import { settings } from '@/settings'
import { urlSettings } from '../api/url-settings'

export const universalMethod = {
  /** Opens a page of the WeChat mini-program edition. */
  async getPlus(path: string): Promise<void> {
    const opened = await openMiniProgram({ account: settings.miniProgram, path, preview: urlSettings.debug })
    if (!opened) console.warn('获取分享服务列表失败：', '微信未响应')
  },
}
