import type { MenuItem } from './menu'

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
