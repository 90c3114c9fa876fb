import { inject, type InjectionKey, onScopeDispose, type Ref, ref, shallowRef } from 'vue'
import { offered, stack, top } from './stack'
import type { Entry, Listener, Offered, Parameters } from './types'

export interface Page<P> {
  /** What the page was opened with: texts, as they were given. */
  readonly parameters: Readonly<Partial<Record<keyof P & string, string>> & Parameters>
  /** Replaces the title of the title bar. */
  title: string
  readonly closed: boolean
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
  /** A timer that ends with the page. */
  later(milliseconds: number, action: () => void): () => void
  /** Settles when the page is the one in front: a question that it asks then belongs to it. */
  inFront(): Promise<void>
  /** What the page below offers. Take it before you go back. */
  below<T>(): Offered<T> | undefined
  scrollTo(target: number | string, smooth?: boolean): void
}

/** What the frame of a page keeps for it. */
export interface Frame {
  entry: Entry
  title: Ref<string | undefined>
  body: Ref<HTMLElement | undefined>
  foot: Ref<HTMLElement | undefined>
}

export const frameKey: InjectionKey<Frame> = Symbol('frame')

export function newFrame(entry: Entry): Frame {
  return { entry, title: ref(), body: shallowRef(), foot: shallowRef() }
}

/** What a part of the page listens to ends with that part, which may go before the page does. */
function listen<L>(listeners: Set<L>, listener: L): () => void {
  const end = () => void listeners.delete(listener)
  listeners.add(listener)
  onScopeDispose(end, true)
  return end
}

/** The page that a component stands on; for `setup` only. */
export function usePage<P = Record<string, string>>(): Page<P> {
  const frame = inject(frameKey)
  if (!frame) throw new Error('usePage() is for components on a page')
  const { entry, title, body } = frame
  const { life } = entry
  let closed = false
  life.close.add(() => (closed = true))

  return {
    parameters: entry.parameters as Page<P>['parameters'],
    get title() {
      return title.value ?? entry.window.title ?? ''
    },
    set title(text) {
      title.value = text
    },
    get closed() {
      return closed
    },
    onShow: listener => void listen(life.show, listener),
    onHide: listener => void listen(life.hide, listener),
    onClose: listener => void listen(life.close, listener),
    onPullDown: listener => void listen(life.pullDown, listener),
    onReachBottom: listener => void listen(life.reachBottom, listener),
    onScroll: listener => void listen(life.scroll, listener),
    onLeave: ask => listen(life.leave, ask),
    later(milliseconds, action) {
      const timer = setTimeout(() => {
        cancel()
        action()
      }, milliseconds)
      const cancel = () => {
        clearTimeout(timer)
        life.close.delete(cancel)
      }
      life.close.add(cancel)
      return cancel
    },
    inFront() {
      if (top.value === entry) return Promise.resolve()
      return new Promise(settled => {
        const listener = () => {
          life.show.delete(listener)
          settled()
        }
        life.show.add(listener)
      })
    },
    below<T>() {
      const index = stack.value.indexOf(entry)
      return index > 0 ? offered<T>(stack.value[index - 1]!.exposed.value) : undefined
    },
    scrollTo(target, smooth = true) {
      const behavior = smooth ? 'smooth' : 'instant'
      if (typeof target === 'number') return body.value?.scrollTo({ top: target, behavior })
      body.value?.querySelector(target)?.scrollIntoView({ behavior, block: 'nearest', inline: 'center' })
    },
  }
}
