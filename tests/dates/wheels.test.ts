/*
 * Checks how date wheels settle on a moment and what they offer. A mode such as `ymdhi` and a
 * wanted text go through `readParts` into `turnWheels`; the result is compared as text or by the
 * first and last entry of each wheel. No page is opened.
 */
import { expect, test } from '@playwright/test'
import { type Limits, readParts, textOfWheels, turnWheels } from '@/components/xp-picker/wheels'

/**
 * Both ends can be chosen: 2001 is lifted to 2016, and 2027 still ends the year wheel.
 */
const years: Limits['years'] = [2016, 2027]

function turned(mode: string, wanted: string, limits: Partial<Limits> = {}): string {
  return textOfWheels(turnWheels(mode, readParts(wanted), { years, ...limits }))
}

test('wheels stand on the wanted moment or the nearest that can be chosen', () => {
  // One bound has seconds and the other has none, though the mode has no wheel for them.
  const bounds = { earliest: '2024-03-05 09:30:00', latest: '2024-03-10 18:00' }
  const cases: [mode: string, wanted: string, limits: Partial<Limits>, stands: string][] = [
    ['ymdhi', '2024-02-10 08:05:00', {}, '2024-02-10 08:05'],
    ['ymd', '2024-02-31', {}, '2024-02-29'],
    ['ymd', '2023-02-29', {}, '2023-02-28'],
    ['ymd', '2001-05-06', {}, '2016-05-06'],
    ['ym', '2024-3-4', {}, '2024-03'],
    ['hi', '08:05', { earliest: '09:00' }, '09:00'],
    ['ymdhis', '2024-02-10 08:05:09', {}, '2024-02-10 08:05:09'],
    // Outside the limits is the limit itself, not its day with some other hour.
    ['ymdhi', '2024-03-04 23:50', bounds, '2024-03-05 09:30'],
    ['ymdhi', '2024-03-05 09:10', bounds, '2024-03-05 09:30'],
    ['ymdhi', '2024-03-06 08:00', bounds, '2024-03-06 08:00'],
    ['ymdhi', '2025-01-01 00:00', bounds, '2024-03-10 18:00'],
    // A leave asked for on the last evening of the years offered still ends after midnight.
    ['ymdhi', '2027-12-31 23:40', { earliest: '2028-01-01 00:40' }, '2028-01-01 00:40'],
  ]
  for (const [mode, wanted, limits, stands] of cases) {
    expect(turned(mode, wanted, limits), `${mode} ${wanted}`).toBe(stands)
  }
})

test('each wheel offers only what can be chosen with the larger ones as they stand', () => {
  // A last day without an hour counts to its end: on 2027-02-28 the hours still run 00–23.
  const limits = { years, earliest: '2026-11-29 22:58', latest: '2027-02-28' }
  const offered = (wanted: string) =>
    turnWheels('ymdhi', readParts(wanted), limits).map(({ entries }) => `${entries[0]}–${entries.at(-1)}`)
  expect(offered('2026-11-29 22:59')).toEqual(['2026–2027', '11–12', '29–30', '22–23', '58–59'])
  // December frees days, hours and minutes from the lower limit, but months still start at 11
  // because the year is still 2026.
  expect(offered('2026-12-29 22:59')).toEqual(['2026–2027', '11–12', '01–31', '00–23', '00–59'])
  expect(offered('2027-02-28 22:59')).toEqual(['2026–2027', '01–02', '01–28', '00–23', '00–59'])
})

test('a mode or years that make no sense give no wheels', () => {
  // One unknown letter voids the whole mode, not just its own wheel.
  expect(turnWheels('ymx', [2024, 1, 1], { years })).toEqual([])
  expect(turnWheels('', [], { years })).toEqual([])
  expect(turnWheels('ymd', [2024, 1, 1], { years: [2025, 2024] })).toEqual([])
})
