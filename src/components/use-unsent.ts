import { toast } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import { isSending } from './use-once'

/**
 * What was put in and not sent yet is not lost at the first back: it says so, and the next one leaves.
 * New input warns anew. `written` gives all that would be lost, in any form that JSON can tell apart.
 *
 *     const unsent = useUnsent(() => [text.title, text.content, attachments.value])
 *     unsent.settle()          // after loading: what stands there now is nobody's loss
 *     unsent.changed()         // since then
 */
export function useUnsent(written: () => unknown): { settle(): void; changed(): boolean } {
  const page = usePage()
  const read = () => JSON.stringify(written())
  let settled = read()
  let warned: string | undefined

  page.onLeave(() => {
    const now = read()
    // What is on its way is asked about by `useOnce`.
    if (now === settled || now === warned || isSending(page)) return true
    warned = now
    const warning = '当前有修改的内容未提交，退出会丢失修改的内容,再按一次退出'
    toast(warning, { milliseconds: 2500, ofPage: true })
    return false
  })

  const changed = () => read() !== settled
  page.holds(changed)

  return { settle: () => void (settled = read()), changed }
}
