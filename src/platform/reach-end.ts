import { type Ref, watch } from 'vue'

/**
 * Tells when the user comes to the end of what scrolls in `body` and wants more. Once for each length of
 * the content, also where it is too short to scroll; the returned function lets it be told again.
 */
export function useReachEnd(
  body: Readonly<Ref<HTMLElement | null | undefined>>,
  reached: () => unknown,
  distance = 50,
): () => void {
  let askedAt = -1
  let scrolled = 0
  let touchedAt = 0

  function reach(wanted = true): void {
    const { scrollTop, clientHeight, scrollHeight } = body.value!
    const near = scrollHeight - clientHeight - scrollTop <= distance
    if (!near) askedAt = -1
    else if (wanted && askedAt !== scrollHeight) {
      askedAt = scrollHeight
      reached()
    }
  }

  watch(body, element => {
    if (!element) return
    const listen = <Name extends keyof HTMLElementEventMap>(
      name: Name,
      listener: (event: HTMLElementEventMap[Name]) => unknown,
    ) => element.addEventListener(name, listener, { passive: true })

    listen('scroll', () => {
      const down = element.scrollTop > scrolled
      scrolled = element.scrollTop
      // A list that gets shorter throws the page back, often to its end: nobody wants more then.
      reach(down)
    })
    listen('wheel', ({ deltaY }) => deltaY > 0 && reach())
    listen('touchstart', ({ touches }) => (touchedAt = touches[0]!.clientY))
    // A tap is no wish for more: the cover of a new question would lie over what was tapped.
    listen('touchend', ({ changedTouches }) => touchedAt - changedTouches[0]!.clientY > 10 && reach())
  })

  return () => (askedAt = -1)
}
