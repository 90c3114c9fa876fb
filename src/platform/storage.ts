import type { PreferencesPlugin } from '@capacitor/preferences'
import { native } from './native'
import { secrets } from './secrets'

/**
 * Small values that survive a restart, read at once. On a phone they live in the system's
 * preferences, which a full disk or a cleaned web view does not touch.
 */

const phone = new Map<string, string>()
let write: ((key: string, text: string | undefined) => void) | undefined

/** To be awaited before anything is read. */
export async function openStorage(): Promise<void> {
  if (!native) return
  const { Preferences } = await import('@capacitor/preferences')
  const { keys } = await Preferences.keys()
  const found = await Promise.all(
    keys.map(async key => [key, (await Preferences.get({ key })).value] as const),
  )
  for (const [key, value] of found) if (value !== null) phone.set(key, value)
  write = (key, text) => {
    void (text === undefined ? Preferences.remove({ key }) : Preferences.set({ key, value: text }))
  }
  if (native === 'ios') await useKeychain(Preferences)
}

/** Stands in the preferences for a value that lies in the keychain; no value is written so. */
const inKeychain = ''
const secretOf = (key: string) => `storage.${key}`

/**
 * Every backup of an iPhone holds its preferences: they only say which values the keychain has. Without them,
 * as after the app was deleted, nobody reads what is left there.
 */
async function useKeychain(preferences: PreferencesPlugin): Promise<void> {
  const keep = async (key: string, text: string | undefined) => {
    if (text === undefined) {
      await preferences.remove({ key })
      return secrets.remove(secretOf(key)).catch(() => undefined)
    }
    // A phone that keeps no secrets must not keep its user out.
    const value = await secrets.set(secretOf(key), text).then(
      () => inKeychain,
      () => text,
    )
    await preferences.set({ key, value })
  }
  let last = Promise.resolve()
  write = (key, text) => void (last = last.then(() => keep(key, text)).catch(reportError))

  const reading = [...phone].map(async ([key, text]) => {
    // An earlier edition has left it in the preferences.
    if (text !== inKeychain) return write!(key, text)
    const secret = await secrets.get(secretOf(key)).catch(() => undefined)
    if (secret === undefined) phone.delete(key)
    else phone.set(key, secret)
  })
  await Promise.all(reading)
}

/**
 * Another window of the browser may have become somebody else: this one stays who it was, and goes on with
 * what it knows.
 */
const known = new Map<string, string | null>()
addEventListener('storage', ({ key, oldValue }) => {
  if (key !== null && !known.has(key)) known.set(key, oldValue)
})

function read(key: string): string | null {
  if (native) return phone.get(key) ?? null
  return known.has(key) ? known.get(key)! : localStorage.getItem(key)
}

export const storage = {
  /** Nothing (`undefined`) when the key is missing or unreadable. */
  get<T = string>(key: string): T | undefined {
    const text = read(key)
    if (text === null) return undefined
    try {
      return JSON.parse(text) as T
    } catch {
      return undefined
    }
  },

  /** `false` when the value could not be kept. */
  set(key: string, value: unknown): boolean {
    if (value === undefined) return storage.remove(key)
    const text = JSON.stringify(value)
    try {
      if (native) phone.set(key, text)
      else localStorage.setItem(key, text)
    } catch {
      return false
    }
    known.delete(key)
    write?.(key, text)
    return true
  },

  remove(key: string): boolean {
    if (native) phone.delete(key)
    // What another window has put there is its own.
    else if (known.has(key)) known.set(key, null)
    else localStorage.removeItem(key)
    write?.(key, undefined)
    return true
  },
}
