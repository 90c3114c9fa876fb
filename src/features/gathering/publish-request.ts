import { store } from '@/App/store'
import { api } from '@/common/api/api'
import { directRequest } from '@/common/api/direct-request'
import type { Id } from '@/common/types'
import { answerTo, sent } from '@/common/utils/answers'
import type { Write } from '@/common/utils/surely'
import { surelyAdded } from '@/common/utils/surely-added'
import { openOverTab } from '@/components/return-to'
import { covered, toast } from '@/platform/overlay'
import type { Given, Page } from '@/platform/screen'
import { gathering, listKinds, type TermRow } from './records'

/** Of what has been published; nothing for a form that only brings forth others. */
type PublishedId = Id | null | undefined

interface Published {
  name: string
  /** Of the list in which it stands. */
  kind: number
  body: unknown
}

const readLater = 500

/**
 * Sends forms and lists out, and none of them twice: where no answer has come, it is looked for among those
 * of its name that have been published since.
 */
export function usePublishing() {
  const add = surelyAdded(
    async ({ kind }: Published) => {
      const data = { type: kind, identityId: store.userInfo?.id, pageNum: 1, pageSize: 50 }
      const call = api.termlist<{ rows?: TermRow[] | null } | null>({ method: 'get', data })
      return (await answerTo(call)).data?.rows ?? []
    },
    ({ id }) => id,
    (row, { name }) => row.name === name,
  )

  async function publish(task: Published, write: Write<PublishedId | { id: Id }>): Promise<PublishedId> {
    const { data } = await sent(add(write, task), text => toast(text))
    if (typeof data !== 'object') return data
    return task.kind === listKinds.masters ? null : data?.id
  }

  return {
    publishForm(body: { name: string; loop: number; [field: string]: unknown }): Promise<PublishedId> {
      const task = { name: body.name, kind: body.loop ? listKinds.masters : listKinds.published, body }
      const write = () => directRequest<PublishedId>('post', 'api-infoGather/term/addTerm', body)
      return covered('发布中，请稍后', publish(task, write))
    },

    publishList(data: { title: string; [field: string]: unknown }): Promise<PublishedId> {
      const task = { name: data.title, kind: listKinds.published, body: data }
      return publish(task, () => api.AddChains<{ id: Id } | null>({ data, message: '获取数据中' }))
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
