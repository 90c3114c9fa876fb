import type { IncomingMessage } from 'node:http'
import type { UploadedFile } from './operation'

const limit = 200 * 1024 * 1024

export class TooLarge extends Error {}

export interface Body {
  entries: [string, unknown][]
  file?: UploadedFile
}

export async function readBody(request: IncomingMessage): Promise<Body> {
  const bytes = await readAll(request)
  const type = request.headers['content-type'] ?? ''
  if (!bytes.length) return { entries: [] }
  if (type.startsWith('multipart/')) return readForm(bytes, type)
  if (type.startsWith('application/json')) return { entries: Object.entries(JSON.parse(bytes.toString())) }
  return { entries: [...new URLSearchParams(bytes.toString())] }
}

/** A body that is too large is read to its end all the same: the phone listens only after it has sent everything. */
async function readAll(request: IncomingMessage): Promise<Buffer> {
  const chunks: Buffer[] = []
  let length = 0
  for await (const chunk of request) {
    length += chunk.length
    if (length <= limit) chunks.push(chunk)
    else chunks.length = 0
  }
  if (length > limit) throw new TooLarge()
  return Buffer.concat(chunks)
}

/** By hand, as the platform's own reader holds up everybody for seconds over a long video. */
function readForm(bytes: Buffer, type: string): Body {
  const boundary = /boundary="?([^";]+)/.exec(type)?.[1]
  if (!boundary) throw new Error('A form without boundary')
  const body: Body = { entries: [] }
  let part = bytes.indexOf(`--${boundary}`)
  for (;;) {
    const headEnd = bytes.indexOf('\r\n\r\n', part)
    if (headEnd < 0) return body
    const start = headEnd + 4
    const end = bytes.indexOf(`\r\n--${boundary}`, start)
    if (end < 0) throw new Error('A form that breaks off')
    readPart(body, bytes.toString('utf8', part, headEnd), bytes.subarray(start, end))
    part = end + 2
  }
}

function readPart(body: Body, head: string, content: Buffer): void {
  const name = quoted(head, 'name') ?? ''
  const fileName = quoted(head, 'filename')
  if (fileName === undefined) body.entries.push([name, content.toString()])
  else body.file = { name: fileName, type: /^content-type: *(\S+)/im.exec(head)?.[1] ?? '', bytes: content }
}

/** Browsers write a quotation mark as %22, other clients behind a backslash. */
function quoted(head: string, key: string): string | undefined {
  const [, text] = new RegExp(`\\b${key}="((?:[^"\\\\]|\\\\.)*)"`).exec(head) ?? []
  return text?.replaceAll('%22', '"').replace(/\\(["\\])/g, '$1')
}
