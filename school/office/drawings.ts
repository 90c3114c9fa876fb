import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'

/**
 * The menu's pictures, drawn of one hand when somebody looks at them: a shape, a colour and a glyph
 * give the address, as in `/schoolApp/images/menu/tile-green-megaphone.svg`.
 */
export const colours = {
  green: {
    light: '#35dcb4',
    deep: '#08b48a',
    button: '#078f6e',
    pale: '#e3f9f2',
    soft: '#bdeedd',
    ink: '#0c5a47',
    faint: '#4c8a7a',
  },
  blue: {
    light: '#6ab6ff',
    deep: '#3a83f1',
    button: '#2c6fd8',
    pale: '#e6f1ff',
    soft: '#c3dcfd',
    ink: '#1c4479',
    faint: '#587aa6',
  },
  orange: {
    light: '#ffc465',
    deep: '#f68f2c',
    button: '#c96d14',
    pale: '#fff3e0',
    soft: '#ffdfb3',
    ink: '#7a4310',
    faint: '#a37847',
  },
  rose: {
    light: '#ff9f94',
    deep: '#ef625c',
    button: '#d4504a',
    pale: '#ffeceb',
    soft: '#ffcfcb',
    ink: '#7d2b28',
    faint: '#a8645f',
  },
  violet: {
    light: '#ada0ff',
    deep: '#7867ee',
    button: '#6153d4',
    pale: '#f0edff',
    soft: '#d6cffd',
    ink: '#3d3188',
    faint: '#7369a8',
  },
  cyan: {
    light: '#62d9ea',
    deep: '#22a9c9',
    button: '#13839f',
    pale: '#e2f7fb',
    soft: '#b9e8f2',
    ink: '#11566a',
    faint: '#4c8696',
  },
}

export type Colour = keyof typeof colours

/** Width and height; the phone cuts cards to its own measure and keeps their lower right corner. */
const cards = { half: [340, 200], wide: [690, 220], tall: [340, 440] }

/** In place of a glyph, where figures will stand on the picture. */
export const blank = 'blank'

/** How round their corners are. A square leaves that to the phone. */
const tiles = { tile: 30, square: 0 }

export type Shape = keyof typeof tiles | keyof typeof cards

const address = /^menu\/(\w+)-(\w+)-([\w-]+)\.svg$/

export const drawingOf = (shape: Shape, colour: Colour, glyph: string) =>
  `/schoolApp/images/menu/${shape}-${colour}-${glyph}.svg`

/** What a card's texts and button are written with, so that they can be read on its picture. */
export function inksOf(colour: Colour) {
  const { ink, faint, button } = colours[colour]
  return { colorTitle: ink, colorText: faint, colorButton: button }
}

/** The picture with this path below the pictures' root, if it is one of these. */
export function drawing(path: string): string | undefined {
  const [, shape = '', colour = '', name = ''] = address.exec(path) ?? []
  if (!name || !Object.hasOwn(colours, colour)) return undefined
  const isTile = Object.hasOwn(tiles, shape)
  const glyph = name === blank ? '' : glyphOf(`${name}-${isTile ? 'fill' : 'duotone'}`)
  if (glyph === undefined) return undefined
  if (isTile) return tile(colour as Colour, glyph, tiles[shape as keyof typeof tiles])
  return Object.hasOwn(cards, shape) ? card(shape as keyof typeof cards, colour as Colour, glyph) : undefined
}

export function tile(colour: Colour, glyph: string, round = tiles.tile): string {
  const { light, deep } = colours[colour]
  return svg(
    96,
    96,
    `${gradient(light, deep)}
    <clipPath id="c"><rect width="96" height="96" rx="${round}"/></clipPath>
    <g clip-path="url(#c)">
      <rect width="96" height="96" fill="url(#g)"/>
      <circle cx="18" cy="12" r="44" fill="#fff" opacity=".13"/>
    </g>
    <svg x="21" y="21" width="54" height="54" viewBox="0 0 256 256" color="#fff">${glyph}</svg>`,
  )
}

function card(shape: keyof typeof cards, colour: Colour, glyph: string): string {
  const { light, deep, pale, soft } = colours[colour]
  const [width, height] = cards[shape]
  const size = 94
  const [x, y] = [width - size - 14, height - size - 12]
  return svg(
    width,
    height,
    `${gradient(pale, soft)}
    <linearGradient id="ink" x1="0" y1="0" x2="256" y2="256" gradientUnits="userSpaceOnUse">
      <stop stop-color="${light}"/><stop offset="1" stop-color="${deep}"/>
    </linearGradient>
    <rect width="${width}" height="${height}" fill="url(#g)"/>
    <circle cx="${width - 40}" cy="${height - 30}" r="118" fill="#fff" opacity=".3"/>
    <circle cx="${width - 60}" cy="${height - 50}" r="74" fill="#fff" opacity=".36"/>
    <svg x="${x}" y="${y}" width="${size}" height="${size}" viewBox="0 0 256 256">${stronger(
      glyph.replaceAll('currentColor', 'url(#ink)'),
    )}</svg>`,
  )
}

export const svg = (width: number, height: number, content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${content}</svg>`

export const gradient = (from: string, to: string) =>
  `<linearGradient id="g" x1="0" y1="0" x2="1" y2="1"><stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient>`

/** The set's second tone is made for white paper. */
const stronger = (glyph: string) => glyph.replaceAll('opacity=".2"', 'opacity=".42"')

/** A glyph of the set by its full name, "star-fill", on a ground of 256 × 256. */
export const glyphOf = (name: string): string | undefined => glyphs()[name]?.body

let icons: Record<string, { body: string }> | undefined

function glyphs() {
  if (icons) return icons
  const file = createRequire(import.meta.url).resolve('@iconify-json/ph/icons.json')
  return (icons = (JSON.parse(readFileSync(file, 'utf8')) as { icons: typeof icons }).icons!)
}
