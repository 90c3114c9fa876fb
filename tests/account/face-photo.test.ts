import { expect, type Phone, test } from '../fixtures'
import { test as schoolTest } from '../school/client'

const home = 'pages/tab/index/index'
const facePhoto = 'pages_other/updata_photo/updata_photo'
const liveCamera = 'pages_other/updata_photo/appTakePhoto'
const preview = 'pages_other/updata_photo/appPreviewPhoto'
const faceImage = 'api-public/faceImage'

const png = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
)

async function photograph(app: Phone) {
  await app.shows(liveCamera)
  const shutter = app.top.getByRole('button', { name: '拍照' })
  await expect(shutter).toBeEnabled({ timeout: 30_000 })
  await app.tap(shutter)
  await app.shows(preview)
}

test('a parent without face photo takes one, and sees it on the me tab', async ({ app, school }) => {
  const [identity] = school.people.parentOfOne.identities()
  const child = school.directory.student(identity!.id)!
  child.image = ''
  await app.page.context().grantPermissions(['camera'])
  await app.as(school.people.parentOfOne)
  await app.open(home)
  await app.tap('立即设置')
  await app.sees('温馨提示')
  await app.tap('确认开始上传')
  await photograph(app)
  await app.tap('重拍')
  await photograph(app)
  await app.tap('上传')
  await app.sees('设置成功')
  await app.tap('确定')
  await app.shows(facePhoto)
  await expect(app.top.getByAltText('人脸照片')).toHaveAttribute('src', /^blob:/)
  await app.sees('重新上传')

  await app.tap('返回')
  await app.tap('我的')
  await expect.poll(() => child.image).toMatch(/^\/schoolApp\/files\//)
  await expect(app.top.locator('img.face')).toHaveAttribute('src', new RegExp(`${child.image}$`))
})

test('a phone without camera says so, and lets its user go', async ({ app, school }) => {
  await app.page.addInitScript(() => {
    const fail = () => Promise.reject(new DOMException('none', 'NotFoundError'))
    Object.assign(navigator.mediaDevices ?? {}, { getUserMedia: fail })
  })
  await app.as(school.people.parentOfOne)
  await app.open(facePhoto)
  await Promise.all([app.toast('拉起摄像头授权失败没有找到可用的设备'), app.tap('重新上传')])
  await app.tap(app.top.getByText('储存空间/照片权限说明'))
  await expect(app.top.getByText('储存空间/照片权限说明')).toBeHidden()

  await app.open(liveCamera)
  await app.sees('摄像头没有启动')
  await app.sees('没有找到可用的设备')
  await app.tap('返回')
  await app.shows(home)
})

test("a teacher sets a student's photo from the album; a refused one leaves the old", async ({
  app,
  school,
}) => {
  const student = school.directory.studentsIn(school.classes.grade3class1)[4]!
  const { personCode, image: oldPhoto } = student
  await app.page.context().grantPermissions(['camera'])
  await app.as(school.people.classTeacher)
  await app.openTry('try/photo-roster', { personCode, oldPhoto })
  await app.tap('换照片')
  await app.shows(facePhoto)
  const photo = app.top.getByAltText('人脸照片')
  await expect(photo).toHaveAttribute('src', oldPhoto)

  const choose = async () => {
    await app.tap('重新上传')
    await app.tap('相册')
    await expect(app.page.getByText('相机', { exact: true })).toBeVisible()
    await app.choosePictures(['相册'], ['face.png'], png)
  }
  school.fail(faceImage, { code: 0, msg: '照片中没有人脸' })
  await choose()
  await app.sees('照片中没有人脸')
  await app.tap('确定')
  await expect(photo).toHaveAttribute('src', oldPhoto)
  school.fail(faceImage, { body: '<html>' })
  await choose()
  await app.toast('上传失败')
  expect(student.image).toBe(oldPhoto)

  await choose()
  await app.sees('设置成功')
  await app.tap('确定')
  await expect(photo).toHaveAttribute('src', /^blob:/)
  expect(student.image).not.toBe(oldPhoto)
  await app.tap('返回')
  await app.sees('名单已更新')
})

schoolTest(
  'people set their own face photo, teachers those of the classes that they lead',
  async ({ client, server }) => {
    const { directory, people, classes } = server.school
    const [own, other] = directory.studentsIn(classes.grade3class1)
    const [kindergartner] = directory.studentsIn(classes.kindergarten1)
    const send = (personCode: string, type = 'image/png') => {
      const form = new FormData()
      form.append('person_code', personCode)
      form.append('file', new File([png], 'face.png', { type }))
      return client.ask(faceImage, form)
    }
    await client.as(people.parentOfTwo)
    expect(await send(own!.personCode)).toMatchObject({ code: 1 })
    expect(await send(own!.personCode, 'text/html')).toMatchObject({ code: 0 })
    expect(await send(other!.personCode)).toMatchObject({ code: 0 })
    for (const [who, code] of [
      [people.classTeacher, 1],
      [people.head, 1],
      [people.subjectTeacher, 0],
    ] as const) {
      await client.as(who)
      expect(await send(other!.personCode), who.userName).toMatchObject({ code })
      expect(await send(kindergartner!.personCode)).toMatchObject({ code: 0 })
    }
  },
)
