/** Home shows again and again; a question that still stands there is not asked a second time. */
export function oneAtATime(question: () => Promise<void>): () => Promise<void> {
  let standing: Promise<void> | undefined
  return () => (standing ??= question().finally(() => (standing = undefined)))
}
