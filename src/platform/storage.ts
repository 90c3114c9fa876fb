import type { PreferencesPlugin } from '@capacitor/preferences'
import { native } from './native'
import { secrets } from './secrets'

/**
 * Small values that survive a restart, read at once. On a phone they live in the system's
 * preferences, which a full disk or a cleaned web view does not touch; on iOS, whose backups
 * hold these, in the keychain.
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
  // A phone that keeps no secrets must not keep its user out.
  if (native === 'ios') await moveToKeychain(Preferences).catch(() => undefined)
}

/** In the preferences, which go with the app, where the keychain does not: without it the app is new on this phone. */
const installed = 'installed'
const drawer = 'storage'

async function moveToKeychain(preferences: PreferencesPlugin): Promise<void> {
  const save = () => secrets.set(drawer, JSON.stringify([...phone]))
  if (phone.delete(installed)) {
    const kept = JSON.parse((await secrets.get(drawer)) ?? '[]') as [string, string][]
    for (const [key, text] of kept) phone.set(key, text)
  } else {
    // What an earlier edition has left in the preferences comes along.
    await save()
    await preferences.clear()
    await preferences.set({ key: installed, value: 'true' })
  }
  write = () => void save()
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
