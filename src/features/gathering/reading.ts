import { api } from '@/common/api/api'
import type { GotoPageRecord } from '@/common/api/base-request'
import { directRequest } from '@/common/api/direct-request'
import type { Id } from '@/common/types'
import { dataOf, listOf, quietly } from '@/common/utils/answers'
import type { Chains, FillItem, GatherAnswer, Term } from './records'

/** What the pages of a form ask for; each call rejects with the reason why it brought nothing. */

/** The task as one identity sees it, with the answers that this one has given. */
export function readTerm(termId: unknown, identityId: unknown): Promise<Term> {
  return dataOf(directRequest<Term | null>('get', 'api-infoGather/term/termInfo', { termId, identityId }))
}

export function readQuestions(termId: unknown, message = '获取数据中'): Promise<FillItem[]> {
  return dataOf(api.contents<FillItem[] | null>({ data: { termId }, method: 'get', message }))
}

export function readAnswers(commitId: unknown): Promise<GatherAnswer[]> {
  const call = api.commitcontents<GatherAnswer[] | null>({
    data: { commitId },
    method: 'get',
    message: '获取数据中',
  })
  return listOf(call)
}

/** 1: its publisher; 2: somebody who takes part. */
type ChainsReader = { id: unknown; type: 1 | 2; identityId?: unknown; userId?: unknown }

/** A list that everybody joins; its `term` has the names of a form's. */
export async function readChains(data: ChainsReader, storage?: GotoPageRecord) {
  const call = api.SelChainsDetails<Chains | null>({ data, message: '获取数据中', storage })
  const { ChainsData, myTerm, ...chains } = await dataOf(call)
  const { title, content, createTime, endTime, userName, status } = ChainsData
  const term: Term = {
    name: title,
    description: content,
    status,
    startDateTime: createTime,
    endDateTime: endTime,
    createByName: userName,
    myTerm,
  }
  return { ...chains, term }
}

/** Only tells the service that somebody has looked at them. */
export function markRead(commitId: Id | undefined): void {
  void quietly(api.commitUpdate({ data: { id: commitId, readStatus: 1 } }))
}
