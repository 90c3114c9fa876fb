import { expect, test } from '../fixtures'
import { sit } from './exam'

const folder = 'pages_study/Resultsview/teacher'
const students = 'api-grade/studentsExamScore'

test('the tabs of a class follow how its exam was graded, and lead to the students of each', async ({
  app,
  school,
}) => {
  const papers = { 语文: [100, 90, 50], 数学: [100, 70, 30] } as const
  const points = sit(school, { papers: { 语文: [...papers.语文], 数学: [...papers.数学] } })
  const single = sit(school, { title: '口算', papers: { 数学: [100, 90] } })
  const levels = sit(school, { title: '等级', grading: 0, papers: { 语文: [100, 90, 50], 数学: [100, 90] } })
  const tabs = app.top.getByRole('tab')
  const asked = async () => {
    await app.tap('查看详情')
    await app.shows(`${folder}/studentlist`)
    await app.settles()
    await app.back()
    return school.calls(students).at(-1)!.fields
  }
  await app.as(school.people.classTeacher)

  await app.open(`${folder}/teastydyanalysis`, { examId: points.id, scoreBased: 1 })
  await expect(tabs).toHaveText(['总分', '语文', '数学'])
  const tiles = app.top.locator('.counter')
  // Nobody was excellent, and the first place is a figure like any other.
  await expect(tiles.first()).toHaveText('50%及格率')
  await expect(tiles.filter({ hasText: '优秀率' })).toHaveCount(0)
  await app.sees('2024年第一学期各段考试班级平均分等级变化')
  expect(await asked()).toEqual({ examId: String(points.id) })
  await app.tap(tabs.nth(2))
  await expect(app.top.locator('.score-card')).toHaveText(/平均分50分/)
  await app.sees('2024年第一学期数学各段考试班级平均分等级变化')
  expect(await asked()).toEqual({ examId: String(points.id), subjectId: '2' })

  await app.open(`${folder}/teastydyanalysis`, { examId: single.id, scoreBased: 1 })
  await expect(tabs).toHaveText(['数学'])
  await expect(app.top.locator('.score-card')).toHaveText(/平均分90分/)
  expect(await asked()).toMatchObject({ subjectId: '2' })

  await app.open(`${folder}/teastydyanalysis`, { examId: levels.id, scoreBased: 0 })
  await expect(tabs).toHaveText(['语文', '数学'])
  await expect(tiles).toHaveText(['1A', '0B', '1C', '0D', '0E'])
  await app.sees('班级星级总体情况')
  expect(await asked()).toMatchObject({ subjectId: '1' })
})

test('a search finds exams by their title, and new ones come all', async ({ app, school }) => {
  sit(school, { title: '期末模拟', papers: { 语文: [100, 90] } })
  await app.as(school.people.classTeacher)
  await app.open(`${folder}/teacherResultlist`)
  const cards = app.top.locator('.card')
  const all = school.results.exams.filter(exam => exam.class === school.classes.grade3class1).length
  await expect(cards).toHaveCount(all)
  expect(school.calls('api-grade/tExamList').at(-1)!.fields).toEqual({ gradeNum: '3', classNum: '1' })
  await app.fill('请输入考试统称', '期末')
  await expect(cards).toHaveCount(1)
  await app.fill('请输入考试统称', '没有这个')
  await app.toast('没有数据')
  await expect(cards).toHaveCount(0)
  await app.fill('请输入考试统称', '')
  await expect(cards).toHaveCount(all)
})
