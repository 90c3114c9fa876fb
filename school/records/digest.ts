import { createHash } from 'node:crypto'

/** The form in which the app sends a password. */
export function digest(password: string): string {
  return createHash('md5').update(password, 'utf8').digest('hex').toUpperCase()
}
