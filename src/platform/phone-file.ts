import { localFile } from './local-file'

/** Whole groups of three bytes, so that the pieces' base64 texts can follow each other. */
const pieceSize = 3 * 1024 * 1024

/**
 * The path under which other apps find the file. What the web view holds is first written into the
 * phone's cache, in pieces: a video in one would be too much for the bridge.
 */
export async function fileOnPhone(source: string | Blob, name: string): Promise<string> {
  const content = typeof source === 'string' ? localFile(source) : source
  if (!content) return source as string
  const { Directory, Filesystem } = await import('@capacitor/filesystem')
  const place = { path: `${Date.now()}/${name.replaceAll('/', '_')}`, directory: Directory.Cache }
  const { uri } = await Filesystem.writeFile({ ...place, data: '', recursive: true })
  for (let start = 0; start < content.size; start += pieceSize) {
    await Filesystem.appendFile({ ...place, data: await base64(content.slice(start, start + pieceSize)) })
  }
  return uri
}

function base64(blob: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result).replace(/^.*,/, ''))
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(blob)
  })
}
