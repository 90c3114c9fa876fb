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

interface Point {
  x: number
  y: number
}

interface Spot {
  left: number
  right: number
  top: number
  bottom: number
}

/** Fingers tremble, and a second tap on a large button may come down further off. */
const [nearby, farthest] = [24, 44]

function spotAround({ x, y }: Point, part?: Element): Spot {
  const { left, right, top, bottom } = part?.getBoundingClientRect() ?? new DOMRect(x, y)
  const reach = (edge: number) => Math.min(Math.max(edge, nearby), farthest)
  return {
    left: x - reach(x - left),
    right: x + reach(right - x),
    top: y - reach(y - top),
    bottom: y + reach(bottom - y),
  }
}

const isIn = ({ x, y }: Point, { left, right, top, bottom }: Spot) =>
  x > left && x < right && y > top && y < bottom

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
  if (!tapsHeld()) return hold(afterChange, place.spot)
  // A panel takes its time to slide away: what it uncovers is new for longer than the window is held.
  const left = wait - Number(resting!.currentTime)
  resting!.onfinish = () => place && hold(afterChange - left, place.spot)
}

const parts = 'a, button, input, label, select, textarea, [role]'
/** Messages over the page come and go; questions lie there to be answered. */
const above = '.overlays > [role], #resting-thumb'
/** Not while the page that a tap has opened is being drawn; a tap that comes sooner looks for itself. */
const lookEach = 300
/** People tap again where they have tapped: so long the place is watched. */
const longestRest = 5000

/** Where the last tap that counted was, what it met, and what the finger would meet there now. */
let place: (Point & { spot: Spot; part?: Element; now?: Element; until: number }) | undefined
let looking: ReturnType<typeof setInterval> | undefined

addEventListener('click', watchPlace, true)
addEventListener('touchmove', forgetPlace, { capture: true, passive: true })

function watchPlace(event: MouseEvent): void {
  const { clientX: x, clientY: y, target } = event
  if (!event.isTrusted || !x || target === sheet || event.defaultPrevented) return
  const part = partAt(x, y)
  // The way back lies there on each page: who leaves several taps there again.
  if (part?.matches('.title-bar .back')) return forgetPlace()
  place = { x, y, spot: spotAround({ x, y }, part), part, now: part, until: performance.now() + longestRest }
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

/** Whether the whole window has changed so lately that nobody can have read it. */
export function tapsHeld(): boolean {
  return !spot && (resting?.playState === 'running' || resting?.playState === 'paused')
}

/**
 * One sheet over the window, where `inert` would style every part of a page anew. An animation counts
 * from the first picture that shows the change, however long a slow phone takes to draw it.
 */
function hold(milliseconds: number, at?: Spot): void {
  if (!sheet.isConnected) document.body.append(sheet)
  spot = at
  sheet.style.clipPath = at
    ? `inset(${at.top}px ${innerWidth - at.right}px ${innerHeight - at.bottom}px ${at.left}px)`
    : ''
  resting?.cancel()
  wait = milliseconds
  resting = sheet.animate({ visibility: ['visible', 'visible'] }, { delay: wait, fill: 'backwards' })
}

/** For a thumb that has not rested yet. */
function holdOn(tap: Point): void {
  const left = changed + longestAfterChange - performance.now()
  if (spot || left > afterTap) return hold(afterTap, spot)
  if (place && isIn(tap, place.spot)) return hold(afterTap, place.spot)
  hold(left)
}

function swallowEarly(event: MouseEvent): void {
  // Not when the finger comes down: on a busy phone both taps may have, before the first one does anything.
  if (place && isIn(event, place.spot)) look()
  if (!resting || !event.isTrusted || event.target === sheet) return
  if (spot && !isIn(event, spot)) return
  const begun = resting.startTime
  if (begun !== null && event.timeStamp >= Number(begun) + wait) return
  event.stopPropagation()
  event.preventDefault()
  holdOn(event)
}
