import { computed, type ShallowRef, shallowRef, watch } from 'vue'
import { takeSystemBack, top, uppermost } from '../screen/stack'
import type { Entry } from '../screen/types'
import { holdTaps } from '../taps'

/**
 * What lies over the pages: short messages, the waiting cover, questions and choices. Covers and
 * questions belong to the page in front when they are raised: another page that covers it hides them,
 * and they end with it.
 */

interface ToastOptions {
  icon?: 'success' | 'error'
  milliseconds?: number
  /** Taps on the page below are swallowed while the toast stands. */
  mask?: boolean
  /** It is about the page in front, and of no use on another one. */
  ofPage?: boolean
}

export interface Question {
  title?: string
  content: string
  confirm?: string
  /** What it confirms can't be taken back: its word says so by its colour. */
  grave?: boolean
  /** `false`: there is nothing to choose, only to confirm. */
  cancel?: string | false
  /** Asked by the app itself: it stays whichever page comes and goes. */
  ofApp?: boolean
}

interface Choice {
  title?: string
  items: string[]
}

interface Raised {
  page: Entry | undefined
}

interface Cover extends Raised {
  text: string
  mask: boolean
}

interface Asked extends Raised {
  /** Tells it from the one before, which may still be fading away. */
  number: number
  question?: Question
  choice?: Choice
  answer(position: number): void
}

const newestToast = shallowRef<Raised & { text: string } & ToastOptions>()
const covers = shallowRef<Cover[]>([])
const questions = shallowRef<Asked[]>([])

export const shownToast = computed(() =>
  newestToast.value && isInSight(newestToast.value) ? newestToast.value : undefined,
)
export const cover = computed(() => {
  const shown = covers.value.filter(isInSight)
  const newest = shown.at(-1)
  return newest && { text: newest.text, mask: shown.some(({ mask }) => mask) }
})
/** Questions wait for each other. */
export const asked = computed(() => questions.value.find(isInSight))

// One tap answers one question, and only one that could be read.
watch(asked, holdTaps, { flush: 'sync' })

function isInSight({ page }: Raised): boolean {
  return !page || page === top.value
}

/** Ends with its page, or when the returned function is called, which tells whether it was still in sight. */
function raise<T extends Raised>(raised: ShallowRef<T[]>, one: T, ended?: () => void): () => boolean {
  const end = () => {
    const shown = raised.value.includes(one) && isInSight(one)
    raised.value = raised.value.filter(other => other !== one)
    one.page?.life.close.delete(end)
    one.page = undefined
    ended?.()
    return shown
  }
  raised.value = [...raised.value, one]
  one.page?.life.close.add(end)
  return end
}

let toastTimer: ReturnType<typeof setTimeout> | undefined
let toastedAt = 0

/** One at a time, the newest wins; it outlives the page that raised it, unless it is about that page. */
export function toast(text: string | undefined, options: ToastOptions = {}): void {
  if (!text) return
  clearTimeout(toastTimer)
  if (!options.ofPage) toastedAt = performance.now()
  newestToast.value = { text, ...options, page: options.ofPage ? top.value : undefined }
  toastTimer = setTimeout(endToast, options.milliseconds ?? 1500)
}

/** Whether anything was said, warnings before leaving a page aside. */
export const toastedSince = (time: number): boolean => toastedAt >= time

export function endToast(): void {
  newestToast.value = undefined
}

/**
 * Covers the page in front until the returned function is called, or until the user has left it. The
 * page is free when the last opener is done.
 */
export function showLoading(text = '', mask = true): () => boolean {
  return raise(covers, { page: top.value, text, mask })
}

/** Covers the page in front while something is on its way. Taps go through a cover without a `mask`. */
export async function covered<T>(text: string, task: Promise<T>, mask = true): Promise<T> {
  const uncover = showLoading(text, mask)
  try {
    return await task
  } finally {
    uncover()
  }
}

const refused = -1
const confirmed = 0

/** `true` when confirmed. Never settles when the page goes before the user has answered. */
export async function ask(question: Question): Promise<boolean> {
  return (await answerTo({ question, page: question.ofApp ? undefined : top.value })) === confirmed
}

/** A list to choose from, rising from below. Gives the position, −1 when it was dismissed. */
export function choose(items: string[], title?: string): Promise<number> {
  return answerTo({ choice: { items, title }, page: top.value })
}

let count = 0

function answerTo(given: Omit<Asked, 'number' | 'answer'>): Promise<number> {
  return new Promise(settled => {
    const one: Asked = {
      ...given,
      number: ++count,
      answer(position) {
        end()
        settled(position)
      },
    }
    // The system's back is a refusal of the one that can be read.
    const releaseBack = takeSystemBack(
      () => asked.value?.answer(refused),
      () => isInSight(one),
    )
    const end = raise(questions, one, releaseBack)
  })
}

/** Longer than the pauses after which a page opens by itself: the next of a walk, or one left for later. */
const moment = 800

/** Settles when nothing has lain over the pages for a moment, in which the last answer could lead elsewhere. */
export async function quiet(): Promise<void> {
  const isFree = () => !uppermost.value && !cover.value
  let wasFree: boolean
  do {
    wasFree = isFree()
    await new Promise(passed => setTimeout(passed, moment))
  } while (!wasFree || !isFree())
}
