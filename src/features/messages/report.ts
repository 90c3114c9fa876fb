import { api } from '@/common/api/api'
import { sent } from '@/common/utils/answers'
import { tip } from '@/common/utils/tip'
import { useOnce } from '@/components/use-once'
import { choose } from '@/platform/overlay'

const reasons = [
  '发布不适当内容对我造成骚扰',
  '存在欺诈骗钱行为',
  '此账号可能被盗用了',
  '存在侵权行为',
  '发布仿冒品信息',
]

/** Tells the school what is wrong with what somebody writes; `about` says who and where. */
export function useReport(about: () => Record<string, unknown>): () => Promise<void> {
  const report = useOnce(async (reason: string) => {
    await sent(api.whistle({ data: { reason, ...about() }, message: '操作中' }))
    void tip.success('操作成功')
  })

  return async () => {
    const reason = reasons[await choose(reasons)]
    if (reason) await report.run(reason)
  }
}
