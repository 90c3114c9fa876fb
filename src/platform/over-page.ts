import { takeSystemBack } from './screen'
import { top } from './screen/stack'

/**
 * Puts something over the whole page in front: what covers that page covers it, too, and it is closed with the
 * page, or by the system's back. Returns what is to be called when it closes.
 */
export function layOverPage(view: HTMLElement, close: () => void): () => void {
  const page = top.value
  document.querySelector('section.page.top')?.append(view)
  page?.life.close.add(close)
  const releaseBack = takeSystemBack(close)
  return () => {
    page?.life.close.delete(close)
    releaseBack()
  }
}
