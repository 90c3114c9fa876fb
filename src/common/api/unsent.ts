/** A page to come back to after the next sign-in. */
export interface GotoPageRecord {
  path: string
  data?: Record<string, unknown>
}

/** Where open pages hold input that nobody has sent yet. */
const holders: (() => GotoPageRecord | undefined)[] = []

/** Until the returned function is called, an expired sign-in leaves this page to be opened again. */
export function keepOverSignIn(holder: () => GotoPageRecord | undefined): () => void {
  holders.push(holder)
  return () => void holders.splice(holders.indexOf(holder), 1)
}

/** The uppermost page that would lose something. */
export function pageWithInput(): GotoPageRecord | undefined {
  for (const holder of holders.toReversed()) {
    const page = holder()
    if (page) return page
  }
  return undefined
}
