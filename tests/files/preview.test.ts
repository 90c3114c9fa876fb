/*
 * Opens the preview on a picture, a sound and a video, starts at the second, and swipes on to the
 * video, whose playing ends in a download error.
 */
import { expect, test } from '../fixtures'

test('a preview opens at the file that was tapped and shows each in its way', async ({ app, school }) => {
  await app.as(school.people.parentOfOne)
  const album = (name: string) => `/image/about_us/${name}`
  const files = ['b.PNG', 'c.mp3', 'd.mp4'].map(name => ({ imgUrl: album(name) }))
  await app.open('pages/common_pages/previewMedias', { files, currentIndex: 1, fileUrlKey: 'imgUrl' })
  await app.sees('2/3')
  await expect(app.top.getByRole('button', { name: '播放 c.mp3' })).toBeInViewport()
  await expect(app.top.getByText(album('c.mp3'))).toBeInViewport()

  const pager = app.top.locator('.van-swipe__track')
  // A swipe of 300 to the left. At `touchend` the finger has been lifted, so it is listed under
  // `changedTouches`.
  const finger = (clientX: number) => ({ touches: [{ identifier: 0, clientX, clientY: 300 }] })
  await pager.dispatchEvent('touchstart', finger(340))
  await pager.dispatchEvent('touchmove', finger(40))
  await pager.dispatchEvent('touchend', { changedTouches: finger(40).touches })
  await app.sees('3/3')
  await app.tap('点击播放视频')
  await app.toast('资源下载异常')
  await expect(app.page.getByRole('status')).toHaveCount(0)
})
