/*
 * Plays the keychain in a map of its own, behind the shell's bridge, and follows one password from
 * being stored to being removed. Afterwards it looks in the lockfile for a second copy of the
 * core.
 */
import { readFileSync } from 'node:fs'
import { expect, test } from './fixture'
import { inShell } from './shell'

test('a remembered password lies in the keychain, whose plugin shares the one core of the shell', async ({
  phone,
}) => {
  const kept = new Map<string, string>()
  interface Item {
    prefixedKey: string
    data: string
  }
  await inShell(phone, {
    SecureStorage: {
      internalSetItem: ({ prefixedKey, data }: Item) => void kept.set(prefixedKey, data),
      internalGetItem: ({ prefixedKey }: Item) => ({ data: kept.get(prefixedKey) ?? null }),
      internalRemoveItem: ({ prefixedKey }: Item) => ({ success: kept.delete(prefixedKey) }),
    },
  })
  const read = () => phone.evaluate(() => window.phone.secrets.get('pwd'))
  await phone.evaluate(() => window.phone.secrets.set('pwd', '密码'))
  // Only the values are compared, so the key under which the page stores them may change.
  expect([...kept.values()]).toEqual(['密码'])
  expect(await read()).toBe('密码')
  await phone.evaluate(() => window.phone.secrets.remove('pwd'))
  expect(await read()).toBeUndefined()

  const lock = JSON.parse(readFileSync(new URL('../../package-lock.json', import.meta.url), 'utf8')) as {
    packages: object
  }
  // A nested copy would be listed under a longer path with the same ending.
  const cores = Object.keys(lock.packages).filter(path => path.endsWith('node_modules/@capacitor/core'))
  expect(cores).toHaveLength(1)
})
