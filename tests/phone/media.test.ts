/*
 * Drives the platform's picture, file and viewer functions in a real browser page through
 * window.phone. Most tests go through choose, which answers the browser's file chooser with
 * buffers built here and returns the addresses the page received; localFile then leads from an
 * address back to the bytes. The rest play the part of the system: they fake visibility changes,
 * go back in history or wait for a download. Whatever the system has to answer is awaited only
 * after the call that provokes it has started.
 */
import { readFileSync } from 'node:fs'
import type { Page } from '@playwright/test'
import { expect, test } from './fixture'
import { inShell } from './shell'

/**
 * Taken from the function's own signature, so a changed option shows up here as a type error.
 */
type Choice = Parameters<Window['phone']['choosePictures']>[0]

const lunch = new URL('../../school/pictures/circle/lunch-1.webp', import.meta.url)
const dot = 'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7'

/** A photo as phones make them: stored lying on its side, with the note to turn it by 90°. */
async function sidewaysPhoto(page: Page, width: number, height: number): Promise<Buffer> {
  // The picture is drawn in the browser, which has a JPEG encoder at hand; only the base64 after
  // the data URL's comma comes back to Node.
  const text = await page.evaluate(
    ([width, height]) => {
      const canvas = Object.assign(document.createElement('canvas'), { width, height })
      const context = canvas.getContext('2d')!
      context.fillStyle = '#00f'
      context.fillRect(0, 0, width, height)
      // Red fills the left half. Turned clockwise by 90°, the left side becomes the top, and that
      // is where the test looks for red.
      context.fillStyle = '#f00'
      context.fillRect(0, 0, width / 2, height)
      return canvas.toDataURL('image/jpeg', 1).split(',')[1]
    },
    [width, height] as const,
  )
  const jpeg = Buffer.from(text, 'base64')
  const turned = Buffer.from(
    'ffe1002245786966000049492a00080000000100120103000100000006000000000000000000',
    'hex',
  )
  // A JPEG starts with a two-byte marker that has to stay in front, so the note is inserted right
  // behind it.
  return Buffer.concat([jpeg.subarray(0, 2), turned.subarray(0, 36), jpeg.subarray(2)])
}

/** Starts a choice, answers the system's chooser, and gives what the page gets. */
async function choose(page: Page, wanted: Choice, files: { name: string; buffer: Buffer }[]) {
  // Listening starts before the choice, or the event could pass unseen. The choice itself is not
  // awaited yet: it settles only once the files are set, so awaiting it here would hang.
  const chooser = page.waitForEvent('filechooser')
  const addresses = page.evaluate(choice => window.phone.choosePictures(choice), wanted)
  const shown = await chooser
  await shown.setFiles(files.map(file => ({ ...file, mimeType: 'image/jpeg' })))
  return { shown, addresses: await addresses }
}

test('a compressed photo is small, upright and keeps its name; the full one is untouched', async ({
  phone,
}) => {
  // The percent sign, space, Chinese characters and # would each damage an address that carried
  // the name unescaped.
  const photo = { name: '100% 春游 #1.jpeg', buffer: await sidewaysPhoto(phone, 2400, 1800) }
  const { addresses } = await choose(phone, { count: 1, source: 'album', size: 'compressed' }, [photo])

  const sent = await phone.evaluate(async address => {
    const file = window.phone.localFile(address)!
    // Through the address, as a page shows it.
    const image = Object.assign(new Image(), { src: address })
    await image.decode()
    // One hundredth of 1200 × 1600. The colours meet at y = 8, so samples at 2 and 13 lie well
    // inside their halves despite blurring.
    const canvas = Object.assign(document.createElement('canvas'), { width: 12, height: 16 })
    const context = canvas.getContext('2d')!
    context.drawImage(image, 0, 0, 12, 16)
    const redAt = (y: number) => context.getImageData(6, y, 1, 1).data[0] > 200
    return {
      name: file.name,
      size: file.size,
      sides: [image.width, image.height],
      top: redAt(2),
      bottom: redAt(13),
    }
  }, addresses[0])
  // Stored as 2400 × 1800, upright it is 1800 × 2400, and scaled by two thirds 1200 × 1600.
  expect(sent).toMatchObject({ name: '100% 春游 #1.jpg', sides: [1200, 1600], top: true, bottom: false })
  expect(sent.size).toBeLessThan(photo.buffer.length)
  expect(addresses[0]).toMatch(/\.jpg$/)

  const full = await choose(phone, { count: 1, source: 'album', size: 'full' }, [photo])
  const size = await phone.evaluate(address => window.phone.localFile(address)!.size, full.addresses[0])
  expect(size).toBe(photo.buffer.length)
})

test('pictures of rare kinds go on as JPEG, and one that can not be read is named', async ({ phone }) => {
  // Four cases: a readable WebP that is converted, an undecodable HEIC and an empty PNG that are
  // refused by name, and a PNG with undecodable content that still goes on under its old name.
  const files = [
    { name: '午餐.webp', buffer: readFileSync(lunch) },
    { name: 'IMG_1.heic', buffer: Buffer.from('not a picture') },
    { name: '空.png', buffer: Buffer.alloc(0) },
    { name: '旧.png', buffer: Buffer.from('as it is') },
  ]
  for (const size of ['full', 'compressed'] as const) {
    const { addresses } = await choose(phone, { count: 9, source: 'album', size }, files)
    expect(addresses.map(address => decodeURI(address.replace(/.*#/, '')))).toEqual(['午餐.jpg', '旧.png'])
    await expect(phone.getByText('无法读取图片：IMG_1.heic、空.png')).toBeVisible()
    const start = await phone.evaluate(
      async address => [...new Uint8Array(await window.phone.localFile(address)!.slice(0, 2).arrayBuffer())],
      addresses[0]!,
    )
    // These two bytes open a JPEG, so the content was converted and not just the name, in full
    // size too.
    expect(start).toEqual([0xff, 0xd8])
  }
})

test('one choice gives at most as many pictures as asked for, and says so', async ({ phone }) => {
  const files = ['a', 'b', 'c', 'd'].map(name => ({ name: `${name}.jpg`, buffer: Buffer.from(name) }))
  // The browser's chooser knows only one file or several, not a maximum, so the fourth picture has
  // to be dropped afterwards.
  const { shown, addresses } = await choose(phone, { count: 3, source: 'album', size: 'full' }, files)
  expect(shown.isMultiple()).toBe(true)
  expect(addresses.map(address => address.slice(-6))).toEqual(['#a.jpg', '#b.jpg', '#c.jpg'])
  await expect(phone.getByText('最多选择3张图片')).toBeVisible()
})

test('cancelling gives nothing, and coming back from the chooser is no return to the app', async ({
  phone,
}) => {
  const result = await phone.evaluate(async () => {
    let returns = 0
    window.phone.onForeground(() => returns++)
    // Stands in for the system covering the page. The property must be configurable because it is
    // redefined on each call.
    const turn = (hidden: boolean) => {
      Object.defineProperty(document, 'hidden', { configurable: true, value: hidden })
      document.dispatchEvent(new Event('visibilitychange'))
    }

    // Kept as a promise, since it settles only after the cancel event sent below.
    const choice = window.phone.choosePictures({ count: 9, source: 'camera', size: 'both' })
    const input = document.querySelector('input[type=file]')!
    turn(true)
    input.dispatchEvent(new Event('cancel'))
    const pictures = await choice
    // The page becomes visible again after the choice has already settled, and still this must not
    // count as a return; the next hiding and showing must.
    turn(false)
    const afterChooser = returns
    turn(true)
    turn(false)
    return { pictures, takes: input.getAttribute('capture'), afterChooser, afterReturn: returns }
  })
  expect(result).toEqual({ pictures: [], takes: 'environment', afterChooser: 0, afterReturn: 1 })
})

test('Android offers the album alone: the app asks whether the camera is meant', async ({ phone }) => {
  await inShell(phone, {})
  const chosen = phone.evaluate(() =>
    window.phone.choosePictures({ count: 1, source: 'both', size: 'full' }).then(({ length }) => length),
  )
  const camera = phone.waitForEvent('filechooser')
  await phone.getByText('相机').tap()
  expect(await (await camera).element().getAttribute('capture')).toBe('environment')
  await (await camera).setFiles({ name: '1.jpg', mimeType: 'image/jpeg', buffer: Buffer.from('1') })
  expect(await chosen).toBe(1)
})

test('a downloaded web page is saved, never run beside the tokens', async ({ phone }) => {
  const saved = phone.waitForEvent('download')
  await phone.evaluate(() =>
    window.phone.openFile(new Blob(['<script>1</script>'], { type: 'text/html' }), '通知.html'),
  )
  expect((await saved).suggestedFilename()).toBe('通知.html')
})

test('back closes the picture and keeps the page below it', async ({ phone }) => {
  await phone.evaluate(() => window.phone.open('/pages/common_pages/previewMedias'))
  // The viewer has to be open before going back, so that the first step closes it and the second
  // leaves the page.
  await phone.evaluate(dot => window.phone.showPictures([dot]), dot)
  await phone.evaluate(() => history.back())
  await expect(phone.locator('.van-image-preview')).toBeHidden()
  await expect(phone.getByText('第二页')).toBeVisible()

  await phone.evaluate(() => history.back())
  await expect(phone.getByText('第一页')).toBeVisible()
  await expect(phone.getByText('第二页')).toBeHidden()
})

test('a picture that can not be had leaves nothing over the page, and is not saved', async ({ phone }) => {
  // The start index counts from zero, so 1 shows the second picture.
  expect(await phone.evaluate(dot => window.phone.showPictures([dot, dot], 1), dot)).toBe(true)
  await expect(phone.getByText('2 / 2')).toBeVisible()
  await phone.locator('.van-image-preview').tap()
  await expect(phone.locator('.van-image-preview')).toBeHidden()

  expect(await phone.evaluate(() => window.phone.showPictures(['/gone.png']))).toBe(false)
  await expect(phone.locator('.van-image-preview:visible')).toHaveCount(0)
  expect(await phone.evaluate(() => window.phone.saveToAlbum('/gone.png'))).toBe(false)
})
