import type { ApiResponse } from '@/common/api/api'
import type { Paged } from '@/common/types'
import { answerTo, sent } from '@/common/utils/answers'
import { surelyAdded } from '@/common/utils/surely-added'
import { type NoticeFamily, type NoticeRow, sentTab, timedTab } from './families'

const message = '发布中'

/** Sends a notice out. Nobody gets it twice because an answer was lost. For `useOnce`. */
export function useRelease({ calls, filter }: NoticeFamily) {
  async function newest(tab: number): Promise<NoticeRow[]> {
    const call = calls.list<Paged<NoticeRow> | null>({ data: { page: 1, ...filter(tab) }, message })
    return (await answerTo(call)).data?.records ?? []
  }

  const add = surelyAdded(
    async () => (await Promise.all([sentTab, timedTab].map(newest))).flat(),
    ({ id }) => id,
    ({ title }, notice: Record<string, unknown>) => title === notice.title,
  )

  return (data: Record<string, unknown>): Promise<ApiResponse> =>
    sent(add(() => calls.publish({ data, message }), data))
}
