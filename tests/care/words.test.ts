/*
 * Checks small functions that turn dates and markup into what a page shows, without a browser page
 * or a school. The current moment is passed in as an argument where it matters, so the results do
 * not hang on the day of the run.
 */
import { expect, test } from '@playwright/test'
import { leaveDuration } from '@/features/care/leave-duration'
import { halfWidthPictures, lessonMark } from '@/features/care/teaching'
import { timeToPay } from '@/features/care/time-to-pay'

test('an order can be paid until its day ends', () => {
  const cases = [
    ['2026-09-08 10:00:00', '2026-09-08T10:00:00', '13时59分59秒'],
    ['2026-09-08 10:00:00', '2026-09-08T23:59:59', '00时00分00秒'],
    ['2026-09-08 10:00:00', '2026-09-09T00:00:00', ''],
    // A phone whose clock is behind.
    ['2026-09-08 10:00:00', '2026-09-07T09:05:00', '1天14时54分59秒'],
    ['', '2026-09-08T10:00:00', ''],
  ] as const
  // The limit is the last second of the day of ordering, and that second still counts: 23:59:59
  // gives zeros, midnight gives an empty text.
  for (const [created, now, left] of cases) expect(timeToPay(created, new Date(now)), now).toBe(left)
})

test('a lesson without year is over, today or to come, also around New Year', () => {
  const cases = [
    ['2026-03-15', { '03-01': -1, '03-15': 0, '04-02': 1 }],
    ['2026-12-20', { '12-19': -1, '01-07': 1 }],
    ['2027-01-05', { '12-19': -1, '01-05': 0, '02-01': 1 }],
    ['2028-02-28', { '02-29': 1 }],
  ] as const
  // The year is inferred from nearness: on 2026-12-20 "01-07" lies ahead, while on 2027-01-05
  // "12-19" is past.
  for (const [now, marks] of cases)
    for (const [day, mark] of Object.entries(marks))
      expect(lessonMark(day, new Date(`${now}T18:00:00`)), `${day} on ${now}`).toBe(mark)
})

test('a leave is counted in days, hours and minutes', () => {
  expect(leaveDuration('2024-05-01 08:00', '2024-05-02 10:30')).toBe('1天2小时30分')
  expect(leaveDuration('2024-05-01 08:00', '2024-05-01 08:00')).toBe('0天0小时0分')
  expect(leaveDuration('2024-05-01 08:00', '')).toBe('')
})

test('pictures in a text stand at half its width, whatever they say themselves', () => {
  // The new style goes in front of the old one, because HTML keeps the first of two equal
  // attributes.
  expect(halfWidthPictures('<p style="text-wrap: wrap;"><IMG style="width:900px" src="/a"></p>')).toBe(
    '<p ><img style="width:50%;height:auto" style="width:900px" src="/a"></p>',
  )
  expect(halfWidthPictures(null)).toBe('')
})
