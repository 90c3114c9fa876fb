/*
 * Takes answers through their whole life without opening a page: encoded for sending, decoded
 * again, carried from a draft into a changed form, compared with what is held and put in order for
 * review. The cases are tables of questions built by one helper, each with the value that goes
 * over the wire and, where it differs, what comes back.
 */
import { expect, test } from '@playwright/test'
import {
  changedSince,
  decodeAnswers,
  encodeAnswers,
  type FilledItem,
  olderJoiner,
  type SubmitData,
  takeOver,
} from '../../src/features/gathering/answers'
import type { FillItem, GatherAnswer } from '../../src/features/gathering/records'
import { reviewSequence } from '../../src/features/gathering/tracking'

const joiner = 'ABCDE-FGHIJ-KLMNO-PQRST-UVWXY'
const options = ['甲', '乙', '丙', '丁']
/**
 * Marks options by index: ticks(1, 3) selects 乙 and 丁, and ticks() selects none.
 */
const ticks = (...chosen: number[]) =>
  options.map((title, index) => ({ title, select: chosen.includes(index) }))
const file = (id: number | string) => ({ id, fileName: `${id}.jpg`, fileUrl: `/${id}.jpg` })

/**
 * Each further argument becomes one entry of valueList, in the order given. Types 3 and 4 get the
 * four options, the others null.
 */
function question(type: number, ...answers: SubmitData[]): FilledItem {
  const item = { number: 1, title: '问题', type, options: type === 3 || type === 4 ? options : null }
  const valueList = answers.map(submitData => ({ options: item.options, title: item.title, submitData }))
  return { ...item, required: 0, isAdd: 1, valueList, isdescription: false }
}

const lines = '第一行 #1, *星* %20&😀\n第二行'
/**
 * The fourth column is needed where reading does not give back what was put in: an option sent as
 * the number 2 is read as the text '2', and an empty text or empty file list is read as null. Long
 * digits and the file number 9007199254740993 travel as text, because a JavaScript number could
 * not hold them exactly.
 */
const travels: [name: string, FilledItem, value: GatherAnswer['value'], back?: SubmitData[]][] = [
  ['texts, the empty one left out', question(1, 'a', '', 'c'), `a${joiner}c`, ['a', 'c']],
  ['whatever people type', question(1, lines), lines],
  ['a long number', question(2, '00123456789012345678901234567890'), '00123456789012345678901234567890'],
  ['one option', question(3, 2), 2, ['2']],
  ['options of several answers', question(3, 0, 2, 0), `0${joiner}2${joiner}0`, ['0', '2', '0']],
  ['several ticks', question(4, ticks(1, 3)), '1#3'],
  ['one tick', question(4, ticks(0)), 0],
  ['files', question(5, [file(7), file('0012')], [file(9)]), `7,0012${joiner}9`],
  ['one file', question(6, [file('9007199254740993')]), '9007199254740993'],
  ['nothing', question(5, null, []), null, [null]],
  ['a text that was taken out again', question(1, ''), '', [null]],
]

test('answers come back as they were given', () => {
  // A row without a fourth column must come back just as it was given.
  for (const [name, given, value, back = given.valueList.map(one => one.submitData)] of travels) {
    const sent = encodeAnswers([given], joiner)
    expect(sent, name).toEqual([{ number: 1, value }])
    // Over the wire, with the files that the school knows; one of them belongs to somebody else.
    const attachment = given.valueList.flatMap<unknown>(({ submitData }) =>
      Array.isArray(submitData) ? submitData : [],
    )
    // The stranger's file comes first, and its number is the one that 9007199254740993 turns into
    // as a JavaScript number. Matching by number instead of text would pick the wrong file.
    const known = [{ ...file('9007199254740992') }, ...attachment]
    const answers = JSON.parse(JSON.stringify([{ ...(sent as GatherAnswer[])[0], attachment: known }]))
    const [read] = decodeAnswers([given], answers, joiner)
    expect(
      read!.valueList.map(one => one.submitData),
      name,
    ).toEqual(back)
  }
})

test('the first thing that is wrong is said, and only of what must be answered', () => {
  const cases: [FilledItem, string][] = [
    [question(4, ticks()), '必填的多选要选择一个或以上选项'],
    [question(1, 'a', ' \n'), '请填写好带星的选项'],
    [question(5, []), '请填写好带星的选项'],
    [question(3, null), '请填写好带星的选项'],
    [question(2, '12a'), '标题为问题的输入框中含有数字以外的字符，请重新输入'],
  ]
  // Each case runs twice: when an answer is required the message comes back, and when it is not
  // the same answer is encoded.
  for (const [given, text] of cases) {
    expect(encodeAnswers([{ ...given, required: 1 }], joiner)).toBe(text)
    expect(encodeAnswers([given], joiner)).toHaveLength(1)
  }
  // Both questions are wrong, and the message is that of the first one.
  const both = [question(1, ''), question(4, ticks())].map(one => ({ ...one, required: 1 }))
  expect(encodeAnswers(both, joiner)).toBe('请填写好带星的选项')
})

test('the older page keeps the places of its empty answers', () => {
  // Three answers with an empty one in the middle give 'a**c', one star for each gap, and '1**0'
  // is read back as three. With the newer joiner the empty one is left out, and the places after
  // it move up.
  expect(encodeAnswers([question(1, 'a', null, 'c')], olderJoiner)).toEqual([{ number: 1, value: 'a**c' }])
  const [read] = decodeAnswers([question(3)], [{ number: 1, value: '1**0' }], olderJoiner)
  expect(read!.valueList.map(one => one.submitData)).toEqual(['1', null, '0'])
})

test('a draft stays out of questions that have become others', () => {
  const item = (number: number, title: string, type = 1): FillItem => ({ number, title, type, required: 1 })
  const draft = decodeAnswers(
    [item(1, '电话'), item(2, '地址'), item(3, '人数')],
    [1, 2, 3].map(number => ({ number, value: `答${number}` })),
    joiner,
  )
  // The first question is unchanged, the second has a new title and the third a new type, so the
  // draft fills the first alone.
  const now = decodeAnswers([item(1, '电话'), item(2, '新地址'), item(3, '人数', 2)], undefined, joiner)
  expect(takeOver(now, draft).map(({ valueList }) => valueList[0]!.submitData)).toEqual(['答1', null, null])
  // The titles have changed places: answers follow the title, not the number, so 答3 moves to the
  // front.
  const moved = decodeAnswers([item(1, '人数'), item(2, '电话')], undefined, joiner)
  expect(takeOver(moved, draft).map(({ valueList }) => valueList[0]!.submitData)).toEqual(['答3', '答1'])
})

test('an answer of the other parent is none of one’s own, in whichever order its fields come', () => {
  const now = question(1, '妈妈')
  // Here submitData comes before title and options is missing, while the question built above has
  // them the other way round with options null. Neither difference may count as a change.
  const held = (submitData: SubmitData) => [{ ...now, valueList: [{ submitData, title: now.title }] }]
  expect(changedSince(held('妈妈'), [now])).toEqual([])
  expect(changedSince(held('爸爸'), [now])).toEqual([now])
})

test('answers are reviewed from the tapped one on, those that were sent back before the others', () => {
  // A row without a status gets no commitId either; this is a person who has not answered.
  const row = (identityId: number, status?: number) => ({
    userName: String(identityId),
    identityId,
    ...(status !== undefined && { commitId: identityId + 100, status }),
  })
  const rows = [row(1, 0), row(2, 1), row(3), row(4, 0), row(5, 1)]
  const order = (tapped: number) =>
    reviewSequence(rows, rows[tapped - 1]!).map(({ identityId }) => identityId)
  // Row 3 has no answer and appears in neither order. Tapping 4 puts it first, then 2 and 5 with
  // status 1, then 1. Tapping 5 gives 2 and 5, then 1 and 4.
  expect(order(4)).toEqual([4, 2, 5, 1])
  expect(order(5)).toEqual([2, 5, 1, 4])
})
