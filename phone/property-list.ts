import { readFileSync, writeFileSync } from 'node:fs'
import { edit, escaped } from './files'

/** What Apple's lists of properties hold, as far as it is needed here. */
export type Fact = string | boolean | Fact[] | { [key: string]: Fact }

export function writeList(file: string, facts: Record<string, Fact>): void {
  writeFileSync(
    file,
    `<?xml version="1.0" encoding="UTF-8"?>
<!DOCTYPE plist PUBLIC "-//Apple//DTD PLIST 1.0//EN" "http://www.apple.com/DTDs/PropertyList-1.0.dtd">
<plist version="1.0">
<dict>
${rows(facts, 1)}</dict>
</plist>
`,
  )
}

/** Sets these properties of an existing list, and takes out those without a value. */
export function setIn(file: string, facts: Record<string, Fact | undefined>): void {
  const given = Object.entries(facts).filter((entry): entry is [string, Fact] => entry[1] !== undefined)
  writeFileSync(file, without(Object.keys(facts), readFileSync(file, 'utf8')))
  edit(file, [/\s*<\/dict>\s*<\/plist>\s*$/, `\n${rows(Object.fromEntries(given), 1)}</dict>\n</plist>\n`])
}

/** Found by name and depth: the shell's tool, Xcode and other editors each indent, sort and comment in their way. */
function without(keys: string[], list: string): string {
  const part = /\s*(<key>([^<]*)<\/key>|<(dict|array)>|<\/(?:dict|array)>)/g
  let depth = 0
  let [kept, from, isOurs] = ['', 0, false]
  for (const { index, 2: key, 3: opens } of list.matchAll(part)) {
    // A property reaches to the next one of its depth, or to the end of the list.
    if (depth === 1 && !opens) {
      if (!isOurs) kept += list.slice(from, index)
      from = index
      isOurs = key !== undefined && keys.includes(key)
    }
    if (opens) depth++
    else if (key === undefined) depth--
  }
  return kept + list.slice(from)
}

/** In Xcode's own form. */
function rows(facts: Record<string, Fact>, depth: number): string {
  const tabs = '\t'.repeat(depth)
  return Object.entries(facts)
    .map(([key, fact]) => `${tabs}<key>${key}</key>\n${written(fact, depth)}`)
    .join('')
}

function written(fact: Fact, depth: number): string {
  const tabs = '\t'.repeat(depth)
  if (typeof fact === 'string') return `${tabs}<string>${escaped(fact)}</string>\n`
  if (typeof fact === 'boolean') return `${tabs}<${fact}/>\n`
  if (Array.isArray(fact))
    return `${tabs}<array>\n${fact.map(entry => written(entry, depth + 1)).join('')}${tabs}</array>\n`
  return `${tabs}<dict>\n${rows(fact, depth + 1)}${tabs}</dict>\n`
}
