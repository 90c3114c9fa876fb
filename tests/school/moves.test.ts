import { expect } from '@playwright/test'
import { School } from '../../school/school'
import type { SchoolServer } from '../../school/server'
import { Client, test } from './client'

const monday = '2026-09-07'
const wednesday = '2026-09-09'

/** Whoever is with the others no more may stand at the end of them. */
function inAnyOrder(answer: unknown): unknown {
  const textOf = (value: unknown) => JSON.stringify(value)
  return JSON.parse(textOf(answer), (_key, value) =>
    Array.isArray(value) ? value.sort((a, b) => textOf(a).localeCompare(textOf(b))) : value,
  )
}

/** A school on a Wednesday morning, and the child that changes its class then. */
async function openOnWednesday(server: SchoolServer) {
  let now = `${monday}T07:40:00`
  const school = (server.school = new School({ now: () => new Date(now), print: () => {} }))
  const { people, classes, directory } = school
  const [father] = people.parentOfOne.identities()
  const child = directory.student(father!.id)!
  const ask = async (who: keyof typeof people, path: string, fields: Record<string, string> = {}) => {
    const client = new Client(server)
    await client.as(people[who])
    const { code, msg, data } = await client.ask(path, fields)
    expect(code, `${who} ${path}: ${msg}`).toBe(1)
    return inAnyOrder(data)
  }
  return {
    school,
    child,
    ask,
    turnTo: (time: string) => (now = time),
    move: () =>
      ask('gradeLeader', 'api-student/updateStudent', {
        student_id: String(child.studentId),
        user_name: child.userName,
        rest_id: '1',
        class_id: String(classes.grade3class2.classId),
      }),
  }
}

test('what had happened before a child changed its class stays as it was', async ({ server }) => {
  const { school, child, ask, turnTo, move } = await openOnWednesday(server)
  const { classes, checks } = school
  const { classId } = classes.grade3class1
  const isOfMonday = { start_time: monday, end_time: monday, status: '3' }
  const others = school.directory.studentsIn(classes.grade3class1).filter(one => one !== child)
  await ask('classTeacher', 'api-inspect/submitToday', {
    isStudentIdList: others.map(({ studentId }) => studentId).join(),
    matterStudentIdList: String(child.studentId),
  })

  turnTo(`${wednesday}T10:00:00`)
  const cases: [who: keyof typeof school.people, path: string, fields?: Record<string, string>][] = [
    ['classTeacher', 'api-inspect/selInspectDetail', { id: String(checks.sheets[0]!.id) }],
    [
      'classTeacher',
      'api-attendance/getStudentAttendance',
      { id: `${classId}`, signTime: monday, status: '1' },
    ],
    ['classTeacher', 'api-attendance/getAttendanceCount', { ...isOfMonday, type: '1', id: `${classId}` }],
    ['gradeLeader', 'api-attendance/getAttendanceCount', { ...isOfMonday, type: '2', id: '3' }],
  ]
  const answers = () => Promise.all(cases.map(one => ask(...one)))
  const before = await answers()
  expect(JSON.stringify(before[0])).toContain(child.userName)
  await move()
  for (const [at, after] of (await answers()).entries()) expect(after, cases[at]![1]).toEqual(before[at])
})
