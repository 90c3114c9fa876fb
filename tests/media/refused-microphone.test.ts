/*
 * Opens the recorder with microphone access denied and checks that the dialog pointing to the
 * settings can be dismissed, leaving the record button usable.
 */
import { expect, test } from '../fixtures'

// Nobody is there to allow anything: the browser refuses by itself.
test.use({
  launchOptions: async ({ launchOptions }, use) => {
    // Chromium flags with this prefix would answer the permission request with a yes.
    const args = (launchOptions.args ?? []).filter(arg => !arg.startsWith('--use-fake-ui'))
    await use({ ...launchOptions, args })
  },
})

test('without the right to hear nothing is recorded, and the way to the settings is shown', async ({
  app,
  school,
}) => {
  await app.as(school.people.parentOfOne)
  await app.openTry('try/media/recorder')
  await app.tap('点击开始录音')
  await app.sees('您已经永久拒绝录音权限，请在应用设置中手动打开')
  await app.tap('取消')
  await expect(app.top.getByRole('button', { name: '点击开始录音' })).toBeEnabled()
})
