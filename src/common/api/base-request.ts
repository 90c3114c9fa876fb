import { type Answer, type Fields, NoAnswer, request, upload } from '@/platform/http'
import { showLoading } from '@/platform/overlay'
import { storage } from '@/platform/storage'
import { asAgreed, strange } from './as-agreed'
import { session, type Tokens } from './session'
import { isInterrupted, refuseUnsigned, signInFirst } from './sign-in'
import { followChosenServer, urlSettings } from './url-settings'

/** A page to come back to after the next sign-in. */
export interface GotoPageRecord {
  path: string
  data?: Record<string, unknown>
}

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

/** Of a gateway, for example, which does not know either whether the service has done what was asked. */
export const unknownProblem = '未知错误,请联系澄翊教育工作人员'
const expired = 2001
const serverError = 500

/**
 * The one way to the school's service. Rejects with the text to show, or with nothing when no answer
 * came. `told` and its like read it.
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
    return texts[status] ?? unknownProblem
  },
}

/** The answer of an upload as a record; rejects with the text to show where it can't be read. */
export function readAnswer<T>(text: string): ApiResponse<T> {
  try {
    const answer = JSON.parse(text) as ApiResponse<T> | null
    if (answer && typeof answer === 'object' && 'code' in answer) return answer
  } catch {
    // Told below, like any other answer that is none.
  }
  throw '上传失败'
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
  if (!options.noToken && !tokens.acctToken) return refuseUnsigned()
  const uncover = options.message === undefined ? undefined : showLoading(options.message)
  let outcome: Outcome
  try {
    outcome = await call(tokens)
  } catch (problem) {
    if (!(problem instanceof NoAnswer)) throw problem
    console.warn(path, 'no answer')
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
  // Of calls that meet the end of a sign-in together, the first may have named no page to return to.
  const isFirst = session.isCurrent(tokens)
  if (options.storage && (isFirst || (isInterrupted() && !storage.get('gotoPage'))))
    storage.set('gotoPage', options.storage)
  if (isFirst) return refuseUnsigned()
  throw signInFirst
}
