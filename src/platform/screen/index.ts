/**
 * Pages on a stack, as a phone has them. Every page of the app is written against this module.
 *
 * A page knows itself through `usePage()` and moves through itself: `page.open`, `replace`, `relaunch`,
 * `switchTab`, `back`, and `goTo` for an address that somebody else wrote. The same moves without a page
 * are for the app around the pages: its start, its messages, the end of the sign-in. A page offers
 * methods and values to the pages above it with `defineExpose`, and finds others through `page.below()`
 * and `pages()`.
 */
export {
  back,
  bringToFront,
  dismiss,
  endApp,
  goTo,
  headerBack,
  interrupt,
  loadAnew,
  mayLeave,
  open,
  pagePainted,
  pages,
  pagesWait,
  preload,
  relaunch,
  replace,
  resume,
  type ScreenSetup,
  startScreen,
  switchTab,
  systemBack,
  takeSystemBack,
} from './stack'
export { usePage, type Page } from './page'
export { default as PageFoot } from './PageFoot.vue'
export { readAddress } from './address'
export type { Given, Offered, PageOnStack, PageWindow, Parameters, Route } from './types'
