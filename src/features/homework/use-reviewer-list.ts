import { computed, ref } from 'vue'
import { readJson } from '@/common/utils/read-json'
import { usePage } from '@/platform/screen'
import { holdTaps } from '@/platform/taps'
import type { SubmittedRow } from './work'

/** Those whose works the teacher goes through, one after the other. */
export function useReviewerList() {
  const page = usePage<{ studentHomeworkId: string; list: string; currentIndex: string }>()
  const { studentHomeworkId, list, currentIndex } = page.parameters
  const studentlist = readJson<SubmittedRow[]>(list) ?? []
  const studentindex = ref(Number.parseInt(currentIndex ?? '') || 0)
  const id = ref(studentHomeworkId)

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
