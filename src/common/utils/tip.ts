import { ask, showLoading, toast } from '@/platform/overlay'
import { betweenTaps } from '@/platform/between-taps'

/** Messages and questions in the app's usual form. */

const beforeSuccess = 300
let endLoading: (() => boolean) | undefined
let loadingText = ''

export const tip = {
  /** Takes whatever a call was rejected with; without a text there is nothing to say. */
  error(text?: unknown): void {
    toast(textOf(text), { icon: 'error', milliseconds: 1500, mask: true })
  },

  showNoneMessage(text?: unknown): void {
    toast(textOf(text), { milliseconds: 2000, mask: true })
  },

  /** Waits a moment, so that it stands over the page that one goes back to right after the call. */
  success(text: string, duration = 1000): Promise<void> | undefined {
    const say = () => toast(text || ' ', { icon: 'success', milliseconds: duration, mask: true })
    setTimeout(() => void betweenTaps().then(say), beforeSuccess)
    if (duration > 0) return new Promise(settled => setTimeout(settled, duration))
  },

  /** One cover for the whole app: the first text stays until `loaded`, or until its page is left. */
  loading(title = '加载中'): void {
    if (!endLoading?.()) loadingText = title
    endLoading = showLoading(loadingText)
  },

  loaded(): void {
    endLoading?.()
    endLoading = undefined
  },

  confirm<T = object>(content: string, payload = {} as T, title = '提示'): Promise<T> {
    return decided(payload, { content, title })
  },

  customConfirm<T = object>(
    content: string,
    cancelText: string,
    confirmText: string,
    payload = {} as T,
    title = '提示',
  ): Promise<T> {
    return decided(payload, { content, title, cancel: cancelText, confirm: confirmText })
  },
}

function textOf(text: unknown): string {
  if (text instanceof Error) reportError(text)
  return typeof text === 'string' ? text : ''
}

async function decided<T>(payload: T, question: Parameters<typeof ask>[0]): Promise<T> {
  if (await ask(question)) return payload
  throw payload
}
