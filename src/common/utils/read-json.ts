/** What another page passed on as JSON text; nothing where there is none or it can't be read. */
export function readJson<T>(text = ''): T | undefined {
  try {
    return (JSON.parse(text) as T | null) ?? undefined
  } catch {
    return undefined
  }
}
