import { expect } from '@playwright/test'
import { test } from '../school/client'
import { sit } from './exam'

test('nobody reads the results of others, whatever the phone sends', async ({ server, client }) => {
  const { people } = server.school
  const exam = sit(server.school, { papers: { 语文: [100, 90, 80] } })
  const examId = String(exam.id)
  const examDetailId = String(exam.papers[0]!.detailId)
  const cases: [who: keyof typeof people, path: string, fields: Record<string, string>, allowed: boolean][] =
    [
      ['parentOfTwo', 'gradeList', { studentId: '20001' }, true],
      ['parentOfTwo', 'gradeList', { studentId: '20003' }, false],
      ['parentOfOne', 'totalGradeInfo', { examId, studentId: '20001' }, false],
      ['parentOfOne', 'subjectGradeInfo', { examId, studentId: '20001', subjectId: '1' }, false],
      ['parentOfOne', 'tTotalGradeInfo', { examId, studentName: '林知夏' }, false],
      ['parentOfOne', 'studentsExamScore', { examId }, false],
      ['parentOfOne', 'subjectExamGradeAnalysis', { examDetailId }, false],
      ['classTeacher', 'examGradeAnalysis', { examId }, true],
      ['gradeLeader', 'examGradeAnalysis', { examId }, true],
      ['kindergartenTeacher', 'examGradeAnalysis', { examId }, false],
      // A teacher of 一年级 who has a child in the other class.
      ['teacherAndParent', 'tTotalGradeInfo', { examId, studentName: '林知夏' }, false],
    ]
  for (const [who, path, fields, allowed] of cases) {
    await client.as(people[who])
    const { code, msg } = await client.ask(`api-grade/${path}`, fields)
    expect(code, `${who} ${path} ${JSON.stringify(fields)}: ${msg}`).toBe(Number(allowed))
  }
  await client.as(people.parentOfOne)
  expect((await client.ask('api-grade/tExamList')).data).toEqual([])
})
