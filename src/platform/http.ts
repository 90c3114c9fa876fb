import { localFile } from './local-file'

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
  milliseconds?: number
}

const requestTime = 60_000
const uploadTime = 600_000

export async function request(asked: Request): Promise<Answer> {
  const { method, url, headers, fields = {}, body = 'form', milliseconds = requestTime } = asked
  const inAddress = method.toUpperCase() === 'GET'
  const query = inAddress ? formText(fields) : ''
  const type = body === 'json' ? 'application/json' : 'application/x-www-form-urlencoded;charset=UTF-8'
  try {
    const response = await fetch(query ? `${url}${url.includes('?') ? '&' : '?'}${query}` : url, {
      method: method.toUpperCase(),
      headers: inAddress ? headers : { 'content-type': type, ...headers },
      body: inAddress ? undefined : body === 'json' ? JSON.stringify(fields) : formText(fields),
      signal: AbortSignal.timeout(milliseconds),
      credentials: 'omit',
    })
    return { status: response.status, body: parsed(await response.text()) }
  } catch (problem) {
    throw new NoAnswer(String(problem))
  }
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
export function formText(fields: Fields): string {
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

export interface Upload {
  url: string
  /** A local address, as the choosers of pictures and files give it. */
  file: string
  headers?: Record<string, string>
  fields?: Fields
  /** Percent, up to 100. */
  onProgress?(percent: number): void
}

export interface RunningUpload {
  answer: Promise<{ status: number; text: string }>
  cancel(): void
}

export function upload({ url, file, headers = {}, fields = {}, onProgress }: Upload): RunningUpload {
  const call = new XMLHttpRequest()
  const answer = send()
  return { answer, cancel: () => call.abort() }

  async function send(): Promise<{ status: number; text: string }> {
    const content = localFile(file)
    if (!content) throw new NoAnswer('the file is gone')
    const form = new FormData()
    for (const [name, value] of Object.entries(fields)) {
      for (const entry of Array.isArray(value) ? value : [value]) append(form, name, entry)
    }
    form.append('file', content, content.name)
    call.open('POST', url)
    call.timeout = uploadTime
    for (const [name, value] of Object.entries(headers)) call.setRequestHeader(name, value)
    call.upload.onprogress = ({ loaded, total }) => onProgress?.(Math.floor((loaded / total) * 100))
    return new Promise((settled, failed) => {
      call.onload = () => settled({ status: call.status, text: call.responseText })
      call.onerror = call.ontimeout = call.onabort = ({ type }) => failed(new NoAnswer(type))
      call.send(form)
    })
  }
}

export interface Download {
  url: string
  headers?: Record<string, string>
  onProgress?(percent: number): void
  signal?: AbortSignal
}

/** The limit counts from the last progress: a big file may take its time, a dead line may not. */
export async function download({ url, headers, onProgress, signal }: Download): Promise<Blob> {
  const silence = new AbortController()
  let timer = setTimeout(() => silence.abort(), requestTime)
  try {
    const response = await fetch(url, {
      headers,
      credentials: 'omit',
      signal: signal ? AbortSignal.any([signal, silence.signal]) : silence.signal,
    })
    if (!response.ok || !response.body) throw new Error(`status ${response.status}`)
    const total = Number(response.headers.get('content-length')) || 0
    const parts: Uint8Array<ArrayBuffer>[] = []
    let got = 0
    const reader = response.body.getReader()
    for (let part = await reader.read(); !part.done; part = await reader.read()) {
      clearTimeout(timer)
      timer = setTimeout(() => silence.abort(), requestTime)
      parts.push(part.value)
      got += part.value.length
      if (total) onProgress?.(Math.min(100, Math.floor((got / total) * 100)))
    }
    onProgress?.(100)
    return new Blob(parts, { type: response.headers.get('content-type') ?? '' })
  } catch (problem) {
    throw new NoAnswer(String(problem))
  } finally {
    clearTimeout(timer)
  }
}
