import { termOf } from '../../src/features/results/grading'
import { percentOf, wholePercentOf } from '../../src/features/results/study'
import { expect, test } from '../fixtures'
import { sit } from './exam'

const folder = 'pages_study/Resultsview'

test('one exam reads the same at home, for the class teacher and for who leads the grade', async ({
  app,
  school,
}) => {
  const { people } = school
  sit(school, {
    tellsPlace: true,
    papers: { 语文: [100, 90, 100, 80, 100], 数学: [100, 60, undefined, 50, 100] },
  })
  const card = (title: string) => app.top.locator('.card', { hasText: title })

  await test.step('who missed a paper counts in no average, and has no total to be compared', async () => {
    await app.as(people.parentOfOne)
    await app.open(`${folder}/Resultlist`)
    await expect(card('期中考试').getByRole('listitem')).toHaveText(['语文：100分', '数学：缺考'])
  })

  await app.as(people.parentOfTwo)
  await app.open(`${folder}/Resultlist`)
  await expect(card('期中考试').getByRole('listitem')).toHaveText(['语文：90分', '数学：60分', '班级排名：2'])
  await app.tap(card('期中考试').getByText('查看详情'))
  await expect(app.top.locator('.score-card')).toHaveText(/总分分数150班平均分160分班中位分150分/)

  await app.as(people.classTeacher)
  await app.open(`${folder}/teacher/teacherResultlist`)
  await expect(card('期中考试')).toContainText('平均分：160分中位分：150分')

  await app.as(people.gradeLeader)
  await app.open(`${folder}/teacher/teacherResultlist`)
  await app.fill('请输入考试统称', '期中考')
  await expect(app.top.locator('.card')).toHaveCount(1)
  await app.tap('查看详情')
  await expect(app.top.locator('.score-card')).toHaveText(/平均分160分中位分150分/)
  await app.tap('查看详情')
  await expect(app.top.getByRole('button', { name: /^许沐阳/ })).toHaveText('许沐阳--')
  await app.tap('林知夏')
  await expect(app.top.locator('.score-card')).toHaveText(/总分分数150班平均分160分/)
})

test('levels, stars and points each read as what they are', async ({ app, school }) => {
  sit(school, { title: '等级考试', grading: 0, papers: { 语文: [100, 85], 数学: [100, 45] } })
  sit(school, { title: '星级考试', grading: 2, papers: { 劳动: [5, 4], 美术: [3, 2], 科学: [5, 5] } })
  await app.as(school.people.parentOfTwo)
  await app.open(`${folder}/Resultlist`)
  const card = (title: string) => app.top.locator('.card', { hasText: title })
  await expect(card('等级考试').getByRole('listitem')).toHaveText(['语文：A级', '数学：C级'])
  await expect(card('星级考试').getByRole('listitem')).toHaveText(['劳动：4星', '美术：2星', '科学：5星'])

  await app.tap(card('等级考试').getByText('查看详情'))
  await expect(app.top.locator('.score-card')).toHaveText('总分等级B')
  await app.sees('等级 A')
  await expect(app.top.getByRole('heading', { name: '各科成绩占比' })).toHaveCount(0)
  await app.back()

  await app.tap(card('星级考试').getByText('查看详情'))
  await expect(app.top.locator('.score-card')).toHaveText(/总分星级11班平均星11星/)
  await app.sees('星数 2')
  await expect(app.top.getByRole('img', { name: '劳动 80，美术 66，科学 100' })).toBeVisible()
  await expect(app.top.getByRole('img', { name: '劳动 4，美术 2，科学 5' })).toBeVisible()
})

test('a subject shows its term, its place in the class, and nothing of another one', async ({
  app,
  school,
}) => {
  const papers = { 语文: [100, 80, 61, 70, 15], 数学: [100, 29, 50] } as const
  for (const day of ['09-07', '09-14', '09-21'])
    sit(school, { title: '小测', createTime: `2023-${day} 16:30`, papers: { 数学: [100, 50] } })
  sit(school, { title: '九月', createTime: '2023-09-28 16:30', papers: { 语文: [100, 66], 数学: [100, 0] } })
  const exam = sit(school, { papers: { 语文: [...papers.语文], 数学: [...papers.数学] } })
  exam.papers[0]!.marks.get(exam.students[0]!)!.comment = '书写工整'
  await app.as(school.people.parentOfTwo)
  await app.open(`${folder}/stydyanalysis`, { examId: exam.id, scoreBased: 1 })

  await app.tap(app.top.getByRole('tab', { name: '语文' }))
  await app.sees('评语：书写工整')
  await app.sees('2023年第一学期语文各段考试等级变化')
  await expect(app.top.getByRole('img', { name: '语文，09-28 66，01-16 80' })).toBeVisible()
  await expect(
    app.top.getByRole('img', { name: 'A 人数 1，B 人数 2，C 人数 0，D 人数 0，E 人数 1' }),
  ).toBeVisible()
  await expect(app.top.locator('.level-scale svg')).toHaveAttribute('style', 'left: 77%;')

  await app.tap(app.top.getByRole('tab', { name: '数学' }))
  const course = app.top.getByRole('img', { name: '数学，09-07 50，09-14 50，09-21 50，09-28 0，01-16 29' })
  await expect(course.getByText('01-16')).toBeInViewport({ ratio: 0.9 })

  await app.tap(app.top.getByRole('tab', { name: '语文' }))
  await app.sees('评语：书写工整')
  school.fail('api-grade/subjectGradeInfo', { msg: '成绩整理中' })
  await app.tap(app.top.getByRole('tab', { name: '数学' }))
  await app.toast('成绩整理中')
  await expect(app.top.getByText('评语：书写工整')).toHaveCount(0)
  await app.tap('重新加载')
  await expect(course).toBeVisible()
  await app.tap('*参考教育部门等级划分规则呈现成绩（查看说明）')
  await expect(app.top.getByRole('img', { name: '等级划分说明' })).toBeVisible()
})

test('an answer without history or full marks still shows what there is', async ({ app, school }) => {
  const exam = sit(school, { papers: { 语文: [100, 80] } })
  const answer = { score: { avg: 80, med: 80, studentScore: 80 }, maxScore: 0, history: [], class: null }
  await app.as(school.people.parentOfTwo)
  await app.open(`${folder}/stydyanalysis`, { examId: exam.id, scoreBased: 1 })
  school.fail('api-grade/subjectGradeInfo', { body: JSON.stringify({ code: 1, msg: '', data: answer }) })
  await app.tap(app.top.getByRole('tab', { name: '语文' }))
  await expect(app.top.locator('.score-card')).toContainText('语文分数80')
  await expect(app.top.getByText('各段考试等级变化')).toHaveCount(0)
  await expect(app.top.locator('.level-scale svg')).toHaveCount(0)
})

test('a child who missed the whole exam reads no score, where 0 would be one', async ({ app, school }) => {
  const exam = sit(school, { papers: { 数学: [100, undefined, 70] } })
  await app.as(school.people.parentOfTwo)
  await app.open(`${folder}/stydyanalysis`, { examId: exam.id, scoreBased: 1 })
  await expect(app.top.locator('.score-card')).toHaveText(/总分分数--班平均分70分/)
  await app.sees('这次考试没有成绩')
})

test('shares lose their fraction, never a whole percent; the term follows the month', () => {
  expect([wholePercentOf(45, 60), wholePercentOf(2, 3), wholePercentOf(29, 100)]).toEqual([75, 66, 29])
  expect([percentOf(2, 3), percentOf(5, 0), percentOf(null, 100)]).toEqual([200 / 3, 0, 0])
  const terms = ['2024-01-20', '2024-02-20', '2024-08-30', '2024-09-01'].map(termOf)
  expect(terms).toEqual(['2024年第一学期', '2024年第二学期', '2024年第二学期', '2024年第一学期'])
})
