import { watch } from 'vue'
import { now } from '@/common/utils/dates'
import { toast } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import { holdTaps, tapsHeld } from '@/platform/taps'
import { isSending } from './use-once'

/**
 * What was put in and not sent yet is not lost at the first back: it says so, and the next one leaves.
 * New input warns anew. `written` gives all that would be lost, in any form that JSON can tell apart.
 *
 *     const unsent = useUnsent(() => [text.title, text.content, attachments.value])
 *     unsent.settle()          // after loading: what stands there now is nobody's loss
 *     unsent.changed()         // since then
 *     unsent.mayClose()        // for a form over the page, which can be closed without leaving the page
 *
 * `propose`: what a new form holds of the present, again each hour until somebody writes into it.
 */
export function useUnsent(
  written: () => unknown,
  propose = (): unknown => undefined,
): { settle(): void; changed(): boolean; mayClose(): boolean } {
  const page = usePage()
  const read = () => JSON.stringify(written())
  let settled = read()
  let warned: string | undefined

  function mayLose(): boolean {
    const now = read()
    if (now === settled || now === warned) return true
    warned = now
    const warning = '当前有修改的内容未提交，退出会丢失修改的内容,再按一次退出'
    toast(warning, { milliseconds: 2500, ofPage: true })
    return false
  }

  // What is on its way is asked about by `useOnce`.
  page.onLeave(() => isSending(page) || mayLose())

  function mayClose(): boolean {
    // Two presses in one breath are one: nobody has read yet why the first was held.
    if (tapsHeld()) return false
    const may = mayLose()
    if (!may) holdTaps()
    return may
  }

  const changed = () => read() !== settled
  page.holds(changed)

  const settle = () => void (settled = read())
  const goOn = () => {
    if (changed()) return
    propose()
    settle()
  }
  watch(now, goOn, { flush: 'sync' })

  return { settle, changed, mayClose }
}
