/**
 * What the code may use although the oldest web views that the app is for don't have it
 * (`capacitor.config.ts` names them). What else they lack the linter refuses.
 */
type Fits = (entry: unknown, index: number, all: unknown[]) => unknown

const added = {
  findLastIndex(this: unknown[], fits: Fits): number {
    let index = this.length - 1
    while (index >= 0 && !fits(this[index], index, this)) index--
    return index
  },
  findLast(this: unknown[], fits: Fits): unknown {
    return this[added.findLastIndex.call(this, fits)]
  },
}

for (const [name, value] of Object.entries(added)) {
  if (!(name in Array.prototype))
    Object.defineProperty(Array.prototype, name, { value, writable: true, configurable: true })
}

globalThis.reportError ??= problem =>
  void setTimeout(() => {
    throw problem
  })
