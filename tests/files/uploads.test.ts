/*
 * Follows files from the phone to the school, through the upload list or straight from a form.
 * Failures are laid out with `school.fail` or a page route before the files are sent, and uploads
 * run side by side, so which file meets which failure is left to chance. The tests therefore read
 * names from the screen or accept either one, and finally compare the attachments on `try/files`
 * with what arrived.
 */
import type { Route } from '@playwright/test'
import { expect, type Phone, test } from '../fixtures'
import type { Hands } from '../harness/main'

declare const hands: Hands

const upload = 'api-public/upload'
const uploadPage = 'pages/common_pages/upload_list'
/**
 * Already at the school before the list opens; it comes back after the new files.
 */
const earlier = { id: 7, fileName: '早先的.pdf', fileUrl: '/schoolApp/files/7/a.pdf' }

const row = (app: Phone, name: string) => app.top.getByRole('listitem').filter({ hasText: name })
const attachments = (app: Phone) => app.top.getByRole('listitem')

/** Opens the upload list as a publishing page does, with files that are already on the phone. */
async function send(app: Phone, names: string[], given: Record<string, unknown> = {}): Promise<void> {
  await app.openTry('try/files')
  await app.page.evaluate(
    ([names, given]) => {
      const list = names.map(name => ({ tempFilePath: hands.fileOf(`content of ${name}`, name) }))
      void hands.open('/pages/common_pages/upload_list' as never, { list, ...given })
    },
    [names, given] as const,
  )
  await app.shows(uploadPage)
}

test.beforeEach(async ({ app, school }) => {
  await app.as(school.people.classTeacher)
})

test('files go side by side; the page below gets exactly those that arrived, in their order', async ({
  app,
  school,
}) => {
  const pictures = Array.from({ length: 9 }, (_, n) => `春游${n + 1}.jpg`)
  const unplugged = (route: Route) => route.abort('internetdisconnected')
  // These two requests are cut off before they reach the school, so they use up none of the
  // failures set below.
  await app.page.route(`**/${upload}`, unplugged, { times: 2 })
  school.fail(upload, { msg: '文件太大了' })
  school.fail(upload, { body: '<html>busy</html>' })
  school.fail(upload, { delay: 60_000 })
  await send(app, [...pictures, '运动会.mp4'], { uploadedList: [earlier] })

  // Ten files go out: two are cut off, two are answered badly and one is held for a minute, which
  // leaves five that arrive and four to send again.
  await expect(app.top.getByText('上传成功')).toHaveCount(5)
  await expect(app.top.getByText('重新上传')).toHaveCount(4)
  const stalled = app.top.getByRole('listitem').filter({ has: app.page.getByRole('progressbar') })
  await expect(stalled).toContainText('99%')
  // Any file may be the stalled one, so its name is taken from its row.
  const removed = (await stalled.getByRole('button').first().innerText()).trim()

  // While one upload is still running, neither confirming nor going back may leave the page.
  await app.tap('确定')
  await app.toast('还有文件没上传完，请等待上传完成或者取消任务再操作')
  await app.back()
  await app.shows(uploadPage)

  await app.tap(app.page.getByLabel(`移除${removed}`))
  await expect(row(app, removed)).toHaveCount(0)
  // Each tap takes one file out of the failed ones, so `first()` finds the next.
  for (let left = 4; left > 0; left--) await app.tap(app.top.getByText('重新上传').first())
  await expect(app.top.getByText('上传成功')).toHaveCount(9)

  await app.tap('确定')
  await app.shows('try/files')
  const arrived = [...pictures, '运动会.mp4'].filter(name => name !== removed)
  await expect(attachments(app)).toHaveText(
    [...arrived, earlier.fileName].map((name, index) => `${index + 1}.${name}`),
  )
  // Five arrived at first and four on the second try; failed and stalled uploads are not counted.
  // The removed file never arrived, so nothing has to be deleted at the school.
  expect(school.calls(upload)).toHaveLength(9)
  expect(school.calls('api-public/delAttachment')).toEqual([])
})

test('more files can be chosen; what failed goes out again, and what is taken back is deleted', async ({
  app,
  school,
}) => {
  school.fail(upload, { status: 404 })
  await send(app, ['通知.pdf'], { fileType: 2 })
  await app.toast('请求地址出错')
  await expect(row(app, '通知.pdf')).toContainText('重新上传')

  await app.tap('选择文件')
  await app.tap('取消')
  await app.tap('选择文件')
  // The wait must begin before the tap, or the chooser's event could be missed.
  const chooser = app.page.waitForEvent('filechooser')
  await app.tap('相册')
  const big = { name: '大图.jpg', mimeType: 'image/jpeg', buffer: Buffer.alloc(1_200_000, 1) }
  await (await chooser).setFiles(big)
  // The size counts in millions: 1,200,000 bytes read 1.2 MB, where 1024 × 1024 would give 1.1.
  await app.tap('原图（1.2 MB）')
  // Choosing another file also sent the failed one again, without a tap on 重新上传.
  await expect(app.top.getByText('上传成功')).toHaveCount(2)

  await app.tap(app.page.getByLabel('移除通知.pdf'))
  await expect.poll(() => school.calls('api-public/delAttachment').length).toBe(1)
  await app.back()
  await app.shows('try/files')
  // Going back hands over what has arrived, just as 确定 does.
  await expect(attachments(app)).toHaveText(['1.大图.jpg'])
})

test('a form keeps its attachments until the school has changed them', async ({ app, school }) => {
  await app.openTry('try/files')
  school.fail(upload, { msg: '空间不足' })
  await app.choosePictures(['直接添加', '相册', '图片'], ['一.png', '二.png'])
  await app.toast('空间不足')
  // One of the two is refused, whichever came first, and the other takes number 1.
  await expect(attachments(app)).toHaveText([/^1\.[一二]\.png$/])

  // Matched by its beginning and looked up at each use, so it still fits after the name has
  // changed.
  const rename = app.top.getByRole('button', { name: /^重命名/ })
  school.fail('api-homework/updateAttachementName', { msg: '名称重复' })
  await app.tap(rename)
  await app.fill('请输入标题', '合影')
  await app.tap('确认')
  await app.toast('名称重复')
  // The refused name stays in the dialog, so confirming again is enough.
  await app.tap('确认')
  await expect(attachments(app)).toHaveText(['1.合影'])
  await app.tap(rename)
  await app.fill('请输入标题', '')
  await app.tap('确认')
  await app.toast('名称不能为空')

  school.fail('api-public/delAttachment', { msg: '附件正在使用' })
  await app.tap('删除合影')
  await app.toast('附件正在使用')
  await app.tap('删除合影')
  await expect(attachments(app)).toHaveCount(0)

  // One upload is held back for 500 ms and the other can overtake it; the list must still keep the
  // order of choosing.
  school.fail(upload, { delay: 500 })
  await app.choosePictures(['直接添加', '相册', '图片'], ['先.png', '后.png'])
  await expect(attachments(app)).toHaveText(['1.先.png', '2.后.png'])
})

test('an expired sign-in ends all uploads with one way to sign in', async ({ app, school }) => {
  // The delay keeps all three under way together, so each gets the refusal, yet there must be one
  // sign-in page and no waiting cover left over it.
  school.fail(upload, { code: 2001, times: 3, delay: 1000 })
  await send(app, ['a.jpg', 'b.jpg', 'c.jpg'])
  await app.shows('pages_other/login/login')
  await expect(app.page.getByRole('status')).toHaveCount(0)
})
