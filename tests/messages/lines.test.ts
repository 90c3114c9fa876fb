/*
 * Checks the pure functions behind the message pages, without a browser page: labels for
 * recordings and dates, and the address book search. Input is built by hand, and results are
 * compared as plain labels and titles.
 */
import { expect, test } from '@playwright/test'
import { search, partsOf } from '../../src/features/messages/address-book'
import { dateLabels, lengthLabel } from '../../src/features/messages/chat-lines'
import { dateTools } from '../../src/common/utils/date-tools'

test('the length of a recording is read as people say it', () => {
  // Object keys arrive as strings, so the function is tested with text. 65 seconds are one minute
  // and five, giving 1'5", and an empty length reads as zero.
  const lengths = { 5: '5"', 59: '59"', 60: `1'0"`, 65: `1'5"`, '75': `1'15"`, '': '0"' }
  for (const [seconds, label] of Object.entries(lengths)) expect(lengthLabel(seconds)).toBe(label)
})

test('a date stands only where it says something new', () => {
  const ago = (seconds: number) => ({
    time: dateTools.format(new Date(Date.now() - seconds * 1000), '-'),
    side: 'left' as const,
    isMine: false,
  })
  // Minutes are rounded down: 400 seconds are 6 minutes, 320 are 5. The last message, 15 seconds
  // after the one before, gets no label.
  expect(dateLabels([ago(400), ago(320), ago(62), ago(20), ago(5)])).toEqual([
    '6分钟前',
    '5分钟前',
    '1分钟前',
    '刚刚',
    undefined,
  ])
})

test('a search leaves only who was meant, and where they belong', () => {
  const person = (userName?: string) => ({ userName, telephone: '1' })
  const child = { gradeName: '三年级', className: '1班', teacherList: [person('陈老师')] }
  const parts = partsOf({
    teachers: [{ teacherList: [person('林老师'), person()] }],
    students: [],
    classes: [],
    children: [
      { ...child, userName: '小明', studentList: [person('林知夏')] },
      { ...child, userName: '小红', studentList: [] },
    ],
  })
  const titles = (text: string) =>
    search(parts, text).map(({ heading, sections }) => [heading, ...sections.map(({ title }) => title)])
  expect(titles('林')).toEqual([
    [undefined, '全校教师'],
    ['小明', '三年级1班 同学'],
  ])
  expect(titles('陈老师')).toEqual([
    ['小明', '三年级1班 老师'],
    ['小红', '三年级1班 老师'],
  ])
  expect(titles('无')).toEqual([])
})
