import { canvasFile } from './canvas'
import { capture, captureFailure, release } from './capture'
import { onForeground } from './foreground'
import { keepFile } from './local-file'

type CameraSide = 'front' | 'back'

interface CameraEvents {
  /** The first frame is on the screen: at the start, and after each change of the camera. */
  onRunning(): void
  onFailed(reason: string): void
}

export interface Camera {
  /** The picture as the preview shows it, as a local address. Fails while there is none. */
  snapshot(): Promise<string>
  switch(): void
  stop(): void
}

/** Shows the live camera in the given element, which it fills. */
export function startCamera(video: HTMLVideoElement, side: CameraSide, events: CameraEvents): Camera {
  let stream: MediaStream | undefined
  let attempt = 0

  async function open() {
    const current = ++attempt
    // Phones open one camera at a time.
    release(stream)
    try {
      const opened = await capture({
        video: {
          facingMode: side === 'front' ? 'user' : 'environment',
          width: { ideal: 1920 },
          height: { ideal: 1080 },
        },
      })
      if (current !== attempt) return release(opened)
      stream = opened
      // People know their own face from the mirror.
      video.style.transform = side === 'front' ? 'scaleX(-1)' : ''
      video.srcObject = opened
      await video.play()
      if (current === attempt) events.onRunning()
    } catch (error) {
      if (current === attempt) events.onFailed(captureFailure(error))
    }
  }

  // Some phones take the camera away while the app is in the background.
  const stopListening = onForeground(() => {
    if (stream?.getVideoTracks().some(track => track.readyState === 'ended')) void open()
  })

  video.muted = true
  video.playsInline = true
  video.style.objectFit = 'cover'
  void open()

  return {
    snapshot: async () => keepFile(await canvasFile(drawVisiblePart(video), `photo-${Date.now()}.jpg`)),
    switch() {
      side = side === 'front' ? 'back' : 'front'
      void open()
    },
    stop() {
      attempt++
      stopListening()
      release(stream)
      video.srcObject = null
    },
  }
}

/** The frame without the edges that the element cuts off to be filled. */
function drawVisiblePart(video: HTMLVideoElement): HTMLCanvasElement {
  const { videoWidth, videoHeight, clientWidth, clientHeight } = video
  if (!videoWidth) throw new Error('摄像头没有画面')
  const scale = Math.max(clientWidth / videoWidth, clientHeight / videoHeight)
  const width = scale ? clientWidth / scale : videoWidth
  const height = scale ? clientHeight / scale : videoHeight
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(width)
  canvas.height = Math.round(height)
  canvas
    .getContext('2d')
    ?.drawImage(
      video,
      (videoWidth - width) / 2,
      (videoHeight - height) / 2,
      width,
      height,
      0,
      0,
      canvas.width,
      canvas.height,
    )
  return canvas
}
