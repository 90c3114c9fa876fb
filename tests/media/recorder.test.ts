/*
 * Records from the browser's microphone, by taps or with a held finger, and checks what is sent,
 * kept or thrown away. Before each test getUserMedia is wrapped so that the tracks it hands out
 * are remembered, and hears asks whether one is still live. The stored file is checked twice:
 * readMp3 walks through its frames, and the browser decodes it.
 */
import { expect, type Phone, test } from '../fixtures'
import type { Hands } from '../harness/main'
import { press } from './hand'
import { readMp3 } from './mp3'

declare const hands: Hands
/** Of every microphone that the app has opened. */
declare const tracks: MediaStreamTrack[]

const route = 'try/media/recorder'

test.beforeEach(async ({ app, school }) => {
  // Runs in each document before its own scripts, so the app finds the wrapped getUserMedia from
  // the start.
  await app.page.addInitScript(() => {
    const devices = navigator.mediaDevices
    // Blank pages have none.
    if (!devices) return
    const open = devices.getUserMedia.bind(devices)
    const tracks: MediaStreamTrack[] = []
    devices.getUserMedia = async wanted => {
      const stream = await open(wanted)
      tracks.push(...stream.getTracks())
      return stream
    }
    Object.assign(window, { tracks })
  })
  await app.as(school.people.parentOfOne)
})

/** Whether one of them is still on. */
const hears = (app: Phone) => app.page.evaluate(() => tracks.some(({ readyState }) => readyState === 'live'))

test('what is read aloud arrives as mp3 and can be heard', async ({ app, school }) => {
  await app.openTry(route)
  await app.tap('点击开始录音')
  // Three seconds into the recording, which is why the file must be longer than 3 seconds; the
  // bound of 6 leaves room for a slow stop.
  await app.sees('剩余：9分57秒')
  await app.tap('点击结束录音')
  await app.top.getByRole('button', { name: /^播放 录音/ }).waitFor()
  expect(await hears(app)).toBe(false)

  const [sound] = await app.page.evaluate(
    route =>
      hands.topmost<{ sounds: { id: number; fileUrl: string; remark: string }[] }>(route as never)!.sounds!,
    route,
  )
  // readMp3 throws where a frame does not start right after the last one. At 96000 bit/s and 16000
  // Hz a frame without padding takes 72 * 96000 / 16000 = 432 bytes and lasts 576 / 16000 = 0.036
  // seconds.
  const { kinds, seconds } = readMp3(school.attachments.file(sound!.id)!.bytes)
  expect(kinds).toEqual(['16000 Hz, 96000 bit/s, mono'])
  expect(seconds).toBeGreaterThan(3)
  expect(seconds).toBeLessThan(6)
  // Precision -1 allows a difference below 5 seconds, while the 0 further down allows less than
  // 0.5.
  expect(Number(sound!.remark)).toBeCloseTo(seconds, -1)

  const decoded = await app.page.evaluate(async url => {
    const bytes = await (await fetch(url)).arrayBuffer()
    const heard = await new OfflineAudioContext(1, 1, 16_000).decodeAudioData(bytes)
    return { seconds: heard.duration, loudest: Math.max(...heard.getChannelData(0)) }
  }, sound!.fileUrl)
  expect(decoded.seconds).toBeCloseTo(seconds, 0)
  expect(decoded.loudest).toBeGreaterThan(0.1)
})

test('a held button sends to whom one spoke; sliding up forgets, a touch is too short', async ({ app }) => {
  await app.openTry(route)
  // The button's name changes while it is held, so both beginnings have to match.
  const button = app.top.getByRole('button', { name: /^(按住|松开)/ })
  const said = app.top.getByTestId('said')

  let finger = await press(app.page, button)
  await app.sees('2″')
  await finger.release()
  await expect(said).toHaveText(/^小明 [23] [23]$/)

  await app.tap('小红')
  finger = await press(app.page, button)
  await app.sees('1″')
  await finger.slideUp(120)
  await app.sees('松开手指，取消发送')
  await finger.release()
  await expect.poll(() => hears(app)).toBe(false)

  finger = await press(app.page, button)
  await finger.release()
  await app.toast('录音时间太短')
  await expect.poll(() => hears(app)).toBe(false)
  // Unchanged since the first message: neither the slide nor the short touch sent anything to 小红.
  await expect(said).toHaveText(/^小明 [23] [23]$/)
})

test('what could not be sent waits, and never goes to another child', async ({ app }) => {
  await app.openTry(route)
  // Cuts off a single upload, so 发送 can succeed later.
  await app.page.route('**/api-public/upload', route => route.abort(), { times: 1 })
  const finger = await press(app.page, app.top.getByRole('button', { name: '按住 说话' }))
  await app.sees('1″')
  await finger.release()
  await app.toast('网络连接失败，请稍后重试')

  const waiting = app.top.getByText('未发送的录音')
  await expect(waiting).toBeVisible()
  // The unsent recording stays with the child it was spoken to: hidden for 小红, there again for 小明.
  await app.tap('小红')
  await expect(waiting).toBeHidden()
  await app.tap('小明')
  await app.tap('发送')
  await expect(app.top.getByTestId('said')).toHaveText(/^小明/)
  await expect(waiting).toBeHidden()
})

test('whatever breaks in ends the recording and keeps it; a page that was left has forgotten it', async ({
  app,
}) => {
  await app.openTry(route)
  const waiting = app.top.getByText('未发送的录音')
  // The call is played by a mute event on the track opened last, the one now recording.
  const interruptions = {
    'another page': () => app.page.evaluate(() => void hands.open('/try/moves' as never)),
    'a call': () => app.page.evaluate(() => void tracks.at(-1)!.dispatchEvent(new Event('mute'))),
    'a sound': () => app.tap(app.top.getByRole('button', { name: /^播放/ }).first()),
  }
  for (const [index, breakIn] of Object.values(interruptions).entries()) {
    await app.tap('点击开始录音')
    await app.sees('剩余：9分58秒')
    await breakIn()
    await app.toast('录音被打断，已为您保留')
    await expect.poll(() => hears(app)).toBe(false)
    // The first interruption put a page on top, which must be closed before the recorder is
    // topmost again. Each round adds one kept recording, hence index + 1.
    if (index === 0) await app.back()
    await expect(waiting).toHaveCount(index + 1)
  }

  await app.tap('点击开始录音')
  await app.sees('剩余：9分58秒')
  await app.back()
  await app.shows('pages/tab/index/index')
  await expect.poll(() => hears(app)).toBe(false)
})

test('a recording ends by itself when it is full, and is sent', async ({ app }) => {
  // With longest at 2 the recording stops without a tap on 点击结束录音.
  await app.openTry(route, { longest: 2 })
  await app.tap('点击开始录音')
  await app.toast('已录满2秒，自动结束')
  await app.top.getByRole('button', { name: /^播放 录音/ }).waitFor()
  await app.sees('点击开始录音')
  expect(await hears(app)).toBe(false)
})

test('what keeps a recording from beginning is said', async ({ app }) => {
  const begin = app.top.getByRole('button', { name: '点击开始录音' })
  await app.openTry(route)
  await app.page.evaluate(() => {
    navigator.mediaDevices.getUserMedia = async () => {
      // Browsers report a refused permission under this error name.
      throw new DOMException('', 'NotAllowedError')
    }
  })
  await begin.tap()
  await app.sees('您已经永久拒绝录音权限，请在应用设置中手动打开')
  await app.tap('取消')
  await expect(begin).toBeEnabled()

  await app.openTry(route)
  await app.page.route('**/mp3.worker-*.js', line => line.abort())
  await begin.tap()
  await app.toast('无法录音：录音功能没有加载成功，请检查网络')
  await expect(begin).toBeEnabled()
  // When the encoder did not load, no microphone may be left on.
  expect(await hears(app)).toBe(false)
})

test.describe('an encoder that breaks down', () => {
  test.use({ tolerated: [/disk full/] })

  test('is told, and the next recording can begin', async ({ app }) => {
    // This worker reports ready and ignores the sound, then throws at "end", so the failure comes
    // when the recording is stopped, not when it begins.
    await app.page.route('**/mp3.worker-*.js', line =>
      line.fulfill({
        contentType: 'text/javascript',
        body: 'onmessage = ({ data }) => { if (data === "end") throw Error("disk full") }; postMessage("ready")',
      }),
    )
    await app.openTry(route)
    await app.tap('点击开始录音')
    await app.sees('剩余：9分58秒')
    await app.tap('点击结束录音')
    await app.toast('录音没有保存成功，请重新录制')
    await expect(app.top.getByRole('button', { name: '点击开始录音' })).toBeEnabled()
  })
})
