import { existsSync, renameSync, utimesSync } from 'node:fs'
import path from 'node:path'
import { buildVersion, viteBuild } from './steps.js'

/** Pages that only tests have: they lie beside the app that is tested, and never come into `dist/`. */
const besides = ['harness', 'phone']
const version = () => buildVersion(...besides.map(name => `tests/${name}`))

/**
 * Builds the app to be tested: { site, build }, its folder and what the build has said. What an earlier run
 * has built of the same files serves again.
 */
export async function buildSite(cache, own) {
  const before = version()
  const kept = path.join(cache, `site-${before}`)
  if (existsSync(kept)) {
    utimesSync(kept, new Date(), new Date())
    return { site: kept }
  }

  const site = path.join(own, 'site')
  const builds = await Promise.all([
    build('vite.config.ts', site),
    ...besides.map(name => build(`tests/${name}/vite.config.ts`, path.join(own, name))),
  ])
  const failure = builds.find(({ code }) => code !== 0)
  if (failure) return { build: failure }
  for (const name of besides) renameSync(path.join(own, name), path.join(site, name))
  // Somebody may have gone on writing meanwhile, or have built the same.
  if (version() !== before || existsSync(kept)) return { site, build: builds[0] }
  renameSync(site, kept)
  return { site: kept, build: builds[0] }
}

function build(config, folder) {
  // Each has a folder of its own and needs to wait for nobody.
  const args = ['--config', config, '--outDir', folder, '--emptyOutDir', '--bypass-lock']
  // Vue warns of a page's mistakes only in a build for development, and the tests fail on warnings.
  return viteBuild(args, { env: { ...process.env, NODE_ENV: 'development' } })
}
