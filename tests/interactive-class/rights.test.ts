/*
 * Asks the star interfaces directly, without any page, under different accounts and compares the
 * answer with a table of who may read what. Families are held to their own child and teachers to
 * their classes, even when the request names somebody else.
 */
import { expect } from '@playwright/test'
import { test } from '../school/client'

test('nobody reads the stars of others, whatever the phone sends', async ({ server, client }) => {
  const { people, interactiveClass, classes } = server.school
  const course = interactiveClass.courses.find(one => one.class === classes.grade3class1)!
  const range = { startTime: '2020-01-01', endTime: '2030-01-01', courseId: String(course.id) }
  const cases: [who: keyof typeof people, path: string, fields: Record<string, string>, allowed: boolean][] =
    [
      ['parentOfOne', 'score/studentScoreInfo', { studentId: '20003' }, true],
      ['parentOfOne', 'score/studentScoreInfo', { studentId: '20001' }, false],
      ['parentOfOne', 'score/groupScoreList', { studentId: '20001' }, false],
      ['parentOfOne', 'score/classCourseScoreInfo', { classId: '331' }, false],
      ['classTeacher', 'score/personalScoreList', { studentId: '20001' }, true],
      ['classTeacher', 'score/classCourseScoreInfo', { classId: '332' }, false],
      ['gradeLeader', 'score/classCourseScoreInfo', { classId: '331' }, true],
      ['kindergartenTeacher', 'course/list', { classId: '331' }, false],
    ]
  for (const [who, path, fields, allowed] of cases) {
    // The client is shared by all cases, so the account must be changed before each request.
    await client.as(people[who])
    const { code, msg } = await client.ask(`hdkt/${path}`, { ...range, ...fields })
    // The expected `code` is 1 for an allowed request and 0 for a refused one; the message names
    // the failing case.
    expect(code, `${who} ${path} ${JSON.stringify(fields)}: ${msg}`).toBe(Number(allowed))
  }
})
