import { canvasFile } from './canvas'
import { isVideo, saveFile } from './files'
import { systemChooser } from './foreground'
import { fileNameOf, keepFile, localFile } from './local-file'
import { native } from './native'
import { choose, showLoading, toast } from './overlay'
import { fileOnPhone } from './phone-file'
import { top } from './screen/stack'

export type MediaSource = 'album' | 'camera' | 'both'

interface PictureChoice {
  /** The most pictures that one choice gives, 1 to 9. */
  count: number
  source: MediaSource
  /** "both" leaves it to the user, who is asked only where it matters. */
  size: 'full' | 'compressed' | 'both'
}

type Size = 'full' | 'compressed'

/** Kinds that every page shows as a picture. */
const common = /\.(jpe?g|png)$/i
/** Safari draws no more than 4096 × 4096 points. */
const longestSide: Record<Size, number> = { full: 4096, compressed: 1600 }
const quality: Record<Size, number> = { full: 0.92, compressed: 0.8 }
/** Pictures that are no bigger together go out as they are: there is nothing to decide. */
const worthAsking = 1_000_000

/**
 * Lets the user choose pictures; gives their local addresses, none when the user cancels. Those of rare
 * kinds become JPEG, and one that can't be read is named to the user.
 */
export async function choosePictures({ count, source, size }: PictureChoice): Promise<string[]> {
  const chosen = await chooseFiles('image/*', source, count > 1)
  if (chosen.length > count) toast(`最多选择${count}张图片`)
  const pictures = chosen.slice(0, count)
  const decided = size === 'both' ? await askForSize(pictures) : size
  return decided ? prepareAll(pictures, decided) : []
}

async function askForSize(pictures: File[]): Promise<Size | undefined> {
  const bytes = pictures.reduce((sum, { size }) => sum + size, 0)
  if (bytes <= worthAsking) return 'full'
  const megabytes = (bytes / 1_000_000).toFixed(1)
  return (['compressed', 'full'] as const)[await choose(['压缩图片', `原图（${megabytes} MB）`])]
}

async function prepareAll(pictures: File[], size: Size): Promise<string[]> {
  const uncover = showLoading('图片处理中')
  const free = holdFirstBack()
  const addresses: string[] = []
  const unreadable: string[] = []
  // One after the other: nine opened photos at once are too much for a small phone.
  for (const picture of pictures) {
    const ready = await prepare(picture, size)
    if (ready) addresses.push(keepFile(ready))
    else unreadable.push(picture.name)
  }
  uncover()
  free()
  if (unreadable.length) toast(`无法读取图片：${unreadable.join('、')}`, { milliseconds: 2500 })
  return addresses
}

/** Whoever leaves would have to choose them all again. */
function holdFirstBack(): () => void {
  const questions = top.value?.life.leave
  let warned = false
  const ask = () => {
    if (warned) return true
    toast('正在处理，再按一次退出', { milliseconds: 2000, ofPage: true })
    warned = true
    return false
  }
  questions?.add(ask)
  return () => questions?.delete(ask)
}

/** Lets the user choose or take a video; gives its local address, nothing when the user cancels. */
export async function chooseVideo({ source }: { source: MediaSource }): Promise<string | undefined> {
  const [file] = await chooseFiles('video/*', source, false)
  if (file?.size) return keepFile(file)
  if (file) toast(`无法读取视频：${file.name}`, { milliseconds: 2500 })
  return undefined
}

async function chooseFiles(accept: string, source: MediaSource, multiple: boolean): Promise<File[]> {
  // Other systems offer the camera beside the album by themselves.
  if (source !== 'both' || native !== 'android') return chooseFrom(source, accept, multiple)
  const decided = (['album', 'camera'] as const)[await choose(['相册', '相机'])]
  return decided ? chooseFrom(decided, accept, multiple) : []
}

function chooseFrom(source: MediaSource, accept: string, multiple: boolean): Promise<File[]> {
  const input = document.createElement('input')
  Object.assign(input, { type: 'file', accept, multiple, hidden: true })
  if (source === 'camera') input.setAttribute('capture', 'environment')
  // Safari forgets inputs that are not in the page before their choice arrives.
  document.body.append(input)
  const choice = new Promise<File[]>(resolve => {
    input.addEventListener('change', () => resolve([...(input.files ?? [])]))
    input.addEventListener('cancel', () => resolve([]))
  }).finally(() => input.remove())
  input.click()
  return systemChooser(choice)
}

/** The picture as JPEG within the longest side, or as it is where that gains nothing. */
async function prepare(file: File, size: Size): Promise<File | undefined> {
  if (!file.size) return undefined
  const isCommon = common.test(file.name)
  if (isCommon && size === 'full') return file
  try {
    const canvas = await drawWithin(file, longestSide[size])
    const drawn = await canvasFile(canvas, file.name.replace(/(\.\w+)?$/, '.jpg'), quality[size])
    return isCommon && drawn.size >= file.size ? file : drawn
  } catch {
    return isCommon ? file : undefined
  }
}

async function drawWithin(file: File, side: number): Promise<HTMLCanvasElement> {
  const picture = await createImageBitmap(file, { imageOrientation: 'from-image' })
  const scale = Math.min(1, side / Math.max(picture.width, picture.height))
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(picture.width * scale)
  canvas.height = Math.round(picture.height * scale)
  const context = canvas.getContext('2d')
  if (!context) throw new Error('No canvas')
  // JPEG knows no transparency and would turn it black.
  context.fillStyle = '#fff'
  context.fillRect(0, 0, canvas.width, canvas.height)
  context.imageSmoothingQuality = 'high'
  context.drawImage(picture, 0, 0, canvas.width, canvas.height)
  picture.close()
  return canvas
}

/** Puts a picture or video, local or on the net, into the phone's album. False when that fails. */
export async function saveToAlbum(address: string): Promise<boolean> {
  const name = fileNameOf(address)
  try {
    if (!native) {
      saveFile(localFile(address) ?? (await fetched(address)), name)
      return true
    }
    const { Media } = await import('@capacitor-community/media')
    const picture = { path: await fileOnPhone(address, name), albumIdentifier: await ownAlbum() }
    await (isVideo(name) ? Media.saveVideo(picture) : Media.savePhoto(picture))
    return true
  } catch {
    return false
  }
}

async function fetched(address: string): Promise<Blob> {
  const response = await fetch(address)
  if (!response.ok) throw new Error(`status ${response.status}`)
  return response.blob()
}

/** Android wants an album named; the app's own bears its name. */
async function ownAlbum(): Promise<string | undefined> {
  if (native !== 'android') return undefined
  const [{ Media }, { App }] = await Promise.all([
    import('@capacitor-community/media'),
    import('@capacitor/app'),
  ])
  const { name } = await App.getInfo()
  const find = async () => (await Media.getAlbums()).albums.find(album => album.name === name)?.identifier
  const known = await find()
  if (known) return known
  await Media.createAlbum({ name })
  return find()
}
