/*
 * Two answers stand before a removal: the first entry of the menu, then a yes to the question.
 * `deleted` runs once `sent` has resolved, so a call that rejects leaves the list as it was.
 */
import type { Call } from '@/common/api/api'
import type { Id } from '@/common/types'
import { sent } from '@/common/utils/answers'
import { useOnce } from '@/components/use-once'
import { ask, choose } from '@/platform/overlay'

/** What a held row offers. `deleted` brings the list up to date. */
export function useDeletion(remove: Call, deleted: () => unknown) {
  const { run } = useOnce(async (id: Id) => {
    await sent(remove({ data: { id }, message: '删除中' }))
    void deleted()
  })

  return async (id: Id): Promise<void> => {
    if ((await choose(['删除'])) !== 0) return
    if (await ask({ title: '提示', content: '是否要删除此条通知？', grave: true })) await run(id)
  }
}
