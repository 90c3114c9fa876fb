import { copyFileSync, mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import path from 'node:path'
import { attribute, edit, escaped, insert, renew } from './files'
import { type Edition, ground, isOpen, rights, wechat } from './ours'

const pictures = path.resolve(import.meta.dirname, 'pictures')
const modules = path.resolve(import.meta.dirname, '../node_modules')
/** The file that push needs, from the school's own project at its push service. */
export const pushService = path.resolve(import.meta.dirname, 'google-services.json')

/** Makes the project in this folder ours; a second time changes nothing. */
export function finishAndroid(folder: string, edition: Edition): void {
  const app = path.join(folder, 'app')
  const main = path.join(app, 'src/main')
  const resources = path.join(main, 'res')

  edit(
    path.join(app, 'build.gradle'),
    [
      /versionCode .*\n(\s*)versionName .*/,
      `versionCode ${edition.build}\n        versionName "${edition.version}"`,
    ],
    // From Android 17 on, an app made for it must ask before it reaches others in its own network.
    [
      /(\n *targetSdk = .*)?\n *versionCode/,
      `${isOpen(edition.service) ? '\n        targetSdk = 36' : ''}\n        versionCode`,
    ],
  )
  edit(
    path.join(resources, 'values/strings.xml'),
    [/"app_name">[^<]*/, `"app_name">${escaped(edition.name)}`],
    [/"title_activity_main">[^<]*/, `"title_activity_main">${escaped(edition.name)}`],
  )
  lighten(path.join(resources, 'values/styles.xml'))
  declare(path.join(main, 'AndroidManifest.xml'), edition)
  allowOnly(edition.service, path.join(resources, 'xml/network_security.xml'))
  keepHere(path.join(resources, 'xml/nothing_leaves.xml'))
  fillScreen(path.join(main, 'java'))
  renewPlugins()
  // What WeChat's own part asks of those who shrink their apps.
  edit(path.join(app, 'proguard-rules.pro'), [
    /(\n-keep class com\.tencent.*\n)?$/,
    '\n-keep class com.tencent.mm.opensdk.** { *; }\n',
  ])
  answerWechat(path.join(main, 'java'), edition)
  draw(resources)
  renew(path.join(app, 'google-services.json'), pushService)
}

/** The pages keep their light colours at night; so do the bars around them and the start picture. */
function lighten(styles: string): void {
  edit(
    styles,
    [/Theme\.AppCompat\.\w+\.NoActionBar/, 'Theme.AppCompat.Light.NoActionBar'],
    [
      /(<item name="windowSplashScreenBackground">.*\s*)?<item name="android:background">@drawable\/splash/,
      `<item name="windowSplashScreenBackground">${ground}</item>
        <item name="android:background">@drawable/splash`,
    ],
  )
}

/** WeChat answers to activities of these names, in the app's own package. */
const wechatActivities = ['WXEntryActivity', 'WXPayEntryActivity']

function declare(manifest: string, { wechatId }: Edition): void {
  const right = (name: string, rest = '') =>
    `    <uses-permission android:name="android.permission.${name}"${rest} />`
  edit(manifest, [
    /<manifest[^>]*>/,
    '<manifest xmlns:android="http://schemas.android.com/apk/res/android" xmlns:tools="http://schemas.android.com/tools">',
  ])
  attribute(manifest, /<application\b[^>]*>/, {
    'android:networkSecurityConfig': '@xml/network_security',
    // The sign-in stays on this phone, and out of every cloud.
    'android:allowBackup': 'false',
    'android:dataExtractionRules': '@xml/nothing_leaves',
    // A plugin's own word on it would end the build.
    'tools:replace': 'android:allowBackup',
  })
  attribute(manifest, /<activity\b[^>]*\.MainActivity"[^>]*>/, { 'android:screenOrientation': 'portrait' })
  const parts = [
    '<meta-data android:name="com.google.firebase.messaging.default_notification_icon" android:resource="@mipmap/sign" />',
    ...(wechatId ? wechatActivities : []).map(
      name =>
        `<activity android:name=".wxapi.${name}" android:exported="true" android:launchMode="singleTask" android:theme="@android:style/Theme.Translucent.NoTitleBar" />`,
    ),
  ]
  edit(
    manifest,
    // Wherever they stand by now: others may have put their own beside them.
    [/\s*<(activity|meta-data)\s[^>]*(\.wxapi\.|default_notification_icon")[^>]*?(\/>|>[^]*?<\/\1>)|$/g, ''],
    [/\s*<\/application>/, `${parts.map(part => `\n        ${part}`).join('')}\n    </application>`],
  )
  insert(
    manifest,
    /<\/manifest>/,
    [
      ...rights.android.map(name => right(name)),
      ...rights.androidUpTo10.map(name => right(name, ' android:maxSdkVersion="29"')),
      ...rights.androidUnused.map(name => right(name, ' tools:node="remove"')),
      '    <!-- A phone without one of them can do without. -->',
      ...['camera', 'microphone', 'location'].map(
        name => `    <uses-feature android:name="android.hardware.${name}" android:required="false" />`,
      ),
      '    <!-- Of other apps Android tells only those who say beforehand what they look for. -->',
      '    <queries>',
      `        <package android:name="${wechat.android}" />`,
      ...['IMAGE_CAPTURE', 'VIDEO_CAPTURE'].map(
        name => `        <intent><action android:name="android.media.action.${name}" /></intent>`,
      ),
      '    </queries>',
    ].join('\n'),
  )
}

/** Encrypted connections only, except to a service that somebody tries the app with. */
function allowOnly(service: URL, file: string): void {
  const exception = isOpen(service)
    ? `
    <domain-config cleartextTrafficPermitted="true"><domain>${escaped(service.hostname)}</domain></domain-config>`
    : ''
  mkdirSync(path.dirname(file), { recursive: true })
  writeFileSync(
    file,
    `<?xml version="1.0" encoding="utf-8"?>
<network-security-config>
    <base-config cleartextTrafficPermitted="false" />${exception}
</network-security-config>
`,
  )
}

/** From Android 12 on, phones are copied whole unless an app says otherwise. */
function keepHere(file: string): void {
  const parts = ['root', 'file', 'database', 'sharedpref', 'external']
  const rules = parts.map(part => `\n        <exclude domain="${part}" path="." />`).join('')
  writeFileSync(
    file,
    `<?xml version="1.0" encoding="utf-8"?>
<data-extraction-rules>
    <cloud-backup>${rules}
    </cloud-backup>
    <device-transfer>${rules}
    </device-transfer>
</data-extraction-rules>
`,
  )
}

/** The shell ends a video's whole screen as soon as it begins: here it gets one. */
function fillScreen(java: string): void {
  const file = mainActivity(java)
  const [home] = /^package .*;/m.exec(readFileSync(file, 'utf8'))!
  writeFileSync(
    file,
    `${home}

import android.os.Bundle;
import android.view.View;
import android.view.ViewGroup;
import androidx.activity.EdgeToEdge;
import androidx.core.view.WindowCompat;
import androidx.core.view.WindowInsetsCompat;
import androidx.core.view.WindowInsetsControllerCompat;
import com.getcapacitor.Bridge;
import com.getcapacitor.BridgeActivity;
import com.getcapacitor.BridgeWebChromeClient;

public class MainActivity extends BridgeActivity {

    @Override
    protected void onCreate(Bundle savedInstanceState) {
        super.onCreate(savedInstanceState);
        EdgeToEdge.enable(this);
        // Without a web view the shell shows a sentence, and has no bridge.
        if (getBridge() != null) getBridge().getWebView().setWebChromeClient(new WholeScreen(getBridge()));
    }

    private class WholeScreen extends BridgeWebChromeClient {

        private View video;
        private CustomViewCallback ended;

        WholeScreen(Bridge bridge) {
            super(bridge);
        }

        private ViewGroup window() {
            return (ViewGroup) getWindow().getDecorView();
        }

        private WindowInsetsControllerCompat bars() {
            return WindowCompat.getInsetsController(getWindow(), window());
        }

        @Override
        public void onShowCustomView(View view, CustomViewCallback callback) {
            if (video != null) {
                callback.onCustomViewHidden();
                return;
            }
            video = view;
            ended = callback;
            window().addView(view, new ViewGroup.LayoutParams(ViewGroup.LayoutParams.MATCH_PARENT, ViewGroup.LayoutParams.MATCH_PARENT));
            bars().hide(WindowInsetsCompat.Type.systemBars());
        }

        @Override
        public void onHideCustomView() {
            if (video == null) return;
            window().removeView(video);
            bars().show(WindowInsetsCompat.Type.systemBars());
            video = null;
            ended.onCustomViewHidden();
        }
    }
}
`,
  )
}

function mainActivity(java: string): string {
  const files = readdirSync(java, { recursive: true, encoding: 'utf8' })
  return path.join(
    java,
    files.find(file => file.endsWith('MainActivity.java'))!,
  )
}

/**
 * Plugins that are built in words of an older Gradle: a repository that is gone (nothing comes from there),
 * and a setting by its former name.
 */
function renewPlugins(): void {
  for (const plugin of ['@capgo/capacitor-wechat', '@aparajita/capacitor-secure-storage']) {
    const build = path.join(modules, plugin, 'android/build.gradle')
    const text = readFileSync(build, 'utf8')
    writeFileSync(build, text.replace(/^ *jcenter\(\)\n/m, '').replace('compileSdkVersion =', 'compileSdk ='))
  }
}

function answerWechat(java: string, { wechatId }: Edition): void {
  const home = path.relative(java, path.dirname(mainActivity(java)))
  const folder = path.join(java, home, 'wxapi')
  rmSync(folder, { recursive: true, force: true })
  if (!wechatId) return
  mkdirSync(folder)
  for (const name of wechatActivities) {
    writeFileSync(
      path.join(folder, `${name}.java`),
      `package ${home.split(path.sep).join('.')}.wxapi;

import ee.forgr.plugin.capacitor_wechat.WechatResponseActivity;

public class ${name} extends WechatResponseActivity {}
`,
    )
  }
}

/** One picture each, in the finest size: Android makes the smaller ones itself. */
function draw(resources: string): void {
  for (const name of readdirSync(resources)) {
    if (/^(mipmap-\w*dpi|drawable-(port|land)-\w+)$/.test(name))
      rmSync(path.join(resources, name), { recursive: true })
  }
  rmSync(path.join(resources, 'drawable/splash.png'), { force: true })
  rmSync(path.join(resources, 'drawable-v24'), { recursive: true, force: true })
  const finest = path.join(resources, 'mipmap-xxxhdpi')
  mkdirSync(finest)
  copyFileSync(path.join(pictures, 'layer.png'), path.join(finest, 'ic_launcher_foreground.png'))
  copyFileSync(path.join(pictures, 'start-android.png'), path.join(finest, 'start.png'))
  copyFileSync(path.join(pictures, 'sign.png'), path.join(finest, 'sign.png'))
  writeFileSync(
    path.join(resources, 'drawable/splash.xml'),
    `<?xml version="1.0" encoding="utf-8"?>
<layer-list xmlns:android="http://schemas.android.com/apk/res/android">
    <item><color android:color="${ground}" /></item>
    <item><bitmap android:gravity="center" android:src="@mipmap/start" /></item>
</layer-list>
`,
  )
}
