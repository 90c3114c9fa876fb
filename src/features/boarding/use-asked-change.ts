import type { ApiResponse } from '@/common/api/api'
import { sent } from '@/common/utils/answers'
import { useOnce } from '@/components/use-once'
import { ask, toast } from '@/platform/overlay'

interface Change {
  title: string
  question: string
  /** It can't be taken back. */
  grave?: boolean
  send(): Promise<ApiResponse>
  done: string
  then(): unknown
}

/**
 * For changes that the user confirms first:
 *
 *     const change = useAskedChange()
 *     change({ title: '删除', question: '确定删除该宿舍信息吗', grave: true, send: …, done: '删除成功', then: … })
 */
export function useAskedChange(): (change: Change) => Promise<void> {
  const sending = useOnce(async ({ send, done, then }: Change) => {
    await sent(send())
    toast(done, { milliseconds: 2000, mask: true })
    then()
  })
  return async change => {
    if (await ask({ title: change.title, content: change.question, grave: change.grave }))
      await sending.run(change)
  }
}
