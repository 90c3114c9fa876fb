import { mkdtemp, writeFile } from 'node:fs/promises'
import { request } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect } from '@playwright/test'
import { School } from '../../school/school'
import { startServer, type SchoolServer } from '../../school/server'
import { test } from './client'

const schools = 'api-public/getSchoolList'

test('answers go wrong as often as a test says, then work again', async ({ server, client }) => {
  const { school } = server
  const address = `${server.url}/schoolApp/v1/${schools}`

  school.fail(schools, { status: 405 })
  expect((await fetch(address)).status).toBe(405)
  school.fail(schools, { body: '<html>' })
  expect(await (await fetch(address)).text()).toBe('<html>')
  school.fail(schools, { drop: true })
  await expect(fetch(address).then(answer => answer.text())).rejects.toThrow()
  school.fail(schools, { msg: '太晚了', times: 2 })
  for (const code of [0, 0, 1]) expect(await client.ask(schools)).toMatchObject({ code })

  const start = Date.now()
  school.fail(schools, { delay: 300 })
  expect(await client.ask(schools)).toMatchObject({ code: 1, data: [{ organizeName: '澄翊实验小学' }, {}] })
  expect(Date.now() - start).toBeGreaterThanOrEqual(295)
  expect(school.calls(schools)).toHaveLength(2)
})

test('odd requests are refused and the school lives on', async ({ server, client }) => {
  expect((await fetch(`${server.url}/schoolApp/v1/api-user/nothing`)).status).toBe(404)
  expect((await fetch(`${server.url}/schoolApp/v1/constructor`)).status).toBe(404)
  client.headers = { 'content-type': 'application/json' }
  expect(await client.ask('api-user/login', '{"username":')).toMatchObject({ code: 0 })
  expect(await client.ask('api-user/login', 'null')).toMatchObject({ code: 0 })
  client.headers = { 'content-type': 'multipart/form-data' }
  expect(await client.ask('api-public/upload', 'x')).toMatchObject({ code: 0 })
  client.headers = { 'content-type': 'multipart/form-data; boundary=b' }
  const half = '--b\r\nContent-Disposition: form-data; name="file"; filename="a.png"\r\n\r\nhalf a pic'
  expect(await client.ask('api-public/upload', half)).toMatchObject({ code: 0, msg: '请求内容无法识别' })
  client.headers = {}
  expect(await client.ask(schools)).toMatchObject({ code: 1 })
})

/** Sends a path as it is; `fetch` would tidy it first. */
function statusOf({ port }: SchoolServer, path: string): Promise<number | undefined> {
  return new Promise((resolve, reject) => {
    const asked = request({ port, path }, response => resolve(response.resume().statusCode))
    asked.on('error', reject).end()
  })
}

test('the app is served compressed, and nothing beside it', async () => {
  const site = await mkdtemp(join(tmpdir(), 'site-'))
  await writeFile(join(site, 'index.html'), '<p>澄翊</p>'.repeat(100))
  const server = await startServer({ site })
  try {
    const page = await fetch(server.url, { headers: { 'accept-encoding': 'br' } })
    expect(page.headers.get('content-encoding')).toBe('br')
    expect(await page.text()).toContain('澄翊')
    const again = await fetch(server.url, { headers: { 'if-none-match': page.headers.get('etag')! } })
    expect(again.status).toBe(304)
    for (const path of ['/../../etc/passwd', '/..%2f..%2fetc%2fpasswd', '/%00', '/%', '//']) {
      expect(await statusOf(server, path), path).toBe(404)
    }
    expect((await fetch(`${server.url}/schoolApp/images/people/girl.png`)).headers.get('content-type')).toBe(
      'image/webp',
    )
  } finally {
    await server.close()
  }
})

test('the seed has the people that everybody counts on', () => {
  const { directory, classes, people } = new School()
  for (const one of Object.values(classes))
    expect(directory.studentsIn(one).length).toBeGreaterThanOrEqual(30)
  expect(directory.holders('classTeacher', classes.grade3class1)).toMatchObject([
    { telephone: people.classTeacher.telephone },
  ])
  expect(directory.holders('gradeLeader', classes.grade3class1)).toMatchObject([
    { telephone: people.gradeLeader.telephone },
  ])
  const levels = [
    people.head,
    people.gradeLeader,
    people.classTeacher,
    people.subjectTeacher,
    people.parentOfOne,
  ]
  expect(levels.map(account => directory.mayAddress(account.identities()[0]))).toEqual([
    0,
    1,
    2,
    undefined,
    undefined,
  ])
  const names = directory.students.map(({ userName }) => userName)
  expect(new Set(names).size).toBe(names.length)
})
