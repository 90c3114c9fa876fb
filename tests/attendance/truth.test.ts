import type { RollEntry } from '../../school/records/roll'
import { School } from '../../school/school'
import { expect, test } from '../fixtures'

const day = '2026-09-08'

/** Each case has a child of its own, and ends at 11:00. */
const cases: [
  name: string,
  events: string,
  state: RollEntry['state'],
  arrival?: string,
  onLeave?: 'on leave',
][] = [
  ['nobody comes', '', 'absent'],
  ['too late', '08:10 comes', 'late', '08:10'],
  ['back to missing before she came', '07:25 present, 07:26 absent, 07:49 comes', 'present', '07:49'],
  ['missing although the gate saw her', '07:40 comes, 08:00 absent', 'absent'],
  [
    'the same, and ill as it turns out',
    '07:40 comes, 08:00 absent, 08:20 leave 08:00',
    'leave',
    undefined,
    'on leave',
  ],
  ['missed by the camera', '08:00 present', 'present'],
  ['ill at home', '07:10 leave 08:00', 'leave', undefined, 'on leave'],
  ['ill at home, after a wrong tick', '07:40 present, 08:20 leave 08:00', 'leave', undefined, 'on leave'],
  ['here in spite of the leave', '07:10 leave 08:00, 07:40 comes', 'present', '07:40', 'on leave'],
  ['the same, and the teacher says so', '07:10 leave 08:00, 07:40 comes, 08:00 present', 'present', '07:40'],
  ['later because of the leave', '07:10 leave 08:00, 09:20 comes', 'present', '09:20', 'on leave'],
  ['leaves after two lessons', '07:37 comes, 10:00 leave 10:30', 'present', '07:37', 'on leave'],
  [
    'the same, seen by the teacher alone',
    '08:00 present, 10:00 leave 10:30',
    'present',
    undefined,
    'on leave',
  ],
]

test('the roll tells what was seen, said and agreed; what was heard last counts', () => {
  let time = '07:00'
  const school = new School({ now: () => new Date(`${day}T${time}`), print: () => {} })
  const { directory, classes, roll, gateRecords, leave } = school
  gateRecords.passages = () => []
  for (const [at, [name, events, state, arrival, onLeave]] of cases.entries()) {
    const child = directory.studentsIn(classes.grade3class1)[at + 4]!
    const [by] = directory.parentsOf({ studentId: child.studentId })
    for (const event of events.split(', ').filter(Boolean)) {
      const [when, what, from] = event.split(' ') as [string, string, string?]
      time = when
      if (what === 'comes') {
        const passage = {
          way: 'in',
          time: `${day} ${when}:00`,
          temperature: '36.5℃',
          faceSeen: true,
        } as const
        const before = gateRecords.passages
        gateRecords.passages = (...asked) => (asked[0] === child ? [passage] : before(...asked))
      } else if (what === 'leave') {
        const times = { startTime: `${day} ${from}`, endTime: `${day} 17:30` }
        leave.file({ by: by!, form: '事假', matter: '有事', ...times }).status = 1
      } else roll.mark(child, day, 1, what as 'present' | 'absent')
    }
    time = '11:00'
    const entry = roll.of(child, day, 1)
    expect([entry.state, entry.arrival, entry.leave && 'on leave'], name).toEqual([state, arrival, onLeave])
  }
})

test('a term has its school days to the first, and whoever is known to be ill is not seen at the gate', () => {
  const school = new School({ now: () => new Date('2027-01-04T10:00'), print: () => {} })
  const [child] = school.directory.studentsIn(school.classes.grade3class1).slice(5)
  const [by] = school.directory.parentsOf({ studentId: child!.studentId })
  const seen = () => school.gateRecords.passages(child!, '2026-10-13').length
  expect(seen()).toBeGreaterThan(0)
  expect(school.roll.of(child!, '2026-10-13', 1).state).toMatch(/present|late/)
  const times = { startTime: '2026-10-13 08:00', endTime: '2026-10-13 17:30' }
  const leave = school.leave.file({ by: by!, form: '病假', matter: '发烧', ...times })
  expect(seen(), 'asked for afterwards').toBeGreaterThan(0)
  leave.commitTime = '2026-10-13 06:50'
  expect(seen(), 'nobody has agreed yet').toBe(0)
  leave.status = 2
  expect(seen(), 'refused').toBeGreaterThan(0)
  leave.status = 1
  expect(seen()).toBe(0)
  expect(school.roll.of(child!, '2026-10-13', 2).state).toBe('leave')
})
