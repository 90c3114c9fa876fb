import { shallowReactive } from 'vue'
import type { UserRole } from '@/common/types'

/** A badge of the bottom tab bar; a count of 0 is a dot without a number. */
export interface TabRedDot {
  id: number
  count: number
}

interface Store {
  /** Who the user is today. */
  readonly userInfo: UserRole | null
  readonly tabBarRedDots: readonly TabRedDot[] | null
  /** Counters behind the menu's badges, by menu key. */
  readonly menuRedDots: Readonly<Record<string, unknown>>
  /** Has the button in the middle of the tab bar; nothing until the menu has come. */
  readonly givesHomework: boolean | undefined
  readonly haveShopMenu: boolean
  readonly haveScoreMenu: boolean
}

const state = shallowReactive<{ -readonly [Field in keyof Store]: Store[Field] }>({
  userInfo: null,
  tabBarRedDots: null,
  menuRedDots: {},
  givesHomework: undefined,
  haveShopMenu: false,
  haveScoreMenu: false,
})

/** What every page may read and redraws with; changed only through its setters. */
export const store: Store = state

export const setUserInfo = (user: Store['userInfo']) => void (state.userInfo = user)
export const setTabBarRedDots = (dots: Store['tabBarRedDots']) => void (state.tabBarRedDots = dots)
export const setMenuRedDots = (counters: Store['menuRedDots']) => void (state.menuRedDots = counters)
export const setGivesHomework = (gives: Store['givesHomework']) => void (state.givesHomework = gives)
export const setHaveShopMenu = (has: boolean) => void (state.haveShopMenu = has)
export const setHaveScoreMenu = (has: boolean) => void (state.haveScoreMenu = has)
