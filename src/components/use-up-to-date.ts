import { onScopeDispose, watch } from 'vue'
import { today } from '@/common/utils/dates'
import { type Page, usePage } from '@/platform/screen'

/**
 * What pages show of the service. A write that was refused or lost, or that ended after its page was left,
 * says that they may show something old, as does a new day: those in front ask anew at once, the others when they
 * are seen.
 */
interface Source {
  page: Page
  load(): unknown
  /** When it was last asked, if it was at all. */
  asked?: number
  old: boolean
}

const sources = new Set<Source>()

/** `since`: what was asked for later is up to date. */
export function bringUpToDate(since = Infinity): void {
  for (const source of sources) {
    source.old ||= source.asked !== undefined && source.asked < since
    if (source.old && !source.page.covered) void source.load()
  }
}

/** What was asked for so far is old, for the time has gone on. Pages do so before they ask anew: `usePresent`. */
export function outdate(): void {
  for (const source of sources) source.old ||= source.asked !== undefined
  queueMicrotask(() => bringUpToDate(0))
}

watch(today, outdate, { flush: 'sync' })

/** For the loaders of the kit: `begin` is called by each `load`, whoever has asked for it. */
export function useUpToDate(load: () => unknown) {
  const page = usePage()
  const source: Source = { page, load, old: false }
  sources.add(source)
  onScopeDispose(() => sources.delete(source))
  // The page may be about to ask by itself.
  page.onShow(() => queueMicrotask(() => source.old && load()))
  return {
    begin: () => void Object.assign(source, { asked: performance.now(), old: false }),
    /** What came is not what is wanted: the user was signed out meanwhile. */
    again: () => void (source.old = true),
  }
}
