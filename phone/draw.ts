/** Draws the phones' icons and start pictures from the app's own icon. */
import { readFileSync } from 'node:fs'
import path from 'node:path'
import { chromium } from '@playwright/test'
import { findChromium } from '../scripts/chromium.js'

const icon = readFileSync(path.resolve(import.meta.dirname, '../src/icon.svg'), 'utf8')
const [ground, motif] = [
  /<rect[^>]*\/>/.exec(icon)![0].replace(/ rx="\d+"/, ''),
  /<circle[^]*(?=<\/svg>)/.exec(icon)![0],
]
const shades = /<defs>[^]*<\/defs>/.exec(icon)![0]
/** Corner to corner, since systems cut their icons themselves; the motif in the part that each of them leaves. */
const whole = (
  scale: number,
) => `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 120 120">${shades}${ground}
  <g transform="translate(60 60) scale(${scale}) translate(-60 -60)">${motif}</g></svg>`

/** Of what stands in the phone's status bar, only the shape is seen. */
const sign = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="18 15.25 84 84">${motif.replace('#FFE08A', '#fff')}</svg>`

const pictures = [
  { name: 'icon', size: 1024, drawing: whole(1) },
  { name: 'layer', size: 432, drawing: whole(0.72) },
  { name: 'sign', size: 96, drawing: sign },
  { name: 'start-android', size: 352, drawing: icon },
  { name: 'start-ios', size: 264, drawing: icon },
]

const browser = await chromium.launch({ executablePath: findChromium() })
const page = await browser.newPage()
for (const { name, size, drawing } of pictures) {
  await page.setViewportSize({ width: size, height: size })
  await page.setContent(`<style>body { margin: 0 } svg { display: block }</style>${drawing}`)
  await page.screenshot({
    path: path.resolve(import.meta.dirname, `pictures/${name}.png`),
    omitBackground: /^(sign|start)/.test(name),
  })
}
await browser.close()
