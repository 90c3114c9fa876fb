import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { fileURLToPath } from 'node:url'
import { test as base, type Page } from '@playwright/test'
import { build, type Rollup } from 'vite'

export { expect } from '@playwright/test'

const harness = fileURLToPath(new URL('harness.ts', import.meta.url))

const types: Record<string, string> = { css: 'text/css', html: 'text/html', js: 'text/javascript' }

/** The facilities of src/platform, built as for the app, but without the app above them. */
async function bundle(): Promise<Map<string, string | Uint8Array>> {
  const { output } = (await build({
    logLevel: 'warn',
    // A test decides whether the phone has a push service.
    define: { __ANDROID_PUSH__: 'window.hasPushService' },
    build: { write: false, rollupOptions: { input: harness, output: { entryFileNames: 'harness.js' } } },
  })) as Rollup.RollupOutput
  const files = output.map(
    file => [`/${file.fileName}`, file.type === 'chunk' ? file.code : file.source] as const,
  )
  const styles = files.filter(([path]) => /harness.*css$/.test(path))
  const frame = `<!doctype html>
    <meta name="viewport" content="width=device-width">
    ${styles.map(([path]) => `<link rel="stylesheet" href="${path}">`).join('')}
    <div id="app"></div>
    <script type="module" src="/harness.js"></script>`
  return new Map([...files, ['/index.html', frame]])
}

/** `phone`: a page that has `window.phone`. */
export const test = base.extend<{ phone: Page }, { site: string }>({
  site: [
    async ({}, use) => {
      const files = await bundle()
      const server = createServer((request, response) => {
        const path = request.url?.replace(/\?.*/, '').replace(/^\/$/, '/index.html') ?? ''
        const type = types[path.split('.').at(-1) ?? ''] ?? 'application/octet-stream'
        response.writeHead(files.has(path) ? 200 : 404, { 'content-type': `${type};charset=UTF-8` })
        response.end(files.get(path))
      })
      await new Promise<void>(ready => server.listen(0, '127.0.0.1', ready))
      await use(`http://127.0.0.1:${(server.address() as AddressInfo).port}/`)
      server.closeAllConnections()
      server.close()
    },
    { scope: 'worker', timeout: 60_000 },
  ],

  phone: async ({ page, site }, use) => {
    await page.goto(site)
    await page.waitForFunction(() => 'phone' in window)
    await use(page)
  },
})
