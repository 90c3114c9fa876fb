import { copyFileSync, existsSync, readFileSync, statSync, writeFileSync } from 'node:fs'

/** Changes a text file of a project. What the shell's tool has written there must still look as expected. */
export function edit(
  file: string,
  ...changes: [found: RegExp, replacement: string | ((found: string) => string)][]
): void {
  let text = readFileSync(file, 'utf8')
  for (const [found, replacement] of changes) {
    if (!found.test(text)) throw new Error(`${file} has nothing like ${found}`)
    text = text.replace(found, typeof replacement === 'string' ? () => replacement : replacement)
  }
  writeFileSync(file, text)
}

/**
 * Gives the first tag that looks like this these attributes, wherever the project's studio has put them
 * meanwhile, and each once.
 */
export function attribute(file: string, tag: RegExp, attributes: Record<string, string>): void {
  const text = readFileSync(file, 'utf8')
  const found = tag.exec(text)?.[0]
  if (!found) throw new Error(`${file} has nothing like ${tag}`)
  const names = Object.keys(attributes).join('|')
  const others = found.replace(new RegExp(`\\s+(${names})="[^"]*"`, 'g'), '')
  const ours = Object.entries(attributes).map(([name, value]) => `\n        ${name}="${value}"`)
  writeFileSync(
    file,
    text.replace(found, () => others.replace(/\s*\/?>$/, end => ours.join('') + end.trimStart())),
  )
}

/** Puts a part of ours before the first place that looks like this, or in place of what it was before. */
export function insert(file: string, before: RegExp, part: string): void {
  const [begin, end] = ['<!-- ours -->', '<!-- ours end -->']
  const text = readFileSync(file, 'utf8').replace(new RegExp(`${begin}[^]*${end}\\n`), '')
  if (!before.test(text)) throw new Error(`${file} has nothing like ${before}`)
  writeFileSync(
    file,
    text.replace(before, place => `${begin}\n${part.trim()}\n${end}\n${place}`),
  )
}

/** Puts a file in place of its other copy, if it has come there later than that one. */
export function renew(copy: string, file: string): boolean {
  // Whoever downloads or moves a file may leave it its old date.
  const came = (name: string) => statSync(name, { throwIfNoEntry: false })?.ctimeMs ?? 0
  if (came(file) <= came(copy)) return false
  if (existsSync(copy) && readFileSync(copy).equals(readFileSync(file))) return false
  copyFileSync(file, copy)
  return true
}

export function escaped(text: string): string {
  return text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('"', '&quot;')
}
