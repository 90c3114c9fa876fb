/*
 * Checks the shared date helpers against tables of inputs and expected results, without opening a
 * page. Several tests lean on dateTools.format to turn moments into text that can be compared.
 * Days travel as text such as 2024-03-04, and weeks run from Monday to Sunday except where a first
 * weekday is passed in.
 */
import { expect, test } from '@playwright/test'
import { dateTools, timeTools } from '@/common/utils/date-tools'
import * as dates from '@/common/utils/dates'

test('a moment reads as the service writes it', () => {
  // Date counts months from 0, so 2 is March and 11 is December.
  expect(dateTools.format(new Date(2024, 2, 5, 7, 4, 9), '-')).toBe('2024-03-05 07:04:09')
  expect(dateTools.format(new Date(2024, 11, 31, 0, 0, 0), '/')).toBe('2024/12/31 00:00:00')
})

test('a conversation says how long ago its last message was', () => {
  const second = 1000
  const minute = 60 * second
  const hour = 60 * minute
  const day = 24 * hour
  // A time in the future comes back unchanged. Past seven days the label turns to month and day,
  // and past 360 days the year is added.
  const agos: [ago: number, label: RegExp | string][] = [
    [-minute, 'as given'],
    [59 * second, '刚刚'],
    [61 * second, '1分钟前'],
    [24 * hour - minute, '23小时前'],
    [7 * day - hour, '6天前'],
    [7 * day + second, /^\d\d-\d\d$/],
    [359 * day, /^\d\d-\d\d$/],
    [360 * day + second, /^\d{4}-\d\d-\d\d$/],
  ]
  for (const [ago, label] of agos) {
    // The text has no milliseconds, so the age read back can be almost a second more than ago.
    // Units are rounded down: 23 hours and 59 minutes read as 23小时前.
    const text = dateTools.format(new Date(Date.now() - ago), '-')
    const shown = timeTools.getDateBeforeNow(text)
    if (label === 'as given') expect(shown).toBe(text)
    else expect(shown, `${ago} ms ago`).toMatch(label)
  }
  expect(timeTools.getDateBeforeNow('没有日期')).toBe('刚刚')
})

test('dates are read in every form that people and services write', () => {
  const forms: [text: string, read: string | undefined][] = [
    ['2024-03-4', '2024-03-04 00:00:00'],
    ['2024/3/4 8:05', '2024-03-04 08:05:00'],
    ['2024.03.04', '2024-03-04 00:00:00'],
    ['2024年3月4日 18:05:09', '2024-03-04 18:05:09'],
    ['20240304', '2024-03-04 00:00:00'],
    ['2024-02', '2024-02-01 00:00:00'],
    ['2024-03-04T08:05:00', '2024-03-04 08:05:00'],
    ['2024-03-04 08:05:00:00', '2024-03-04 08:05:00'],
    ['2024-03-04:00:00', '2024-03-04 00:00:00'],
    ['2023-02-29', undefined],
    ['2024-13-01', undefined],
    ['08:05', undefined],
    ['', undefined],
  ]
  for (const [text, read] of forms) {
    const time = dates.readTime(text)
    // An impossible day such as 2023-02-29 must give undefined, not roll over to 1 March as Date
    // would. The && passes that undefined on without calling format.
    expect(time && dateTools.format(time, '-'), text).toBe(read)
  }
})

test('periods follow the calendar', () => {
  const ranges: [kind: dates.Span, day: string, start: string, end: string][] = [
    ['day', '2024-3-4', '2024-03-04', '2024-03-04'],
    ['week', '2024-05-08', '2024-05-06', '2024-05-12'],
    ['week', '2024-06-09', '2024-06-03', '2024-06-09'],
    ['week', '2024-12-30', '2024-12-30', '2025-01-05'],
    ['month', '2024-02-10', '2024-02-01', '2024-02-29'],
    ['month', '2100-02', '2100-02-01', '2100-02-28'],
  ]
  for (const [kind, day, start, end] of ranges) expect(dates.rangeOf(kind, day)).toEqual({ start, end })

  // A month step keeps the day where it can and otherwise takes the last one: 31 December 2024
  // plus two months is 28 February 2025.
  const steps: [kind: dates.Span, day: string, count: number, reached: string][] = [
    ['day', '2024-02-28', 1, '2024-02-29'],
    ['day', '2024-01-01', -1, '2023-12-31'],
    ['week', '2024-12-30', 1, '2025-01-06'],
    ['month', '2024-01-31', 1, '2024-02-29'],
    ['month', '2024-01-15', -1, '2023-12-15'],
    ['month', '2024-12-31', 2, '2025-02-28'],
  ]
  for (const [kind, day, count, reached] of steps) expect(dates.step(kind, day, count)).toBe(reached)

  expect(dates.daysOf({ start: '2024-02-28', end: '2024-03-1' })).toEqual([
    '2024-02-28',
    '2024-02-29',
    '2024-03-01',
  ])
  expect(dates.daysOf({ start: '2024-03-02', end: '2024-03-01' })).toEqual([])
  expect(dates.weekdayOf('2024-06-09')).toBe('日')
})

test('a month is drawn in whole weeks', () => {
  const months: [month: string, firstWeekday: number, first: string, last: string, weeks: number][] = [
    ['2024-09', 0, '2024-09-01', '2024-10-05', 5],
    ['2024-08', 0, '2024-07-28', '2024-08-31', 5],
    ['2024-01', 0, '2023-12-31', '2024-02-03', 5],
    ['2024-12', 1, '2024-11-25', '2025-01-05', 6],
    ['2021-02', 1, '2021-02-01', '2021-02-28', 4],
  ]
  // Days of neighbouring months fill the outer weeks. 1 December 2024 is a Sunday, so with Monday
  // first it ends the first row and the month needs six; February 2021 fits exactly into four.
  for (const [month, firstWeekday, first, last, count] of months) {
    const weeks = dates.weeksOf(month, firstWeekday)
    expect([weeks[0]![0], weeks.at(-1)![6], weeks.length], month).toEqual([first, last, count])
    expect(weeks.every(week => week.length === 7)).toBe(true)
  }
})
