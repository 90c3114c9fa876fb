import { toHash } from './address'
import type { Place } from './types'

/**
 * Keeps the browser's history in line with the page stack: one entry a page. The stack changes at
 * once; the browser, whose moves take a moment, follows.
 */
interface Wishes {
  /** The pages on the stack, from the bottom. */
  stack(): Place[]
  /** Whose they are. */
  user(): string | undefined
  /** The next back leaves no first page yet: it closes what lies over it, or asks about what waits behind it. */
  covered(): boolean
  /** The user went `count` pages back; none when it was from what lies, or lay, over the first one. */
  back(count: number): void
  /** The user went forward to a page that was closed by going back. */
  forward(place: Place): void
  /** The user typed another address. */
  typed(hash: string): void
}

/** What we write into each of the browser's entries. One without it is an address that somebody has set. */
interface Mark {
  position: number
  place?: Place
}

/** What this window held when it was left. */
interface Left {
  user: string | undefined
  pages: Place[]
  known: number[]
  position: number
}

const saved = 'screen.left'

let wishes: Wishes
/** Keys of the browser's entries, as far as we know them, and where the browser stands. */
let known: number[] = []
let position = 0
/** Where we have sent the browser, until it has arrived there. */
let target: number | undefined
/** The pages over which an address was set, as long as the browser stands there. */
let overtyped: Place[] | undefined
/** Closed by going back, so the browser's forward key may open them again. */
const reopenable = new Set<number>()

/** Gives the pages that come back: after a reload, or when the browser is back where it left them. */
export function followStack(given: Wishes): Place[] {
  wishes = given
  addEventListener('popstate', event => travelled(event.state as Mark | null))
  addEventListener('pagehide', save)
  // A phone's browser may throw away a window in the background without a word.
  document.addEventListener('visibilitychange', () => (document.hidden ? save() : takeLeft()))
  // Whoever comes back may find the window itself, which the browser has kept.
  addEventListener('pageshow', takeLeft)
  const mark = history.state as Mark | null
  const left = takeLeft()
  const [start] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[]
  const isThere = mark?.place && mark.place.key === left?.pages.at(-1)?.key
  const isBack = left && (isThere || start?.type === 'reload')
  if (isBack) ({ known, position } = left)
  if (mark) position = mark.position
  // Also after a reload on the way back: it may leave the former address where the browser has arrived.
  else claim()
  // The browser may have been loaded anew before it had the latest ones.
  known.splice(position + 1)
  if (!isBack) return []
  if (left.user === wishes.user()) return left.pages
  // Somebody else has signed in, in another window: the address is none of theirs either.
  history.replaceState(history.state, '', '#')
  return []
}

/** Once only: a window that ends without a word would else come back as it was long ago. */
function takeLeft(): Left | undefined {
  try {
    const text = sessionStorage.getItem(saved)
    sessionStorage.removeItem(saved)
    return text ? (JSON.parse(text) as Left) : undefined
  } catch {
    return undefined
  }
}

function save(): void {
  const stack = wishes.stack()
  // An address whose page is still to come is asked for again.
  const pages =
    stack === overtyped ? [] : stack.map(({ key, route, parameters }) => ({ key, route, parameters }))
  try {
    sessionStorage.setItem(
      saved,
      JSON.stringify({ user: wishes.user(), pages, known, position } satisfies Left),
    )
  } catch {
    sessionStorage.removeItem(saved)
  }
}

export function mayReopen(keys: number[]): void {
  keys.forEach(key => reopenable.add(key))
}

export function forgetClosed(): void {
  reopenable.clear()
}

/** A page's parameters have changed: the browser's entry would bring it back with the former ones. */
export function rewrite(key: number): void {
  known = known.map(other => (other === key ? -key : other))
  // Not at once: the page has no part in it when the browser refuses.
  queueMicrotask(follow)
}

/** Loads the app anew, with these pages on its stack. */
export function reloadWith(places: Place[]): void {
  wishes.stack = () => places
  // The browser would drop the reload for any other way.
  target = position
  location.reload()
}

/** `false` in a window that holds nothing but the app: no way back leads out of it. */
export function leaveTrail(): boolean {
  history.go(-1 - position)
  return history.length > known.length
}

/** Goes as far as it can at once. Where the browser has to travel, its arrival leads on. */
export function follow(): void {
  // A page may also close after the phone was put away: once what it has sent is there.
  if (document.hidden) save()
  const stack = wanted()
  if (target !== undefined || !stack.length) return
  let next = 0
  while (next < stack.length && stack[next]!.key === known[next]) next++
  const place = stack[next]
  // A page's entry is written over the one that stands there, or after the one below.
  const stand = place && position >= next ? next : next - 1
  if (position !== stand) {
    target = stand
    history.go(stand - position)
  } else if (place) {
    write(place, next)
    follow()
  }
}

/**
 * Before the first page is nothing that a back could lead to. So what lies over it gets an entry of its own, which
 * then stays for whatever comes next.
 */
function wanted(): Place[] {
  const stack = wishes.stack()
  const isThere = position === 1 && known[1] === stack[0]?.key
  return stack.length === 1 && (isThere || wishes.covered()) ? [...stack, ...stack] : stack
}

function write({ key, route, parameters }: Place, at: number): void {
  const mark: Mark = { position: at, place: { key, route, parameters } }
  const isNew = position < at
  history[isNew ? 'pushState' : 'replaceState'](mark, '', toHash(route, parameters))
  if (isNew) known.length = at
  known[at] = key
  position = at
}

/** An entry of ours, before its page is there. */
function claim(): void {
  history.replaceState({ position } satisfies Mark, '')
  known[position] = 0
}

function travelled(mark: Mark | null): void {
  if (!mark) return typed()
  const from = target ?? position
  const isOurs = target !== undefined
  target = overtyped = undefined
  position = mark.position
  // Whoever goes back while the browser is under way arrives further down.
  if (position < from) return wishes.back(known[from] === known[position] ? 0 : from - position)
  if (!isOurs && position > from && mark.place && reopenable.has(mark.place.key)) wishes.forward(mark.place)
  else follow()
}

function typed(): void {
  known.length = ++position
  claim()
  // A way forward ends here, with the entries it led to. From a way back the browser still arrives.
  if (target !== undefined && target >= position) target = undefined
  overtyped = wishes.stack()
  wishes.typed(location.hash)
}
