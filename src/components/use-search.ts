import { computed, reactive, ref, shallowRef, toRefs, watch } from 'vue'
import type { Tell } from '@/common/utils/answers'
import { tip } from '@/common/utils/tip'
import { toast } from '@/platform/overlay'
import { betweenTaps } from '@/platform/between-taps'
import type { PagedList } from './paged-list/use-paged-list'
import { useLatest } from './use-latest'

type Words = string | null | undefined

export interface Search<T> {
  /** For the field: `v-model="search.text"`. */
  text: string
  /** All rows while there is no text. */
  readonly rows: T[]
}

interface SearchOptions {
  /** Tells whoever types that there is none. */
  noMatch?: Tell
  /** Rows that are asked for after the last letter come all: they are searched from the next one on. */
  anew?: boolean
}

/**
 * Filters rows that the page already has while the user types. A row is found when what `words` gives
 * for it holds the typed text, letter case included. Of a list comes the list to show.
 *
 *     const exams = useSearch(useWholeList(…), exam => exam.title)
 *     <SearchField v-model="exams.text" /><PagedList :list="exams" />
 *     const search = useSearch(() => students.value, student => initials(student.userName.trim()))
 */
export function useSearch<T>(
  list: PagedList<T>,
  words: (row: T) => Words | Promise<Words>,
  options?: SearchOptions,
): PagedList<T> & Search<T>
export function useSearch<T>(
  rows: () => readonly T[],
  words: (row: T) => Words | Promise<Words>,
  options?: SearchOptions,
): Search<T>
export function useSearch<T>(
  source: PagedList<T> | (() => readonly T[]),
  words: (row: T) => Words | Promise<Words>,
  { noMatch = toast, anew }: SearchOptions = {},
): Search<T> {
  const latest = useLatest()
  const text = ref('')
  const list = typeof source === 'function' ? undefined : source
  const rows = computed(() => [...(typeof source === 'function' ? source() : source.rows)])
  const found = shallowRef<T[]>([])
  /** Kept while the rows are the same: initials take a while for a whole school. */
  let read: { of: T[]; words: Promise<Words[]> } | undefined
  /** Whoever has typed has not been told yet whether there is any. */
  let waits = false
  let searched: T[] = []
  /** The last letter came while rows were on their way: it is meant for them. */
  let isAhead = false

  function wordsOf(all: T[]): Promise<Words[]> {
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
      if (wanted !== before) isAhead = list?.state === 'loading'
      const comesAll = anew && former?.length && all !== former && !isAhead
      if (all !== former) isAhead = false
      if (!wanted || comesAll) {
        void latest(Promise.resolve())
        found.value = all
        return
      }
      const known = await latest(wordsOf(all).finally(betweenTaps)).catch(forget)
      if (!known) return
      found.value = all.filter((_, index) => known[index]?.includes(wanted))
      // Whoever typed before there was anything to find waits for an answer, too.
      waits ||= wanted !== before || !former?.length
      searched = all
      tellWhenNone()
    },
    { immediate: true },
  )

  /** There may be one on the pages that are still to come. */
  function tellWhenNone(): void {
    if (!waits || !searched.length || searched !== rows.value || (list && list.state !== 'end')) return
    waits = false
    if (!found.value.length) noMatch('没有数据')
  }
  // The last page may bring nothing new.
  watch(() => list?.state, tellWhenNone)

  return reactive({ ...(list && toRefs(list)), text, rows: found }) as Search<T>
}
