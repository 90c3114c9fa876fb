/*
 * Tries the camera, the code scanner, the permissions, the position, the sound and the opening of
 * outside addresses through `window.phone` in a real browser. A browser function is replaced only
 * where a case would not come up by itself, such as a code before the camera or a missing device.
 * What happens to streams, sounds and elements is worked out inside the page, and plain values
 * come back to be compared.
 */
import { expect, test } from './fixture'

test('the live camera gives the picture that the preview shows, and is off after the page', async ({
  phone,
}) => {
  await phone.context().grantPermissions(['camera'])
  const result = await phone.evaluate(async () => {
    const video = document.createElement('video')
    // The box is 1 to 2, so a snapshot cut to the preview has a shape of 300 / 600 = 0.5, whatever
    // shape the camera delivers.
    video.style.cssText = 'width: 300px; height: 600px'
    document.body.append(video)
    const events = { onRunning: () => {}, onFailed: (_reason: string) => {} }
    const running = new Promise<void>((resolve, reject) => {
      events.onRunning = resolve
      events.onFailed = reject
    })
    const camera = window.phone.startCamera(video, 'front', events)
    await running
    const image = Object.assign(new Image(), { src: await camera.snapshot() })
    await image.decode()
    // Fetched before `stop()`, so that its state can be read even if stopping takes the stream off
    // the video.
    const track = (video.srcObject as MediaStream).getVideoTracks()[0]
    camera.stop()
    return { shape: image.width / image.height, state: track.readyState }
  })
  expect(result.shape).toBeCloseTo(0.5, 2)
  expect(result.state).toBe('ended')
})

test('the scanner ends with the first code, or when it is closed, and turns the camera off', async ({
  phone,
}) => {
  const scan = () => phone.evaluate(async () => ({ text: await window.phone.scanCode() }))
  expect(await scan()).toEqual({ text: undefined })
  await expect(phone.locator('.toast')).toHaveText('当前浏览器不支持扫码')

  // Chromium reads codes on phones only: here three frames without one, then a code.
  await phone.addInitScript(() => {
    // Lies outside the class, so a second scan on the same page counts on from where the first one
    // stopped.
    let frames = 0
    const detect = async () => (++frames % 4 ? [] : [{ rawValue: '6901234567892' }])
    Object.assign(window, {
      BarcodeDetector: class {
        detect = detect
      },
    })
  })
  // Init scripts run when a document loads, so the detector is there only after this.
  await phone.reload()
  await phone.waitForFunction(() => 'phone' in window)
  await phone.context().grantPermissions(['camera'])
  expect(await scan()).toEqual({ text: '6901234567892' })
  await expect(phone.locator('video')).toHaveCount(0)

  // Not awaited yet: this scan settles when the button is tapped.
  const closed = scan()
  await phone.getByText('关闭').tap()
  expect(await closed).toEqual({ text: undefined })
  await expect(phone.locator('video')).toHaveCount(0)
})

test('a refused camera is told from a missing one', async ({ phone }) => {
  // Refused before anybody could be asked: for good.
  await phone.context().clearPermissions()
  await phone.evaluate(() => {
    navigator.mediaDevices.getUserMedia = async () => {
      throw new DOMException('', 'NotAllowedError')
    }
  })
  expect(await phone.evaluate(() => window.phone.askRight('CAMERA'))).toBe(-1)
  await phone.evaluate(() => {
    navigator.mediaDevices.getUserMedia = async () => {
      throw new DOMException('', 'NotFoundError')
    }
  })
  // A missing device rejects with a message, where the refusal above resolved to -1.
  await expect(phone.evaluate(() => window.phone.askRight('CAMERA'))).rejects.toThrow('没有找到可用的设备')
  expect(await phone.evaluate(() => window.phone.hasRight('camera'))).toBe(false)
})

test('a place lies where Chinese maps draw it', async ({ phone }) => {
  await phone.context().grantPermissions(['geolocation'])
  await phone.context().setGeolocation({ longitude: 116.404, latitude: 39.915, accuracy: 12 })
  const place = await phone.evaluate(() => window.phone.position())
  // The browser is given WGS-84, while Chinese maps use GCJ-02, which lies here about 0.0062
  // degrees further east and 0.0014 further north.
  expect(place.longitude).toBeCloseTo(116.41024, 4)
  expect(place.latitude).toBeCloseTo(39.9164, 4)
  expect(place.accuracy).toBe(12)
})

test('one sound at a time', async ({ phone }) => {
  const wave = `data:audio/wav;base64,${silence(8000).toString('base64')}`
  const result = await phone.evaluate(async wave => {
    const [first, second] = [window.phone.player(wave), window.phone.player(wave)]
    // Only the second sound is awaited. Starting it has to stop the first and put that one back to
    // 0.
    const ended = new Promise<void>(resolve => second.onEnd(resolve))
    first.play()
    second.play()
    await ended
    return { first: first.position.value, length: second.length.value, playing: second.playing.value }
  }, wave)
  expect(result).toEqual({ first: 0, length: 1, playing: false })
})

/** One second for every 8000 samples. */
function silence(samples: number): Buffer {
  // A header of 44 bytes, then samples of 8 bits, for which 128 is the middle and therefore
  // silence.
  const wave = Buffer.alloc(44 + samples, 128)
  wave.write('RIFF', 0)
  // Counts what follows this field: the whole file without its first 8 bytes.
  wave.writeUInt32LE(36 + samples, 4)
  wave.write('WAVEfmt ', 8)
  wave.writeUInt32LE(16, 16)
  wave.writeUInt16LE(1, 20)
  wave.writeUInt16LE(1, 22)
  wave.writeUInt32LE(8000, 24)
  wave.writeUInt32LE(8000, 28)
  wave.writeUInt16LE(1, 32)
  wave.writeUInt16LE(8, 34)
  wave.write('data', 36)
  wave.writeUInt32LE(samples, 40)
  return wave
}

test('no address from outside runs inside the app', async ({ phone }) => {
  // URL parsers drop leading blanks and line breaks, so the second entry is still a script.
  const refused = [
    'javascript:document.title="run"',
    ' java\nscript:document.title="run"',
    'data:text/html,<script>1</script>',
    'file:///etc/passwd',
    'blob:http://localhost/x',
    'about:blank',
    'no address',
  ]
  for (const url of refused) {
    expect(await phone.evaluate(url => window.phone.openOutside(url), url), url).toBe(false)
  }
  const opened = phone.waitForEvent('popup')
  expect(await phone.evaluate(() => window.phone.openOutside(`${location.origin}/?outside`))).toBe(true)
  expect(await (await opened).evaluate(() => window.opener)).toBeNull()
})
