import { ref } from 'vue'
import { type ApiResponse, succeeded } from '@/common/api/base-request'
import { session } from '@/common/api/session'
import { toast } from '@/platform/overlay'

/** What the service says about whoever is current: 1 is yes. */
export function useYesOrNo(question: () => Promise<ApiResponse>) {
  const yes = ref(false)

  async function ask(): Promise<void> {
    const asked = session.tokens()
    const answer = await question().catch((problem?: string) => toast(problem))
    if (!answer || !session.isCurrent(asked)) return
    if (succeeded(answer)) yes.value = Number(answer.data) === 1
    else toast(answer.msg)
  }

  return { yes, ask }
}
