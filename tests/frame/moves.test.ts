import type { Page } from '@playwright/test'
import { expect, type Phone, test } from '../fixtures'
import type { Hands } from '../harness/main'
import { show } from './hands'

const home = 'pages/tab/index/index'
const moves = 'try/moves'

declare const hands: Hands

/** Routes and the parameter `n` of what is on the stack, from the bottom. */
async function stack(page: Page): Promise<string[]> {
  return page.evaluate(() => hands.pages().map(({ route }) => route))
}

const shownParameters = (app: Phone) => app.top.getByTestId('parameters')

async function opened(app: Phone, count: number): Promise<void> {
  for (let n = 1; n <= count; n++) {
    await app.page.evaluate(async n => void (await hands.open('/try/moves' as never, { n })), n)
  }
}

const shows = (app: Phone, n: number) => expect(shownParameters(app)).toHaveText(`{"n":"${n}"}`)

test.beforeEach(async ({ app, school }) => {
  await app.as(school.people.classTeacher)
})

test('a page reads exactly what it was opened with, also after a reload', async ({ app }) => {
  const roster = Array.from({ length: 4000 }, (_, id) => ({ id, name: `学生${id}&=%` }))
  const given = { a: '1&b=2%#?', b: '换行\n"引号" 😀', nothing: undefined, yes: true, roster }
  const read = { a: given.a, b: given.b, yes: 'true', roster: JSON.stringify(roster) }
  await app.openTry(moves)
  await app.page.evaluate(async given => void (await hands.open('/try/moves' as never, given)), given)
  const text = () => shownParameters(app).textContent()
  await expect.poll(async () => (await text()) === JSON.stringify(read)).toBe(true)
  await app.reload()
  await expect.poll(async () => (await text()) === JSON.stringify(read)).toBe(true)
})

test('addresses of others are read as they come and opened from the folder of the page', async ({ app }) => {
  const cases: [address: string, parameters: Record<string, string>][] = [
    ['/try/moves?a=1&&b=2&', { a: '1', b: '2' }],
    ['moves?a=100%&c=x=y?z', { a: '100%', c: 'x=y?z' }],
    ['./moves', {}],
    ['../try/moves?a=%E4%BD%A0', { a: '%E4%BD%A0' }],
  ]
  await app.openTry(moves)
  for (const [address, parameters] of cases) {
    await app.page.evaluate(address => hands.goTo(address), address)
    await expect(shownParameters(app)).toHaveText(JSON.stringify(parameters))
  }
  expect(await app.page.evaluate(() => hands.goTo('/try/nowhere'))).toBe(false)
  await app.toast('页面不存在')
  expect(await app.page.evaluate(() => hands.goTo('/try/unbuilt'))).toBe(false)
  await app.toast('该功能暂未开放')
  expect(await stack(app.page)).toEqual([home, moves, moves, moves, moves, moves])
})

test("the browser's keys and the app's moves go the same way", async ({ app }) => {
  await app.openTry(moves, { n: 0 })
  await opened(app, 3)
  await shows(app, 3)
  await app.back()
  await shows(app, 2)
  await app.page.evaluate(() => history.forward())
  await shows(app, 3)
  await app.page.evaluate(() => history.go(-2))
  await shows(app, 1)
  await opened(app, 2)

  await app.reload()
  await shows(app, 2)
  await app.tap('返回')
  await shows(app, 1)
  await app.page.evaluate(() => void hands.back(9))
  await app.shows(home)
  expect(await stack(app.page)).toEqual([home])
})

/** The browser's entries follow the pages a moment later: what happens before they have, or on their way. */
test.describe('while the browser still follows the pages', () => {
  const ways = {
    'back from a page': { stay: 0, leave: () => void hands.back(), below: [home] },
    'forward to a page that stays': { stay: 1, leave: () => history.back(), below: [home, moves] },
  }
  for (const [way, { stay, leave, below }] of Object.entries(ways)) {
    test(`an address that is set opens: on the way ${way}`, async ({ app }) => {
      await app.openTry(moves, { stay })
      await app.page.waitForFunction(() => location.hash.includes('stay'))
      await app.page.evaluate(() => {
        history.go = by => {
          Reflect.deleteProperty(history, 'go')
          history.go(by)
          location.hash = '#/try/moves?n=5'
        }
      })
      await app.page.evaluate(leave)
      await shows(app, 5)
      expect(await stack(app.page)).toEqual([...below, moves])
      await app.page.waitForFunction(() => location.hash.includes('n=5'))
      await app.back()
      await app.shows(below.at(-1)!)
      await expect.poll(() => stack(app.page)).toEqual(below)
    })
  }

  test('a reload brings back the pages that were open', async ({ app }) => {
    await app.openTry(moves, { n: 0 })
    await opened(app, 1)
    const reloaded = async (move: () => void) => {
      const loaded = app.page.waitForEvent('load')
      await app.page.evaluate(move)
      await loaded
    }
    await reloaded(() => {
      void hands.open('/try/moves' as never, { n: 2 })
      location.reload()
    })
    await shows(app, 2)
    expect(await stack(app.page)).toEqual([home, moves, moves, moves])

    await reloaded(() => {
      history.go = by => {
        Reflect.deleteProperty(history, 'go')
        history.go(by)
        location.reload()
        // The browser may drop it for its own way back.
        setTimeout(() => location.reload(), 1000)
      }
      void hands.back()
    })
    await shows(app, 1)
    expect(await stack(app.page)).toEqual([home, moves, moves])
    await app.page.waitForFunction(() => location.hash.includes('n=1'))

    await opened(app, 2)
    await show(app, false)
    await app.page.evaluate(() => hands.back(2))
    await app.page.waitForFunction(() => location.hash.includes('n=1'))
    await reloaded(() => {
      // A phone throws away a window in the background without a word: nothing is kept any more.
      Storage.prototype.setItem = () => {}
      location.reload()
    })
    await shows(app, 1)
    expect(await stack(app.page)).toEqual([home, moves, moves])
    await app.back()
    await shows(app, 0)

    // Where that can't be read, the address still counts.
    await app.page.waitForFunction(() => location.hash.includes('n=0'))
    await reloaded(() => {
      addEventListener('pagehide', () => {
        for (const key of Object.keys(sessionStorage)) sessionStorage.setItem(key, '{')
      })
      location.reload()
    })
    await shows(app, 0)
    expect(await stack(app.page)).toEqual([home, moves])
  })
})

test.describe('a browser that refuses a step', () => {
  test.use({ tolerated: [/too many steps/] })

  test('is in line again with the next one', async ({ app }) => {
    await app.openTry(moves, { n: 0 })
    await app.page.evaluate(async () => {
      const push = history.pushState.bind(history)
      const refused = new Promise<void>(settled => {
        history.pushState = () => {
          history.pushState = push
          settled()
          throw new Error('too many steps')
        }
      })
      await hands.open('/try/moves' as never, { n: 1 })
      await refused
    })
    await app.page.evaluate(() => void hands.open('/try/moves' as never, { n: 2 }))
    await app.page.waitForFunction(() => location.hash.includes('n=2'))
    await app.back()
    await shows(app, 1)
  })
})

test('replace, relaunch and a switch of tab leave no way back to what they closed', async ({ app }) => {
  await app.openTry(moves, { n: 0 })
  await opened(app, 2)
  await app.page.evaluate(() => void hands.replace('/try/moves' as never, { n: 7 }))
  await shows(app, 7)
  await app.back()
  await shows(app, 1)

  await app.page.evaluate(() => void hands.switchTab('/pages/tab/index/index'))
  await app.shows(home)
  const followed = () => app.page.waitForFunction(() => location.hash === '#/pages/tab/index/index')
  await followed()
  await app.page.evaluate(
    () =>
      new Promise<void>(arrived => {
        addEventListener('popstate', () => arrived(), { once: true })
        history.forward()
      }),
  )
  await followed()
  expect(await stack(app.page)).toEqual([home])

  await opened(app, 1)
  await app.page.evaluate(() => void hands.relaunch('/try/moves' as never, { n: 9 }))
  await shows(app, 9)
  expect(await stack(app.page)).toEqual([moves])
  await app.tap('返回')
  await app.shows(home)
})

test('a double tap opens a page once, however long its code takes', async ({ app }) => {
  await app.openTry(moves)
  await app.page.route('**/assets/*', async route => {
    await new Promise(late => setTimeout(late, 200))
    await route.continue()
  })
  await app.page.evaluate(async () => {
    await Promise.all([1, 2].map(() => hands.open('/try/ring' as never)))
  })
  expect(await stack(app.page)).toEqual([home, moves, 'try/ring'])
})

test('a page that refuses to be left stays, whichever way is tried', async ({ app }) => {
  await app.openTry(moves, { stay: 1 })
  await app.back()
  await app.page.waitForFunction(() => location.hash.includes('stay=1'))
  await app.tap('返回')
  await app.shows(moves)
  await app.page.evaluate(() => void hands.back())
  await app.shows(home)
})

test('a result reaches the page below, which shows again first', async ({ app }) => {
  await app.openTry(moves, { n: 0 })
  await opened(app, 1)
  await app.page.evaluate(async () => {
    const below = hands.pages<{ take(text: string): void }>().at(-2)?.page
    await hands.back()
    below?.take?.('三个附件')
  })
  await expect(app.top.getByTestId('received')).toHaveText('三个附件')
  await app.sees('shown 2')
})

test('an open question takes the way back before the page does', async ({ app }) => {
  await app.openTry(moves)
  const answer = app.page.evaluate(() => hands.tip.confirm('确定删除？').catch(() => 'refused'))
  await app.sees('确定删除？')
  await app.back()
  expect(await answer).toBe('refused')
  await app.shows(moves)
})

test('on a tab, too, the back closes what lies on top before it leaves the app', async ({ app }) => {
  await app.openTry(home)
  const panel = app.page.getByRole('dialog', { name: '请选择您要使用的身份' })
  const openPanel = async () => {
    await app.tap(app.top.locator('.who'))
    await expect(panel).toBeVisible()
  }
  await openPanel()
  const answer = app.page.evaluate(() => hands.tip.confirm('确定删除？').catch(() => 'refused'))
  await app.sees('确定删除？')
  await app.back()
  expect(await answer).toBe('refused')
  await expect(panel).toBeVisible()
  await app.back()
  await expect(panel).toBeHidden()

  // Whoever has closed it by hand leaves with the next back.
  await openPanel()
  await app.tap(app.top.locator('.who'))
  await expect(panel).toBeHidden()
  const left = app.page.waitForURL(url => !url.hash)
  await app.back()
  await left
})

test('an address that is asked for while the app still starts opens, too', async ({ app, school }) => {
  // Home waits for its menu for a moment.
  school.fail('api-home/selHome', { delay: 1000 })
  const start = app.page.waitForRequest('**/selHome')
  await app.page.goto(new URL(`/harness/index.html#/${home}`, app.page.url()).href, { waitUntil: 'commit' })
  await start
  await app.page.evaluate(() => (location.hash = '#/try/moves?n=5'))
  await shows(app, 5)
  expect(await stack(app.page)).toEqual([home, moves])
  // Also over the pages that come back after a reload.
  await app.page.route('**/assets/moves*', async route => {
    await app.page.evaluate(() => (location.hash = '#/try/ring'))
    await route.continue()
  })
  await app.reload()
  await app.shows('try/ring')
  expect(await stack(app.page)).toEqual([home, moves, 'try/ring'])
  await app.page.waitForFunction(() => location.hash === '#/try/ring' && history.state.place)
  await app.back()
  await shows(app, 5)
  await app.page.waitForFunction(() => location.hash.includes('n=5'))
  await app.back()
  await app.shows(home)
  expect(await stack(app.page)).toEqual([home])
})
