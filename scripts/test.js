import { spawn } from 'node:child_process'
import { mkdirSync, readdirSync, rmSync, statSync } from 'node:fs'
import path from 'node:path'
import { installBrowser } from './browser.js'
import { startChecks } from './checks.js'
import { browser, shell } from './chromium.js'
import { buildSite } from './site.js'
import { binary, installModules, root } from './steps.js'

const hour = 60 * 60 * 1000
const results = path.join(root, 'test-results')
const cache = path.join(root, 'node_modules/.cache/tests')
/** Folders, files and options of the test runner; the whole run has none. */
const chosen = process.argv.slice(2)

await installModules()
await installBrowser([shell, browser])

// Each run has results of its own: a second run, or an app being served, goes on undisturbed.
const own = path.join(results, `run-${process.pid}`)
mkdirSync(own, { recursive: true })
mkdirSync(cache, { recursive: true })
sweep(results, 'run-', 24 * hour)

// Whoever tries one place may be in the middle of their work.
const checks = chosen.length === 0 ? startChecks(cache, own) : undefined
const { site, build } = await buildSite(cache, own)
sweep(cache, 'site-', hour)
const failed = await report(build && { build })
// The pages are tried even when a check fails: one run then tells all there is to mend.
if (failed.length === 0 && !(await browserTests(site))) failed.push('browser tests')
failed.push(...(await report(checks)))

if (failed.length > 0) {
  rmSync(path.join(own, 'site'), { recursive: true, force: true })
  console.error(`Failed: ${failed.join(', ')}`)
  process.exit(1)
}
rmSync(own, { recursive: true, force: true })

/** Prints how each has ended, and gives the names of those that failed. */
async function report(running = {}) {
  const failures = []
  for (const [name, result] of Object.entries(running)) {
    const { code, output, seconds } = await result
    console.log(`${code === 0 ? '✓' : '✗'} ${name} (${seconds.toFixed(1)} s)`)
    if (code === 0) continue
    console.error(output.trimEnd())
    failures.push(name)
  }
  return failures
}

function browserTests(site) {
  const args = [binary('@playwright/test', 'cli.js'), 'test', ...chosen]
  const env = { ...process.env, SITE: site, RESULTS: path.join(own, 'failures') }
  const tests = spawn(process.execPath, args, { cwd: root, env, stdio: 'inherit' })
  return new Promise(resolve => tests.on('exit', code => resolve(code === 0)))
}

/** Removes what was last used too long ago. */
function sweep(folder, prefix, age) {
  for (const name of readdirSync(folder).filter(name => name.startsWith(prefix))) {
    const place = path.join(folder, name)
    const used = statSync(place, { throwIfNoEntry: false })?.mtimeMs ?? 0
    if (Date.now() - used > age) rmSync(place, { recursive: true, force: true })
  }
}
