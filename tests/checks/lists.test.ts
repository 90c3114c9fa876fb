/*
 * Checks the functions that move students between the lists of a check and turn these lists into a
 * report. Tests write the lists as short text: lists() parses it into a CheckLists, the function
 * under test works on that, and written() turns the result back into text for comparison. A
 * student can stand in both present and late, while leave and absence exclude the other lists.
 * Answers about an illness belong to the sick list and have to follow it.
 */
import { expect, test } from '@playwright/test'
import {
  candidates,
  type CheckLists,
  linesOf,
  moved,
  onSickLeave,
  redone,
  reportOf,
  type Standing,
} from '../../src/features/checks/check-lists'

/** "present: 1 2; late: 2" and the like; whoever is named by a number is that student. */
const student = (id: string) => ({ studentId: Number(id), userName: `学生${id}` })
/**
 * Fills in the lists that a text does not mention, so "present: 1" is enough for a complete value.
 */
const empty = { present: [], late: [], personal: [], sick: [], absent: [], answers: [] }

function lists(text: string): CheckLists {
  const given = text.split('; ').map(part => {
    const [standing, ids = ''] = part.split(': ')
    return [standing, ids.split(' ').map(student)] as const
  })
  const found: CheckLists = { ...empty, ...Object.fromEntries(given) }
  // Each sick child gets a plain set of answers, so a test can see whether answers are lost or
  // left over.
  return {
    ...found,
    answers: found.sick.map(({ studentId }) => ({ studentId, modelId: 1, leaveResultList: [] })),
  }
}

/**
 * Lists come out in a fixed order and empty ones are dropped, but students keep the order of their
 * list, so the comparison covers that order too.
 */
function written(all: CheckLists): string {
  return (['present', 'late', 'personal', 'sick', 'absent'] as const)
    .filter(standing => all[standing].length)
    .map(standing => `${standing}: ${all[standing].map(({ studentId }) => studentId).join(' ')}`)
    .join('; ')
}

/**
 * Late has two forms. Whoever was present stays in present and is added to late; whoever comes
 * from absence or leave stands in late alone. The move to present then takes the child out of late
 * and adds it to present if it is not there yet.
 */
const moves: [name: string, before: string, ids: string, to: Standing, after: string][] = [
  ['a missing child is no longer there', 'present: 1 2 3', '2', 'absent', 'present: 1 3; absent: 2'],
  ['nor late', 'present: 1 2; late: 2', '2', 'absent', 'present: 1; absent: 2'],
  ['one who turns up is there', 'present: 1; absent: 2 3', '2 3', 'present', 'present: 1 2 3'],
  ['one who comes late is there all the same', 'present: 1 2', '2', 'late', 'present: 1 2; late: 2'],
  ['an absentee who is late is only late', 'present: 1; absent: 2', '2', 'late', 'present: 1; late: 2'],
  ['late from a leave', 'personal: 1; sick: 2', '1 2', 'late', 'late: 1 2'],
  ['not late after all', 'present: 1; late: 1 2', '1', 'present', 'present: 1; late: 2'],
  ['late only, then on time', 'present: 1; late: 2', '2', 'present', 'present: 1 2'],
  [
    'on leave is nowhere else',
    'present: 1 2; late: 2; absent: 3',
    '2 3',
    'personal',
    'present: 1; personal: 2 3',
  ],
  ['back from leave', 'present: 1; personal: 2; sick: 3', '2 3', 'present', 'present: 1 2 3'],
  ['never twice in one list', 'present: 1; absent: 2', '2 2', 'present', 'present: 1 2'],
]

for (const [name, before, ids, to, after] of moves) {
  test(`${name}: ${ids} ${to}`, () => {
    expect(written(moved(lists(before), ids.split(' ').map(student), to))).toBe(after)
  })
}

test('answers stay with the sick, and go with them', () => {
  const answers = { modelId: 7, leaveResultList: [{ contentId: 1, result: '发烧' }] }
  const sick = onSickLeave(lists('present: 1 2 3; sick: 4'), [student('1'), student('2')], answers)
  expect(written(sick)).toBe('present: 3; sick: 4 1 2')
  // The first entry belongs to student 4, who was sick before, and is skipped.
  expect(sick.answers.slice(1)).toEqual([
    { studentId: 1, ...answers },
    { studentId: 2, ...answers },
  ])
  for (const to of ['present', 'late'] as const) {
    expect(moved(sick, [student('1')], to).answers.map(({ studentId }) => studentId)).toEqual([4, 2])
  }
})

test('who was moved stands there on newer lists, too; the others stand as these have them', () => {
  const before = lists('present: 1 2 3 4')
  // 2 was thought to be missing at first, 4 has left the class since, and 5 has come.
  const after = lists('present: 1 3; late: 2; absent: 4')
  const newer = lists('present: 1 2 5; late: 1; sick: 3')
  // Only 2 and 4 differ between before and after. 2 became late only, so it leaves present in the
  // newer lists; 4 is no longer in them and is not brought back. 1, 3 and 5 stay where the newer
  // lists have them.
  expect(written(redone(newer, before, after))).toBe('present: 1 5; late: 1 2; sick: 3')
})

test('what was known of a leave goes with the child, and when other answers come', () => {
  // One name is the beginning of the other, so a line must be matched by more than its first
  // characters, or 李明 would also claim the line of 李明轩.
  const [ming, xuan] = ['李明', '李明轩'].map((userName, studentId) => ({ studentId, userName }))
  const modelList = [ming!, xuan!]
  const group = { modelName: '病假', modelList, LeaveList: ['李明：发热', '李明轩：水痘'] }
  const other = { modelId: 7, studentId: ming!.studentId, leaveResultList: [] }
  expect(linesOf(group, modelList)).toEqual(group.LeaveList)
  expect(linesOf(group, [xuan!])).toEqual(['李明轩：水痘'])
  // Fresh answers for a child displace the line known before, and the other child's line remains.
  expect(linesOf(group, modelList, [other])).toEqual(['李明轩：水痘'])
})

test('everybody can be picked who is not there yet, the absent included', () => {
  const all = lists('present: 1 2; late: 2 5; personal: 3; sick: 6; absent: 4')
  const ids = (to: 'personal' | 'sick' | 'late') => candidates(all, to).map(({ studentId }) => studentId)
  // 2 is both present and late but is offered once. 3 and 6 are left out because they are on leave
  // already, whichever leave is being filled.
  expect(ids('personal')).toEqual([1, 2, 5, 4])
  expect(ids('sick')).toEqual([1, 2, 5, 4])
  // For late the ones on leave are offered too, and 2 and 5 drop out as they are late already.
  expect(ids('late')).toEqual([1, 4, 3, 6])
})

test('a report sends each list under the name that the service reads, and no empty one', () => {
  // Mind the names: the personal list travels as illnessStudentIdList and the sick list as
  // matterStudentIdList, next to the answers in leaveCommitBeanMatter.
  expect(reportOf(lists('present: 1 2; late: 2; personal: 3; sick: 4; absent: 5 6'))).toEqual({
    isStudentIdList: '1,2',
    beLateStudentIdList: '2',
    illnessStudentIdList: '3',
    matterStudentIdList: '4',
    notStudentIdList: '5,6',
    leaveCommitBeanMatter: '[{"studentId":4,"modelId":1,"leaveResultList":[]}]',
  })
  // An empty answer list must not be sent as "[]" either, since that text would survive the
  // filter.
  expect(Object.values(reportOf(lists('present: 1'))).filter(Boolean)).toEqual(['1'])
})
