/*
 * Checks the digest of a password and the initials of names by calling both functions directly,
 * without a page.
 */
import { createHash } from 'node:crypto'
import { readInitials } from '../../src/platform/initials'
import { digest } from '../../src/platform/text'
import { expect, test } from './fixture'

test('a password is sent in the form that the service keeps', () => {
  expect(digest('')).toBe('D41D8CD98F00B204E9800998ECF8427E')
  expect(digest('123456')).toBe('E10ADC3949BA59ABBE56E057F20F883E')
  // In UTF-8, as the service reads it.
  expect(digest('密码')).toBe(createHash('md5').update('密码', 'utf8').digest('hex').toUpperCase())
})

test('names are found by one letter a character, surnames read as surnames', () => {
  // 单 is shan as a surname and dan elsewhere, hence the s. Digits, blanks and Latin letters stay,
  // in lower case.
  const expected = {
    张小明: 'zxm',
    单小红: 'sxh',
    欧阳修: 'oyx',
    三年级1班: 'snj1b',
    'Lily 李': 'lily l',
    '': '',
  }
  for (const [name, letters] of Object.entries(expected)) expect(readInitials(name), name).toBe(letters)
})
