import type { Ref } from 'vue'
import { tip } from '@/common/utils/tip'
import { useOnce } from '@/components/use-once'

/**
 * Sends what stands in a field. Where `write` fails it is there again, before whatever was typed meanwhile,
 * until it turns out to have `arrived`.
 */
export function useWriting(
  field: () => Ref<string>,
  write: (text: string, arrived: () => void) => Promise<unknown>,
) {
  return useOnce(async () => {
    const typed = field()
    const text = typed.value
    if (!text) return
    if (!text.trim()) return tip.showNoneMessage('内容不能全是空格')
    typed.value = ''
    try {
      await write(text, () => {
        if (typed.value.startsWith(text)) typed.value = typed.value.slice(text.length)
      })
    } catch (problem) {
      typed.value = text + typed.value
      throw problem
    }
  })
}
