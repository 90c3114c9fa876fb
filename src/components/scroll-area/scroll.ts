/** What an element scrolls in: an area of the page, or the page as a whole. */
export function scrollerOf(element: HTMLElement | null): HTMLElement | null {
  const parent = element?.parentElement ?? null
  return !parent || /auto|scroll/.test(getComputedStyle(parent).overflowY) ? parent : scrollerOf(parent)
}

/**
 * Brings a section under the head that stays while the page scrolls, for the tabs that lead to it.
 *
 *     <TabStrip :texts="titles" :chosen="at" @tap="((at = $event), showSection(sections[at], 90))" />
 *     <section v-for="title in titles" ref="sections">
 */
export function showSection(section: HTMLElement | null | undefined, below = 0): void {
  const scroller = scrollerOf(section ?? null)
  if (!section || !scroller) return
  const top = section.getBoundingClientRect().top - scroller.getBoundingClientRect().top - below
  scroller.scrollBy({ top, behavior: 'smooth' })
}
