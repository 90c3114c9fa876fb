import { openOutside } from '@/platform/device'
import { ask } from '@/platform/overlay'
import { hasWechat } from '@/platform/wechat'
import { settings } from '@/settings'
import { tip } from './tip'
import { whyNoWechat } from './wechat'

/** Opens the chat with the people behind the app, which is held in WeChat. */
export async function chatWithService(): Promise<void> {
  try {
    if (!(await hasWechat()))
      return void ask({ content: whyNoWechat('当前环境不支持微信操作!'), cancel: false })
    // Its link leads into WeChat.
    await openOutside(settings.customerServiceUrl)
  } catch (problem) {
    tip.error(`获取服务失败，不支持该操作。${JSON.stringify({ message: String(problem) })}`)
  }
}
