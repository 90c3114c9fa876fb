import { glyphOf, tile } from '../office/drawings'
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

const pictures: Record<string, () => string> = Object.fromEntries([
  ...glyphs[1].map((glyph, at) => [
    `${folders[1]}-${glyph}`,
    () => tile((['orange', 'green', 'blue', 'violet', 'cyan'] as const)[at % 5]!, fill(glyph)),
  ]),
  ...glyphs[0].map(glyph => [`${folders[0]}-${glyph}`, () => tile('rose', fill(glyph))]),
])

export const classLifePictures = Object.keys(pictures)

export function classLifePicture(path: string): string | undefined {
  const name = path.replace(/\.(png|svg)$/, '')
  return Object.hasOwn(pictures, name) ? pictures[name]!() : undefined
}

const fill = (glyph: string) => glyphOf(`${glyph}-fill`) ?? ''
