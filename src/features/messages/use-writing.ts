import { tip } from '@/common/utils/tip'
import { useOnce } from '@/components/use-once'

export interface Draft {
  text: string
}

/**
 * Sends what stands in a draft. `write` gives whether it went out; what did not is in the field again,
 * before whatever was typed meanwhile.
 */
export function useWriting(current: () => Draft, write: (text: string) => Promise<boolean>) {
  return useOnce(async () => {
    const draft = current()
    const { text } = draft
    if (!text) return
    if (!text.trim()) return tip.showNoneMessage('内容不能全是空格')
    draft.text = ''
    let sent = false
    try {
      sent = await write(text)
    } finally {
      if (!sent) draft.text = text + draft.text
    }
  })
}
