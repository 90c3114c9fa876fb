import { api } from '@/common/api/api'
import { directRequest } from '@/common/api/direct-request'
import type { Id } from '@/common/types'
import { answerTo, dataOf, quietly } from '@/common/utils/answers'
import type { FillItem, GatherAnswer, Term } from './records'

/** What the pages of a form ask for; each call rejects with the reason why it brought nothing. */

/** The task as one identity sees it, with the answers that this one has given. */
export function readTerm(termId: unknown, identityId: unknown): Promise<Term> {
  return dataOf(directRequest<Term | null>('get', 'api-infoGather/term/termInfo', { termId, identityId }))
}

export function readQuestions(termId: unknown, message = '获取数据中'): Promise<FillItem[]> {
  return dataOf(api.contents<FillItem[] | null>({ data: { termId }, method: 'get', message }))
}

export async function readAnswers(commitId: unknown): Promise<GatherAnswer[]> {
  const call = api.commitcontents<GatherAnswer[] | null>({
    data: { commitId },
    method: 'get',
    message: '获取数据中',
  })
  return (await answerTo(call)).data ?? []
}

/** Only tells the service that somebody has looked at them. */
export function markRead(commitId: Id | undefined): void {
  void quietly(api.commitUpdate({ data: { id: commitId, readStatus: 1 } }))
}
