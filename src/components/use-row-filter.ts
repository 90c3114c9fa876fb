import { computed, reactive, ref, watch } from 'vue'

export interface RowFilter<T> {
  /** For the field: `v-model="filter.text"`. */
  text: string
  readonly rows: T[]
}

/**
 * Finds rows by a part of their name while one types. New rows come all: they are filtered from the next
 * letter on.
 *
 *     <PagedList :list="{ ...exams, rows: filter.rows }">
 */
export function useRowFilter<T>(
  rows: () => readonly T[],
  nameOf: (row: T) => string | null | undefined,
  noMatch = () => {},
): RowFilter<T> {
  const typed = ref('')
  const wanted = ref('')
  const found = computed(() => rows().filter(row => !wanted.value || nameOf(row)?.includes(wanted.value)))
  const text = computed({
    get: () => typed.value,
    set(letters) {
      typed.value = wanted.value = letters
      if (rows().length && !found.value.length) noMatch()
    },
  })

  watch(rows, () => (wanted.value = ''))

  return reactive({ text, rows: found }) as RowFilter<T>
}
