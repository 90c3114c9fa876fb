import { reactive, ref, type Ref } from 'vue'
import { tip } from '@/common/utils/tip'
import { usePage } from '@/platform/screen'

export interface Once<A extends unknown[]> {
  /** Does nothing while an earlier run is under way. */
  run(...given: A): Promise<void>
  /** For the button: `:disabled="save.busy"`. */
  readonly busy: boolean
}

/**
 * A write that a double tap must not send twice. The action returns `true` when it has succeeded and
 * the page is about to leave: the lock then holds until it has left. After anything else the user may
 * try again. A call's rejection is shown as an error; an action that says it otherwise catches it.
 *
 *     const publish = useOnce(async () => { … }, uploads.busy)
 *
 * Keep the choice of a file out of the action: a chooser that the system closes may never answer.
 */
export function useOnce<A extends unknown[]>(
  action: (...given: A) => Promise<unknown>,
  uploading?: Ref<boolean> | (() => boolean),
): Once<A> {
  const page = usePage()
  const busy = ref(false)
  let running = false
  let left = false

  page.onHide(() => {
    left = true
    busy.value = running
  })

  async function run(...given: A): Promise<void> {
    if (busy.value) return
    if (typeof uploading === 'function' ? uploading() : uploading?.value)
      return tip.showNoneMessage('文件还在上传，请稍候')
    busy.value = running = true
    left = false
    let leaving = false
    try {
      leaving = (await action(...given)) === true
    } catch (problem) {
      if (problem instanceof Error) throw problem
      tip.error(problem)
    } finally {
      running = false
      busy.value = leaving && !left
    }
  }

  return reactive({ run, busy })
}
