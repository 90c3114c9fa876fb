import { localFile } from './local-file'
import { native } from './native'

/** Whole groups of three bytes, so that the pieces' base64 texts can follow each other. */
const pieceSize = 3 * 1024 * 1024

/** In the phone's cache: all that was sent, opened and fetched. */
const files = 'files'
let count = 0

/** What somebody has opened is not left for the next one, nor kept for good. */
export async function forgetFiles(): Promise<void> {
  if (!native) return
  const { Directory, Filesystem } = await import('@capacitor/filesystem')
  const places = [
    { path: files, directory: Directory.Cache },
    // Android's shell puts every photo here that is taken for the app.
    { path: 'Pictures', directory: Directory.External },
  ]
  // There is none before the first file.
  for (const place of places) await Filesystem.rmdir({ ...place, recursive: true }).catch(() => undefined)
}

/** The path under which other apps find the file, by this name. */
export async function fileOnPhone(source: string | Blob, name: string): Promise<string> {
  const content = typeof source === 'string' ? localFile(source) : source
  if (content) return writeToCache(content, name)
  const path = source as string
  return path.startsWith('file:') ? rename(path, name) : path
}

/** Writes what the web view holds into the phone's cache, in pieces: a video in one is too much for the bridge. */
export async function writeToCache(content: Blob, name: string): Promise<string> {
  const { Filesystem } = await import('@capacitor/filesystem')
  const path = await newPlace(name)
  await Filesystem.writeFile({ path, data: '' })
  for (let start = 0; start < content.size; start += pieceSize) {
    await Filesystem.appendFile({ path, data: await base64(content.slice(start, start + pieceSize)) })
  }
  return path
}

/** Where in the phone's cache a file can lie: in a folder of its own, so that none takes another's place. */
export async function newPlace(name: string): Promise<string> {
  const { Directory, Filesystem } = await import('@capacitor/filesystem')
  const folder = { path: `${files}/${Date.now()}-${++count}`, directory: Directory.Cache }
  await Filesystem.mkdir({ ...folder, recursive: true })
  const { uri } = await Filesystem.getUri({ ...folder, path: `${folder.path}/${plain(name)}` })
  return uri
}

async function rename(from: string, name: string): Promise<string> {
  const { Filesystem } = await import('@capacitor/filesystem')
  const to = from.replace(/[^/]*$/, encodeURIComponent(plain(name)))
  if (to !== from) await Filesystem.rename({ from, to })
  return to
}

/** A name, and no path. */
const plain = (name: string) => name.replaceAll('/', '_')

function base64(blob: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result).replace(/^.*,/, ''))
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(blob)
  })
}
