import { createApp } from 'vue'
import TextDialog from './TextDialog.vue'

export interface TextQuestion {
  title?: string
  /** What stands in the field at first. */
  value?: string
  placeholder?: string
  /** For longer texts: the height of the field. */
  lines?: number
  confirm?: string
  /** Without it the dimmed area is the only way out. */
  cancel?: string
  /**
   * What the confirming button does; the dialog waits for it. `false` keeps the dialog open: an empty
   * text, a refusal by the service.
   */
  send(text: string): unknown
}

/**
 * Asks for a line or a few, over the page in front. Gives the text as it stood when the dialog
 * closed, sent or not, for a page that offers it again next time.
 *
 *     reason = await askText({ value: reason, lines: 4, placeholder: '请输入驳回理由...', send: reject })
 */
export function askText(question: TextQuestion): Promise<string> {
  const host = document.createElement('div')
  document.querySelector('section.page.top')?.append(host)
  return new Promise(settled => {
    const app = createApp(TextDialog, {
      question,
      onClosed(text: string) {
        app.unmount()
        host.remove()
        settled(text)
      },
    })
    app.mount(host)
  })
}
