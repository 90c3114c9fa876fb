/*
 * Checks layOut without a page: the place of a group and the number of its entries decide which
 * become cards, in which shape, and which stay icons. Every row of the table becomes a test of its
 * own.
 */
import { layOut } from '../../src/features/home/lay-out'
import { expect, test } from '../fixtures'

/**
 * An entry's menuId is its index, so the expected icons read as positions: of five entries in
 * group 2, the first three become cards and 3 and 4 remain.
 */
const entries = (count: number) =>
  Array.from({ length: count }, (_, index) => ({
    menuId: index,
    menuName: '',
    menuTall: 'tall',
    menuImg: 'img',
    menuLong: 'long',
  }))

/** Place in the menu, number of entries, cards as "shape:picture" with ring and banner, icons. */
const cases: [place: number, count: number, cards: string[], icons: number[]][] = [
  [2, 5, ['tall:tall large', 'small:img small', 'small:img small'], [3, 4]],
  [5, 2, ['half:img banner', 'half:img banner'], []],
  [2, 1, ['wide:long small banner'], []],
  [3, 4, ['half:img', 'half:img'], [2, 3]],
  [6, 1, ['wide:long small banner'], []],
  [4, 3, ['wide:long large banner'], [1, 2]],
  [7, 1, ['wide:long large banner'], []],
]

for (const [place, count, cards, icons] of cases) {
  test(`group ${place} with ${count} entries`, () => {
    const laidOut = layOut(entries(count), place)
    // Missing rings and banners drop out, leaving for example "half:img".
    const told = laidOut.cards.map(({ shape, picture, ring, banner }) =>
      [`${shape}:${picture}`, ring, banner && 'banner'].filter(Boolean).join(' '),
    )
    expect(told).toEqual(cards)
    expect(laidOut.icons.map(({ menuId }) => menuId)).toEqual(icons)
  })
}
