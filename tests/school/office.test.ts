import { expect, test } from '@playwright/test'
import { School } from '../../school/school'

test('what is due is done once, and what is daily comes back each day', () => {
  let now = '2026-09-01 07:00:00'
  const school = new School({ now: () => new Date(now.replace(' ', 'T')), print: () => {} })
  const done: string[] = []
  school.at('2026-09-02 08:00:00', () => done.push('once'))
  school.daily('07:00', () => done.push('at seven'))
  school.daily('21:30', () => done.push('at night'))

  for (const [time, expected] of [
    ['2026-09-01 07:00:01', []],
    ['2026-09-01 21:30:00', ['at night']],
    ['2026-09-02 08:00:00', ['at seven', 'once']],
    // A school that has slept for days does not catch up on each of them.
    ['2026-09-05 22:00:00', ['at night', 'at seven']],
    ['2026-09-06 07:30:00', ['at seven']],
  ] as const) {
    now = time
    school.lookAtClock()
    expect(done.splice(0), time).toEqual(expected)
  }
})

test('an appointment that fails is told, and keeps nobody from the next', () => {
  const school = new School({ print: () => {} })
  const told: unknown[][] = []
  const { error } = console
  console.error = (...said) => told.push(said)
  const done: string[] = []
  const failure = new Error('No form for today')
  school.at('2020-01-01 08:00:00', () => {
    throw failure
  })
  school.at('2020-01-01 08:00:01', () => done.push('the next'))
  try {
    school.lookAtClock()
  } finally {
    console.error = error
  }
  expect(done).toEqual(['the next'])
  expect(told).toEqual([['2020-01-01 08:00:00', failure]])
})

test('somebody is away from the first to the last minute of a leave, once all have agreed', () => {
  const { people, leave, staffLeave, leaveDecisions, leaveRecords } = new School({ print: () => {} })
  const times = { startTime: '2030-05-06 08:00', endTime: '2030-05-07 12:00' }
  const [teacher] = people.classTeacher.identities()
  const [leader] = people.gradeLeader.identities()
  const [head] = people.head.identities()
  const [parent] = people.parentOfTwo.identities()

  const own = staffLeave.file({ by: teacher!, form: '事假', ...times })
  leaveDecisions.decide(staffLeave, own, leader!, { status: 1 })
  expect(leaveRecords.ofStaff(teacher!.id, '2030-05-06')).toBeUndefined()
  leaveDecisions.decide(staffLeave, own, head!, { status: 1 })
  expect(leaveRecords.ofStaff(teacher!.id, '2030-05-06')).toBe(own)

  const child = leave.file({ by: parent!, ...times })
  leaveDecisions.decide(leave, child, teacher!, { status: 1 })
  for (const [when, away] of [
    ['2030-05-05', false],
    ['2030-05-06 07:59', false],
    ['2030-05-06', true],
    ['2030-05-07 12:00', true],
    ['2030-05-07 12:01', false],
  ] as const) {
    expect(leaveRecords.ofStudent(parent!.id, when) === child, when).toBe(away)
  }
})
