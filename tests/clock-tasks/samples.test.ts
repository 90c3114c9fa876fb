/*
 * Walks through the sample card pages, from the lists and the draft box to the form for a new
 * card, and checks that their contents stay put.
 */
import { expect, test } from './day'

const samples = 'pages_task/punchCard/teacherCard'

test('the sample pages lead to each other, and keep what they show', async ({ app, school, setTime }) => {
  await app.as(school.people.classTeacher)
  await app.open(`${samples}/cardList`)
  await app.tap('我发布的')
  await app.tap(app.top.getByRole('tab', { name: '我发布的' }))
  await app.tap('进行中')
  await expect(app.top.getByRole('tab', { selected: true })).toHaveText('进行中')
  await app.tap('继续编辑')
  await app.tap('清空全部')
  await app.sees('清空草稿箱无法恢复， 是否确认清空？')
  await app.tap('确定')
  await expect(app.top.getByRole('listitem')).toHaveCount(12)
  await app.back()

  await app.tap('添加打卡')
  await app.tap('自定义发布')
  await app.shows(`${samples}/createCard`)
  await app.sees('三年级1班')
  await app.tap('打卡周期')
  // At twenty seconds past 18:30 a time chosen as 18:30 is already over, so it is refused and the
  // field keeps 立即发布.
  await setTime('2026-09-08T18:30:20')
  await app.tap('立即发布')
  await app.tap('确定')
  await app.toast('发布时间不能小于当前时间')
  await app.sees('立即发布')
})
