/*
 * Checks the plain functions behind the leave form without opening a page: how fields become the
 * answers that are sent, how they are grouped into cards and when a leave ends by default.
 * `answersOf` returns one result per field in form order, or a falsy value as soon as a required
 * field has no answer.
 */
import { expect, test } from '@playwright/test'
import {
  answersOf,
  defaultEnd,
  groupArr,
  type LeaveContent,
} from '../../src/components/leave-form/leave-form'

/**
 * The ids differ from the positions on purpose. A drop-down's `value` is a position, so 2 sends 9,
 * while a radio button's is the id itself, so 8 sends 8.
 */
const options = [7, 8, 9].map(id => ({ id, options: `选项${id}` }))
/**
 * Ticks keep the order of the options, not of the arguments: `ticked(9, 7)` is sent as `7,9`.
 */
const ticked = (...ids: number[]) => options.map(option => ({ ...option, selected: ids.includes(option.id) }))
const files = [
  { id: 31, fileName: '病历.jpg', fileUrl: '' },
  { id: 32, fileName: '处方.jpg', fileUrl: '' },
]
/**
 * Marks a form that was held back, as opposed to `null`, an empty answer that is sent.
 */
const missing = 'missing'

/** A field, and what it sends when it may stay empty and when it must not. */
const answers: [what: string, field: Partial<LeaveContent>, optional: unknown, required: unknown][] = [
  ['an untouched drop-down', { type: 1, leaveOptionsList: options }, null, 7],
  ['the first option', { type: 1, leaveOptionsList: options, value: 0 }, 7, 7],
  ['the last option', { type: 1, teacherLeaveOptionsList: options, value: 2 }, 9, 9],
  ['a drop-down without options', { type: 1 }, null, null],
  ['no date', { type: 2 }, null, missing],
  ['a date', { type: 2, value: '2026-03-04 08:30' }, '2026-03-04 08:30', '2026-03-04 08:30'],
  ['an emptied text', { type: 3, value: '' }, null, missing],
  ['blanks', { type: 3, value: ' \n' }, ' \n', missing],
  ['a text', { type: 3, value: ' 发烧 ' }, ' 发烧 ', ' 发烧 '],
  ['no files left', { type: 4, value: [] }, null, missing],
  ['one file', { type: 4, value: files.slice(0, 1) }, 31, 31],
  ['two files', { type: 4, value: files }, '31,32', '31,32'],
  ['no tick', { type: 5, leaveOptionsList: ticked() }, null, missing],
  ['one tick', { type: 5, leaveOptionsList: ticked(7) }, 7, 7],
  ['two ticks', { type: 5, leaveOptionsList: ticked(9, 7) }, '7,9', '7,9'],
  ['no radio button', { type: 6, leaveOptionsList: options }, null, missing],
  ['a radio button', { type: 6, leaveOptionsList: options, value: 8 }, 8, 8],
  ['no sub-form', { type: 7 }, null, missing],
  [
    'a sub-form',
    { type: 7, value: { nesting: 2, leaveId: 5 } },
    { nesting: 2, leaveId: 5 },
    { nesting: 2, leaveId: 5 },
  ],
]

test('each kind of field sends its answer, and a starred one insists on it', () => {
  for (const [what, field, optional, required] of answers) {
    const sent = (star: number) => {
      // `required` comes last so that it wins over the field. A starred drop-down is never
      // missing: untouched it sends the first option, 7, and without options `null`.
      const results = answersOf([{ id: 1, title: '', type: 3, ...field, required: star }])
      return results ? results[0]!.result : missing
    }
    expect([sent(0), sent(1)], what).toEqual([optional, required])
  }
})

test('answers follow the form, cards its groups', () => {
  const contents: LeaveContent[] = [5, 3, 5, undefined].map((groupId, index) => ({
    ...{ id: index + 1, title: '', type: 3, value: `第${index + 1}项` },
    groupId,
  }))
  // Cards follow the first appearance of their group, so 5 comes before 3, and the field without a
  // group gets a card of its own.
  expect(groupArr(contents, 'groupId').map(card => card.map(({ id }) => id))).toEqual([[1, 3], [2], [4]])
  expect(answersOf(contents)!.map(({ contentId }) => contentId)).toEqual([1, 2, 3, 4])
})

test('only a start that staff choose from a list is sent in words', () => {
  const drop = { title: '', type: 1, required: 1, leaveOptionsList: options }
  const contents = [
    { ...drop, id: 1, fixedFormwork: 2 },
    { ...drop, id: 2 },
  ]
  // Words need both the flag and `fixedFormwork: 2`; with either absent the id 7 is sent.
  expect(answersOf(contents, true)!.map(({ result }) => result)).toEqual(['选项7', 7])
  expect(answersOf(contents)!.map(({ result }) => result)).toEqual([7, 7])
})

test('a leave ends at the next 18:00', () => {
  for (const [now, end] of [
    ['2026-04-30T17:59', '2026-04-30 18:00'],
    ['2026-04-30T18:00', '2026-05-01 18:00'],
    ['2026-12-31T23:30', '2027-01-01 18:00'],
  ] as const) {
    // Dates without a zone are read as local time, so the cases hold in any time zone. At exactly
    // 18:00 the end is already the next day's, across the end of a month or year too.
    expect(defaultEnd(new Date(now))).toBe(end)
  }
})
