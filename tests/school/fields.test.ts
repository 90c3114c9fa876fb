/*
 * Checks how request fields are read from form text and JSON bodies, and how lists are cut into
 * pages. Both kinds of body go through Fields, so the same getters must give equal values.
 */
import { expect, test } from '@playwright/test'
import { Fields } from '../../school/office/fields'
import { paged } from '../../school/office/operation'

const form = (text: string) => new Fields(new URLSearchParams(text))

test('a list reads the same however a page wrote it', () => {
  const written = {
    'repeated key': form('a=1&a=2'),
    'key with brackets': form('a[]=1&a[]=2'),
    'numbered key': form('a[0]=1&a[1]=2'),
    'comma text': form('a=1,2'),
    'JSON text': form('a=[1,"2"]'),
    'JSON body': new Fields(Object.entries({ a: [1, 2] })),
  }
  // Numbers come out as text, so a caller compares strings whichever way the list was sent.
  for (const [way, fields] of Object.entries(written)) expect(fields.list('a'), way).toEqual(['1', '2'])

  expect(form('a=7').list('a')).toEqual(['7'])
  expect(form('a=').list('a'), 'an empty list').toEqual([])
  expect(form('').list('a'), 'no list').toEqual([])
  expect(form('a=一,二&a=三').list('a'), 'commas inside repeated entries').toEqual(['一,二', '三'])
})

test('records and numbers survive both kinds of body', () => {
  const json = new Fields(Object.entries({ page: 2, open: true, form: { rows: [1] } }))
  const text = form('page=2&open=true&form={"rows":[1]}&broken={&empty=')
  for (const fields of [json, text]) {
    expect([fields.number('page'), fields.flag('open'), fields.json('form')]).toEqual([
      2,
      true,
      { rows: [1] },
    ])
  }
  // Unreadable JSON and an empty number give undefined, not an error or 0, while missing text
  // gives an empty string.
  expect([text.json('broken'), text.number('empty'), text.text('missing')]).toEqual([
    undefined,
    undefined,
    '',
  ])
})

test('pages are cut as asked and stay inside the list', () => {
  const rows = Array.from({ length: 25 }, (_, index) => index)
  // Page 3 of size 10 starts at row 20, leaving five of the 25 rows; 25 / 10 rounds up to 3 pages.
  const last = paged(rows, { fields: form('page=3&pageSize=10') })
  expect(last).toEqual({ records: [20, 21, 22, 23, 24], total: 25, current: 3, size: 10, pages: 3 })
  // Zero and negative values count as 1: the first page with a single row. A page past the end is
  // empty instead of falling back to the last one.
  expect(paged(rows, { fields: form('page=0&num=-4') }).records).toEqual([0])
  expect(paged(rows, { fields: form('page=9') }).records).toEqual([])
})
