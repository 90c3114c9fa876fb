import { computed, onScopeDispose, reactive, ref } from 'vue'
import { readJson } from '@/common/utils/read-json'
import { useUnsent } from '@/components/use-unsent'
import { useWritten } from '@/components/use-written'
import { usePage } from '@/platform/screen'
import { holdTaps } from '@/platform/taps'
import type { SubmittedRow } from './work'

/**
 * Stars and words that have not been sent yet, by the work's id: they wait while the teacher looks at
 * others, or goes on in large pictures. The last page of a review takes them along.
 */
export const drafts = reactive(new Map<string, { level: number; comment: string }>())
let reviews = 0

/** Those whose works the teacher goes through, one after the other. */
export function useReviewerList() {
  const page = usePage<{ studentHomeworkId: string; list: string; currentIndex: string }>()
  const { studentHomeworkId, list, currentIndex } = page.parameters
  const studentlist = readJson<SubmittedRow[]>(list) ?? []
  const studentindex = ref(Number.parseInt(currentIndex ?? '') || 0)
  const id = ref(studentHomeworkId)
  const isFirstPage = ++reviews === 1
  useUnsent(() => isFirstPage && [...drafts])
  const written = useWritten(() => (isFirstPage && drafts.size ? { drafts: [...drafts] } : undefined))
  for (const [work, draft] of written?.drafts ?? []) drafts.set(work, draft)
  onScopeDispose(() => {
    if (!--reviews) drafts.clear()
  })

  function step(by: 1 | -1): void {
    const next = studentlist[studentindex.value + by]
    if (!next) return
    studentindex.value += by
    id.value = String(next.detailNo)
    holdTaps()
  }

  return {
    id,
    step,
    isFirst: computed(() => studentindex.value <= 0),
    isLast: computed(() => studentindex.value >= studentlist.length - 1),
    /** For the pages that go on with the same list. */
    given: () => ({ studentHomeworkId: id.value, list: studentlist, currentIndex: studentindex.value }),
  }
}

export type ReviewerList = ReturnType<typeof useReviewerList>
