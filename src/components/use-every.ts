import { onScopeDispose } from 'vue'
import { usePage } from '@/platform/screen'

/**
 * Does something again and again: a clock, a countdown, a look at what is new. It rests while the page
 * is covered or the app away, makes up for that at once when the user comes back, and ends with the
 * component. Gives a function that ends it earlier.
 *
 *     const end = useEvery(1000, () => (now.value = new Date()))
 */
export function useEvery(milliseconds: number, action: () => unknown): () => void {
  const page = usePage()
  let timer: ReturnType<typeof setInterval> | undefined
  let resting = false
  let ended = false

  function start(): void {
    clearInterval(timer)
    if (!ended) timer = setInterval(action, milliseconds)
  }

  function end(): void {
    ended = true
    clearInterval(timer)
  }

  void page.inFront().then(start)
  page.onHide(() => {
    resting = true
    clearInterval(timer)
  })
  page.onShow(() => {
    if (resting && !ended) action()
    resting = false
    start()
  })
  onScopeDispose(end)
  return end
}
