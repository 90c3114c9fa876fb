/*
 * Puts a School behind an HTTP server that also serves uploads, pictures, documents and, if a
 * folder is given, the built app. A request runs down one chain of path checks until one of them
 * answers it. Calls under the API path go on to the school, and can be delayed, spoiled or cut off
 * when the school has a failure waiting for that path. Request handler, clock and returned handle
 * share one changeable variable, so a test can swap the school without opening a new port.
 */
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { setTimeout as wait } from 'node:timers/promises'
import { fileURLToPath } from 'node:url'
import { readBody, TooLarge, type Body } from './office/body'
import { sendFile, sendUpload } from './office/files'
import { gatePicture } from './office/gate-pictures'
import { School } from './school'
import { mapPicture } from './staff-clock/town'
import type { Envelope, Failure } from './switchboard'

export interface ServerOptions {
  school?: School
  /** Any free one without it. */
  port?: number
  host?: string
  /** Folder of the built app. */
  site?: string
  /** Gives the milliseconds that an answer takes: no school stands beside the phone. */
  distance?: () => number
}

export interface SchoolServer {
  url: string
  port: number
  /** Put a fresh one here for the next test. */
  school: School
  close(): Promise<void>
}

const apiRoot = '/schoolApp/v1/'
const pictures = fileURLToPath(new URL('pictures', import.meta.url))
const documents = fileURLToPath(new URL('documents', import.meta.url))

/** A phone's web view asks from an origin of its own. */
const anyOrigin = {
  'access-control-allow-origin': '*',
  'access-control-allow-headers': 'token, acctToken, cid, content-type, accept',
  'access-control-allow-methods': 'GET, POST, PUT, DELETE',
  'access-control-max-age': '86400',
}

export async function startServer(options: ServerOptions = {}): Promise<SchoolServer> {
  const { port = 0, host = '127.0.0.1' } = options
  // Read afresh by the request handler and the clock, so a swap takes effect at the next request
  // or tick; a request under way keeps the school it began with.
  let school = options.school ?? new School()

  const server = createServer((request, response) => {
    respond(school, options, request, response).catch(error => {
      console.error(request.url?.split('?')[0], error)
      if (response.headersSent) response.destroy()
      else response.writeHead(500).end()
    })
  })
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject).listen(port, host, resolve)
  })

  const clock = setInterval(() => school.lookAtClock(), 1000)

  const address = server.address() as AddressInfo
  return {
    url: `http://${host === '0.0.0.0' ? 'localhost' : host}:${address.port}`,
    port: address.port,
    get school() {
      return school
    },
    set school(next) {
      school.push.hangUp()
      school = next
    },
    close: () =>
      new Promise(resolve => {
        clearInterval(clock)
        server.close(() => resolve())
        // The callback of close() waits until open connections have ended, so one that is kept
        // open would hold up the promise for as long as it lasts.
        server.closeAllConnections()
      }),
  }
}

async function respond(
  school: School,
  { site, distance }: ServerOptions,
  request: IncomingMessage,
  response: ServerResponse,
): Promise<void> {
  // Splits at the first question mark: '/a?x=1?2' gives '/a' and 'x=1?2'. Decoding comes after the
  // split, so an encoded %3F stays part of the path.
  const [rawPath, rawQuery] = (request.url ?? '/').split(/\?(.*)/s)
  const path = decoded(rawPath)
  const query = new URLSearchParams(rawQuery)

  if (path.startsWith('/schoolApp/')) {
    // Set before any branch answers, so that a 404 under this path carries them too.
    for (const [name, value] of Object.entries(anyOrigin)) response.setHeader(name, value)
    if (request.method === 'OPTIONS') return void response.writeHead(204).end()
  }
  if (path === '/schoolApp/push') return school.push.listen(query.get('cid') ?? '', response)
  if (path.startsWith(apiRoot)) {
    const operation = path.slice(apiRoot.length)
    return operate(school, operation, query, request, response, distance)
  }

  const [, file] = /^\/schoolApp\/files\/([^/]+)\//.exec(path) ?? []
  const upload = file && school.attachments.fileAt(file)
  if (upload) return sendUpload(upload, request, response)

  const [, picture] = /^\/(?:schoolApp\/images|image)\/(.+)$/.exec(path) ?? []
  if (picture && (await sendPicture(picture, request, response))) return
  const [, document] = /^\/documents\/(.+)$/.exec(path) ?? []
  if (document && (await sendFile(documents, document, request, response))) return
  if (site && (await sendFile(site, path === '/' ? 'index.html' : path.slice(1), request, response))) return
  response.writeHead(404).end()
}

/** Each picture has one name, whatever kind of file the app asks for: a bitmap that was drawn before, but for what happens while the school is open. */
async function sendPicture(
  path: string,
  request: IncomingMessage,
  response: ServerResponse,
): Promise<boolean> {
  const name = path.replace(/\.(svg|png|jpg)$/, '')
  if (await sendFile(pictures, `${name}.webp`, request, response)) return true
  // A .webp file wins over a drawn picture; the path as it was asked for, ending included, is
  // tried as a file last.
  const drawnNow = gatePicture(path) ?? mapPicture(path)
  if (!drawnNow) return sendFile(pictures, path, request, response)
  response.writeHead(200, { 'content-type': 'image/svg+xml', 'cache-control': 'max-age=86400' })
  response.end(drawnNow)
  return true
}

async function operate(
  school: School,
  path: string,
  query: URLSearchParams,
  request: IncomingMessage,
  response: ServerResponse,
  distance?: () => number,
): Promise<void> {
  // Only what is asked from now on fails, not what was on its way already.
  const failure = school.nextFailure(path)
  // Half the distance is waited before the body is read and half before a normal answer: 200 gives
  // 100 each way. What fail and breakOff send skips the second half.
  const travels = async () => distance && wait(distance() / 2)
  await travels()
  const body = await readBody(request).catch(unreadable)
  if (failure?.delay) await wait(failure.delay)
  if (failure?.drop) return breakOff(response)
  const { status, body: text } = failure ?? {}
  const fail = () => void response.writeHead(status ?? 200).end(text ?? '')
  // With lost set, this early exit is passed over: the call goes on to the school first, and the
  // made-up status or the cut connection then hides the outcome from the app.
  if (!failure?.lost && (status || text !== undefined)) return fail()
  const { method } = request
  if (!school.answers({ path, method })) return void response.writeHead(404).end()

  const headers = request.headers as Record<string, string | undefined>
  // The first envelope found wins: one set by the failure, then one for an unreadable body. In
  // both cases the school isn't asked, so the call changes nothing there.
  const envelope =
    failed(failure) ??
    ('code' in body
      ? body
      : await school.answer({ path, method, entries: [...query, ...body.entries], headers, file: body.file }))
  if (failure?.lost) return status ? fail() : breakOff(response)
  const answer = JSON.stringify(envelope, wholeAddresses(`http://${request.headers.host}`))
  await travels()
  response.writeHead(200, { 'content-type': 'application/json; charset=utf-8', 'cache-control': 'no-store' })
  response.end(answer)
}

/** In the middle of the answer: before it, browsers would ask once more by themselves. */
function breakOff(response: ServerResponse): void {
  // Promises 1000 bytes and sends one, so the client sees an answer that broke off and not merely
  // a short one.
  response.writeHead(200, { 'content-length': 1000 })
  response.write('{', () => response.destroy())
}

function unreadable(error: unknown): Body | Envelope {
  const msg = error instanceof TooLarge ? '文件不能超过200MB' : '请求内容无法识别'
  return { code: 0, msg, data: null }
}

function failed(failure: Failure | undefined): Envelope | undefined {
  if (failure?.code === undefined && failure?.msg === undefined) return undefined
  return { code: failure.code ?? 0, msg: failure.msg ?? '操作失败', data: null }
}

/**
 * Records hold the paths of files and pictures, some in the query of a page's route; each phone gets the
 * address by which it reached the school.
 */
function wholeAddresses(origin: string) {
  // Matches a path at the start of a string or right after '=': 'view?url=/schoolApp/files/7/a'
  // gets the origin between '=' and '/schoolApp/'. A path in the middle of a sentence stays as it
  // is.
  return (_key: string, value: unknown) =>
    typeof value === 'string' ? value.replace(/(^|=)(?=\/schoolApp\/)/g, `$1${origin}`) : value
}

function decoded(path: string): string {
  // A malformed escape such as '%E4%' makes decodeURIComponent throw; the raw path then goes
  // through the usual checks instead of ending in a 500.
  try {
    return decodeURIComponent(path)
  } catch {
    return path
  }
}
