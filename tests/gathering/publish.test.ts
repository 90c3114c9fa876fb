import { expect, test } from '@playwright/test'
import { School } from '../../school/school'
import {
  chipsOf,
  endAfter,
  loopDayOf,
  problemOfStart,
  problemOfWindowEnd,
  problemOfWindowStart,
} from '../../src/features/gathering/publish-times'

const weekdays = {
  monday: '2026-09-07',
  tuesday: '2026-09-08',
  wednesday: '2026-09-09',
  thursday: '2026-09-10',
}

/** A school in which the time is what the test says, and its class teacher at the phone. */
function schoolAt(start: string) {
  let now = new Date(`${start}:00`)
  const school = new School({ now: () => now, print: () => {} })
  const [teacher] = school.people.classTeacher.identities()
  const accttoken = school.sessions.start(school.people.classTeacher).acctToken
  return {
    school,
    pass(time: string) {
      now = new Date(`${time}:00`)
      school.lookAtClock()
    },
    ask: (path: string, fields: Record<string, unknown>) =>
      school.answer({ path, entries: Object.entries(fields), headers: { accttoken, token: teacher!.token } }),
  }
}

const form = (school: School) => ({
  name: '每日体温',
  description: '',
  type: 1,
  endDateTime: '2026-09-07 23:59:00',
  loop: 1,
  loopDay: '1,3',
  startTime: '08:00:00',
  endTime: '2026-09-07 18:00:00',
  toClassIds: [school.classes.grade3class1.classId],
  contents: [{ number: 1, title: '体温', type: 2, required: 1 }],
})

test('a form comes out on its days, closes with its window and stops with its master', async () => {
  const { monday, tuesday, wednesday, thursday } = weekdays
  const { school, pass, ask } = schoolAt(`${monday} 07:00`)
  const { data: today } = await ask('api-infoGather/term/addTerm', form(school))
  const { id } = school.terms.terms.find(term => term.id === today)!.master!
  const days = () =>
    school.terms.terms
      .filter(({ master }) => master?.id === id)
      .map(term => [term.startDateTime.slice(0, 10), school.terms.statusOf(term)])
      .reverse()
  expect(days()).toEqual([[monday, 0]])
  pass(`${monday} 08:00`)
  expect(days()).toEqual([[monday, 1]])
  pass(`${monday} 18:00`)
  pass(`${tuesday} 09:00`)
  expect(days()).toEqual([[monday, 2]])
  pass(`${wednesday} 09:00`)
  expect(days()).toEqual([
    [monday, 2],
    [wednesday, 1],
  ])

  // Other days from now on; what is out there stays.
  await ask('api-infoGather/term/modify', { id, ...form(school), loopDay: 4 })
  pass(`${thursday} 09:00`)
  expect(days().map(([day]) => day)).toEqual([monday, wednesday, thursday])
  await ask('api-infoGather/term/stopModuleTerm', { id })
  pass('2026-09-17 09:00')
  expect(days()).toHaveLength(3)
})

test('a form that repeats goes on without those who have left, and not for nobody', async () => {
  const { school, pass, ask } = schoolAt(`${weekdays.monday} 07:00`)
  const { directory, classes, terms } = school
  const [leaver, mover, stayer] = directory.studentsIn(classes.grade3class1).slice(5)
  const daily = { ...form(school), loopDay: '0', toClassIds: null }
  const keys = (...children: (typeof leaver)[]) => children.map(child => `S${child!.studentId}`)
  for (const toStudentIds of [keys(leaver, mover, stayer), keys(leaver)])
    await ask('api-infoGather/term/addTerm', { ...daily, toStudentIds })

  directory.release(leaver!)
  mover!.classId = classes.grade1class1.classId
  pass(`${weekdays.tuesday} 09:00`)
  const ofToday = terms.terms.filter(term => term.master && terms.statusOf(term) === 1)
  expect(ofToday.map(({ recipients }) => recipients.map(({ id }) => id))).toEqual([[stayer!.studentId]])

  // The editor sends back whom it was given.
  const { id } = ofToday[0]!.master!
  const { data } = await ask('api-infoGather/term/termInfo', { termId: id })
  const { toStudentIds } = data as { toStudentIds: string[] }
  expect(await ask('api-infoGather/term/modify', { ...daily, id, toStudentIds })).toMatchObject({ code: 1 })
})

test('the fill window of a form that begins later is that of its first day', async () => {
  const { school, pass, ask } = schoolAt('2026-09-02 10:00')
  const { monday } = weekdays
  await ask('api-infoGather/term/addTerm', { ...form(school), startDateTime: `${monday} 08:00:00` })
  const states = ['09:00', '18:00'].map(time => {
    pass(`${monday} ${time}`)
    return school.terms.statusOf(school.terms.terms.find(({ master }) => master)!)
  })
  expect(states).toEqual([1, 2])
})

test('whoever still owes an answer is asked again when a deadline is put off', async () => {
  const { school, pass, ask } = schoolAt('2026-09-07 08:00')
  const { data: id } = await ask('api-infoGather/term/addTerm', {
    ...form(school),
    loop: 0,
    endDateTime: '2026-09-07 12:00:00',
  })
  const [parent] = school.people.parentOfOne.identities()
  const isAsked = () => school.todos.of(parent!).some(item => item.id === id)
  expect(isAsked()).toBe(true)
  pass('2026-09-07 12:00')
  expect(isAsked()).toBe(false)
  await ask('api-infoGather/term/update', { id, ...form(school), endDateTime: '2026-09-08 12:00:00' })
  expect(isAsked()).toBe(true)
})

test('nobody publishes beyond their own classes, or what is over already', async () => {
  const { school, ask } = schoolAt('2026-09-07 08:00')
  const { grade1class1, grade3class1 } = school.classes
  const stranger = school.directory.studentsIn(grade1class1)[0]!.studentId
  const refused = [
    { toClassIds: [grade1class1.classId] },
    { toGradeNums: [grade3class1.gradeNum] },
    { toClassIds: null, toStudentIds: [`S${stranger}`] },
    { toClassIds: null },
    { endDateTime: '2026-09-07 07:59:00' },
  ]
  for (const wrong of refused) {
    const answer = await ask('api-infoGather/term/addTerm', { ...form(school), loop: 0, ...wrong })
    expect(answer.code, JSON.stringify(wrong)).toBe(0)
  }
})

test('times are refused as soon as they make no sense together', () => {
  const now = '2026-09-07 10:00:20'
  const [tooEarly, tooLate] = ['发布时间不能小于当前时间', '发布时间不能大于截止时间']
  const [startAfterEnd, endBeforeStart] = ['开始时间不能大于结束时间', '结束时间不能少于开始时间']
  const deadline = '2026-09-07 10:30'
  const cases = [
    [problemOfStart('2026-09-07 09:59:00:00', deadline, now), tooEarly],
    [problemOfStart('2026-09-07 10:00:00:00', deadline, now), undefined],
    [problemOfStart('2026-09-07 10:29:00:00', deadline, now), undefined],
    [problemOfStart('2026-09-07 10:30:00:00', deadline, now), tooLate],
    [problemOfWindowStart('18:00', '2026-09-07 18:00', now), undefined],
    [problemOfWindowStart('18:01', '2026-09-07 18:00', now), startAfterEnd],
    [problemOfWindowStart('18:01', '2026-09-08 18:00', now), undefined],
    [problemOfWindowStart('08:00', '2026-09-06 18:00', now), false],
    [problemOfWindowEnd('2026-09-07 18:00', '18:00', now), endBeforeStart],
    [problemOfWindowEnd('2026-09-07 18:01', '18:00', now), undefined],
    [problemOfWindowEnd('2026-09-08 08:00', '18:00', now), undefined],
    [problemOfWindowEnd('2026-09-06 23:00', '18:00', now), endBeforeStart],
    [endAfter(2, '2026-09-08 08:15', now), '2026-09-09 08:15'],
    [endAfter(7, null, now), '2026-09-14 10:00'],
  ]
  expect(cases.map(([given]) => given)).toEqual(cases.map(([, expected]) => expected))
})

test('the days of a repetition travel as the service knows them', () => {
  expect([loopDayOf([2, 0]), loopDayOf([4]), loopDayOf([])]).toEqual(['1,3', 5, null])
  expect([chipsOf('0'), chipsOf('3'), chipsOf('1,3,5')]).toEqual([undefined, [2], [0, 2, 4]])
})
