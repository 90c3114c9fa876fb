import { computed, reactive, ref } from 'vue'
import { readJson } from '@/common/utils/read-json'
import { useUnsent } from '@/components/use-unsent'
import { usePage } from '@/platform/screen'
import { holdTaps } from '@/platform/taps'
import type { SubmittedRow } from './work'

/** Stars and words that have not been sent yet, by the work's id: they wait while the teacher looks at others. */
export type Drafts = Map<string, { level: number; comment: string }>

/** Those whose works the teacher goes through, one after the other. */
export function useReviewerList() {
  const page = usePage<{ studentHomeworkId: string; list: string; currentIndex: string }>()
  const { studentHomeworkId, list, currentIndex } = page.parameters
  const studentlist = readJson<SubmittedRow[]>(list) ?? []
  const studentindex = ref(Number.parseInt(currentIndex ?? '') || 0)
  const id = ref(studentHomeworkId)
  const drafts: Drafts = reactive(new Map())
  useUnsent(() => [...drafts])

  function step(by: 1 | -1): void {
    const next = studentlist[studentindex.value + by]
    if (!next) return
    studentindex.value += by
    id.value = String(next.detailNo)
    holdTaps()
  }

  return {
    id,
    drafts,
    step,
    isFirst: computed(() => studentindex.value <= 0),
    isLast: computed(() => studentindex.value >= studentlist.length - 1),
    /** For the pages that go on with the same list. */
    given: () => ({ studentHomeworkId: id.value, list: studentlist, currentIndex: studentindex.value }),
  }
}

export type ReviewerList = ReturnType<typeof useReviewerList>
