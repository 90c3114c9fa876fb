/*
 * Checks the class teacher's page of classes, first its greeting, weekly points and way to the
 * children, then an upload that refuses one of three pictures, which it compares with the school's
 * own records.
 */
import { expect, test } from '../fixtures'
import { childOf, comment, wipePoints } from './points'

const classes = 'pages_class/teacherClass/index'

test('each class stands with its week, and leads to its children', async ({ app, school }) => {
  // Earlier points would add to the week, where the two comments below make exactly +5 and the
  // other class stays at 0.
  wipePoints(school)
  const student = childOf(school, school.people.parentOfTwo)
  comment(school, { student, type: '乐于助人' })
  comment(school, { student, type: '进步明显' })
  await app.page.clock.setFixedTime(new Date('2024-03-05T12:00:00'))
  await app.as(school.people.classTeacher)
  await app.open(classes)
  await app.sees('下午好！陈静怡老师')
  await app.sees('今天 2024年03月05日')
  await expect(app.top.getByRole('listitem')).toHaveText([
    /三年级1班\s*共36个人\s*本周\s*\+5\s*0/,
    /三年级2班\s*共33个人\s*本周\s*0\s*0/,
  ])
  await app.tap('三年级2班')
  await app.shows('pages_class/teacherClass/studentList')
  await app.sees('顾书瑶')
})

test('files go up one by one: what fails is told, and the others arrive', async ({ app, school }) => {
  const path = 'api-cmsResource/addCmsResource'
  const before = school.resources.resources.length
  await app.as(school.people.classTeacher)
  await app.open(classes)
  school.fail(path, { msg: '文件太大' })
  await app.choosePictures(['上传', '上传文件', '相册', '图片'], ['板书.png', '作品.png', '实验.png'])
  await expect.poll(() => school.resources.resources.length).toBe(before + 2)
  // A refused call is not recorded: three pictures minus one refusal leave two.
  expect(school.calls(path)).toHaveLength(2)
  await expect(app.page.getByRole('status')).toHaveCount(0)
  // What has arrived since does not cover it.
  await app.toast('文件太大')
})
