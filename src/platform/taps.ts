/**
 * Taps that come too early. Whatever has just come to lie under the finger (a page that slides in, a
 * question, the next card of a list that moves up) takes no tap for a moment: it was meant for what lay
 * there before. Who goes on tapping starts the moment anew, until the thumb has rested.
 */

/** People leave up to 400 ms between the two taps of one double tap. */
const afterChange = 400
const afterTap = 300
/** Whoever has gone on to another place by then has seen a changed window. */
const longestAfterChange = 1000
/** Who presses longer means no tap. */
const longestTap = 300

const sheet = document.createElement('div')
sheet.id = 'resting-thumb'
sheet.style.cssText = 'position: fixed; inset: 0; z-index: 10000; visibility: hidden'
// A finger that stays down has not begun to rest.
sheet.addEventListener('pointerdown', ({ pointerId }) => {
  sheet.setPointerCapture(pointerId)
  resting?.pause()
})
sheet.addEventListener('pointerup', holdOn)
sheet.addEventListener('pointercancel', holdOn)
// A busy phone hears of a tap when the sheet is gone again: what counts is when the finger was there.
addEventListener('click', swallowEarly, true)

/** When the finger came down whose click is still to come. */
let down = -Infinity
addEventListener('pointerdown', () => (down = performance.now()), true)
addEventListener('pointercancel', () => (down = -Infinity), true)
addEventListener('click', () => (down = -Infinity), true)

interface Spot {
  x: number
  y: number
}

/** Fingers tremble. */
const nearby = 24
const isNear = (one: Spot, other: Spot) => Math.hypot(one.x - other.x, one.y - other.y) < nearby

let resting: Animation | undefined
let wait = 0
/** Where no tap counts; everywhere without it. */
let spot: Spot | undefined
/** When the whole window has changed. */
let changed = 0

/**
 * For what changes the whole window: pages, questions, panels. What moves within a page is noticed here,
 * where it comes to lie under the resting finger.
 */
export function holdTaps(): void {
  changed = performance.now()
  hold(afterChange)
}

/** For the end of what a tap has begun: an answer may be quicker than the second tap of a double tap. */
export function holdDoubleTap(): void {
  if (!place) return
  if (spot || !tapsHeld()) return hold(afterChange, place)
  // A panel takes its time to slide away: what it uncovers is new for longer than the window is held.
  const longer = afterChange - wait + Number(resting!.currentTime)
  resting!.onfinish = () => place && hold(longer, place)
}

const parts = 'a, button, input, label, select, textarea, [role]'
/** Messages over the page come and go; questions lie there to be answered. */
const above = '.overlays > [role], #resting-thumb'
/** Not while the page that a tap has opened is being drawn; a tap that comes sooner looks for itself. */
const lookEach = 300
/** People tap again where they have tapped: so long the place is watched. */
const longestRest = 5000

/** Where the last tap that counted was, what it met, and what the finger would meet there now. */
let place: (Spot & { part?: Element; now?: Element; until: number }) | undefined
let looking: ReturnType<typeof setInterval> | undefined

addEventListener('click', watchPlace, true)
addEventListener('touchmove', forgetPlace, { capture: true, passive: true })
addEventListener(
  'pointerdown',
  ({ clientX: x, clientY: y }) => {
    if (place && isNear({ x, y }, place)) look()
  },
  true,
)

function watchPlace(event: MouseEvent): void {
  const { clientX: x, clientY: y, target } = event
  if (!event.isTrusted || !x || target === sheet || event.defaultPrevented) return
  const part = (target as Element).closest(parts) ?? undefined
  // The way back lies there on each page: who leaves several taps there again.
  if (part?.matches('.title-bar .back')) return forgetPlace()
  place = { x, y, part, now: part, until: performance.now() + longestRest }
  looking ??= setInterval(look, lookEach)
}

function forgetPlace(): void {
  clearInterval(looking)
  looking = place = undefined
}

function partAt(x: number, y: number): Element | undefined {
  const hit = document.elementsFromPoint(x, y).find(element => !element.closest(above))
  return hit?.closest(parts) ?? undefined
}

function look(): void {
  if (!place || performance.now() > place.until) return forgetPlace()
  const { part = null } = place
  const now = partAt(place.x, place.y)
  if (now === place.now) return
  place.now = now
  // Where nothing is left, the browser takes a tap for whatever lies beside it.
  if (!now?.contains(part) && !part?.contains(now ?? null)) holdDoubleTap()
}

export function tapsHeld(): boolean {
  return resting?.playState === 'running' || resting?.playState === 'paused'
}

/** For what comes or moves by itself: it would take the click from what the finger has touched. */
export async function betweenTaps(): Promise<void> {
  while (performance.now() - down < longestTap) await new Promise(passed => setTimeout(passed, 50))
}

/**
 * One sheet over the window, where `inert` would style every part of a page anew. An animation counts
 * from the first picture that shows the change, however long a slow phone takes to draw it.
 */
function hold(milliseconds: number, at?: Spot): void {
  if (!sheet.isConnected) document.body.append(sheet)
  // Without what was tapped, which would keep a closed page.
  spot = at && { x: at.x, y: at.y }
  sheet.style.clipPath = at ? `circle(${nearby}px at ${at.x}px ${at.y}px)` : ''
  resting?.cancel()
  wait = milliseconds
  resting = sheet.animate({ visibility: ['visible', 'visible'] }, { delay: wait, fill: 'backwards' })
}

/** For a thumb that has not rested yet. */
function holdOn(tap: Spot): void {
  const left = changed + longestAfterChange - performance.now()
  if (spot || left > afterTap) return hold(afterTap, spot)
  if (place && isNear(tap, place)) return hold(afterTap, place)
  hold(left)
}

function swallowEarly(event: MouseEvent): void {
  if (!resting || !event.isTrusted || event.target === sheet) return
  if (spot && !isNear(event, spot)) return
  const begun = resting.startTime
  if (begun !== null && event.timeStamp >= Number(begun) + wait) return
  event.stopPropagation()
  event.preventDefault()
  holdOn(event)
}
