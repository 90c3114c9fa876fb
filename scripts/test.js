import { spawn } from 'node:child_process'
import { mkdirSync, readdirSync, rmSync, statSync } from 'node:fs'
import path from 'node:path'
import { installBrowser } from './browser.js'
import { browser, shell } from './chromium.js'
import { binary, installModules, root, run, viteBuild } from './steps.js'

const day = 24 * 60 * 60 * 1000
const results = path.join(root, 'test-results')

await installModules()
await installBrowser([shell, browser])

// Each run has a build and results of its own: a second run, or an app being served, goes on undisturbed.
const own = path.join(results, `run-${process.pid}`)
const site = path.join(own, 'site')
sweep()
mkdirSync(own, { recursive: true })

const node = (name, file, ...args) => run(process.execPath, [binary(name, file), ...args])
// Vue warns of a page's mistakes only in a build for development, and the tests fail on warnings.
const forDevelopment = { env: { ...process.env, NODE_ENV: 'development' } }
const checks = [
  check('types', node('vue-tsc', 'bin/vue-tsc.js', '--noEmit')),
  check('lint', node('eslint', 'bin/eslint.js', '.', '--max-warnings', '0')),
  check('format', node('prettier', 'bin/prettier.cjs', '--check', '.', '--log-level', 'warn')),
]
const build = (folder, ...args) => viteBuild(['--outDir', folder, '--emptyOutDir', ...args], forDevelopment)
const built = await check('build', build(site))
// Pages that only tests have lie beside the app, never in `dist/`.
const harness = await check(
  'test pages',
  build(path.join(site, 'harness'), '--config', 'tests/harness/vite.config.ts'),
)
const outcomes = [...(await Promise.all(checks)), built, harness]
// The pages are tried even when a check has failed: one run then tells all there is to mend.
if (built.passed && harness.passed) outcomes.push({ name: 'browser tests', passed: await browserTests() })

rmSync(site, { recursive: true, force: true })
const failed = outcomes.filter(outcome => !outcome.passed).map(outcome => outcome.name)
if (failed.length > 0) {
  console.error(`Failed: ${failed.join(', ')}`)
  process.exit(1)
}
rmSync(own, { recursive: true, force: true })

async function check(name, running) {
  const started = Date.now()
  const { code, output } = await running
  const seconds = ((Date.now() - started) / 1000).toFixed(1)
  console.log(`${code === 0 ? '✓' : '✗'} ${name} (${seconds} s)`)
  if (code !== 0) console.error(output.trimEnd())
  return { name, passed: code === 0 }
}

function browserTests() {
  const args = [binary('@playwright/test', 'cli.js'), 'test', ...process.argv.slice(2)]
  const env = { ...process.env, SITE: site, RESULTS: path.join(own, 'failures') }
  const tests = spawn(process.execPath, args, { cwd: root, env, stdio: 'inherit' })
  return new Promise(resolve => tests.on('exit', code => resolve(code === 0)))
}

function sweep() {
  mkdirSync(results, { recursive: true })
  for (const name of readdirSync(results).filter(name => name.startsWith('run-'))) {
    const folder = path.join(results, name)
    const changed = statSync(folder, { throwIfNoEntry: false })?.mtimeMs ?? 0
    if (Date.now() - changed > day) rmSync(folder, { recursive: true, force: true })
  }
}
