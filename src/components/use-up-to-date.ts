import { onScopeDispose } from 'vue'
import { type Page, usePage } from '@/platform/screen'

/**
 * What pages show of the service. A write that was refused or lost, or that ended after its page was left,
 * says that they may show something old: those in front ask anew at once, the others when they are seen.
 */
interface Source {
  page: Page
  load(): unknown
  /** Something has been asked at all. */
  begun: boolean
  old: boolean
}

const sources = new Set<Source>()

export function bringUpToDate(): void {
  for (const source of sources) {
    source.old = source.begun
    if (source.old && !source.page.covered) void source.load()
  }
}

/** For the loaders of the kit: `begin` is called by each `load`, whoever has asked for it. */
export function useUpToDate(load: () => unknown) {
  const page = usePage()
  const source: Source = { page, load, begun: false, old: false }
  sources.add(source)
  onScopeDispose(() => sources.delete(source))
  // The page may be about to ask by itself.
  page.onShow(() => queueMicrotask(() => source.old && load()))
  return {
    begin: () => void Object.assign(source, { begun: true, old: false }),
    /** What came is not what is wanted: the user was signed out meanwhile. */
    again: () => void (source.old = true),
  }
}
