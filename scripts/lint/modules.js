import { readFileSync, statSync } from 'node:fs'
import path from 'node:path'
import ts from 'typescript'

export const root = path.resolve(import.meta.dirname, '../..')

/** Where an import leads, as it is written there; nowhere for a package. */
export function resolve(from, request) {
  const source = request.replace(/\?.*$/, '')
  if (source.startsWith('@/')) return path.join(root, 'src', source.slice(2))
  if (source.startsWith('.')) return path.resolve(path.dirname(from), source)
}

const endings = ['', '.ts', '.vue', '.js', '/index.ts']

/** The file of a module that is named without its ending, or by its folder. */
export function moduleAt(place) {
  return endings
    .map(ending => place + ending)
    .find(file => statSync(file, { throwIfNoEntry: false })?.isFile())
}

const known = new Map()

/** The project's own modules that a module imports, be it for a type or when it is needed. */
export function importsOf(file) {
  if (!/\.(ts|vue|js)$/.test(file)) return []
  // An editor keeps the linter running while files change.
  const { mtimeMs } = statSync(file)
  if (known.get(file)?.mtimeMs !== mtimeMs) known.set(file, { mtimeMs, imports: readImports(file) })
  return known.get(file).imports
}

function readImports(file) {
  const text = readFileSync(file, 'utf8')
  const script = file.endsWith('.vue')
    ? text.match(/(?<=<script[^>]*>)[^]*?(?=<\/script>)/g)?.join('\n')
    : text
  const places = ts.preProcessFile(script ?? '').importedFiles.map(({ fileName }) => resolve(file, fileName))
  return places.flatMap(place => (place && moduleAt(place)) ?? [])
}

/** A rule's visitor that hands every way of importing to `check`, types included. */
export const eachImport = check => ({
  ImportDeclaration: check,
  ImportExpression: check,
  ExportNamedDeclaration: check,
  ExportAllDeclaration: check,
  TSImportType: check,
})
