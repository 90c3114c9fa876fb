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

async function readForm(bytes: Buffer<ArrayBufferLike>, type: string): Promise<Body> {
  const form = await new Response(new Uint8Array(bytes), { headers: { 'content-type': type } }).formData()
  const entries: [string, unknown][] = []
  let file: UploadedFile | undefined
  for (const [name, value] of form) {
    if (typeof value === 'string') entries.push([name, value])
    else file = { name: value.name, type: value.type, bytes: Buffer.from(await value.arrayBuffer()) }
  }
  return { entries, file }
}
