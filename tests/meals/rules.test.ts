/*
 * Checks that the order window counts weeks from Monday: a start on Sunday 2024-06-09 gets just 28
 * more days, to 2024-07-07.
 */
import { expect, test } from '@playwright/test'
import { orderWindow } from '../../src/features/meals/order-window'

test('orders are taken from today to the Sunday of the fourth week after this one', () => {
  const windows = {
    '2024-05-08': '2024-06-09',
    '2024-05-06': '2024-06-09',
    '2024-06-09': '2024-07-07',
    '2026-12-07': '2027-01-10',
  }
  for (const [start, end] of Object.entries(windows)) expect(orderWindow(start)).toEqual({ start, end })
})
