/*
 * Feeds messages to splitAtAddresses and expects the address as the second part, or no second
 * part.
 */
import { splitAtAddresses } from '../../src/components/linked-text/addresses'
import { expect, test } from '../fixtures'

test('addresses are found whole, and nothing around them', () => {
  const found = {
    '会议：https://meeting.school.online/j/123?pwd=a，8点': 'https://meeting.school.online/j/123?pwd=a',
    '看HTTP://School.cn:8080。': 'HTTP://School.cn:8080',
    'ftp://files.school.cloud/a b': 'ftp://files.school.cloud/a',
    'https://school': undefined,
    'javascript://school.cn': undefined,
  }
  for (const [text, address] of Object.entries(found)) {
    const parts = splitAtAddresses(text)
    expect(parts[1]).toBe(address)
    // Joined again, the parts must give back the text, so the split may drop nothing.
    expect(parts.join('')).toBe(text)
  }
})
