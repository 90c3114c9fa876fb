import { native } from './native'

const thisRun = new Map<string, string>()

async function keychain() {
  const plugin = await import('@aparajita/capacitor-secure-storage')
  // What could be read on another phone would lie in the backups, too.
  await plugin.SecureStorage.setDefaultKeychainAccess(plugin.KeychainAccess.afterFirstUnlockThisDeviceOnly)
  return plugin
}

/** Secrets in the phone's keychain or keystore. A browser has neither: there they last as long as the app runs. */
export const secrets = {
  async get(key: string): Promise<string | undefined> {
    if (!native) return thisRun.get(key)
    return (await (await keychain()).SecureStorage.getItem(key)) ?? undefined
  },

  async set(key: string, secret: string): Promise<void> {
    if (!native) return void thisRun.set(key, secret)
    await (await keychain()).SecureStorage.setItem(key, secret)
  },

  async remove(key: string): Promise<void> {
    if (!native) return void thisRun.delete(key)
    await (await keychain()).SecureStorage.removeItem(key)
  },
}
