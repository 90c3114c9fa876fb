import type { Component, ShallowRef } from 'vue'

/** How a page stands in the window. What is absent is the framework's own behaviour. */
export interface PageWindow {
  title?: string
  /** A tab page: reached by switching, and the system's back leaves the app there. */
  tab?: boolean
  /** No title bar: the page draws whatever header it has. */
  ownHeader?: boolean
  pullDown?: boolean
  /** Pixels before the end of the content at which the next rows are asked for. */
  reachBottom?: number
  /** The title bar lies transparent over the page until the page scrolls. */
  fadingBar?: boolean
  /** The page does not scroll as a whole. */
  fixed?: boolean
  bounce?: boolean
  bar?: string
  /** Of the title, and of the phone's own signs above it. */
  barText?: 'white' | 'black'
  ground?: string
}

/** The app lists its routes here (by declaration merging), so that a wrong one does not compile. */
// eslint-disable-next-line @typescript-eslint/no-empty-object-type
export interface Routes {}

export type Route = keyof Routes extends never ? string : Extract<keyof Routes, string>

/** What a page is opened with, as it reads it. */
export type Parameters = Record<string, string>

/**
 * What a caller gives: texts, numbers and flags as they are, records and lists as JSON text.
 * Nothing (`undefined`, `null`) is left out.
 */
export type Given = Record<string, unknown>

export interface MoveOptions {
  animated?: boolean
}

/** What a page offers to others: whatever it exposes. Nothing of it can be relied on. */
export type Offered<T> = Partial<T>

export interface PageOnStack<T = Record<string, unknown>> {
  route: Route
  /** Absent until the page has been drawn. */
  page: Offered<T> | undefined
}

export interface Place {
  key: number
  route: Route
  parameters: Parameters
}

export interface Entry extends Place {
  window: PageWindow
  component: ShallowRef<Component | undefined>
  exposed: ShallowRef<Record<string, unknown> | null>
  life: PageLife
  motion: ShallowRef<'' | 'enter' | 'leave' | 'under'>
  /** Its code did not come, or it failed while it was built. */
  failed: ShallowRef<boolean>
}

export type Listener = () => unknown

/** What a page hears about itself. */
export interface PageLife {
  ready: Set<Listener>
  show: Set<Listener>
  hide: Set<Listener>
  close: Set<Listener>
  pullDown: Set<Listener>
  reachBottom: Set<Listener>
  scroll: Set<(top: number) => void>
  /** Asked before the page is left by the header's arrow or the system's back; `false` stays. */
  leave: Set<() => boolean | Promise<boolean>>
  /** Whether something would be lost with the page; asks nobody. */
  unsent: Set<() => boolean>
}
