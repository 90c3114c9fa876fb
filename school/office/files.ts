/*
 * Answers HTTP requests with bytes, either from a file under a folder or from an upload already in
 * memory. A file passes the path check, the file check and the etag comparison before it is read.
 * Text then goes out whole and compressed, through a cache shared by all requests, while other
 * files and uploads go through sendBytes, which can answer with a part. Until sendFile has found a
 * file it leaves the response untouched, so after false the caller can still answer.
 */
import { readFile, stat } from 'node:fs/promises'
import type { IncomingMessage, OutgoingHttpHeaders, ServerResponse } from 'node:http'
import { join, normalize, sep } from 'node:path'
import { promisify } from 'node:util'
import { brotliCompress, constants, gzip } from 'node:zlib'
import { siteType, uploadType } from './media-types'
import type { UploadedFile } from './operation'

const compressors = {
  br: (bytes: Buffer) =>
    promisify(brotliCompress)(bytes, { params: { [constants.BROTLI_PARAM_QUALITY]: 9 } }),
  gzip: promisify(gzip) as (bytes: Buffer) => Promise<Buffer>,
}

/** Compressed once, asked for often. */
const compressed = new Map<string, Promise<Buffer>>()

/** Answers with a file of the folder; false when there is none. */
export async function sendFile(
  folder: string,
  path: string,
  request: IncomingMessage,
  response: ServerResponse,
): Promise<boolean> {
  // Dots are resolved before the check: from /srv/site, "../site-old/a" becomes /srv/site-old/a,
  // which lacks the prefix "/srv/site/". The folder must come without a closing separator, since
  // normalize keeps it and the prefix would then end in two.
  const file = normalize(join(folder, path))
  if (!file.startsWith(normalize(folder) + sep) || file.includes('\0')) return false
  const found = await stat(file).catch(() => undefined)
  if (!found?.isFile()) return false

  const version = `"${found.size}-${found.mtimeMs}"`
  const type = siteType(file)
  const headers: OutgoingHttpHeaders = {
    'content-type': type,
    etag: version,
    'cache-control': lifetime(path),
    vary: 'accept-encoding',
  }
  if (request.headers['if-none-match'] === version) {
    response.writeHead(304, headers).end()
    return true
  }
  const bytes = await readFile(file)
  const encoding = isText(type) ? acceptedEncoding(request) : undefined
  if (!encoding) {
    sendBytes(bytes, headers, request, response)
    return true
  }
  // The version is part of the key, so a changed file is compressed anew. The map holds the
  // promise, not its result, so requests that arrive during compression wait for the same work.
  const key = `${encoding} ${file} ${version}`
  const small = compressed.get(key) ?? compressors[encoding](bytes)
  compressed.set(key, small)
  headers['content-encoding'] = encoding
  const body = await small
  response.writeHead(200, { ...headers, 'content-length': body.length }).end(body)
  return true
}

function lifetime(path: string): string {
  // The build names these files by their content.
  if (/^\/?assets\//.test(path)) return 'public, max-age=31536000, immutable'
  // With no-cache a browser may keep its copy but must ask again, and the etag then allows a short
  // 304.
  return path.endsWith('.webp') ? 'max-age=86400' : 'no-cache'
}

export function sendUpload(file: UploadedFile, request: IncomingMessage, response: ServerResponse): void {
  const type = uploadType(file.name, file.type)
  const headers = {
    'content-type': type ?? 'application/octet-stream',
    'content-disposition': `${type ? 'inline' : 'attachment'}; filename*=UTF-8''${encodeURIComponent(file.name)}`,
    'x-content-type-options': 'nosniff',
    'cache-control': 'private, max-age=86400',
  }
  sendBytes(file.bytes, headers, request, response)
}

/** Whole, or the part that a player asks for. */
function sendBytes(
  bytes: Buffer,
  headers: OutgoingHttpHeaders,
  request: IncomingMessage,
  response: ServerResponse,
): void {
  const total = bytes.length
  const [, from, to] = /^bytes=(\d*)-(\d*)$/.exec(request.headers.range ?? '') ?? []
  // This changes the caller's object, so each call needs headers of its own.
  headers['accept-ranges'] = 'bytes'
  if (!from && !to) {
    response.writeHead(200, { ...headers, 'content-length': total }).end(bytes)
    return
  }
  // Of 1000 bytes, "bytes=200-" gives 200 to 999, "bytes=-200" gives 800 to 999, and
  // "bytes=900-5000" is cut to 900 to 999. A start of "0" counts as given, being a non-empty
  // string.
  const start = from ? Number(from) : Math.max(0, total - Number(to))
  const end = from && to ? Math.min(Number(to), total - 1) : total - 1
  // "bytes=1000-" of 1000 bytes lands here, as does every range of an empty file, whose end is -1.
  if (start > end) {
    response.writeHead(416, { 'content-range': `bytes */${total}` }).end()
    return
  }
  headers['content-range'] = `bytes ${start}-${end}/${total}`
  headers['content-length'] = end - start + 1
  response.writeHead(206, headers).end(bytes.subarray(start, end + 1))
}

const isText = (type: string) => /^text|json|svg/.test(type)

function acceptedEncoding(request: IncomingMessage): keyof typeof compressors | undefined {
  const accepted = String(request.headers['accept-encoding'] ?? '')
  return (['br', 'gzip'] as const).find(encoding => accepted.includes(encoding))
}
