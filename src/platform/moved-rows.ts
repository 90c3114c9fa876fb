/**
 * Rows that have just moved take no tap: the finger was on its way to another one. Whoever scrolls, leaves or
 * taps anything else meanwhile is not held up.
 */

/** Whoever taps later has seen where they lie now. */
const toSee = 400
let seeing: Animation | undefined

/** An animation counts from the first picture that shows the change, however long a slow phone takes to draw it. */
export function rowsMoved(): void {
  seeing = document.documentElement.animate(null, { id: 'moved-rows', duration: toSee })
}

function swallowEarly(event: MouseEvent): void {
  const isRow = (event.target as Element).closest('.page-body :is(li, .row)')
  if (!seeing || !event.isTrusted || !isRow) return
  if (seeing.startTime !== null && event.timeStamp >= Number(seeing.startTime) + toSee) return
  event.stopPropagation()
  event.preventDefault()
}
addEventListener('click', swallowEarly, true)
