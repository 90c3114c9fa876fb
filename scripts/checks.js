import { copyFileSync, existsSync, mkdirSync, renameSync } from 'node:fs'
import path from 'node:path'
import { binary, run, versionOf } from './steps.js'

/** What a tool has noted of a file holds as long as the tools and their settings are the same. */
const tools = ['package-lock.json', 'tsconfig.json', 'eslint.config.js', '.prettierrc.json', 'scripts/lint']

/**
 * Starts the checks of the code: { name: { code, output, seconds } }, each a promise. They cover the whole
 * tree, but look again only at what has changed since the last run.
 */
export function startChecks(cache, own) {
  const notes = path.join(cache, `notes-${versionOf(tools)}`)
  mkdirSync(notes, { recursive: true })

  /** On a copy: another run may be reading the same notes, or writing its own. */
  async function noting(name, check) {
    const [kept, copy] = [notes, own].map(folder => path.join(folder, name))
    if (existsSync(kept)) copyFileSync(kept, copy)
    const result = await check(copy)
    if (existsSync(copy)) renameSync(copy, kept)
    return result
  }

  return { types: noting('types', types), lint: noting('lint', lint), format: noting('format', format) }
}

const node = (name, file, ...args) => run(process.execPath, [binary(name, file), ...args])
const onlyChanged = notes => ['--cache', '--cache-strategy', 'content', '--cache-location', notes]

const types = notes =>
  node('vue-tsc', 'bin/vue-tsc.js', '--noEmit', '--incremental', '--tsBuildInfoFile', notes)

const format = notes =>
  node('prettier', 'bin/prettier.cjs', '--check', '.', '--log-level', 'warn', ...onlyChanged(notes))

async function lint(notes) {
  const eslint = (...args) => node('eslint', 'bin/eslint.js', '.', '--max-warnings', '0', ...args)
  const result = await eslint(...onlyChanged(notes))
  // Whether imports lead round in a circle depends on other files, too.
  return result.output.includes('house/import-circles') ? eslint() : result
}
