import { createApp, h, ref } from 'vue'
import { layOverPage } from './over-page'
import { top } from './screen/stack'

/**
 * Shows pictures over the page in front, to swipe and to pinch. False when the first one can't be shown, and
 * then nothing stays open.
 */
export async function showPictures(addresses: string[], start = 0): Promise<boolean> {
  const page = top.value
  const [{ ImagePreview }] = await Promise.all([
    import('vant/es/image-preview'),
    import('vant/es/image-preview/style'),
  ])
  // Whoever has gone on meanwhile does not wait for them any more.
  if (page !== top.value) return true

  const shown = ref(false)
  const close = () => {
    shown.value = false
    release()
  }
  const host = document.createElement('div')
  const viewer = createApp(() =>
    h(ImagePreview, {
      show: shown.value,
      images: addresses,
      startPosition: start,
      showIndex: addresses.length > 1,
      // The page stack follows the browser's history and would leave the page below as well.
      closeOnPopstate: false,
      'onUpdate:show': close,
      onClosed() {
        viewer.unmount()
        host.remove()
      },
    }),
  )
  const release = layOverPage(host, close)
  viewer.mount(host)
  shown.value = true

  const picture = new Image()
  picture.src = addresses[start] ?? ''
  return picture.decode().then(
    () => true,
    () => {
      close()
      return false
    },
  )
}
