/*
 * Publishes editions at the school and checks what the running app makes of them: an offer, a
 * forced choice or a download. Each is published before home is opened or reloaded, as the app
 * asks about editions then. Failed downloads are made by cutting off requests for the package.
 */
import { expect, test } from '../fixtures'

const home = 'pages/tab/index/index'

test('a newer edition is offered until the user puts it off', async ({ app, school }) => {
  school.releases.publish('1.8.10')
  await app.as(school.people.classTeacher)
  await app.open(home)
  await app.sees('有新版本，是否立即更新？')
  await app.tap('稍后更新')
  await expect(app.page.getByRole('dialog')).toHaveCount(0)

  const asked = () => school.calls('api-public/forceUpgrade').length
  const before = asked()
  await app.reload()
  // Waits until the reloaded app has asked again, so that the missing dialog means the answer was
  // remembered.
  await expect.poll(asked).toBe(before + 1)
  await expect(app.page.getByRole('dialog')).toHaveCount(0)

  // Putting off holds for one edition. 1.9 is newer than 1.8.10, as 9 is above 8 in the second
  // part, so the offer returns although the third part is missing.
  school.releases.publish('1.9')
  await app.reload()
  await app.sees('有新版本，是否立即更新？')
})

test('too old an edition can only be updated or left', async ({ app, school }) => {
  school.releases.publish('2.0.0', { force: true })
  await app.as(school.people.classTeacher)
  await app.open(home)
  await app.sees('当前版本过低，需要更新到最新版本才能使用')
  await app.tap('退出程序')
  await app.shows('pages_other/login/login')
  // A key that isn't stored reads as undefined this way, where getItem would give null.
  expect(await app.page.evaluate(() => localStorage.acctToken)).toBeUndefined()
})

test('the package is downloaded, again after a failure, and handed to the installer', async ({
  app,
  school,
}) => {
  school.releases.publish('2.0.0')
  await app.as(school.people.classTeacher)
  await app.page.route('**/*.apk', route => route.abort(), { times: 1 })
  await app.open(home)
  await app.tap('立即更新')
  await app.toast('安装包下载失败，请联系管理人员')
  // Without network nobody is held here.
  await app.back()
  await app.shows(home)
  // The first block was used up by one request, so the second failure needs its own. The retry
  // after it gets through.
  await app.page.route('**/*.apk', route => route.abort(), { times: 1 })
  await app.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await app.tap('立即更新')
  await app.toast('安装包下载失败，请联系管理人员')
  // Begins to wait before the tap, or a quick download could be missed.
  const installed = app.page.waitForEvent('download')
  await app.tap(app.page.getByText('重新下载'))
  expect((await installed).suggestedFilename()).toBe('update.apk')
  await app.shows(home)
})

test('no other address is ever downloaded', async ({ app, school }) => {
  const asked: string[] = []
  app.page.on('request', request => asked.push(request.url()))
  await app.as(school.people.classTeacher)
  await app.open('pages_other/about_us/app_download_progress', { url: 'http://127.0.0.1:1/other.apk' })
  await app.sees('没有下载任务')
  await app.tap('返回')
  await app.shows(home)
  await app.page.evaluate(() => (location.hash = '#/pages_other/about_us/app_download_progress'))
  await app.sees('没有下载任务')
  // Addresses with a # are left out, since there the file name may be just a part of the app's own
  // route.
  expect(asked.filter(url => url.includes('other.apk') && !url.includes('#'))).toEqual([])
})
