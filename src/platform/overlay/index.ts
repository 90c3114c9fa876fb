import { computed, shallowRef } from 'vue'

/** What lies over all pages: short messages, the waiting cover, questions and choices. */

export interface ToastOptions {
  icon?: 'success' | 'error'
  milliseconds?: number
  /** Taps on the page below are swallowed while the toast stands. */
  mask?: boolean
}

export interface Question {
  title?: string
  content: string
  confirm?: string
  /** `false`: there is nothing to choose, only to confirm. */
  cancel?: string | false
}

interface Cover {
  text: string
  mask: boolean
}

interface Asked<T, A> {
  /** Tells it from the one before, which may still be fading away. */
  number: number
  question: T
  answer(answer: A): void
}

export const shownToast = shallowRef<{ text: string } & ToastOptions>()
const covers = shallowRef<Cover[]>([])
export const cover = computed(() => {
  const newest = covers.value.at(-1)
  return newest && { text: newest.text, mask: covers.value.some(other => other.mask) }
})
export const questions = shallowRef<Asked<Question, boolean>[]>([])
export const choices = shallowRef<Asked<{ items: string[]; title?: string }, number>[]>([])

let toastTimer: ReturnType<typeof setTimeout> | undefined

/** One at a time, the newest wins; it outlives the page that raised it. */
export function toast(text: string | undefined, options: ToastOptions = {}): void {
  if (!text) return
  clearTimeout(toastTimer)
  shownToast.value = { text, ...options }
  toastTimer = setTimeout(() => (shownToast.value = undefined), options.milliseconds ?? 1500)
}

/** Covers the screen until the returned function is called; it is free when the last opener is done. */
export function showLoading(text = '', mask = true): () => void {
  const mine: Cover = { text, mask }
  covers.value = [...covers.value, mine]
  return () => {
    covers.value = covers.value.filter(other => other !== mine)
  }
}

/** Questions wait for each other. `true` when confirmed. */
export function ask(question: Question): Promise<boolean> {
  return queue(questions, question)
}

/** A list to choose from, rising from below. Gives the position, −1 when it was dismissed. */
export function choose(items: string[], title?: string): Promise<number> {
  return queue(choices, { items, title })
}

let asked = 0

function queue<T, A>(waiting: { value: Asked<T, A>[] }, question: T): Promise<A> {
  return new Promise(settled => {
    const mine: Asked<T, A> = {
      number: ++asked,
      question,
      answer(answer) {
        if (!waiting.value.includes(mine)) return
        waiting.value = waiting.value.filter(other => other !== mine)
        settled(answer)
      },
    }
    waiting.value = [...waiting.value, mine]
  })
}

/** Longer than the pauses after which a page opens by itself: the next of a walk, or one left for later. */
const moment = 800

/** Settles when nothing has lain over the pages for a moment, in which the last answer could lead elsewhere. */
export async function quiet(): Promise<void> {
  const isFree = () => ![questions, choices, covers].some(({ value }) => value.length)
  let wasFree: boolean
  do {
    wasFree = isFree()
    await new Promise(passed => setTimeout(passed, moment))
  } while (!wasFree || !isFree())
}

/** The system's back closes what lies on top, as a refusal. */
export function dismissTop(): boolean {
  const choice = choices.value[0]
  if (choice) {
    choice.answer(-1)
    return true
  }
  const question = questions.value[0]
  question?.answer(false)
  return Boolean(question)
}
