/**
 * How quick the app is on a plain phone: Chromium with the processor slowed four times. Medians of
 * several runs; a figure above its limit ends the command with an error. Times are held against what the
 * same machine takes for a page without the app.
 */
import { readFileSync } from 'node:fs'
import { loadavg } from 'node:os'
import { setTimeout as wait } from 'node:timers/promises'
import { gzipSync } from 'node:zlib'
import { type Browser, type BrowserContext, chromium, type CDPSession, type Page } from '@playwright/test'
import config from '../../playwright.config'
import { School } from '../../school/school'
import { startServer } from '../../school/server'
import { Phone } from '../fixtures'

const home = 'pages/tab/index/index'
const menu = 'bench/menu'
const rows = 'bench/rows'
const classNotices = 'pages_notice/classinform/teacher/teacherform'
const firstRow = '.paged-list .row'
/** What parents open most, and what they come to read there; `asks`: after so many answers, one upon the other. */
const openings: { under: string; text: string; route: string; read: string; asks?: number }[] = [
  { under: home, text: '班级通知', route: classNotices, read: firstRow },
  {
    under: classNotices,
    text: '明天带彩笔和卡纸',
    route: 'pages_notice/classinform/teacher/lookinform',
    read: '.notice-detail .text',
  },
  { under: home, text: '请假', route: 'pages_manage/leave/leaveApplyIndex', read: '.form-row', asks: 2 },
  {
    under: home,
    text: '周五下午召开家长会',
    route: 'pages_notice/Campusbulletin/Campusbulletin',
    read: firstRow,
  },
]
/** How long a finger rests on the screen. */
const press = 80
/** Until a page has arrived, or gone, and takes taps again. */
const slide = 700
const slowedBy = 4
/** Milliseconds until the school's answer is there. */
const distance = 50
const runs = 9
/** For what never appears. */
const patience = 30_000

interface Figure {
  name: string
  value: number
  limit: number
  unit: string
}

interface TraceEvent {
  args?: { frame_reporter?: { state: string; has_missing_content: boolean } }
}

interface Hand {
  page: Page
  phone: Phone
  devtools: CDPSession
}

const school = new School({ print: () => {} })
const app = await startServer({ site: 'dist', school, distance: () => distance })
const bare = await startServer({ site: 'test-results/bench', school })
const browser = await chromium.launch(config.use?.launchOptions)

const opened = await slowestOpening()
const bareTimes: number[] = []
const menuTime = await median(firstMenu)
const barePage = middle(bareTimes)
// The school's answer takes as long on each machine.
const figures: Figure[] = [
  { name: "Home's menu, from a cold start", value: menuTime, limit: distance + 9 * barePage, unit: 'ms' },
  {
    name: 'What one came to read, from the tap',
    value: opened.read,
    limit: distance + 2 * barePage,
    unit: 'ms',
  },
  { name: 'Some answer, from the tap', value: opened.frame, limit: 1.2 * barePage, unit: 'ms' },
  { name: 'First script, compressed', value: firstScript(), limit: 100, unit: 'kB' },
  ...(await onePhone(bare.url, async hand => [
    { name: 'Closed pages kept in memory', value: await keptPages(hand), limit: 0, unit: '' },
    { name: 'Frames dropped, scrolling 1,000 rows', value: await droppedFrames(hand), limit: 0, unit: '' },
  ])),
]
await browser.close()
await Promise.all([app.close(), bare.close()])
report(figures)

async function onePhone<T>(address: string, work: (hand: Hand) => Promise<T>): Promise<T> {
  const context = await newContext(browser)
  // The compiler wraps named functions in a helper that the page doesn't have.
  await context.addInitScript('globalThis.__name = named => named')
  await context.addInitScript(watchDrawn, ['', '.row li', ...openings.map(({ read }) => read)])
  const page = await context.newPage()
  const devtools = await context.newCDPSession(page)
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: slowedBy })
  const phone = new Phone(page, address, school, () => Promise.reject(new Error('One phone is measured')))
  const result = await work({ page, phone, devtools })
  await context.close()
  return result
}

function newContext(browser: Browser): Promise<BrowserContext> {
  const { viewport, deviceScaleFactor, isMobile, hasTouch, locale } = config.use ?? {}
  return browser.newContext({ viewport, deviceScaleFactor, isMobile, hasTouch, locale })
}

/** A new browser profile each time: nothing is cached. */
function firstMenu(): Promise<number> {
  return onePhone(app.url, async ({ page, phone, devtools }) => {
    // Leaves a page without the app in front.
    await phone.as(school.people.parentOfTwo)
    bareTimes.push(await median(() => page.evaluate(drawBarePage), 3))
    await page.goto(app.url)
    return drawnAt(devtools, home, '.row li')
  })
}

/** What the browser must have before anything runs: the start script and all that it imports at once. */
function firstScript(): number {
  const html = readFileSync('dist/index.html', 'utf8')
  const files = [...html.matchAll(/(?:src|href)="\.\/([^"]+\.js)"/g)].map(([, file]) => file!)
  const bytes = files.map(file => gzipSync(readFileSync(`dist/${file}`)).length)
  return bytes.reduce((sum, size) => sum + size, 0) / 1000
}

/** Until the new page's frame is there, and until its words are: the slowest of all openings. */
function slowestOpening(): Promise<{ frame: number; read: number }> {
  return onePhone(app.url, async hand => {
    await hand.phone.as(school.people.parentOfTwo)
    const slowest = { frame: 0, read: 0 }
    for (const opening of openings) {
      await hand.phone.open(opening.under)
      const frames: number[] = []
      const read = await median(async () => {
        const times = await openPage(hand, opening)
        frames.push(times.frame)
        return times.read
      })
      // The limit has the time of one answer in it.
      const others = ((opening.asks ?? 1) - 1) * distance
      slowest.read = Math.max(slowest.read, read - others)
      slowest.frame = Math.max(slowest.frame, middle(frames))
    }
    return slowest
  })
}

async function openPage(
  { page, phone, devtools }: Hand,
  { under, text, route, read }: (typeof openings)[number],
): Promise<{ frame: number; read: number }> {
  const target = phone.top.getByText(text, { exact: true })
  await target.scrollIntoViewIfNeeded()
  await page.waitForLoadState('networkidle')
  const { x, y, width, height } = (await target.boundingBox())!
  // The test tool's own tap looks for what lies under the finger first, at the page's cost.
  const touchPoints = [{ x: x + width / 2, y: y + height / 2 }]
  await page.evaluate(() => (window.drawn = {}))
  await devtools.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints })
  await page.waitForTimeout(press)
  await devtools.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  const times = { read: await drawnAt(devtools, route, read), frame: await drawnAt(devtools, route) }
  const tapped = await page.evaluate(() => window.tappedAt)
  await page.waitForTimeout(slide)
  await phone.back()
  await phone.shows(under)
  await page.waitForTimeout(slide)
  return { read: times.read - tapped, frame: times.frame - tapped }
}

async function keptPages({ page, phone, devtools }: Hand): Promise<number> {
  await phone.as(school.people.parentOfTwo)
  await phone.openTry(menu)
  for (let count = 0; count < 100; count++) {
    await page.getByText('一页').evaluate((cell: HTMLElement) => cell.click())
    await phone.shows(rows)
    await phone.back()
    await phone.shows(menu)
  }
  await page.waitForFunction(() => document.querySelectorAll('section.page').length <= 2)
  await devtools.send('HeapProfiler.collectGarbage')
  const { result } = await devtools.send('Runtime.evaluate', { expression: 'HTMLElement.prototype' })
  const { objects } = await devtools.send('Runtime.queryObjects', { prototypeObjectId: result.objectId! })
  const kept = await devtools.send('Runtime.callFunctionOn', {
    objectId: objects.objectId,
    // The prototypes of the other elements are among them: these have a constructor of their own.
    functionDeclaration: `function () {
      const elements = this.filter(found => !Object.hasOwn(found, 'constructor'))
      return elements.filter(element => !element.isConnected && element.matches('section.page')).length
    }`,
    returnByValue: true,
  })
  if (kept.exceptionDetails) throw new Error(kept.exceptionDetails.exception?.description)
  return kept.result.value as number
}

/**
 * What the screen shows late or with holes. The page's own frames would tell less: a list scrolls beside
 * its script, so the screen keeps moving while that is busy.
 */
async function droppedFrames({ page, phone, devtools }: Hand): Promise<number> {
  await phone.tap('长列表')
  await phone.shows(rows)
  await page.getByText('第1000条通知').waitFor({ state: 'attached' })
  return median(async () => {
    await browser.startTracing(page, { categories: ['cc', 'benchmark'] })
    await devtools.send('Input.synthesizeScrollGesture', { x: 180, y: 500, yDistance: -4000, speed: 3000 })
    const { traceEvents } = JSON.parse(String(await browser.stopTracing())) as { traceEvents: TraceEvent[] }
    const frames = traceEvents.flatMap(({ args }) => args?.frame_reporter ?? [])
    if (frames.length < 60) throw new Error(`The browser told of ${frames.length} frames only`)
    return frames.filter(frame => frame.state === 'STATE_DROPPED' || frame.has_missing_content).length
  }, 3)
}

/** Runs in the page: the time until a long list is painted. */
async function drawBarePage(): Promise<number> {
  const begun = performance.now()
  const row = '<p><b>班级通知</b><br>明天下午三点在操场集合，请带好水杯和帽子。</p>'
  document.body.innerHTML = row.repeat(300)
  await new Promise(painted => requestAnimationFrame(() => setTimeout(painted)))
  return performance.now() - begun
}

/** Runs in the page: notes when something was first painted in front, and when the last tap was. */
function watchDrawn(parts: string[]): void {
  window.drawn = {}
  addEventListener('click', event => (window.tappedAt = event.timeStamp), true)
  const look = () => {
    const front = document.querySelector<HTMLElement>('section.page.top')
    if (!front) return
    for (const part of parts) {
      const name = `${front.dataset.route} ${part}`
      if (name in window.drawn || (part && !front.querySelector(part))) continue
      window.drawn[name] = undefined
      // After the next frame has gone out.
      requestAnimationFrame(() => setTimeout(() => (window.drawn[name] = performance.now())))
    }
  }
  new MutationObserver(look).observe(document, { subtree: true, childList: true, attributes: true })
}

/**
 * When a page was painted, or this part of it. The test tool's own way of waiting would first load its
 * script into the page, in the middle of the start that is measured.
 */
async function drawnAt(devtools: CDPSession, route: string, part = ''): Promise<number> {
  const expression = `window.drawn[${JSON.stringify(`${route} ${part}`)}]`
  for (const end = Date.now() + patience; Date.now() < end; await wait(50)) {
    const { result } = await devtools.send('Runtime.evaluate', { expression })
    if (typeof result.value === 'number') return result.value
  }
  throw new Error(`${route} ${part} was not drawn`)
}

async function median(measure: () => Promise<number>, times = runs): Promise<number> {
  const values: number[] = []
  for (let run = 0; run < times; run++) values.push(await measure())
  return middle(values)
}

function middle(values: number[]): number {
  return values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]!
}

function report(figures: Figure[]): void {
  for (const { name, value, limit, unit } of figures) {
    const sign = value <= limit ? '✓' : '✗'
    const [shown, most] = [value, limit].map(figure => figure.toFixed(0).padStart(6))
    console.log(`${sign} ${name.padEnd(40)}${shown} ${unit.padEnd(3)} limit${most}`)
  }
  console.log(`Limits in ms go by this machine: a page without the app takes it ${barePage.toFixed(0)} ms.`)
  if (loadavg()[0]! > 4)
    console.log('Other programs keep this machine busy: times are longer than they need be.')
  process.exitCode = figures.every(({ value, limit }) => value <= limit) ? 0 : 1
}

declare global {
  interface Window {
    drawn: Record<string, number | undefined>
    tappedAt: number
  }
}
