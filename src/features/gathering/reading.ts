import { api, succeeded } from '@/common/api/api'
import { directRequest } from '@/common/api/direct-request'
import type { Id } from '@/common/types'
import { dataOf, Missing } from '@/common/utils/answers'
import type { FillItem, GatherAnswer, Term } from './records'

/** What the pages of a form ask for; each call rejects with the reason why it brought nothing. */

/** The task as one identity sees it, with the answers that this one has given. */
export function readTerm(termId: unknown, identityId: unknown): Promise<Term> {
  return dataOf(directRequest<Term | null>('get', 'api-infoGather/term/termInfo', { termId, identityId }))
}

export function readQuestions(termId: unknown): Promise<FillItem[]> {
  return dataOf(api.contents<FillItem[] | null>({ data: { termId }, method: 'get', message: '获取数据中' }))
}

export async function readAnswers(commitId: unknown): Promise<GatherAnswer[]> {
  const answer = await api.commitcontents<GatherAnswer[] | null>({
    data: { commitId },
    method: 'get',
    message: '获取数据中',
  })
  if (!succeeded(answer)) throw new Missing(answer.msg)
  return answer.data ?? []
}

/** Only tells the service that somebody has looked at them. */
export function markRead(commitId: Id | undefined): void {
  const data = { id: commitId, readStatus: 1 }
  api.commitUpdate({ data }).catch(() => undefined)
}
