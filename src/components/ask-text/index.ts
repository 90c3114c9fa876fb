import { createApp } from 'vue'
import { layOverPage } from '@/platform/over-page'
import type { TextQuestion } from './text-question'
import TextDialog from './TextDialog.vue'

/**
 * Asks for a line or a few, over the page in front. Gives the text as it stood when the dialog
 * closed, sent or not, for a page that offers it again next time.
 *
 *     reason = await askText({ value: reason, lines: 4, placeholder: '请输入驳回理由...', send: reject })
 */
export function askText(question: TextQuestion): Promise<string> {
  const host = document.createElement('div')
  return new Promise(settled => {
    const app = createApp(TextDialog, {
      question,
      onClosed(text: string) {
        release()
        app.unmount()
        host.remove()
        settled(text)
      },
    })
    const release = layOverPage(host, () => dialog.dismiss())
    const dialog = app.mount(host) as InstanceType<typeof TextDialog>
  })
}
