import { localFile } from './local-file'
import { native } from './native'
import { toast } from './overlay'
import { fileOnPhone } from './phone-file'

/** What a browser shows by itself without running anything that the file holds. */
const shownByBrowser = /^(application\/pdf|text\/plain|image\/(png|jpeg|gif|webp|bmp)|(audio|video)\/)/

const media = /^(audio|video)\//

const office = 'application/vnd.openxmlformats-officedocument'

/** Android finds no ending in a name with Chinese letters, and has to be told. */
const kinds: Record<string, string> = {
  '3gp': 'video/3gpp',
  csv: 'text/csv',
  doc: 'application/msword',
  docx: `${office}.wordprocessingml.document`,
  jpeg: 'image/jpeg',
  jpg: 'image/jpeg',
  m4a: 'audio/mp4',
  m4v: 'video/x-m4v',
  mov: 'video/quicktime',
  mp3: 'audio/mpeg',
  mp4: 'video/mp4',
  pdf: 'application/pdf',
  png: 'image/png',
  ppt: 'application/vnd.ms-powerpoint',
  pptx: `${office}.presentationml.presentation`,
  rar: 'application/vnd.rar',
  txt: 'text/plain',
  webm: 'video/webm',
  xls: 'application/vnd.ms-excel',
  xlsx: `${office}.spreadsheetml.sheet`,
  zip: 'application/zip',
}

const androidPackage = 'application/vnd.android.package-archive'
/** Left to itself, Android goes by the ending, and hands a program that somebody sent to its installer. */
const unknown = 'application/octet-stream'

const kindOf = (name: string) => kinds[name.slice(name.lastIndexOf('.') + 1).toLowerCase()]

export function isVideo(name: string): boolean {
  return kindOf(name)?.startsWith('video/') ?? false
}

/**
 * Opens a file (its content, its local address, or what `download` gave) with what the phone has for its
 * kind, which the name's ending tells. A browser shows or saves it. False when nothing opens it.
 */
export async function openFile(file: string | Blob, name: string): Promise<boolean> {
  if (native) return openOnPhone(file, name)
  const content = typeof file === 'string' ? localFile(file) : file
  if (!content) return false
  const { type } = content
  const plays = !media.test(type) || document.createElement('video').canPlayType(type)
  if (!plays) toast('这里无法播放，已为您下载')
  const shown = plays && shownByBrowser.test(type) && window.open(URL.createObjectURL(content), '_blank')
  if (!shown) saveFile(content, name)
  return true
}

/** Hands an Android package to the installer. False where the system installs none. */
export async function installPackage(file: string | Blob): Promise<boolean> {
  const name = 'update.apk'
  if (native === 'android') return openOnPhone(file, name, androidPackage)
  return native ? false : openFile(file, name)
}

/** Gives the file to the browser's downloads. */
export function saveFile(content: Blob, name: string): void {
  const link = document.createElement('a')
  link.href = URL.createObjectURL(content)
  link.download = name
  link.click()
  // The browser reads the address after this task.
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000)
}

async function openOnPhone(
  file: string | Blob,
  name: string,
  kind = kindOf(name) ?? unknown,
): Promise<boolean> {
  try {
    const { FileOpener } = await import('@capacitor-community/file-opener')
    const contentType = native === 'android' ? kind : undefined
    await FileOpener.open({ filePath: await fileOnPhone(file, name), contentType })
    return true
  } catch {
    return false
  }
}
