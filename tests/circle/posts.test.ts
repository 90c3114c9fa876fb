/*
 * Plays through the life of posts in the browser: publishing with pictures and reminders, viewing,
 * liking, sharing and deleting. Some tests run two phones side by side, so that what one does is
 * checked on the other's screen. The phones go through the pages as a user would, while `school`
 * stands for the service: it publishes posts directly, makes chosen requests fail or lag, and
 * holds the records that the tests compare with. A fault is therefore set before the tap whose
 * request it should hit.
 */
import { readFileSync } from 'node:fs'
import { expect, type Phone, test } from '../fixtures'

const feed = 'pages_message/circle/circle'
const editor = 'pages_message/circle/addcircle/addcircle'
const ownPosts = 'pages_message/circle/usercircle/usercircle'
const detail = 'pages_message/circle/circle_detail'

const card = (app: Phone, text: string) => app.top.locator('article').filter({ hasText: text })
const photograph = readFileSync(new URL('../../school/pictures/circle/lunch-1.webp', import.meta.url))

/** Chooses pictures as a phone offers them, and waits until they have been sent. */
async function addPictures(app: Phone, names: string[]): Promise<void> {
  await app.tap('图片/视频')
  await app.tap('相册')
  // The wait for the chooser starts together with the tap; begun after it, it could miss the
  // event.
  const [chooser] = await Promise.all([app.page.waitForEvent('filechooser'), app.tap('图片')])
  // The same photograph goes up under each name, so the names alone tell the pictures apart later.
  await chooser.setFiles(names.map(name => ({ name, mimeType: 'image/jpeg', buffer: photograph })))
  await app.shows('pages/common_pages/upload_list')
  // The count is exact: a picture still on its way, or one left in the list from before, keeps the
  // helper from confirming.
  await expect(app.top.getByText('上传成功')).toHaveCount(names.length)
  await app.tap('确定')
  await app.shows(editor)
}

/**
 * Stops right after the confirmation without waiting for a page, so the caller has to wait for the
 * editor. A name matches when it is part of a checkbox's text.
 */
async function pick(app: Phone, opener: string, names: string[]): Promise<void> {
  await app.tap(`选择${opener}`)
  await app.shows('pages/common_pages/select_person')
  for (const name of names) await app.tap(app.top.getByRole('checkbox').filter({ hasText: name }))
  await app.tap('确定')
}

test('nine pictures go out once, to a class of whom two are asked to look', async ({ app, school }) => {
  const mother = await app.another()
  await mother.as(school.people.parentOfTwo)
  await mother.open('pages/tab/index/index')

  await app.as(school.people.classTeacher)
  await app.open(feed)
  await app.tap('发布圈子')
  await app.fill('请输入...', '秋游合影\n每人一张 & 100% 笑脸')
  await addPictures(
    app,
    Array.from({ length: 9 }, (_, at) => `合影${at + 1}.jpg`),
  )
  await pick(app, '提醒谁看：', ['林知夏', '许沐阳'])
  await app.shows(editor)
  // The mother's notice is awaited from before the click, since it may come at once. The button is
  // hit twice on purpose; the single call counted below shows that the second click sent nothing.
  await Promise.all([mother.sees(/陈静怡提醒您查看：秋游合影/), app.page.getByText('发 布').dblclick()])
  await app.shows(feed)
  const own = card(app, '秋游合影')
  await expect(own.getByLabel(/^合影\d.jpg$/)).toHaveCount(9)
  await expect(own).toContainText('@林知夏@许沐阳')
  expect(school.calls('api-Circle/AddCircle')).toHaveLength(1)

  await mother.open(feed)
  await mother.tap('1条新消息')
  await expect(card(mother, '提醒我查看')).toContainText('陈静怡:秋游合影')
  await mother.back()
  await mother.shows(feed)
  await expect(mother.top.getByText('条新消息')).toHaveCount(0)
})

test('a post without an answer goes out once, and one that was changed since is not taken for it', async ({
  app,
  school,
}) => {
  const own = 'api-Circle/selUserCircle'
  await app.as(school.people.classTeacher)
  await app.open(feed)
  // Has to be above zero for the slice below: slice(0, -0) would return an empty list, whatever
  // had been published.
  const count = school.circleRecords.posts.length
  // Each round first sends the lunch post and loses the answer, then publishes with `text`. The
  // same text adds nothing, so one post stands after round one. In round two the lost post makes a
  // second lunch entry, and the changed text comes on top as a third.
  for (const [text, texts] of [
    ['今天的午餐', ['今天的午餐']],
    ['三菜一汤', ['三菜一汤', '今天的午餐', '今天的午餐']],
  ] as const) {
    await app.tap('发布圈子')
    await app.fill('请输入...', '今天的午餐')
    await addPictures(app, ['午餐.jpg'])
    school.fail('api-Circle/AddCircle', { lost: true })
    // What stood there before is known, but not what stands there now.
    school.fail(own, { delay: 1 })
    school.fail(own, { drop: true })
    await app.tap('发 布')
    await app.toast('没有收到回应，可能已经成功')
    await app.fill('请输入...', text)
    await app.tap('发 布')
    // A changed text makes the page report the earlier success first and stay where it is; it
    // takes another tap to send the new one.
    if (text !== '今天的午餐') {
      await app.toast('上次提交的内容已经成功')
      await app.tap('发 布')
    }
    await app.shows(feed)
    // New posts stand at the front of the records, so cutting off the `count` oldest leaves those
    // of this test, newest first.
    const posts = school.circleRecords.posts.slice(0, -count)
    expect(posts.map(post => post.text)).toEqual(texts)
  }
})

test('"今天" is yesterday for whoever looks again in the morning', async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  const [author] = school.people.classTeacher.identities()
  // The day is taken from the post's own time, not from the machine running the test, so that
  // 23:50 falls on the day of publishing.
  const { time } = school.circle.publish({ author: author!, text: '晚安', audience: [] })
  const night = new Date(`${time.slice(0, 10)}T23:50:00`)
  // The clock has to be in place before the page opens, or the page would start out with the real
  // time.
  await app.page.clock.install({ time: night })
  await app.open(feed)
  await expect(card(app, '晚安')).toContainText('今天')
  // Eight hours after 23:50 is 07:50 on the next day. Setting the time fires no timers, so the
  // event below is what tells the page to look again.
  await app.page.clock.setSystemTime(night.getTime() + 8 * 3_600_000)
  await app.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await expect(card(app, '晚安')).toContainText('昨天')
})

test('views and likes agree in feed, detail and the author’s own posts, until the post is gone', async ({
  app,
  school,
}) => {
  const { classTeacher, parentOfTwo } = school.people
  const [teacher] = classTeacher.identities()
  const audience = school.audience.children(school.classes.grade3class1)
  const files = ['lunch-1', 'lake-1'].map((name, id) => ({
    id,
    fileName: name,
    fileUrl: `/schoolApp/images/circle/${name}.jpg`,
  }))
  school.circle.publish({ author: teacher!, text: '秋游合影', audience, files })

  const mother = await app.another()
  await mother.as(parentOfTwo)
  await mother.open(feed)
  // Opening the second picture must start the viewer at 2/2, and it also counts as the one view
  // that the feed shows afterwards.
  await mother.tap(card(mother, '秋游合影').getByLabel('lake-1'))
  await mother.sees('2/2')
  await mother.back()
  await expect(card(mother, '秋游合影')).toContainText('浏览1次')
  await mother.tap(card(mother, '秋游合影').getByLabel('点赞'))
  // The s flag lets the dot run across line breaks between the views and the name of whoever liked
  // the post.
  const agreed = /浏览1次.*林知夏的妈妈/s
  await expect(card(mother, '秋游合影')).toContainText(agreed)
  await mother.tap(card(mother, '秋游合影').getByText('秋游合影'))
  await mother.shows(detail)
  await expect(card(mother, '秋游合影')).toContainText(agreed)

  await app.as(classTeacher)
  await app.open(feed)
  await app.tap('我的圈子')
  await app.shows(ownPosts)
  await app.sees('1条新消息')
  await expect(card(app, '秋游合影')).toContainText(agreed)
  await app.tap(card(app, '秋游合影').getByLabel('删除'))
  await app.sees('确定删除该圈子吗？')
  await app.tap('确定')
  await app.toast('删除成功')
  await expect(card(app, '秋游合影')).toHaveCount(0)
  await app.back()
  await app.shows(feed)
  await app.sees('运动会圆满结束')
  await expect(card(app, '秋游合影')).toHaveCount(0)
  // Her detail page still shows the post that was deleted on the other phone. The tap has to end
  // in the message, with the button gone, instead of a like for nothing.
  await mother.tap('点赞')
  await expect(mother.top.getByText('圈子不存在或已被删除')).toBeVisible()
  await expect(mother.top.getByLabel('点赞')).toHaveCount(0)
})

test('the next post is liked while the line still brings the first one up to date', async ({
  app,
  school,
}) => {
  const [author] = school.people.classTeacher.identities()
  const audience = school.audience.children(school.classes.grade3class1)
  for (const text of ['明天春游', '带好水杯']) school.circle.publish({ author: author!, text, audience })
  await app.as(school.people.parentOfTwo)
  await app.open(feed)
  const hearts = app.top.getByLabel('点赞')
  await expect(hearts.nth(1)).toBeVisible()
  // Set after the feed has loaded, so that it slows the next request for the list and the second
  // like falls into that wait.
  school.fail('api-Circle/selCircleList', { delay: 1500 })
  for (const at of [0, 1]) {
    await app.tap(hearts.nth(at))
    await app.toast('点赞成功')
  }
  // Checked once both likes are through: a late answer to the first must not wipe out the second.
  for (const at of [0, 1]) await expect(hearts.nth(at)).toHaveAttribute('aria-pressed', 'true')
})

test('a film that the browser can not play is said to be one, and saved under its name', async ({
  app,
  school,
}) => {
  const { classTeacher, parentOfTwo } = school.people
  // These four letters are no film in any format, so playing fails in whatever browser runs the
  // test.
  const film = { name: 'IMG_0001.MOV', type: 'video/quicktime', bytes: Buffer.from('film') }
  school.circle.publish({
    author: classTeacher.identities()[0]!,
    text: '接力赛',
    audience: school.audience.children(school.classes.grade3class1),
    files: [school.attachments.add(classTeacher, film)],
  })
  await app.as(parentOfTwo)
  await app.open(feed)
  // Started before the tap and awaited at the end, because the download may begin before the toast
  // has been seen.
  const saved = app.page.waitForEvent('download')
  await app.tap(card(app, '接力赛').getByText('点击预览'))
  await app.toast('这里无法播放，已为您下载')
  expect((await saved).suggestedFilename()).toBe('IMG_0001.MOV')
})

test('back from a post the feed is where it was, from other pages it starts anew', async ({
  app,
  school,
}) => {
  await app.as(school.people.parentOfTwo)
  await app.open(feed)
  await app.sees('运动会圆满结束')
  const place = () => app.top.locator('.page-body').evaluate(body => body.scrollTop)
  const far = card(app, '今天自己系好了鞋带')
  // The post is further down than the first load reaches, so the wheel turns until its card
  // exists.
  while (!(await far.count())) await app.page.mouse.wheel(0, 700)
  const text = far.getByText('今天自己系好了鞋带')
  // A tap scrolls its target into view by itself. Doing so beforehand keeps the tap from moving
  // the feed after `before` was measured.
  await text.scrollIntoViewIfNeeded()
  const before = await place()
  await app.tap(text)
  await app.shows(detail)
  await app.tap('点赞')
  await app.toast('点赞成功')
  await app.back()
  await app.shows(feed)
  await expect(far.getByLabel('点赞')).toHaveAttribute('aria-pressed', 'true')
  // The like given on the detail page shows in the feed, yet taking it over must not have moved
  // the list.
  expect(await place()).toBe(before)

  await app.tap('我的圈子')
  await app.shows(ownPosts)
  await app.back()
  await app.shows(feed)
  // Polled because the feed is still loading anew when its page appears.
  await expect.poll(place).toBe(0)

  // One's own is deleted from its page without a question, which leads back to the feed.
  await expect(far).toHaveCount(1)
  await app.tap(far.getByText('今天自己系好了鞋带'))
  await app.shows(detail)
  await app.tap('删除')
  await app.toast('删除成功')
  await app.shows(feed)
  await app.sees('运动会圆满结束')
  await expect(far).toHaveCount(0)
})

test('shared homework opens and counts, a list of names only reads', async ({ app, school }) => {
  const [teacher] = school.people.classTeacher.identities()
  const shared = [{ id: 71, userName: '许沐阳', userId: 20002 }]
  const audience = school.audience.children(school.classes.grade3class1)
  const names = school.circle.publish({
    author: teacher!,
    text: '本周升旗手',
    audience,
    shared,
    shareType: 2,
  })
  // Differs from the post above in its text and in shareType, which alone decides whether a tap on
  // the name opens something.
  const best = school.circle.publish({ author: teacher!, text: '优秀作业', audience, shared, shareType: 1 })
  await app.as(school.people.parentOfTwo)
  await app.open(feed)
  await app.tap(card(app, '本周升旗手').getByText('@许沐阳'))
  await app.tap(card(app, '优秀作业').getByText('@许沐阳'))
  // Both records are read together: the tap on the plain list came first, and its count must still
  // be 0 when the other reaches 1.
  await expect.poll(() => [names.reads, best.reads]).toEqual([0, 1])
})
