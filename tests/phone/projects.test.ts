/*
 * Runs the tools that complete the generated Android and iOS projects on freshly unpacked
 * templates and inspects the files they leave. The editions are applied one after another to the
 * same folder, so each run must also undo what no longer applies. Snapshots from filesIn show that
 * a repeated run changes nothing, and edits made between runs imitate what a studio or a person
 * does to the files. XML is read through a browser page, and the last test covers the two-way
 * copying done by renew.
 */
import { execFileSync } from 'node:child_process'
import { existsSync, mkdirSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import type { Page } from '@playwright/test'
import { finishAndroid } from '../../phone/android'
import { renew } from '../../phone/files'
import { finishIos } from '../../phone/ios'
import type { Edition } from '../../phone/ours'
import { expect, test } from '../fixtures'

const modules = path.resolve(import.meta.dirname, '../../node_modules')
const templates = path.join(modules, '@capacitor/cli/assets')
const { dependencies } = JSON.parse(
  readFileSync(path.resolve(import.meta.dirname, '../../package.json'), 'utf8'),
) as { dependencies: object }
/**
 * Served over https, with WeChat and an Apple team. The & in the name shows whether it is escaped
 * when written into XML.
 */
const released: Edition = {
  name: '澄翊 & 校园',
  version: '1.8.2',
  build: 1820,
  service: new URL('https://school.example'),
  wechatId: 'wx12',
  wechatLink: 'https://school.example/app/',
  appleTeam: 'AB12',
}
/**
 * The opposite case: plain http to a bare IP address, without WeChat or a team, so the optional
 * parts must be absent.
 */
const tried: Edition = {
  name: '澄翊',
  version: '2.10.0',
  build: 21000,
  service: new URL('http://192.0.2.7:5173'),
}

/** A project as the shell's tool begins it. */
function begun(template: string, folder: string): string {
  mkdirSync(folder, { recursive: true })
  execFileSync('tar', ['xzf', path.join(templates, `${template}-template.tar.gz`), '-C', folder])
  return folder
}

/**
 * Maps each relative path to its content. Base64 keeps binary files such as icons comparable byte
 * for byte.
 */
function filesIn(folder: string): Record<string, string> {
  const entries = readdirSync(folder, { recursive: true, withFileTypes: true }).filter(entry =>
    entry.isFile(),
  )
  const paths = entries.map(entry => path.join(entry.parentPath, entry.name)).sort()
  return Object.fromEntries(paths.map(file => [path.relative(folder, file), readFileSync(file, 'base64')]))
}

/** As Android Studio's "Reformat Code" leaves a file: sorted attributes, each on a line of its own. */
function reformat(file: string): void {
  // Matches only tags that have at least one double-quoted attribute; closing tags, comments and
  // bare tags stay as they are.
  const tag = /<([\w-]+)((?:\s+[\w:]+="[^"]*")+)\s*(\/?)>/g
  const text = readFileSync(file, 'utf8').replace(tag, (_, name: string, given: string, end: string) => {
    const attributes = given.match(/[\w:]+="[^"]*"/g)!.sort()
    return `<${name}${attributes.map(one => `\n            ${one}`).join('')} ${end}>`
  })
  // Comments that begin with "ours" move to an indent of four spaces, so the tool can not rely on
  // the indent it wrote itself.
  writeFileSync(file, text.replace(/^ +(?=<!-- ours)/gm, '    '))
}

/** The texts of all parts, or one attribute of theirs; fails for a file that is no XML. */
function read(page: Page, file: string, parts: string, attribute?: string): Promise<(string | null)[]> {
  return page.evaluate(
    ([text, parts, attribute]) => {
      const xml = new DOMParser().parseFromString(text, 'application/xml')
      // DOMParser does not throw on malformed XML but returns a document with this element in it.
      // Throwing here rejects the evaluate call and so fails the test.
      const broken = xml.querySelector('parsererror')
      if (broken) throw new Error(broken.textContent ?? '')
      // Results come in document order, and a part without the attribute gives null, so
      // expectations can tell which element lacks it.
      return [...xml.querySelectorAll(parts)].map(part =>
        attribute ? part.getAttribute(attribute) : part.textContent,
      )
    },
    [readFileSync(file, 'utf8'), parts, attribute] as const,
  )
}

test('the Android project declares what the app asks for, and opens no line without need', async ({
  page,
}, info) => {
  const folder = begun('android', info.outputPath('android'))
  const manifest = path.join(folder, 'app/src/main/AndroidManifest.xml')
  const lines = path.join(folder, 'app/src/main/res/xml/network_security.xml')
  const build = () => readFileSync(path.join(folder, 'app/build.gradle'), 'utf8')

  // The tried edition goes first, so that the released one has to take back the http exception and
  // the targetSdk line.
  finishAndroid(folder, tried)
  expect(await read(page, lines, 'domain')).toEqual(['192.0.2.7'])
  expect(await read(page, manifest, 'activity', 'android:name')).toEqual(['.MainActivity'])
  expect(build()).toMatch(/targetSdk = 36\s+versionCode 21000\s+versionName "2.10.0"/)

  finishAndroid(folder, released)
  expect(await read(page, lines, 'domain')).toEqual([])
  expect(build()).not.toContain('targetSdk')
  // An unescaped & would already fail in read as broken XML; here the parsed text must be the
  // plain name again.
  expect(
    await read(page, path.join(folder, 'app/src/main/res/values/strings.xml'), '[name=app_name]'),
  ).toEqual(['澄翊 & 校园'])
  const asked = await read(page, manifest, 'uses-permission', 'android:name')
  expect(asked.map(name => name!.replace('android.permission.', ''))).toEqual(
    expect.arrayContaining([
      'INTERNET',
      'CAMERA',
      'RECORD_AUDIO',
      'ACCESS_FINE_LOCATION',
      'REQUEST_INSTALL_PACKAGES',
    ]),
  )
  // Else the button for the camera opens the album.
  expect(await read(page, manifest, 'queries action', 'android:name')).toContain(
    'android.media.action.IMAGE_CAPTURE',
  )
  // Covers the dependencies that have an Android build file of their own; the message names the
  // package that fails.
  for (const file of Object.keys(dependencies).map(name => path.join(modules, name, 'android/build.gradle')))
    if (existsSync(file))
      expect(readFileSync(file, 'utf8'), `Gradle refuses ${file}`).not.toMatch(/jcenter|compileSdkVersion =/)
  expect(await read(page, manifest, 'activity', 'android:name')).toEqual([
    '.MainActivity',
    '.wxapi.WXEntryActivity',
    '.wxapi.WXPayEntryActivity',
  ])
  // Neither the cloud nor another phone gets the sign-in.
  expect(await read(page, manifest, 'application', 'android:allowBackup')).toEqual(['false'])
  const rules = path.join(folder, 'app/src/main/res/xml/nothing_leaves.xml')
  expect(await read(page, rules, 'device-transfer exclude', 'domain')).toContain('sharedpref')

  // A second run with the same edition must leave each file byte for byte as it was.
  const once = filesIn(folder)
  finishAndroid(folder, released)
  expect(filesIn(folder)).toEqual(once)

  // What a studio or somebody by hand has added stays, and doubles nothing.
  const firebase = path.join(folder, 'app/google-services.json')
  writeFileSync(firebase, '{}')
  // The attribute carries a namespace prefix, so the selector accepts any namespace; a plain
  // [name] would miss android:name.
  const names = () => read(page, manifest, '[*|name]', 'android:name')
  const before = await names()
  reformat(manifest)
  const added = '<meta-data android:name="added" android:value="1" />'
  // The self-closing entry gets a child and a separate closing tag. A tool that knew its own entry
  // only by the exact text it wrote would add a second one.
  const changed = readFileSync(manifest, 'utf8')
    .replace(/(\.wxapi\.WXEntryActivity"[^>]*)\/>/, '$1><intent-filter /></activity>')
    .replace('</application>', `${added}</application>`)
  writeFileSync(manifest, changed)
  finishAndroid(folder, released)
  // Compared as sorted lists with duplicates kept, so a doubled entry fails just as a lost one
  // does.
  expect((await names()).sort()).toEqual([...before, 'added'].sort())
  expect(existsSync(firebase)).toBe(true)
  // Only the main activity is held upright; the two entries for WeChat carry no such attribute.
  expect(await read(page, manifest, 'activity', 'android:screenOrientation')).toEqual([
    'portrait',
    null,
    null,
  ])
  // An edition without a WeChat id removes both entries again, even the one that was edited by
  // hand.
  finishAndroid(folder, tried)
  expect(await read(page, manifest, 'activity', 'android:name')).toEqual(['.MainActivity'])
})

test('the iOS project says what each right is for, and asks for push only in a team’s name', async ({
  page,
}, info) => {
  const folder = begun('ios-spm', info.outputPath('ios'))
  const app = path.join(folder, 'App/App')
  const facts = path.join(app, 'Info.plist')
  const project = () => readFileSync(path.join(folder, 'App/App.xcodeproj/project.pbxproj'), 'utf8')

  // The shell's tool indents the name in a way of its own.
  writeFileSync(facts, readFileSync(facts, 'utf8').replace('<string>My App', '        <string>My App'))
  finishIos(folder, tried)
  expect(await read(page, facts, 'key')).toContain('NSAppTransportSecurity')
  expect(project()).not.toContain('App.entitlements')
  expect(project()).toContain('MARKETING_VERSION = 2.10.0;')

  finishIos(folder, released)
  const keys = await read(page, facts, 'plist > dict > key')
  expect(keys).not.toContain('NSAppTransportSecurity')
  // A set drops duplicates, so equal sizes mean that no key stands twice at the top level of the
  // plist.
  expect(new Set(keys).size).toBe(keys.length)
  for (const right of ['Camera', 'Microphone', 'PhotoLibrary', 'PhotoLibraryAdd', 'LocationWhenInUse'])
    expect(keys).toContain(`NS${right}UsageDescription`)
  expect(await read(page, facts, 'string')).toEqual(expect.arrayContaining(['澄翊 & 校园', 'wx12']))
  // The link domain is the bare host, without the scheme or the path /app/.
  expect(await read(page, path.join(app, 'App.entitlements'), 'string')).toEqual([
    'development',
    'applinks:school.example',
  ])
  // Once for the debug and once for the release configuration.
  expect(project().match(/DEVELOPMENT_TEAM = AB12;/g)).toHaveLength(2)
  expect(await read(page, path.join(app, 'PrivacyInfo.xcprivacy'), 'array > string')).toEqual([
    'C617.1',
    'CA92.1',
  ])
  // The project format names a resource twice: where the build file is defined and in the list of
  // the phase that copies it.
  expect(project().match(/PrivacyInfo\.xcprivacy in Resources/g)).toHaveLength(2)
  const once = filesIn(folder)
  finishIos(folder, released)
  expect(filesIn(folder)).toEqual(once)

  // Xcode sorts the settings that it saves.
  const file = path.join(folder, 'App/App.xcodeproj/project.pbxproj')
  // The line is taken out and put back before INFOPLIST_FILE, its alphabetical place. The tabs and
  // the line break belong to the text, or the replacement would leave remnants.
  const team = '\t\t\t\tDEVELOPMENT_TEAM = AB12;\n'
  writeFileSync(
    file,
    project().replaceAll(team, '').replaceAll('\t\t\t\tINFOPLIST_FILE', `${team}\t\t\t\tINFOPLIST_FILE`),
  )
  const sorted = filesIn(folder)
  // Makes sure that the move really changed the file; otherwise the next comparison would prove
  // nothing.
  expect(sorted).not.toEqual(once)
  finishIos(folder, released)
  expect(filesIn(folder)).toEqual(sorted)

  // Whoever has set up push in Xcode alone keeps it.
  finishIos(folder, { ...released, appleTeam: undefined })
  expect(filesIn(folder)).toEqual(sorted)
  // Another team replaces the value in both places instead of adding a second line.
  finishIos(folder, { ...released, appleTeam: 'CD34' })
  expect(project().match(/DEVELOPMENT_TEAM = .*/g)).toEqual(Array(2).fill('DEVELOPMENT_TEAM = CD34;'))
})

test('what somebody signs by hand stays as it is, and may ask for push beside all that it asked for', async ({
  page,
}, info) => {
  // Takes the place of the automatic style line. The empty team with a separate one for the device
  // SDK is a deliberate setting that the tool must not fill in.
  const byHand = `CODE_SIGN_ENTITLEMENTS = App/AppRelease.entitlements;
				CODE_SIGN_STYLE = Manual;
				DEVELOPMENT_TEAM = "";
				"DEVELOPMENT_TEAM[sdk=iphoneos*]" = CD34;`
  const capabilities = `<plist version="1.0">
<dict>
	<key>aps-environment</key>
	<string>production</string>
	<key>com.apple.developer.associated-domains</key>
	<array>
		<string>webcredentials:school.example</string>
	</array>
	<key>com.apple.security.application-groups</key>
	<array>
		<string>group.school</string>
	</array>
</dict>
</plist>
`
  // With 0 both configurations are signed by hand; with 1 debug is automatic and only release is
  // by hand.
  for (const automatic of [0, 1]) {
    const folder = begun('ios-spm', info.outputPath(`${automatic} automatic`))
    const file = path.join(folder, 'App/App.xcodeproj/project.pbxproj')
    // Cutting at the style line gives the text before it and one piece after each occurrence.
    // Exactly two are required, since the file is put together again from these pieces.
    const [start, ...styles] = readFileSync(file, 'utf8').split('CODE_SIGN_STYLE = Automatic;')
    expect(styles).toHaveLength(2)
    const [debug, release] = styles
    const style = automatic ? 'CODE_SIGN_STYLE = Automatic;' : byHand
    writeFileSync(file, [start, style, debug, byHand, release].join(''))
    const entitlements = path.join(folder, 'App/App/AppRelease.entitlements')
    writeFileSync(entitlements, capabilities)

    finishIos(folder, released)
    const project = readFileSync(file, 'utf8')
    // Splitting gives one piece more than there are matches. With 0 the manual block stands twice,
    // giving 3 pieces, and the new team nowhere, giving 1; with 1 each stands once, giving 2 and
    // 2.
    expect(project.split(byHand)).toHaveLength(3 - automatic)
    expect(project.split('DEVELOPMENT_TEAM = AB12;')).toHaveLength(1 + automatic)
    // The entry for app links joins the existing ones, and "production" is neither replaced by
    // "development" nor accompanied by it.
    expect((await read(page, entitlements, 'string')).sort()).toEqual([
      'applinks:school.example',
      'group.school',
      'production',
      'webcredentials:school.example',
    ])
    const once = filesIn(folder)
    finishIos(folder, released)
    expect(filesIn(folder)).toEqual(once)
  }
})

test('of the two copies of the file for push, the one that came last holds', () => {
  const [ours, studios] = ['ours.json', 'studios.json'].map(name => test.info().outputPath(name)) as [
    string,
    string,
  ]
  /** Clocks of files are slow: until the one is later than the other. */
  const bring = (file: string, text: string, other: string) => {
    // Writes again until the change time is strictly later than the other file's, because two
    // quick writes can get the same time. If the other file does not exist, one write is enough.
    do writeFileSync(file, text)
    while (existsSync(other) && statSync(file).ctimeMs <= statSync(other).ctimeMs)
  }
  // The first argument is the copy to bring up to date, the second its source. The pair tells
  // whether ours and then the studio's was rewritten.
  const refresh = () => [renew(ours, studios), renew(studios, ours)]
  // Neither file exists yet, which is no error and creates nothing.
  expect(refresh()).toEqual([false, false])
  bring(ours, 'a', studios)
  expect(refresh()).toEqual([false, true])
  // The copy just made is the younger file now, yet it must not travel back.
  expect(refresh(), 'Nothing new').toEqual([false, false])
  bring(studios, 'b', ours)
  expect(refresh()).toEqual([true, false])
  bring(ours, 'c', studios)
  expect(refresh()).toEqual([false, true])
  expect([ours, studios].map(file => readFileSync(file, 'utf8'))).toEqual(['c', 'c'])
})
