/*
 * Starts the server from environment settings or defaults, and closes it before exiting on SIGINT
 * or SIGTERM.
 */
import { fileURLToPath } from 'node:url'
import { greet, openToVisitors } from './visitors'

const port = Number(process.env.PORT ?? 5173)
const host = process.env.HOST ?? '127.0.0.1'
const site = fileURLToPath(new URL('../dist', import.meta.url))

try {
  const server = await openToVisitors({ port, host, site })
  greet(server)

  const end = () => void server.close().then(() => process.exit(0))
  process.once('SIGINT', end).once('SIGTERM', end)
} catch (error) {
  // A taken port gets a readable hint; other errors are printed whole. Both end with exit code 1.
  const busy = (error as NodeJS.ErrnoException).code === 'EADDRINUSE'
  console.error(busy ? `端口 ${port} 已被占用，请用 PORT=其他端口 npm start 启动。` : error)
  process.exit(1)
}
