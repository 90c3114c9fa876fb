import { createHash, randomUUID } from 'node:crypto'
import { setTimeout as pause } from 'node:timers/promises'
import { type BrowserContext, expect, type Locator, type Page, test as base } from '@playwright/test'
import type { Account } from '../school/records/types'
import { School } from '../school/school'
import { startServer } from '../school/server'
import { readMessage, spareTime } from './spare-time'

export { expect }

type Server = Awaited<ReturnType<typeof startServer>>
type Parameters = Record<string, unknown>

/** What the service shows quickest: there the phone's storage is open, and the app not running. */
const plainPage = 'documents/document.css'

/** A busy machine may take as long to start the app. */
const toStart = 30_000

/** Milliseconds that the school's answers take on average. No line is so even that they come in order. */
const distance = Number(process.env.DISTANCE ?? 0)

/** A phone in the hand of somebody: what they tap, type and see. */
export class Phone {
  constructor(
    readonly page: Page,
    private readonly address: string,
    private readonly school: School,
    private readonly newPhone: () => Promise<Phone>,
  ) {}

  /** The page in front. */
  get top(): Locator {
    return this.page.locator('section.page.top')
  }

  /** The route of the page in front. */
  async route(): Promise<string> {
    return (await this.top.getAttribute('data-route')) ?? ''
  }

  /** Signs somebody in without the sign-in page; what the phone kept before is gone. */
  async as(account: Account, identityIndex = 0): Promise<void> {
    const clientid = randomUUID()
    const password = createHash('md5').update('123456').digest('hex').toUpperCase()
    const fields = { username: account.telephone, password }
    const { acctToken } = await this.ask<{ acctToken: string }>('login', { cid: clientid }, fields)
    const roleList = await this.ask<{ token: string }[]>('getUserRole', { cid: clientid, acctToken })
    const userInfo = roleList[identityIndex]
    if (!userInfo && identityIndex > 0)
      throw new Error(`${account.telephone} has no identity ${identityIndex}`)

    const kept = {
      launchflag: true,
      clientid,
      account: account.telephone,
      acctToken,
      roleList,
      roleSelIndex: identityIndex,
      // The daily to-do prompt would lie over the page that a test is about.
      backlogshow: this.school.today(),
      ...(userInfo && { userInfo, token: userInfo.token }),
    }
    await this.keep(kept)
  }

  /** Starts the app as its icon does, on a phone that has kept nothing but this. */
  async start(kept: Record<string, unknown> = {}): Promise<void> {
    await this.keep(kept)
    await this.load('')
  }

  /** Starts the app with this page on top of home. */
  async open(route: string, parameters: Parameters = {}, app = ''): Promise<void> {
    const name = route.replace(/^\//, '')
    const query = Object.entries(parameters).map(
      ([key, value]) => `${encodeURIComponent(key)}=${encodeURIComponent(asText(value))}`,
    )
    // A new address that differs only behind the "#" would not start the app again.
    if (this.page.url().split('#')[0] === `${this.address}/${app}`) await this.load(plainPage)
    await this.load(`${app}#/${name}${query.length ? `?${query.join('&')}` : ''}`)
    await this.shows(name, toStart)
  }

  /** As `open`, for a page that only tests have (tests/harness/pages). */
  async openTry(route: string, parameters: Parameters = {}): Promise<void> {
    return this.open(route, parameters, 'harness/index.html')
  }

  /** Waits until this page is the one in front. */
  async shows(route: string, timeout?: number): Promise<void> {
    const name = route.replace(/^\//, '')
    const told = `The page ${route} should be in front`
    if (await comes(this.page.locator(`section.page.top[data-route="${name}"]`), 'attached', timeout)) return
    await expect(this.top, told).toHaveAttribute('data-route', name, { timeout: 1000 })
  }

  /** Taps what bears exactly this text or label, or the given element, once no message lies over it. */
  async tap(target: string | Locator): Promise<void> {
    const place = typeof target === 'string' ? this.named(target) : target
    const before = await place.evaluateAll(readMessage)
    const tapped = place.tap()
    const done = tapped.then(
      () => true,
      () => true,
    )
    while (!(await Promise.race([done, pause(100)]))) {
      await place.evaluateAll(readMessage, before).catch(() => undefined)
    }
    return tapped
  }

  /** Types into the field with this label or placeholder. */
  async fill(field: string, text: string): Promise<void> {
    const labelled = this.page.getByLabel(field, { exact: true })
    await labelled
      .or(this.page.getByPlaceholder(field, { exact: true }))
      .and(this.page.locator('input, textarea, [contenteditable]'))
      .filter({ visible: true })
      .fill(text)
  }

  /** Taps its way to the system's chooser, and takes pictures of these names there. */
  async choosePictures(way: (string | Locator)[], names: string[], content?: Buffer): Promise<void> {
    const chooser = this.page.waitForEvent('filechooser')
    for (const step of way) await this.tap(step)
    const picture = (name: string) => ({ name, mimeType: 'image/png', buffer: content ?? Buffer.from(name) })
    await (await chooser).setFiles(names.map(picture))
  }

  /** Signs in as its user does it; without a telephone as whoever the phone remembers. */
  async signIn(telephone?: string, password = '123456'): Promise<void> {
    await this.shows('pages_other/login/login')
    if (telephone) await this.fill('账号', telephone)
    await this.fill('密码', password)
    await this.tap('登录即表示同意')
    await this.tap('登录')
  }

  /** The sign-in has ended by itself: the same person signs in again. */
  signInAgain(): Promise<void> {
    return this.signIn()
  }

  /** Waits until this text can be read, on the page in front or on what lies over it. */
  async sees(text: string | RegExp): Promise<void> {
    const found = this.inSight(this.page.getByText(text)).first()
    if (await comes(found, 'visible')) return
    await expect(found, `"${text}" should be on the screen`).toBeVisible()
  }

  async toast(text: string | RegExp): Promise<void> {
    // It may be gone before a busy machine looks again from outside: the page looks in each of its frames.
    const words = typeof text === 'string' ? [text] : [text.source, text.flags]
    const said = this.page.waitForFunction(
      ([wanted, flags]) => {
        const toast = document.querySelector('.toast')?.textContent
        return (
          toast && (flags === undefined ? toast.includes(wanted!) : new RegExp(wanted!, flags).test(toast))
        )
      },
      words,
      { timeout: 10_000 },
    )
    if (await settles(said)) return
    const toast = this.page.locator('.toast').filter({ hasText: text })
    await expect(toast, `A toast should say "${text}"`).toBeVisible({ timeout: 1000 })
  }

  /** Waits until every answer has come and led to no other question: for what can't be seen. */
  async settles(): Promise<void> {
    await this.nextFrame()
    await this.page.waitForFunction(
      () => window.answersUnderWay === 0 && !document.querySelector('.cover[role=status]'),
    )
  }

  /** The system's back: key, gesture or the browser's button. No hand is quicker than a frame. */
  async back(): Promise<void> {
    await this.nextFrame()
    await this.page.evaluate(() => history.back())
  }

  /** By hand, too: the address has followed the page. */
  async reload(): Promise<void> {
    await this.nextFrame()
    await this.page.reload()
  }

  /** A picture for your own eyes: test-results/shots/<name>.png */
  async shot(name: string): Promise<void> {
    await this.page.screenshot({ path: `test-results/shots/${name}.png` })
  }

  /** Somebody else's phone, at the same school. */
  another(): Promise<Phone> {
    return this.newPhone()
  }

  /** By then the app has dealt with a tap. */
  private async nextFrame(): Promise<void> {
    await this.page.evaluate(() => new Promise(done => requestAnimationFrame(() => setTimeout(done))))
  }

  private async keep(values: Record<string, unknown>): Promise<void> {
    await this.load(plainPage)
    await this.page.evaluate(
      kept => {
        localStorage.clear()
        for (const [name, value] of kept) localStorage.setItem(name!, value!)
      },
      Object.entries(values).map(([name, value]) => [name, JSON.stringify(value)]),
    )
  }

  private async load(path: string): Promise<void> {
    // The browser follows the app's moves: a step back that is still to come would leave the new page again.
    await this.page.waitForFunction(() => {
      const top = document.querySelector<HTMLElement>('section.page.top')
      return !top || location.hash.startsWith(`#/${top.dataset.route}`)
    })
    const go = () => this.page.goto(`${this.address}/${path}`, { waitUntil: 'domcontentloaded' })
    // An app that moves by itself just then would keep its page.
    await go().catch(go)
  }

  private named(text: string): Locator {
    const labelled = this.page.locator(`[aria-label=${JSON.stringify(text)}], [alt=${JSON.stringify(text)}]`)
    return this.inSight(this.page.getByText(text, { exact: true }).or(labelled))
  }

  /** A page that is being left stays drawn for a moment, but nobody looks at it any more. */
  private inSight(found: Locator): Locator {
    return found.and(this.page.locator(':not(section.page:not(.top) *)')).filter({ visible: true })
  }

  private async ask<T>(operation: string, headers: Record<string, string>, fields = {}): Promise<T> {
    const address = `${this.address}/schoolApp/v1/api-user/${operation}`
    const response = await fetch(address, { method: 'POST', headers, body: new URLSearchParams(fields) })
    const answer = (await response.json()) as { code: number; msg: string; data: T }
    if (answer.code !== 1) throw new Error(`${operation} was refused: ${answer.msg}`)
    return answer.data
  }
}

/**
 * Waits without a word. `expect` describes the whole page each time it has looked in vain, which costs more
 * than the look: it is left to say what is wrong in the end.
 */
function comes(place: Locator, state: 'attached' | 'visible', timeout = 10_000): Promise<boolean> {
  return settles(place.waitFor({ state, timeout }))
}

function settles(wait: Promise<unknown>): Promise<boolean> {
  return wait.then(
    () => true,
    () => false,
  )
}

function asText(value: unknown): string {
  return typeof value === 'object' ? JSON.stringify(value) : String(value)
}

/** Collects what the pages of a phone complain about behind the user's back. */
function listen(page: Page, problems: string[]): void {
  page.on('pageerror', error => problems.push(error.stack ?? error.message))
  page.on('console', message => {
    const text = message.text()
    // The browser itself reports each refused request; the tests make many on purpose.
    const own = message.type() === 'error' && !text.startsWith('Failed to load resource')
    if (own || text.startsWith('[Vue warn]')) problems.push(text)
  })
}

interface Hand {
  address: string
  school: School
  problems: string[]
  hasty: boolean
  /** The phones of other people, each in a browser of its own. */
  others: BrowserContext[]
}

async function phone(page: Page, hand: Hand): Promise<Phone> {
  const { address, school, problems, hasty, others } = hand
  listen(page, problems)
  if (!hasty) await page.addInitScript(spareTime)
  const another = async () => {
    const context = await page.context().browser()!.newContext()
    others.push(context)
    return phone(await context.newPage(), hand)
  }
  return new Phone(page, address, school, another)
}

interface Fixtures {
  school: School
  app: Phone
  /** Errors and warnings in the console that belong to what a test does: test.use({ tolerated: [/…/] }) */
  tolerated: RegExp[]
  /** Taps follow each other as fast as they come, as those of a quick thumb: test.use({ hasty: true }) */
  hasty: boolean
}

export const test = base.extend<Fixtures, { server: Server }>({
  tolerated: [[], { option: true }],
  hasty: [false, { option: true }],

  server: [
    async ({}, use) => {
      const site = process.env.SITE ?? 'dist'
      const server = await startServer({ site, distance: () => distance * (0.5 + Math.random()) })
      await use(server)
      await server.close()
    },
    { scope: 'worker' },
  ],

  school: async ({ server }, use) => {
    server.school = new School({ print: () => {} })
    await use(server.school)
  },

  app: async ({ page, server, school, tolerated, hasty }, use) => {
    const problems: string[] = []
    const others: BrowserContext[] = []
    await use(await phone(page, { address: server.url, school, problems, hasty, others }))
    await Promise.all(others.map(context => context.close()))
    const unexpected = problems.filter(problem => !tolerated.some(pattern => pattern.test(problem)))
    expect(unexpected, 'Errors and warnings in the console').toEqual([])
  },
})
