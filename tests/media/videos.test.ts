/*
 * Uploads clips as a parent, opens them on a trial page and reads the state of the page's own
 * video elements. The helpers find the videos afresh on each call, so they follow the page as it
 * scrolls and is reopened. One test covers which video may play, one slows the network under a
 * very large file, and one feeds in files without a usable picture.
 */
import { readFileSync } from 'node:fs'
import type { School } from '../../school/school'
import { expect, type Phone, test } from '../fixtures'
import type { Hands } from '../harness/main'

declare const hands: Hands

/** Three seconds of a moving square. */
const clip = readFileSync(new URL('clip.mp4', import.meta.url))

function upload(school: School, name: string, bytes = clip): string {
  return school.attachments.add(school.people.parentOfOne, { name, type: 'video/mp4', bytes }).fileUrl
}

const videos = (app: Phone) => app.top.locator('video')
const paused = (app: Phone) =>
  videos(app).evaluateAll(all => all.map(video => (video as HTMLVideoElement).paused))
/**
 * The expected states show that a playing video loses this button name, so the first match moves
 * on to the next one.
 */
const startNext = (app: Phone) => app.tap(app.top.getByRole('button', { name: '播放视频' }).first())

test.beforeEach(async ({ app, school }) => app.as(school.people.parentOfOne))

test('one video plays at a time, only in sight, and none on a covered page', async ({ app, school }) => {
  const urls = ['a', 'b', 'c', 'd', 'e', 'f'].map(name => upload(school, `${name}.mp4`))
  await app.openTry('try/media/videos', { urls })
  // Those further down are not even asked for.
  await expect(app.top.locator('video[src]')).toHaveCount(3)

  // The clip lasts three seconds; without looping it would end and count as paused while the
  // states are being compared.
  await videos(app).evaluateAll(all => all.forEach(video => ((video as HTMLVideoElement).loop = true)))
  await startNext(app)
  await expect.poll(() => paused(app)).toEqual([false, true, true, true, true, true])
  await startNext(app)
  await expect.poll(() => paused(app)).toEqual([true, false, true, true, true, true])

  await videos(app).last().scrollIntoViewIfNeeded()
  // The second video is now out of sight and must stop, and the last one must not start by itself.
  await expect.poll(() => paused(app)).toEqual(Array(6).fill(true))
  await startNext(app)
  await expect.poll(() => paused(app)).toContain(false)
  // `void` drops the result of `open`, so `evaluate` does not wait for it.
  await app.page.evaluate(() => void hands.open('/try/moves' as never))
  await app.shows('try/moves')
  await app.back()
  await app.shows('try/media/videos')
  // Read once, without polling: on return nothing may be playing, not even briefly.
  expect(await paused(app)).toEqual(Array(6).fill(true))
})

test('a long video plays before it has come', async ({ app, school }) => {
  // The rest of the file is empty space, which a player leaves alone: "free" in the file's own words.
  const rest = Buffer.alloc(40_000_000)
  // An MP4 box starts with its size in four bytes, header included, followed by its four-letter
  // type. The size is therefore the whole 40,000,000.
  rest.writeUInt32BE(rest.length)
  rest.write('free', 4)
  await app.openTry('try/media/videos', { urls: [upload(school, '运动会.mp4', Buffer.concat([clip, rest]))] })
  const devtools = await app.page.context().newCDPSession(app.page)
  const line = { offline: false, latency: 20, downloadThroughput: 500_000, uploadThroughput: 500_000 }
  await devtools.send('Network.emulateNetworkConditions', line)
  await startNext(app)
  // At this speed the whole file would take 80 seconds.
  await expect
    .poll(() => videos(app).evaluate(video => (video as HTMLVideoElement).currentTime))
    .toBeGreaterThan(1)
})

test('a video that the phone can not show says so and can be opened otherwise', async ({ app, school }) => {
  const soundAlone = readFileSync(new URL('../../school/pictures/circle/song.mp3', import.meta.url))
  // The first file is valid sound under a video type, the second cannot be decoded at all. Both
  // must end in the same message.
  for (const bytes of [soundAlone, Buffer.from('no video')]) {
    await app.openTry('try/media/videos', { urls: [upload(school, '旧.mp4', bytes)] })
    await startNext(app)
    await app.sees('视频无法在这里播放')
  }
  // A browser shows it by itself, a phone with its own player.
  const shown = app.page.waitForEvent('popup')
  // The wait for the popup is already running, so a quick opening cannot be missed.
  await app.tap('下载后打开')
  await shown
})
