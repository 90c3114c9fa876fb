/*
 * Runs the school's server with Vite in front, which passes `/schoolApp`, `/image` and
 * `/documents` on to it. A change in the school folder closes that server and opens another from
 * the new code, while Vite keeps running.
 */
import path from 'node:path'
import { installModules, root } from './steps.js'

// Must come before the imports below, which need installed packages; hence they are dynamic.
await installModules()
const { tsImport } = await import('tsx/esm/api')
const { createServer } = await import('vite')

const port = Number(process.env.PORT ?? 5173)
const host = process.env.HOST ?? '127.0.0.1'
const schoolFolder = path.join(root, 'school')

const opened = await openSchool()
let { server } = opened
const vite = await createServer({
  root,
  logLevel: 'warn',
  server: {
    port,
    host,
    strictPort: true,
    proxy: { '/schoolApp': server.url, '/image': server.url, '/documents': server.url },
  },
})
await vite.listen().catch(error => {
  const busy = error.message.includes('already in use')
  console.error(busy ? `端口 ${port} 已被占用，请用 PORT=其他端口 npm run dev 启动。` : error)
  process.exit(1)
})
opened.greet({ school: server.school, url: `http://${host === '0.0.0.0' ? 'localhost' : host}:${port}` })

let saved
vite.watcher.add(schoolFolder).on('all', (_event, file) => {
  if (!file.startsWith(schoolFolder)) return
  // Several saves within 200 ms lead to one restart.
  clearTimeout(saved)
  saved = setTimeout(reopenSchool, 200)
})

for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) {
  process.once(signal, async () => {
    await Promise.all([vite.close(), server.close()])
    process.exit(0)
  })
}

/** Reads the school's files anew each time. */
async function openSchool(port = 0) {
  const { greet, openToVisitors } = await tsImport('../school/visitors.ts', import.meta.url)
  return { greet, server: await openToVisitors({ port }) }
}

/**
 * Takes the old port again, since Vite's proxy keeps the address it was given at the start. What
 * the old school held in memory goes with it.
 */
async function reopenSchool() {
  try {
    const { port } = server
    await server.close()
    server = (await openSchool(port)).server
    console.log('学校已按新的代码重新开始，请重新登录。')
  } catch (error) {
    console.error(error)
  }
}
