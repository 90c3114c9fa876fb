import type { ObjectDirective } from 'vue'

const long = 350
const still = 10

const actions = new WeakMap<HTMLElement, () => unknown>()

/**
 * What a row offers when it is held instead of tapped; the tap does not follow.
 *
 *     <button v-long-press="() => offerToDelete(row)" @click="openDetail(row)">
 */
export const vLongPress: ObjectDirective<HTMLElement, () => unknown> = {
  mounted(element, { value }) {
    actions.set(element, value)
    let timer: ReturnType<typeof setTimeout> | undefined
    let from = { x: 0, y: 0 }
    const release = () => clearTimeout(timer)

    element.addEventListener('pointerdown', ({ x, y }) => {
      release()
      from = { x, y }
      timer = setTimeout(() => {
        swallowTap()
        actions.get(element)?.()
      }, long)
    })
    element.addEventListener('pointermove', ({ x, y }) => {
      if (Math.hypot(x - from.x, y - from.y) > still) release()
    })
    for (const end of ['pointerup', 'pointercancel', 'pointerleave']) element.addEventListener(end, release)
    // The system's own menu for held texts and pictures would lie over the page's.
    element.addEventListener('contextmenu', event => event.preventDefault())
    element.style.userSelect = element.style.webkitUserSelect = 'none'
  },
  updated: (element, { value }) => void actions.set(element, value),
}

/** The finger is still down: what opens below it now must not be tapped when it is lifted. */
function swallowTap(): void {
  const swallow = (event: Event) => {
    event.preventDefault()
    event.stopPropagation()
  }
  const stop = () => removeEventListener('click', swallow, true)
  const lifted = () => {
    setTimeout(stop, 50)
    // On a busy phone the next tap may come before that.
    addEventListener('pointerdown', stop, { once: true, capture: true })
  }
  addEventListener('click', swallow, true)
  addEventListener('pointerup', lifted, { once: true })
  addEventListener('pointercancel', lifted, { once: true })
}
