import { colours, glyphOf, svg, tile } from '../office/drawings'
import type { CommentKind } from '../records/class-life'

/** What teachers may choose from for comments of their own: all that the school's have, and some more. */
const glyphs: Record<CommentKind, string[]> = {
  1: 'hand-palm ear hand-heart users-three notebook shield-check trend-up broom rocket-launch star heart trophy medal thumbs-up smiley lightbulb book-open pencil-line music-notes paint-brush'.split(
    ' ',
  ),
  0: 'cloud chats-circle backpack file-x alarm warning thumbs-down smiley-sad bed game-controller trash speaker-x'.split(
    ' ',
  ),
}

const folders: Record<CommentKind, string> = { 1: 'class-life/praise', 0: 'class-life/improve' }

export const commentPicture = (kind: CommentKind, glyph: string) =>
  `/schoolApp/images/${folders[kind]}-${glyph}.svg`

export const commentPictures = (kind: CommentKind) => glyphs[kind].map(glyph => commentPicture(kind, glyph))

const grades = [
  ['violet', 'graduation-cap'],
  ['green', 'backpack'],
  ['orange', 'pencil-ruler'],
  ['blue', 'book-open-text'],
  ['cyan', 'globe-hemisphere-east'],
  ['rose', 'compass-tool'],
] as const

/** What children reach with their points, five levels each. */
const badges = { star: 'green', moon: 'violet', sun: 'orange', crown: 'rose' } as const

const pictures: Record<string, () => string> = Object.fromEntries([
  ...glyphs[1].map((glyph, at) => [
    `${folders[1]}-${glyph}`,
    () => tile((['orange', 'green', 'blue', 'violet', 'cyan'] as const)[at % 5]!, fill(glyph)),
  ]),
  ...glyphs[0].map(glyph => [`${folders[0]}-${glyph}`, () => tile('rose', fill(glyph))]),
  ...grades.map(([colour, glyph], at) => [`grade/grade${at}`, () => tile(colour, fill(glyph))]),
  ...Object.entries(badges).flatMap(([name, colour]) =>
    [0, 1, 2, 3, 4].map(level => [`decoration/${name}${level}`, () => badge(name, colour, level)]),
  ),
])

export const classLifePictures = Object.keys(pictures)

export function classLifePicture(path: string): string | undefined {
  const name = path.replace(/\.(png|svg)$/, '')
  return Object.hasOwn(pictures, name) ? pictures[name]!() : undefined
}

const fill = (glyph: string) => glyphOf(`${glyph}-fill`) ?? ''

/** A medal with a dot for each level reached. */
function badge(name: string, colour: keyof typeof colours, level: number): string {
  const { light, deep } = colours[colour]
  const dots = Array.from({ length: level }, (_, at) => {
    const x = 48 + (at - (level - 1) / 2) * 12
    return `<circle cx="${x}" cy="77" r="4.5" fill="#fff"/>`
  })
  return svg(
    96,
    96,
    `<linearGradient id="g" x2="0" y2="1"><stop stop-color="${light}"/><stop offset="1" stop-color="${deep}"/></linearGradient>
    <circle cx="48" cy="48" r="48" fill="#fff"/><circle cx="48" cy="48" r="42" fill="url(#g)"/>
    <svg x="22" y="${level ? 14 : 22}" width="52" height="52" viewBox="0 0 256 256" color="#fff">${fill(name)}</svg>${dots.join('')}`,
  )
}
