import { createApp } from 'vue'
import '@/styles/base.css'
import { startCamera } from '@/platform/camera'
import * as clipboard from '@/platform/clipboard'
import * as device from '@/platform/device'
import * as files from '@/platform/files'
import { onForeground } from '@/platform/foreground'
import { localFile } from '@/platform/local-file'
import * as media from '@/platform/media'
import OverlayHost from '@/platform/overlay/OverlayHost.vue'
import * as place from '@/platform/place'
import * as push from '@/platform/push'
import * as rights from '@/platform/rights'
import { scanCode } from '@/platform/scanner'
import { player } from '@/platform/sound'
import { showPictures } from '@/platform/viewer'

/** The phone's facilities within reach of a test, on an otherwise empty page. */
const phone = {
  ...clipboard,
  ...device,
  ...files,
  ...media,
  ...place,
  ...push,
  ...rights,
  localFile,
  onForeground,
  player,
  scanCode,
  showPictures,
  startCamera,
}

declare global {
  interface Window {
    phone: typeof phone
  }
}

window.phone = phone
createApp(OverlayHost).mount('#app')
