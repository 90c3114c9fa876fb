/** Builds the app and makes or refreshes its project for one system, ready for its own studio. */
import { existsSync, readFileSync } from 'node:fs'
import { networkInterfaces } from 'node:os'
import path from 'node:path'
import { loadEnv } from 'vite'
import config from '../capacitor.config'
import { binary, buildApp, root, run, step } from '../scripts/steps.js'
import { finishAndroid, pushService } from './android'
import { renew } from './files'
import { finishIos, hasPush } from './ios'
import { type Edition, isOpen } from './ours'

const finish = { android: finishAndroid, ios: finishIos }
const system = process.argv[2] as keyof typeof finish
const folder = path.join(root, system)
const { version, build } = JSON.parse(readFileSync(path.join(root, 'package.json'), 'utf8')) as Edition
// As the build reads them: from the environment, else from .env files.
const { VITE_SERVICE, VITE_WECHAT_APP_ID, VITE_WECHAT_LINK, APPLE_TEAM } = loadEnv('production', root, [
  'VITE_',
  'APPLE_',
])
const edition: Edition = {
  name: config.appName,
  version,
  build,
  service: new URL(VITE_SERVICE ?? `http://${ownAddress()}:5173`),
  wechatId: VITE_WECHAT_APP_ID,
  wechatLink: VITE_WECHAT_LINK,
  appleTeam: APPLE_TEAM,
}

if (renew(pushService, path.join(folder, 'app/google-services.json')))
  console.log('Push: the file that Android Studio has fetched is kept as phone/google-services.json.')

// The build and the shell's tool read it from here.
process.env.VITE_SERVICE = edition.service.origin
await buildApp()
if (!existsSync(folder)) await step('Making the project …', () => shellTool('add'))
await step('Bringing the project up to date …', () => shellTool('sync'))
finish[system](folder, edition)

console.log(
  `${system}/ is ready: open it in ${system === 'ios' ? 'Xcode (ios/App/App.xcodeproj)' : 'Android Studio'}.`,
)
console.log(`The app looks for the school at ${edition.service.origin}.`)
if (!VITE_SERVICE)
  console.log('There `HOST=0.0.0.0 npm start` serves the local one. VITE_SERVICE names another.')
if (VITE_SERVICE && isOpen(edition.service))
  console.log('Its connections are not encrypted: for trying only.')
const settings = {
  android: {
    'phone/google-services.json (push)': existsSync(pushService),
    'VITE_WECHAT_APP_ID (WeChat)': VITE_WECHAT_APP_ID,
  },
  ios: {
    [`APPLE_TEAM (${hasPush(folder) ? '' : 'push, '}WeChat)`]: APPLE_TEAM,
    'VITE_WECHAT_APP_ID (WeChat)': VITE_WECHAT_APP_ID,
    'VITE_WECHAT_LINK (WeChat)': VITE_WECHAT_LINK,
  },
}
const missing = Object.entries(settings[system]).flatMap(([name, given]) => (given ? [] : name))
if (missing.length) console.log(`Not given, so the app goes without: ${missing.join(', ')}.`)

/** Phones in the same network find this machine by it. */
function ownAddress(): string {
  const addresses = Object.values(networkInterfaces()).flatMap(entries => entries ?? [])
  return addresses.find(({ family, internal }) => family === 'IPv4' && !internal)?.address ?? '127.0.0.1'
}

/** The tool wants a newer Node than the rest: where this one is older, the package registry has it. */
function shellTool(command: 'add' | 'sync') {
  const tool = [binary('@capacitor/cli', 'bin/capacitor'), command, system]
  if (Number(process.versions.node.split('.')[0]) >= 24) return run(process.execPath, tool)
  return run('npm', ['exec', '--yes', '--package=node@24', '--', 'node', ...tool])
}
