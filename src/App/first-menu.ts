import { api, type ApiResponse } from '@/common/api/api'
import { session, type Tokens } from '@/common/api/session'
import { quietly } from '@/common/utils/answers'

/** How long home waits for its menu before it shows without it. */
const patience = 250

let early: { tokens: Tokens; answer: Promise<ApiResponse<unknown>> } | undefined

/**
 * Home's menu is what everybody waits for at a start, so it is asked for before home is built. Where it
 * comes quickly, home is drawn once, with its menu: a stand-in before it would cost a plain phone 100 ms.
 */
export async function askForFirstMenu(): Promise<void> {
  const tokens = session.tokens()
  if (!tokens.token) return
  const answer = api.selHome<unknown>({ method: 'get' })
  early = { tokens, answer }
  await Promise.race([quietly(answer), new Promise(passed => setTimeout(passed, patience))])
}

/** The menu of whoever is current. */
export function selHome<T>(): Promise<ApiResponse<T>> {
  const first = early
  early = undefined
  if (first && session.isCurrent(first.tokens)) return first.answer as Promise<ApiResponse<T>>
  return api.selHome<unknown>({ method: 'get' }) as Promise<ApiResponse<T>>
}
