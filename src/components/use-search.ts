import { reactive, ref, shallowRef, watch } from 'vue'
import { tip } from '@/common/utils/tip'
import { toast } from '@/platform/overlay'
import { betweenTaps } from '@/platform/taps'
import { useLatest } from './use-latest'

export interface Search<T> {
  /** For the field: `v-model="search.text"`. */
  text: string
  /** All rows while there is no text. */
  readonly rows: T[]
}

/**
 * Filters rows that the page already has while the user types. A row is found when what `words` gives
 * for it holds the typed text, letter case included. `noMatch` tells whoever types that there is none.
 *
 *     const search = useSearch(() => students.value, student => student.userName)
 *     const search = useSearch(() => students.value, student => initials(student.userName.trim()))
 */
export function useSearch<T>(
  rows: () => T[],
  words: (row: T) => string | Promise<string>,
  noMatch = () => toast('没有数据'),
): Search<T> {
  const latest = useLatest()
  const text = ref('')
  const found = shallowRef<T[]>([])
  /** Kept while the rows are the same: initials take a while for a whole school. */
  let read: { of: T[]; words: Promise<string[]> } | undefined

  function wordsOf(all: T[]): Promise<string[]> {
    if (read?.of !== all) read = { of: all, words: Promise.all(all.map(words)) }
    return read.words
  }

  /** The next letter tries again. */
  function forget(problem: unknown): void {
    if (problem instanceof Error) throw problem
    read = undefined
    tip.error(problem)
  }

  watch(
    [text, rows],
    async ([wanted, all], [before, former]) => {
      if (!wanted) {
        void latest(Promise.resolve())
        found.value = all
        return
      }
      const known = await latest(wordsOf(all).finally(betweenTaps)).catch(forget)
      if (!known) return
      found.value = all.filter((_, index) => known[index]!.includes(wanted))
      // Whoever typed before there was anything to find waits for an answer, too.
      const waits = wanted !== before || !former?.length
      if (waits && all.length && !found.value.length) noMatch()
    },
    { immediate: true },
  )

  return reactive({ text, rows: found }) as Search<T>
}
