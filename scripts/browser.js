import { findChromium } from './chromium.js'
import { run } from './steps.js'

/**
 * Makes sure that there is a Chromium to test with, and a font that draws Chinese. The first kind is
 * installed where it is missing; where that can't be done, another one will do.
 */
export async function installBrowser(kinds) {
  const missing = []
  if (!findChromium(kinds.slice(0, 1))) missing.push(kinds[0])
  if (!(await hasChineseFont())) missing.push('fonts-noto-cjk')
  if (missing.length === 0) return

  console.log(`Installing ${missing.join(' and ')} …`)
  const install = () => apt('install', '-y', '--no-install-recommends', ...missing)
  // A new machine has no list of packages yet, or an old one.
  const problem = (await install()) && ((await apt('update')) ?? (await install()))
  if (!problem) return
  if (findChromium(kinds) && (await hasChineseFont())) {
    console.log(`It could not be installed. ${findChromium(kinds)} takes its place, and takes longer.`)
    return
  }
  console.error(problem)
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
