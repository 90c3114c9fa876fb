import { strFromU8, unzipSync } from 'fflate'
import { expect, type Phone, test } from '../fixtures'
import { addPicture, addQuestion, addVideo, card, pages } from './forms'

const messages = 'pages_message/sys_msg/sys_msg_list'
const typed = '外婆 #1, *星* 😀\n' + '长'.repeat(5000)

/** The cells of a table that the teacher exports, as a spreadsheet program reads them. */
async function exportedTable(app: Phone): Promise<string> {
  const answer = app.page.waitForResponse(response => response.url().includes('exportExcelUrl'))
  await app.tap(app.top.getByText('复制下载链接').first())
  const { data } = (await (await answer).json()) as { data: string }
  const files = unzipSync(new Uint8Array(await (await fetch(data)).arrayBuffer()))
  return Object.values(files)
    .map(bytes => strFromU8(bytes))
    .join('\n')
}

test('a class and two single people are asked, reminded and sent back, until the table holds them all', async ({
  app: teacher,
  school,
}) => {
  test.slow()
  const { people } = school
  const father = await teacher.another()
  const mother = await teacher.another()

  await teacher.as(people.classTeacher)
  await teacher.open(pages.list, { type: 1, menuId: 2158 })
  await teacher.tap('添加')
  await teacher.tap('自定义发布')
  await teacher.fill('请输入任务标题', '周五去博物馆')
  await addQuestion(teacher, '文本', '同行的家长')
  await teacher.tap(card(teacher, 1).getByRole('checkbox', { name: '增加' }))
  await addQuestion(teacher, '数字', '联系电话')
  await addQuestion(teacher, '单选', '去不去', ['去', '不去'])
  await addQuestion(teacher, '多选', '准备什么', ['午餐', '雨衣', '晕车药'])
  await addQuestion(teacher, '图片', '签字的回执')
  await addQuestion(teacher, '视频', '孩子的问候')
  await teacher.tap(card(teacher, 6).getByRole('checkbox', { name: '必填' }))
  await teacher.tap('选择人员')
  await teacher.tap('全部教师')
  await teacher.tap('何俊峰')
  await teacher.tap('三年级')
  await teacher.tap('选择1班')
  await teacher.tap('2班')
  await teacher.tap('顾书瑶')
  await teacher.tap('确认')
  await teacher.sees('选中老师1人')
  await teacher.tap('发布')
  await teacher.shows(pages.tracking)
  await teacher.sees('(0/37)')

  // One begins, closes the app and finds everything again.
  await father.as(people.parentOfOne)
  await father.open(pages.list, { type: 1, menuId: 2158 })
  await father.tap('周五去博物馆')
  await father.top.getByPlaceholder('请输入').first().fill(typed)
  await father.tap('添加填表项')
  await father.top.getByPlaceholder('请输入').nth(1).fill('爷爷')
  await father.tap('去')
  await addPicture(father, '回执.png')
  await expect(father.top.getByRole('button', { name: '回执.png', exact: true })).toBeVisible()
  await father.back()
  await father.shows(pages.list)
  await expect.poll(() => school.calls('api-infoGather/commit/addCacheCommit').length).toBe(1)
  await father.open(pages.list, { type: 1, menuId: 2158 })
  await father.tap('周五去博物馆')
  const [first, second, phone] = [0, 1, 2].map(place => father.top.getByPlaceholder('请输入').nth(place))
  await expect(first!).toHaveValue(typed)
  await expect(second!).toHaveValue('爷爷')
  await phone!.fill('00123456789012345678901')
  await father.tap('雨衣')
  await father.tap('晕车药')
  await addVideo(father, '问候.mp4')
  await expect(father.top.getByRole('button', { name: '问候.mp4', exact: true })).toBeVisible()
  await father.tap('提交')
  await father.shows(pages.list)

  // The other one is reminded, and learns why her answer comes back.
  await teacher.back()
  await teacher.open(pages.list, { type: 1, menuId: 2158 })
  await teacher.tap('周五去博物馆')
  await teacher.sees('(1/37)')
  await teacher.tap('未提交(36)')
  await teacher.tap('一键催交')
  await teacher.toast('一键催交成功')
  await mother.as(people.parentOfTwo)
  await mother.open(messages)
  await mother.tap(mother.top.getByText('周五去博物馆').first())
  await mother.shows(pages.form)
  const answer = mother.top.getByPlaceholder('请输入')
  await answer.first().fill('妈妈')
  await answer.nth(1).fill('138')
  await mother.tap('不去')
  await mother.tap('午餐')
  await addPicture(mother, '空白.png')
  await expect(mother.top.getByRole('button', { name: '空白.png', exact: true })).toBeVisible()
  await mother.tap('提交')
  await mother.toast('提交成功')

  await teacher.open(pages.list, { type: 1, menuId: 2158 })
  await teacher.tap('周五去博物馆')
  await teacher.tap(teacher.top.getByRole('button', { name: /林知夏/ }))
  await teacher.fill('请输入驳回理由', '电话少了几位')
  await teacher.tap('驳回')
  await teacher.sees('已驳回')
  await mother.open(messages)
  await mother.tap(mother.top.getByText('电话少了几位').first())
  await mother.shows(pages.form)
  await expect(answer.first()).toHaveValue('妈妈')
  await answer.nth(1).fill('13800001111')
  await mother.tap('提交')
  await mother.toast('提交成功')

  // Two colleagues' answers: a child of the other class, and a teacher.
  for (const [account, index, words] of [
    [people.teacherAndParent, 1, '沈老师'],
    [people.subjectTeacher, 0, '何老师'],
  ] as const) {
    await mother.as(account, index)
    await mother.open(pages.list, { type: 1, menuId: 2158 })
    await mother.tap('未填写')
    await mother.tap('周五去博物馆')
    await answer.first().fill(words)
    await answer.nth(1).fill('139')
    await mother.tap('去')
    await mother.tap('午餐')
    await addPicture(mother, `${words}.png`)
    await expect(mother.top.getByRole('button', { name: `${words}.png`, exact: true })).toBeVisible()
    await mother.tap('提交')
    await mother.shows(pages.list)
  }

  await teacher.back()
  await teacher.sees('(3/37)')
  await teacher.sees('已提交(3)')
  const rows = teacher.top.getByRole('row')
  await teacher.tap('统计结果')
  await expect(rows.filter({ hasText: '许沐阳' }).first()).toContainText('爷爷')
  await expect(rows.filter({ hasText: '林知夏' }).nth(1)).toContainText('13800001111')
  await teacher.tap('三年级1班')
  await teacher.tap('三年级2班')
  await teacher.sees('(2/2)')
  await expect(rows.filter({ hasText: '顾书瑶' }).first()).toContainText('沈老师')
  await expect(rows.filter({ hasText: '林知夏' })).toHaveCount(0)
  await teacher.tap('导出')
  const table = await exportedTable(teacher)
  for (const text of [
    '爷爷',
    '00123456789012345678901',
    '13800001111',
    '沈老师',
    '何老师',
    '长'.repeat(5000),
  ])
    expect(table).toContain(text)
})
