import { setGivesHomework, setHaveScoreMenu, setHaveShopMenu } from '@/App/store'
import { urlSettings } from '@/common/api/url-settings'
import type { Id, UserRole } from '@/common/types'
import { ask } from '@/platform/overlay'
import type { Page } from '@/platform/screen'
import { storage } from '@/platform/storage'

/** The menu as the school composes it for an identity. */
export interface HomeMenu {
  headData?: { classCode: string }
  data: MenuGroup[]
}

export interface MenuGroup {
  groupName: string
  /** 3: a row of links; anything else is drawn by the group's place in the menu. */
  type: number
  menuList: MenuItem[]
}

export interface MenuItem {
  menuId: Id
  menuName: string
  menuKey?: string
  /** Without one the feature is still being made. */
  path?: string
  /** Relative to the picture root. */
  icon?: string
  menuIcon?: string
  menuImg?: string
  menuLong?: string
  menuTall?: string
  remark?: string
  colorTitle?: string
  colorText?: string
  colorButton?: string
  isnew?: boolean
  data?: { content?: string; CountData?: Attendance[] }
}

export interface Attendance {
  leavePeopleNum?: number
  latePeopleNum?: number
  lackPeopleNum?: number
  attendanceRate?: number | string
}

/** The school composes its menu by hand: what is no list there is an empty one. */
export const listIn = <T>(given: T[] | null | undefined): T[] => (Array.isArray(given) ? given : [])

const pointsKeys = ['StudentIntegral', 'TeacherIntegral']
const onlyInKindergartens = ['kindergarten', 'BabyAttendanceRecord', 'BabySignInStatistics']

export function isKindergarten(user: UserRole | null): boolean {
  return Boolean(user?.organizeName?.endsWith('幼儿园'))
}

export function entriesFor(user: UserRole | null, entries: MenuItem[]): MenuItem[] {
  if (isKindergarten(user)) return entries
  return entries.filter(({ menuKey = '' }) => !onlyInKindergartens.includes(menuKey))
}

/** What the menu holds switches the shop, the points and the button in the middle of the tab bar on and off. */
export function switchTo(groups: MenuGroup[]): void {
  const entries = groups.flatMap(({ menuList }) => menuList)
  const has = (key: string) => entries.some(({ menuKey }) => menuKey === key)
  const points = entries.findLast(({ menuKey = '' }) => pointsKeys.includes(menuKey))
  // The store last: whoever watches it reads the rest.
  storage.set('Training', has('SynchronousTrainingTeacher'))
  storage.set('haveShopMenu', has('Shop'))
  if (points) storage.set('scoreUrl', points.path)
  else storage.remove('scoreUrl')
  setGivesHomework(has('SynchronousTrainingTeacher'))
  setHaveShopMenu(has('Shop'))
  setHaveScoreMenu(Boolean(points))
}

export async function openEntry(page: Page, { path, menuId, menuName }: MenuItem): Promise<void> {
  if (path) await page.goTo(path, { menuId, title: menuName })
  else await ask({ title: '提示', content: '此功能开发中', cancel: false })
}

export const rowIcon = ({ icon }: MenuItem) => icon && urlSettings.imageUrl + icon
export const gridIcon = ({ menuIcon }: MenuItem) => menuIcon
