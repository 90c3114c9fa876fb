import { store } from '@/App/store'
import { api, type ApiResponse } from '@/common/api/api'
import { directRequest } from '@/common/api/direct-request'
import type { Id } from '@/common/types'
import { answerTo, Missing, reasonOf, sent } from '@/common/utils/answers'
import { surely } from '@/common/utils/surely'
import { openOverTab } from '@/components/return-to'
import { toast } from '@/platform/overlay'
import type { Given, Page } from '@/platform/screen'
import { covered } from './covered'
import { gathering, listKinds, type TermRow } from './records'

/** Of what has been published; nothing for a form that only brings forth others. */
type PublishedId = Id | null | undefined

const readLater = 500

/**
 * Sends forms and lists out, and none of them twice: where no answer has come, it is looked for among those
 * of its name that have been published since.
 */
export function usePublishing() {
  let sought: { name: string; kind: number; before: Id[] }

  async function idsOf(name: string, type: number): Promise<Id[]> {
    const data = { type, identityId: store.userInfo?.id, pageNum: 1, pageSize: 50 }
    const answer = await answerTo(api.termlist<{ rows?: TermRow[] | null } | null>({ method: 'get', data }))
    return (answer.data?.rows ?? []).filter(row => row.name === name).map(({ id }) => id)
  }

  const once = surely<PublishedId>(async () => {
    const { name, kind, before } = sought
    const id = (await idsOf(name, kind)).find(one => !before.includes(one))
    return id !== undefined && kind === listKinds.masters ? null : id
  })

  async function publish(name: string, kind: number, write: () => Promise<ApiResponse<PublishedId>>) {
    const call = once(async () => {
      const before = await idsOf(name, kind).catch((problem: unknown) => {
        // Nothing has been sent yet that may have arrived.
        const { text, why } = reasonOf(problem)
        throw new Missing(text, why === 'unanswered' ? 'failed' : why)
      })
      sought = { name, kind, before }
      return write()
    })
    return (await sent(call, text => toast(text))).data
  }

  return {
    publishForm(body: { name: string; loop: number; [field: string]: unknown }): Promise<PublishedId> {
      const kind = body.loop ? listKinds.masters : listKinds.published
      const write = () => directRequest<PublishedId>('post', 'api-infoGather/term/addTerm', body)
      return covered('发布中，请稍后', publish(body.name, kind, write))
    },

    publishList(data: { title: string; [field: string]: unknown }): Promise<PublishedId> {
      return publish(data.title, listKinds.published, async () => {
        const answer = await api.AddChains<{ id: Id } | null>({ data, message: '获取数据中' })
        return { ...answer, data: answer.data?.id }
      })
    },
  }
}

/** Leaves once the success has been read. */
export async function leaveLater(page: Page, count: number): Promise<void> {
  await page.pause(readLater)
  await page.back(count)
}

/** From the editor to the page on which the answers of what is new come in. */
export async function leaveToAnswers(page: Page, id: PublishedId, more?: Given): Promise<void> {
  if (!id) return leaveLater(page, 3)
  const data = { ...more, termId: id, isPublished: false }
  await openOverTab(page, { path: `${gathering}/collection/submitCase`, data }, { wait: readLater })
}
