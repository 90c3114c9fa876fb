/** For forms that are being filled while somebody else changes what they began with: nobody's part is lost. */

/** As the service has them now, less what was taken out here, and with what was added. */
export function mergedRows<R>(
  keyOf: (row: R) => unknown,
  now: readonly R[],
  before: readonly R[],
  own: readonly R[],
): R[] {
  const isIn = (rows: readonly R[]) => (row: R) => rows.some(one => keyOf(one) === keyOf(row))
  const kept = now.filter(row => isIn(own)(row) || !isIn(before)(row))
  return [...kept, ...own.filter(row => !isIn(now)(row) && !isIn(before)(row))]
}

/** Where both have written, one stands below the other. */
export function mergedText(now: string, before: string, own: string): string {
  if (own === before) return now
  if (now === before || own.includes(now)) return own
  return now.includes(own) ? now : `${now}\n${own}`
}
