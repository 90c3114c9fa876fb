/**
 * Time that a test need not spend. Both functions run in the page: the first before the app starts, the
 * second when a tap has to wait.
 */

interface Timer {
  due: number
  run(): void
  /** Under which number the browser knows it now. */
  native: number
}

declare global {
  interface Window {
    /** Lets the time pass until the next timer of the app; nothing where a test holds the clock itself. */
    passTime?(): Promise<void>
    answersUnderWay: number
    taps: number
  }
}

export function spareTime(): void {
  // Whoever taps with care has rested their thumb before each tap.
  const animate = Element.prototype.animate
  Element.prototype.animate = function (...given) {
    const animation = animate.apply(this, given)
    // Long ago, also by the clock of a test that sets one.
    if (this.id === 'resting-thumb' || animation.id === 'moved-rows') animation.startTime = -1_000_000
    return animation
  }

  // What fades away is gone, and can't be taken for what comes after it.
  const still = new CSSStyleSheet()
  still.replaceSync(`
    [class*='-enter-active'], [class*='-leave-active'] { transition: none !important; animation: none !important }
    [class*='-leave-active'] { display: none !important }
  `)
  document.adoptedStyleSheets.push(still)

  // Somebody who always has something to do leaves no idle moment in which pages are fetched beforehand.
  window.requestIdleCallback = () => 0

  const start = window.setTimeout.bind(window)
  const stop = window.clearTimeout.bind(window)

  window.taps = 0
  window.addEventListener('pointerdown', () => window.taps++, true)

  window.answersUnderWay = 0
  const answered = () => void start(() => window.answersUnderWay--)
  const ask = window.fetch
  window.fetch = (...given) => {
    window.answersUnderWay++
    const answer = ask(...given)
    // The head comes first; what the app asks next depends on the rest.
    void answer
      .then(whole => whole.clone().blob())
      .catch(() => undefined)
      .then(answered)
    return answer
  }
  const upload = XMLHttpRequest.prototype.send
  XMLHttpRequest.prototype.send = function (...given) {
    window.answersUnderWay++
    this.addEventListener('loadend', answered)
    upload.apply(this, given)
  }

  const timers = new Map<number, Timer>()
  let passed = 0
  // A test may put a clock of its own over all this later.
  const since = performance.now.bind(performance)
  const now = () => since() + passed

  function setTimer(handler: TimerHandler, wait = 0, ...given: unknown[]): number {
    if (typeof handler !== 'function') return start(handler, wait)
    const run = () => {
      timers.delete(id)
      handler(...given)
    }
    const id = start(run, wait)
    timers.set(id, { due: now() + wait, run, native: id })
    return id
  }
  window.setTimeout = setTimer as typeof window.setTimeout
  window.clearTimeout = id => {
    stop(timers.get(Number(id))?.native ?? id)
    timers.delete(Number(id))
  }

  window.passTime = async () => {
    if (window.setTimeout !== (setTimer as unknown)) return
    passed += Math.max(0, Math.min(...[...timers.values()].map(({ due }) => due - now())))
    for (const timer of timers.values()) {
      stop(timer.native)
      timer.native = start(timer.run, timer.due - now())
    }
    await new Promise(done => start(done, 1))
  }
}

/**
 * Whoever wants to tap has read the message that lies over the place, unless an answer is still under
 * way. What the tap itself has raised is yet to be read: `before` is what this gave before the tap.
 */
export async function readMessage([place]: Element[], before?: number): Promise<number> {
  const message = () => {
    const { x, y, width, height } = place!.getBoundingClientRect()
    const above = document.elementFromPoint(x + width / 2, y + height / 2)
    const found = above?.closest('.cover.mask[role=alert], .push-banner')
    return found?.contains(place!) ? undefined : found
  }
  const mayPass = () => place && window.taps === (before ?? window.taps) && !window.answersUnderWay
  for (let steps = 0; mayPass() && message() && steps < 50; steps++) await window.passTime?.()
  return window.taps
}
