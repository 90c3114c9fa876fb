import { type Ref, ref } from 'vue'
import { api } from '@/common/api/api'
import { directRequest } from '@/common/api/direct-request'
import type { Id } from '@/common/types'
import { quietly } from '@/common/utils/answers'
import { usePage } from '@/platform/screen'
import { changedSince, type FilledItem, hasNews, isBegun, leftOver, takeOver, unanswered } from './answers'

interface Whose {
  termId: string | undefined
  identityId: Id | undefined
}

interface Draft {
  questions: FilledItem[]
  /** Those of them that were answered here: the others may be newer at the school. */
  own: FilledItem[]
}

const copyOf = <T>(value: T) => JSON.parse(JSON.stringify(value)) as T

/** An answer stays itself, whatever it holds now: a file may be on its way to it. */
function inPlace(questions: FilledItem[], before: readonly FilledItem[]): FilledItem[] {
  const former = takeOver(questions, before)
  return questions.map((question, place) => ({
    ...question,
    valueList: question.valueList.map((instance, index) =>
      Object.assign(former[place]!.valueList[index] ?? {}, instance),
    ),
  }))
}

/** What the school has not confirmed yet: on a slow line it would give an older draft back, on a broken one none. */
const unconfirmed = new Map<string, string>()
const underWay = new Set<string>()

/** Nothing when the school does not give it. */
async function readDraft(id: string | undefined): Promise<FilledItem[] | undefined> {
  const call = api.selCacheCommit<{ objects?: FilledItem[] | null } | null>({ data: { id } })
  const answer = await quietly(call)
  const objects = answer?.data?.objects
  return answer && (Array.isArray(objects) ? objects.filter(isBegun) : [])
}

/** One after the other, or an older draft might come last. Nobody waits for it, and nobody is told that it failed. */
async function deliver(name: string, whose: Whose): Promise<void> {
  if (underWay.has(name)) return
  underWay.add(name)
  for (let draft; (draft = unconfirmed.get(name));) {
    const { questions, own } = JSON.parse(draft) as Draft
    // The other parent may be writing, too, and have got the form with other questions.
    const theirs = await readDraft(whose.termId)
    if (!theirs) break
    const filled = takeOver(takeOver(questions.map(unanswered), theirs), own)
    const fields = { ...whose, objects: [...filled, ...leftOver(filled, [...theirs, ...own])] }
    if (!(await quietly(directRequest('post', 'api-infoGather/commit/addCacheCommit', fields)))) break
    if (unconfirmed.get(name) === draft) unconfirmed.delete(name)
  }
  underWay.delete(name)
}

/** Keeps what is put into a form at the school, until it is handed in: for the next time and for the other parent. */
export function useFormDraft(questions: Ref<FilledItem[]>, whose: Whose, mayKeep: () => boolean) {
  const page = usePage()
  const name = `${whose.termId} ${whose.identityId}`
  /** Where a change begins. */
  let loaded: FilledItem[] = []
  /** All that has gone out from here: the school may hold it, whatever became of the answer. */
  const kept: FilledItem[] = []
  /** Answers to questions that have been changed or taken out since: to be read, and copied. */
  const former = ref<FilledItem[]>([])
  const all = () => [...questions.value, ...former.value]
  const changed = () => changedSince(loaded, all())

  async function keep(): Promise<void> {
    const own = changed()
    if (!own.length || !mayKeep()) return
    const now = copyOf(all())
    kept.push(...now)
    unconfirmed.set(name, JSON.stringify({ questions: questions.value, own } satisfies Draft))
    await deliver(name, whose)
    if (!unconfirmed.has(name)) loaded = now
  }
  page.onHide(keep)
  page.onClose(keep)

  return {
    former,
    read: () => readDraft(whose.termId),
    changed,

    /** What the school holds now, handed in or begun, below what has been put in here. */
    show(items: FilledItem[], begun: FilledItem[]): void {
      const waiting = unconfirmed.get(name)
      const changes = changed()
      const own = changes.length || !waiting ? changes : (JSON.parse(waiting) as Draft).own
      const held = takeOver(items, begun)
      const heldFormer = leftOver(items, begun)
      loaded = copyOf([...held, ...heldFormer])
      questions.value = inPlace(takeOver(held, own), questions.value)
      former.value = leftOver(items, [...heldFormer, ...own])
    },

    /** Whether something was put in elsewhere that has not been shown here. */
    isBehind: async () => hasNews((await readDraft(whose.termId)) ?? [], [...loaded, ...kept, ...all()]),

    handedIn(): void {
      former.value = []
      loaded = copyOf(questions.value)
      unconfirmed.delete(name)
      // Should the answers be sent back, nothing older lies over them.
      void quietly(directRequest('post', 'api-infoGather/commit/addCacheCommit', { ...whose, objects: [] }))
    },
  }
}
