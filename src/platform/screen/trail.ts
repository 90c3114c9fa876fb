import { toHash } from './address'
import type { Place } from './types'

/**
 * Keeps the browser's history in line with the page stack: one entry a page. The stack changes at
 * once; the browser, whose moves take a moment, follows.
 */
interface Wishes {
  /** The pages on the stack, from the bottom. */
  stack(): Place[]
  /** Something lies over the pages, which the next back is to close. */
  covered(): boolean
  /** The user went `count` pages back; none when it was from what lies, or lay, over the first one. */
  back(count: number): void
  /** The user went forward to a page that was closed by going back. */
  forward(place: Place): void
  /** The user typed another address. */
  typed(hash: string): void
}

interface Mark {
  place: Place
  position: number
}

const saved = 'screen.stack'

let wishes: Wishes
/** Keys of the browser's entries, as far as we know them, and where the browser stands. */
let known: number[] = []
let position = 0
/** Where we have sent the browser, until it has arrived there. */
let journey: { target: number; end(): void } | undefined
let following = false
/** Closed by going back, so the browser's forward key may open them again. */
const reopenable = new Set<number>()

export function followStack(given: Wishes): void {
  wishes = given
  const mark = history.state as Mark | null
  position = mark?.position ?? 0
  known = mark ? savedPlaces().map(place => place.key) : []
  addEventListener('popstate', event => travelled(event.state as Mark | null))
  addEventListener('pagehide', save)
}

/** The stack that this window had before a reload, if the browser still stands at its top. */
export function stackBeforeReload(): Place[] {
  const mark = history.state as Mark | null
  const places = savedPlaces()
  return mark && places.at(-1)?.key === mark.place.key ? places : []
}

function savedPlaces(): Place[] {
  try {
    return JSON.parse(sessionStorage.getItem(saved) ?? '[]') as Place[]
  } catch {
    return []
  }
}

function save(): void {
  const places = wishes.stack().map(({ key, route, parameters }) => ({ key, route, parameters }))
  try {
    sessionStorage.setItem(saved, JSON.stringify(places))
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
  void follow()
}

/** Loads the app anew, with these pages on its stack. */
export async function reloadWith(places: Place[]): Promise<void> {
  wishes.stack = () => places
  await follow()
  location.reload()
}

export async function follow(): Promise<void> {
  if (following) return
  following = true
  try {
    while (!inLine()) await step()
  } finally {
    following = false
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

function inLine(): boolean {
  const stack = wanted()
  return position === stack.length - 1 && stack.every((place, index) => place.key === known[index])
}

async function step(): Promise<void> {
  const stack = wanted()
  let common = 0
  while (common < stack.length && stack[common]!.key === known[common]) common++
  if (common === stack.length) return travel(common - 1)
  if (position > common) return travel(common)
  const place = stack[common]!
  const { key, route, parameters } = place
  const mark: Mark = { place: { key, route, parameters }, position: common }
  if (position === common) {
    history.replaceState(mark, '', toHash(route, parameters))
    known[common] = key
    return
  }
  if (position < common - 1) return travel(common - 1)
  history.pushState(mark, '', toHash(route, parameters))
  known = [...known.slice(0, common), key]
  position = common
}

/** Takes as long as the browser does: a late arrival would else be taken for the user's own "back". */
function travel(target: number): Promise<void> {
  return new Promise(end => {
    journey = { target, end }
    history.go(target - position)
  })
}

function travelled(mark: Mark | null): void {
  const ended = journey
  journey = undefined
  ended?.end()
  if (!mark) {
    // Our own way back to the entry that the app was opened with, before its first page stood there.
    if (ended) return void (position = ended.target)
    position++
    known = known.slice(0, position)
    wishes.typed(location.hash)
    return
  }
  const from = ended?.target ?? position
  position = mark.position
  // Whoever goes back while the browser is under way arrives further down.
  if (position < from) return wishes.back(known[from] === known[position] ? 0 : from - position)
  if (ended) return
  if (position > from && reopenable.has(mark.place.key)) return wishes.forward(mark.place)
  void follow()
}
