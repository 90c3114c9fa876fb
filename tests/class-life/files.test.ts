/*
 * Has a teacher share pictures with a class or a single child, rename and delete them, and checks
 * that families see what is meant for them. Pictures are uploaded first, and a separate call then
 * shares them; school.fail lets either step go wrong or lose its answer. Several checks read the
 * school's own files, so a picture shared twice or with the wrong child would show.
 */
import { expect, type Phone, test } from '../fixtures'
import { childOf, pages } from './points'

const upload = 'api-public/upload'

/**
 * The group is the index among the buttons still shown, not among the groups: a full group has
 * lost its button. Once the first has its four pictures, 0 therefore means the second group.
 */
async function choose(phone: Phone, group: number, names: string[]): Promise<void> {
  const adding = phone.top.getByRole('button', { name: '添加图片' }).nth(group)
  await phone.choosePictures(
    [adding, '相册'],
    names.map(name => `${name}.png`),
  )
}

test('nine pictures in three groups reach the class, also when one of them fails at first', async ({
  app,
  school,
}) => {
  const { people, classes } = school
  const { classId } = classes.grade3class1
  const child = childOf(school, people.parentOfOne)
  await app.as(people.classTeacher)
  await app.open(pages.share, { classId })
  await choose(app, 0, ['一', '二', '三', '四'])
  const pictures = app.top.locator('.media li', { has: app.page.locator('.picture') })
  await expect(pictures).toHaveCount(4)
  // A full group has no place for another.
  await expect(app.top.getByRole('button', { name: '添加图片' })).toHaveCount(0)

  await app.tap('添加分享照')
  await app.tap(app.top.getByRole('button', { name: '选择学生' }).nth(1))
  await app.tap(app.page.getByRole('option', { name: child.userName }))
  // Cancelling must leave the choice undone: both groups are still for the whole class.
  await app.tap('取消')
  await expect(app.top.getByText('全班可见')).toHaveCount(2)
  await app.tap(app.top.getByRole('button', { name: '选择学生' }).nth(1))
  await app.tap(app.page.getByRole('option', { name: child.userName }))
  await app.tap(app.page.getByRole('dialog').getByText('确定'))
  await expect(app.top.getByText('全班可见')).toHaveCount(1)
  school.fail(upload, { msg: '图片太大' })
  await choose(app, 0, ['五', '六', '七'])
  await app.toast('图片太大')
  // Four from the first group and two of the three new ones; the refused 五 is chosen again below.
  await expect(pictures).toHaveCount(6)
  // The slow upload keeps the page busy long enough for the step back to meet it.
  school.fail(upload, { delay: 1000 })
  await choose(app, 0, ['五'])
  await app.back()
  await app.toast('正在处理，再按一次退出')
  await expect(pictures).toHaveCount(7)

  // They are there, but nobody knows; whoever goes on choosing learns it, and then shares the rest.
  school.fail('api-shareFiles/addShareFiles', { lost: true })
  // With the list of files out of reach as well, the page cannot find out whether the seven were
  // shared.
  school.fail('api-shareFiles/selShareFilesList', { drop: true })
  await app.tap('确定')
  await app.toast('没有收到回应，可能已经成功')
  await app.tap('添加分享照')
  await choose(app, 1, ['八', '九'])
  await expect(pictures).toHaveCount(9)
  await app.tap('确定')
  // This tap merely finds out that the seven have arrived and stops; the two new pictures go out
  // with a later one.
  await app.toast('上次提交的内容已经成功，请核对后再提交')
  school.fail('api-shareFiles/addShareFiles', { code: 2001 })
  await app.tap('确定')
  await app.signInAgain()
  await app.shows(pages.share)
  await expect(pictures).toHaveCount(9)
  school.fail('api-shareFiles/addShareFiles', { lost: true })
  await app.tap('确定')
  // Here the list can be read, so the page gets on despite the lost answer.
  await app.shows(pages.files)
  await expect(app.top.locator('.file').first()).toContainText('.png')
  const shared = school.classFiles.files.filter(({ attachment }) => attachment)
  // Six are for the class, four from the first group and two from the third, and three for the
  // child of the second; none is there twice.
  expect(shared.map(({ studentId }) => studentId === child.studentId)).toEqual(
    [0, 0, 0, 0, 0, 0, 1, 1, 1].map(Boolean),
  )
  await app.back()
  await expect.poll(() => app.route()).not.toBe(pages.share)

  const father = await app.another()
  await father.as(people.parentOfOne)
  await father.open(pages.files, { classId })
  await expect(father.top.locator('.file', { hasText: '.png' })).toHaveCount(9)
  // Families read them, and change nothing.
  await expect(father.top.getByText('批量处理')).toBeHidden()
  await father.as(people.parentOfTwo)
  await father.open(pages.files, { classId })
  // Nine less the three for another family's child.
  await expect(father.top.locator('.file', { hasText: '.png' })).toHaveCount(6)
  await father.as(people.parentOfTwo, 1)
  await father.open(pages.files, { classId })
  await father.toast('请先切换到')
})

test('pictures that may have reached the whole class are not said to be for one child', async ({
  app,
  school,
}) => {
  const { people, classes } = school
  const child = childOf(school, people.parentOfOne)
  await app.as(people.classTeacher)
  await app.open(pages.share, { classId: classes.grade3class1.classId })
  await choose(app, 0, ['一'])
  await expect(app.top.locator('.picture')).toHaveCount(1)
  school.fail('api-shareFiles/addShareFiles', { lost: true })
  school.fail('api-shareFiles/selShareFilesList', { drop: true })
  await app.tap('确定')
  await app.toast('没有收到回应，可能已经成功')
  await app.tap('选择学生')
  await app.tap(app.page.getByRole('option', { name: child.userName }))
  await app.tap(app.page.getByRole('dialog').getByText('确定'))
  // The dialog has its own 确定, so it must be gone before the one of the page is tapped.
  await expect(app.page.getByRole('dialog')).toHaveCount(0)
  await app.tap('确定')
  await app.toast('上次提交的内容已经成功，请核对后再提交')
  const shared = school.classFiles.files.filter(({ attachment }) => attachment)
  // One file without a student: the first call stands, and the later choice of a child has not
  // made a second.
  expect(shared.map(({ studentId }) => studentId)).toEqual([undefined])
})

test('a teacher renames and deletes what was shared; a refused name stays in its field', async ({
  app,
  school,
}) => {
  const { classId } = school.classes.grade3class1
  await app.as(school.people.classTeacher)
  await app.open(pages.files, { classId })
  await app.tap('重命名')
  await app.tap('运动会1')
  await app.tap('确定')
  await app.sees('确定修改当前的文件名称吗？')
  // More than one button is called 确定 now; the one that answers the question comes last.
  await app.tap(app.page.getByRole('button', { name: '确定' }).last())
  await app.toast('请输入文件名称')
  await app.fill('请输入文件名称', '开幕式')
  await app.tap('确定')
  await app.tap(app.page.getByRole('button', { name: '确定' }).last())
  await app.toast('修改成功')
  await app.sees('开幕式')
  await app.tap('取消')

  await app.tap('批量处理')
  await app.tap(app.top.getByRole('checkbox', { name: '第1条' }))
  await app.tap(app.top.getByRole('checkbox', { name: '第3条' }))
  await app.tap('删除(2)')
  await app.sees('确定删除所选中的图片吗？')
  await app.tap('确定')
  await app.toast('删除成功')
  await app.sees('删除(0)')
  await expect(app.top.getByText('开幕式')).toBeHidden()
  const names = school.classFiles.files.filter(file => file.classId === classId).map(file => file.fileName)
  // With the first and third gone, the second and the former fourth move up.
  expect(names.slice(0, 2)).toEqual(['运动会2', '秋游1'])
})

test.describe('with a quick thumb', () => {
  test.use({ hasty: true })

  test('a double tap on "取消" begins nothing else', async ({ app, school }) => {
    await app.as(school.people.classTeacher)
    await app.open(pages.files, { classId: school.classes.grade3class1.classId })
    for (const way of ['批量处理', '重命名']) {
      // By no finger: none rests where "取消" comes.
      await app.top.getByText(way, { exact: true }).dispatchEvent('click')
      // The first tap brings the other buttons back, and the second may land on one of them; it
      // must not start that mode.
      await app.top.getByText('取消', { exact: true }).dblclick({ delay: 20 })
      await expect(app.top.getByText('重命名', { exact: true })).toBeVisible()
    }
  })
})

test('what a teacher has put by is the teacher’s own', async ({ app, school }) => {
  await app.as(school.people.classTeacher)
  await app.open(pages.resources)
  await app.sees('小组作品24')
  await app.as(school.people.gradeLeader)
  await app.open(pages.resources)
  await app.toast('暂无数据')
  await expect(app.top.locator('.file')).toHaveCount(0)
})
