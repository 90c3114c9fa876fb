/** Rows by what they have in common, in the order in which that first comes up. */
export function grouped<T, K>(rows: readonly T[], key: (row: T) => K): Map<K, T[]> {
  const groups = new Map<K, T[]>()
  for (const row of rows) {
    const group = groups.get(key(row))
    if (group) group.push(row)
    else groups.set(key(row), [row])
  }
  return groups
}

/** The best first, with their places; equals share one. */
export function ranked<K extends string, T extends Record<K, number>>(
  rows: readonly T[],
  by: K,
): (T & { rank: number })[] {
  return rows
    .map(row => ({ ...row, rank: 1 + rows.filter(other => other[by] > row[by]).length }))
    .sort((a, b) => a.rank - b.rank)
}
