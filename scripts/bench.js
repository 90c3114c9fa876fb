import { spawn } from 'node:child_process'
import { installBrowser } from './browser.js'
import { browser, findChromium } from './chromium.js'
import { buildApp, installModules, root, step, viteBuild } from './steps.js'

await installModules()
// The one that people use: its window is part of what a page costs them.
await installBrowser([browser])
process.env.CHROMIUM = findChromium([browser])
await buildApp()
const pages = [
  '--config',
  'tests/harness/vite.config.ts',
  '--outDir',
  `${root}/test-results/bench/harness`,
  '--emptyOutDir',
]
await step('Building the pages to measure …', () => viteBuild(pages))

const bench = spawn(process.execPath, ['--import', 'tsx', 'tests/bench/bench.ts'], {
  cwd: root,
  stdio: 'inherit',
})
bench.on('exit', code => process.exit(code ?? 1))
