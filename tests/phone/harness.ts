/*
 * Mounts the real App over two stub pages and gathers the platform modules in one object on
 * window, where tests call them through page.evaluate. The pages render only their names, so a
 * test can tell from the visible text which one is on top. The assignment to window comes after
 * the awaited startScreen, because the fixture takes the property's presence as the sign that the
 * screen is ready.
 */
import { createApp, h } from 'vue'
import App from '@/App.vue'
import { whyNoPayment } from '@/components/payment/payment'
import { startCamera } from '@/platform/camera'
import * as clipboard from '@/platform/clipboard'
import * as device from '@/platform/device'
import * as files from '@/platform/files'
import { onForeground } from '@/platform/foreground'
import * as http from '@/platform/http'
import { keepFile, localFile } from '@/platform/local-file'
import * as media from '@/platform/media'
import { forgetFiles } from '@/platform/phone-file'
import * as place from '@/platform/place'
import * as push from '@/platform/push'
import * as rights from '@/platform/rights'
import { scanCode } from '@/platform/scanner'
import { open, startScreen, systemBack } from '@/platform/screen'
import { secrets } from '@/platform/secrets'
import { player } from '@/platform/sound'
import { openStorage, storage } from '@/platform/storage'
import { showPictures } from '@/platform/viewer'
import * as wechat from '@/platform/wechat'
import '@/styles/base.css'

/** The phone's facilities within reach of a test, over two pages that only say their names. */
const phone = {
  ...clipboard,
  ...device,
  ...files,
  ...http,
  ...media,
  ...place,
  ...push,
  ...rights,
  ...wechat,
  forgetFiles,
  keepFile,
  localFile,
  onForeground,
  open,
  openStorage,
  player,
  scanCode,
  secrets,
  showPictures,
  startCamera,
  storage,
  systemBack,
  whyNoPayment,
}

/**
 * Lets the tests' evaluate callbacks type-check against the object above.
 */
declare global {
  interface Window {
    phone: typeof phone
  }
}

const first = 'pages/guideindex/index'
const second = 'pages/common_pages/previewMedias'
/**
 * Has the shape of a dynamic import: a loader that resolves to a module whose default export is a
 * render function.
 */
const named = (name: string) => () => Promise.resolve({ default: () => h('p', name) })

createApp(App).mount('#app')
await startScreen(
  {
    pages: { [first]: {}, [second]: { barText: 'black' } },
    code: { [first]: named('第一页'), [second]: named('第二页') },
    home: first,
    missing: () => undefined,
    waiting: () => () => undefined,
    postpone: () => undefined,
    mayLose: () => Promise.resolve(true),
    leaveApp: () => void device.leaveApp(),
  },
  first,
)
window.phone = phone
