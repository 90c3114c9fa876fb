/*
 * Answers the feed's list request with made-up records under a fixed clock, then reads what the
 * page makes of them: time labels, marks for files and the delete button.
 */
import { expect } from '@playwright/test'
import { test } from '../fixtures'

/** What the feed shows of posts that a service may send. */
test('times read as people say them, and each kind of file has its own mark', async ({ app, school }) => {
  const [mother] = school.people.parentOfTwo.identities()
  await app.page.clock.setFixedTime(new Date('2026-03-01T12:00:00+08:00'))
  await app.as(school.people.parentOfTwo)
  const post = { userId: 1, userName: '陈静怡', openType: 1, interactionNum: 1 }
  // Against noon on 1 March, 28 February is yesterday. Two days back, the day to come and text
  // that is no time at all come out just as they were sent.
  const cases = [
    ['2026-03-01 9:05:00', '今天 09:05'],
    ['2026-02-28 23:59:59', '昨天 23:59'],
    ['2026-02-27 10:00:00', '2026-02-27 10:00:00'],
    ['2026-03-02 00:00:00', '2026-03-02 00:00:00'],
    ['刚刚', '刚刚'],
  ]
  const files = ['a.PNG', 'b.mp4', 'c.mp3', 'd.MOV', 'e.pdf', 'f'].map((fileUrl, id) => ({
    id,
    fileName: fileUrl,
    fileUrl,
  }))
  const records = cases.map(([releaseTime], id) => ({ ...post, id, releaseTime }))
  // Without a releaseTime the label stays empty. The author's id travels as text here, and the
  // delete button must appear all the same.
  const last = { ...post, id: 99, userId: String(mother!.id), attachmentList: files }
  await app.page.route('**/selCircleList*', route =>
    route.fulfill({ json: { code: 1, msg: '', data: { records: [...records, last] } } }),
  )
  await app.open('pages_message/circle/circle')
  const posts = app.top.locator('article')
  await expect(posts.locator('time')).toHaveText([...cases.map(([, label]) => label!), ''])
  const own = posts.last()
  await expect(own.getByRole('button', { name: '删除' })).toBeVisible()
  // The mp3 is absent from the tiles because it gets a player, looked up by its label below.
  await expect(own.locator('.tile')).toHaveText(['点击重试', '点击预览', '点击预览', 'e.pdf', 'f'])
  await expect(own.getByLabel('播放 c.mp3')).toBeVisible()
  await expect(posts.first().getByRole('button', { name: '删除' })).toHaveCount(0)
})
