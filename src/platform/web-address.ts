/** An address as the browser reads it, blanks and line breaks included; nothing for a text that is none. */
export function readUrl(text: string): URL | undefined {
  try {
    return new URL(text)
  } catch {
    return undefined
  }
}
