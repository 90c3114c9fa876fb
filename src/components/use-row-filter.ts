import { computed, reactive, ref, watch } from 'vue'

export interface RowFilter<T> {
  /** What stands in the field. */
  readonly text: string
  readonly rows: readonly T[]
  search(text: string): void
}

/**
 * Finds rows by a part of their name while one types. New rows come all: they are filtered from the next
 * letter on.
 */
export function useRowFilter<T>(
  rows: () => readonly T[],
  nameOf: (row: T) => string | null | undefined,
  noMatch = () => {},
): RowFilter<T> {
  const text = ref('')
  const wanted = ref('')
  const found = computed(() => rows().filter(row => !wanted.value || nameOf(row)?.includes(wanted.value)))

  watch(rows, () => (wanted.value = ''))

  function search(typed: string): void {
    text.value = wanted.value = typed
    if (rows().length && !found.value.length) noMatch()
  }

  return reactive({ text, rows: found, search }) as RowFilter<T>
}
