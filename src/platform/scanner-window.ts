import './scanner.css'
import { startCamera } from './camera'
import { layOverPage } from './over-page'

/** Known to Chromium on phones and on macOS; TypeScript does not list it yet. */
interface Detector {
  detect(picture: HTMLVideoElement): Promise<{ rawValue: string }[]>
}

const browser = window as { BarcodeDetector?: new () => Detector }

const pause = 200

/** A full-screen live camera that closes with the first code that it sees. */
export function scanInBrowser(): Promise<string | undefined> {
  if (!browser.BarcodeDetector) throw new Error('当前浏览器不支持扫码')
  const detector = new browser.BarcodeDetector()
  const video = document.createElement('video')
  const close = Object.assign(document.createElement('button'), { type: 'button', textContent: '关闭' })
  const view = document.createElement('div')
  view.className = 'scanner'
  view.append(video, close)

  return new Promise<string | undefined>((found, failed) => {
    let timer: ReturnType<typeof setTimeout> | undefined
    const camera = startCamera(video, 'back', {
      onRunning: look,
      onFailed: reason => end(() => failed(new Error(`无法扫码，${reason}`))),
    })
    const dismiss = () => end(() => found(undefined))
    const release = layOverPage(view, dismiss)
    close.onclick = dismiss

    async function look() {
      // A frame that can't be read says nothing about the next one.
      const [code] = await detector.detect(video).catch(() => [])
      if (code) end(() => found(code.rawValue))
      else if (view.isConnected) timer = setTimeout(look, pause)
    }

    function end(settle: () => void) {
      clearTimeout(timer)
      release()
      camera.stop()
      view.remove()
      settle()
    }
  })
}
