import { type Fields, NoAnswer, request } from '@/platform/http'
import { type ApiResponse, envelopeOf } from './base-request'
import { session } from './session'
import { urlSettings } from './url-settings'

/**
 * A few operations take JSON straight from the page, which covers the screen itself and tells each failure
 * in its own words: an expired sign-in is an answer like any other. Rejects with nothing when none came.
 *
 *     const answer = await directRequest<number>('post', 'api-infoGather/term/addTerm', { name, contents })
 */
export async function directRequest<T = unknown>(
  method: 'get' | 'post' | 'put',
  path: string,
  fields: Fields,
): Promise<ApiResponse<T>> {
  const { token = '', acctToken = '' } = session.tokens()
  const headers = {
    'content-type': 'application/json;charset=UTF-8',
    accept: 'application/json,text/plain,*/*',
    token,
    acctToken,
  }
  try {
    const url = urlSettings.apiHost + path
    const answer = await request({ method, url, fields, headers, body: 'json' })
    // A gateway speaks for a service that it has not heard.
    if (answer.status > 501) throw undefined
    return envelopeOf(answer) as ApiResponse<T>
  } catch (problem) {
    if (problem instanceof NoAnswer) throw undefined
    throw problem
  }
}
