import type { Ref } from 'vue'
import { api, succeeded } from '@/common/api/api'
import { directRequest } from '@/common/api/direct-request'
import type { Id } from '@/common/types'
import { toast } from '@/platform/overlay'
import { usePage } from '@/platform/screen'
import type { FilledItem } from './answers'

interface Whose {
  termId: string | undefined
  identityId: Id | undefined
}

/** What the school has not confirmed yet: on a slow line it would give an older draft back, on a broken one none. */
const unconfirmed = new Map<string, string>()
const underWay = new Set<string>()

/** One after the other, or an older draft might come last. Nobody waits for it, and nobody is told that it failed. */
async function deliver(name: string, whose: Whose): Promise<void> {
  if (underWay.has(name)) return
  underWay.add(name)
  for (let draft; (draft = unconfirmed.get(name));) {
    const fields = { ...whose, objects: JSON.parse(draft) as FilledItem[] }
    const call = directRequest('post', 'api-infoGather/commit/addCacheCommit', fields)
    const answer = await call.catch(() => undefined)
    if (!answer || !succeeded(answer)) break
    if (unconfirmed.get(name) === draft) unconfirmed.delete(name)
  }
  underWay.delete(name)
}

/** Keeps a form that is not handed in yet at the school, for the next time and for the other parent. */
export function useFormDraft(questions: Ref<FilledItem[]>, whose: Whose, mayKeep: () => boolean) {
  const page = usePage()
  const name = `${whose.termId} ${whose.identityId}`
  let kept = ''
  let isHandedIn = false

  async function keep(): Promise<void> {
    if (!questions.value.length || !mayKeep()) return
    const now = JSON.stringify(questions.value)
    if (now === kept && !unconfirmed.has(name)) return
    kept = now
    unconfirmed.set(name, now)
    await deliver(name, whose)
    // The school has the answers themselves.
    if (isHandedIn) unconfirmed.delete(name)
  }
  page.onHide(keep)
  page.onClose(keep)

  return {
    /** Nothing when the school does not give it. */
    async read(): Promise<FilledItem[] | undefined> {
      const own = unconfirmed.get(name)
      if (own) return JSON.parse(own) as FilledItem[]
      const answer = await api
        .selCacheCommit<{ objects?: FilledItem[] | null } | null>({ data: { id: whose.termId } })
        .catch(() => undefined)
      if (!answer || !succeeded(answer)) return undefined
      const objects = answer.data?.objects
      return Array.isArray(objects) ? objects : []
    },

    /** The form stands there without its draft: as long as nobody writes into it, it does not take its place. */
    missing(): void {
      kept = JSON.stringify(questions.value)
      toast('上次填写的内容未能加载，请重新打开')
    },

    handedIn(): void {
      kept = ''
      isHandedIn = true
      unconfirmed.delete(name)
    },
  }
}
