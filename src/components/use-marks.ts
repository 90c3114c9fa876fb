import { computed, reactive, shallowRef } from 'vue'

export interface Marks<T> {
  has(row: T): boolean
  toggle(row: T): void
  /** Marks all rows, or none if all are marked. */
  toggleAll(): void
  clear(): void
  /** The marked rows, in the order of the list. */
  readonly rows: T[]
  /** Every row is marked, and there is one. */
  readonly all: boolean
}

/**
 * Rows that the user ticks to do something with them together. Marks follow the rows' keys: a list
 * that is loaded anew keeps them, and a row that is gone counts no longer.
 */
export function useMarks<T>(rows: () => readonly T[], key: (row: T) => unknown): Marks<T> {
  const keys = shallowRef<ReadonlySet<unknown>>(new Set())
  const marked = computed(() => rows().filter(has))
  const all = computed(() => rows().length > 0 && marked.value.length === rows().length)

  function has(row: T): boolean {
    return keys.value.has(key(row))
  }

  function toggle(row: T): void {
    const next = new Set(keys.value)
    if (!next.delete(key(row))) next.add(key(row))
    keys.value = next
  }

  function toggleAll(): void {
    keys.value = new Set(all.value ? [] : rows().map(key))
  }

  function clear(): void {
    keys.value = new Set()
  }

  return reactive({ has, toggle, toggleAll, clear, rows: marked, all }) as Marks<T>
}
