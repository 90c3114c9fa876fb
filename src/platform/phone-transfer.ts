import { FileTransfer, type FileTransferError, type ProgressStatus } from '@capacitor/file-transfer'
import { Filesystem } from '@capacitor/filesystem'
import { newPlace, writeToCache } from './phone-file'
import type { Patience, Transfer, UploadAnswer } from './transfer'

/**
 * Files that the phone sends and fetches by itself, from its disk and to its disk. The shell's `fetch`
 * would carry each as one text over the bridge, without progress and without the letters of its name.
 */

export async function uploadFromPhone(
  { url, headers, onProgress }: Transfer,
  form: FormData,
  signal: AbortSignal,
  milliseconds: number,
): Promise<UploadAnswer> {
  const body = multipart(form)
  const path = await writeToCache(body, 'upload')
  // The plugin knows no way to stop: a file that ends too soon ends its transfer.
  const empty = () => void Filesystem.writeFile({ path, data: '' })
  const progress = await follow('upload', url, ({ contentLength }, percent) => {
    // Files go to one address side by side: their lengths tell them apart.
    if (contentLength === body.size) onProgress?.(percent)
  })
  try {
    stopIfAborted(signal)
    signal.addEventListener('abort', empty)
    const { responseCode, response = '' } = await FileTransfer.uploadFile({
      url,
      path,
      // With a type given the file goes out as it is, and not as a part of a form that the phone writes.
      headers: { ...headers, 'Content-Type': body.type },
      progress: true,
      connectTimeout: milliseconds,
      readTimeout: milliseconds,
    })
    return { status: Number(responseCode), text: response }
  } catch (problem) {
    const { httpStatus, body: text = '' } = (problem as { data?: Partial<FileTransferError> }).data ?? {}
    if (!httpStatus) throw problem
    return { status: httpStatus, text }
  } finally {
    signal.removeEventListener('abort', empty)
    void progress.remove()
    void remove(path)
  }
}

export async function downloadToPhone(
  { url, headers, onProgress }: Transfer,
  { signal, news }: Patience,
  milliseconds: number,
): Promise<string> {
  const path = await newPlace('download')
  const progress = await follow('download', url, ({ lengthComputable }, percent) => {
    news()
    if (lengthComputable) onProgress?.(percent)
  })
  try {
    stopIfAborted(signal)
    await FileTransfer.downloadFile({
      url,
      path,
      headers,
      progress: true,
      connectTimeout: milliseconds,
      readTimeout: milliseconds,
    })
    // Nobody waits for it any more, but the plugin could not be told.
    stopIfAborted(signal)
    return path
  } catch (problem) {
    void remove(path)
    throw problem
  } finally {
    void progress.remove()
  }
}

function follow(
  type: ProgressStatus['type'],
  url: string,
  heard: (status: ProgressStatus, percent: number) => void,
) {
  return FileTransfer.addListener('progress', status => {
    if (status.type !== type || status.url !== url) return
    heard(status, Math.min(100, Math.floor((status.bytes / status.contentLength) * 100)))
  })
}

function stopIfAborted({ aborted }: AbortSignal): void {
  if (aborted) throw new Error('nobody waits for it')
}

function remove(path: string): Promise<void> {
  return Filesystem.deleteFile({ path }).catch(() => undefined)
}

/** The form as a browser sends it: names in UTF-8, whatever their language. */
function multipart(form: FormData): Blob {
  const boundary = `----form-${Date.now()}-${Math.random().toString(36).slice(2)}`
  const parts: BlobPart[] = []
  for (const [name, value] of form) {
    parts.push(`--${boundary}\r\nContent-Disposition: form-data; name="${quoted(name)}"`)
    if (typeof value === 'string') parts.push(`\r\n\r\n${value}\r\n`)
    else {
      const type = value.type || 'application/octet-stream'
      parts.push(`; filename="${quoted(value.name)}"\r\nContent-Type: ${type}\r\n\r\n`, value, '\r\n')
    }
  }
  return new Blob([...parts, `--${boundary}--\r\n`], { type: `multipart/form-data; boundary=${boundary}` })
}

function quoted(text: string): string {
  return text.replaceAll('"', '%22').replaceAll('\r', '%0D').replaceAll('\n', '%0A')
}
