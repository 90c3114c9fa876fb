import { md5 } from '@noble/hashes/legacy.js'
import { bytesToHex } from '@noble/hashes/utils.js'

/** The MD5 digest of the text in UTF-8: 32 upper-case hexadecimal digits. */
export function digest(text: string): string {
  return bytesToHex(md5(new TextEncoder().encode(text))).toUpperCase()
}

let reader: Promise<typeof import('pinyin-pro')> | undefined

/**
 * The first letter of each character's pinyin reading, in lower case, a surname read as a surname
 * (单 as "s"). What is not Chinese stays as it is.
 */
export async function initials(text: string): Promise<string> {
  // Kept, because asking for it again costs more than reading a name, and lists have thousands.
  reader ??= import('pinyin-pro')
  const { pinyin } = await reader
  return pinyin(text, { pattern: 'first', toneType: 'none', surname: 'head', type: 'array' })
    .join('')
    .toLowerCase()
}
