import { expect } from '@playwright/test'
import type { Student } from '../../school/records/types'
import { School } from '../../school/school'
import { type RollAnswer, sortRoll } from '../../src/features/attendance/roll'
import type { AttendanceCount } from '../../src/features/attendance/counts'
import type { StatisticsAnswer } from '../../src/features/attendance/statistics'
import {
  type CheckRecord,
  type CheckStudent,
  listsOf,
  moved,
  onSickLeave,
  reportOf,
  type Standing,
} from '../../src/features/checks/check-lists'
import { type Client, test } from '../school/client'

const day = '2026-09-08'
const tabs = ['', '已到校', '未签到', '迟到', '请假']

type Case = [name: string, events: string, morning: string, afternoon: string, afterwards: string]

/** Of one child: what becomes of it, and what everybody reads of its morning, its afternoon and its care after school. */
const cases: Case[] = [
  ['there all day', '', '已到校 | 实到', '已到校 | 实到', '到课'],
  ['late by a teacher', '08:10 late', '已到校 迟到 | 实到 迟到', '已到校 | 实到', '到课'],
  ['missing by mistake', '08:00 absent, 08:05 present', '已到校 | 实到', '已到校 | 实到', '到课'],
  ['missing all day', '08:00 absent, 14:10 absent', '未签到 | 缺勤', '未签到 | 缺勤', '缺课'],
  ['away for the morning', '07:00 leave 08:00-12:00', '请假 | 请假', '已到校 | 实到', '到课'],
  ['away until four', '07:00 leave 08:00-16:00', '请假 | 请假', '请假 | 请假', '请假'],
  ['back early', '07:00 leave 07:00-17:30, 07:20 back 07:40', '已到校 | 实到', '已到校 | 实到', '到课'],
  [
    'back early from what was asked for twice, as the parents report by themselves',
    '07:00 leave 07:00-17:30, 07:05 leave 08:00-17:30, 09:30 reports 09:30',
    '已到校 请假 | 实到',
    '已到校 | 实到',
    '到课',
  ],
  [
    'well again before the leave began',
    '07:00 leave 08:00-17:30, 07:20 reports 07:40',
    '已到校 | 实到',
    '已到校 | 实到',
    '到课',
  ],
  [
    'agreed to in the first lesson',
    '06:50 asks 08:00-17:30, 08:05 agreed',
    '请假 | 请假',
    '请假 | 请假',
    '请假',
  ],
  ['here after lunch', '07:00 leave 08:00-17:30, 14:10 present', '请假 | 请假', '已到校 | 实到', '到课'],
  [
    'here all day after all',
    '07:00 leave 07:00-17:30, 08:10 present',
    '已到校 | 实到',
    '已到校 | 实到',
    '到课',
  ],
  ['ill by the check', '08:00 absent, 08:20 check sick', '请假 | 请假', '请假 | 请假', '请假'],
  ['ill, and here after lunch', '08:20 check sick, 14:10 present', '请假 | 请假', '已到校 | 实到', '到课'],
  ['not ill after all', '08:20 check sick, 08:30 check present', '已到校 | 实到', '已到校 | 实到', '到课'],
  [
    'ill by the check, and back early',
    '08:20 check sick, 09:30 reports 09:30',
    '已到校 请假 | 请假',
    '已到校 | 实到',
    '到课',
  ],
  ['the same, after lunch', '08:20 check sick, 12:50 reports 12:50', '请假 | 请假', '已到校 | 实到', '到课'],
  ['ill, as the check finds late', '11:55 check sick', '请假 | 请假', '请假 | 请假', '请假'],
  ['away by the check', '08:20 check personal', '请假 | 请假', '请假 | 请假', '请假'],
  ['missed by the check', '08:20 check absent', '未签到 | 缺勤', '未签到 | 缺勤', '缺课'],
  ['missed at noon', '12:30 check absent', '已到校 | 实到', '未签到 | 缺勤', '缺课'],
  ['at the dentist first', '07:00 leave 08:00-09:00', '已到校 请假 | 实到', '已到校 | 实到', '到课'],
  ['away from the second break on', '10:00 leave 10:30-17:30', '已到校 请假 | 实到', '请假 | 请假', '请假'],
  ['away for the last lesson', '07:00 leave 15:30-17:30', '已到校 | 实到', '已到校 请假 | 实到', '请假'],
]

/** The class teacher reports the check that is due, with this child elsewhere than the school thinks. */
async function report(client: Client, school: School, child: CheckStudent, to: Standing) {
  const { leave, people } = school
  await client.as(people.classTeacher)
  const lists = listsOf((await client.ask<{ data: CheckRecord }>('api-inspect/selToday')).data.data)
  const { id, contents } = leave.model('病假')
  const times = [2, 3].map(role => contents.find(({ fixedFormwork }) => fixedFormwork === role)!.id)
  const leaveResultList = [school.time().slice(0, 16), `${day} 18:00`].map((result, at) => ({
    contentId: times[at]!,
    result,
  }))
  const next =
    to === 'sick' ? onSickLeave(lists, [child], { modelId: id, leaveResultList }) : moved(lists, [child], to)
  const fields = Object.entries(reportOf(next)).flatMap(([name, value]) => (value ? [[name, value]] : []))
  expect(await client.ask('api-inspect/submitToday', new URLSearchParams(fields))).toMatchObject({ code: 1 })
}

test('roll, check, statistics and parents are told the same of each half day', async ({ server, client }) => {
  for (const [name, events, morning, afternoon, afterwards] of cases) {
    let time = '07:00'
    const school = (server.school = new School({ now: () => new Date(`${day}T${time}`), print: () => {} }))
    const [parent] = school.people.parentOfOne.identities()
    const child = school.directory.student(parent!.id)!
    for (const event of events.split(', ').filter(Boolean)) {
      const [when, what, span = ''] = event.split(' ') as [string, string, string?]
      time = when
      const [startTime, endTime] = span.split('-').map(moment => `${day} ${moment}`)
      const agree = ([request] = school.leave.commits) =>
        school.leaveDecisions.decide(school.leave, request!, request!.one[0]!, { status: 1 })
      if (what === 'leave' || what === 'asks') {
        school.leave.file({ by: parent!, form: '事假', matter: '有事', startTime, endTime })
        if (what === 'leave') agree()
      } else if (what === 'agreed') agree()
      else if (what === 'back' || what === 'reports') {
        const reportOf = what === 'back' ? school.leave.commits[0] : undefined
        school.leave.file({ by: parent!, form: '返校报备', startTime, reportOf })
        agree()
      } else if (what === 'check') await report(client, school, child, span as Standing)
      else school.roll.mark(child, day, when < '12' ? 1 : 2, what as 'late')
    }

    for (const [at, moment] of ['11:00', '15:00'].entries()) {
      time = moment
      const status = String(at + 1)
      const count = async (unit: Record<string, string>) => {
        const fields = { start_time: day, end_time: day, status, ...unit }
        return (await client.ask<StatisticsAnswer>('api-attendance/getAttendanceCount', fields)).data
      }
      const isChild = ({ studentId }: { studentId: unknown }) => studentId === child.studentId
      const classId = String(child.classId)

      await client.as(school.people.classTeacher)
      const asked = { id: classId, signTime: day, status }
      const roll = await client.ask<RollAnswer>('api-attendance/getStudentAttendance', asked)
      const stands = sortRoll(roll.data, (at + 1) as 1 | 2).map(rows => rows.some(isChild))
      const check = (await client.ask<{ data: CheckRecord }>('api-inspect/selToday')).data.data
      const listed = (students: CheckStudent[] | null | undefined) => students?.some(isChild)
      const inCheck = [
        listed(check.studentRealisticToList) && '实到',
        listed(check.studentBeLateList) && '迟到',
        check.studentLeaveList!.some(({ modelList }) => listed(modelList)) && '请假',
        listed(check.studentIsList) && '缺勤',
      ]
      const told = [tabs.filter((_, tab) => tab && stands[tab]), inCheck.filter(Boolean)]
      expect(told.map(words => words.join(' ')).join(' | '), `${name}, ${moment}`).toBe(
        [morning, afternoon][at],
      )

      const ofClass = await count({ type: '1', id: classId })
      const row = ofClass.DataDetail!.find(({ id }) => id === child.studentId)!
      const sums = (one: AttendanceCount) => [
        one.shouldPeopleNum,
        one.arrivePeopleNum,
        one.latePeopleNum,
        one.leavePeopleNum,
        one.lackPeopleNum,
      ]
      const has = (tab: string) => Number(stands[tabs.indexOf(tab)])
      const figures = [1, has('已到校'), has('迟到'), has('请假'), has('未签到')]
      expect(sums(row), `${name}, ${moment}`).toEqual(figures)
      const total = (rows: AttendanceCount[]) =>
        rows.map(sums).reduce((all, each) => all.map((sum, place) => sum! + each[place]!))
      expect(total(ofClass.DataDetail!)).toEqual(sums(ofClass.CountData![0]!))

      await client.as(school.people.parentOfOne)
      const own = await count({ type: '0', id: String(child.studentId) })
      expect(sums(own.CountData![0]!), `${name}, ${moment}, to the parents`).toEqual(figures)

      await client.as(school.people.head)
      const whole = await count({ type: '3', id: String(child.schoolId) })
      expect(total(whole.DataDetail!)).toEqual(sums(whole.CountData![0]!))
      const grade = whole.DataDetail!.find(({ gradeNum }) => gradeNum === child.gradeNum)!
      const classes = await count({ type: '2', id: String(child.gradeNum) })
      expect(total(classes.DataDetail!)).toEqual(sums(grade))
      expect(classes.DataDetail!.find(({ id }) => id === child.classId)).toMatchObject(
        Object.fromEntries(Object.entries(ofClass.CountData![0]!).filter(([key]) => key.endsWith('Num'))),
      )
    }

    time = '16:22'
    await client.as(school.people.classTeacher)
    const lesson = school.care.lessons.find(one => one.day === day && one.course.name === '三年级晚托班')!
    const care = await client.ask<{ studentList: { studentId: number; status: number }[] }>(
      'api-trusteeship/selPostRegistration',
      { id: String(lesson.id) },
    )
    const { status } = care.data.studentList.find(({ studentId }) => studentId === child.studentId)!
    expect(['到课', '请假', '缺课'][status], name).toBe(afterwards)
  }
})

test('whoever tries the checks on a Sunday finds at noon who was missing in the morning', async ({
  server,
  client,
}) => {
  let now = '2026-09-06T08:20'
  const school = (server.school = new School({ now: () => new Date(now), print: () => {} }))
  const { studentId, userName } = school.directory.studentsIn(school.classes.grade3class1)[0]!
  await report(client, school, { studentId, userName }, 'absent')
  now = '2026-09-06T12:30'
  const { data } = await client.ask<{ data: CheckRecord }>('api-inspect/selToday')
  expect(data.data.studentIsList).toEqual([{ studentId, userName }])
})

test('who has asked for the afternoon off, or was seen by the teacher alone, is where the roll will have them', async ({
  server,
  client,
}) => {
  const thursday = '2026-09-10'
  let now = `${thursday}T08:40`
  const school = (server.school = new School({ now: () => new Date(now), print: () => {} }))
  const stateOf = (student: Student, half: 1 | 2) => school.roll.of(student, thursday, half).state
  const students = school.directory.studentsIn(school.classes.grade3class1)
  const unseen = students.find(student => stateOf(student, 1) === 'absent')!
  const [parent] = school.people.parentOfOne.identities()
  const leaving = school.directory.student(parent!.id)!
  for (const student of [unseen, leaving]) school.roll.mark(student, thursday, 1, 'present')
  now = `${thursday}T10:30`
  school.leave.file({ by: parent!, startTime: `${thursday} 13:00`, endTime: `${thursday} 17:30` })
  now = `${thursday}T13:45`
  await client.as(school.people.classTeacher)
  const { data } = await client.ask<{ data: CheckRecord }>('api-inspect/selToday')
  const missing = data.data.studentIsList!.map(({ studentId }) => studentId)
  expect(missing).toEqual([parent!.id])
  now = `${thursday}T14:50`
  expect(
    students.filter(student => stateOf(student, 2) === 'absent').map(({ studentId }) => studentId),
  ).toEqual(missing)
})

test('before work begins, nobody is expected who may still come', async ({ server, client }) => {
  const school = (server.school = new School({ now: () => new Date(`${day}T07:20`), print: () => {} }))
  await client.as(school.people.head)
  const { data } = await client.ask<{ signAllTeacherAttendanceBeans: Record<string, number>[] }>(
    'api-attendance/getTchAttendanceList',
    { start_time: day, end_time: day },
  )
  const { shouldArrive, arrivePeople, attendanceRate, num } = data.signAllTeacherAttendanceBeans[0]!
  expect(arrivePeople).toBeLessThan(num!)
  expect([shouldArrive, attendanceRate]).toEqual([arrivePeople, 100])
})
