import { expect } from '@playwright/test'
import { test } from '../school/client'

const week = { start_time: '2026-09-07', end_time: '2026-09-13', status: '3' }
const late = { startTime: '2026-09-07', endTime: '2026-09-13', type: '3' }

test('nobody reads or changes the attendance of others, whatever the phone sends', async ({
  server,
  client,
}) => {
  const { people } = server.school
  const grade1child = people.parentOfTwo.identities()[1]!
  for (const student of server.school.directory.studentsIn({ classId: 332 })) student.classId = 331
  const cases: [who: keyof typeof people, path: string, fields: Record<string, string>, allowed: boolean][] =
    [
      ['classTeacher', 'getStudentAttendance', { id: '331', signTime: '2026-09-08', status: '1' }, true],
      ['classTeacher', 'getStudentAttendance', { id: '311', signTime: '2026-09-08', status: '1' }, false],
      ['parentOfOne', 'getStudentAttendance', { id: '331', signTime: '2026-09-08', status: '1' }, false],
      ['parentOfOne', 'updateStatus', { ids: '2000320260101', status: '1', state: '1' }, false],
      ['classTeacher', 'updateStatus', { ids: `${grade1child.id}20260101`, status: '1', state: '1' }, false],
      ['classTeacher', 'getAttendanceCount', { ...week, type: '1', id: '331' }, true],
      ['classTeacher', 'getAttendanceCount', { ...week, type: '2', id: '3' }, false],
      ['gradeLeader', 'getAttendanceCount', { ...week, type: '2', id: '3' }, true],
      ['gradeLeader', 'getAttendanceCount', { ...week, type: '3', id: '101' }, false],
      // Nobody is in the class yet.
      ['gradeLeader', 'getAttendanceCount', { ...week, type: '1', id: '332' }, true],
      ['parentOfOne', 'getAttendanceCount', { ...week, type: '0', id: '20003' }, true],
      ['parentOfOne', 'getAttendanceCount', { ...week, type: '0', id: '20001' }, false],
      ['parentOfOne', 'attendanceDetail', { ...week, state: '4', type: '1', id: '331' }, false],
      [
        'gradeLeader',
        'selectWeekClassCount',
        { startTime: '2026-09-07', endTime: '2026-09-13', gradeNum: '1' },
        false,
      ],
      ['parentOfOne', 'lateDetailList', { ...late, studentId: '20003' }, true],
      ['parentOfOne', 'lateDetailList', { ...late, studentId: '20001' }, false],
      ['parentOfOne', 'getStudentLeaveDesc', { signTime: '2026-09-08', studentId: '20001' }, false],
      ['classTeacher', 'getDayPersonalCount', { signTime: '2026-09-08', classId: '311', status: '1' }, false],
      ['classTeacher', 'getTchAttendanceDetailByPerson', { ...week, personCode: 'T1003' }, false],
      ['head', 'getTchAttendanceList', week, true],
      ['gradeLeader', 'getTchAttendanceList', week, false],
    ]
  for (const [who, path, fields, allowed] of cases) {
    await client.as(people[who])
    const { code, msg } = await client.ask(`api-attendance/${path}`, fields)
    expect(code, `${who} ${path} ${JSON.stringify(fields)}: ${msg}`).toBe(Number(allowed))
  }
})
