import { copyFileSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import { edit, escaped, insert } from './files'
import { buildNumber, type Edition, isOpen, reasons, rights, wechat } from './ours'

const pictures = path.resolve(import.meta.dirname, 'pictures')

/** Makes the project in this folder ours; a second time changes nothing. */
export function finishIos(folder: string, edition: Edition): void {
  const app = path.join(folder, 'App/App')
  sign(path.join(folder, 'App/App.xcodeproj/project.pbxproj'), edition)
  entitle(path.join(app, 'App.entitlements'), edition)
  giveReasons(path.join(app, 'PrivacyInfo.xcprivacy'), path.join(folder, 'App/App.xcodeproj/project.pbxproj'))
  edit(
    path.join(app, 'Info.plist'),
    [/<key>CFBundleDevelopmentRegion<\/key>\s*<string>.*/, row('CFBundleDevelopmentRegion', 'zh_CN')],
    [/<key>CFBundleDisplayName<\/key>\s*<string>.*/, row('CFBundleDisplayName', edition.name)],
  )
  insert(path.join(app, 'Info.plist'), /<\/dict>\s*<\/plist>/, declared(edition))
  hearPush(path.join(app, 'AppDelegate.swift'))
  goBackByGesture(path.join(app, 'CapacitorView.swift'))
  draw(app)
}

const row = (key: string, text: string) => `<key>${key}</key>\n\t<string>${escaped(text)}</string>`
const list = (entries: string[]) =>
  `<array>${entries.map(entry => `<string>${escaped(entry)}</string>`).join('')}</array>`

function declared({ service, wechatId }: Edition): string {
  const parts = [
    ...Object.entries(rights.ios).map(([key, text]) => row(key, text)),
    row('UIUserInterfaceStyle', 'Light'),
    `<key>LSApplicationQueriesSchemes</key>\n\t${list(wechat.ios)}`,
  ]
  if (wechatId) {
    parts.push(`<key>CFBundleURLTypes</key>
	<array><dict>
		<key>CFBundleURLName</key><string>weixin</string>
		<key>CFBundleURLSchemes</key>${list([wechatId])}
	</dict></array>`)
  }
  // Connections are encrypted unless somebody tries the app with a service that has no certificate.
  if (isOpen(service)) {
    parts.push(
      row('NSLocalNetworkUsageDescription', '用于连接同一网络中的测试服务'),
      `<key>NSAppTransportSecurity</key>
	<dict>
		<key>NSAllowsLocalNetworking</key><true/>
		<key>NSExceptionDomains</key>
		<dict><key>${escaped(service.hostname)}</key><dict><key>NSExceptionAllowsInsecureHTTPLoads</key><true/></dict></dict>
	</dict>`,
    )
  }
  return parts.map(part => `\t${part}`).join('\n')
}

/** Twice, for the app that is tried and the one that is released. */
function sign(project: string, { version, appleTeam }: Edition): void {
  const team = appleTeam
    ? `\n\t\t\t\tCODE_SIGN_ENTITLEMENTS = App/App.entitlements;\n\t\t\t\tDEVELOPMENT_TEAM = ${appleTeam};`
    : ''
  edit(
    project,
    [/MARKETING_VERSION = .*;/g, `MARKETING_VERSION = ${version};`],
    [/CURRENT_PROJECT_VERSION = .*;/g, `CURRENT_PROJECT_VERSION = ${buildNumber(version)};`],
    // Wherever Xcode has put them meanwhile.
    [/\n\s*(CODE_SIGN_ENTITLEMENTS|DEVELOPMENT_TEAM) = .*;|$/g, ''],
    [/CODE_SIGN_STYLE = Automatic;/g, `CODE_SIGN_STYLE = Automatic;${team}`],
  )
}

/** Only a registered team may ask for these; without one the app runs, and has no push. */
function entitle(file: string, { appleTeam, wechatLink }: Edition): void {
  rmSync(file, { force: true })
  if (!appleTeam) return
  const domains = wechatLink
    ? `\n\t<key>com.apple.developer.associated-domains</key>\n\t${list([`applinks:${new URL(wechatLink).hostname}`])}`
    : ''
  writeFacts(file, `\t<key>aps-environment</key>\n\t<string>development</string>${domains}`)
}

/** The store takes no app that uses these parts of the system without saying why. */
function giveReasons(file: string, project: string): void {
  const uses = Object.entries(reasons).map(
    ([part, reason]) => `
		<dict>
			<key>NSPrivacyAccessedAPIType</key><string>NSPrivacyAccessedAPICategory${part}</string>
			<key>NSPrivacyAccessedAPITypeReasons</key>${list([reason])}
		</dict>`,
  )
  writeFacts(file, `\t<key>NSPrivacyAccessedAPITypes</key>\n\t<array>${uses.join('')}\n\t</array>`)
  addToBundle(path.basename(file), project)
}

/** A file beside the app's code goes along only when the project lists it, in four places. */
function addToBundle(name: string, project: string): void {
  if (readFileSync(project, 'utf8').includes(name)) return
  const [inProject, inBundle] = ['C0A1B2C3D4E5F60718293A01', 'C0A1B2C3D4E5F60718293A02']
  const reference = `${inProject} /* ${name} */`
  const resource = `${inBundle} /* ${name} in Resources */`
  edit(
    project,
    [
      /(?=\/\* End PBXBuildFile section)/,
      `\t\t${resource} = {isa = PBXBuildFile; fileRef = ${reference}; };\n`,
    ],
    [
      /(?=\/\* End PBXFileReference section)/,
      `\t\t${reference} = {isa = PBXFileReference; lastKnownFileType = text.xml; path = ${name}; sourceTree = "<group>"; };\n`,
    ],
    [/^(?=\t*\w+ \/\* Info\.plist \*\/,)/m, `\t\t\t\t${reference},\n`],
    [/^(?=\t*\w+ \/\* Assets\.xcassets in Resources \*\/,)/m, `\t\t\t\t${resource},\n`],
  )
}

function writeFacts(file: string, facts: string): void {
  writeFileSync(
    file,
    `<?xml version="1.0" encoding="UTF-8"?>
<!DOCTYPE plist PUBLIC "-//Apple//DTD PLIST 1.0//EN" "http://www.apple.com/DTDs/PropertyList-1.0.dtd">
<plist version="1.0">
<dict>
${facts}
</dict>
</plist>
`,
  )
}

/** The system tells the app's delegate by which name push knows the phone; the push plugin listens for it here. */
function hearPush(delegate: string): void {
  const hears = (name: string, what: string, type: string, notice: string) => `
    func application(_ application: UIApplication, ${name} ${what}: ${type}) {
        NotificationCenter.default.post(name: .${notice}, object: ${what})
    }
`
  const registered = hears(
    'didRegisterForRemoteNotificationsWithDeviceToken',
    'deviceToken',
    'Data',
    'capacitorDidRegisterForRemoteNotifications',
  )
  const failed = hears(
    'didFailToRegisterForRemoteNotificationsWithError',
    'error',
    'Error',
    'capacitorDidFailToRegisterForRemoteNotifications',
  )
  edit(delegate, [
    /(\n {4}func application\(_ application: UIApplication, did(Register|FailToRegister)ForRemote[^]*?\n {4}\}\n)*\}\s*$/,
    `${registered}${failed}}\n`,
  ])
}

/** Each page is an entry of the web view's history: a swipe from the edge leads back, as in any app. */
function goBackByGesture(view: string): void {
  edit(
    view,
    [/(CAPBridgeViewController|AppViewController)\(\)\n/, 'AppViewController()\n'],
    [
      /(\nfinal class AppViewController[^]*)?$/,
      `
final class AppViewController: CAPBridgeViewController {
    override func capacitorDidLoad() {
        webView?.allowsBackForwardNavigationGestures = true
    }
}
`,
    ],
  )
}

function draw(app: string): void {
  const assets = path.join(app, 'Assets.xcassets')
  copyFileSync(path.join(pictures, 'icon.png'), path.join(assets, 'AppIcon.appiconset/AppIcon-512@2x.png'))
  const start = path.join(assets, 'Splash.imageset')
  rmSync(start, { recursive: true, force: true })
  mkdirSync(start)
  copyFileSync(path.join(pictures, 'start-ios.png'), path.join(start, 'start.png'))
  const images = [{ idiom: 'universal', filename: 'start.png', scale: '3x' }]
  writeFileSync(
    path.join(start, 'Contents.json'),
    JSON.stringify({ images, info: { version: 1, author: 'xcode' } }, undefined, 2),
  )
  edit(path.join(app, 'Base.lproj/LaunchScreen.storyboard'), [/contentMode="\w+"/, 'contentMode="center"'])
}
