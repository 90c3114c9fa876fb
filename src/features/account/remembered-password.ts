import { secrets } from '@/platform/secrets'

const key = 'pwd'

/** For the next sign-in on this phone. A phone that keeps no secrets must not keep its user out. */
export const rememberedPassword = {
  get: () => secrets.get(key).catch(() => undefined),
  keep: (password: string) => secrets.set(key, password).catch(() => undefined),
  forget: () => secrets.remove(key).catch(() => undefined),
}
