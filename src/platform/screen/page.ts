import { inject, type InjectionKey, onScopeDispose, type Ref, ref, shallowRef } from 'vue'
import { toParameters } from './address'
import {
  backOrHome,
  code,
  goTo,
  holdUnsent,
  newPlace,
  offered,
  open,
  relaunch,
  replace,
  stack,
  switchTab,
  top,
  waits,
} from './stack'
import { rewrite } from './trail'
import type { Entry, Given, Listener, MoveOptions, Offered, Parameters, Route } from './types'

/**
 * A page moves the app through itself, since much of what it does ends later than the user's patience.
 * All settle with whether the move was made.
 *
 * - A page that has gone moves nothing.
 * - One that is covered by another opens nothing: whoever has gone on does not wait for it any more.
 *   But it leaves as soon as the user comes back to it, for what it was there for has been done.
 */
interface PageMoves {
  open(route: `/${Route}`, given?: Given, options?: MoveOptions): Promise<boolean>
  /** Opens an address that somebody else wrote. */
  goTo(address: string, given?: Given, options?: MoveOptions): Promise<boolean>
  /** Home where the page stands alone. */
  back(count?: number, options?: MoveOptions): Promise<boolean>
  replace(route: `/${Route}`, given?: Given, options?: MoveOptions): Promise<boolean>
  relaunch(route: `/${Route}`, given?: Given): Promise<boolean>
  switchTab(route: `/${Route}`): Promise<boolean>
}

export interface Page<P = unknown> extends PageMoves {
  readonly route: Route
  /** What the page was opened with: texts, as they were given. */
  readonly parameters: Readonly<Partial<Record<keyof P & string, string>> & Parameters>
  /** Joins the parameters, which outlive a reload: the id of what was made here, for example. */
  remember(given: Given): void
  /** Replaces the title of the title bar. */
  title: string
  readonly closed: boolean
  /** Another page is in front. The app itself may be away without that. */
  readonly covered: boolean
  /** First shown, shown again after another page, or after the app was away. */
  onShow(listener: Listener): void
  /** Covered by another page, or the app went away. */
  onHide(listener: Listener): void
  onClose(listener: Listener): void
  /** One call a pull; the indicator ends with the promise that the listener returns. */
  onPullDown(listener: Listener): void
  onReachBottom(listener: Listener): void
  onScroll(listener: (top: number) => void): void
  /** Asked when the user wants to leave by arrow, key, swipe or browser; `false` stays. */
  onLeave(ask: () => boolean | Promise<boolean>): () => void
  /** Tells whether something would be lost with the page; it asks nobody. */
  holds(unsent: () => boolean): void
  readonly unsent: boolean
  /** A timer that ends with the page. */
  later(milliseconds: number, action: () => void): () => void
  /** Lets time pass, in which something can be read: none once the page has gone. */
  pause(milliseconds: number): Promise<void>
  /** A `pause` is under way: nothing else is. */
  readonly resting: boolean
  /** `true` as soon as the page is the one in front, `false` when it has gone. */
  inFront(): Promise<boolean>
  /** What the page below offers. Take it before you go back. */
  below<T>(): Offered<T> | undefined
  scrollTo(target: number | string, smooth?: boolean): void
}

/** What the frame of a page keeps for it. */
export interface Frame {
  page: Page
  title: Ref<string | undefined>
  body: Ref<HTMLElement | undefined>
  foot: Ref<HTMLElement | undefined>
}

export const frameKey: InjectionKey<Frame> = Symbol('frame')

export function newFrame(entry: Entry): Frame {
  const title = ref<string>()
  const body = shallowRef<HTMLElement>()
  return { page: newPage(entry, title, body), title, body, foot: shallowRef() }
}

/** The page that a component stands on, the same for all its parts; for `setup` only. */
export function usePage<P = Record<string, string>>(): Page<P> {
  const frame = inject(frameKey)
  if (!frame) throw new Error('usePage() is for components on a page')
  return frame.page as Page<P>
}

/** What a part of the page listens to ends with that part, which may go before the page does. */
function listen<L>(listeners: Set<L>, listener: L): () => void {
  const end = () => void listeners.delete(listener)
  listeners.add(listener)
  onScopeDispose(end, true)
  return end
}

function newPage(entry: Entry, title: Ref<string | undefined>, body: Ref<HTMLElement | undefined>): Page {
  const { life } = entry
  let closed = false
  let pauses = 0
  life.close.add(() => (closed = true))

  function later(milliseconds: number, action: () => void) {
    if (closed) return () => undefined
    const timer = setTimeout(end, milliseconds)
    const cancel = () => {
      clearTimeout(timer)
      life.close.delete(cancel)
      life.show.delete(end)
    }
    function end() {
      // Nobody is there: the moment comes when the page does.
      if (waits(entry)) return void life.show.add(end)
      cancel()
      action()
    }
    life.close.add(cancel)
    return cancel
  }

  return {
    route: entry.route,
    parameters: entry.parameters,
    remember(given) {
      Object.assign(entry.parameters, toParameters(given))
      rewrite(entry.key)
    },
    get title() {
      return title.value ?? entry.window.title ?? ''
    },
    set title(text) {
      title.value = text
    },
    get closed() {
      return closed
    },
    get covered() {
      return !isInFront()
    },
    onShow: listener => void listen(life.show, listener),
    onHide: listener => void listen(life.hide, listener),
    onClose: listener => void listen(life.close, listener),
    onPullDown: listener => void listen(life.pullDown, listener),
    onReachBottom: listener => void listen(life.reachBottom, listener),
    onScroll: listener => void listen(life.scroll, listener),
    onLeave: ask => listen(life.leave, ask),
    holds: unsent => void listen(life.unsent, unsent),
    get unsent() {
      return holdUnsent([entry])
    },
    later,
    async pause(milliseconds) {
      // Whoever has left reads nothing here, and still has to learn how it ends.
      if (closed) return
      pauses++
      await new Promise<void>(passed => {
        later(milliseconds, passed)
        life.close.add(passed)
      })
      pauses--
    },
    get resting() {
      return pauses > 0
    },
    inFront,
    below<T>() {
      const index = stack.value.indexOf(entry)
      return index > 0 ? offered<T>(stack.value[index - 1]!.exposed.value) : undefined
    },
    scrollTo(target, smooth = true) {
      const behavior = smooth ? 'smooth' : 'instant'
      if (typeof target === 'number') return body.value?.scrollTo({ top: target, behavior })
      body.value?.querySelector(target)?.scrollIntoView({ behavior, block: 'nearest', inline: 'center' })
    },

    open: async (...move) => isInFront() && open(...move),
    goTo: async (...move) => isInFront() && goTo(...move),
    back: (...move) => leave(() => backOrHome(...move).then(() => true)),
    replace: (...move) => leave(() => replace(...move)),
    relaunch: (route, given) =>
      leave(async () => {
        // Others may relaunch over whatever is in front; a page only as long as it is that itself.
        const place = newPlace(route.slice(1), toParameters(given))
        const component = await code(place.route, () => [place])
        return Boolean(component) && isInFront() && relaunch(route, given)
      }),
    switchTab: (...move) => leave(() => switchTab(...move)),
  }

  function isInFront(): boolean {
    return !closed && top.value === entry
  }

  /** At once where it can: two moves in a row would else both find the page in front. */
  async function leave(move: () => Promise<boolean>): Promise<boolean> {
    while (!isInFront()) if (!(await inFront())) return false
    return move()
  }

  function inFront(): Promise<boolean> {
    if (closed || isInFront()) return Promise.resolve(!closed)
    return new Promise(settled => {
      const end = () => {
        life.show.delete(end)
        life.close.delete(end)
        settled(!closed)
      }
      life.show.add(end)
      life.close.add(end)
    })
  }
}
