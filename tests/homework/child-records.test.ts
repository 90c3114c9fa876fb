import { expect, test } from '../fixtures'
import { pages } from './pages'

test('a family reads how its child does, by state, subject and period', async ({ app, school }) => {
  const { grade3class1 } = school.classes
  const ledger = school.homeworkLedger
  const today = ledger.write({
    class: grade3class1,
    day: school.today(),
    time: school.time(),
    subject: '科学',
    title: '观察月亮',
    students: school.directory.studentsIn(grade3class1),
  })
  for (const entry of ledger.entriesOf(today))
    ledger.mark(today, entry, { status: 6, level: ledger.levels[0] })
  await app.as(school.people.parentOfTwo)
  await app.open(pages.childEvaluation)
  await app.tap('已提交')
  await expect(app.top.locator('.record')).toHaveCount(15)
  await app.top.getByText('加载更多').scrollIntoViewIfNeeded()
  await expect(app.top.locator('.record')).not.toHaveCount(15)

  await app.tap('统计')
  await app.tap('本学期')
  const science = app.top.locator('.counter-card', { hasText: '科学' })
  await expect(science).toContainText(/0次\s*未提交\s*0次\s*已提交\s*1次\s*补交\s*7分\s*积分/)
  await app.tap(science.getByText('补交'))
  await app.shows(pages.childSubject)
  await app.sees('补交明细')
  await expect(app.top.locator('article')).toHaveText(/观察月亮/)
  await app.back()
  await app.tap(science.getByText('积分'))
  await app.sees('本学期汇总')
  await app.sees('7分')
  await app.sees('(+7分)')
  await app.back()

  // The period is chosen for both tabs: what stands under it belongs to it.
  await app.tap('排名')
  await expect(app.top.locator('.ranked')).toHaveCount(10)
  await app.tap('本周')
  await app.tap('统计')
  await expect
    .poll(() => school.calls('api-homeworkCount/selParentStatistics').at(-1)?.fields.isType)
    .toBe('2')
})

test('nobody reads about another child, whatever the address says', async ({ app, school }) => {
  const { grade3class1, grade3class2 } = school.classes
  const [record] = school.homeworkLedger.recordsOf(grade3class1.classId)
  const [foreign] = school.directory.studentsIn(grade3class2)
  const [, , classmate] = school.directory.studentsIn(grade3class1)
  await app.as(school.people.parentOfTwo)
  await app.open(pages.childRecord, { workId: record!.id, subject: '数学', studentId: classmate!.studentId })
  await app.sees('只能查看自己孩子的作业评价')
  await app.open(pages.points, { studentId: foreign!.studentId, subject: '数学', countTypeSelIndex: 4 })
  await app.toast('只能查看自己孩子的作业评价')
  await app.open(pages.record, { id: record!.id })
  await app.sees('只有老师可以查看')
  // The sister's brother is in another class: the service says where to read about him.
  const [, brother] = school.people.parentOfTwo.identities()
  await app.open(pages.points, { studentId: brother!.id, subject: '语文', countTypeSelIndex: 4 })
  await app.toast(/请先切换到/)
})
