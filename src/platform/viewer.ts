import { takeSystemBack } from './screen'

/**
 * Shows pictures over the whole screen, to swipe and to pinch. False when the first one can't be
 * shown, and then nothing stays open.
 */
export async function showPictures(addresses: string[], start = 0): Promise<boolean> {
  const [{ showImagePreview }] = await Promise.all([
    import('vant/es/image-preview'),
    import('vant/es/image-preview/style'),
  ])
  const viewer = showImagePreview({
    images: addresses,
    startPosition: start,
    showIndex: addresses.length > 1,
    // The page stack follows the browser's history and would leave the page below as well.
    closeOnPopstate: false,
    onClose: () => releaseBack(),
  }) as { close(): void }
  const releaseBack = takeSystemBack(() => {
    viewer.close()
    return true
  })

  const picture = new Image()
  picture.src = addresses[start] ?? ''
  return picture.decode().then(
    () => true,
    () => {
      viewer.close()
      return false
    },
  )
}
