import { shallowRef, watch } from 'vue'
import { tip } from '@/common/utils/tip'
import { useLatest } from '@/components/use-latest'
import { byLetter, type LetterGroup, type ScoredStudent } from './students'

/** A class by the first letters of its names, which take a moment to be read. */
export function useLetterGroups(students: () => readonly ScoredStudent[]) {
  const latest = useLatest()
  const groups = shallowRef<LetterGroup<ScoredStudent>[]>([])

  async function read() {
    try {
      groups.value = (await latest(byLetter(students()))) ?? groups.value
    } catch (problem) {
      // Without letters the children still stand there.
      groups.value = [{ letter: '#', students: [...students()] }]
      tip.error(problem)
    }
  }

  watch(students, read, { immediate: true })
  return groups
}
