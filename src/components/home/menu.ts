import { setHaveScoreMenu, setHaveShopMenu } from '@/App/store'
import { urlSettings } from '@/common/api/url-settings'
import type { Id, UserRole } from '@/common/types'
import { ask } from '@/platform/overlay'
import { goTo } from '@/platform/screen'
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

const onlyInKindergartens = ['kindergarten', 'BabyAttendanceRecord', 'BabySignInStatistics']

export function isKindergarten(user: UserRole | null): boolean {
  return Boolean(user?.organizeName?.endsWith('幼儿园'))
}

export function entriesFor(user: UserRole | null, entries: MenuItem[]): MenuItem[] {
  if (isKindergarten(user)) return entries
  return entries.filter(({ menuKey = '' }) => !onlyInKindergartens.includes(menuKey))
}

/** What the menu holds switches the shop, the points and the button in the middle of the tab bar on. */
export function switchOn(groups: MenuGroup[]): void {
  for (const { menuKey, path } of groups.flatMap(({ menuList }) => menuList)) {
    if (menuKey === 'SynchronousTrainingTeacher') storage.set('Training', true)
    if (menuKey === 'Shop') setHaveShopMenu(true)
    if (menuKey === 'StudentIntegral' || menuKey === 'TeacherIntegral') {
      storage.set('scoreUrl', path)
      setHaveScoreMenu(true)
    }
  }
}

export function switchOff(): void {
  storage.remove('scoreUrl')
  storage.set('Training', false)
  setHaveShopMenu(false)
  setHaveScoreMenu(false)
}

export async function openEntry({ path, menuId, menuName }: MenuItem): Promise<void> {
  if (path) await goTo(path, { menuId, title: menuName })
  else await ask({ title: '提示', content: '此功能开发中', cancel: false })
}

export const rowIcon = ({ icon }: MenuItem) => icon && urlSettings.imageUrl + icon
export const gridIcon = ({ menuIcon }: MenuItem) => menuIcon

export interface Card {
  entry: MenuItem
  shape: 'tall' | 'small' | 'half' | 'wide'
  picture?: string
  /** Size of the ring, where the card may show the attendance of a class. */
  ring?: 'large' | 'small'
  /** An announcement takes the whole card for its text. */
  banner?: boolean
}

/** What a group, by its place in the menu, shows as cards; the rest of its entries are icons. */
export function layOut(entries: MenuItem[], place: number): { cards: Card[]; icons: MenuItem[] } {
  const wide = (ring: Card['ring']) =>
    entries.slice(0, 1).map(entry => ({ ...card(entry, 'wide', entry.menuLong), ring, banner: true }))
  const halves = (banner: boolean) =>
    entries.slice(0, 2).map(entry => ({ ...card(entry, 'half', entry.menuImg), banner }))

  const turn = place % 3
  if (turn === 1) return { cards: wide('large'), icons: entries.slice(1) }
  if (entries.length === 1) return { cards: wide('small'), icons: [] }
  if (turn === 0) return { cards: halves(false), icons: entries.slice(2) }
  if (entries.length === 2) return { cards: halves(true), icons: [] }
  const [first, ...others] = entries
  const tall: Card = { ...card(first!, 'tall', first!.menuTall), ring: 'large' }
  const small = others
    .slice(0, 2)
    .map((entry): Card => ({ ...card(entry, 'small', entry.menuImg), ring: 'small' }))
  return { cards: [tall, ...small], icons: entries.slice(3) }
}

function card(entry: MenuItem, shape: Card['shape'], picture: string | undefined): Card {
  return { entry, shape, picture }
}
