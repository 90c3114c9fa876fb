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
  const keys = Object.keys(facts).join('|')
  // Known by name and depth: Xcode sorts what it saves, and drops comments.
  const former = new RegExp(`^\\t<key>(${keys})</key>\\n\\t(<(dict|array)>\\n[^]*?^\\t</\\3>|<.*>)\\n`, 'gm')
  const given = Object.entries(facts).filter((entry): entry is [string, Fact] => entry[1] !== undefined)
  writeFileSync(file, readFileSync(file, 'utf8').replace(former, ''))
  edit(file, [/<\/dict>\s*<\/plist>\s*$/, `${rows(Object.fromEntries(given), 1)}</dict>\n</plist>\n`])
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
