import { localFile } from './local-file'
import { native } from './native'
import type { Patience, Transfer, UploadAnswer } from './transfer'

/**
 * Requests, uploads and downloads. What fails without an answer (no network, time is up) rejects
 * with a `NoAnswer`; every HTTP status is an answer.
 */

export class NoAnswer extends Error {}

export interface Answer {
  status: number
  /** Parsed when it is JSON, else the text. */
  body: unknown
}

export type Fields = Record<string, unknown>

export interface Request {
  method: string
  url: string
  headers?: Record<string, string>
  fields?: Fields
  body?: 'form' | 'json'
}

const requestTime = 60_000
const transferTime = 600_000

/**
 * Waits so long for a call, or until the caller's own signal. Nothing else would end it on a phone: the
 * shell, which sends what `fetch` is asked to, knows no time limit and heeds no signal.
 */
async function within<T>(
  milliseconds: number,
  stop: AbortSignal | undefined,
  call: (patience: Patience) => Promise<T>,
): Promise<T> {
  if (stop?.aborted) throw new NoAnswer('stopped before it began')
  const limit = new AbortController()
  const end = () => limit.abort()
  let timer = setTimeout(end, milliseconds)
  const news = () => {
    clearTimeout(timer)
    timer = setTimeout(end, milliseconds)
  }
  const ended = new Promise<never>((_, fail) => {
    limit.signal.addEventListener('abort', () => fail(new Error('nobody waits any longer')))
  })
  stop?.addEventListener('abort', end)
  try {
    return await Promise.race([ended, call({ signal: limit.signal, news })])
  } catch (problem) {
    throw new NoAnswer(String(problem))
  } finally {
    clearTimeout(timer)
    stop?.removeEventListener('abort', end)
  }
}

export function request({ method, url, headers, fields = {}, body = 'form' }: Request): Promise<Answer> {
  const inAddress = method.toUpperCase() === 'GET'
  const query = inAddress ? formText(fields) : ''
  const type = body === 'json' ? 'application/json' : 'application/x-www-form-urlencoded;charset=UTF-8'
  return within(requestTime, undefined, async ({ signal }) => {
    const response = await fetch(query ? `${url}${url.includes('?') ? '&' : '?'}${query}` : url, {
      method: method.toUpperCase(),
      headers: inAddress ? headers : { 'content-type': type, ...headers },
      body: inAddress ? undefined : body === 'json' ? JSON.stringify(fields) : formText(fields),
      signal,
      credentials: 'omit',
    })
    return { status: response.status, body: parsed(await response.text()) }
  })
}

function parsed(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}

/**
 * A list is its key once for each entry, an empty list the key with nothing; records go as JSON
 * text; what is missing is left out.
 */
function formText(fields: Fields): string {
  const form = new URLSearchParams()
  for (const [name, value] of Object.entries(fields)) {
    if (!Array.isArray(value)) append(form, name, value)
    else if (value.length) value.forEach(entry => append(form, name, entry))
    else form.append(name, '')
  }
  return form.toString()
}

function append(form: URLSearchParams | FormData, name: string, value: unknown): void {
  if (value === undefined || value === null) return
  form.append(name, typeof value === 'object' ? JSON.stringify(value) : String(value))
}

export interface Upload extends Transfer {
  /** A local address, as the choosers of pictures and files give it. */
  file: string
  fields?: Fields
}

export function upload(asked: Upload): Promise<UploadAnswer> {
  return within(transferTime, asked.signal, async ({ signal }) => {
    const form = formOf(asked)
    if (!native) return sendForm(asked, form, signal)
    const { uploadFromPhone } = await import('./phone-transfer')
    return uploadFromPhone(asked, form, signal, transferTime)
  })
}

function formOf({ file, fields = {} }: Upload): FormData {
  const content = localFile(file)
  if (!content) throw new Error('the file is gone')
  const form = new FormData()
  for (const [name, value] of Object.entries(fields)) {
    for (const entry of Array.isArray(value) ? value : [value]) append(form, name, entry)
  }
  form.append('file', content, content.name)
  return form
}

function sendForm(
  { url, headers = {}, onProgress }: Upload,
  form: FormData,
  signal: AbortSignal,
): Promise<UploadAnswer> {
  const call = new XMLHttpRequest()
  call.open('POST', url)
  for (const [name, value] of Object.entries(headers)) call.setRequestHeader(name, value)
  call.upload.onprogress = ({ loaded, total }) => onProgress?.(Math.floor((loaded / total) * 100))
  signal.addEventListener('abort', () => call.abort())
  return new Promise((settled, failed) => {
    call.onload = () => settled({ status: call.status, text: call.responseText })
    call.onerror = ({ type }) => failed(new Error(type))
    call.send(form)
  })
}

/**
 * Gives the content, on a phone the path of the file: `openFile` takes either. The limit counts from
 * the last progress: a big file may take its time, a dead line may not.
 */
export function download(asked: Transfer): Promise<Blob | string> {
  return within(requestTime, asked.signal, async patience => {
    if (!native) return fetchFile(asked, patience)
    const { downloadToPhone } = await import('./phone-transfer')
    return downloadToPhone(asked, patience, requestTime)
  })
}

async function fetchFile({ url, headers, onProgress }: Transfer, { signal, news }: Patience): Promise<Blob> {
  const response = await fetch(url, { headers, credentials: 'omit', signal })
  if (!response.ok || !response.body) throw new Error(`status ${response.status}`)
  const total = Number(response.headers.get('content-length')) || 0
  const parts: Uint8Array<ArrayBuffer>[] = []
  let got = 0
  const reader = response.body.getReader()
  for (let part = await reader.read(); !part.done; part = await reader.read()) {
    news()
    parts.push(part.value)
    got += part.value.length
    if (total) onProgress?.(Math.min(100, Math.floor((got / total) * 100)))
  }
  onProgress?.(100)
  return new Blob(parts, { type: response.headers.get('content-type') ?? '' })
}
