/*
 * Uploads files to a running school server over HTTP and checks what their addresses then give
 * back. The upload answer carries an id and a fileUrl: plain fetch calls, sent without the
 * client's headers, read the address, while renaming, deleting and handing in name the file by its
 * id. Signing in as somebody else between two requests shows which answers depend on the person.
 */
import { expect } from '@playwright/test'
import { Client, test } from './client'

/**
 * 31 is odd, so any 256 neighbouring entries hold each byte value once (index 9 gives 279 % 256 =
 * 23). A text conversion on the way, or a slice a few bytes off, would therefore show up.
 */
const everyByte = Uint8Array.from({ length: 70_000 }, (_, index) => (index * 31) % 256)

test('an uploaded file comes back byte for byte, whole or in part', async ({ server, client }) => {
  await client.as(server.school.people.parentOfOne)
  const { data } = await client.upload('生日 "快乐"&100%.mp4', everyByte, 'video/mp4')
  expect(data.fileName).toBe('生日 "快乐"&100%.mp4')
  expect(data.fileUrl).toContain(`${server.url}/schoolApp/files/`)

  const whole = await fetch(data.fileUrl)
  expect(whole.headers.get('content-type')).toBe('video/mp4')
  expect(new Uint8Array(await whole.arrayBuffer())).toEqual(everyByte)

  // The header's last byte is inclusive while slice excludes its end, hence to - 1: 100-199 pairs
  // with slice(100, 200), and bytes=-5 means the last five bytes, 69995 to 69999.
  for (const [range, from, to] of [
    ['bytes=100-199', 100, 200],
    ['bytes=69990-', 69_990, 70_000],
    ['bytes=-5', 69_995, 70_000],
  ] as const) {
    const part = await fetch(data.fileUrl, { headers: { range } })
    expect([part.status, part.headers.get('content-range')]).toEqual([206, `bytes ${from}-${to - 1}/70000`])
    expect(new Uint8Array(await part.arrayBuffer())).toEqual(everyByte.slice(from, to))
  }
  // The last byte has index 69999, so a range starting at 70000 holds nothing and is answered with
  // 416.
  expect((await fetch(data.fileUrl, { headers: { range: 'bytes=70000-' } })).status).toBe(416)
})

test('an uploaded page never runs beside the tokens', async ({ server, client }) => {
  await client.as(server.school.people.parentOfOne)
  // The pairs cover a page name under an image type, an SVG, and a page type without an extension.
  // All must come back as a download of plain bytes, so a browser saves them instead of rendering
  // them.
  for (const [name, type] of [
    ['a.html', 'image/png'],
    ['a.svg', 'image/svg+xml'],
    ['page', 'text/html'],
  ]) {
    const { data } = await client.upload(name, '<script>alert(1)</script>', type)
    const { headers } = await fetch(data.fileUrl)
    expect(headers.get('content-type'), name).toBe('application/octet-stream')
    expect(headers.get('content-disposition'), name).toMatch(/^attachment/)
  }
})

test('people rename and delete their own files; what was handed in stays', async ({ server, client }) => {
  const { school } = server
  await client.as(school.people.parentOfOne)
  const kept = (await client.upload('作业.png', everyByte, 'image/png')).data
  const gone = (await client.upload('草稿.png', everyByte, 'image/png')).data
  school.attachments.keepWhile(id => id === kept.id)

  const stranger = new Client(server)
  await stranger.as(school.people.parentOfTwo)
  const remove = 'api-public/delAttachment'
  // Has to run before the owner deletes the file, since the fetch after it must still find it.
  expect(await stranger.ask(remove, { id: String(gone.id) })).toMatchObject({ code: 0 })
  expect((await fetch(gone.fileUrl)).status).toBe(200)

  const rename = 'api-homework/updateAttachementName'
  expect(await client.ask(rename, { id: String(kept.id), fileName: '' })).toMatchObject({ code: 0 })
  expect(await client.ask(rename, { id: String(kept.id), fileName: '数学作业.png' })).toMatchObject({
    code: 1,
  })
  expect(school.attachments.items([kept.id])).toMatchObject([{ fileName: '数学作业.png' }])

  // Both deletions are answered with code 1, but the file that the keepWhile condition holds on to
  // stays readable; only the other address turns to 404.
  for (const { id } of [kept, gone])
    expect(await client.ask(remove, { id: String(id) })).toMatchObject({ code: 1 })
  expect((await fetch(kept.fileUrl)).status).toBe(200)
  expect((await fetch(gone.fileUrl)).status).toBe(404)
})

test('files are found by their whole address alone, and handed in by those who may', async ({
  server,
  client,
}) => {
  const { school } = server
  const { classTeacher, parentOfOne, parentOfTwo } = school.people
  await client.as(parentOfOne)
  const { data } = await client.upload('病历.png', everyByte, 'image/png')
  const [, key] = /files\/\d+-([^/]+)/.exec(data.fileUrl)!
  expect((await fetch(data.fileUrl.replace(key!, ''))).status).toBe(404)
  expect((await fetch(data.fileUrl.replace(`-${key}`, ''))).status).toBe(404)

  const form = school.leave.model('事假')
  const written = school.leave.record({ by: parentOfTwo.identities()[0]! }).results
  // Contents of type 4 receive the uploaded file's id, the others the results of a leave the
  // school wrote itself, so the attachment is what the answers below turn on.
  const results = form.contents.map(({ id, type }) =>
    type === 4 ? { contentId: id, result: data.id } : written.find(({ contentId }) => contentId === id),
  )
  const leave = { modelId: String(form.id), nesting: '1', leaveResultList: JSON.stringify(results) }
  const notice = { title: '通知', content: '内容', attachments: String(data.id), type: '1', obj: '1' }
  const refused = { code: 0, msg: '附件不存在，请重新上传' }
  await client.as(parentOfTwo)
  expect(await client.ask('api-leave/Commit/AddLeaveCommit', leave)).toMatchObject(refused)
  await client.as(classTeacher)
  expect(await client.ask('api-notice/class/release', notice)).toMatchObject(refused)
  await client.as(parentOfOne)
  // The very body refused to parentOfTwo is accepted from the uploader.
  expect(await client.ask('api-leave/Commit/AddLeaveCommit', leave)).toMatchObject({ code: 1 })
})
