import { readFileSync } from 'node:fs'
import { expect, type Phone, test } from '../fixtures'
import type { Hands } from '../harness/main'

declare const hands: Hands

test.beforeEach(async ({ app, school }) => {
  await app.as(school.people.classTeacher)
})

/** What a page gets from a call that covers the screen: the answer's data, or what it was rejected with. */
function call(app: Phone, name: 'getSchoolList' | 'commonUpload' = 'getSchoolList'): Promise<unknown> {
  return app.page.evaluate(async name => {
    const options = { message: '加载中', filePath: hands.fileOf('你好', '附件.txt') }
    try {
      const answer = await hands.api[name](options)
      return typeof answer === 'string' ? answer : answer.data
    } catch (reason) {
      return { rejected: reason }
    }
  }, name)
}

test('every operation reaches its path by its transport', async ({ app }) => {
  const operations = readFileSync(new URL('operations.tsv', import.meta.url), 'utf8')
    .trim()
    .split('\n')
    .map(line => line.split('\t') as [name: string, transport: string, path: string])
  await app.openTry('try/moves')
  await app.page.waitForLoadState('networkidle')
  const asked = await app.page.evaluate(
    async names => {
      const asked: Record<string, string[]> = {}
      let name = ''
      const note = (transport: string, url: string) => {
        // Home may ask for something on its own, but only once the call has left.
        asked[name] ??= [transport, new URL(url).pathname.replace('/schoolApp/v1/', '')]
      }
      window.fetch = (url, init) => {
        const type = new Headers(init?.headers).get('content-type')
        note(type === 'application/json' ? 'jsonRequest' : 'formDataRequest', String(url))
        return Promise.resolve(Response.json({ code: 1 }))
      }
      XMLHttpRequest.prototype.open = (_method: string, url: string | URL) => note('doUpload', String(url))
      XMLHttpRequest.prototype.setRequestHeader = () => {}
      XMLHttpRequest.prototype.send = function () {
        this.onload!(new ProgressEvent('load'))
      }
      const filePath = hands.fileOf('', 'a.txt')
      // An upload without a status is told as a failure: only where it went matters here.
      for (name of names) await hands.api[name as 'login']({ filePath }).catch(() => {})
      return asked
    },
    operations.map(([name]) => name),
  )
  expect(asked).toEqual(Object.fromEntries(operations.map(([name, ...way]) => [name, way])))
  const names = await app.page.evaluate(() => Object.keys(hands.api))
  expect(names.filter(name => !(name in asked))).toEqual(['uploadUrl'])
})

test('each failure ends in its own words, with the screen free again', async ({ app, school }) => {
  const cases: [how: Parameters<typeof school.fail>[1], rejected: string][] = [
    [{ status: 404 }, '请求地址出错'],
    [{ status: 405 }, '请求方式出错'],
    [{ status: 500 }, '网络或服务器出错'],
    [{ status: 502 }, '未知错误,请联系澄翊教育工作人员'],
    [{ code: 500 }, '服务器错误'],
  ]
  await app.openTry('try/moves')
  for (const name of ['getSchoolList', 'commonUpload'] as const) {
    for (const [how, rejected] of cases) {
      school.fail(name === 'commonUpload' ? 'api-public/upload' : 'api-public/getSchoolList', how)
      expect(await call(app, name)).toEqual({ rejected })
      await expect(app.page.getByRole('status')).toHaveCount(0)
    }
    await app.page.context().setOffline(true)
    expect(await call(app, name)).toEqual({ rejected: undefined })
    await expect(app.page.getByRole('status')).toHaveCount(0)
    await app.page.context().setOffline(false)
  }
  // A list is a list, or the answer is none.
  for (const body of ['<html>', '{"code":1,"data":"全部"}', '{"code":1,"data":{"id":1}}']) {
    school.fail('api-public/getSchoolList', { body })
    expect(await call(app)).toBeNull()
  }
})

test('the screen stays covered until the last call has ended', async ({ app }) => {
  await app.openTry('try/moves')
  let answer = () => {}
  await app.page.route('**/getSchoolList', async route => {
    await new Promise<void>(asked => (answer = asked))
    await route.continue()
  })
  const slow = call(app)
  const cover = app.page.getByRole('status')
  await expect(cover).toHaveText('加载中')
  await app.page.evaluate(() => hands.api.getSchoolClass({ message: '查询中' }))
  await expect(cover).toHaveText('加载中')
  answer()
  await slow
  await expect(cover).toHaveCount(0)
})

test('an expired sign-in leads to sign-in once and remembers the page to come back to', async ({ app }) => {
  await app.openTry('try/moves')
  const rejections = await app.page.evaluate(() => {
    window.fetch = () => Promise.resolve(Response.json({ code: 2001 }))
    const storage = { path: '/try/moves', data: { id: 5 } }
    // The first to hear of it knows of no page.
    const calls = [hands.api.getSchoolList({}), hands.api.getSchoolList({ storage })]
    return Promise.all(calls.map(call => call.then(String, reason => reason as string)))
  })
  expect(rejections).toEqual(['请先登录', '请先登录'])
  await app.shows('pages_other/login/login')
  const kept = await app.page.evaluate(() => ({ ...localStorage }) as Record<string, string>)
  expect(JSON.parse(kept.gotoPage!)).toEqual({ path: '/try/moves', data: { id: 5 } })
  expect([kept.token, kept.acctToken]).toEqual([undefined, undefined])
})

test('a late answer to a former sign-in does not end the present one', async ({ app, school }) => {
  school.fail('api-public/getSchoolList', { code: 2001, delay: 300 })
  await app.openTry('try/moves')
  await app.settles()
  await app.page.evaluate(async () => {
    const late = hands.api.getSchoolList({})
    localStorage.setItem('token', '"new"')
    await late.catch(() => {})
  })
  await app.shows('try/moves')
  expect(await app.page.evaluate(() => localStorage.acctToken as string)).toBeTruthy()
})

test('lists, records, nothing and zero arrive as they were meant', async ({ app, school }) => {
  await app.openTry('try/moves')
  await app.page.evaluate(() =>
    hands.api.getClassStu({
      data: { classes: [1, 2], none: [], record: { a: [1] }, left: undefined, out: null, zero: 0, no: false },
    }),
  )
  const { fields, headers } = school.calls('api-public/getClassStu').at(-1)!
  expect(fields).toEqual({ classes: ['1', '2'], none: '', record: '{"a":[1]}', zero: '0', no: 'false' })
  expect(headers.token).toBeTruthy()
})
