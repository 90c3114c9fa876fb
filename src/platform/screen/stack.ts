import { computed, type Component, markRaw, shallowRef, watch } from 'vue'
import { onBackground, onForeground } from '../foreground'
import { holdTaps, tapsHeld } from '../taps'
import { readAddress, readHash, resolve, toParameters } from './address'
import { follow, followStack, forgetClosed, leaveTrail, mayReopen, reloadWith } from './trail'
import type {
  Entry,
  Given,
  MoveOptions,
  Offered,
  PageLife,
  PageOnStack,
  PageWindow,
  Parameters,
  Place,
  Route,
} from './types'

export interface ScreenSetup {
  pages: Record<string, PageWindow>
  /** The page's code, by route; a route without it can't be opened yet. */
  code: Record<string, () => Promise<{ default: Component }>>
  /** Where the header's arrow of a lone page leads. */
  home: Route
  /** Lead to home, and stand there alone: no address opens them. */
  entrances?: Route[]
  /** Who is signed in: nobody else finds the pages again. */
  user?(): string
  /** Said to the user when a page can't be opened. */
  missing(route: string, reason: 'unknown' | 'unbuilt' | 'failed'): void
  /** Covers the screen while a page's code is on its way for longer than a moment. */
  waiting(): () => void
  /** A page that was asked for by its address has to wait until somebody has signed in. */
  postpone(address: `/${Route}`, given: Given): void
  /** Asks the user whether what is unsent may be lost, since the app is loaded anew or left, or a tab page opened. */
  mayLose(by: 'reload' | 'tab' | 'leave'): Promise<boolean>
  leaveApp(): void
}

interface Layer {
  close(): void
  isInSight(): boolean
}

const slide = 260
const moment = 250

let setup: ScreenSetup
let painted = Promise.resolve()
let nextKey = Date.now()
const loaded = new Map<string, Component>()
const loading = new Map<string, Promise<Component | undefined>>()
/** Routes whose code did not come, in this run of the app. */
const lost = new Set<string>()
const keptTabs = new Map<string, Entry>()
let relaunches = 0
/** The last back was held, with a word about why. */
let held = false

export const stack = shallowRef<Entry[]>([])
/** What was open when `interrupt` came: the stack, and the tab pages kept alive. */
const waiting = shallowRef<{ pages: Entry[]; tabs: Entry[] }>()
/** Everything in the document: the stack, tab pages kept alive, pages that are just leaving. */
export const drawn = shallowRef<Entry[]>([])
export const top = computed(() => stack.value.at(-1))
/** What lies over the pages, from the bottom. */
const layers = shallowRef<Layer[]>([])
/** What the system's back closes before it leaves the page in front. */
export const uppermost = computed(() => layers.value.findLast(({ isInSight }) => isInSight()))

export function depthOf(entry: Entry): number {
  const depth = stack.value.indexOf(entry)
  return depth < 0 && entry.motion.value === 'leave' ? stack.value.length : depth
}

// Moves

/** Puts a page on top. Ends when it shows: `false` when it can't be opened and all stays as it was. */
export function open(route: `/${Route}`, given?: Given, options?: MoveOptions): Promise<boolean> {
  return openRoute(route.slice(1), toParameters(given), options)
}

export function replace(route: `/${Route}`, given?: Given, options?: MoveOptions): Promise<boolean> {
  return move(route.slice(1), toParameters(given), options, (entry, pages) => {
    const replaced = pages.at(-1)
    if (replaced) keptTabs.delete(replaced.route)
    return [...pages.slice(0, -1), entry]
  })
}

/** Closes every page, tab pages too, and opens this one. */
export function relaunch(route: `/${Route}`, given?: Given): Promise<boolean> {
  return alone(route.slice(1), toParameters(given))
}

/**
 * Puts a page alone in front. What is open waits behind it, with all that is in it, and takes part in
 * nothing, whatever is opened meanwhile: until `resume` or `dismiss`.
 */
export function interrupt(route: `/${Route}`): Promise<boolean> {
  return alone(route.slice(1), {}, true)
}

export function pagesWait(): boolean {
  return waiting.value !== undefined
}

export function waits(entry: Entry): boolean {
  const { pages = [], tabs = [] } = waiting.value ?? {}
  return pages.includes(entry) || tabs.includes(entry)
}

/** The waiting pages are back as they were. The tab page in front takes the place of its former self. */
export async function resume(): Promise<void> {
  const { pages = [], tabs = [] } = waiting.value ?? {}
  const here = top.value
  waiting.value = undefined
  // Nothing waits when the interruption came before the first page.
  if (!pages.length || !here) return
  for (const tab of tabs) {
    const newer = keptTabs.get(tab.route)
    if (newer === here) close(tab, 'gone')
    else {
      if (newer) close(newer, 'gone')
      keptTabs.set(tab.route, tab)
    }
  }
  await arrange(
    pages.map(page => (page.route === here.route ? here : page)),
    false,
  )
}

/** Closes the pages that wait: nobody is coming back to them. */
export function dismiss(): void {
  const { pages = [], tabs = [] } = waiting.value ?? {}
  waiting.value = undefined
  for (const page of new Set([...pages, ...tabs])) close(page, 'gone')
}

/** Shows a tab page and closes every page that is none. */
export async function switchTab(route: `/${Route}`): Promise<boolean> {
  const name = route.slice(1)
  if (!setup.pages[name]?.tab) return false
  const from = top.value
  const place = newPlace(name)
  const component = loaded.get(name) ?? (await code(name, () => [place]))
  if (!component || top.value !== from) return false
  const entry = keptTabs.get(name) ?? create(place)
  entry.component.value = component
  forgetClosed()
  return arrange([entry], false)
}

/** Ends when the page below shows. Stops at the first page. */
export async function back(count = 1, options?: MoveOptions): Promise<void> {
  const pages = stack.value
  const rest = Math.max(1, pages.length - count)
  if (rest === pages.length) return
  mayReopen(pages.slice(rest).map(entry => entry.key))
  await arrange(pages.slice(0, rest), options?.animated ?? true)
}

/** Brings the page at this place of the stack to the front, over those that covered it. */
export function bringToFront(place: number): Promise<boolean> {
  const entry = stack.value[place]!
  return arrange([...stack.value.filter(other => other !== entry), entry], true)
}

/**
 * Opens an address that somebody else wrote (menu, to-do item, push, stored for later), relative to
 * the top page when it has no "/" in front. `given` joins what the address holds.
 */
export async function goTo(address: string, given?: Given, options?: MoveOptions): Promise<boolean> {
  const { target, parameters } = readAddress(address)
  const route = resolve(target, top.value?.route ?? '')
  return goToRoute(route, { ...parameters, ...toParameters(given) }, options)
}

/** Tab pages are switched to; whoever has something unsent on a page that would be closed is asked. */
async function goToRoute(route: string, parameters: Parameters, options?: MoveOptions): Promise<boolean> {
  if (!setup.pages[route]?.tab) return openRoute(route, parameters, options)
  const closing = stack.value.filter(({ window }) => !window.tab)
  return (!holdUnsent(closing) || (await setup.mayLose('tab'))) && switchTab(`/${route as Route}`)
}

/** Fetches the code of pages that are likely to be opened, when there is nothing else to do. */
export function preload(routes: string[]): void {
  const idle = window.requestIdleCallback ?? ((run: () => void) => setTimeout(run, 200))
  const [next, ...rest] = routes.filter(route => setup.code[route] && !loaded.has(route))
  if (!next) return
  idle(() => {
    void fetchCode(next).then(component => component && preload(rest))
  })
}

/**
 * Settles when the page that is just opening is on the screen. What it starts behind the scenes may
 * wait for that: sending one request costs a plain phone half a frame.
 */
export function pagePainted(): Promise<void> {
  return painted
}

// The stack, for those who look at it

export function pages<T = Record<string, unknown>>(): PageOnStack<T>[] {
  return stack.value.map(({ route, exposed }) => ({ route, page: offered<T>(exposed.value) }))
}

export function offered<T>(exposed: Record<string, unknown> | null): Offered<T> | undefined {
  return (exposed as Offered<T> | null) ?? undefined
}

// Leaving by the user's hand

/**
 * For what lies over the pages (a dialog, a panel): the system's back closes it before it leaves the page, until
 * the returned function is called. It is in sight as long as the page is that it was opened on.
 */
export function takeSystemBack(close: () => void, isInSight = isFront(top.value)): () => void {
  const layer = { close, isInSight }
  layers.value = [...layers.value, layer]
  return () => void (layers.value = layers.value.filter(other => other !== layer))
}

const isFront = (page: Entry | undefined) => () => page === top.value

/** The phone's back key. */
export async function systemBack(): Promise<void> {
  if (!(await mayLeave())) return
  if (stack.value.length > 1) return back()
  setup.leaveApp()
}

/** The arrow in a page's header: it leads home from a page that stands alone. */
export async function headerBack(): Promise<void> {
  if (await mayLeave()) await backOrHome()
}

export async function backOrHome(count?: number, options?: MoveOptions): Promise<void> {
  if (stack.value.length > 1) return back(count, options)
  if (top.value?.route !== setup.home) await relaunch(`/${setup.home}`)
}

/** For buttons that lead away from what the user may still be writing: asks as their going back does. */
export async function mayLeave(): Promise<boolean> {
  if (uppermost.value) {
    uppermost.value.close()
    return false
  }
  // Two presses in one breath are one: nobody has read yet why the first was held.
  if (held && tapsHeld()) return false
  held = !(await agreesToLeave(top.value))
  if (held) holdTaps()
  return !held
}

async function agreesToLeave(page: Entry | undefined): Promise<boolean> {
  for (const ask of [...(page?.life.leave ?? [])].reverse()) {
    if (!(await ask())) return false
  }
  if (stack.value.length === 1 && !(await mayEnd())) return false
  // The answer to a question that took its time may have moved the page already.
  return top.value === page
}

/** For buttons that end the app, on whichever page. */
export async function endApp(): Promise<void> {
  if (await mayEnd()) setup.leaveApp()
}

const mayEnd = async () => !endsUnsent() || setup.mayLose('leave')

/** Whether leaving the app would lose what is half written on the pages that wait. */
const endsUnsent = () => holdUnsent(waiting.value?.pages ?? [])

// Start

export async function startScreen(given: ScreenSetup, first: Route): Promise<void> {
  setup = given
  let hash = ''
  const before: Place[] = followStack({
    // Until the first page is there, another reload brings back the same ones.
    stack: () => (top.value ? stack.value : before),
    user: () => setup.user?.(),
    covered: () => uppermost.value !== undefined || endsUnsent(),
    back: count => void userWentBack(count),
    forward: place => void openRoute(place.route, place.parameters),
    typed(another) {
      if (top.value) void openTyped(another).then(follow)
      // Whoever can't wait for the first page means the last address.
      else hash = another
    },
  })
  watch(uppermost, () => void nextPaint().then(follow))
  onForeground(() => run(top.value?.life.show))
  onBackground(() => run(top.value?.life.hide))
  const isBack = before.length > 0 && sameStart(before[0]!.route, first)
  if (!isBack) hash = location.hash
  await (isBack ? restore(before) : alone(first, {}))
  const asked = readHash(hash).target.slice(1)
  if (setup.pages[asked] && asked !== setup.home) await openTyped(hash)
}

function sameStart(route: Route, first: Route): boolean {
  return route === first || (first === setup.home && Boolean(setup.pages[route]?.tab))
}

/** Only the top page is drawn again; those below when the user comes back to them. */
async function restore(places: Place[]): Promise<void> {
  const present = places.filter(place => setup.code[place.route])
  await code(present.at(-1)!.route, () => places)
  await arrange(present.map(create), false)
}

async function openTyped(hash: string): Promise<void> {
  const { target, parameters } = readHash(hash)
  const route = target.slice(1) as Route
  const { entrances = [] } = setup
  if (entrances.includes(route)) return
  const isIn = top.value && !entrances.includes(stack.value[0]!.route)
  // The sign-in may also end before the page is there.
  if (isIn && ((await goToRoute(route, parameters, { animated: false })) || !pagesWait())) return
  setup.postpone(`/${route}`, parameters)
}

async function userWentBack(count: number): Promise<void> {
  const may = await mayLeave()
  // Nobody has asked the pages below: a long way back ends at the first that holds something unsent.
  const below = stack.value.slice(0, -1)
  const unsent = below.findLastIndex(entry => holdUnsent([entry]))
  if (may && count) await back(Math.min(count, below.length - unsent))
  // Out of the app, as from any first page.
  else if (may && !leaveTrail()) setup.leaveApp()
  follow()
}

// The work behind the moves

function openRoute(route: string, parameters: Parameters, options?: MoveOptions): Promise<boolean> {
  return move(route, parameters, options, (entry, pages) => [...pages, entry])
}

async function alone(route: string, parameters: Parameters, othersWait = false): Promise<boolean> {
  const mine = ++relaunches
  const place = newPlace(route, parameters)
  const component = await code(route, () => [place])
  // The first page stands there in any case, if only to say that it did not come.
  if (mine !== relaunches || (!component && top.value)) return false
  const entry = create(place)
  const tabs = [...keptTabs.values()]
  keptTabs.clear()
  forgetClosed()
  // Those that wait already are still waited for.
  if (othersWait) waiting.value ??= { pages: stack.value, tabs }
  for (const tab of tabs) if (!stack.value.includes(tab) && !waits(tab)) close(tab, 'gone')
  return arrange([entry], false)
}

async function move(
  route: string,
  parameters: Parameters,
  options: MoveOptions | undefined,
  place: <P extends Place>(entry: P, pages: P[]) => P[],
): Promise<boolean> {
  if (setup.pages[route]?.tab) return false
  const from = top.value
  const coming = newPlace(route, parameters)
  const component = loaded.get(route) ?? (await code(route, () => place(coming, stack.value)))
  if (!component) return false
  // The user has gone elsewhere while its code was on the way; or a first tap has opened it.
  if (top.value !== from) return top.value?.route === route
  return arrange(place(create(coming), stack.value), options?.animated ?? true)
}

/** `then`: the pages that are wanted, should the app have to be loaded anew for this one. */
export async function code(route: string, then: () => Place[]): Promise<Component | undefined> {
  const known = loaded.get(route)
  if (known) return known
  if (!setup.code[route]) {
    setup.missing(route, setup.pages[route] ? 'unbuilt' : 'unknown')
    return undefined
  }
  let uncover: (() => void) | undefined
  // At the start there is nothing to cover yet.
  const timer = setTimeout(() => (uncover = top.value && setup.waiting()), moment)
  const component = await fetchCode(route)
  clearTimeout(timer)
  uncover?.()
  if (component) return component
  const again = lost.has(route)
  lost.add(route)
  if (!again || !(await loadAnew(then))) setup.missing(route, 'failed')
  return undefined
}

/**
 * For code that has failed a second time: many browsers remember a module that did not come, and ask for it no
 * more until the page is loaded anew. The pages come back by themselves, but not what is written there.
 */
export async function loadAnew(then = (): Place[] => stack.value): Promise<boolean> {
  const server = await fetch(location.href, { method: 'HEAD', cache: 'no-store' }).catch(() => undefined)
  if (!server?.ok) return false
  if ((holdUnsent(drawn.value) || pagesWait()) && !(await setup.mayLose('reload'))) return false
  reloadWith(then())
  return true
}

export function holdUnsent(entries: Entry[]): boolean {
  return entries.some(({ life }) => [...life.unsent].some(is => is()))
}

function fetchCode(route: string): Promise<Component | undefined> {
  const running = loading.get(route)
  if (running) return running
  const fetching = setup.code[route]!()
    .then(module => {
      const component = markRaw(module.default)
      loaded.set(route, component)
      return component
    })
    .catch(() => undefined)
    .finally(() => loading.delete(route))
  loading.set(route, fetching)
  return fetching
}

export function newPlace(route: string, parameters: Parameters = {}): Place {
  return { key: nextKey++, route: route as Route, parameters }
}

function create(place: Place): Entry {
  return markRaw({
    ...place,
    window: setup.pages[place.route]!,
    component: shallowRef(loaded.get(place.route)),
    exposed: shallowRef<Record<string, unknown> | null>(null),
    life: newLife(),
    motion: shallowRef(''),
    failed: shallowRef(lost.has(place.route) && !loaded.has(place.route)),
  } satisfies Entry)
}

function newLife(): PageLife {
  return {
    ready: new Set(),
    show: new Set(),
    hide: new Set(),
    close: new Set(),
    pullDown: new Set(),
    reachBottom: new Set(),
    scroll: new Set(),
    leave: new Set(),
    unsent: new Set(),
  }
}

async function arrange(next: Entry[], animated: boolean): Promise<boolean> {
  const before = stack.value
  const from = before.at(-1)
  const to = next.at(-1)!
  const coming = !drawn.value.includes(to)
  const moving = animated && !matchMedia('(prefers-reduced-motion: reduce)').matches
  if (to.window.tab && next.length === 1) keptTabs.set(to.route, to)
  if (coming) drawn.value = [...drawn.value, to]
  if (moving && from && next.length >= before.length) to.motion.value = 'enter'
  stack.value = next
  if (from && from !== to) letGo()
  painted = nextPaint()
  // The browser takes its time for an entry: the page comes first.
  void painted.then(follow)
  if (from && from !== to) run(from.life.hide)
  for (const entry of before) {
    if (next.includes(entry) || keptTabs.get(entry.route) === entry || waits(entry)) continue
    const seen = moving && entry === from
    close(entry, !seen ? 'gone' : next.length < before.length ? 'leave' : 'under')
  }
  if (!coming) {
    if (from !== to) run(to.life.show)
    return true
  }
  const drawnNow = new Promise<void>(ready => to.life.ready.add(ready))
  // Only its user tries again what has just failed: that may load the app anew, without end.
  if (!to.component.value && (to.failed.value || !(await load(to)))) return false
  await drawnNow
  await painted
  return true
}

/** Draws a page whose code has not come yet, or which has failed before. */
export async function load(entry: Entry): Promise<boolean> {
  entry.component.value ??= await code(entry.route, () => stack.value)
  entry.failed.value = !entry.component.value
  return !entry.failed.value
}

/** No tap and no key reaches what the page in front was until now. */
function letGo(): void {
  holdTaps()
  ;(document.activeElement as HTMLElement | null)?.blur()
}

/** A window that is out of sight paints nothing and does not hold anybody up. */
function nextPaint(): Promise<void> {
  return new Promise(done => {
    const timer = setTimeout(done, moment)
    requestAnimationFrame(() => {
      clearTimeout(timer)
      setTimeout(done)
    })
  })
}

/** A page that was in sight stays drawn while it slides away, or while another covers it. */
function close(entry: Entry, motion: 'gone' | 'leave' | 'under'): void {
  run(entry.life.close)
  if (motion === 'gone') return remove(entry)
  entry.motion.value = motion
  setTimeout(() => remove(entry), slide)
}

function remove(entry: Entry): void {
  drawn.value = drawn.value.filter(other => other !== entry)
}

/** One page's mistake must not keep the others from moving. */
export function run(listeners: Set<() => unknown> | undefined): void {
  for (const listener of [...(listeners ?? [])]) {
    try {
      listener()
    } catch (problem) {
      reportError(problem)
    }
  }
}
