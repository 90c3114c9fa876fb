import { onForeground } from './foreground'
import { native } from './native'

/** `unknown`: the user came back without a word from WeChat, and only the service knows. */
export type PaymentOutcome = 'paid' | 'failed' | 'cancelled' | 'unknown'

/** An order as the service prepares it for WeChat Pay. */
export interface PaymentOrder {
  appid: string
  partnerid: string
  prepayid: string
  package: string
  noncestr: string
  timestamp: string | number
  sign: string
}

interface WechatSettings {
  appId: string
  universalLink?: string
  /** Who takes the money in a browser, where there is no WeChat to ask. */
  cashier?(order: PaymentOrder): Promise<PaymentOutcome>
}

let settings: WechatSettings = { appId: '' }

export function configureWechat(given: WechatSettings): void {
  settings = given
}

/** The setting without which this build can't use WeChat, if it lacks one. */
export function missingForWechat(): string | undefined {
  if (!native) return undefined
  if (!settings.appId) return 'VITE_WECHAT_APP_ID'
  return native === 'ios' && !settings.universalLink ? 'VITE_WECHAT_LINK' : undefined
}

async function connected(appId = settings.appId) {
  const { universalLink } = settings
  const missing = missingForWechat()
  // WeChat's part would end the whole app.
  if (missing) throw new Error(`no WeChat: built without ${missing}`)
  const plugin = await import('@capgo/capacitor-wechat')
  await plugin.CapacitorWechat.initialize({ appId, universalLink })
  return plugin
}

export async function hasWechat(): Promise<boolean> {
  if (!native) return false
  try {
    // It knows of WeChat only once it has been told for which app.
    const { CapacitorWechat } = await connected()
    return (await CapacitorWechat.isInstalled()).installed
  } catch (problem) {
    console.warn(problem)
    return false
  }
}

interface MiniProgramPage {
  account: string
  path: string
  /** The edition under test in place of the released one. */
  preview?: boolean
}

/** False when WeChat is missing or refuses. */
export async function openMiniProgram({ account, path, preview }: MiniProgramPage): Promise<boolean> {
  if (!native) return false
  try {
    const { CapacitorWechat } = await connected()
    await CapacitorWechat.openMiniProgram({ username: account, path, type: preview ? 2 : 0 })
    return true
  } catch {
    return false
  }
}

/** By whom payments can be made here. In a browser the cashier counts as WeChat Pay. */
export async function paymentProviders(): Promise<string[]> {
  return (native ? await hasWechat() : settings.cashier) ? ['wxpay'] : []
}

/** WeChat's own word comes right after the user does, if it comes at all. */
const afterReturn = 2000

export async function pay(order: PaymentOrder): Promise<PaymentOutcome> {
  if (!native) return settings.cashier?.(order) ?? 'failed'
  let endWaiting = () => {}
  const returned = new Promise<PaymentOutcome>(settled => {
    endWaiting = onForeground(() => setTimeout(() => settled('unknown'), afterReturn))
  })
  try {
    return await Promise.race([payThroughWechat(order), returned])
  } finally {
    endWaiting()
  }
}

async function payThroughWechat(order: PaymentOrder): Promise<PaymentOutcome> {
  try {
    const { CapacitorWechat } = await connected(order.appid)
    await CapacitorWechat.sendPaymentRequest({
      partnerId: order.partnerid,
      prepayId: order.prepayid,
      package: order.package,
      nonceStr: order.noncestr,
      timeStamp: String(order.timestamp),
      sign: order.sign,
    })
    return 'paid'
  } catch (error) {
    return /cancel/i.test(String(error)) ? 'cancelled' : 'failed'
  }
}
