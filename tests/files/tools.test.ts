/*
 * Calls the harness page's tools from inside the browser and watches the messages and results they
 * give. Before each test `try/files` is opened and its `tools` are put on `window`, where the
 * later `evaluate` callbacks find them; another load of the app would drop them.
 */
import { expect, test } from '../fixtures'
import type { Hands } from '../harness/main'
import type { Tools } from '../harness/pages/try/files.vue'

declare const hands: Hands
declare const tools: Tools

test.beforeEach(async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  await app.openTry('try/files')
  await app.page.evaluate(() => {
    const page = hands.pages<{ tools: Tools }>().at(-1)?.page
    Object.assign(window, { tools: page?.tools })
  })
})

test('a right refused for good leads to the settings, a given one lets the page go on', async ({ app }) => {
  const camera = () =>
    app.page.evaluate(() => {
      const asked = tools.settingAuth.getAuthOnSetting('CAMERA', 'camera', 'camera', '摄像头')
      // While the dialog waits for an answer the promise stays pending. The race yields `open`
      // after a second, so the test can go on and tap the dialog.
      return Promise.race([asked, new Promise(waited => setTimeout(waited, 1000, 'open'))])
    })
  await app.page.evaluate(() => {
    const refuse = () => Promise.reject(new DOMException('', 'NotAllowedError'))
    Object.assign(navigator.mediaDevices, { getUserMedia: refuse })
  })
  expect(await camera()).toBe('open')
  await app.sees('您已经永久拒绝摄像头权限，请在应用设置中手动打开')
  await app.tap('取消')

  await app.page.evaluate(() => {
    Object.assign(navigator.mediaDevices, { getUserMedia: () => Promise.resolve(new MediaStream()) })
  })
  expect(await camera()).toBe(true)
})

test('a refused place is said and handed to the page as the reason', async ({ app }) => {
  const place = () =>
    app.page.evaluate(() =>
      tools.location_tool.checkLocationIsOpen().then(
        () => 'granted',
        (reason: string) => reason,
      ),
    )
  expect(await place()).toBe('授权被拒绝')
  await app.toast(/您.*拒绝.*位置/)
  await app.page.context().grantPermissions(['geolocation'])
  // The permission alone gives no position, so one is set before the same page asks again.
  await app.page.context().setGeolocation({ longitude: 113.3, latitude: 23.1 })
  expect(await place()).toBe('granted')
})

test('pictures open in the app whatever the case of their ending, and what can not be had is said', async ({
  app,
}) => {
  const open = (address: string) => app.page.evaluate(address => tools.fileTools.openFile(address), address)
  // The two messages tell the ways apart: `.PNG` fails on opening as a picture, the pdf on
  // downloading.
  await open('/schoolApp/images/people/gone.PNG')
  await app.toast('资源打开异常')
  await open('/schoolApp/files/1/gone.pdf')
  await app.toast('资源下载异常')
  await expect(app.page.getByRole('status')).toHaveCount(0)
})
