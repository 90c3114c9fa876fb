import { expect, test } from '@playwright/test'
import { asAgreed } from '../../src/common/api/as-agreed'

test('times, dates, names and titles reach the pages as texts, and records without gaps', () => {
  for (const [sent, read] of [
    [
      { commitTime: 1700000000000, id: 7, title: 12, sum: 3 },
      { commitTime: '1700000000000', id: 7, title: '12', sum: 3 },
    ],
    [[{ list: [null, { className: 3 }] }], [{ list: [{ className: '3' }] }]],
    // Gaps in a row of figures are figures too.
    [
      { data: [1, null, 3], endTime: null },
      { data: [1, null, 3], endTime: null },
    ],
    ['只是文字', '只是文字'],
    [null, null],
  ]) {
    expect(asAgreed(structuredClone(sent))).toEqual(read)
  }
})
