import { spawn } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'

export const root = path.resolve(import.meta.dirname, '..')
const inRoot = name => path.join(root, name)

/** Runs a program of the project and keeps what it prints: { code, output, seconds }. */
export function run(command, args, options = {}) {
  const started = Date.now()
  return new Promise((resolve, reject) => {
    const child = spawn(command, args, { cwd: root, stdio: ['ignore', 'pipe', 'pipe'], ...options })
    let output = ''
    for (const stream of [child.stdout, child.stderr]) {
      stream?.setEncoding('utf8').on('data', text => (output += text))
    }
    child.on('error', reject)
    child.on('close', code => {
      resolve({ code: code ?? 1, output, seconds: (Date.now() - started) / 1000 })
    })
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

const sources = [
  'src',
  'public',
  'index.html',
  'vite.config.ts',
  'package-lock.json',
  'phone/google-services.json',
  ...['', '.local', '.production', '.production.local'].map(end => `.env${end}`),
]
const stamp = 'node_modules/.cache-build.json'

/** Another one whenever the app, the settings of the build, or one of these files and folders has changed. */
export function buildVersion(...others) {
  const settings = Object.entries(process.env).filter(([name]) => name.startsWith('VITE_'))
  return versionOf([...sources, ...others], JSON.stringify(settings))
}

/** Builds `dist/` unless it is made of the same already. */
export async function buildApp() {
  const version = buildVersion()
  if (isBuilt(version)) return
  await step('Building the app …', () => viteBuild())
  writeFileSync(inRoot(stamp), version)
}

function isBuilt(version) {
  const built = changed('dist/index.html')
  // A build that was made past this command has settings of its own: the stamp is then the older one.
  return built && changed(stamp) >= built && readFileSync(inRoot(stamp), 'utf8') === version
}

const changed = name => statSync(inRoot(name), { throwIfNoEntry: false })?.mtimeMs

/** By content, not by date: a fresh checkout dates every file anew. */
export function versionOf(names, settings = '') {
  const hash = createHash('sha1').update(settings)
  for (const name of names.flatMap(filesIn)) {
    // Somebody may be moving files right now.
    if (existsSync(inRoot(name))) hash.update(`\n${name}\n`).update(readFileSync(inRoot(name)))
  }
  return hash.digest('hex')
}

function filesIn(name) {
  if (!statSync(inRoot(name), { throwIfNoEntry: false })?.isDirectory()) return name
  const inside = readdirSync(inRoot(name), { recursive: true, withFileTypes: true })
  const files = inside.filter(entry => entry.isFile())
  return files.map(file => path.relative(root, path.join(file.parentPath, file.name))).sort()
}
