import { type Call, succeeded } from '@/common/api/api'
import type { Id } from '@/common/types'
import { tip } from '@/common/utils/tip'
import { ask, choose } from '@/platform/overlay'

/** What a held row offers. True when the row is gone. */
export async function offerToDelete(remove: Call, id: Id): Promise<boolean> {
  if ((await choose(['删除'])) !== 0) return false
  if (!(await ask({ title: '提示', content: '是否要删除此条通知？' }))) return false
  try {
    const answer = await remove({ data: { id }, message: '删除中' })
    if (!succeeded(answer)) tip.error(answer.msg)
    return succeeded(answer)
  } catch (problem) {
    tip.error(problem)
    return false
  }
}
