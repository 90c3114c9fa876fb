import { inject, type InjectionKey } from 'vue'
import { type Page, usePage } from '@/platform/screen'

/** What scrolls around a component: the page as a whole, or an area in it. */
export type Scroller = Pick<Page<object>, 'scrollTo'>

export const scrollerKey: InjectionKey<Scroller> = Symbol('scroller')

/** For `setup` only. */
export function useScroller(): Scroller {
  return inject(scrollerKey, usePage, true)
}
