import { findChromium } from './chromium.js'
import { run } from './steps.js'

/** Makes sure that there is a Chromium to test with, and a font that draws Chinese. */
export async function installBrowser() {
  const missing = []
  if (!findChromium()) missing.push('chromium')
  if (!(await hasChineseFont())) missing.push('fonts-noto-cjk')
  if (missing.length === 0) return

  console.log(`Installing ${missing.join(' and ')} …`)
  const problem = (await apt('update')) ?? (await apt('install', '-y', '--no-install-recommends', ...missing))
  if (!problem && findChromium()) return
  if (problem) console.error(problem)
  console.error(
    `The tests need ${missing.join(' and ')}, which could not be installed here. ` +
      'Install them by hand, or name a browser: CHROMIUM=/path/to/chromium npm test',
  )
  process.exit(1)
}

async function hasChineseFont() {
  if (process.platform !== 'linux') return true
  const fonts = await run('fc-list', [':lang=zh']).catch(() => undefined)
  return Boolean(fonts?.output.trim())
}

/** Gives what went wrong, or nothing. */
async function apt(...args) {
  const asRoot = process.getuid?.() === 0 ? [] : ['sudo', '-n']
  const [command, ...rest] = [...asRoot, 'apt-get', '-q', ...args]
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' }
  try {
    const { code, output } = await run(command, rest, { env })
    return code === 0 ? undefined : output.trimEnd()
  } catch {
    return `There is no ${command} on this system.`
  }
}
