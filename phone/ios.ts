/*
 * Turns the Xcode project that the shell's tool has made into this edition's app, and tells
 * whether that project asks for push. finishIos takes one concern after another; the steps work on
 * the files on disk and hand nothing to each other except through them. Signing brings along the
 * entitlements that it names, and the list of reasons brings its entry in the project. Patterns
 * are made to find the output of an earlier run as well as the tool's own text. Where edit finds
 * neither it throws, and files written before that stay changed.
 */
import { copyFileSync, existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import { edit } from './files'
import { type Edition, isOpen, reasons, rights, wechat } from './ours'
import { type Fact, setIn, writeList } from './property-list'

const pictures = path.resolve(import.meta.dirname, 'pictures')

/**
 * Counted from the folder that holds App.xcodeproj. sign writes this path into the project and
 * hasPush looks in the same place, so the two must agree.
 */
const entitlements = 'App/App.entitlements'

/** With `appleTeam`, or since somebody has asked for it in Xcode. */
export function hasPush(folder: string): boolean {
  const file = path.join(folder, 'App', entitlements)
  // A missing file counts as no push. make.ts asks after finishIos, so what entitle has just
  // written counts too.
  return existsSync(file) && readFileSync(file, 'utf8').includes('aps-environment')
}

/** Makes the project in this folder ours; a second time changes nothing. */
export function finishIos(folder: string, edition: Edition): void {
  const app = path.join(folder, 'App/App')
  const project = path.join(folder, 'App/App.xcodeproj/project.pbxproj')
  // This step and the next both rewrite project.pbxproj from what they read in it, so they must
  // run one after the other.
  sign(project, edition)
  giveReasons(path.join(app, 'PrivacyInfo.xcprivacy'), project)
  setIn(path.join(app, 'Info.plist'), declared(edition))
  hearPush(path.join(app, 'AppDelegate.swift'))
  makeViewOurs(path.join(app, 'CapacitorView.swift'))
  draw(app)
}

function declared({ name, service, wechatId }: Edition): Record<string, Fact | undefined> {
  // Connections are encrypted unless somebody tries the app with a service that has no certificate.
  const isTried = isOpen(service)
  // An entry that does not apply stays in the record as undefined, so setIn hears of its key
  // either way. The exception for a tried service names its host without the port.
  return {
    CFBundleDevelopmentRegion: 'zh_CN',
    CFBundleDisplayName: name,
    ...rights.ios,
    UIUserInterfaceStyle: 'Light',
    LSApplicationQueriesSchemes: wechat.ios,
    CFBundleURLTypes: wechatId ? [{ CFBundleURLName: 'weixin', CFBundleURLSchemes: [wechatId] }] : undefined,
    NSLocalNetworkUsageDescription: isTried ? '用于连接同一网络中的测试服务' : undefined,
    NSAppTransportSecurity: isTried
      ? {
          NSAllowsLocalNetworking: true,
          NSExceptionDomains: { [service.hostname]: { NSExceptionAllowsInsecureHTTPLoads: true } },
        }
      : undefined,
  }
}

/** Twice, for the app that is tried and the one that is released. */
function sign(project: string, { version, build, appleTeam, wechatLink }: Edition): void {
  // Each build configuration has its own copy of these two lines; without the g flag only the
  // first would get the new numbers. They are set even when no team is given.
  edit(
    project,
    [/MARKETING_VERSION = .*;/g, `MARKETING_VERSION = ${version};`],
    [/CURRENT_PROJECT_VERSION = .*;/g, `CURRENT_PROJECT_VERSION = ${build};`],
  )
  // Whoever has chosen a team in Xcode keeps it, with what it may ask for.
  if (!appleTeam) return
  // The four tabs matter: the pattern below knows a configuration's settings by that depth, and
  // finds this line again by it on the next run.
  const set = (name: string, value: string) => `\n\t\t\t\t${name} = ${value};`
  // The outer pattern takes the unbroken run of lines around CODE_SIGN_STYLE, which is one
  // configuration's settings. Inside it, "|$" matches the empty end of the block when the setting
  // is missing. So an entitlements line that is there stays, and a missing one is appended. The
  // team's line is overwritten or appended, but under manual signing it is left as found, even if
  // absent.
  edit(project, [
    /(\n\t{4}.*)*\n\t{4}CODE_SIGN_STYLE = .*(\n\t{4}.*)*/g,
    settings =>
      settings
        .replace(
          /\n\t*CODE_SIGN_ENTITLEMENTS = .*|$/,
          own => own || set('CODE_SIGN_ENTITLEMENTS', entitlements),
        )
        // Who signs by hand does it with a profile, which is for one team.
        .replace(/\n\t*DEVELOPMENT_TEAM = .*|$/, own =>
          settings.includes('CODE_SIGN_STYLE = Manual;') ? own : set('DEVELOPMENT_TEAM', appleTeam),
        ),
  ])
  // Read again, because the edit above may just have added the paths. Two configurations can name
  // the same file; the second pass then finds its entries there and adds none.
  for (const [file] of readFileSync(project, 'utf8').matchAll(/(?<=CODE_SIGN_ENTITLEMENTS = "?)App\/[^";]+/g))
    entitle(path.join(project, '../..', file), wechatLink)
}

/** Only a registered team may ask for these; without one the app runs, and has no push. */
function entitle(file: string, wechatLink?: string): void {
  const given = existsSync(file) ? readFileSync(file, 'utf8') : ''
  // An absent file, or one whose empty list is a single self-closing tag, is first written as an
  // empty list. The old text in `given` has no entries to lose then.
  if (!given.includes('</dict>')) writeList(file, {})
  const link = wechatLink && `applinks:${new URL(wechatLink).hostname}`
  // Spreading false or undefined adds no key, so a value already there, such as "production" for
  // push, is not set back to "development". The domains are one array under one key, so the old
  // ones are passed along: "webcredentials:a" and a new "applinks:b" give both, in that order.
  setIn(file, {
    ...(!given.includes('>aps-environment<') && { 'aps-environment': 'development' }),
    // Beside other domains: each says what it is for, such as "webcredentials:".
    ...(link &&
      !given.includes(`>${link}<`) && {
        'com.apple.developer.associated-domains': [...(given.match(/\w+:[^<]+(?=<\/string>)/g) ?? []), link],
      }),
  })
}

/** The store takes no app that uses these parts of the system without saying why. */
function giveReasons(file: string, project: string): void {
  // Built anew from `reasons` on each run. A key UserDefaults would become
  // NSPrivacyAccessedAPICategoryUserDefaults, with its one reason in an array.
  writeList(file, {
    NSPrivacyAccessedAPITypes: Object.entries(reasons).map(([part, reason]) => ({
      NSPrivacyAccessedAPIType: `NSPrivacyAccessedAPICategory${part}`,
      NSPrivacyAccessedAPITypeReasons: [reason],
    })),
  })
  addToBundle(path.basename(file), project)
}

/** A file beside the app's code goes along only when the project lists it, in four places. */
function addToBundle(name: string, project: string): void {
  // Any mention of the name ends it here, whether from an earlier run or from Xcode; otherwise the
  // file would be listed twice.
  if (readFileSync(project, 'utf8').includes(name)) return
  // Objects in the project file refer to each other by such ids. The first is the file, the second
  // its part in the build, which points to the first by fileRef. Neither may occur elsewhere in
  // the project.
  const [inProject, inBundle] = ['C0A1B2C3D4E5F60718293A01', 'C0A1B2C3D4E5F60718293A02']
  const reference = `${inProject} /* ${name} */`
  const resource = `${inBundle} /* ${name} in Resources */`
  // The patterns only look ahead, so nothing is taken away and the new line lands before the place
  // found. In the last two, the final comma picks the entry in a list, not the object's
  // definition, which goes on with "= {".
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
  // On a first run this matches only the class's last brace; later it also takes the functions put
  // there before. Both are then written inside the class, ahead of that brace, so they never
  // double.
  edit(delegate, [
    /(\n {4}func application\(_ application: UIApplication, did(Register|FailToRegister)ForRemote[^]*?\n {4}\}\n)*\}\s*$/,
    `${registered}${failed}}\n`,
  ])
}

/**
 * The shell's controller gives way to a subclass of it. Its code is replaced from the class line
 * to the end of the file, so a change made to it in Xcode is lost on the next run and belongs
 * here.
 */
function makeViewOurs(view: string): void {
  // In the Swift below, the handler named "bridge" is removed before OwnPage takes the name, since
  // WebKit raises an exception when a name is added twice. OwnPage holds the shell's handler
  // weakly, and passes nothing on once that is gone. A swipe that ends 61 points to the right goes
  // back; one that ends at 40 does not.
  edit(
    view,
    [/import Capacitor\n(import WebKit\n)?/, 'import Capacitor\nimport WebKit\n'],
    [/(CAPBridgeViewController|AppViewController)\(\)\n/, 'AppViewController()\n'],
    [
      /(\nfinal class AppViewController[^]*)?$/,
      `
final class AppViewController: CAPBridgeViewController, UIGestureRecognizerDelegate {
    // Upright until a page asks otherwise.
    override func setScreenOrientationDefaults() {
        supportedOrientations = [UIInterfaceOrientation.portrait.rawValue]
    }

    override func capacitorDidLoad() {
        // A swipe from the left edge leads back, as in any app. The web view's own one, which is off, would show
        // a picture of the page that it leads to: of whoever was signed in before, or half covered by the next page.
        let swipe = UIScreenEdgePanGestureRecognizer(target: self, action: #selector(swiped))
        swipe.edges = .left
        swipe.delegate = self
        webView?.addGestureRecognizer(swipe)
        // Web pages of others stand in frames of this view: what the phone can do is for the app's own page alone.
        if let shell = (bridge as? CapacitorBridge)?.webViewDelegationHandler {
            shell.contentController.removeScriptMessageHandler(forName: "bridge")
            shell.contentController.add(OwnPage(shell), name: "bridge")
        }
        for name in [Notification.Name.capacitorOpenURL, .capacitorOpenUniversalLink] {
            NotificationCenter.default.addObserver(self, selector: #selector(tellWechat), name: name, object: nil)
        }
    }

    // Whoever thinks better of it moves the finger back before letting go.
    @objc private func swiped(_ swipe: UIScreenEdgePanGestureRecognizer) {
        guard swipe.state == .ended, swipe.translation(in: view).x > 60 else { return }
        // Each page is an entry of the history.
        webView?.evaluateJavaScript("history.back()")
    }

    // The page below the finger scrolls by gestures of its own, which would else win.
    func gestureRecognizer(
        _ gesture: UIGestureRecognizer, shouldRecognizeSimultaneouslyWith other: UIGestureRecognizer
    ) -> Bool {
        true
    }

    // WeChat answers by the app's own link, of which its plugin hears only under this name.
    @objc private func tellWechat(_ opened: Notification) {
        guard let link = (opened.object as? [String: Any])?["url"] as? URL, link.scheme == "https" else { return }
        let activity = NSUserActivity(activityType: NSUserActivityTypeBrowsingWeb)
        activity.webpageURL = link
        NotificationCenter.default.post(
            name: Notification.Name("capacitorContinueUserActivity"), object: ["userActivity": activity])
    }
}

private final class OwnPage: NSObject, WKScriptMessageHandler {
    private weak var shell: WKScriptMessageHandler?

    init(_ shell: WKScriptMessageHandler) {
        self.shell = shell
    }

    func userContentController(_ contents: WKUserContentController, didReceive message: WKScriptMessage) {
        if message.frameInfo.isMainFrame { shell?.userContentController(contents, didReceive: message) }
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
  // Clearing the folder also removes older pictures that the new Contents.json does not list.
  // mkdirSync would throw if the folder were still there.
  rmSync(start, { recursive: true, force: true })
  mkdirSync(start)
  copyFileSync(path.join(pictures, 'start-ios.png'), path.join(start, 'start.png'))
  // draw.ts makes this picture 264 pixels wide, which at 3x is 88 points on the screen.
  const images = [{ idiom: 'universal', filename: 'start.png', scale: '3x' }]
  writeFileSync(
    path.join(start, 'Contents.json'),
    JSON.stringify({ images, info: { version: 1, author: 'xcode' } }, undefined, 2),
  )
  // Centred, the picture keeps that size; a scaling mode would fit it to the view.
  edit(path.join(app, 'Base.lproj/LaunchScreen.storyboard'), [/contentMode="\w+"/, 'contentMode="center"'])
}
