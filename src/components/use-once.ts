import { reactive, ref } from 'vue'
import { lastArrival, Missing, reasonOf } from '@/common/utils/answers'
import { tip } from '@/common/utils/tip'
import { endToast, toast, toastedSince } from '@/platform/overlay'
import { type Page, usePage } from '@/platform/screen'
import { holdDoubleTap } from '@/platform/taps'
import { bringUpToDate } from './use-up-to-date'

export interface Once<A extends unknown[]> {
  /** Does nothing while an earlier run is under way. */
  run(...given: A): Promise<void>
  /** For the button: `:disabled="save.busy"`. */
  readonly busy: boolean
}

/** Nobody who has left is asked anything more: the action ends, and its user reads what has not happened. */
export function checkPresent(page: Page, what = '没有提交'): void {
  if (page.closed) throw new Missing(`已离开页面，${what}`, 'failed')
}

/** Whoever left before it was done reads that it is: in the action's own words, or else in these. */
function tellEnd(since: number): void {
  setTimeout(() => toastedSince(since) || toast('操作成功', { icon: 'success' }), 700)
}

/** How long a page may show its success before it leaves. */
const longestFarewell = 2000

const runs = new WeakMap<object, number>()
const uploads = new WeakMap<object, number>()

/** Whether one of the page's actions is under way. */
export function isSending(page: Page): boolean {
  return Boolean(runs.get(page))
}

/**
 * What is on its way is not dropped at the first back: the next one leaves. The returned function is told
 * when something begins (1) and when it has ended (-1).
 */
function useSending(page: Page): (change: 1 | -1) => void {
  let running = 0
  let warned = false

  page.onLeave(() => {
    if (!running || warned || page.resting) return true
    warned = true
    toast('正在处理，再按一次退出', { milliseconds: 2000, ofPage: true })
    return false
  })

  page.holds(() => running > 0)

  return change => {
    if (change > 0) warned = false
    running += change
    runs.set(page, (runs.get(page) ?? 0) + change)
  }
}

/**
 * For the files of a form: until they have arrived, none of its page's actions begins.
 *
 *     const sending = useSendingFiles()
 *     await sending(Promise.all(paths.map(send)))
 */
export function useSendingFiles(page: Page = usePage()): <T>(files: Promise<T>) => Promise<T> {
  const count = useSending(page)
  const change = (by: 1 | -1) => {
    count(by)
    uploads.set(page, (uploads.get(page) ?? 0) + by)
  }
  return files => {
    change(1)
    return files.finally(() => change(-1))
  }
}

/**
 * A write that a double tap must not send twice. The action returns `true` when it has succeeded and
 * the page is about to leave: the lock then holds until it has left. After anything else the user may
 * try again.
 *
 *     const publish = useOnce(async () => {
 *       await sent(api.publish({ data, message: '发布中' }))
 *       void tip.success('发布成功')
 *       return page.back()
 *     })
 *
 * What `sent` does not bring ends the action: the user reads why, and what the page shows of the service
 * is asked for anew, since somebody else may have been quicker, or the write may have arrived.
 *
 * While it runs, the first back is held, and the next one leaves. What was tapped is done all the same, only
 * without moving anything, as long as the action moves through its page (`page.back()`): its words, and what the
 * pages below show, tell how it ended. Looks before a write therefore answer after the page has gone, too
 * (`record.now()`, not `load()`), and before a question or a payment stands `checkPresent`.
 *
 * Keep the choice of a file out of the action: a chooser that the system closes may never answer.
 */
export function useOnce<A extends unknown[]>(action: (...given: A) => Promise<unknown>): Once<A> {
  const page = usePage()
  const count = useSending(page)
  const busy = ref(false)
  let running = false
  let left = false
  let failed = false

  // Whoever comes back from another page may go on here. An app that was only away frees nothing.
  page.onHide(() => {
    if (!page.covered) return
    left = true
    busy.value = running
  })

  async function run(...given: A): Promise<void> {
    if (busy.value) return
    if (uploads.get(page)) return tip.showNoneMessage('文件还在上传，请稍候')
    busy.value = running = true
    // Why it did not succeed the last time would hide how it ends now.
    if (failed) endToast()
    failed = false
    count(1)
    left = false
    let leaving = false
    const begun = performance.now()
    try {
      leaving = (await action(...given)) === true
      if (page.closed && !leaving && lastArrival > begun) tellEnd(lastArrival)
    } catch (problem) {
      failed = true
      const { text, why, tell } = reasonOf(problem)
      if (why !== 'interrupted') tell(text)
      // A page that was left does not wait for the next sign-in, with what was entered there.
      else if (page.closed) toast('登录已失效，刚才的操作没有完成', { milliseconds: 3000 })
      bringUpToDate()
    } finally {
      running = false
      count(-1)
      busy.value = leaving && !page.covered
      // The user may be back already from the page that it has led to: then nothing leaves any more.
      if (busy.value && left) page.later(longestFarewell, () => (busy.value = running))
      if (page.closed) bringUpToDate(lastArrival > begun ? lastArrival : undefined)
      else holdDoubleTap()
    }
  }

  return reactive({ run, busy })
}
