/*
 * Compares spanStart with a table of days, month counts and expected starts.
 */
import { expect, test } from '@playwright/test'
import { spanStart } from '../../src/common/utils/month-span'

/**
 * The starts are not simply the same day of an earlier month: from 2023-07-15 they lie 31, 92, 181
 * and 365 days back.
 */
const spans: [today: string, months: number, start: string][] = [
  ['2024-05-15', 1, '2024-04-14'],
  ['2024-05-15', 3, '2024-02-13'],
  ['2023-01-31', 1, '2023-01-03'],
  ['2024-03-31', 1, '2024-03-01'],
  ['2024-03-31', 12, '2023-04-08'],
  ['2023-07-15', 1, '2023-06-14'],
  ['2023-07-15', 3, '2023-04-14'],
  ['2023-07-15', 6, '2023-01-15'],
  ['2023-07-15', 12, '2022-07-15'],
  ['2028-01-29 08:30:05', 1, '2027-12-29 08:30:05'],
]

test('publishing times begin where the school counts them from', () => {
  for (const [today, months, start] of spans) {
    expect(spanStart(months, today), `${months} months before ${today}`).toBe(start)
  }
})
