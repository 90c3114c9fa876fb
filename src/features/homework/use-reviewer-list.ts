import { computed, onScopeDispose, reactive, ref } from 'vue'
import type { Id } from '@/common/types'
import { readJson } from '@/common/utils/read-json'
import { useUnsent } from '@/components/use-unsent'
import { usePage } from '@/platform/screen'
import type { SubmittedRow } from './work'

/** What a teacher means to say about a work. */
export interface Draft {
  /** Stars. */
  level: number
  comment: string
  /** Why it goes back. */
  reason: string
}

/**
 * What has not been sent yet, by the work's id: it waits while the teacher looks at others, or goes on in
 * large pictures. The last page of a review takes it along.
 */
export const drafts = reactive(new Map<Id | undefined, Draft>())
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
  onScopeDispose(() => {
    if (!--reviews) drafts.clear()
  })

  function step(by: 1 | -1): void {
    const next = studentlist[studentindex.value + by]
    if (!next) return
    studentindex.value += by
    id.value = String(next.detailNo)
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
