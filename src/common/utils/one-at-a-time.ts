/** A question that still stands is not asked a second time: whoever asks again gets the same answer. */
export function oneAtATime<T>(question: () => Promise<T>): () => Promise<T> {
  let standing: Promise<T> | undefined
  return () => (standing ??= question().finally(() => (standing = undefined)))
}
