import { spawn } from 'node:child_process'
import { existsSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'

export const root = path.resolve(import.meta.dirname, '..')
const inRoot = name => path.join(root, name)

/** Runs a program of the project and keeps what it prints: { code, output }. */
export function run(command, args, options = {}) {
  return new Promise((resolve, reject) => {
    const child = spawn(command, args, { cwd: root, stdio: ['ignore', 'pipe', 'pipe'], ...options })
    let output = ''
    for (const stream of [child.stdout, child.stderr]) {
      stream?.setEncoding('utf8').on('data', text => (output += text))
    }
    child.on('error', reject)
    child.on('close', code => resolve({ code: code ?? 1, output }))
  })
}

/** The path of a program that a package brings, to be run with this Node itself. */
export function binary(name, file) {
  return inRoot(`node_modules/${name}/${file}`)
}

/** Vite refuses a second build of the project while one is running: then this one waits its turn. */
export async function viteBuild(args = [], options = {}) {
  for (;;) {
    const result = await run(process.execPath, [binary('vite', 'bin/vite.js'), 'build', ...args], options)
    if (result.code === 0 || !result.output.includes('Found another Vite build process')) return result
    await wait(500)
  }
}

/** One line of what is being done; a failure prints all that the program said and ends the command. */
export async function step(text, work) {
  console.log(text)
  const { code, output } = await work()
  if (code === 0) return
  console.error(output.trimEnd())
  process.exit(1)
}

export async function installModules() {
  if (modulesMatchLock()) return
  await step('Installing the modules …', () => run('npm', ['ci', '--include=dev', '--no-progress']))
}

/**
 * By content, not by date: a fresh checkout dates every file anew, and an interrupted install
 * leaves no list of its own behind. Optional packages are those of other systems.
 */
function modulesMatchLock() {
  const installed = packagesIn('node_modules/.package-lock.json')
  if (!installed) return false
  return Object.entries(packagesIn('package-lock.json')).every(
    ([name, wanted]) => !name || wanted.optional || installed[name]?.version === wanted.version,
  )
}

function packagesIn(file) {
  if (!existsSync(inRoot(file))) return
  return JSON.parse(readFileSync(inRoot(file), 'utf8')).packages
}

const sources = ['src', 'public', 'index.html', 'vite.config.ts', 'package-lock.json', '.env', '.env.local']
const stamp = 'node_modules/.cache-build.json'

/** Builds `dist/` unless it is newer than all it is made of, the settings of the build included. */
export async function buildApp() {
  const settings = JSON.stringify(Object.entries(process.env).filter(([name]) => name.startsWith('VITE_')))
  if (isBuilt(settings)) return
  await step('Building the app …', () => viteBuild())
  writeFileSync(inRoot(stamp), settings)
}

function isBuilt(settings) {
  const built = changed('dist/index.html')
  // A build that was made past this command has settings of its own: the stamp is then the older one.
  if (!built || changed(stamp) < built) return false
  return readFileSync(inRoot(stamp), 'utf8') === settings && Math.max(...sources.map(newest)) < built
}

const changed = name => statSync(inRoot(name), { throwIfNoEntry: false })?.mtimeMs ?? 0

function newest(name) {
  if (!statSync(inRoot(name), { throwIfNoEntry: false })?.isDirectory()) return changed(name)
  // The folders count too: removing or renaming a file changes nothing else.
  const inside = readdirSync(inRoot(name), { recursive: true }).map(file => changed(path.join(name, file)))
  return Math.max(changed(name), ...inside)
}
