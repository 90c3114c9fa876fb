import { type ApiResponse, succeeded } from '@/common/api/api'
import { tip } from '@/common/utils/tip'
import { useOnce } from '@/components/use-once'
import { ask, toast } from '@/platform/overlay'

interface Change {
  title: string
  question: string
  send(): Promise<ApiResponse>
  /** Says success, where it isn't the usual one. */
  code?: number
  done: string
  then(): unknown
}

/**
 * For changes that the user confirms first:
 *
 *     const change = useAskedChange()
 *     change({ title: '删除', question: '确定删除该宿舍信息吗', send: …, code: 200, done: '删除成功', then: … })
 */
export function useAskedChange(): (change: Change) => Promise<void> {
  const sending = useOnce(async ({ send, code, done, then }: Change) => {
    const answer = await send()
    if (!succeeded(answer, code ? [code] : undefined)) return tip.error(answer.msg)
    toast(done, { milliseconds: 2000, mask: true })
    then()
  })
  return async change => {
    if (await ask({ title: change.title, content: change.question })) await sending.run(change)
  }
}
