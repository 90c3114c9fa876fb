/*
 * Covers sharing classroom pictures, the floating button, and the middle button that leads to the
 * camera. The sharing tests provoke refused, lost or slow answers and then compare what the user
 * is told with what the school has really stored. Those on the floating button measure its box in
 * the browser at given window sizes. A failure set on the school has to come before the tap that
 * sends the request.
 */
import { expect, test } from '../fixtures'

const home = 'pages/tab/index/index'
const upload = 'api-public/upload'

test('classroom pictures reach the class together or not at all', async ({ app, school }) => {
  const { classId } = school.classes.grade3class1
  const shared = () => school.classFiles.files.filter(({ attachment }) => attachment)
  await app.as(school.people.classTeacher)
  await app.open(home)
  // Four pictures are the limit here: the button for adding is hidden until one is removed, which
  // leaves three to send.
  await app.choosePictures(['课堂分享'], ['1.png', '2.png', '3.png', '4.png'])
  await app.shows('pages/tab/index/photographImg')
  await expect(app.top.getByRole('button', { name: '添加图片' })).toBeHidden()
  await app.tap(app.top.getByRole('button', { name: '删除图片' }).first())
  await expect(app.top.getByRole('button', { name: '添加图片' })).toBeVisible()

  school.fail(upload, { code: 0, msg: '图片太大' })
  await app.tap('确定')
  await app.toast('图片太大')
  // The refused one left no trace at the school.
  await expect.poll(() => school.calls(upload).length).toBe(2)
  // Two of three uploads went through, yet no file may be attached to the class as long as one is
  // refused.
  expect(shared()).toEqual([])

  await expect(app.top.getByRole('button', { name: '确定' })).toBeEnabled()
  // The second click must not share again: three files are expected below, not six, and one
  // message to the parent.
  await app.top.getByRole('button', { name: '确定' }).dblclick()
  await app.toast('分享成功')
  await app.shows(home)
  expect(shared()).toMatchObject([{ classId }, { classId }, { classId }])
  const [parent] = school.people.parentOfOne.identities()
  expect(school.messages.unread(parent!)).toMatchObject([{ title: '课堂分享' }])
})

test('whoever changes the pictures after a lost answer learns that the former ones are shared', async ({
  app,
  school,
}) => {
  const shared = () => school.classFiles.files.filter(({ attachment }) => attachment)
  await app.as(school.people.classTeacher)
  await app.open(home)
  await app.choosePictures(['课堂分享'], ['1.png', '2.png'])
  // The school stores the pictures but its answer is lost, and the question that could clear this
  // up is dropped too. So the app cannot know the outcome and has to say so.
  school.fail('api-shareFiles/addShareFiles', { lost: true })
  school.fail('api-shareFiles/selShareFilesList', { drop: true })
  await app.tap('确定')
  await app.toast('没有收到回应，可能已经成功，请核对后再试')
  // Now the selection differs from the one sent before. The app must notice that the earlier one
  // succeeded instead of sending the remaining picture as something new.
  await app.tap(app.top.getByRole('button', { name: '删除图片' }).first())
  await app.tap('确定')
  await app.toast('上次提交的内容已经成功')
  // Two files from the first attempt; a third would come from the second.
  expect(shared()).toHaveLength(2)
})

test('whoever leaves while pictures are on their way reads that they were not shared', async ({
  app,
  school,
}) => {
  await app.as(school.people.classTeacher)
  await app.open(home)
  await app.choosePictures(['课堂分享'], ['1.png'])
  school.fail(upload, { delay: 2500 })
  // Waiting and tapping start together, so the request cannot slip by before anybody listens.
  await Promise.all([app.page.waitForRequest(/public\/upload/), app.tap('确定')])
  await app.back()
  await app.toast('正在处理，再按一次退出')
  await app.back()
  await app.shows(home)
  await app.toast('照片没有分享')
  // An upload alone shares nothing; that takes this later call, which must not happen after
  // leaving.
  expect(school.calls('api-shareFiles/addShareFiles')).toEqual([])
})

test('the floating button covers nothing that can be tapped until it is pulled there', async ({
  app,
  school,
}) => {
  await app.as(school.people.classTeacher)
  const floating = app.page.locator('#_drag_button')
  for (const [width, height] of [
    [320, 568],
    [375, 667],
    [390, 844],
    [430, 932],
  ] as const) {
    await app.page.setViewportSize({ width, height })
    await app.open(home)
    // The menu has to be drawn first; on an empty page the button would cover nothing anyway.
    await expect(app.top.getByText('课堂点名')).toBeVisible()
    const covered = await floating.evaluate(button => {
      const { left, top, width, height } = button.getBoundingClientRect()
      // Probes three points on the button's vertical middle line, at 10, 50 and 90 percent of its
      // height.
      const places = [0.1, 0.5, 0.9].map(part => [left + width / 2, top + part * height] as const)
      const below = places.flatMap(place => document.elementsFromPoint(...place))
      // elementsFromPoint also returns what lies underneath. Buttons and links count, except for
      // the floating button with its own contents.
      return below.filter(element => element.closest('button, a') && !button.contains(element)).length
    })
    expect(covered).toBe(0)
  }
})

test('the floating button is pulled aside and stays within reach', async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  await app.open(home)
  const button = app.page.locator('#_drag_button')
  const box = async () => {
    const { x, y, width, height } = (await button.boundingBox())!
    return { x: Math.round(x), y: Math.round(y), width: Math.round(width), height: Math.round(height) }
  }
  const { width, height } = await box()
  // At rest the right edge keeps 10 pixels from the side of a window 375 wide.
  expect(await box()).toMatchObject({ x: 375 - width - 10 })

  const { mouse } = app.page
  // The box is measured anew for every pull, because the button has moved since the last one.
  const pull = async (x: number, y: number) => {
    const from = await box()
    await mouse.move(from.x + width / 2, from.y + height / 2)
    await mouse.down()
    await mouse.move(x, y, { steps: 3 })
    await mouse.up()
  }
  // Let go at 120, left of the middle, it settles at the left edge; 900 lies below the window and
  // is brought back inside.
  await pull(120, 900)
  // A keyboard takes half of the window, and gives it back.
  for (const left of [667, 367, 667]) {
    // The lower edge stays 60 pixels above the bottom of the window: at 667 it lies at 607, at 367
    // at 307, and then at 607 again.
    await app.page.setViewportSize({ width: 375, height: left })
    await expect.poll(box).toMatchObject({ x: 10, y: left - 50 - height - 10 })
  }
  // Let go at 200, just right of the middle at 187.5, it goes to the right edge; a height of -40
  // becomes 10.
  await pull(200, -40)
  await expect.poll(box).toMatchObject({ x: 375 - width - 10, y: 10 })
  await app.shows(home)
})

test('the button in the middle asks before it opens the camera', async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  await app.open(home)
  school.fail('api-homework/getTeacherBeltStudent', { code: 0, msg: '您还没有任教的班级' })
  await app.tap('发布作业')
  await app.toast('您还没有任教的班级')
  // The listener has to exist before the tap, since the chooser opens as a result of it.
  const chooser = app.page.waitForEvent('filechooser')
  await app.tap('发布作业')
  // The value environment asks the device for the camera that faces away from the user.
  expect(await (await chooser).element().getAttribute('capture')).toBe('environment')

  // Whoever gives up the photo on its way does not wait for it at home.
  school.fail(upload, { delay: 5000 })
  await (await chooser).setFiles({ name: '练习.png', mimeType: 'image/png', buffer: Buffer.from('photo') })
  await app.shows('pages_study/synchronousTraining/teacher/createjob')
  await app.sees('上传附件中')
  // Leaving must abort the upload, which the browser reports as a failed request, long before the
  // delay of five seconds is over.
  const stopped = app.page.waitForEvent('requestfailed', request => request.url().includes(upload))
  await app.back()
  await app.toast('正在处理，再按一次退出')
  await app.back()
  await stopped
  await app.tap('我的')
  await app.shows('pages/tab/my/my')
  await expect(app.page.getByRole('status')).toHaveCount(0)
})
