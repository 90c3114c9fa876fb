import { type Answer, type Fields, NoAnswer, request, upload } from '@/platform/http'
import { showLoading, toast } from '@/platform/overlay'
import { pages, relaunch } from '@/platform/screen'
import { storage } from '@/platform/storage'
import { asAgreed } from './as-agreed'
import { session, type Tokens } from './session'
import { type GotoPageRecord, pageWithInput } from './unsent'
import { followChosenServer, urlSettings } from './url-settings'

export { type GotoPageRecord, urlSettings }

export interface RequestOptions {
  data?: Fields
  method?: string
  /** Covers the screen with this text until the call has ended. */
  message?: string
  /** For what can be asked before signing in. */
  noToken?: boolean
  storage?: GotoPageRecord
  filePath?: string
  /** Uploads only: percent of the file that has been sent. */
  onProgress?(percent: number): void
  /** Uploads only: ends the transfer; the call then rejects as without an answer. */
  signal?: AbortSignal
}

export interface ApiResponse<T = unknown> {
  /** 1 is success, as a number or as text: `succeeded` knows. */
  code: number | string
  msg: string
  data: T
}

const signInPage = 'pages_other/login/login'
const guide = 'pages/guideindex/index'
const expired = 2001
const serverError = 500
const strange: ApiResponse<null> = { code: 0, msg: '服务器返回的内容有误', data: null }
export const noConnection = '网络连接失败，请稍后重试'
const signInFirst = '请先登录'

/**
 * The one way to the school's service. Rejects with the text to show, or with nothing when no answer
 * came: the user has then been told, if they were waiting.
 */
export const baseRequest = {
  formDataRequest<T>(options: RequestOptions, path: string): Promise<ApiResponse<T>> {
    return send(options, path, 'form')
  },

  jsonRequest<T>(options: RequestOptions, path: string): Promise<ApiResponse<T>> {
    return send(options, path, 'json')
  },

  /** Resolves with the answer as text. */
  doUpload(options: RequestOptions, path: string): Promise<string> {
    return covered(options, path, async tokens => {
      const { status, text } = await upload({
        url: urlSettings.apiHost + path,
        file: options.filePath ?? '',
        fields: options.data,
        headers: { token: tokens.token ?? '', acctToken: tokens.acctToken ?? '' },
        onProgress: options.onProgress,
        signal: options.signal,
      })
      return { status, body: text, code: codeOf(text) }
    })
  },

  callBack({ status }: { status?: number }): string | undefined {
    if (status === undefined) return undefined
    const texts: Record<number, string> = {
      500: '网络或服务器出错',
      405: '请求方式出错',
      404: '请求地址出错',
    }
    return texts[status] ?? '未知错误,请联系澄翊教育工作人员'
  },
}

/** A few calls say success by another code, and mean a failure by 1: `succeeded(answer, [200])`. */
export function succeeded({ code }: { code: number | string }, codes: readonly number[] = [1]): boolean {
  return codes.includes(Number(code))
}

/** The list that an answer brings; nothing when the service sent something else in its place. */
export function listOf<T>(answer: { data: T[] | null | undefined } | undefined): T[] | undefined {
  const data = answer?.data ?? []
  return Array.isArray(data) ? data : undefined
}

/** The answer of an upload as a record; an unreadable one is a failed upload. */
export function readAnswer<T>(text: string): ApiResponse<T> {
  try {
    const answer = JSON.parse(text) as ApiResponse<T> | null
    if (answer && typeof answer === 'object' && 'code' in answer) return answer
  } catch {
    // Told below, like any other answer that is none.
  }
  return { code: 0, msg: '上传失败', data: undefined as T }
}

interface Outcome {
  status: number
  body: unknown
  code: unknown
}

function send<T>(options: RequestOptions, path: string, body: 'form' | 'json'): Promise<ApiResponse<T>> {
  return covered(options, path, async tokens => {
    const cid = storage.get('clientid') ?? ''
    const answer: Answer = await request({
      method: options.method ?? 'post',
      url: urlSettings.apiHost + path,
      fields: options.data,
      body,
      headers: {
        ...(body === 'form' || options.noToken ? { accept: 'application/json,text/plain,*/*' } : {}),
        ...(options.noToken ? {} : { token: tokens.token ?? '', acctToken: tokens.acctToken ?? '' }),
        cid,
      },
    })
    const envelope = envelopeOf(answer)
    return { ...answer, body: envelope, code: envelope.code }
  })
}

/** A gateway's page, or nothing at all: no page should have to expect that. */
export function envelopeOf({ body }: Answer): ApiResponse {
  const read = asAgreed(body)
  return typeof read === 'object' && read !== null ? (read as ApiResponse) : strange
}

function codeOf(text: string): unknown {
  try {
    return (JSON.parse(text) as ApiResponse | null)?.code
  } catch {
    return undefined
  }
}

async function covered<T>(
  options: RequestOptions,
  path: string,
  call: (tokens: Tokens) => Promise<Outcome>,
): Promise<T> {
  followChosenServer()
  const tokens = session.tokens()
  if (!options.noToken && !tokens.acctToken) return leadToSignIn()
  const uncover = options.message === undefined ? undefined : showLoading(options.message)
  let outcome: Outcome
  try {
    outcome = await call(tokens)
  } catch (problem) {
    if (!(problem instanceof NoAnswer)) throw problem
    console.warn(path, 'no answer')
    if (options.message !== undefined && !options.signal?.aborted) toast(noConnection)
    throw undefined
  } finally {
    uncover?.()
  }
  return judged(outcome, options, path, tokens)
}

function judged<T>(outcome: Outcome, options: RequestOptions, path: string, tokens: Tokens): T | Promise<T> {
  const { status, body } = outcome
  if (status !== 200) {
    console.warn(path, status)
    throw baseRequest.callBack({ status })
  }
  const code = Number(outcome.code)
  if (code === serverError) throw '服务器错误'
  if (code !== expired) return body as T
  if (!session.isCurrent(tokens)) {
    // Of calls that meet the end of a sign-in together, the first may have named no page to return to.
    if (leading && options.storage && !storage.get('gotoPage')) storage.set('gotoPage', options.storage)
    throw undefined
  }
  const pending = pageWithInput() ?? options.storage
  if (pending) storage.set('gotoPage', pending)
  session.end()
  return leadToSignIn()
}

/** Whoever has not passed the guide yet meets that first; their call stays open for good. */
function leadToSignIn<T>(): Promise<T> {
  if (!storage.get('launchflag')) {
    leadTo(guide)
    return new Promise<T>(() => {})
  }
  if (leadTo(signInPage)) toast(signInFirst, { icon: 'error' })
  return Promise.reject<T>(signInFirst)
}

let leading = false

/** Once for all calls that end this way together, and not from the page itself. */
function leadTo(page: typeof signInPage | typeof guide): boolean {
  if (leading || pages().at(-1)?.route === page) return false
  leading = true
  void relaunch(`/${page}`).finally(() => (leading = false))
  return true
}
