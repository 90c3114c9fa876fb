/**
 * Draws the local school's pictures as small bitmaps, as a real service would send them: a browser opens a
 * document of its own for each SVG. Run it after drawing a picture or adding an entry to the menu.
 */
import { mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import { chromium } from '@playwright/test'
import { productPicture, productPictures } from '../school/account/product-pictures'
import { classLifePicture, classLifePictures } from '../school/class-life/pictures'
import { exercisePage, exercisePages } from '../school/homework/exercise-pages'
import { drawing } from '../school/office/drawings'
import { goodsPicture } from '../school/office/goods-pictures'
import { photograph, photographs } from '../school/office/photographs'
import { School } from '../school/school'
import { findChromium } from './chromium.js'

const folder = path.resolve(import.meta.dirname, '../school/pictures')
const files = (kind: string) =>
  readdirSync(folder, { recursive: true, encoding: 'utf8' }).filter(file => file.endsWith(kind))

const drawers = [drawing, productPicture, photograph, exercisePage, classLifePicture, goodsPicture]

const school = new School({ print: () => {} })

const menus = Object.values(school.people)
  .flatMap(account => account.identities())
  .map(identity => JSON.stringify(school.home.menu(identity)))
const courses = school.care.courses.map(({ image }) => image)
const names = new Set([
  ...files('.svg'),
  ...productPictures,
  ...photographs,
  ...exercisePages,
  ...classLifePictures,
  ...school.shop.products.flatMap(({ pictures }) =>
    pictures.map(url => url.replace('/schoolApp/images/', '')),
  ),
  ...[...menus, ...courses].flatMap(text => text.match(/menu\/[\w-]+(?=\.svg)/g) ?? []),
])

const browser = await chromium.launch({ executablePath: findChromium() })
const page = await browser.newPage()
const drawings = new Map([...names].map(name => [name.replace(/\.svg$/, ''), draw(name)]))
// The service prefers a drawn picture to its drawing.
for (const old of files('.webp')) rmSync(path.join(folder, old))
for (const [file, svg] of drawings) {
  const drawn = await page.evaluate(
    async address => {
      const picture = new Image()
      picture.src = address
      await picture.decode()
      // Tiles and portraits are shown at half their size or a little more, on screens that are twice as fine.
      const scale = picture.width < 200 ? 1.5 : 1
      const canvas = document.createElement('canvas')
      canvas.width = picture.width * scale
      canvas.height = picture.height * scale
      canvas.getContext('2d')!.drawImage(picture, 0, 0, canvas.width, canvas.height)
      return canvas.toDataURL('image/webp', 0.9)
    },
    `data:image/svg+xml;base64,${Buffer.from(svg).toString('base64')}`,
  )
  mkdirSync(path.dirname(path.join(folder, file)), { recursive: true })
  writeFileSync(path.join(folder, `${file}.webp`), Buffer.from(drawn.split(',')[1]!, 'base64'))
}
await browser.close()
console.log(`${drawings.size} pictures`)

/** By one of the drawers, or by hand. */
function draw(name: string): string {
  const file = `${name.replace(/\.svg$/, '')}.svg`
  for (const drawer of drawers) {
    const drawn = drawer(file)
    if (drawn) return drawn
  }
  return readFileSync(path.join(folder, file), 'utf8')
}
