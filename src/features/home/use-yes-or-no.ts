/*
 * Holds one yes-or-no answer from the service, false until `ask` brings a 1.
 */
import { ref } from 'vue'
import type { ApiResponse } from '@/common/api/base-request'
import { session } from '@/common/api/session'
import { told } from '@/common/utils/answers'

/** What the service says about whoever is current: 1 is yes. */
export function useYesOrNo(question: () => Promise<ApiResponse>) {
  const yes = ref(false)

  async function ask(): Promise<void> {
    // Taken before the wait, so that an answer for an earlier session is dropped.
    const asked = session.tokens()
    const answer = await told(question())
    if (answer && session.isCurrent(asked)) yes.value = Number(answer.data) === 1
  }

  return { yes, ask }
}
