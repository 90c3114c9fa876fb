import { pinyin } from 'pinyin-pro'

/** See `initials` in text.ts, which asks for this away from the screen's own thread. */
export function readInitials(text: string): string {
  return pinyin(text, { pattern: 'first', toneType: 'none', surname: 'head', type: 'array' })
    .join('')
    .toLowerCase()
}
